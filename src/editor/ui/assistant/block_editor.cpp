/*
 * Shows a scenario as a scrolling column of cards, with slots between them where new blocks can be
 * asked for. Larger changes go through show_cards(), which saves typing and scroll position,
 * throws the old widgets away, builds new ones recursively and puts the saved state back. Smaller
 * ones walk over the existing cards and set one part of their state. While proposal_ is set, the
 * cards show its blocks and its look instead of the plain scenario. Cards and slots share
 * requests_, through which they report what the user wants.
 */
#include "editor/ui/assistant/block_editor.h"

#include "editor/core/assistant/described_blocks.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/assistant/action_block_widget.h"
#include "editor/ui/assistant/insertion_slot_widget.h"
#include "editor/ui/assistant/shown_proposal.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/support/discard.h"
#include "editor/ui/support/guarded.h"

#include <QLabel>
#include <QLineEdit>
#include <QPointer>
#include <QScrollBar>
#include <QTimer>
#include <QVBoxLayout>

#include <algorithm>

namespace tarvik::editor {

using State = ActionBlockWidget::State;

namespace {

bool is_new(DiffState state) // what the card says comes from a proposal
{
    return state == DiffState::CREATED || state == DiffState::UPDATED;
}

}

BlockEditor::BlockEditor(QWidget* parent) : QScrollArea(parent)
{
    setWidgetResizable(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setFrameShape(NoFrame);
    setAcceptDrops(true);
    // Once a window has a style sheet, palettes give fields no background any more.
    setStyleSheet("tarvik--editor--ActionBlockWidget > QLineEdit { background: transparent; }");
    verticalScrollBar()->setStyleSheet(STYLE_SCROLLBAR);
    // All cards get the same requests_, so connecting once is enough, however often they are
    // rebuilt.
    on(&requests_, &CardRequests::drag_requested, this, &BlockEditor::drag);
    on(&requests_, &CardRequests::navigate_requested, this, &BlockEditor::navigate);
}

// Defined here, where ShownProposal is a complete type, as the deletion of proposal_ requires.
BlockEditor::~BlockEditor() = default;

std::vector<ActionBlockWidget*> BlockEditor::cards() const
{
    // The search goes depth first, so a card comes before those inside it, as on the screen.
    // navigate() depends on this order.
    const auto cards = findChildren<ActionBlockWidget*>();
    return {cards.begin(), cards.end()};
}

// Null also for a block inside a folded card, because folding removes the cards and does not just
// hide them.
ActionBlockWidget* BlockEditor::card(const std::string& uid) const
{
    for (ActionBlockWidget* card : cards())
        if (card->uid() == uid)
            return card;
    return nullptr;
}

std::vector<InsertionSlotWidget*> BlockEditor::insertion_slots() const
{
    const auto slots = findChildren<InsertionSlotWidget*>();
    return {slots.begin(), slots.end()};
}

// What the user has typed but not finished, kept across a rebuild. It refers to blocks and places
// by their ids, since the widgets themselves do not survive.
struct BlockEditor::Typing
{
    struct Label
    {
        std::string uid;
        QString text;
        int cursor;
        bool is_modified, has_focus;
    };
    std::vector<Label> labels;

    struct Instruction
    {
        InsertionPlace place;
        QString text;
        bool has_focus;
    };
    std::vector<Instruction> instructions;
};

// To be called just before the cards are thrown away: the labels it has saved send no signals
// afterwards.
BlockEditor::Typing BlockEditor::take_typing()
{
    Typing typing;
    const QWidget* focused = window()->focusWidget(); // also while another window is in front
    for (const ActionBlockWidget* card : cards())
        if (QLineEdit& label = card->label(); focused == &label || label.isModified()) {
            typing.labels.push_back(
                {card->uid(), label.text(), label.cursorPosition(), label.isModified(), focused == &label});
            label.blockSignals(true); // losing the focus would end the editing
        }
    for (const InsertionSlotWidget* slot : insertion_slots())
        if (const InstructionRow* row = slot->row(); row && !row->is_blank())
            typing.instructions.push_back(
                {slot->place(), row->edit().toPlainText(), focused == &row->edit()});
    return typing;
}

// Works on the new widgets. Typing whose block or place is no longer shown is lost.
void BlockEditor::put_back(const Typing& typing)
{
    for (const auto& [uid, text, cursor, is_modified, has_focus] : typing.labels)
        if (const ActionBlockWidget* card = this->card(uid)) {
            QLineEdit& label = card->label();
            if (is_modified) {
                label.setText(text);
                // setText() clears this mark. Without it the next rebuild would take the text for
                // an unedited one and drop it.
                label.setModified(true);
            }
            if (has_focus)
                label.setFocus();
            // After setText(), which moves the cursor to the end.
            label.setCursorPosition(cursor);
        }
    if (typing.instructions.empty())
        return;
    for (InsertionSlotWidget* slot : insertion_slots())
        for (const auto& [place, text, has_focus] : typing.instructions)
            if (slot->place() == place) {
                // Expanding a slot may take the focus. Unless this row had it before, it goes back
                // to where it was, for instance to a label restored above.
                QWidget* focused = window()->focusWidget();
                slot->expand().set_text(text);
                if (!has_focus && focused)
                    focused->setFocus();
            }
}

void BlockEditor::rebuild(const std::vector<BlockPtr>& blocks, const CardsLook& look)
{
    // A rebuild would destroy the card being dragged. Only the wish is noted; blocks and look are
    // not kept, so the rebuild after the drag needs them afresh.
    if (is_dragging_) {
        must_rebuild_ = true;
        return;
    }
    proposal_.reset();
    show_cards(blocks, look);
}

void BlockEditor::show_diff(const OperationsPreview& preview, const Block& root, const CardsLook& look,
                            const Descriptions& before_edits)
{
    // Must be set before the cards are built, because add_cards() asks it how each block changes.
    // The next rebuild() ends the proposal.
    proposal_ = std::make_unique<ShownProposal>(preview, root, look, before_edits);
    show_cards(proposal_->blocks(), proposal_->look());
    if (ActionBlockWidget* change = card(proposal_->first_change()))
        scroll_to(change);
}

void BlockEditor::show_cards(const std::vector<BlockPtr>& blocks, const CardsLook& look)
{
    const int scrolled = verticalScrollBar()->value();
    // Typing and scroll position are read while the old widgets still exist. takeWidget() then
    // detaches them, so that cards() and insertion_slots() find only the new ones.
    const Typing typing = take_typing();
    discard(takeWidget());

    auto* content = new QWidget;
    auto* column = new QVBoxLayout(content);
    column->setContentsMargins(2, 4, 2, 4);
    column->setSpacing(0);
    InsertionSlotWidget* first_slot = nullptr; // of an empty scenario
    if (const std::vector<BlockPtr> shown = described(blocks); !shown.empty()) {
        // One slot above the first card, and add_cards() puts one after each: three blocks have
        // four slots.
        add_slot(*column, {TOP_ANCHOR_UID, {}});
        add_cards(*column, shown, look, true);
    } else if (can_change()) {
        first_slot =
            new InsertionSlotWidget(requests_, {TOP_ANCHOR_UID, {}}, InsertionSlotWidget::ALWAYS_OPEN);
        auto* message =
            new QLabel(T("BlockEditor", "Type an instruction to let AI create your first action"));
        message->setAlignment(Qt::AlignCenter);
        message->setWordWrap(true);
        message->setStyleSheet(STYLE_EMPTY_STATE_MSG);
        column->addWidget(message);
        column->addWidget(first_slot);
    }
    column->addStretch();

    // Belongs to the content and goes with it, so each build needs a new one. It is in no layout
    // and is created last, which puts it on top of the cards.
    drop_indicator_ = new QWidget(content);
    drop_indicator_->setAttribute(Qt::WA_TransparentForMouseEvents);
    drop_indicator_->setAutoFillBackground(true);
    drop_indicator_->setPalette(QColor(ACCENT));
    drop_indicator_->hide();

    setWidget(content);
    // After setWidget(), because the new cards are found as children of this editor.
    put_back(typing);
    const QWidget* focused = window()->focusWidget();
    // Not if another field of the window has the focus, so that the user is not interrupted there.
    if (first_slot && (!focused || focused == this))
        first_slot->expand(); // ready to be typed in
    // A scroll bar limits its value to its range, and that follows the height of the content only
    // once the layout is done and the request handled. Setting the value earlier could cut it off.
    column->activate();
    QEvent has_other_size(QEvent::LayoutRequest);
    event(&has_other_size); // now, so that it can be scrolled to where it was
    verticalScrollBar()->setValue(scrolled);
}

// Together with add_children() this goes down through all blocks and stops at folded cards, whose
// children get no widgets until they are unfolded.
void BlockEditor::add_cards(QVBoxLayout& layout, const std::vector<BlockPtr>& blocks, const CardsLook& look,
                            bool has_slots)
{
    for (const BlockPtr& block : blocks) {
        const std::string& uid = block->unique_id();
        const ProposedChange change =
            proposal_ ? proposal_->change_of(uid) : ProposedChange{DiffState::NORMAL, {}};
        // Details are shown for created and updated blocks even if they are switched off, so that
        // a proposal can be judged. Without a context every block counts as inside it.
        auto* card = new ActionBlockWidget(requests_, block, description_in(look.descriptions, uid),
                                           {.is_folded = look.folded.contains(uid),
                                            .is_loading = look.loading.contains(uid),
                                            .shows_details = look.show_details || is_new(change.state),
                                            .is_in_context = !look.context || look.context->contains(uid),
                                            .is_read_only = !can_change(),
                                            .is_highlighted = highlighted_.contains(uid),
                                            .diff = change.state,
                                            .old_text = change.old_text});
        layout.addWidget(card);
        if (!card->state().is_folded)
            add_children(*card, look);
        if (has_slots)
            add_slot(layout, {uid, {}});
    }
}

void BlockEditor::add_children(ActionBlockWidget& card, const CardsLook& look)
{
    const std::vector<BlockPtr> children = described_children(card.block());
    // Three cases: children get cards, with slots between them unless the first child is
    // structural; a block that could take children but has none gets a single slot; any other gets
    // no area at all.
    if (!children.empty())
        add_cards(card.renew_children(), children, look, !is_structural(*children.front()));
    else if (card.block().type().modify_children)
        add_slot(card.renew_children(), {card.uid(), card.uid()});
    else
        card.remove_children();
}

void BlockEditor::add_slot(QVBoxLayout& layout, InsertionPlace place)
{
    auto* slot = new InsertionSlotWidget(requests_, std::move(place));
    layout.addWidget(slot);
    // Built even when nothing can be changed, so that set_read_only() can show it later without a
    // rebuild. It gets its visibility after the layout has given it a parent; before that it would
    // open as a window.
    slot->setVisible(can_change());
}

void BlockEditor::set_read_only(bool is_read_only)
{
    is_read_only_ = is_read_only;
    for (ActionBlockWidget* card : cards())
        card->set(&State::is_read_only, !can_change());
    // A slot that is generating stays visible, though nothing can be typed into the others.
    for (InsertionSlotWidget* slot : insertion_slots())
        slot->setVisible(can_change() || slot->is_generating());
}

void BlockEditor::set_loading(const BlockIds& uids, bool is_loading)
{
    for (ActionBlockWidget* card : cards())
        if (uids.contains(card->uid()))
            card->set(&State::is_loading, is_loading);
}

void BlockEditor::update_descriptions(const Descriptions& descriptions)
{
    for (ActionBlockWidget* card : cards())
        if (auto found = descriptions.find(card->uid());
            found != descriptions.end() && !is_new(card->state().diff)) {
            card->set(&State::is_loading, false);
            card->set_description(found->second);
        }
}

void BlockEditor::update_execution_states()
{
    for (ActionBlockWidget* card : cards())
        card->update_execution_state();
}

void BlockEditor::update_context(const std::optional<BlockIds>& uids)
{
    for (ActionBlockWidget* card : cards())
        card->set(&State::is_in_context, !uids || uids->contains(card->uid()));
}

void BlockEditor::highlight_actions(const BlockIds& uids, const std::string& scroll_to)
{
    // Kept, because cards built later, by a rebuild or on unfolding, read their highlight from it.
    highlighted_ = uids;
    for (ActionBlockWidget* card : cards()) {
        card->set(&State::is_highlighted, uids.contains(card->uid()));
        if (card->uid() == scroll_to)
            this->scroll_to(card);
    }
}

// Changes the card alone. The set of folded blocks in the look belongs to the caller, who has to
// update it too, or the next rebuild brings the old state back. False means that the block has no
// card.
bool BlockEditor::toggle_fold(const std::string& uid, bool folded, const CardsLook& look)
{
    ActionBlockWidget* card = this->card(uid);
    if (!card)
        return false;
    if (folded)
        card->remove_children();
    else
        add_children(*card, proposal_ ? proposal_->look() : look);
    card->set(&State::is_folded, folded);
    return true;
}

bool BlockEditor::refresh_children(const std::string& uid, const CardsLook& look)
{
    // Unfolds the card as well if it was folded.
    return toggle_fold(uid, false, look);
}

bool BlockEditor::remove_action(const std::string& uid)
{
    ActionBlockWidget* card = this->card(uid);
    if (!card)
        return false;
    // The slot after the block goes with it; otherwise two would stand next to each other. Slots
    // inside go with the card.
    for (InsertionSlotWidget* slot : insertion_slots())
        if (slot->place() == InsertionPlace{uid, {}})
            discard(slot);
    for (QLineEdit* label : card->findChildren<QLineEdit*>())
        label->blockSignals(true); // what was typed there concerns nobody any more
    discard(card);
    return true;
}

// Puts the text back into the slot it came from. False means that this place is no longer there,
// so the caller still has the text on its hands.
bool BlockEditor::restore_failed_instruction(const QString& text, const InsertionPlace& place)
{
    for (InsertionSlotWidget* slot : insertion_slots())
        if (slot->place() == place) {
            slot->expand().set_failed_text(text);
            scroll_to(slot);
            return true;
        }
    return false;
}

void BlockEditor::finish_pick()
{
    for (InsertionSlotWidget* slot : insertion_slots())
        slot->end_pick();
}

void BlockEditor::scroll_to(QWidget* widget)
{
    // Waits for the event loop, since a widget just built has no final position yet. By then it
    // may be deleted or detached by a rebuild, hence the pointer that notices and the check of the
    // ancestor.
    QTimer::singleShot(0, this, [this, shown = QPointer(widget)] {
        // Aims at a point 16 pixels below the upper edge with 40 to spare on both sides: for a
        // card at 500 the stretch from 476 to 556 comes into view. A tall card is thus shown from
        // its top.
        if (shown && isAncestorOf(shown))
            ensureVisible(0, shown->mapTo(this->widget(), QPoint(0, 16)).y(), 0, 40);
    });
}

void BlockEditor::navigate(const std::string& uid, int direction)
{
    std::vector<ActionBlockWidget*> cards = this->cards();
    // Branches have no words to edit, so the arrows pass over them.
    std::erase_if(cards, [](const ActionBlockWidget* card) { return card->is_branch(); });
    const auto from = std::ranges::find(cards, uid, &ActionBlockWidget::uid);
    const auto place = from - cards.begin() + direction;
    // With three cards, going up from the first gives -1 and going down from the last gives 3;
    // both do nothing. An unknown uid is ruled out here too, before the place is used.
    if (from == cards.end() || place < 0 || place >= std::ssize(cards))
        return;
    ActionBlockWidget* target = cards[static_cast<std::size_t>(place)];
    target->focus_label();
    scroll_to(target);
    Q_EMIT requests_.action_focused(target->uid());
}

}

#include "moc_block_editor.cpp"
