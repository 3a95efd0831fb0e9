// What the tab asks of the AI service, and what becomes of the answers.
#include "editor/core/assistant/failure_text.h"
#include "editor/core/assistant/operations.h"
#include "editor/core/assistant/scenario_requests.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/assistant/action_block_widget.h"
#include "editor/ui/assistant/prompt_settings_menu.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "tarvik/base/text.h"

#include <QLineEdit>

#include <fmt/format.h>

#include <algorithm>
#include <ranges>

namespace tarvik::editor {

using namespace std::chrono_literals;

namespace {

// Why the service couldn't do what the user wants.
QString reasons(const ActionOperationsResponse& answer)
{
    // Only operations marked UNKNOWN that carry a reasoning contribute. If there are none, a
    // general sentence is returned, so the note is never empty for lack of reasons.
    QStringList reasons;
    for (const cloud::ActionOperationItem& item : answer.operations)
        if (item.operation == cloud::ActionsOperation::UNKNOWN && item.reasoning)
            reasons.push_back(QString::fromStdString(*item.reasoning));
    return reasons.isEmpty() ? T("ScenarioPromptWidget", "The AI returned no changes to apply.")
                             : reasons.join(' ');
}

}

Surroundings ScenarioPromptWidget::surroundings() const
{
    return {.robot_type = robot_type_, .variables = variables_};
}

std::vector<BlockPtr> ScenarioPromptWidget::missing_descriptions() const
{
    // Starts from all blocks and drops the structural ones and those with a description that is
    // not stale. Of 5 blocks with 1 structural, 3 described and 1 of these stale, 2 remain: the
    // stale one and the one never described.
    std::vector<BlockPtr> missing = blocks();
    std::erase_if(missing, [this](const BlockPtr& block) {
        const std::string& uid = block->unique_id();
        return is_structural(*block) || (sync_.descriptions().contains(uid) && !sync_.is_stale(uid));
    });
    return missing;
}

void ScenarioPromptWidget::fetch_missing_descriptions(bool is_wanted)
{
    // Nothing is asked while another request is live. Blocks left out because of that are still
    // missing later, and end_describing() looks again for those that changed meanwhile.
    if (!client_ || sync_.has_live())
        return;
    if (const std::vector<BlockPtr> missing = missing_descriptions(); !missing.empty())
        describe(missing, false, is_wanted);
}

// By itself. A service that failed to do so is not asked with every change, only when the user wants it.
void ScenarioPromptWidget::describe_changes()
{
    if (!has_failed_to_describe_)
        fetch_missing_descriptions(false);
}

void ScenarioPromptWidget::sync_from_tree()
{
    if (!client_)
        return;
    const std::vector<BlockPtr> missing = missing_descriptions();
    // Stale blocks are part of the missing ones and are counted only to tell the two apart in the
    // log.
    const auto stale = std::ranges::count_if(
        missing, [this](const BlockPtr& block) { return sync_.is_stale(block->unique_id()); });
    log(fmt::format("Sync from tree: {} total, {} missing, {} to fetch", blocks().size(),
                    std::ssize(missing) - stale, missing.size()));
    // Without a request no answer will come to settle the pending change, so discard() does it
    // here.
    if (missing.empty()) {
        log("Nothing to fetch — all descriptions up to date.");
        return sync_.discard();
    }
    describe(missing, true);
}

void ScenarioPromptWidget::describe(const std::vector<BlockPtr>& blocks, bool is_awaited, bool is_wanted)
{
    Ids ids;
    for (const BlockPtr& block : blocks)
        ids.insert(block->unique_id());
    // The number identifies this request from now on. The callbacks below compare it with what is
    // live, so that an answer to a cancelled or replaced request changes nothing.
    const int number = sync_.describe(ids, is_awaited);
    // Descriptions reach sync_ in parts as they arrive, which is why take_end only looks at
    // whether there were any.
    auto arrived = describing_.telling<Descriptions>(
        [this, number](const Descriptions& part) { sync_.take_descriptions(number, part); });
    // The task has its own reference to the client and a finished request, so it needs neither
    // client_, which may be replaced meanwhile, nor the tree.
    const auto fetch = [client = client_, request = descriptions_request(surroundings(), blocks), arrived] {
        return fetch_descriptions(*client, request, arrived);
    };
    const auto take_end = [this, number, is_wanted](const Descriptions& all) {
        if (sync_.is_live(number))
            end_describing(number, !all.empty(), is_wanted);
    };
    describing_.run(fetch, take_end, [this, number, is_wanted](std::exception_ptr failure) {
        // Remembered even if the request is no longer live, which keeps describe_changes() from
        // asking again by itself. The user is told only about a live one.
        has_failed_to_describe_ = true;
        if (sync_.is_live(number))
            fail(failure, is_wanted);
    });
}

void ScenarioPromptWidget::end_describing(int request, bool has_answer, bool is_wanted)
{
    // Comes before any note: a note belongs to the state in which it was made, and show_banner()
    // drops it once the state differs. The next fetch also needs this request to be over.
    end_request();
    has_failed_to_describe_ = !has_answer;
    if (!has_answer)
        return note_failure(
            T("ScenarioPromptWidget", "The AI service described no action. The log tells why."), is_wanted);
    forget_failure();
    // Blocks that changed while the request was under way have a description that is already out
    // of date, so another round follows.
    if (sync_.is_stale_since(request))
        fetch_missing_descriptions(is_wanted);
}

void ScenarioPromptWidget::send_text()
{
    // Comes before before_edits() is read, so that an edit the panel reports now is part of the
    // request.
    descriptions_panel->tell_edit();
    if (!client_ || !model_)
        return log("send_text_to_llm: skipped — no client or model");
    // Holds the descriptions from before the edits. Its keys are the blocks edited, and these are
    // what sync_ is told the request is about.
    const Descriptions before = sync_.before_edits();
    OperationsRequest request = edits_request(*model_->root(), sync_.descriptions(), before,
                                              settings_->context_limit(), surroundings());
    if (request.prompt.empty())
        return log("send_text_to_llm: skipped — empty prompt");
    const auto edits = std::views::keys(before);
    send(std::move(request), {edits.begin(), edits.end()});
}

void ScenarioPromptWidget::send_instruction(const QString& text, const InsertionPlace& place)
{
    if (!client_ || !model_) {
        log("Instruction submitted but no client/model");
        // Kept so that rebuild() can put the text back into a slot instead of losing it.
        failed_ = {text, place};
        return rebuild();
    }
    // Stays set until the answer is accepted. If the request ends otherwise, end_request() moves
    // it to failed_, and cancel() drops it.
    instruction_ = {text, place};
    send(insertion_request(*model_->root(), place, text.toStdString(), surroundings()), {});
}

// An edited description changes its block at once; else the block gets a new description.
void ScenarioPromptWidget::sync_single_action(const std::string& uid)
{
    const BlockPtr block = find(uid);
    if (!client_ || !can_edit() || !block)
        return;
    descriptions_panel->tell_edit();
    // Only a block that was edited has an entry here. For others the block is right and the words
    // are fetched again.
    if (!sync_.before_edits().contains(uid)) {
        log("Sync action " + uid + ": re-fetching description from tree");
        return describe({block}, true);
    }
    log("Sync action " + uid + ": description edited → applying to tree");
    // The high text is preferred, and the low one is used if it is blank. With high "  " and low
    // "open gripper ", "open gripper" is sent. The last argument of send() skips the preview.
    const auto [high, low] = description_of(uid);
    send(operations_request(trim(high).empty() ? trim(low) : trim(high), surroundings(), {block}), {uid},
         false);
}

void ScenarioPromptWidget::send(OperationsRequest request, const Ids& edits, bool is_previewed)
{
    const QString prompt = QString::fromStdString(request.prompt);
    // The prompt is read here, before the request is moved into the task below.
    log(fmt::format("Sending to LLM: {} context actions, prompt length cleaned={} chars",
                    request.outline.ids.size(), prompt.size()));
    debug_panel->appendPlainText("Prompt: " + prompt); // and not into the log: people write passwords there
    const int number = sync_.ask(edits);
    // Serves two cases: a request that failed, and an answer that could not be taken in. Either
    // way the user gets a message.
    const auto failed = [this, number](std::exception_ptr failure) {
        if (sync_.is_live(number))
            fail(failure);
    };
    asking_.run(
        [client = client_, request = std::move(request)] { return generate_operations(*client, request); },
        [this, number, is_previewed, failed](ActionOperationsResponse answer) {
            if (!sync_.is_live(number))
                return log("Ignoring late LLM result (already cancelled)");
            // An exception while the answer is processed is handled like a failed request, so that
            // the tab does not stay in its loading state.
            try {
                take_answer(std::move(answer), is_previewed);
            } catch (...) {
                failed(std::current_exception());
            }
        },
        failed);
}

void ScenarioPromptWidget::take_answer(ActionOperationsResponse answer, bool is_previewed)
{
    has_failed_to_describe_ = false; // it is there now
    const Block& root = *model_->root();
    // For an instruction typed into the topmost slot, new actions are moved before the first block
    // found, provided there is one. The conditions come first because the last one already alters
    // the answer.
    if (const std::vector<BlockPtr> top = described(root.children());
        instruction_ && instruction_->place.after == TOP_ANCHOR_UID && !top.empty() &&
        reposition_new_actions_before(answer, top.front()->unique_id(), collect_tree_ids(root)))
        log(fmt::format("Re-anchored top insert before {:.8}…", top.front()->unique_id()));

    // The operations are tried on a preview first. If none has an effect, the request ends with
    // the reasons given, and end_request() returns the instruction to its slot.
    if (count_operations(preview_operations(answer, root).result).empty()) {
        end_request();
        return note(reasons(answer));
    }
    // Only now is the instruction done with. Cleared any earlier, it could not be given back after
    // a failure.
    instruction_.reset();
    sync_.propose(std::move(answer), true);
    // Automatic mode and the sync of a single block skip the preview. While the tab is locked, the
    // proposal waits for the user in any case.
    if (!is_locked_ && (settings_->is_automatic() || !is_previewed))
        apply();
    else
        rebuild();
}

void ScenarioPromptWidget::fail(std::exception_ptr failure, bool is_wanted)
{
    const QString message = failure_text(failure, is_wanted);
    log("Task failed: " + message.toStdString());
    end_request();
    note_failure(is_wanted ? fill(T("ScenarioPromptWidget", "Error: {}"), {message}) : message, is_wanted);
}

// An instruction that was not carried out goes back to where it was typed.
void ScenarioPromptWidget::end_request()
{
    // Must come first: rebuild() puts itself off while a slot is generating in the loading state,
    // and it restores a failed instruction only when editing is allowed.
    sync_.end_request();
    if (instruction_)
        failed_ = std::exchange(instruction_, {});
    if (failed_ || is_rebuild_due_)
        rebuild();
}

void ScenarioPromptWidget::cancel()
{
    log("User cancelled LLM request");
    (asking_.is_running() ? asking_ : describing_).drop();
    // The member end_request() is avoided on purpose: with the instruction cleared and only sync_
    // told, cancelled text does not return to the slot.
    instruction_.reset();
    sync_.end_request();
    rebuild();
}

void ScenarioPromptWidget::show_scoped_preview(ActionOperationsResponse proposal)
{
    log("Scoped dialog preview received");
    sync_.propose(std::move(proposal), false);
    rebuild();
}

void ScenarioPromptWidget::apply()
{
    if (!sync_.proposal() || !model_ || is_locked_)
        return;
    // Lives outside the change because its warnings are shown afterwards.
    OperationResult result;
    change_blocks([&](Block& root) {
        result = apply_operations(*sync_.proposal(), root);
        sync_.applied(result); // before the project hears of the change, so that one step back undoes both
        // If no operation took effect, the change counts as not made, and change_blocks() leaves
        // known_ alone.
        return !count_operations(result).empty();
    });
    rebuild();
    QStringList warnings;
    for (const std::string& warning : result.warnings)
        warnings.push_back(QString::fromStdString(warning));
    if (!warnings.isEmpty())
        note(warnings.join(' '));
    describe_changes();
}

void ScenarioPromptWidget::discard()
{
    // State and descriptions are copied first, as discard() may change both and they are compared
    // afterwards.
    const SyncState state = this->state();
    const Descriptions descriptions = sync_.descriptions();
    sync_.discard();
    if (sync_.descriptions() != descriptions)
        Q_EMIT text_edited(); // so that a step back brings the user's words again
    // Only a preview has put other cards in place. In the other states descriptions_changed
    // updates the existing ones.
    if (state == SyncState::PREVIEW)
        rebuild();
}

void ScenarioPromptWidget::tick()
{
    // The step must equal the interval of counting_, which calls this. A delay of 2 s thus takes
    // eight calls.
    if (!sync_.tick(250ms) || !client_)
        return;
    // A card with focus and modified text means the user is still at it. The full delay starts
    // again rather than sending half a sentence or replacing it.
    const bool is_typing = std::ranges::any_of(cards->cards(), [](const ActionBlockWidget* card) {
        return card->label().isModified() && card->label().hasFocus();
    });
    if (is_typing)
        return sync_.start_countdown(settings_->delay());
    if (state() == SyncState::TREE_DIRTY)
        sync_from_tree();
    else if (state() == SyncState::TEXT_DIRTY)
        send_text();
}

}
