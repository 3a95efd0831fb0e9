/*
 * Plays a user at the ActionEditWizard and checks what the block holds afterwards. Tests take a
 * block from block_named, open an Editing on it, enter something through its helpers, press Save
 * or Escape and then read the block, which must not change before a save. The helpers find widgets
 * through the object name of their field, which is the name of the parameter, and mostly regard
 * visible widgets only. Several tests touch state that the whole process shares, such as the
 * vault, the clipboard, the default locale and the failure reporter, so the lifetime of these
 * objects and the order of the steps matter.
 */
#include "editor/core/blocks/families.h"
#include "editor/core/screen/detection.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/expression/line_edit_plain_text.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/multi_combo_box.h"
#include "editor/ui/widgets/toggle_switch.h"
#include "fields_test.h"
#include "support/fake_robot.h"
#include "support/local_cloud.h"
#include "support/memory_vault.h"
#include "support/page_picture.h"
#include "support/widgets.h"
#include "support/window_checks.h"
#include "tarvik/base/errors.h"

#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QGraphicsView>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QScrollBar>
#include <QSpinBox>
#include <QTest>
#include <QToolButton>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// Throws for an unknown name, so a misspelled one ends the test at once instead of handing on an
// empty pointer.
BlockPtr block_named(const std::string& name)
{
    for (const BlockType* type : block_types())
        if (type->key.name == name)
            return Block::create(*type);
    throw KeyError(name);
}

// A user at the dialog of a block.
class Editing
{
public:
    explicit Editing(ActionEditData data) : dialog(std::move(data))
    {
        dialog.show();
        // Focus and key events need an active window, so no test may type before this. It is an
        // EXPECT because the ASSERT macros return a value-less result, which a constructor doesn't
        // allow.
        EXPECT_TRUE(QTest::qWaitForWindowActive(&dialog));
    }

    // Of the parameter; the first of its kind that is seen.
    template <class Widget>
    Widget& in(const char* parameter) const
    {
        // Several widgets may bear the name, and a field may hold inputs that are hidden at the
        // moment, so both loops go on until something visible turns up. If nothing does, the
        // KeyError also serves tests as proof that a widget is hidden.
        for (QWidget* field : dialog.findChildren<QWidget*>(parameter))
            for (Widget* widget : field->findChildren<Widget*>())
                if (widget->isVisible())
                    return *widget;
        throw KeyError(parameter);
    }

    // Real key events go through validators and count as editing by the user, which setText()
    // would not. The old text is selected first so that the first key replaces it; an empty text
    // sends no key and leaves the field as it was.
    void type(const char* parameter, const char* text) const
    {
        auto& line = in<QLineEdit>(parameter);
        line.setFocus();
        line.selectAll();
        QTest::keyClicks(&line, text);
    }

    // In a combo box that can't be edited, a text that matches no item leaves the selection alone,
    // so a misspelled choice is noticed only by what the test expects later.
    void choose(const char* parameter, const char* text) const
    {
        in<QComboBox>(parameter).setCurrentText(text);
    }

    // Looks for tool buttons inside a field, such as VAR and NIL, while press() looks for the push
    // buttons of the whole dialog.
    void click(const char* parameter, const char* text) const
    {
        for (QWidget* field : dialog.findChildren<QWidget*>(parameter))
            for (QToolButton* button : field->findChildren<QToolButton*>())
                if (button->text() == text && button->isVisible())
                    return QTest::mouseClick(button, Qt::LeftButton);
        FAIL() << "There is no button " << text << " for " << parameter;
    }

    void press(const char* text) const
    {
        for (QPushButton* button : dialog.findChildren<QPushButton*>())
            if (button->text() == text)
                return QTest::mouseClick(button, Qt::LeftButton);
        FAIL() << "There is no button " << text;
    }

    // Works for hidden fields too, unlike in(). A widget with this name has to exist, as findChild
    // gives null otherwise.
    bool shows(const char* parameter) const { return dialog.findChild<QWidget*>(parameter)->isVisible(); }

