/*
 * Declares the conversion of ISDOC invoice lines into invoice items.
 */
#pragma once

#include "tarvik/invoice/invoice_data.h"
#include "tarvik/invoice/isdoc_element.h"

namespace tarvik::isdoc {

std::vector<InvoiceItem> items_of(const Element& invoice_lines);

}
