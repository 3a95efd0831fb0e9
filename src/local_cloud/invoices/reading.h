#pragma once

#include "local_cloud/invoices/lines.h"
#include "local_cloud/invoices/spelling.h"

namespace tarvik::local_cloud {

// Only scans need the spellings.
cloud::InvoiceDataV2 read_invoice(const InvoiceLines& lines, const Spellings* spellings = nullptr);

}
