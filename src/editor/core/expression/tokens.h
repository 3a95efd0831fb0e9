#pragma once

#include "tarvik/record/enumeration.h"

#include <QString>

#include <vector>

namespace tarvik::editor {

// A QUOTE is one quote character, not what stands between two. An IDENTIFIER may have its dollar sign,
// "$name". An OPERATOR is any number of its characters, also a comma.
// clang-format off
#define EDITOR_TOKEN_TYPES(X)                                                                                \
    X(L_BRACKET) X(R_BRACKET) X(DOT) X(QUOTE) X(NUMBER) X(IDENTIFIER) X(WS) X(L_PAREN) X(R_PAREN)            \
    X(OPERATOR) X(L_CURLY) X(R_CURLY) X(COLON) X(UNKNOWN)
// clang-format on
TARVIK_ENUMERATION(TokenType, EDITOR_TOKEN_TYPES)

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
