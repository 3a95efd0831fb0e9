/*
 * Tests the column of cards by itself, without the editor window or a project. The fixture shows a
 * small scenario and writes the requests of the cards into a list as short lines of text. Tests
 * send mouse, key and drag events and compare the lines that have come since the last look. The
 * cards only ask and the fixture carries nothing out, so a test that wants a result changes the
 * blocks or the look itself and rebuilds, or calls the method of the editor. Proposals are shown
 * as differences on the same cards while the blocks stay as they are.
 */
#include "editor/assistant/small_scenario.h"
#include "editor/core/assistant/operations.h"
#include "editor/core/values/image.h"
#include "editor/ui/assistant/action_block_widget.h"
#include "editor/ui/assistant/block_editor.h"
#include "editor/ui/assistant/insertion_slot_widget.h"
#include "editor/ui/support/guarded.h"
#include "support/cost.h"
#include "support/widgets.h"

#include <QDropEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QMimeData>
#include <QScrollBar>
#include <QTest>
#include <QToolButton>
#include <QVBoxLayout>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The cards of a scenario, and what was asked for on them.
struct Cards : testing::Test
{
    Cards()
    {
        // Generic, because the signals differ in their parameters. Each handler below turns its
        // own into one line of text.
        auto tell = [this](auto signal, auto text) { on(&editor.requests(), signal, &editor, text); };
        using Requests = CardRequests;
        tell(&Requests::action_focused, [this](const std::string& uid) { asked.push_back("focus " + uid); });
        tell(&Requests::text_edited, [this](const std::string& uid, const QString& text) {
            asked.push_back("edit " + uid + ": " + text.toStdString());
        });
        tell(&Requests::fold_toggled, [this](const std::string& uid, bool folded) {
            // The flag is the state that is asked for, not the present one.
            asked.push_back((folded ? "fold " : "unfold ") + uid);
        });
        tell(&Requests::delete_requested,
             [this](const std::string& uid) { asked.push_back("delete " + uid); });
        tell(&Requests::edit_requested, [this](const std::string& uid) { asked.push_back("open " + uid); });
        tell(&Requests::run_requested, [this](const std::string& uid, RunMode mode) {
            asked.push_back("run " + uid + " " + enum_text(mode));
        });
        tell(&Requests::instruction_submitted, [this](const QString& text, const InsertionPlace& place) {
            // The place is written as "after/parent", so "new first/: Click OK" is an instruction
            // behind "first" with no parent given.
            asked.push_back("new " + place.after + "/" + place.parent + ": " + text.toStdString());
        });
        tell(&Requests::pick_action_requested,
             [this](const InsertionPlace& place) { asked.push_back("pick " + place.after); });
        tell(&Requests::action_moved,
             [this](const std::string& uid, const std::string& target, DropPosition position) {
                 asked.push_back("move " + uid + " " + enum_text(position) + " " + target);
             });
        editor.resize(420, 700);
        editor.show();
        editor.activateWindow();
        // Keyboard focus needs an active window. This can't be an ASSERT, which returns from the
        // function and so isn't allowed in a constructor.
        EXPECT_TRUE(QTest::qWaitForWindowActive(&editor));
        rebuild();
    }

    // Shows the present root and look. Call it after changing either of them, as the editor isn't
    // told otherwise. Events that the rebuild has queued are handled before the next check.
    void rebuild()
    {
        editor.rebuild(root->children(), look);
        QCoreApplication::processEvents();
    }
    // Hands over the list and leaves it empty, so each check sees only what was asked for since
    // the one before.
    std::vector<std::string> take_asked() { return std::exchange(asked, {}); }
    // The block needs a card at this moment, so it must not be inside a folded one or already
    // removed.
    QLineEdit& label(const std::string& uid) const { return editor.card(uid)->label(); }
    std::string text(const std::string& uid) const { return label(uid).text().toStdString(); }
    // The ids of the cards from top to bottom. A branch is written as "|", so a condition with one
    // block in each branch reads "condition | yes | no".
    std::string shown() const
    {
        std::vector<std::string> ids;
        for (const ActionBlockWidget* card : editor.cards())
            ids.push_back(card->is_branch() ? "|" : card->uid());
        return join(ids, " ");
    }
    // Look a slot up again after rebuild() instead of keeping the reference. A missing one throws,
    // which ends the test with a message.
    InsertionSlotWidget& slot(const InsertionPlace& place) const
    {
        for (InsertionSlotWidget* slot : editor.insertion_slots())
            if (slot->place() == place)
                return *slot;
        throw KeyError("There is no such slot.");
    }
    static void type(QWidget& widget, const QString& text) { QTest::keyClicks(&widget, text); }

