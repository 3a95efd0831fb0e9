/*
 * Checks that a typed text means the same when the editor runs its block and when the code
 * generated from that block runs as a script. to_python turns the text into an expression, a
 * helper puts it into a block, and the group of blocks goes through run and run_as_script, whose
 * outcomes must be equal. Further tests look at message formats, hidden secrets, the message about
 * a variable without a value, and variables named like Python's own functions and modules.
 */
#include "scenario_test.h"

#include "editor/core/expression/conversion.h"
#include "editor/core/values/data.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"

#include <random>

namespace tarvik::editor {
namespace {

using testing::HasSubstr;

// What users type into fields reaches the other program, whether the editor or a script works it.
class TypedTexts : public ScenarioTest
{
protected:
    static std::string script_of(const QString& typed) { return to_python(typed).toStdString(); }

    static BlockPtr type_text(const QString& typed)
    {
        return block("keyboard_actions", "TypeText", {{"text", values::variable(script_of(typed))}});
    }
    static BlockPtr create_variable(const std::string& name, const QString& typed)
    {
        return block(
            "other", "AssignAction",
            {{"assign_item", {values::assignment(), values::new_assignment(name, script_of(typed))}}});
    }
};

TEST_F(TypedTexts, ReachTheOtherProgram)
{
    for (const auto& [typed, arrives] : std::vector<std::pair<QString, std::string>>{
             {"Is $name there?", "Is Ann there?"},
             {"Total: $amount EUR", "Total: 1234,5 EUR"}, // as the scenario's country writes it
             {"$amount", "1234,5"},
             {"$name\nlen($items) items", "Ann\\n2 items"},
             {"C:\\new\\$name.pdf", "C:\\\\new\\\\Ann.pdf"},
             {"\"$name-$name\"", "Ann-Ann"}}) {
        BlockPtr root = group({type_text(typed)});
        const Outcome outcome = run(*root);
        // The recorded call shows its arguments as Python literals, hence the quotes around the
        // text and the doubled backslashes. For the line break in the fourth text a backslash and
        // an n are expected.
        EXPECT_THAT(outcome.calls.as_list().back().as_text(), HasSubstr("'" + arrives + "'"));
        EXPECT_EQ(outcome, run_as_script(*root)) << generate_code(*root, {});
    }
    // A text with a variable in the middle becomes a call of sentence with three parts, which keep
    // the blanks next to the name.
    EXPECT_EQ(generate_expressions({create_variable("greeting", "Is $name there?")}),
              "variables['greeting'] = sentence('Is ', variables['name'], ' there?')");
}

TEST_F(TypedTexts, HaveTheirFormatsInMessagesToo)
{
    std::vector<BlockPtr> blocks;
    for (const char* typed : {"Total: $amount EUR", "$amount", "Open: $items", "$items"})
        blocks.push_back(
            block("message", "NotifierMessageAction", {{"message", wrap_value(script_of(typed))}}));
    // This block has to be the last one, since it copies the notifications that the message blocks
    // before it have left.
    blocks.push_back(create_variable("notes", "str($TARVIK_NOTIFICATIONS)"));
    BlockPtr root = group(blocks);
    const Outcome outcome = run(*root);
    const std::string notes = printed(outcome.variables["notes"]);
    EXPECT_THAT(notes,
                testing::AllOf(HasSubstr("'Total: 1234,5 EUR"), HasSubstr("'1234,5"), HasSubstr("Open: [")));
    EXPECT_EQ(outcome, run_as_script(*root)) << generate_code(*root, {});
}

// The value is marked as secret where it is read, and the mark must survive taking one item of it
// and putting that into a sentence.
TEST_F(TypedTexts, HideTheSecretsInThem)
{
    ParameterValue total(values::search_object("Text"));
    total.fields().set("text", wrap_value("Total"));
    BlockPtr get = block("input_actions", "GetAction",
                         {{"variable_name", wrap_value("keys")},
                          {"result_is_secret", wrap_value(true)},
                          {"search_object", total}}),
             root = group({get, create_variable("text", "They say $keys[0].")});
    const Outcome outcome = run(*root);
    EXPECT_THAT(printed(outcome.variables), HasSubstr("Secret('********')"));
    EXPECT_EQ(outcome, run_as_script(*root));
}

TEST_F(TypedTexts, NameTheVariableThatHasNoValue)
{
    // The context is built by hand here, as the test needs its summary of failures and not an
    // outcome. The first block sets the variable to None, and the sentence in the second one must
    // fail with its name.
    PyRef robot = helper("RecordingRobot").call(), variables = helper("new_variables").call();
    ActionContext context(robot, variables, {.is_prod = true}, *this);
    context.start(*group({create_variable("nobody", "None"), create_variable("text", "Is $nobody there?")}));
    EXPECT_THAT(context.failures_summary(), HasSubstr("'nobody' is None"));
}

// Variables may have any name, also one that the language has too.
TEST_F(TypedTexts, MeanTheSameInAScriptWhateverVariablesAreCalled)
{
    const QStringList names{"id", "sum", "input", "type", "max", "sentence", "robot", "random", "datetime"};
    const QStringList texts{"$%1",
                            "5",
                            "$%1 == 5",
                            "Nr. $%1 of $%2",
                            "sqrt(16) + floor($amount)",
                            "$%1 + $%2",
                            "sum([$%1])",
                            "[$%1 for $%1 in $items]",
                            "max($%1, $%2)",
                            "math.floor(pi)",
                            "[$%2 := $%1]",
                            "str($%1) + a",
                            "datetime.date.today().year > 2000",
                            "random.randint(3, 3)"};
    // The fixed seed gives the same texts in each run of the test, so a failing round can be
    // repeated.
    std::mt19937 random(5);
    const auto one_of = [&](const QStringList& list) {
        return list[static_cast<qsizetype>(random() % list.size())];
    };
    for (int round = 0; round < 150; ++round) {
        std::vector<BlockPtr> blocks;
        // Odd rounds first give each of the names a value, so that the texts below can refer to
        // them. Even rounds start without them and fill the places with names such as pi or items.
        if (round % 2)
            for (const QString& name : names)
                blocks.push_back(create_variable(name.toStdString(), one_of({"5", "'a'", "$items"})));
        for (int i = 0; i < 6; ++i) {
            QString text = one_of(texts);
            // One call replaces each occurrence of a place by the same name: "$%1 + $%2" may
            // become "$sum + $id", and a comprehension keeps its loop variable.
            for (const char* place : {"%1", "%2"}) // in every other round no variable has such a name yet
                text.replace(place, round % 2 ? one_of(names) : one_of({"pi", "amount", "items", "e"}));
            // Blocks 0 and 3 are "Enabled", the other four "Run Always", so that both modes follow
            // upon texts that may fail.
            const std::string mode = i % 3 ? "Run Always" : "Enabled";
            blocks.push_back(create_variable(one_of(names).toStdString(), text));
            blocks.back()->set("enable_execution", wrap_value(mode));
        }
        BlockPtr root = group(blocks);
        // A failing text is no error of the test as long as both ways fail alike. The first round
        // that differs ends the test and prints its code.
        ASSERT_EQ(run(*root), run_as_script(*root)) << generate_code(*root, {});
    }
}

}
}
