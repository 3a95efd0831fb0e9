/*
 * Holds the request for an expression, made of a prompt and the variables it may use, and the
 * answer, a tree in which a call's arguments can be further calls.
 */
#pragma once

#include "tarvik/cloud/common.h"

namespace tarvik::cloud {

struct ExpressionRequest
{
    std::string user_prompt;
    // Sent as Variable, so that a date, for example, arrives with its type and not as a bare text.
    Mapping<Variable> variables;

    static const RecordType& record_type();
};

// clang-format off
#define TARVIK_FUNCTION_NAMES(X)                                                                             \
    X(ABS, "abs") X(NOT, "not") X(EQ, "==") X(NE, "!=") X(GT, ">") X(GTE, ">=") X(LT, "<") X(LTE, "<=")      \
    X(AND, "and") X(OR, "or") X(ADD, "+") X(SUB, "-") X(MUL, "*") X(DIV, "/") X(DIV_INT, "//") X(MOD, "%")   \
    X(POW, "**") X(LEN, "len") X(MAX, "max") X(MIN, "min") X(SUM, "sum") X(ANY, "any") X(ALL, "all")         \
    X(CONTAINS, "contains") X(LOWER, "lower") X(UPPER, "upper") X(ASSIGN, "=") X(MAP, "map")                 \
    X(SLICE, "slice") X(INDEX, "index") X(IF_ELSE, "if_else") X(UNKNOWN, "unknown")
// clang-format on
TARVIK_TEXT_ENUMERATION(FunctionName, TARVIK_FUNCTION_NAMES)

struct Expression
{
    using Argument =
        std::variant<Expression, VarReference, std::string, std::int64_t, double, bool, std::monostate>;

    FunctionName function = FunctionName::UNKNOWN; // also for one that a newer server knows
    // The vector makes the nesting possible, as Expression is still incomplete here and couldn't
    // hold itself directly. For example, price * 2 > 10 fits as GT with a MUL expression and 10.
    std::vector<Argument> arguments;

    static const RecordType& record_type();
};

struct ExpressionsResponse
{
    Expression expression;
    std::optional<LLMUsage> model_usage;

    static const RecordType& record_type();
};

}