    BlockPtr root = small_scenario();
    // Only two blocks have a description. The others show their name, such as "Comment", and
    // several checks rely on that.
    CardsLook look{.descriptions = {{"first", {"Start the accounting program", "title=Accounts"}},
                                    {"inner", {"Enter the number", ""}}}};
    std::vector<std::string> asked;
    // Declared last and so destroyed first, while the list its handlers write to still exists.
    BlockEditor editor;
};

TEST_F(Cards, ShowBlocksInWords)
{
    EXPECT_EQ(shown(), "first loop inner condition | yes | no last");
    EXPECT_EQ(text("first"), "Start the accounting program");
    EXPECT_EQ(text("loop"), "Repeat x times") << "the name, as there is no description";
    std::vector<std::string> places;
    for (const InsertionSlotWidget* slot : editor.insertion_slots())
        places.push_back(slot->place().after);
    // One slot at the top and one behind each of the seven blocks make eight. The slot behind a
    // block with children follows those of its children, so "inner" comes before "loop".
    EXPECT_THAT(places,
                ElementsAre(TOP_ANCHOR_UID, "first", "inner", "loop", "yes", "no", "condition", "last"));

    editor.update_descriptions({{"last", {"• <b>Save</b> it [ID=12]", "one\ntwo"}}});
    // The bullet and the "[ID=12]" are cut off, but the tags stay, as they are part of the text
    // and not a format.
    EXPECT_EQ(text("last"), "<b>Save</b> it") << "without the marks of the service";
}

TEST_F(Cards, TellWhatTheUserEdits)
{
    QTest::mouseClick(&label("first"), Qt::LeftButton);
    EXPECT_THAT(take_asked(), ElementsAre("focus first"));
    QTest::keyClick(&label("first"), Qt::Key_Return);
    EXPECT_THAT(take_asked(), IsEmpty()) << "nothing has changed";

    QTest::keyClick(&label("first"), Qt::Key_End);
    type(label("first"), " now");
    // New text could reach the label by an update or by a rebuild. Both are tried while it holds
    // input that isn't sent yet, and text and focus have to survive both.
    editor.update_descriptions({{"first", {"Something else", ""}}});
    rebuild();
    EXPECT_EQ(text("first"), "Start the accounting program now") << "an answer takes nothing from who types";
    EXPECT_TRUE(label("first").hasFocus());
    EXPECT_THAT(take_asked(), IsEmpty());
    QTest::keyClick(&label("first"), Qt::Key_Return);
    EXPECT_THAT(take_asked(), ElementsAre("edit first: Start the accounting program now"));

    label("first").selectAll();
    QTest::keyClick(&label("first"), Qt::Key_Delete);
    QTest::keyClick(&label("first"), Qt::Key_Return);
    // An empty text is sent like any other, and the label then falls back to the name of the
    // block.
    EXPECT_THAT(take_asked(), ElementsAre("edit first: "));
    EXPECT_EQ(text("first"), "Comment");

    editor.set_read_only(true);
    type(label("last"), "x");
    EXPECT_EQ(text("last"), "Comment");
}

