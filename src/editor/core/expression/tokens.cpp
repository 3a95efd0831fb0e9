/*
 * Splits an expression into tokens with one regular expression, joined from a table of rules.
 * Stretches that no rule matches become UNKNOWN tokens, so no character is lost and positions
 * always refer to the text given.
 */
#include "editor/core/expression/tokens.h"

#include <QRegularExpression>
#include <QStringList>

#include <array>

namespace tarvik::editor {

namespace {

struct Rule
{
    TokenType type;
    const char* pattern; // without groups that capture
};

// The first that matches counts.
constexpr std::array RULES = {
    Rule{TokenType::L_BRACKET, R"(\[)"},
    Rule{TokenType::R_BRACKET, R"(\])"},
    Rule{TokenType::L_CURLY, R"(\{)"},
    Rule{TokenType::R_CURLY, R"(\})"},
    Rule{TokenType::COLON, ":"},
    Rule{TokenType::DOT, R"(\.)"},
    Rule{TokenType::QUOTE, R"(["'])"},
    Rule{TokenType::NUMBER, R"(\d+(?:\.\d+)?)"},
    Rule{TokenType::IDENTIFIER, R"((?:[rRbBfF]|rf|fr)?\$?[a-zA-Z_][a-zA-Z0-9_]*)"},
    Rule{TokenType::WS, R"([\s\x1c-\x1f]+)"}, // as Python sees white space
    Rule{TokenType::L_PAREN, R"(\()"},
    Rule{TokenType::R_PAREN, R"(\))"},
    Rule{TokenType::OPERATOR, R"([+\-*/%&|^~<>!=,]+)"},
};

QRegularExpression all_rules()
{
    // Each rule becomes one capturing group, in the order of the table. A further group inside a
    // pattern would shift the numbers by which tokenize() finds the type.
    QStringList groups;
    for (const Rule& rule : RULES)
        groups << QString("(%1)").arg(rule.pattern);
    // With Unicode properties \s also matches blanks that don't break, and \d digits of other
    // scripts.
    return QRegularExpression(groups.join('|'), QRegularExpression::UseUnicodePropertiesOption);
}

}

std::vector<Token> tokenize(const QString& text)
{
    static const QRegularExpression rules = all_rules();
    std::vector<Token> tokens;
    qsizetype end = 0;
    // Fills the gap since the last token: in "a?b" the "?" becomes UNKNOWN at position 1.
    auto add_unknown = [&](qsizetype until) {
        if (end < until)
            tokens.push_back({TokenType::UNKNOWN, text.sliced(end, until - end), end});
    };
    for (const QRegularExpressionMatch& match : rules.globalMatch(text)) {
        add_unknown(match.capturedStart());
        // Groups count from 1 and rules from 0: a dot matches group 6, which is RULES[5].
        tokens.push_back(
            {RULES[match.lastCapturedIndex() - 1].type, match.captured(), match.capturedStart()});
        end = match.capturedEnd();
    }
    add_unknown(text.size());
    return tokens;
}

}