    ActionEditWizard dialog;
};

}

TEST_F(Fields, MakeAClickOfWhatTheUserEnters)
{
    const BlockPtr click = block_named("ClickAction");
    // With a create event the title says "Create"; the tests that pass only a block get "Edit".
    Editing user({.action_model = click, .create_event = CreateEventData{&click->type()}});
    EXPECT_EQ(user.dialog.windowTitle(), "Create click action");
    EXPECT_FALSE(user.shows("offset_x"));
    // The last switch of the dialog brings out the additional options: offset_x is hidden before
    // this click, and in() finds it below.
    QTest::mouseClick(user.dialog.findChildren<ToggleSwitch*>().back(), Qt::LeftButton);
    user.choose("search_object", "Button");
    user.type("text", "Save");
    user.click("modifiers", "Ctrl");
    user.in<QSpinBox>("offset_x").setValue(7);
    EXPECT_TRUE((*click)["search_object"].is_null()) << "before the user saves";
    user.press("Save and Execute");

    EXPECT_TRUE(user.dialog.run_after_save());
    EXPECT_EQ((*click)["search_object"].text(), "Button(Save)");
    // The button is labelled "Ctrl", but the block stores the name of the key, in a list because
    // several modifiers can be chosen.
    EXPECT_EQ((*click)["modifiers"].value(), Value(ValueList{"LEFT_CONTROL"}));
    EXPECT_EQ((*click)["offset_x"].value(), Value(7));
}

TEST_F(Fields, OfferTheMailAccountsThatCanDoIt)
{
    const auto vault = std::make_shared<MemoryVault>();
    // One entry is no mail account, one can only receive, and one can receive and send. Forwarding
    // has to send, so "office" is the only one to be offered.
    vault->entries = {{"door", "1234"},
                      {"inbox", R"({"imap": {"kind": "basic"}})"},
                      {"office", R"({"imap": {"kind": "basic"}, "smtp": {"kind": "basic"}})"}};
    const BlockPtr send = block_named("ForwardEmail");
    send->set("account", wrap_value("'inbox'"));
    Editing user({.action_model = send, .secrets = vault});
    auto& accounts = user.in<QComboBox>("account");
    // The accounts may arrive after the dialog has opened, so the test waits for them. It is an
    // ASSERT because the checks below read the first item.
    ASSERT_TRUE(shows([&] { return accounts.count() > 0; }));
    EXPECT_EQ(accounts.count(), 1);
    EXPECT_EQ(accounts.itemText(0), "office");
    // The stored account stays visible though it isn't among the items, so opening the dialog
    // doesn't quietly replace it with another one.
    EXPECT_EQ(accounts.currentText(), "inbox");
    const auto problem = [&] { return user.in<StatusLabel>("account").text().toStdString(); };
    EXPECT_EQ(problem(), "The vault has no account \"inbox\" that sends e-mails.");
    accounts.setCurrentIndex(0);
    // in() passes over widgets that are not visible, so the KeyError tells that the message has
    // gone.
    EXPECT_THROW(problem(), KeyError) << "it is hidden";
    user.press("Save");
    EXPECT_EQ((*send)["account"].value(), Value("office"));
}

TEST_F(Fields, KeepTheLabelOfATextThatBecomesAButton)
{
    Editing user({.action_model = block_named("ClickAction")});
    user.choose("search_object", "Text");
    user.type("text", "Save");
    QTest::keyClicks(&user.in<QComboBox>("search_object"), "Button"); // past kinds without a label
    EXPECT_EQ(user.in<QComboBox>("search_object").currentText(), "Button");
    // Lets everything run that the change of kind has queued, so that the lookup below meets the
    // fields of the new kind.
    QCoreApplication::processEvents();
    EXPECT_EQ(user.in<QLineEdit>("text").text(), "Save");
}

