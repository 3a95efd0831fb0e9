/*
 * Drives the expression field and the widgets around it with simulated keys, clicks and the
 * clipboard, and checks the messages and scripts that come out. The fixture fills a variable store
 * and shows one field on it. Typing starts a check whose result arrives later, so the tests let
 * the event loop run until result() has a value and then read the status line. text() and
 * set_text() deal in scripts, while raw_text() and the line edit hold what is typed. The later
 * tests go on to the preview dialog, the row that assigns a variable and the popup that asks a
 * service, played here by a local server.
 */
#include "editor/core/expression/catalogue.h"
#include "editor/ui/expression/llm_compact_widget.h"
#include "editor/ui/expression/preview_dialog.h"
#include "editor/ui/expression/variable_assign_widget.h"
#include "support/local_cloud.h"
#include "support/temporary_folder.h"
#include "support/variables_test.h"
#include "support/widgets.h"
#include "tarvik/cloud/cloud_client.h"

#include <QApplication>
#include <QClipboard>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QtTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// Looks among the direct children only, so a label inside a nested widget is not picked up. A
// hidden label gives "", and isVisible() is also false while a parent is hidden, so the field has
// to be shown first.
std::string status_of(const VariableDropDown& input)
{
    const auto* status = input.findChild<StatusLabel*>({}, Qt::FindDirectChildrenOnly);
    return status->isVisible() ? status->text().toStdString() : "";
}

std::string repeated(const char* text, int times)
{
    return QString(text).repeated(times).toStdString();
}

class ExpressionInput : public VariablesTest
{
protected:
    ExpressionInput()
    {
        set("name", Value("Ann"));
        set("items", Value(ValueList{1, 2}));
        set("key", PyRef::imported("tarvik", "Secret").call({Value("hunter2")}));
        // Tests may still set variables after this: ShowsTheValuesOfASentenceAsTheyWillBeTyped
        // adds amount later and expects the field to find it.
        input.set_variables(store.mapping());
        input.resize(400, 100);
        input.show();
    }

    // What the status line says once the text has been checked.
    std::string status()
    {
        // EXPECT and not ASSERT, because ASSERT_TRUE can't be used in a function that returns a
        // value. After a timeout the status is read all the same.
        EXPECT_TRUE(QTest::qWaitFor([&] { return input.result().has_value(); }));
        return status_of(input);
    }
    // Types key by key, so the field also goes through the unfinished stages of the text. The wait
    // in status() works only if a change of text empties result() at once; otherwise it would read
    // the previous answer.
    std::string typed(const QString& text)
    {
        input.line_edit()->clear();
        QTest::keyClicks(input.line_edit(), text);
        return status();
    }

    VariableDropDown input;
};

// Checking must not change the variables: $items.pop() is typed in the middle of the table, and a
// later row still expects [1, 2]. The error for int(str($key)) is masked because Python's own
// message would quote the value.
TEST_F(ExpressionInput, SaysWhatTheTextIsWorth)
{
    // Long values are cut: 'ab' * 99 has 198 letters, of which 61 are shown before the dots.
    for (const auto& [text, said] : std::vector<std::pair<QString, std::string>>{
             {"42", "Result (int): '42'"},
             {"Hello $name", "Result (str): 'Hello Ann'"},
             {"''", ""},
             {"$items", "Result (list): '[1, 2]'"},
             {"$items.pop()", ""},
             {"$nobody",
              "Note: 'nobody' has no value yet. Run the blocks before this one, or correct the name."},
             {"float($name)", "Note: 'Ann' is no number"},
             {"$name +", "Result (str): 'Ann +'"},
             {"$name >= 10", "Note: This is a text. Make it a number with int() or float()."},
             {"$name * 0.9", "Note: This is a text. Make it a number with int() or float()."},
             {"len($name", "Note: Mismatched or unclosed bracket(s)"},
             {"Is $name there (or not?", "Result (str): 'Is Ann there (or not?'"},
             {"$name-$name", "Note: This is a text. Make it a number with int() or float().\n"
                             "This is calculated. For the text, type it in quotes: \"$name-$name\""},
             {"$name and $items",
              "Result (list): '[1, 2]'\n"
              "This is calculated. For the text, type it in quotes: \"$name and $items\""},
             {"\"$name-$name\"", "Result (str): 'Ann-Ann'"},
             {"len($items) * 1,19", "Numbers are calculated with a point: len($items) * 1.19"},
             {"Key: $key", "Result (Secret): '********'"},
             {"$key", "Result (Secret): '********'"},
             {"str($key)", "Result (str): '********'"},
             {"int(str($key))", "Note: ********"},
             {"'ab' * 99", "Result (str): '" + repeated("ab", 30) + "a...'"},
         })
        EXPECT_EQ(typed(text), said) << text.toStdString();
}

