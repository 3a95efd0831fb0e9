/*
 * Assigns configured names and tags to invoice lines by comparing normalized texts. For each line
 * the groups of names are tried in their order, and the first group with a match settles its
 * identifier and tag.
 */
#include "tarvik/invoice/item_identifiers.h"

#include "tarvik/base/text.h"
#include "tarvik/invoice/utils.h"

namespace tarvik {

std::optional<std::string> find_item_identifier(const InvoiceItem& item,
                                                const std::vector<std::string>& names)
{
    std::string code = normalize_text(text_of(item.product_code));
    std::string description = normalize_text(text_of(item.description));
    std::string line = normalize_text(text_of(item.item));
    // The line's text alone is not enough to search by.
    if (code.empty() && description.empty())
        return {};
    std::optional<std::string> whole, part; // the longest name that fits as a whole, the first that is a part
    for (const std::string& name : names) {
        std::string wanted = normalize_text(name);
        if (wanted.empty())
            continue;
        bool in_description = description.find(wanted) != std::string::npos;
        // A whole match equals the product code, or the description if the name occurs there, or
        // else the line's text. Thus "paper a4" beats a mere part such as "paper".
        if (wanted == code || wanted == (in_description ? description : line)) {
            // Length is counted in characters, not bytes, so accented letters don't weigh more.
            // Among equals the first stays.
            if (!whole || to_code_points(name).size() > to_code_points(*whole).size())
                whole = name;
            if (wanted == code)
                break;
        } else if (!part && (in_description || line.find(wanted) != std::string::npos)) {
            part = name;
        }
    }
    return whole ? whole : part;
}

std::vector<InvoiceItem> find_items_identifier(std::vector<InvoiceItem> items,
                                               const ItemIdentifiers& identifiers, bool overwrite)
{
    for (InvoiceItem& item : items)
        for (const auto& [tag, names] : identifiers) {
            auto identifier = find_item_identifier(item, names);
            if (!identifier)
                continue;
            int page = item.item.page_index;
            // Cleared after a match is certain, so lines without one keep their tags even when
            // overwriting.
            if (overwrite)
                item.tags.clear();
            if (overwrite || !item.identifier)
                item.identifier = {identifier, {}, page};
            if (!tag.empty())
                item.tags.push_back({tag, {}, page});
            break;
        }
    return items;
}

}
