#pragma once

#include <QString>

#include <vector>

namespace tarvik::editor {

enum class TokenType
{
    L_BRACKET,
    R_BRACKET,
    DOT,
    QUOTE, // one quote character, not what stands between two
    NUMBER,
    IDENTIFIER, // "name", "$name"
    WS,
    L_PAREN,
    R_PAREN,
    OPERATOR, // any number of its characters, also a comma
    L_CURLY,
    R_CURLY,
    COLON,
    UNKNOWN,
};

struct Token
{
    TokenType type;
    QString value;
    qsizetype pos;

    bool operator==(const Token&) const = default;
};

inline constexpr QChar VARIABLE_PREFIX = u'$';

// What an expression is made of, as users see and type it. Put together, the tokens are the text again.
std::vector<Token> tokenize(const QString& text);

}
