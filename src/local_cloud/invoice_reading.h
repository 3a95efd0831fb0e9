#pragma once

#include "local_cloud/phrases.h"
#include "tarvik/cloud/invoice.h"

namespace tarvik::local_cloud {

// Reads an invoice by its labels: the value of each stands behind it, right of it or below it. `dpi` are the
// pixels an inch of the pages on which the phrases stand.
cloud::InvoiceDataV2 read_invoice(const std::vector<Phrase>& phrases, int dpi);

}