TEST_F(Cards, TakeNoFocusFromOthers)
{
    QWidget window;
    QLineEdit other(&window);
    editor.setParent(&window);
    window.show();
    window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
    // The editor had the focus once, so a rebuild that simply restored it would take it from the
    // other field.
    label("first").setFocus();
    other.setFocus();
    rebuild();
    EXPECT_TRUE(other.hasFocus());
    // An empty scenario is a case of its own, because its open slot would like the focus.
    root = block("top", "ActionBlock");
    rebuild();
    EXPECT_TRUE(other.hasFocus());
    // The editor is a member of the fixture. A parent deletes its children, so the editor has to
    // leave before the window is destroyed.
    editor.setParent(nullptr);
}

TEST_F(Cards, AreWalkedWithTheArrowKeys)
{
    label("first").setFocus();
    // Six steps lead from "first" to "last". The three keys left over must neither ask for
    // anything nor wrap around. The list starts with "loop", so setting the focus from code asks
    // for nothing either.
    for (int i = 0; i < 9; ++i)
        QTest::keyClick(editor.focusWidget(), Qt::Key_Down);
    EXPECT_THAT(take_asked(), ElementsAre("focus loop", "focus inner", "focus condition", "focus yes",
                                          "focus no", "focus last"))
        << "past the branches, to the last one";
    QTest::keyClick(editor.focusWidget(), Qt::Key_Up);
    EXPECT_TRUE(label("no").hasFocus());
}

TEST_F(Cards, FoldAndChangeInPlace)
{
    // A point on the bullet in the coordinates of the card. Elsewhere on the card a click doesn't
    // fold.
    const QPoint bullet(16, 14);
    QTest::mouseClick(editor.card("loop"), Qt::LeftButton, {}, bullet);
    EXPECT_THAT(take_asked(), ElementsAre("fold loop"));
    // The click has only asked for it. The card folds with this call, and only then does the next
    // click ask for the opposite.
    EXPECT_TRUE(editor.toggle_fold("loop", true, look));
    EXPECT_EQ(shown(), "first loop condition | yes | no last");
    QTest::mouseClick(editor.card("loop"), Qt::LeftButton, {}, bullet);
    EXPECT_THAT(take_asked(), ElementsAre("unfold loop"));

    root->children()[1]->add_child(comment("new"));
    // The look doesn't list "loop" as folded, so refreshing its children shows them again, the new
    // one included.
    EXPECT_TRUE(editor.refresh_children("loop", look));
    EXPECT_EQ(shown(), "first loop inner new condition | yes | no last");
    EXPECT_EQ(text("inner"), "Enter the number");

    const std::size_t slots = editor.insertion_slots().size();
    EXPECT_TRUE(editor.remove_action("condition"));
    EXPECT_EQ(shown(), "first loop inner new last");
    // The slots behind "yes", "no" and "condition" itself go with it.
    EXPECT_EQ(editor.insertion_slots().size(), slots - 3);
    // An unknown block is answered with false and changes nothing, so a request that comes late
    // does no harm.
    EXPECT_FALSE(editor.remove_action("condition"));
    EXPECT_FALSE(editor.toggle_fold("condition", true, look));
}

TEST_F(Cards, OfferWhatCanBeDoneWithABlock)
{
    ActionBlockWidget& card = *editor.card("last");
    QTest::mouseDClick(&label("last"), Qt::LeftButton);
    // A double click begins with an ordinary press, which can ask for the focus too, so only the
    // last line counts here.
    EXPECT_EQ(take_asked().back(), "open last");
    // Twelve pixels from the right edge is where the card has its place for deleting.
    QTest::mouseClick(&card, Qt::LeftButton, {}, {card.width() - 12, 14});
    EXPECT_THAT(take_asked(), ElementsAre("delete last"));
    QTest::mouseDClick(&card, Qt::LeftButton, {}, {card.width() - 12, 14});
    EXPECT_THAT(take_asked(), IsEmpty()) << "a double click deletes one block, not the next one too";

    QContextMenuEvent event(QContextMenuEvent::Mouse, {5, 5}, card.mapToGlobal(QPoint(5, 5)));
    // Sent to the label, but the menu has to be that of the card and not the one a line edit
    // brings along.
    QCoreApplication::sendEvent(&label("last"), &event);
    auto* menu = card.findChild<QMenu*>();
    ASSERT_TRUE(menu);
    // The lines come in the order of the entries. The three ways to run differ only in their mode.
    for (QAction* action : menu->actions())
        action->trigger();
    EXPECT_THAT(take_asked(), ElementsAre("run last single", "run last continue", "run last block",
                                          "open last", "delete last"));
    rebuild(); // while the menu is open
}

