/*
 * Declares the one call that turns the lines of an invoice into its data.
 */
#pragma once

#include "local_cloud/invoice_lines.h"

namespace tarvik::local_cloud {

cloud::InvoiceDataV2 read_invoice(const InvoiceLines& lines);

}
