/*
 * Matches brackets in one pass over a stack of open places; a closing bracket that does not fit
 * the innermost open one is skipped, so "(]" counts as unclosed.
 */
#include "editor/core/expression/brackets.h"

namespace tarvik::editor {

Brackets match_brackets(const QString& text)
{
    static const QString opening = "([{", closing = ")]}";
    Brackets found;
    std::vector<qsizetype> open;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (opening.contains(text[i]))
            open.push_back(i);
        else if (!open.empty() && text[i] == closing[opening.indexOf(text[open.back()])]) {
            const qsizetype begin = open.back();
            open.pop_back();
            // Inner pairs come first: "([])" gives depth 1, then 0.
            found.pairs.push_back({begin, i, static_cast<int>(open.size())});
        }
    }
    found.are_closed = open.empty();
    return found;
}

}
