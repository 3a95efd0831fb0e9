#pragma once

#include "local_cloud/invoices/lines.h"

namespace tarvik::local_cloud {

std::optional<std::string> tax_number_in(const std::string& text); // "GB 123 4567 82" is "GB123456782"
// With the country before it, so that it needs no label: "FN 123 k, UID: ATU12345675" has "ATU12345675".
std::optional<std::string> european_tax_number_in(const std::string& text);

// Whose numbers a line may hold.
struct NumberOwners
{
    std::function<bool(const InvoiceLine&)> is_customers; // as those beside and below his address
    std::function<bool(const InvoiceLine&)> is_near_vendor;
};

// Those of both parties, with their company numbers. What recognition read counts only if its check digits
// are right.
void read_tax_ids(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines, const NumberOwners& owners,
                  bool is_recognised);

}