TEST_F(Cards, TakeInstructionsBetweenThem)
{
    InsertionSlotWidget& behind_first = slot({"first", {}});
    EXPECT_EQ(behind_first.height(), 8);
    QTest::mouseClick(&behind_first, Qt::LeftButton);
    ASSERT_TRUE(behind_first.row());
    // Return in an empty row sends nothing.
    QTest::keyClick(&behind_first.row()->edit(), Qt::Key_Return);
    EXPECT_THAT(take_asked(), IsEmpty());
    type(behind_first.row()->edit(), " Click OK");
    rebuild();
    InstructionRow* row = slot({"first", {}}).row();
    ASSERT_TRUE(row) << "what is not sent yet stays";
    // Return sends, and with Shift it starts a new line. The blanks at both ends of the whole text
    // are dropped, as the request below shows.
    QTest::keyClick(&row->edit(), Qt::Key_Return, Qt::ShiftModifier);
    type(row->edit(), "Close it ");
    QTest::keyClick(&row->edit(), Qt::Key_Return);
    EXPECT_THAT(take_asked(), ElementsAre("new first/: Click OK\nClose it"));
    EXPECT_TRUE(slot({"first", {}}).is_generating());
    editor.set_read_only(true);
    EXPECT_TRUE(slot({"first", {}}).isVisible()) << "it tells what is on its way";
    // A slot that has nothing on its way is hidden while the cards are read only.
    EXPECT_FALSE(slot({"last", {}}).isVisible());

    editor.set_read_only(false);
    rebuild();
    EXPECT_TRUE(editor.restore_failed_instruction("Click OK", {"first", {}}));
    EXPECT_EQ(slot({"first", {}}).row()->edit().toPlainText(), "Click OK");
    // The text can only go back to a place that still exists. False tells the caller that it was
    // not put anywhere.
    EXPECT_FALSE(editor.restore_failed_instruction("Click OK", {"gone", {}}));
}

TEST_F(Cards, CloseSlotsThatWereLeftEmpty)
{
    InsertionSlotWidget &first = slot({"first", {}}), &last = slot({"last", {}});
    // Both stay empty. Opening the second takes the focus from the first, which then closes a
    // little later, hence the polling.
    first.expand();
    last.expand();
    EXPECT_TRUE(shows([&] { return !first.row(); }));
    QTest::mouseClick(last.row()->findChild<QToolButton*>(), Qt::LeftButton);
    EXPECT_THAT(take_asked(), ElementsAre("pick last"));
    label("first").setFocus(); // as a list of blocks takes it
    QTest::qWait(200);
    // An empty row that has lost the focus would be closed by now, like the first one. It stays
    // because a block is being picked for it, until finish_pick() ends that.
    EXPECT_TRUE(last.row());
    editor.finish_pick();
    EXPECT_FALSE(last.row());
}

TEST_F(Cards, AskForTheFirstBlockOfAnEmptyScenario)
{
    root = block("top", "ActionBlock");
    rebuild();
    // With no blocks the only slot is the one at the top. It is already open and has the focus
    // without a click.
    InstructionRow* row = slot({TOP_ANCHOR_UID, {}}).row();
    ASSERT_TRUE(row);
    EXPECT_TRUE(row->edit().hasFocus());
    take_picture(editor, "cards-empty");
    type(row->edit(), "Open the mail");
    QTest::keyClick(&row->edit(), Qt::Key_Return);
    EXPECT_THAT(take_asked(), ElementsAre("new __top__/: Open the mail"));
    rebuild();
    EXPECT_TRUE(editor.restore_failed_instruction("Open the mail", {TOP_ANCHOR_UID, {}}));
}

