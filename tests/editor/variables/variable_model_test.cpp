/*
 * Checks the way from Python variables to the rows of a tree, and the evaluation of expressions on
 * the same variables. The tree test writes to the store or straight to its mapping, has the model
 * read again, and waits for its updated signal before it looks at the rows. The tests after it
 * leave the rows alone and work on the mapping through evaluate() and preview().
 */
#include "editor/core/python/evaluator.h"
#include "editor/ui/variables/variable_model.h"
#include "support/variables_test.h"

#include <QAbstractItemModelTester>
#include <QtTest>

#include <gmock/gmock.h>

#include <atomic>
#include <thread>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;

class Variables : public VariablesTest
{
protected:
    std::vector<std::string> lines(const QModelIndex& parent = {})
    {
        std::vector<std::string> lines;
        for (int row = 0; row < model.rowCount(parent); ++row)
            lines.push_back(model.index(row, 0, parent).data().toString().toStdString());
        return lines;
    }

    // The rows below an index, once they have been read.
    std::vector<std::string> opened(const QModelIndex& parent = {})
    {
        // wait() only counts signals that come while it waits, so the model must answer by way of
        // the event loop and not inside the call.
        QSignalSpy updated(&model, &VariableModel::updated);
        if (model.canFetchMore(parent))
            model.fetchMore(parent);
        else
            model.update_data();
        EXPECT_TRUE(updated.wait());
        return lines(parent);
    }

    VariableModel model{store.mapping()};
    // Watches the model's signals and aborts at a breach of Qt's rules for item models. Declared
    // after the model, so it is destroyed first.
    QAbstractItemModelTester rules{&model, QAbstractItemModelTester::FailureReportingMode::Fatal};
};

TEST_F(Variables, AreATreeOfWhatRunsPutThere)
{
    set("name", Value("Anna"));
    set("items", Value(ValueMap{{"b", 5}, {"a", ValueList{3}}}));
    // The rows are sorted by name, while the text of a dict keeps the order of its entries.
    EXPECT_THAT(opened(), ElementsAre("items = dict {'b': 5, 'a': [3]}", "name = str 'Anna'"));

    // Persistent, because the row moves from 0 to 1 once "address" comes in before it.
    const QPersistentModelIndex items = model.index(0, 0);
    EXPECT_THAT(opened(items), ElementsAre("a = list [3]", "b = int 5"));
    const QPersistentModelIndex list = model.index(0, 0, items);
    EXPECT_THAT(opened(list), ElementsAre("0 = int 3"));
    const QPersistentModelIndex number = model.index(0, 0, list);
    EXPECT_EQ(number.data(PATH), "items['a'][0]");
    EXPECT_EQ(number.data(VALUE).value<PyRef>().value().as_integer(), 3);
    EXPECT_TRUE(items.data(IS_ITERABLE).toBool() && model.hasChildren(items) && !model.hasChildren(number));

    // What stays the same keeps its row, and what the user has opened stays open.
    set("address", Value("Main Street"));
    set("items", Value(ValueMap{{"a", ValueList{4, 3}}, {"c", 1}}));
    EXPECT_THAT(opened(), ElementsAre("address = str 'Main Street'", "items = dict {'a': [4, 3], 'c': 1}",
                                      "name = str 'Anna'"));
    EXPECT_EQ(items.row(), 1);
    EXPECT_THAT(lines(items), ElementsAre("a = list [4, 3]", "c = int 1"));
    EXPECT_THAT(lines(list), ElementsAre("0 = int 4", "1 = int 3"));
    // nan is not equal to itself, so both keys stay in the dict, and a row can't be matched to its
    // entry by comparing keys.
    store.mapping().set_item(Value("items"), evaluate("{float('nan'): 1, float('nan'): 2}", store.mapping()));
    EXPECT_TRUE(!opened().empty() && lines(items).size() == 2);
    store.mapping().set_item(Value("items"), evaluate("{float('nan'): 3}", store.mapping()));
    EXPECT_TRUE(!opened().empty() && lines(items).size() == 1);
    store.mapping().attribute("clear").call();
    EXPECT_THAT(opened(), ElementsAre());
    EXPECT_FALSE(items.isValid());
}

TEST_F(Variables, TellOfEachChangeFromAnyThread)
{
    std::atomic<int> changes = 0;
    // Without a receiver the lambda runs in the thread that sends the signal, hence the atomic,
    // and join() is enough to have all five counted.
    QObject::connect(&store, &VariableDict::data_changed, [&] { ++changes; });
    std::thread([&] {
        for (int i = 0; i < 5; ++i)
            set("count", Value(i));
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
    // The dict is gone by now, yet the reference must still hold a mapping that takes and gives
    // values.
    kept.set_item(Value("a"), Value(1));
    EXPECT_EQ(evaluate("a + 1", kept).value().as_integer(), 2);
}

TEST_F(Variables, AreNotChangedByAnExpressionBeingTyped)
{
    set("items", Value(ValueList{1, 2}));
    EXPECT_EQ(preview("items[0]", store.mapping()).value->value().as_integer(), 1);
    // pop() would shorten the list, so the preview gives neither a value nor an error, and the
    // length is still 2 at the end.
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
    // Each of these turns the secret into plain text in another way. The last one fails, since the
    // text is no number, and Python's message would quote it.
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
    // The first tries ever more ways to split the a's, the third adds up zeros without end, as
    // int() never gives 1, and the last would build a list of nearly 100 million items.
    for (const char* expression : {"re.match('(a+)+b', 'a' * 60)", "math.factorial(10 ** 7)",
                                   "str(sum(iter(int, 1)))", "[0 for a in 'a' * 9999 for b in 'b' * 9999]"})
        EXPECT_EQ(preview(expression, store.mapping()).error, "it takes too long") << expression;
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    // An expression that was given up must not block the next one.
    EXPECT_EQ(preview("1 + 1", store.mapping()).value->value().as_integer(), 2);
}

}
}
