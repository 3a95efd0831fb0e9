#pragma once

#include "tarvik/invoice/invoice_data.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// Names of articles by the tag that marks the lines on which one of them stands. Names without a tag stand
// under "".
using ItemIdentifiers = Mapping<std::vector<std::string>>;

// From a list of names, or a mapping of tags to such lists. Scripts give them as sets, which have no order;
// here the longest come first.
ItemIdentifiers item_identifiers_from(const Value& value);

struct ReaderConfig
{
    std::vector<std::string> order_number_formats; // patterns; nothing = the usual ones
    bool order_number_ignore_keywords = false; // takes every text in such a format, whatever stands beside it
    std::optional<Language> document_language; // nothing = found out
    ItemIdentifiers item_identifiers;
    // The party that is known beforehand. When it was read as the other one, the two change places.
    std::optional<std::string> known_customer_tax_id, known_vendor_tax_id;

    static const RecordType& record_type();
};

}
