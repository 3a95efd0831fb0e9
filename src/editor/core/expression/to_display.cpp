#include "editor/core/expression/conversion.h"
#include "editor/core/expression/string_literal.h"
#include "editor/core/expression/tokens.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

using enum TokenType;

// Not said of a name that has its dollar sign already, is called or belongs to what stands before it.
bool is_variable_of_script(const std::vector<Token>& tokens, std::size_t i)
{
    static const QStringList words = {"if",  "in",   "is",   "or",    "and",  "for",
                                      "not", "None", "True", "False", "else", "lambda"};
    return tokens[i].type == IDENTIFIER && !words.contains(tokens[i].value) &&
           !tokens[i].value.startsWith(VARIABLE_PREFIX) && !(i > 0 && tokens[i - 1].type == DOT) &&
           !(i + 1 < tokens.size() && tokens[i + 1].type == L_PAREN);
}

// Whether a user may see the words of a string alone: typed like this, they mean the same string, or nothing
// at all, as "it's" does.
bool needs_no_quotes(const QString& words)
{
    if (to_python(words) == string_literal(words))
        return true;
    QString quote;
    for (const Token& token : tokenize(words))
        if (token.type == QUOTE && (quote.isEmpty() || quote == token.value))
            quote = quote.isEmpty() ? token.value : QString();
    return !quote.isEmpty() && !words.contains('\\');
}

}

QString to_display(const QString& script)
{
    if (auto words = text_of_literal(script); words && needs_no_quotes(*words))
        return *words;
    const std::vector<Token> tokens = tokenize(script);
    QString text, quote; // the quote that is open
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const Token& token = tokens[i];
        if (quote.isEmpty() && is_variable_of_script(tokens, i))
            text += VARIABLE_PREFIX;
        text += token.value;
        if (token.type == QUOTE && (quote.isEmpty() || quote == token.value))
            quote = quote.isEmpty() ? token.value : QString();
    }
    return text;
}

const std::vector<HighlightRule>& get_highlight_rules()
{
    auto rule = [](const char* pattern, HighlightColors color) {
        return HighlightRule{QRegularExpression(pattern, QRegularExpression::UseUnicodePropertiesOption),
                             color};
    };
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