// What a drag at this share of a card's height asks for.
std::string dropped(Cards& test, const std::string& uid, const std::string& target, double share)
{
    // Sends the events of a drag one by one, as a real one would run its own event loop and wait
    // for the mouse. The result is "refused" if the drag isn't even let in, empty if the drop asks
    // for nothing, and otherwise the request.
    ActionBlockWidget& card = *test.editor.card(target);
    QMimeData data;
    data.setData("application/x-tarvik-action-uid", QByteArray::fromStdString(uid));
    // The viewport receives the events, so the point is turned from the card's coordinates into
    // its own. At a share of 0.3 a card 40 pixels high is hit 12 pixels below its top.
    const QPointF place = card.mapTo(test.editor.viewport(), QPoint(5, int(share * card.height())));
    QDragEnterEvent enter(place.toPoint(), Qt::MoveAction, &data, Qt::LeftButton, {});
    QCoreApplication::sendEvent(test.editor.viewport(), &enter);
    if (!enter.isAccepted())
        return "refused";
    QDragMoveEvent move(place.toPoint(), Qt::MoveAction, &data, Qt::LeftButton, {});
    QCoreApplication::sendEvent(test.editor.viewport(), &move);
    QDropEvent drop(place, Qt::MoveAction, &data, Qt::LeftButton, {});
    QCoreApplication::sendEvent(test.editor.viewport(), &drop);
    const std::vector<std::string> asked = test.take_asked();
    return asked.empty() ? "" : asked.back();
}

TEST_F(Cards, CanBeDragged)
{
    // The upper part of a card means before it and the lower part after it. The middle of a block
    // that can have children means inside.
    EXPECT_EQ(dropped(*this, "first", "last", 0.3), "move first before last");
    EXPECT_EQ(dropped(*this, "first", "last", 0.7), "move first after last");
    EXPECT_EQ(dropped(*this, "first", "loop", 0.5), "move first inside loop");
    EXPECT_EQ(dropped(*this, "first", "first", 0.5), "") << "onto itself";
    // Read from the tree: the first branch of "condition", which is the third block.
    const std::string branch = root->children()[2]->children()[0]->unique_id();
    EXPECT_EQ(dropped(*this, "first", branch, 0.1), "") << "a branch has no neighbours";
    editor.set_read_only(true);
    EXPECT_EQ(dropped(*this, "first", "last", 0.3), "refused");
}

// The texts of the cards, each with the sign of its change in front: "+New" is created, "~" stands
// for updated and "-" for deleted. A card without a change has no sign.
std::string look_of(const BlockEditor& editor)
{
    std::vector<std::string> marks;
    for (const ActionBlockWidget* card : editor.cards()) {
        const auto signs = std::map<DiffState, std::string>{
            {DiffState::CREATED, "+"}, {DiffState::UPDATED, "~"}, {DiffState::DELETED, "-"}};
        const auto sign = signs.find(card->state().diff);
        marks.push_back((sign == signs.end() ? "" : sign->second) +
                        (card->is_branch() ? "|" : card->label().text().toStdString()));
    }
    return join(marks, ", ");
}

