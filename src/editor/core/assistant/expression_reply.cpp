#include "editor/core/assistant/expression_reply.h"

#include "editor/core/assistant/client.h"
#include "editor/core/assistant/variable_context.h"
#include "editor/core/assistant/variable_path.h"
#include "tarvik/base/patience.h"

namespace tarvik::editor {

namespace {

// The service explains in the first argument why it wrote nothing.
void check(const cloud::Expression& expression)
{
    if (expression.function == cloud::FunctionName::UNKNOWN) {
        auto* reason =
            expression.arguments.empty() ? nullptr : std::get_if<std::string>(&expression.arguments.front());
        throw ExpressionInvalidException(reason ? *reason : "The AI can't write this as an expression.");
    }
    for (const cloud::Expression::Argument& argument : expression.arguments)
        if (auto* inner = std::get_if<cloud::Expression>(&argument))
            check(*inner);
}

// As expression_reply.py takes it.
class Tree
{
public:
    explicit Tree(const PyRef& variables) : variables_(variables) {}

    Value operator()(const cloud::Expression& expression) const
    {
        ValueList arguments;
        for (const cloud::Expression::Argument& argument : expression.arguments)
            arguments.push_back(std::visit(*this, argument));
        return ValueMap{{"function", enum_value(expression.function)}, {"arguments", std::move(arguments)}};
    }
    Value operator()(const cloud::VarReference& variable) const
    {
        return ValueMap{{"name", variable.name},
                        {"variable", path_in(variables_, variable.name, variable.path.value_or(""))}};
    }
    Value operator()(std::monostate) const { return {}; }
    Value operator()(const auto& plain) const { return plain; }

private:
    const PyRef& variables_;
};

}

std::string render_expression(const cloud::Expression& expression, const PyRef& variables)
{
    check(expression);
    return PyRef::imported("tarvik_editor.expression_reply", "render")
        .call({Tree(variables)(expression)})
        .text();
}

std::string generate_expression(CloudClient& client, const std::string& prompt, const PyRef& variables)
{
    const Patience patience(PATIENCE);
    const auto shared = convert_variables(variables, VaultEntries::LEFT_OUT);
    return render_expression(client.post_llm_expressions(prompt, shared).expression, variables);
}

}
