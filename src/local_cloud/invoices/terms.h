#pragma once

#include "local_cloud/invoices/paragraphs.h"
#include "local_cloud/invoices/values.h"

namespace tarvik::local_cloud {

// When an invoice was written, when it is due and when its tax arises: beside labels, in tables and in
// sentences. A term such as "within 14 days" is counted from the date of the invoice.
void read_dates(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines,
                const std::vector<Paragraph>& paragraphs, SlashDates order);

}
