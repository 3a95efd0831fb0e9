/*
 * Reads how an answer points at blocks and swaps the outline's numbers for block ids. Ids and
 * parents are taken apart into `ReplyId`, whose bare id can be looked up, and then put together
 * again with their colon or branch. `translate_ids` does so in place for a whole answer.
 */
#include "editor/core/assistant/reply_ids.h"

#include "tarvik/base/text.h"

namespace tarvik::editor {

namespace {

std::string without_colons(std::string_view text)
{
    const auto first = text.find_first_not_of(':');
    return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(':') + 1 - first));
}

void translate(std::string& id, const PositionalIds& ids)
{
    if (auto found = ids.find(id); found != ids.end())
        id = found->second;
}

}

// "12:" gives the id "12" with `is_after`, ":12" the same id with `is_before`. A lone ":" names no
// block, so it sets neither flag.
ReplyId read_id(const std::optional<std::string>& id)
{
    if (!id)
        return {};
    ReplyId read{.id = *id};
    if (const auto colon = id->find(':'); colon != id->npos) {
        read.id = colon > 0 ? id->substr(0, colon) : without_colons(*id);
        read.is_before = colon == 0 && !read.id.empty();
        read.is_after = colon > 0;
    }
    return read;
}

ReplyId read_parent(const std::optional<std::string>& parent)
{
    if (!parent || *parent == "root")
        return {};
    // Without a colon this is the size of the text, so the branch comes out empty instead of
    // `substr` throwing.
    const auto colon = std::min(parent->rfind(':'), parent->size());
    // "7:Else" gives "7" with the branch "else". Any other ending is no branch: "7:" and ":7" both
    // give a plain "7".
    const std::string branch = ascii_lower(trim(without_colons(parent->substr(colon))));
    const bool has_branch = branch == "if" || branch == "else";
    const std::string id = without_colons(has_branch ? parent->substr(0, colon) : *parent);
    return {.id = id.substr(0, id.find(':')), .branch = has_branch ? branch : ""};
}

std::string parent_text(const std::string& id, const ReplyId& parent)
{
    return parent.branch.empty() ? id : id + ":" + parent.branch;
}

void translate_ids(ActionOperationsResponse& answer, const PositionalIds& ids)
{
    for (cloud::ActionOperationItem& operation : answer.operations)
        for (cloud::Action& action : operation.actions) {
            // With {"7", "k3J"}, ":7" becomes ":k3J" and the parent "7:else" becomes "k3J:else".
            // Ids that the map doesn't know keep their text, and an absent id or the parent "root"
            // isn't touched.
            if (ReplyId id = read_id(action.id); !id.id.empty()) {
                translate(id.id, ids);
                action.id = (id.is_before ? ":" : "") + id.id + (id.is_after ? ":" : "");
            }
            if (ReplyId parent = read_parent(action.parent_id); !parent.id.empty()) {
                translate(parent.id, ids);
                action.parent_id = parent_text(parent.id, parent);
            }
        }
}

}