TEST_F(ExpressionInput, RefusesAConditionThatIsAText)
{
    input.set_wanted(VariableDropDown::Wanted::CONDITION);
    for (const auto& [text, said] : std::vector<std::pair<QString, std::string>>{
             {"name = Ann", "This is a text, so it is always true. Did you mean $name == Ann?"},
             {"open", "This is a text, so it is always true. Compare something: $status == open"},
             {"$name == Ann", ""},
             {"$name and $items", ""}}) {
        typed(text);
        EXPECT_EQ(input.refusal().toStdString(), said) << text.toStdString();
        // A refusal must also stand in the status line. For an accepted condition said is empty,
        // and the comparison then demands that the status line is not.
        EXPECT_EQ(status_of(input) == said, !said.empty());
    }
}

// A loop over the word "items" would go through its letters.
TEST_F(ExpressionInput, RefusesATextInPlaceOfAVariable)
{
    input.set_wanted(VariableDropDown::Wanted::VARIABLE);
    for (const auto& [text, meant] :
         std::vector<std::pair<QString, std::string>>{{"items", "$items"},
                                                      {"data['rows']", "$data['rows']"},
                                                      {"a, b", "[a, b]"},
                                                      {"all my items", "$items"},
                                                      {"$items", ""},
                                                      {"'letters'", ""}}) {
        typed(text);
        // An empty meant is found in any string, so for accepted rows it is the next line that
        // demands an empty refusal.
        EXPECT_THAT(input.refusal().toStdString(), testing::HasSubstr(meant));
        EXPECT_EQ(input.refusal().isEmpty(), meant.empty()) << text.toStdString();
    }
}

// What reads as a call while it is typed must be one when it runs.
TEST_F(ExpressionInput, KnowsTheFunctionsThatExpressionsMayCall)
{
    // Goes from the sandbox's list to is_known_function: an entry such as len() loses its brackets
    // and must be known by name. Entries that don't end in brackets or that start with a blank are
    // skipped.
    PyIteration names(PyRef::imported("tarvik_editor.sandbox", "SYMBOLS"));
    int known = 0;
    for (PyRef name; names.next(name);) {
        const QString called = QString::fromStdString(name.text());
        if (!called.endsWith("()") || called.startsWith(' '))
            continue;
        EXPECT_TRUE(is_known_function(called.chopped(2))) << name.text();
        ++known;
    }
    // Without a lower bound, an empty or differently written list would pass with nothing
    // compared.
    EXPECT_GT(known, 80);
}

// "Hello" out of a spreadsheet brings the end of its line.
TEST_F(ExpressionInput, TakesPastedLinesAsTheyAreMeant)
{
    const int height = input.line_edit()->height();
    const auto pasted = [&](const char* text) {
        input.line_edit()->clear();
        QApplication::clipboard()->setText(text);
        input.line_edit()->paste();
        return input.text().toStdString();
    };
    // Line breaks at the end are dropped and the field keeps its height; those between lines stay
    // and appear as \n in the script.
    EXPECT_EQ(pasted("Hello\r\n"), "'Hello'");
    EXPECT_EQ(input.line_edit()->height(), height);
    EXPECT_EQ(pasted("Dear $name,\n\nthank you.\n\n"), "sentence('Dear ', name, ',\\n\\nthank you.')");
    EXPECT_GE(input.line_edit()->height(), 2 * height) << "all lines are seen";
    // Waits for the check, so that the picture shows its outcome.
    status();
    take_picture(input, "expression-of-several-lines");
    typed("$name-$name");
    take_picture(input, "expression-meant-as-text");
}

TEST_F(ExpressionInput, ShowsTheValuesOfASentenceAsTheyWillBeTyped)
{
    // The wrapper formats each value before it goes into the sentence, not the finished sentence:
    // 1234.5 becomes 1234,5 and the words around it stay. A value formatted alone is reported as
    // str, and a secret stays masked.
    input.set_output_wrapper([](const PyRef& value) {
        return PyRef::imported("tarvik_editor.support", "format_to_locale")
            .call({value}, {{"locale_name", Value("de_DE")}});
    });
    set("amount", Value(1234.5));
    EXPECT_EQ(typed("Total: $amount EUR"), "Result (str): 'Total: 1234,5 EUR'");
    EXPECT_EQ(typed("$amount"), "Result (str): '1234,5'");
    EXPECT_EQ(typed("Total: $key EUR"), "Result (Secret): '********'");
    EXPECT_EQ(typed("Total: $nobody"),
              "Note: 'nobody' has no value yet. Run the blocks before this one, or correct the name.");
}

