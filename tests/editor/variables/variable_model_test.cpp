#include "editor/core/python/evaluator.h"
#include "editor/core/python/interpreter.h"
#include "editor/core/variables/variable_model.h"

#include <gmock/gmock.h>

#include <atomic>
#include <thread>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;

class Variables : public testing::Test
{
protected:
    static void SetUpTestSuite() { static Interpreter interpreter; }

    void set(const std::string& name, const Value& value) { store.mapping().set_item(Value(name), value); }

    std::vector<std::string> lines(const QModelIndex& parent = {})
    {
        std::vector<std::string> lines;
        for (int row = 0; row < model.rowCount(parent); ++row)
            lines.push_back(model.index(row, 0, parent).data().toString().toStdString());
        return lines;
    }

    VariableDict store;
    VariableModel model{store.mapping()};
};

TEST_F(Variables, AreATreeOfWhatRunsPutThere)
{
    QObject::connect(&store, &VariableDict::data_changed, &model, &VariableModel::update_data);
    set("name", "Anna");
    set("items", ValueMap{{"b", 5}, {"a", ValueList{3}}});
    EXPECT_THAT(lines(), ElementsAre("items = dict {'b': 5, 'a': [3]}", "name = str 'Anna'"));

    const QModelIndex items = model.index(0, 0), list = model.index(0, 0, items),
                      number = model.index(0, 0, list);
    EXPECT_THAT(lines(items), ElementsAre("a = list [3]", "b = int 5"));
    EXPECT_EQ(number.data(PATH), "items['a'][0]");
    EXPECT_EQ(number.data(VALUE).value<PyRef>().value().as_integer(), 3);
    EXPECT_TRUE(items.data(IS_ITERABLE).toBool() && model.hasChildren(items) && !model.hasChildren(number));

    EXPECT_TRUE(items.parent().isValid() && !items.parent().parent().isValid());
    EXPECT_EQ(number.parent(), list);
}

TEST_F(Variables, TellOfEachChangeFromAnyThread)
{
    std::atomic<int> changes = 0;
    QObject::connect(&store, &VariableDict::data_changed, [&] { ++changes; });
    std::thread([&] {
        for (int i = 0; i < 5; ++i)
            set("count", i);
    }).join();
    EXPECT_EQ(changes, 5);
}

TEST_F(Variables, OutliveTheirStoreInTheHandsOfAScript)
{
    PyRef kept;
    {
        VariableDict short_lived;
        kept = short_lived.mapping();
    }
    kept.set_item(Value("a"), Value(1));
    EXPECT_EQ(evaluate("a + 1", kept).value().as_integer(), 2);
}

TEST_F(Variables, AreNotChangedByAnExpressionBeingTyped)
{
    set("items", ValueList{1, 2});
    EXPECT_EQ(preview("items[0]", store.mapping()).value->value().as_integer(), 1);
    const ExpressionPreview change = preview("items.pop()", store.mapping());
    EXPECT_TRUE(!change.value && change.error.empty());
    EXPECT_EQ(preview("missing", store.mapping()).error, "name 'missing' is not defined");
    EXPECT_EQ(evaluate("len(items)", store.mapping()).value().as_integer(), 2);
}

TEST_F(Variables, KeepTheirSecretsWhileAnExpressionIsTyped)
{
    const PyRef secret = PyRef::imported("tarvik", "Secret").call({Value("hunter2")});
    store.mapping().set_item(Value("login"),
                             dict_of({{Value("user"), Value("Ann")}, {Value("key"), secret}}));
    for (const char* expression : {"str(login['key'])", "f\"{login['key']}!\"",
                                   "''.join(map(str, login.values()))", "int(str(login['key']))"})
        EXPECT_TRUE(preview(expression, store.mapping()).is_secret) << expression;
    EXPECT_FALSE(preview("login", store.mapping()).is_secret);
    EXPECT_EQ(full_text(*preview("login", store.mapping()).value),
              "{'key': Secret('********'), 'user': 'Ann'}");
    EXPECT_EQ(short_text(*preview("login['key']", store.mapping()).value), "********");
}

// Python does such work inside of one function, which keeps everybody else from its lock.
TEST_F(Variables, DoNotWaitForAnExpressionThatTakesForEver)
{
    const auto start = std::chrono::steady_clock::now();
    for (const char* expression : {"re.match('(a+)+b', 'a' * 60)", "math.factorial(10 ** 7)",
                                   "[0 for a in 'a' * 9999 for b in 'b' * 9999]"})
        EXPECT_EQ(preview(expression, store.mapping()).error, "it takes too long") << expression;
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
    EXPECT_EQ(preview("1 + 1", store.mapping()).value->value().as_integer(), 2);
}

}
}
