/*
 * Describes how a ReaderConfig is built from loose values and brings it into the form the reader
 * works with. Item identifiers may come as a list or a mapping; they are turned into a mapping
 * before conversion and sorted after it, and the known parties are checked.
 */
#include "tarvik/invoice/reader_config.h"

#include <algorithm>

namespace tarvik {

namespace {

void check_known_parties(ReaderConfig& config, Problems& problems)
{
    if (!config.known_customer_tax_id.value_or("").empty() &&
        !config.known_vendor_tax_id.value_or("").empty())
        problems.add("Both attributes 'known_customer_tax_id' and 'known_vendor_tax_id' cannot be set at the "
                     "same time.");
}

void name_the_group(Value& identifiers, Problems&)
{
    // A list such as ["bolt", "nut"] becomes {"": ["bolt", "nut"]}. An empty list gives an empty
    // mapping, not a group without names.
    if (identifiers.is_list())
        identifiers = identifiers.as_list().empty() ? ValueMap() : ValueMap{{"", identifiers}};
}

void sort_names(ItemIdentifiers& identifiers)
{
    for (auto& [tag, names] : identifiers)
        std::ranges::sort(names, [](const std::string& a, const std::string& b) {
            // "steel bolt" comes before "bolt"; names of equal length go by their characters, so
            // the order is the same on every run.
            return a.size() != b.size() ? a.size() > b.size() : a < b;
        });
}

}

ItemIdentifiers item_identifiers_from(const Value& value)
{
    // Goes through a whole configuration so that the same conversion and sorting apply as there.
    return from_value<ReaderConfig>(ValueMap{{"item_identifiers", value}}).item_identifiers;
}

// clang-format off
const RecordType& ReaderConfig::record_type()
{
    static const RecordType type = RecordBuilder<ReaderConfig>("ReaderConfig")
        .fields(TARVIK_MEMBERS(ReaderConfig, order_number_formats, order_number_ignore_keywords, document_language))
        .field("item_identifiers", &ReaderConfig::item_identifiers).convert(name_the_group)
        .fields(TARVIK_MEMBERS(ReaderConfig, known_customer_tax_id, known_vendor_tax_id))
        .after(check_known_parties)
        .after([](ReaderConfig& config, Problems&) { sort_names(config.item_identifiers); });
    return type;
}
// clang-format on

}
