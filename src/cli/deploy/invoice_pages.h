#pragma once

#include "cli/web/application.h"
#include "tarvik/image/screen.h"
#include "tarvik/invoice/invoice_data.h"

namespace tarvik::cli {

// The pages with the places of all values, no larger than a page can show well.
std::vector<cv::Mat> render_invoice_images(const InvoiceData& invoice, const std::vector<Screen>& pages);

void set_items(web::Request& request, const std::string& id, const InvoiceData& invoice);

}
