// What users do on the cards and beside them, and how blocks change.
#include "editor/core/run/blocks_to_run.h"
#include "editor/ui/assistant/prompt_settings_menu.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/menu/actions_menu.h"
#include "editor/ui/support/guarded.h"

#include <QApplication>

#include <fmt/format.h>

#include <algorithm>

namespace tarvik::editor {

using namespace std::chrono_literals;

namespace {

// From one block to another, whichever comes first.
PromptSync::Ids range_between(const std::vector<BlockPtr>& blocks, const std::string& one,
                              const std::string& other)
{
    // Both ends are looked up by id in the order of the list, as the caller does not know which of
    // them stands first.
    auto first = std::ranges::find(blocks, one, &Block::unique_id);
    auto last = std::ranges::find(blocks, other, &Block::unique_id);
    // If one of the ends is not in the list, for example because the block highlighted before has
    // been deleted, the range shrinks to the other block alone.
    if (first == blocks.end() || last == blocks.end())
        return {other};
    // With blocks A, B, C, D and a call from D to B, first is at 3 and last at 1. After the swap
    // the copy runs from 1 to 3 and gives B, C, D.
    if (last < first)
        std::swap(first, last);
    PromptSync::Ids ids;
    // Both ends belong to the range. last points at a block here, so last + 1 is at most the end
    // of the list.
    std::transform(first, last + 1, std::inserter(ids, ids.end()),
                   [](const BlockPtr& block) { return block->unique_id(); });
    return ids;
}

}

void ScenarioPromptWidget::focus(const std::string& uid)
{
    const Qt::KeyboardModifiers keys = QApplication::keyboardModifiers();
    if (keys & Qt::ControlModifier) {
        // Control toggles one block: erase() returns 0 if it was not selected, and then it is
        // added. With A and B selected, a click on B leaves A, yet B still becomes the highlighted
        // block from which a later Shift click starts.
        Ids uids = selected_;
        if (uids.erase(uid) == 0)
            uids.insert(uid);
        select(uids, uid, uid);
    } else if (keys & Qt::ShiftModifier && !highlighted_.empty())
        select(range_between(blocks(), highlighted_, uid), highlighted_, uid);
    else {
        select({uid}, uid, uid);
        Q_EMIT action_focused(uid); // which shows one alone
    }
    show_in_inspector(uid);
}

void ScenarioPromptWidget::highlight_actions(const std::vector<std::string>& uids)
{
    // As sets, the same blocks in another order count as the same selection, which keeps
    // highlighted_ where it is. An empty list clears the selection, but the inspector keeps its
    // block, since show_in_inspector() finds none for an empty id.
    const Ids selected(uids.begin(), uids.end());
    if (selected == selected_)
        return;
    const std::string first = uids.empty() ? std::string() : uids.front();
    select(selected, first, first);
    show_in_inspector(first);
}

void ScenarioPromptWidget::select(const Ids& uids, const std::string& highlighted,
                                  const std::string& scroll_to)
{
    selected_ = uids;
    // Must be set before context() is called below, which measures from the highlighted block.
    highlighted_ = highlighted;
    cards->highlight_actions(uids, scroll_to);
    cards->update_context(context());
}

std::optional<PromptSync::Ids> ScenarioPromptWidget::context() const
{
    // Signed, so that std::min can compare it with differences of iterators.
    const auto limit = static_cast<std::ptrdiff_t>(settings_->context_limit());
    const std::vector<BlockPtr> blocks = this->blocks();
    const auto middle = std::ranges::find(blocks, highlighted_, &Block::unique_id);
    // No value means that no range is marked: the display is off, the limit of 0 stands for all
    // blocks, or nothing in the list is highlighted.
    if (!settings_->shows_context() || limit == 0 || middle == blocks.end())
        return {};
    // Both sides are cut at the ends of the list. With 10 blocks, the one at index 1 highlighted
    // and a limit of 3, the range starts at 1 - min(3, 1) = 0 and ends at 1 + min(3, 8) = 4.
    const auto first = middle - std::min(limit, middle - blocks.begin());
    const auto last = middle + std::min(limit, blocks.end() - middle - 1);
    return range_between(blocks, (*first)->unique_id(), (*last)->unique_id());
}

void ScenarioPromptWidget::edit_text(const std::string& uid, const ActionDescription& description,
                                     const char* where)
{
    // Text that equals the stored description is no edit, so it neither changes the state nor
    // starts a countdown.
    if (description == description_of(uid))
        return;
    // Taken before edit(), which may change the state. This way the log gets one line when the
    // text becomes dirty and not one for each further edit.
    const bool is_first = state() != SyncState::TEXT_DIRTY;
    sync_.edit(uid, description);
    if (is_first && state() == SyncState::TEXT_DIRTY)
        log(fmt::format("{} edited ({:.8}...) → TEXT_DIRTY", where, uid));
    Q_EMIT text_edited();
    if (settings_->is_automatic() && client_ && state() == SyncState::TEXT_DIRTY)
        sync_.start_countdown(settings_->delay());
}

void ScenarioPromptWidget::fold(const std::string& uid, bool folded)
{
    // folded_ is updated first because look() hands it to the cards. It also outlives them, so a
    // rebuild restores what was folded.
    if (folded)
        folded_.insert(uid);
    else
        folded_.erase(uid);
    if (!cards->toggle_fold(uid, folded, look()))
        rebuild();
}

void ScenarioPromptWidget::remove(const std::string& uid)
{
    // A block that was found also proves that there is a model, which change_blocks() uses
    // unchecked.
    const BlockPtr block = find(uid);
    if (!can_edit() || !block)
        return;
    if (is_structural(*block))
        return log("Cannot delete structural block: " + block->type().key.name);
    // Logged before the removal, while the block still has its parent.
    log(fmt::format("Removed {:.8} from parent {}", uid, block->parent()->type().key.name));
    change_blocks([&](Block& root) { return remove_from_tree(root, uid); });
    // Normally just the one card goes. All are made anew if the cards can't do that or if no block
    // is left.
    if (!cards->remove_action(uid) || blocks().empty())
        rebuild();
    cards->update_context(context());
}

void ScenarioPromptWidget::move(const std::string& uid, const std::string& target, DropPosition position)
{
    // Without a model the call must not be reached. If move_in_tree() refuses, nothing is logged
    // and the cards stay as they are.
    if (can_edit() && model_ &&
        change_blocks([&](Block& root) { return move_in_tree(root, uid, target, position); })) {
        log(fmt::format("Moved {:.8}… {} {:.8}…", uid, enum_text(position), target));
        rebuild();
    }
}

void ScenarioPromptWidget::pick(const InsertionPlace& place)
{
    auto* menu = new QMenu(this);
    // The menu deletes itself when it closes, and its destroyed signal then ends the pick on the
    // cards, whether or not something was chosen. A choice arrives separately, through
    // actions_menu_, at insert().
    menu->setAttribute(Qt::WA_DeleteOnClose);
    actions_menu_->init_menu(*menu, place);
    on(menu, &QObject::destroyed, cards, &BlockEditor::finish_pick);
    menu->popup(QCursor::pos());
}

void ScenarioPromptWidget::insert(const BlockType& type, const InsertionPlace& place)
{
    const BlockPtr block = Block::create(type);
    // The order of the checks matters: the tree is touched only if editing is allowed and a model
    // exists. Past this line the block has a parent.
    if (!can_edit() || !model_ || !change_blocks([&](Block& root) { return insert_at(root, place, block); }))
        return;
    const Block& around = *block->parent();
    // The parent is unfolded, or the new block would be hidden in it.
    folded_.erase(around.unique_id());
    // The root is not among the blocks shown, so a block right below it needs a full rebuild.
    // Elsewhere refreshing the children of one card is enough.
    if (&around == model_->root().get() || !cards->refresh_children(around.unique_id(), look()))
        rebuild();
    // A block without parameters is complete and can be described now. One with parameters is
    // first offered for editing.
    if (type.parameters.empty())
        describe_changes();
    else
        Q_EMIT action_event_signal(EditEventData{block});
}

void ScenarioPromptWidget::run(const std::string& uid, RunMode mode)
{
    const BlockPtr block = find(uid);
    if (!block)
        return;
    const bool is_alone = mode == RunMode::SINGLE;
    Q_EMIT action_event_signal(ExecuteEventData{
        .action = is_alone ? BlocksToRun{block} : BlocksToRun::from(block, mode == RunMode::CONTINUE),
        .force = is_alone});
}

ScenarioPromptWidget::Known ScenarioPromptWidget::look_at_blocks() const
{
    Known known;
    if (!model_)
        return known;
    known.fingerprints = snapshot_fingerprints(model_->root()->children());
    // The pairs of block and parent, in walking order, reveal moves that leave the fingerprints as
    // they were.
    for (const BlockPtr& block : blocks())
        known.order.emplace_back(block->unique_id(), block->parent()->unique_id());
    return known;
}

std::pair<PromptSync::Ids, PromptSync::Ids> ScenarioPromptWidget::differences(const Known& before,
                                                                              const Known& now)
{
    // A block that no longer exists counts as gone and not as changed. With A:1, B:2, C:3 before
    // and A:1, B:5 now, B is changed and C is gone.
    Ids changed = diff_fingerprints(before.fingerprints, now.fingerprints), gone;
    for (const auto& [id, fingerprint] : before.fingerprints)
        if (!now.fingerprints.contains(id)) {
            changed.erase(id);
            gone.insert(id);
        }
    return {changed, gone};
}

// A change that comes from here is none that the descriptions would have to follow.
bool ScenarioPromptWidget::change_blocks(const std::function<bool(Block& root)>& change)
{
    return model_->change_freely([&](Block& root) {
        if (!change(root))
            return false;
        // known_ is brought up to date while the change is still being made, so that
        // mark_actions_outdated() finds no difference when it hears of it. Of the differences,
        // only the deleted ids are passed on.
        const Known now = look_at_blocks();
        sync_.blocks_changed({}, differences(known_, now).second, false);
        known_ = now;
        return true;
    });
}

void ScenarioPromptWidget::mark_actions_outdated()
{
    const Known now = look_at_blocks();
    const auto [changed, gone] = differences(known_, now);
    // A move changes only the order and still counts. known_ is replaced in either case, so the
    // next comparison starts from here.
    const bool is_same = changed.empty() && now.order == known_.order;
    known_ = now;
    if (is_same)
        return;
    log(fmt::format("Fingerprint diff: {} action(s) changed out of {}", changed.size(),
                    now.fingerprints.size()));
    // Starting the timer again puts off its timeout, so a burst of changes ends in one rebuild.
    refreshing_.start();
    const bool is_automatic = settings_->is_automatic();
    // In automatic mode the changes wait for a countdown, which needs a client and at least one
    // changed block, so a mere move starts none. Otherwise the descriptions are fetched right
    // away.
    sync_.blocks_changed(changed, gone, is_automatic);
    if (!is_automatic)
        describe_changes();
    else if (client_ && !changed.empty() && state() == SyncState::TREE_DIRTY)
        sync_.start_countdown(settings_->delay());
}

}