// It isn't even shown, and there may be no 28th button.
TEST_F(Fields, LeaveTheNumberOfAnElementWithItsKind)
{
    const BlockPtr click = block_named("ClickAction");
    ParameterValue input(values::search_object("Input"));
    // The index counts from zero, so 27 means the 28th element.
    input.fields().set("element_index", wrap_value(27));
    click->set("search_object", input);
    Editing user({.action_model = click});
    QTest::keyClicks(&user.in<QComboBox>("search_object"), "Button");
    QCoreApplication::processEvents();
    user.press("Save");
    EXPECT_EQ((*click)["search_object"].text(), "Button()");
    // The index belonged to the input and must not be carried over to the button, where nobody
    // would see it.
    EXPECT_TRUE((*click)["search_object"]["element_index"].is_null());
}

TEST_F(Fields, TakeOnlyWhatTheUserEnteredToAnotherKind)
{
    const MemoryVault vault;
    Editing user({.action_model = block_named("CreateEmailClientAction")});
    user.choose("email_client", "[SMTP] Basic Auth");
    user.type("username", "ann");
    user.type("password", "hunter2");
    // The keys select the item by its beginning, as a user would do with the keyboard, and the
    // next line makes sure that the right one was reached.
    QTest::keyClicks(&user.in<QComboBox>("email_client"), "[IMAP] Basic");
    EXPECT_EQ(user.in<QComboBox>("email_client").currentText(), "[IMAP] Basic Auth");
    QCoreApplication::processEvents();
    EXPECT_EQ(user.in<QLineEdit>("username").text(), "ann");
    // Nobody typed a port, so the new kind shows its own here, while the name that was typed is
    // kept.
    EXPECT_EQ(user.in<QSpinBox>("port").value(), 993);
    EXPECT_TRUE(vault.entries.empty()) << "before the user saves";
}

TEST_F(Fields, LeaveTheBlockWhenTheUserCancels)
{
    // Supplies the answers to the message boxes that come up, so that the question about unsaved
    // changes doesn't wait for a person.
    Answers answers;
    answers.buttons = {QMessageBox::Discard};
    const BlockPtr section = block_named("Section");
    // This is a copy, so it keeps the old values whatever the dialog does to the block.
    const ParameterValues before = section->values();
    Editing user({.action_model = section});
    EXPECT_EQ(user.dialog.windowTitle(), "Edit section action");
    user.type("title", "Invoices");
    QTest::keyClick(&user.dialog, Qt::Key_Escape);
    EXPECT_EQ(user.dialog.result(), QDialog::Rejected);
    EXPECT_EQ(section->values(), before);
}

TEST_F(Fields, AreSavedWithTheReturnKey)
{
    for (const char* name : {"Section", "LoopRepeatAction"}) { // a text and an expression
        const BlockPtr block = block_named(name);
        Editing user({.action_model = block});
        // Whatever has the focus right after opening gets the keys, which proves that the first
        // field is ready for typing.
        QWidget* first = user.dialog.focusWidget(); // nobody has to click first
        QTest::keyClicks(first, "7");
        if (user.dialog.isVisible())
            QTest::keyClick(first, Qt::Key_Return);
        EXPECT_FALSE(user.dialog.isVisible()) << name;
        // Comparing with a std::string compares the letters; two plain char pointers would be
        // compared by address. HasSubstr allows for content that was in the field before the 7.
        EXPECT_THAT((*block)[name == std::string("Section") ? "title" : "x"].value().as_text(),
                    testing::HasSubstr("7"));
    }
}

TEST_F(Fields, RefuseAConditionThatIsAlwaysTrue)
{
    const BlockPtr condition = block_named("ConditionAction");
    condition->set("condition", wrap_value("'it was so'"));
    {
        // The braces close this dialog before the next one opens on the same block. Nothing was
        // entered, so the condition is accepted here although it is constant.
        Editing user({.action_model = condition});
        user.press("Save");
        EXPECT_FALSE(user.dialog.isVisible()) << "what was stored stays";
    }
    Editing user({.action_model = condition});
    auto& input = user.in<LineEditPlainText>("condition");
    // No variable is marked with $ here, so the condition would not depend on anything. The dialog
    // stays open and the block keeps its old value until the corrected text is saved below.
    input.setText("Status = open");
    user.press("Save");
    EXPECT_TRUE(user.dialog.isVisible());
    // Gives the dialog a moment to settle before its picture is taken.
    QTest::qWait(300);
    take_picture(user.dialog, "condition-refused");
    EXPECT_EQ((*condition)["condition"].value(), Value("'it was so'"));
    input.setText("$Status == open");
    user.press("Save");
    EXPECT_FALSE(user.dialog.isVisible());
    // The block describes its condition with the $ sign, just as it was typed.
    EXPECT_EQ(condition->info().front().second, "$Status == open");
}