TEST_F(Cards, ShowWhatAProposalWouldDo)
{
    // Folded on purpose: the proposal adds a block inside the loop, so its children have to be
    // shown all the same.
    look.folded = {"loop"};
    rebuild();
    // "n" and "m" exist only in the proposal, and "n:if" is a branch of the new condition. "yes"
    // is updated, but its parent is deleted, so its card shows "-" and not "~".
    const auto proposal = from_json<ActionOperationsResponse>(R"({"operations": [
        {"operation": "create", "actions": [
            {"data_type": "CommentAction", "id": "first:", "kwargs": {"comment": "A"}, "high_level_description": "New"},
            {"data_type": "ConditionAction", "id": "n", "parent_id": "loop", "kwargs": {"condition": "a > 1"}},
            {"data_type": "CommentAction", "id": "m", "parent_id": "n:if", "kwargs": {"comment": "B"}}]},
        {"operation": "update", "actions": [
            {"data_type": "CommentAction", "id": "first", "kwargs": {"comment": "1 < 2"}, "high_level_description": "Tell <all>"},
            {"data_type": "CommentAction", "id": "yes", "kwargs": {"comment": "yes"}}]},
        {"operation": "delete", "actions": [{"data_type": "", "id": "condition"}]}]})");
    // The last argument holds the descriptions from before. "first" shows its old text from there
    // struck out, and not the one in the look.
    editor.show_diff(preview_operations(proposal, *root), *root, look, {{"first", {"As it <was>", ""}}});
    EXPECT_EQ(look_of(editor),
              "~Tell <all>, +New, Repeat x times, Enter the number, +Condition, |, +Comment, |, "
              "-Condition, |, -Comment, |, -Comment, Comment");
    const auto details = [&](const std::string& uid) {
        return editor.card(uid)->findChild<QLabel*>()->text().toStdString();
    };
    // The details are rich text, so "<" has to be escaped in the description and in the values,
    // while the label shows it as it is.
    EXPECT_EQ(details("first"), "<s>As it &lt;was&gt;</s><br>Comment: first → 1 &lt; 2");
    EXPECT_EQ(details(editor.cards()[1]->uid()), "Comment: A") << "what really comes, in any case";
    take_picture(editor, "cards-proposal");

    // Unfolding builds the children again. The proposed condition has to be among them, although
    // the blocks themselves don't contain it.
    EXPECT_TRUE(editor.toggle_fold("loop", true, look));
    EXPECT_TRUE(editor.toggle_fold("loop", false, look));
    EXPECT_THAT(look_of(editor),
                testing::StartsWith("~Tell <all>, +New, Repeat x times, Enter the number, +Condition"));
    for (const InsertionSlotWidget* slot : editor.insertion_slots())
        EXPECT_FALSE(slot->isVisible());
    type(label("last"), "x");
    EXPECT_EQ(text("last"), "Comment") << "until the user has decided";
    // Showing a proposal works on a preview and leaves the real blocks alone.
    EXPECT_EQ(shape(root->children()), "first, loop(inner), condition(yes | no), last");

    // An ordinary rebuild ends the proposal. The loop is folded again, because the look still says
    // so.
    rebuild();
    EXPECT_EQ(shown(), "first loop condition | yes | no last");
    EXPECT_EQ(text("first"), "Start the accounting program");
    EXPECT_TRUE(slot({"last", {}}).isVisible());
}

// There palettes count for less.
TEST_F(Cards, KeepTheirColoursInAWindowWithAStyleSheet)
{
    QWidget window;
    // Any rule does, even one for tool bars: with a style sheet set, Qt draws the widgets of the
    // window through its style sheet style.
    window.setStyleSheet("QToolBar { padding: 1px; }");
    QVBoxLayout layout(&window);
    layout.addWidget(&editor);
    window.show();
    const auto proposal = from_json<ActionOperationsResponse>(R"({"operations": [
        {"operation": "update", "actions": [{"data_type": "CommentAction", "id": "first", "kwargs": {"comment": "A"}}]},
        {"operation": "delete", "actions": [{"data_type": "", "id": "last"}]}]})");
    editor.show_diff(preview_operations(proposal, *root), *root, look);
    for (StyleTheme theme : {StyleTheme::DARK, StyleTheme::LIGHT}) {
        apply_color_scheme(theme);
        QCoreApplication::processEvents();
        const QImage card = editor.card("last")->grab().toImage();
        const QRect field = label("last").geometry();
        // Compares a point two pixels inside the right edge of the field with one two pixels
        // outside. Equal colours mean that the field has no background of its own.
        EXPECT_EQ(card.pixelColor(field.right() - 2, field.center().y()),
                  card.pixelColor(field.right() + 2, field.center().y()));
        // Light text on the dark scheme and dark text on the light one, with 128 as the middle of
        // the range from 0 to 255.
        EXPECT_EQ(label("first").palette().color(QPalette::Text).lightness() > 128,
                  theme == StyleTheme::DARK);
        const QPalette details = editor.card("first")->findChild<QLabel*>()->palette();
        EXPECT_EQ(details.color(QPalette::WindowText).lightness() > 128, theme == StyleTheme::DARK);
    }
    // Taken out of the window before that is destroyed and deletes what is still in it.
    editor.setParent(nullptr);
}

