/*
 * Defines the records for asking for an expression and for the answer, a tree of function calls.
 * The one departure from plain field reading is the function name, which is replaced before it is
 * read if the enumeration doesn't know it.
 */
#include "tarvik/cloud/expressions.h"

namespace tarvik::cloud {

// clang-format off
const RecordType& ExpressionRequest::record_type()
{
    static const RecordType type = RecordBuilder<ExpressionRequest>("ExpressionRequest")
        .field("user_prompt", &ExpressionRequest::user_prompt).required()
        .field("variables", &ExpressionRequest::variables);
    return type;
}

const RecordType& Expression::record_type()
{
    static const RecordType type = RecordBuilder<Expression>("Expression")
        .field("function", &Expression::function).required().convert([](Value& input, Problems&) {
            // A text such as "round" becomes UNKNOWN instead of failing the whole answer. Input
            // that isn't text is left for the field's own reading to judge.
            if (input.is_text() && !enum_type(FunctionName()).with_value(input))
                input = enum_value(FunctionName::UNKNOWN);
        })
        .field("arguments", &Expression::arguments);
    return type;
}

const RecordType& ExpressionsResponse::record_type()
{
    static const RecordType type = RecordBuilder<ExpressionsResponse>("ExpressionsResponse")
        .field("expression", &ExpressionsResponse::expression).required()
        .field("model_usage", &ExpressionsResponse::model_usage);
    return type;
}
// clang-format on

}