// "Hello" out of a spreadsheet, with the end of its line: the robot would press Enter there.
TEST_F(Fields, KeepTheEndOfAPastedLineOut)
{
    const BlockPtr typing = block_named("TypeText");
    typing->set("text", wrap_value("one\ntwo"));
    Editing user({.action_model = typing});
    auto& line = user.in<QLineEdit>("text");
    // Position 4 is right behind "one" and its line break. Of the pasted "a\nb\n" the last break
    // is dropped and the inner one becomes a space, so "a b" lands before "two", while the break
    // that was stored already stays.
    line.setCursorPosition(4);
    QApplication::clipboard()->setText("a\nb\n");
    line.paste();
    user.press("Save");
    EXPECT_EQ((*typing)["text"].value(), Value("one\na btwo"));
}

TEST_F(Fields, HoldAnExpressionOrNothing)
{
    const BlockPtr mail = block_named("SendEmail");
    {
        Editing user({.action_model = mail});
        user.click("recipients", "VAR");
        expect_tab_key_in_reading_order(user.dialog);
        // Switching to an expression moves the focus into its input, so the user can type on
        // without another click.
        EXPECT_EQ(user.dialog.focusWidget(), &user.in<LineEditPlainText>("recipients"));
        QTest::keyClicks(user.dialog.focusWidget(), "$customer");
        user.click("subject", "NIL"); // it was on
        user.type("subject", "Hello");
        user.press("Save");
    }
    EXPECT_TRUE(values::is_variable((*mail)["recipients"]));
    // The $ sign only marks a variable for the user; it isn't part of what is stored.
    EXPECT_EQ((*mail)["recipients"].value(), Value("customer"));
    EXPECT_EQ((*mail)["subject"].value(), Value("Hello"));
    Editing user({.action_model = mail});
    // The same two buttons now work the other way round: VAR turns the expression back into an
    // empty text, and NIL drops "Hello" for no value at all.
    user.click("recipients", "VAR");
    user.click("subject", "NIL");
    user.press("Save");
    EXPECT_EQ((*mail)["recipients"], ParameterValue(values::text(), ""));
    EXPECT_TRUE((*mail)["subject"].is_null());
}

TEST_F(Fields, HoldATextWhereAnExpressionWasCleared)
{
    const BlockPtr mail = block_named("SendEmail");
    mail->set("recipients", values::variable("customer"));
    Editing user({.action_model = mail});
    user.in<LineEditPlainText>("recipients").clear();
    user.press("Save");
    // The type counts here as well as the content: a cleared expression becomes an empty text, not
    // a variable without an expression.
    EXPECT_EQ((*mail)["recipients"], ParameterValue(values::text(), ""));
}

TEST_F(Fields, TellThatAVariableIsOnlyAText)
{
    const BlockPtr mail = block_named("SendEmail");
    Editing user({.action_model = mail});
    // Searches all labels of the dialog, because the hint needn't be inside the field. Only a
    // visible label counts, as a hint may be hidden instead of removed.
    const auto is_noted = [&](const QString& variable) {
        return std::ranges::any_of(user.dialog.findChildren<QLabel*>(), [&](QLabel* label) {
            return label->isVisible() && label->text().contains("the value of " + variable + ", click VAR");
        });
    };
    // A name can't begin with a digit, so "$50" is taken for an amount and gets no hint.
    user.type("recipients", "$50");
    EXPECT_FALSE(is_noted("$50"));
    user.type("recipients", "Ann <$row['E-Mail']>");
    // The hint names the variable alone, without the brackets that follow it in the text.
    EXPECT_TRUE(is_noted("$row"));
    // The text typed so far has to become an expression that still contains row['E-Mail'], because
    // nothing is entered between this click and Save.
    user.click("recipients", "VAR");
    EXPECT_FALSE(is_noted("$row"));
    user.press("Save");
    EXPECT_TRUE(values::is_variable((*mail)["recipients"])) << "without typing it again";
    EXPECT_THAT((*mail)["recipients"].value().as_text(), testing::HasSubstr("row['E-Mail']"));
}