TEST_F(ExpressionInput, KeepsAScriptThatNobodyChanged)
{
    // Several of these would be spelled differently if they were built anew from what is shown;
    // 'a' 'b' is shown as ab, for example. Until someone edits the field, text() has to return the
    // script it was given.
    for (const char* script :
         {"'It\\'s ' + name", "{}", "'42'", "'a' 'b'", " name ", "f'{name}'", "'kg\u00a0of'"}) {
        input.set_text(script);
        EXPECT_EQ(input.text(), script);
    }
    EXPECT_EQ(status(), "Result (str): 'kg\\xa0of'");
    // The first edit ends that: the script is now made from the shown text, as a sentence and with
    // the special blank escaped. The End key puts the new words behind the old ones.
    QTest::keyClick(input.line_edit(), Qt::Key_End);
    QTest::keyClicks(input.line_edit(), " $name");
    EXPECT_EQ(input.text(), "sentence('kg\\xa0of ', name)");
}

TEST_F(ExpressionInput, ShowsLongValuesInFull)
{
    typed("'ab' * 99");
    auto* expand = input.findChild<ExpandPreviewButton*>();
    ASSERT_TRUE(expand->isVisible());
    expand->click();
    VariablePreviewDialog* dialog = nullptr;
    // The dialog may open after the click has returned, so the search is repeated while events
    // run, and the lambda keeps what it finds.
    ASSERT_TRUE(QTest::qWaitFor([&] { return (dialog = input.findChild<VariablePreviewDialog*>()); }));
    EXPECT_EQ(dialog->findChild<QPlainTextEdit*>()->toPlainText().toStdString(), repeated("ab", 99));
    dialog->findChildren<QPushButton*>().front()->click();
    EXPECT_EQ(QApplication::clipboard()->text().toStdString(), repeated("ab", 99));

    // Masking takes effect without a new check, hence status_of() and not status(). The button has
    // to go as well, since its dialog shows the value in full.
    input.set_secret(true);
    EXPECT_EQ(status_of(input), "Result (str): '********'");
    EXPECT_FALSE(expand->isVisible());
    input.set_secret(false);
    EXPECT_TRUE(expand->isVisible());
}

// The window stays alive while Python is busy with what the user typed.
TEST_F(ExpressionInput, NeverHoldsUpTheWindow)
{
    input.line_edit()->clear();
    // Nested repetition with no b to end on makes Python's matcher try a number of splits that
    // grows exponentially with the 60 letters, so the check ends by its time limit.
    QTest::keyClicks(input.line_edit(), "re.match('(a+)+b', 'a' * 60)");
    int turns = 0;
    QElapsedTimer turn;
    turn.start();
    for (; !input.result(); ++turns) {
        // restart() gives the milliseconds since the last turn. A turn lasts about as long as
        // events take to be handled, so more than 200 means that the window stood still.
        EXPECT_LT(turn.restart(), 200);
        QTest::qWait(1);
    }
    EXPECT_GT(turns, 5);
    EXPECT_EQ(status(), "Note: it takes too long");
}

TEST_F(ExpressionInput, GoesFromPlaceToPlaceByTab)
{
    QWidget window;
    input.setParent(&window);
    QLineEdit next(&window);
    window.show();
    input.show();
    next.move(0, 200);
    next.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    input.setFocus();
    // Tab selects the next place in angle brackets, and typing replaces it. Return must not add a
    // line here: the text is expected without one. With both places filled, Tab leaves the field.
    input.set_raw_text("round(<number>, <digits>)");
    QTest::keyClick(input.line_edit(), Qt::Key_Tab);
    QTest::keyClicks(input.line_edit(), "$name");
    QTest::keyClick(input.line_edit(), Qt::Key_Tab);
    QTest::keyClicks(input.line_edit(), "2");
    QTest::keyClick(input.line_edit(), Qt::Key_Return);
    EXPECT_EQ(input.raw_text(), "round($name, 2)");
    QTest::keyClick(input.line_edit(), Qt::Key_Tab);
    EXPECT_TRUE(next.hasFocus());
    input.setFocus();
    // "< 5 or $total >" has the brackets of a place too, but is made of two comparisons, so Tab
    // must not stop there.
    input.set_raw_text("$total < 5 or $total > 9");
    QTest::keyClick(input.line_edit(), Qt::Key_Tab);
    EXPECT_TRUE(next.hasFocus()) << "there is no place to fill in";
    // The field belongs to the fixture. Left as a child, it would be deleted by the window at the
    // end of this test and then destroyed again with the fixture.
    input.setParent(nullptr);
}

