/*
 * Covers completion from the text functions up to the popup in the input field. The first tests
 * pass text before the cursor to suggestions() and current_call() and check the offers, the place
 * they replace and the call being typed. The Suggesting fixture gives the same variables to a real
 * VariableDropDown, types into it and waits for its popup. The popup follows focus, keys and
 * cursor through the event loop, so these tests need an active window and short waits.
 */
#include "editor/core/expression/call_context.h"
#include "editor/core/expression/completion.h"
#include "editor/ui/expression/function_hint.h"
#include "editor/ui/expression/suggestion_popup.h"
#include "editor/ui/expression/variable_drop_down.h"
#include "editor/ui/look/status_label.h"
#include "support/variables_test.h"

#include <QLabel>
#include <QTextDocument>
#include <QtTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The names mix upper and lower case so that typing $data can find $Data. The list has twelve
// items, enough to show how long lists are shortened.
class Completion : public VariablesTest
{
protected:
    Completion()
    {
        set("name", Value("Ann"));
        set("Data", Value(ValueMap{{"Key", 1}, {"my key", ValueList{1, 2}}}));
        set("items", Value(ValueList{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}));
    }
};

TEST_F(Completion, OffersWhatMayFollow)
{
    const std::string all = "$name $Data['Key'] $Data['my key'] $Data $items";
    struct Case
    {
        QString before;
        std::string offered; // the first of many, with "..."
        // Position in the typed text from which an offer replaces it. For "Hello $na" it is 6, the
        // place of the dollar sign.
        int start;
    };
    // An empty list of offers covers unknown names, calls whose result isn't known and ordinary
    // sentences with a full stop. For the list of twelve, "$items[" offers the first five and the
    // last index, while "$items[1" offers 1, 10 and 11.
    for (const auto& [before, offered, start] : std::vector<Case>{
             {"", all, 0},
             {"Hello ", all, 6},
             {"Hello $na", "$name", 6},
             {"na", "$name", 0},
             {"$na ", all, 4},
             {"($", all, 1},
             {"len($it", "$items", 4},
             {"$name and $it", "$items", 10},
             {"nobody", "", 0},
             {"$data[", "$Data['Key'] $Data['my key']", 0},
             {"1 + $data['k", "$Data['Key']", 4},
             {"data[my", "$Data['my key']", 0},
             {"$data['my key']", "$Data['my key'][0] $Data['my key'][1] $Data['my key'].append() ...", 0},
             {"$data['my key'][1].rea", "$Data['my key'][1].real", 0},
             {"$items[", "$items[0] $items[1] $items[2] $items[3] $items[4] $items[11]", 0},
             {"$items[1", "$items[1] $items[10] $items[11]", 0},
             {"$items[1.5", "", 0},
             {"$items[$na", "$name", 7},
             {"$name.up", "$name.upper()", 0},
             {"math.fl", "math.floor()", 0},
             {"$nobody.", "", 0},
             {"$name.upper().", "", 13},
             {"Hello world.", "", 6},
             {"It costs 5 e.", "", 11},
         }) {
        const Suggestions found = suggestions(tokenize(before), store.mapping());
        QStringList texts;
        for (const Suggestion& item : found.items)
            texts << QString::fromStdString(item.text);
        // Long lists are compared by their first three offers, so new methods further down don't
        // break the case.
        if (offered.ends_with("..."))
            texts = texts.mid(0, 3) << "...";
        EXPECT_EQ(texts.join(' ').toStdString(), offered) << before.toStdString();
        EXPECT_EQ(found.start, start) << before.toStdString();
    }
}

TEST_F(Completion, KnowsTheCallBeingTyped)
{
    // The number is the argument at the cursor, counted from 0. In "round ( $a, (1,2), " the comma
    // in the inner parentheses doesn't count, which gives 2. A closed call gives nothing, a stray
    // bracket is passed over, and a call on something without a name has an empty name.
    for (const auto& [before, call] : std::vector<std::pair<QString, std::string>>{
             {"round(", "round 0"},
             {"round ( $a, (1,2), ", "round 2"},
             {"f(g(1, 2), ", "f 1"},
             {"max(1, len($a", "len 0"},
             {"len($a) + ", ""},
             {"re.match(", "match 0"},
             {"x[1](", " 0"},
             {"f(], ", "f 1"},
         }) {
        const auto found = current_call(before);
        EXPECT_EQ(found ? QString("%1 %2").arg(found->function).arg(found->argument).toStdString() : "", call)
            << before.toStdString();
    }
}

TEST_F(Completion, ExplainsFunctions)
{
    // Reads the hint as plain text through a document, so the checks don't depend on its markup. A
    // name without documentation gives an empty text.
    auto hint = [](const char* name, int argument) {
        QTextDocument document;
        for (const FunctionDoc& function : FUNCTION_DOCS())
            if (function.name == name)
                document.setHtml(function_hint(function, argument));
        return document.toPlainText().toStdString();
    };
    EXPECT_EQ(hint("round", 1), "round(<number>, <digits>)\n"
                                "Round a number to the given number of decimal places.\n"
                                "Arguments guide:\n"
                                "  • number: int | float\n"
                                "  • digits: int (optional)\n"
                                "Example: round(3.14159, 2)");
    const char* more = "accepts additional keyword arguments";
    // The note on keyword arguments appears at argument 3 but not yet at 2.
    EXPECT_THAT(hint("min", 2), testing::Not(HasSubstr(more)));
    EXPECT_THAT(hint("min", 3), HasSubstr(more));
    EXPECT_THAT(signature("sub")->parameters, ElementsAre("pattern", "repl", "string", "count", "flags"));
    EXPECT_FALSE(signature("foo"));
}

