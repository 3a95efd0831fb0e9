#pragma once

#include "local_cloud/invoices/lines.h"
#include "local_cloud/invoices/spelling.h"

namespace tarvik::local_cloud {

// Whether a line is the customer's, as those beside and below his address are.
using TellsOwner = std::function<bool(const InvoiceLine&)>;

// Who writes the invoice and who gets it, each with his address and numbers. Who can't be told from the other
// is left out.
TellsOwner read_parties(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines, const Spellings* spellings);

}
