/*
 * Holds the table of patterns that colour an expression, built on the first call and shared from
 * then on.
 */
#include "editor/core/expression/conversion.h"

namespace tarvik::editor {

const std::vector<HighlightRule>& get_highlight_rules()
{
    auto rule = [](const char* pattern, HighlightColors color) {
        return HighlightRule{QRegularExpression(pattern, QRegularExpression::UseUnicodePropertiesOption),
                             color};
    };
    // The order matters, as later rules win: $x inside quotes matches the green rule and the blue
    // one, and ends up blue.
    static const std::vector<HighlightRule> rules = {
        rule(R"(\b(?:0[xX][0-9A-Fa-f]+|0[oO][0-7]+|0[bB][01]+|\d+\.\d+|\.\d+|\d+[eE][+-]?\d+|\d+)\b)",
             HighlightColors::ORANGE),
        rule(R"re((?:[rRbBfF]|rf|fr)?(?:"(?:[^\\"]|\\.)*"|'(?:[^\\']|\\.)*'))re", HighlightColors::GREEN),
        rule(R"(\b(?:True|False|None)\b)", HighlightColors::PURPLE),
        rule(R"(\$[a-zA-Z_][a-zA-Z0-9_]*)", HighlightColors::BLUE),
    };
    return rules;
}

}