TEST_F(Cards, StayQuickWithFiveHundred)
{
    root = block("top", "ActionBlock");
    // Fifty loops with nine comments each make 500 blocks. "30-3" below is a comment in the loop
    // with the number 30.
    for (int i = 0; i < 50; ++i) {
        const std::string id = std::to_string(i);
        BlockPtr loop = block("loop" + id, "LoopRepeatAction");
        for (int j = 0; j < 9; ++j) {
            loop->add_child(comment(id + "-" + std::to_string(j)));
            look.descriptions[id + "-" + std::to_string(j)] = {"Enter the number of the invoice",
                                                               "text=$number, press=Enter"};
        }
        root->add_child(loop);
    }
    const auto first = cost_of([&] { rebuild(); });
    editor.verticalScrollBar()->setValue(5000);
    const auto again = cost_of([&] { rebuild(); });
    // Building all cards anew must not move what the user is looking at.
    EXPECT_EQ(editor.verticalScrollBar()->value(), 5000);
    const auto selection = cost_of([&] { editor.highlight_actions({"30-3"}); });
    const auto context = cost_of([&] { editor.update_context(BlockIds{"30-3"}); });
    const auto all = cost_of([&] { editor.update_descriptions(look.descriptions); });
    // An empty proposal changes nothing, so this is the cost of the preview and of showing it
    // alone.
    const auto proposal = cost_of([&] { editor.show_diff(preview_operations({}, *root), *root, look); });
    // The slowest of each group counts. Building all cards may cost much more than changing those
    // that are there, which happens with every selection.
    EXPECT_LT(std::max({first, again, proposal}), 2000); // usually 250
    EXPECT_LT(std::max({selection, context, all}), 300);
}

TEST_F(Cards, LookCalm)
{
    // Rows, columns and colour channels, so the picture is 400 wide and 300 high, as the tool tip
    // says below.
    PixelArray picture{.shape = {300, 400, 3}};
    for (std::size_t i = 0; i < 300u * 400; ++i)
        picture.bytes += {char(i % 400 / 2), char(i / 400 / 2), '\x60'};
    ParameterValue image(values::search_object("Image"));
    image.fields().set("image", wrap_value(picture_value(picture)));
    BlockPtr click = block("click", "ClickAction");
    click->set("search_object", std::move(image));
    // Inserted behind "first", which therefore keeps index 0 in the next line.
    root->insert_children(1, {block("code", "PythonCodeBlock"), click});
    root->children()[0]->set_state(ExecuteState::SUCCESS);
    click->set_state(ExecuteState::ERROR);
    look.loading = {"last"};
    look.context = BlockIds{"first", "code", "click", "loop", "inner", "condition"};
    rebuild();
    QWidget* thumbnail = nullptr;
    // Found by the tool tip with the size of the picture, which sets it apart from the other parts
    // of the card.
    for (QWidget* part : editor.card("click")->findChildren<QWidget*>())
        if (part->toolTip() == "400 × 300 px")
            thumbnail = part;
    ASSERT_TRUE(thumbnail);
    // The proportions are kept: 74 wide at 4 to 3 gives 55.5, rounded to 56.
    EXPECT_EQ(thumbnail->size(), QSize(74, 56));
    editor.highlight_actions({"inner"});
    slot({"first", {}}).expand().set_text("Wait for the window");
    take_picture(editor, "cards");
}

}