TEST_F(Fields, LetGoOfWhatTheyWouldNotOffer)
{
    const BlockPtr message = block_named("SendSlackMessage");
    // The block starts without a channel and with a variable as its message. Both buttons have to
    // be visible in this state, or click() fails and the user could not get back to a plain text.
    message->set("channel_id", ParameterValue());
    message->set("message", values::variable("total"));
    Editing user({.action_model = message});
    user.click("channel_id", "NIL");
    user.type("channel_id", "C1");
    user.click("message", "VAR");
    user.type("message", "Done");
    user.press("Save");
    EXPECT_EQ((*message)["channel_id"].value(), Value("C1"));
    EXPECT_EQ((*message)["message"].value(), Value("Done"));
}

TEST_F(Fields, AreNotLeftByMistakeOnceSomethingWasTyped)
{
    Answers answers;
    const BlockPtr message = block_named("SendSlackMessage");
    Editing user({.action_model = message});
    const auto escape = [&] { QTest::keyClick(&user.dialog, Qt::Key_Escape); };
    user.type("channel_id", "C1");
    // The answers are used in this order: the first Escape is cancelled and the dialog stays, the
    // second one discards the text and closes it.
    answers.buttons = {QMessageBox::Cancel, QMessageBox::Discard};
    escape();
    EXPECT_TRUE(user.dialog.isVisible());
    escape();
    EXPECT_FALSE(user.dialog.isVisible());
    EXPECT_EQ(answers.asked.size(), 2);

    // A new dialog on the same block begins without changes, so it must close without a question;
    // the number of questions stays at two.
    Editing other({.action_model = message});
    QTest::keyClick(&other.dialog, Qt::Key_Escape);
    EXPECT_FALSE(other.dialog.isVisible());
    EXPECT_EQ(answers.asked.size(), 2) << "nothing was typed";
}

