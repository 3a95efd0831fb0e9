#include "editor/core/assistant/expression_reply.h"

#include "support/variables_test.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

class ExpressionReply : public VariablesTest
{
protected:
    std::string rendered(const std::string& json)
    {
        return render_expression(from_json<cloud::Expression>(json), store.mapping());
    }
    // ["+", "$a", 1] is a sum of a variable and a number.
    std::string written(const std::string& short_form)
    {
        return rendered(to_json(full(parse_json(short_form))));
    }

    static Value full(const Value& tree)
    {
        if (tree.is_text() && tree.as_text().starts_with('$')) {
            const std::string path = tree.as_text().substr(1);
            return ValueMap{{"name", path.substr(0, path.find('.'))}, {"path", path}};
        }
        if (!tree.is_list())
            return tree;
        ValueList arguments;
        for (const Value& argument : tree.as_list())
            arguments.push_back(full(argument));
        Value function = arguments.front();
        arguments.erase(arguments.begin());
        return ValueMap{{"function", std::move(function)}, {"arguments", std::move(arguments)}};
    }
};

TEST_F(ExpressionReply, IsWrittenAsAScriptHasIt)
{
    set("order", PyRef::imported("types", "SimpleNamespace").call({}, {{"total", Value(5)}}));
    const std::pair<const char*, const char*> cases[]{
        {R"(["and", [">", "$total", 100], ["!=", "$customer", ""]])", "total > 100 and customer != ''"},
        {R"(["or", ["and", "$a", "$b"], "$c"])", "a and b or c"},
        {R"(["and", ["or", "$a", "$b"], "$c"])", "(a or b) and c"},
        {R"(["-", ["+", "$a", "$b"]])", "-(a + b)"},
        {R"(["contains", "$name", "Ltd"])", "'Ltd' in name"},
        {R"(["if_else", [">", "$x", 0], "pos", "neg"])", "'pos' if x > 0 else 'neg'"},
        {R"(["=", "$y", ["+", "$x", 1]])", "(y := (x + 1))"},
        {R"(["map", ["upper", "$item"], "$items"])", "[item.upper() for item in items]"},
        {R"(["map", "$i", ["*", "$i", 2], "$values"])", "[i * 2 for i in values]"},
        {R"(["map", ["+", 1, 2], "$xs"])", "[1 + 2 for _ in xs]"},
        {R"(["slice", "$text", 0, 5])", "text[0:5]"},
        {R"(["slice", "$text", 2])", "text[2:]"},
        {R"(["len", "$row.lines"])", "len(row['lines'])"},
        {R"(["max", "$row.items.0", "$order.total"])", "max(row['items'][0], order.total)"},
        {R"(["-", "$a", ["-", "$b", "$c"]])", "a - (b - c)"},
        {R"(["**", ["**", "$a", "$b"], "$c"])", "(a ** b) ** c"},
        {R"(["**", -5, 2])", "(-5) ** 2"},
        {R"(["==", "$a", "it's\n"])", R"(a == "it's\n")"},
    };
    for (const auto& [tree, expression] : cases)
        EXPECT_EQ(written(tree), expression) << tree;
}

TEST_F(ExpressionReply, TellsWhyThereIsNone)
{
    EXPECT_THAT([&] { written(R"(["and", ["juggle", "I can't juggle."], "$a"])"); },
                testing::ThrowsMessage<ExpressionInvalidException>("I can't juggle."));
    for (const char* broken : {R"(["==", 1])", R"(["if_else", 1, 2])", R"(["map", 1])", R"(["and"])",
                               R"(["=", 1, 2])", R"(["+", "$f[lambda: 1]", 1])", R"(["+", "$a b", 1])"})
        EXPECT_THROW(written(broken), Error) << broken;
}
}
