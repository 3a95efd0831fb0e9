#pragma once

#include "local_cloud/invoices/lines.h"

namespace tarvik::local_cloud {

// Net, tax and total, without the currency. They prove each other: what contradicts the rest is left out.
cloud::InvoiceTotalsV2 read_sums(const InvoiceLines& lines);

}