TEST_F(Fields, ScrollWithThePage)
{
    Editing user({.action_model = block_named("ScrollAction")});
    auto& clicks = user.in<QSpinBox>("clicks");
    auto turn_wheel = [&] {
        // A vertical angle of 120 is one notch of an ordinary mouse wheel. The event is sent
        // straight to the spin box, so the result depends on its focus and not on where the
        // pointer is.
        QWheelEvent event({5, 5}, clicks.mapToGlobal(QPointF(5, 5)), {}, {0, 120}, Qt::NoButton,
                          Qt::NoModifier, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(&clicks, &event);
    };
    // StrongFocus takes the focus by Tab and click but not by the wheel. With WheelFocus,
    // scrolling the page would change any number that passes under the pointer.
    EXPECT_EQ(clicks.focusPolicy(), Qt::StrongFocus) << "the wheel would give it the focus";
    turn_wheel();
    // The first turn came without the focus and left the number at 1; the same turn with the focus
    // makes it 2.
    EXPECT_EQ(clicks.value(), 1);
    clicks.setFocus();
    turn_wheel();
    EXPECT_EQ(clicks.value(), 2);
}

TEST_F(Fields, KeepSecretsInTheVaultAlone)
{
    const BlockPtr message = block_named("SendSlackMessage");
    message->set("slack_token", wrap_value("typed before there were secrets"));
    std::string failure;
    // The reporter holds a reference to the local string above, so it is taken out again at the
    // end of the test, before that string is gone.
    set_failure_reporter([&](std::exception_ptr error) {
        try {
            // An exception_ptr can't be read directly; throwing it again is the way to its
            // message.
            std::rethrow_exception(error);
        } catch (const std::exception& reason) {
            failure = reason.what();
        }
    });
    {
        Editing user({.action_model = message});
        EXPECT_EQ(user.in<QLineEdit>("slack_token").echoMode(), QLineEdit::Password);
        user.type("channel_id", "C1");
        user.press("Save");
        EXPECT_EQ(failure, "A hidden text can't be kept while no project is open.");
        EXPECT_TRUE(user.dialog.isVisible()) << "so that nothing is lost";
        // The channel was valid by itself, but it is not stored either, since the token beside it
        // could not be kept.
        EXPECT_FALSE((*message)["channel_id"].is_set()) << "all or nothing";

        // From here on there is a vault, and the same dialog can save what it still holds, without
        // anything being typed again.
        const MemoryVault vault;
        user.press("Save");
        EXPECT_FALSE(user.dialog.isVisible());
        // Types are single objects, so comparing addresses tells that the plain text has become a
        // hidden one. The text itself is now the only entry of the vault.
        EXPECT_EQ(&(*message)["slack_token"].type(), &values::hidden_text());
        ASSERT_EQ(vault.entries.size(), 1u);
        EXPECT_EQ(vault.entries.begin()->second, "typed before there were secrets");
    }
    set_failure_reporter({});
}

TEST_F(Fields, OpenWhileThePasswordStoreIsLocked)
{
    struct LockedVault : MemoryVault
    {
        // Every attempt to read a secret fails, while the rest behaves like the usual vault.
        std::optional<Secret> secret(const std::string&) const override { throw OSError("It is locked"); }
    };
    const LockedVault vault;
    const BlockPtr message = block_named("SendSlackMessage");
    const Value stored = ValueMap{{"vault_key", "__hidden__1"}};
    // Reading a stored value must not ask the vault for the text yet; otherwise this would throw.
    EXPECT_NO_THROW(values::hidden_text().read(stored, StoredReader())) << "when the project is opened";
    const ParameterValue token(values::vault_entry(), "slack");
    message->set("slack_token", token);
    Editing user({.action_model = message});
    // The reason takes the place of the input, so one field that can't be read doesn't keep the
    // dialog from opening.
    EXPECT_EQ(user.in<QLabel>("slack_token").text(), "It is locked");
    user.type("channel_id", "C1");
    user.press("Save");
    EXPECT_EQ((*message)["channel_id"].value(), Value("C1"));
    // The field could not show the token, so saving the channel must leave the reference to it as
    // it was.
    EXPECT_EQ((*message)["slack_token"], token);
}

TEST_F(Fields, ShowAHiddenTextThatWasReadBeforeItsVault)
{
    const BlockPtr message = block_named("SendSlackMessage");
    // There is no vault at this point, so the value can only remember its key. The text is looked
    // up once the dialog needs it, by which time the vault below holds an entry for that key.
    message->set("slack_token",
                 values::hidden_text().read(ValueMap{{"vault_key", "__hidden__1"}}, StoredReader()));
    MemoryVault vault;
    vault.entries["__hidden__1"] = "hunter2";
    const Editing user({.action_model = message});
    EXPECT_EQ(user.in<QLineEdit>("slack_token").text(), "hunter2");
}

TEST_F(Fields, MoveAPictureByDragging)
{
    ParameterWidgetContext context;
    // The picture has to be larger than the view, or there would be no room to scroll.
    context.cropped_image = Screen(cv::Mat(1000, 1000, CV_8UC3, cv::Scalar::all(90)));
    const std::unique_ptr<QWidget> field(image_control({}, context).widget);
    field->show();
    auto* view = field->findChild<QGraphicsView*>();
    const int before = view->horizontalScrollBar()->value();
    QTest::mousePress(view->viewport(), Qt::LeftButton, {}, {150, 100});
    QTest::mouseMove(view->viewport(), {100, 100});
    QTest::mouseRelease(view->viewport(), Qt::LeftButton, {}, {100, 100});
    // The mouse goes from x = 150 to x = 100, so the picture follows it 50 pixels to the left, and
    // the scroll bar moves on by the same 50.
    EXPECT_EQ(view->horizontalScrollBar()->value(), before + 50);
}

TEST_F(Fields, TellOfADriverThatIsMissingHere)
{
    const BlockPtr query = block_named("ExecuteSQLAction");
    query->set("driver", wrap_value("Oracle of elsewhere"));
    Editing user({.action_model = query});
    // The stored driver is not in the list, so nothing is selected. Picking the first item instead
    // would change the block at the next save.
    EXPECT_EQ(user.in<QComboBox>("driver").currentIndex(), -1);
    EXPECT_EQ(user.in<QLabel>("driver").text(),
              "Invalid driver Oracle of elsewhere. Install it here, or choose another one.");
    user.press("Save");
    EXPECT_EQ((*query)["driver"].value(), Value("Oracle of elsewhere"));
}

TEST_F(Fields, AskForAPathOnlyWhereAFileGetsOne)
{
    Editing user({.action_model = block_named("RDPTransferToMachine")});
    EXPECT_TRUE(user.shows("remote_path"));
    user.choose("transfer_mode", "To clipboard only");
    // The field stays in the dialog and is merely hidden, which is why shows() can still ask for
    // it.
    EXPECT_FALSE(user.shows("remote_path"));
}

// What the user does to the widget of a parameter, and what the block gets.
TEST_F(Fields, ReadWhatTheUserEnters)
{
    struct Case
    {
        const char *block, *parameter;
        // The lambdas below take auto&, which makes the type of the user a dependent one; that is
        // why they have to write "template" before in<...>.
        std::function<void(const Editing&)> enter;
        Value expected;
    };
    const Case cases[]{
        {"ClickAction", "wait", [](auto& user) { user.choose("wait", "Disabled"); }, false},
        {"ClickAction", "wait",
         [](auto& user) {
             user.choose("wait", "Seconds");
             user.template in<QSpinBox>("wait").setValue(5);
         },
         5},
        {"ClickAction", "wait",
         [](auto& user) {
             user.choose("wait", "Milliseconds");
             // Waits are stored in seconds, so 2000 milliseconds become the real number 2.0, while
             // the seconds entered above stay the integer 5.
             user.template in<QSpinBox>("wait").setValue(2000);
         },
         2.0},
        {"LoadCSVFileAction", "delimiter", [](auto& user) { user.click("delimiter", "Tab"); }, "\t"},
        {"LoadCSVFileAction", "delimiter",
         [](auto& user) {
             user.click("delimiter", "Custom");
             // The raw string is typed as it stands. Its escapes turn into a tab, the character
             // 0x23, which is #, a plain quote and a single backslash.
             user.type("delimiter", R"(\t\x23'\\)");
         },
         "\t#'\\"},
        {"LoadCSVFileAction", "delimiter",
         [](auto& user) {
             user.click("delimiter", "Custom");
             // Without hexadecimal digits \x is no escape, so both characters are kept as the
             // delimiter.
             user.type("delimiter", R"(\x)");
         },
         "\\x"},
        {"LoopWhileAction", "is_do_while",
         [](auto& user) { user.choose("is_do_while", "Repeat while condition is met (Run at least once)"); },
         true},
        {"SetEmailSeen", "seen", [](auto& user) { user.template in<ToggleSwitch>("seen").click(); }, false},
        {"FetchEmails", "seen_status", [](auto& user) { user.choose("seen_status", "Only seen emails"); },
         "seen"},
        {"GetAction", "variable_name", [](auto& user) { user.type("variable_name", "$total"); }, "total"},
        {"InputFormAction", "values",
         [](auto& user) {
             // The name loses its $ sign, and the label "boolean" is stored as "bool", which gives
             // a table with the one row of name and type.
             user.type("values", "$age");
             user.choose("values", "boolean");
         },
         ValueList{ValueList{"age", "bool"}}},
        {"RDPOpenUrl", "url",
         [](auto& user) {
             user.type("url", "www.example.com/a");
             auto& line = user.template in<QLineEdit>("url");
             // The address is completed when the user leaves the field, and not necessarily at
             // once, so the test waits for the scheme before it saves.
             QTest::keyClick(&line, Qt::Key_Tab);
             EXPECT_TRUE(QTest::qWaitFor([&] { return line.text().startsWith("https"); }));
         },
         "https://www.example.com/a"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(std::string(one.block) + "." + one.parameter + " " + printed(one.expected));
        const BlockPtr block = block_named(one.block);
        // Each case has a new block and a new dialog, so none sees the input of another. The
        // additional options are open because in() and click() find only what is visible.
        Editing user({.action_model = block, .additional_options_visible = true});
        one.enter(user);
        user.press("Save");
        EXPECT_EQ((*block)[one.parameter].value(), one.expected);
    }
}

TEST_F(Fields, ReadADecimalPointAndAComma)
{
    // Remembers the default locale, which is set for the whole process and has to be put back
    // after the loops, or later tests would run in the last language.
    const QLocale usual;
    for (const QLocale::Language language : {QLocale::English, QLocale::German, QLocale::Czech})
        for (const char* number : {"3.14", "3,14"}) {
            // The locale is changed before the dialog is built, so that its fields are made under
            // the new one. In all six combinations both spellings must give 3.14, although a comma
            // groups thousands in English and a point does so in German.
            QLocale::setDefault(language);
            const BlockPtr constant = block_named("ConstantAction");
            Editing user({.action_model = constant});
            user.choose("value", "Decimal number");
            user.type("value", number);
            user.press("Save");
            EXPECT_EQ((*constant)["value"].value(), Value(3.14)) << number << " in language " << language;
        }
    QLocale::setDefault(usual);
}

TEST_F(Fields, ShowTheElementThatWasPickedOnTheScreen)
{
    const testing_support::LocalCloud cloud;
    const FakeRobot<WebRobot> robot;
    // Detection gets these services below, so the client for the local server has to be in place
    // first.
    robot.services->cloud = std::make_shared<CloudClient>(
        CloudClientOptions{cloud.url("/"), testing_support::LocalCloud::CLIENT_ID,
                           testing_support::LocalCloud::API_KEY, robot.services->folder.path()});
    // The dialog is given a pointer to this model, so it has to be declared before the dialog and
    // outlive it.
    ScreenshotModel screenshot;
    screenshot.set_image(Screen(testing_support::page_picture("repeated").picture));
    const auto elements = detect_elements(*robot.services, screenshot.image());
    const auto picked =
        std::ranges::find(elements, "Staplers", [](const auto& element) { return element->address(); });
    // The picked element is dereferenced below, so the test has to stop here if it was not
    // detected.
    ASSERT_NE(picked, elements.end());

    const BlockPtr type = block_named("TypeText");
    ActionEditWizard dialog(
        {.action_model = type,
         .create_event = CreateEventData{.action_class = &type->type(), .screen_model = *picked},
         .tarvik_service = std::make_shared<TarvikService>(robot.robot, RobotType::WEB),
         .sc_model = &screenshot});
    const QList<QPushButton*> buttons = dialog.findChildren<QPushButton*>();
    const auto save = std::ranges::find(buttons, QString("Save"), &QPushButton::text);
    EXPECT_FALSE((*save)->isEnabled()) << "before the element is found again";
    // Finding the element again runs while events are processed, for up to 20 seconds, and Save
    // becomes available once it is done.
    EXPECT_TRUE(QTest::qWaitFor([&] { return (*save)->isEnabled(); }, 20000));
    // The keys go to whatever has the focus, and the last check expects them in the text. So the
    // dialog must have moved on to that field by itself.
    QTest::keyClicks(dialog.focusWidget(), "12"); // what comes next
    (*save)->click();
    EXPECT_EQ((*type)["search_object"]["text"].value(), Value("Staplers"));
    EXPECT_EQ((*type)["text"].value(), Value("12"));
}