class Suggesting : public Completion
{
protected:
    Suggesting()
    {
        input.set_variables(store.mapping());
        input.resize(400, 100);
        input.show();
        input.activateWindow();
        // Without an active window the field gets no focus, and the popup tests would fail for
        // that reason alone.
        EXPECT_TRUE(QTest::qWaitForWindowActive(&input));
        input.setFocus();
    }

    // Looks the popup up on each try, since it may not exist yet. Waiting for false also needs a
    // popup that exists but is hidden.
    bool wait_for_popup(bool is_visible = true)
    {
        return QTest::qWaitFor([&] {
            popup = input.findChild<CodeSuggestionPopup*>();
            return popup && popup->isVisible() == is_visible;
        });
    }

    // Text with "|" for the cursor.
    void type(QString text)
    {
        // Has to be read before remove() below, which takes the mark out of the same string.
        const int cursor = static_cast<int>(text.indexOf('|'));
        input.line_edit()->clear();
        QTest::keyClicks(input.line_edit(), text.remove('|'));
        QTextCursor place = input.line_edit()->textCursor();
        place.setPosition(cursor);
        input.line_edit()->setTextCursor(place);
        // Gives the field time to react to the new cursor position, which differs from where
        // typing ended.
        QTest::qWait(100);
    }

    VariableDropDown input;
    CodeSuggestionPopup* popup = nullptr;
};

TEST_F(Suggesting, PutsWhatWasPickedInPlaceOfWhatWasTyped)
{
    // The whole word around the cursor is replaced, not just the part before it: "$na|bc + 1"
    // becomes "$name + 1". Where an offer starts at the cursor, as in "Hello |world", it is
    // inserted and the rest stays.
    for (const auto& [typed, result] : std::vector<std::pair<const char*, const char*>>{
             {"Hello $na|", "Hello $name"},
             {"$na|bc + 1", "$name + 1"},
             {"Hello $|", "Hello $name"},
             {"Hello |world", "Hello $nameworld"},
             {"$data[|", "$Data['Key']"},
             {"$data['k|ey'] + 1", "$Data['Key'] + 1"},
             {"len($data[|])", "len($Data['Key'])"},
             {"$name.up|per()", "$name.upper()"},
         }) {
        type(typed);
        ASSERT_TRUE(wait_for_popup()) << typed;
        // Down moves to the first offer, and Return then takes it.
        QTest::keyClick(input.line_edit(), Qt::Key_Down);
        QTest::keyClick(input.line_edit(), Qt::Key_Return);
        EXPECT_EQ(input.raw_text().toStdString(), result) << typed;
        // Long enough for a popup that opens late to be noticed.
        QTest::qWait(200);
        EXPECT_FALSE(popup->isVisible()) << "it would cover the next field: " << typed;
    }
}

TEST_F(Suggesting, TakesTheKeysOfWhoIsFaster)
{
    input.line_edit()->clear();
    // There is no wait between the text and the keys. Down and Return have to pick the offer even
    // if they come before the popup does.
    QTest::keyClicks(input.line_edit(), "Hello $na");
    QTest::keyClick(input.line_edit(), Qt::Key_Down);
    QTest::keyClick(input.line_edit(), Qt::Key_Return);
    EXPECT_TRUE(QTest::qWaitFor([&] { return input.raw_text() == "Hello $name"; }))
        << input.raw_text().toStdString();
}

TEST_F(Suggesting, CoversNoOtherField)
{
    input.setGeometry(0, 0, 150, 100);
    type("$na|");
    ASSERT_TRUE(wait_for_popup());
    EXPECT_FALSE(popup->geometry().intersects(input.frameGeometry()));
}

TEST_F(Suggesting, ComesAndGoes)
{
    QTest::mouseClick(input.line_edit()->viewport(), Qt::LeftButton);
    ASSERT_TRUE(wait_for_popup());
    const QPoint window = input.pos(), suggestions = popup->pos();
    input.move(window + QPoint(30, 40));
    // The popup moves by the same distance as the field.
    EXPECT_EQ(popup->pos() - suggestions, QPoint(30, 40));
    QTest::keyClick(input.line_edit(), Qt::Key_Escape);
    EXPECT_FALSE(popup->isVisible());
    // Escape closed the popup, and Ctrl with Space asks for it again without a change of the text.
    QTest::keyClick(input.line_edit(), Qt::Key_Space, Qt::ControlModifier);
    EXPECT_TRUE(wait_for_popup());
    type("nobody|");
    EXPECT_TRUE(wait_for_popup(false));
    type("$data[|");
    ASSERT_TRUE(wait_for_popup());
    // Getting the focus by Tab must not open the popup, unlike the mouse click at the start of
    // this test.
    input.line_edit()->clearFocus();
    input.line_edit()->setFocus(Qt::TabFocusReason); // as a dialog does for its first field
    QTest::qWait(200);
    EXPECT_FALSE(popup->isVisible());
    type("$name|");
    EXPECT_TRUE(wait_for_popup(false)) << "there is nothing left to pick";
    type("$name + $|");
    ASSERT_TRUE(wait_for_popup());
    // The known variable is already replaced by its value, while the unfinished "$" stays as
    // typed.
    EXPECT_EQ(popup->findChild<StatusLabel*>()->text(), "Ann + $") << "in place of the status line below it";
}

}