TEST_F(ExpressionInput, GivesAVariableItsValue)
{
    VariableAssignWidget row;
    row.update_auto_completer_variables(store.mapping());
    row.show();
    auto fields = row.findChildren<VariableDropDown*>();
    auto* confirm = row.findChild<QPushButton*>();
    std::string name;
    std::optional<PyRef> value;
    QObject::connect(&row, &VariableAssignWidget::set_variable_signal,
                     [&](const QString& to, const PyRef& what) {
                         name = to.toStdString();
                         value = what;
                     });
    // Waits for the expression's result before reading the button, because whether it is enabled
    // depends on both fields.
    auto fill = [&](const char* name, const char* expression) {
        fields[0]->line_edit()->clear();
        fields[0]->line_edit()->insertPlainText(name);
        fields[1]->line_edit()->clear();
        QTest::keyClicks(fields[1]->line_edit(), expression);
        EXPECT_TRUE(QTest::qWaitFor([&] { return fields[1]->result().has_value(); }));
        return confirm->isEnabled();
    };
    // Refused are an empty name, a digit in front, a hyphen, a Python keyword and a letter outside
    // ASCII. match is accepted below, being a keyword only in certain places, and a name already
    // in use merely brings a notice.
    for (const char* name : {"", "1abc", "my-var", "class", "caf\u00e9"})
        EXPECT_FALSE(fill(name, "1")) << name;
    EXPECT_FALSE(fill("total", "$nobody"));
    EXPECT_FALSE(fill("total", ""));
    EXPECT_TRUE(fill("match", "1"));
    EXPECT_TRUE(fill("name", "$items"));
    EXPECT_EQ(status_of(*fields[0]), "A variable with this name already exists.");

    // Shows that the expression takes effect once, on confirming: pop() takes 2 from [1, 2] and
    // leaves [1]. Had the check while typing changed the list as well, the value would be 1.
    EXPECT_TRUE(fill("last", "$items.pop()"));
    confirm->click();
    ASSERT_TRUE(QTest::qWaitFor([&] { return value.has_value(); }));
    EXPECT_EQ(name, "last");
    EXPECT_EQ(value->value().as_integer(), 2);
    EXPECT_EQ(store.mapping()[Value("items")].text(), "[1]");
}

TEST_F(ExpressionInput, HasTheServiceWriteAnExpression)
{
    auto* button = input.findChild<QPushButton*>({}, Qt::FindDirectChildrenOnly);
    EXPECT_FALSE(button->isEnabled());
    testing_support::LocalCloud server;
    const TemporaryFolder folder;
    input.set_cloud_client(std::make_shared<CloudClient>(
        CloudClientOptions{server.url(), testing_support::LocalCloud::CLIENT_ID,
                           testing_support::LocalCloud::API_KEY, folder.path()}));
    input.set_llm_prompt("more than one");
    // Plays one whole request. The answer is laid ready before the click, and the run button
    // serves as the sign of progress: disabled while the request is under way, enabled once it is
    // over.
    auto answered = [&](int status, const char* body) {
        server.answer({{"path", "/v1/llm/expressions"}, {"status", status}, {"body", parse_json(body)}});
        button->click();
        auto* popup = input.findChild<LLMCompactWidget*>();
        QTest::keyClicks(popup->txtPrompt, "!");
        popup->btnRun->click();
        EXPECT_FALSE(popup->btnRun->isEnabled());
        EXPECT_TRUE(QTest::qWaitFor([&] { return popup->btnRun->isEnabled(); }));
        take_picture(*popup, "expression-generator");
        return popup;
    };
    LLMCompactWidget* popup = answered(200, R"({"expression": {"function": ">", "arguments": [
        {"function": "len", "arguments": [{"name": "items", "path": "items"}]}, 1]}})");
    EXPECT_EQ(popup->txtResult->toPlainText(), "len($items) > 1");
    popup->btnUse->click();
    EXPECT_EQ(input.text(), "len(items) > 1");
    EXPECT_EQ(status(), "Result (bool): 'True'");
    EXPECT_EQ(input.get_llm_prompt(), "!more than one");
    // Deletes the used popup now. If it were still a child of the field, findChild could return it
    // in place of the next one.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);

    // For the function "unknown" the argument is shown as a message, and there is nothing to use.
    popup = answered(200, R"({"expression": {"function": "unknown", "arguments": ["Which list?"]}})");
    EXPECT_EQ(popup->txtResult->toPlainText(), "Which list?");
    EXPECT_FALSE(popup->btnUse->isEnabled());
    popup->close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);

    popup = answered(400, R"({"message": "no"})");
    EXPECT_TRUE(popup->txtResult->toPlainText().startsWith("Failed to generate: "));
    popup->close();
    EXPECT_EQ(input.text(), "len(items) > 1");
}

}
