#pragma once

#include "tarvik/invoice/reader_config.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// The one of these names that the line is about: by its product code, its description or its text.
std::optional<std::string> find_item_identifier(const InvoiceItem& item,
                                                const std::vector<std::string>& names);

// The lines with their identifiers and tags. What a line has already is kept, unless it shall be overwritten.
std::vector<InvoiceItem> find_items_identifier(std::vector<InvoiceItem> items,
                                               const ItemIdentifiers& identifiers, bool overwrite = false);

}
