#pragma once

#include "local_cloud/invoice_lines.h"

namespace tarvik::local_cloud {

// Who writes the invoice and who gets it, each with his address and numbers. Who can't be told from the other
// is left out.
using TellsOwner = std::function<bool(const InvoiceLine&)>;

// Returns what tells whether a line is the customer's, as those beside and below his address are.
TellsOwner read_parties(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines);

}
