/*
 * Runs the blocks of a scenario and decides for each whether it runs, how it ended and what its
 * failure means for those behind it. start() enters the root, run_body() wraps the work of a
 * block, and do_work() calls the block's own function or carries out its steps, which come back
 * through run_children() to run(). Failures are collected in one growing list, and loops and
 * handlers compare its length with remembered counts instead of removing entries. Only an
 * interruption leaves as an exception. Terms are evaluated here as well, and secrets handed out on
 * the way are remembered, to be masked in messages.
 */
#include "editor/core/run/action_context.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/expression/sentence.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/python/arrays.h"
#include "editor/core/python/evaluator.h"
#include "editor/core/run/failure_sentence.h"
#include "editor/core/run/missing_secrets.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/image.h"
#include "editor/core/values/secret_store.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/interruption.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/config/user_config.h"
#include "tarvik/robot/waiting.h"

#include <fmt/format.h>

namespace tarvik::editor {

namespace {

constexpr double TIME_TO_COMPLETE = 5; // seconds, for what a block has begun when the user stops the run

ValueError nothing_to_write(const std::string& code)
{
    return ValueError(fmt::format("'{}' is None, so there is nothing to write.", code));
}

// A mode that only another version knows is no reason to leave the block out: it fails when it runs.
EnableState mode_of(const Block& block)
{
    try {
        return block.enabled_state();
    } catch (const ValueError&) {
        return EnableState::ENABLED;
    }
}

void forget_pass(Block& block)
{
    if (block.last_iteration())
        block.set_iteration(std::nullopt);
}

// An error raised by Python keeps the name of its Python type; others get theirs from error_name.
std::string kind_of(const std::exception& failure)
{
    auto* raised = dynamic_cast<const ScriptError*>(&failure);
    return raised ? raised->type_name() : error_name(failure);
}

}

ActionContext::ActionContext(PyRef robot, PyRef variables, RunOptions options, RunControl& control)
    : robot_(std::move(robot)), variables_(std::move(variables)), options_(std::move(options)),
      control_(control)
{
}

// Asks until nothing is missing or the user declines, and looks again after each answer, since it
// may have given only some of the secrets. What is still missing then is recorded as a failure of
// each block that needs it, though none has run, so the summaries can report it.
bool ActionContext::has_secrets(const BlocksToRun& blocks)
{
    const std::vector<Block*> to_come = blocks_to_come(blocks);
    // The placeholder of a vault entry doesn't count as a value: it stands under the name even
    // when the vault has nothing for it.
    const auto is_set = [this](const std::string& name) {
        const PyRef value = variables_.attribute("get").call({Value(name)});
        return !value.is_none() && value.type_name() != "VaultSecretValue";
    };
    const auto missing = [&] { return missing_secrets(to_come, options_.vault_entries, is_set); };
    std::vector<MissingSecret> still_missing = missing();
    while (!still_missing.empty() && options_.asks_for_secrets &&
           control_.ask(SECRETS_REQUEST, described(still_missing)).truth())
        still_missing = missing();
    for (const MissingSecret& secret : still_missing)
        for (Block* block : secret.blocks) {
            const RuntimeError failure(secret.problem());
            get_editor_logger("action").error(block->caption().toStdString() + ": " + failure.what());
            mark_failed(*block, failure, sentence_on(*block, failure, 0));
            block->set_state(ExecuteState::ERROR);
        }
    return still_missing.empty();
}

// Which branch it will be, and where a loop ends, nobody knows yet.
std::vector<Block*> ActionContext::blocks_to_come(const BlocksToRun& blocks) const
{
    std::vector<Block*> to_come;
    if (!blocks.first()) {
        for (const BlockPtr& block : blocks)
            add_with_children(*block, to_come);
        return to_come;
    }
    // With a first block, the run has one root, and the climb below ends there.
    const Block* root = blocks.begin()->get();
    add_with_children(*blocks.first(), to_come);
    for (Block* block = blocks.first().get(); block != root; block = block->parent()) {
        Block& around = *block->parent();
        const bool has_passes = around.type().is_loop && &around != root;
        if (has_passes)
            to_come.push_back(&around);
        else if (around.type().execute_children_policy == ActionExecuteChildrenPolicy::SINGLE)
            continue;
        // In a loop with further passes all children may come, elsewhere only those behind the
        // block we climbed from. With root [A, loop [B, C], D] and C as the first, the list
        // becomes C, loop, B, C, D: A is left out, and C is there twice, for this pass and for
        // later ones.
        bool comes = has_passes;
        for (const BlockPtr& child : around.children()) {
            if (comes)
                add_with_children(*child, to_come);
            comes = comes || child.get() == block;
        }
    }
    return to_come;
}

// A block that is switched off takes everything inside it along.
void ActionContext::add_with_children(Block& block, std::vector<Block*>& to_come) const
{
    if (is_switched_off(block))
        return;
    to_come.push_back(&block);
    for (const BlockPtr& child : block.children())
        add_with_children(*child, to_come);
}

// Covers only the modes that depend on the block and the kind of run. Those that depend on
// failures are left to should_run(). A block for production is refused in a test run, unless its
// id is forced.
bool ActionContext::is_switched_off(const Block& block) const
{
    const EnableState state = mode_of(block);
    const bool refused = state == EnableState::DISABLED ||
                         (state == EnableState::ENABLED_PROD && !options_.is_prod) ||
                         (state == EnableState::ENABLED_TEST && options_.is_prod);
    return refused && !options_.forced_ids.contains(block.unique_id());
}

// A stop, a loop that is being left or skipped, and a block switched off come before everything
// else, even before "run always". A block for failures asks has_failed() and not skips_, so
// several of them in a row all run, also when the first has handled the failure.
bool ActionContext::should_run(const Block& block) const
{
    if (stopped_ || (!loops_.empty() && loops_.back()->state != LoopContext::State::running) ||
        is_switched_off(block))
        return false;
    const EnableState state = mode_of(block);
    if (state == EnableState::RUN_ON_FAILURE)
        return has_failed();
    return !skips_ || state == EnableState::RUN_ALWAYS;
}

// Gives it the time-outs of the run, as a script does at its start.
void ActionContext::prepare_robot()
{
    // The flag is set at the first call whatever follows, so the time-outs are given once in a run
    // and a later change by a block stays.
    if (std::exchange(is_robot_prepared_, true) || robot_.is_none())
        return;
    get_user_config().set_implicit_wait(options_.settings.implicit_wait_timeout);
    robot_.attribute("set_animation_timeout").call({Value(options_.settings.animation_timeout)});
}

// The blocks around the first one are entered whatever their mode says: the user wants what is in them.
bool ActionContext::enters(Block& block)
{
    // The beginning is reached: with the way emptied, all blocks from here on follow the usual
    // rules.
    if (&block == first_)
        way_to_first_.clear();
    if (way_to_first_.contains(&block) || should_run(block))
        return true;
    block.set_state(ExecuteState::SKIPPED);
    return false;
}

// A given first block must be the root or lie inside it, because the climb through the parents
// ends only at the root's parent. Each block on the way is stored with the pass in which it
// stands, or with none. Without a first block, passes remembered from an earlier run are
// forgotten.
void ActionContext::start(Block& root, const Block* first)
{
    for (Block* around = root.parent(); around; around = around->parent())
        if (around->last_iteration()) // not shown since the last marks went
            around->set_iteration(around->last_iteration());
    first_ = first;
    if (first) {
        for (const Block* around = first->parent(); around != root.parent(); around = around->parent())
            way_to_first_.emplace(around, around->last_iteration());
    } else {
        root.visit(forget_pass);
    }
    if (enters(root))
        run_body(root);
}

void ActionContext::run(Block& block)
{
    // Blocks that stand before the first one are passed over without a mark: they keep the state
    // they had and are not shown as skipped.
    const bool is_passed_over = !way_to_first_.empty() && &block != first_ && !way_to_first_.contains(&block);
    if (is_passed_over || !enters(block))
        return;
    run_body(block);
    if (!has_failed())
        control_.pause();
}

void ActionContext::run_children(Block& block)
{
    // Goes through a copy, so that the loop stays valid if the list of children changes while they
    // run.
    for (const BlockPtr& child : std::vector(block.children()))
        run(*child);
}

// The state of a block says how it ended. What fails inside it was collected there and is no failure of its
// own.
void ActionContext::run_body(Block& block)
{
    // These are the values to compare with and to go back to: a new failure is one that makes the
    // list longer than it was here, whether it comes from the block or from something inside it.
    const std::size_t failures_before = failures_.size(), left_behind = failures_left_behind_;
    const bool skipped_before = skips_;
    const auto has_new_failure = [&] { return failures_.size() > failures_before; };
    double began = 0;
    control_.block_begins(block);
    block.set_state(ExecuteState::RUNNING);
    // What stands inside a block that runs despite failures must run too, so skipping is lifted
    // for its length and put back at the end.
    if (block.runs_despite_failures())
        skips_ = false;
    try {
        if (!has_failed())
            control_.pause();
        check_interruption();
        began = monotonic_time();
        has_begun_input_ = false;
        only_looks_ = block.is(optional_block());
        do_work(block);
        // do_work() may have set a warning, which must stay. When something inside has failed, the
        // block ends with ERROR but gets no entry of its own.
        if (block.state() == ExecuteState::RUNNING) // and no warning
            block.set_state(has_new_failure() ? ExecuteState::ERROR : ExecuteState::SUCCESS);
    } catch (const StopThreadExecution&) {
        // StopThreadExecution is no std::exception and needs its own handler. The block gets its
        // last state, and the control hears of its end, before the exception goes on to the blocks
        // around.
        block.set_state(ExecuteState::STOPPED);
        control_.block_ends(block);
        throw;
    } catch (const std::exception& failure) {
        // Once the run is interrupted, any error is taken as a result of that: it is not recorded,
        // and the run ends.
        if (interrupted_) {
            block.set_state(ExecuteState::STOPPED);
            control_.block_ends(block);
            throw StopThreadExecution();
        }
        fail(block, failure, monotonic_time() - began);
    }
    // A handler settles all failures so far, but only if nothing failed inside it. goes_on() reads
    // this count to decide whether a loop may continue.
    if (mode_of(block) == EnableState::RUN_ON_FAILURE && !has_new_failure() && !block.type().is_comment)
        failures_handled_ = failures_.size();
    // After a new failure the following blocks are skipped. A block that isn't required adds no
    // entry when it fails itself, so the run goes on behind it.
    skips_ = skipped_before || has_new_failure();
    // A loop inside may have put its failures behind it for its own passes. Outside of it they
    // count again, so that a block for failures behind the loop still runs.
    failures_left_behind_ = left_behind;
    control_.block_ends(block);
}

// Whether a failure is recorded depends on required() alone. A required block with "run always" is
// recorded like others and makes later blocks skip, but is shown with a warning instead of an
// error.
void ActionContext::fail(Block& block, const std::exception& failure, double seconds)
{
    const bool runs_always = mode_of(block) == EnableState::RUN_ALWAYS && !block.is(optional_block());
    const std::string sentence = sentence_on(block, failure, seconds),
                      why = sentence + "\n" + without_secrets(exception_text(failure));
    Logger& log = get_editor_logger("action");
    if (runs_always)
        log.warning(
            fmt::format("Action '{}' failed but continuing (Run Always): {}", block.type().name, why));
    else
        log.log(block.required() ? log_level::ERROR : log_level::WARNING, why);
    if (block.required())
        mark_failed(block, failure, sentence);
    block.set_state(runs_always || !block.required() ? ExecuteState::WARNING : ExecuteState::ERROR);
}

void ActionContext::warn(Block& block, const std::string& remark)
{
    get_editor_logger("action").warning(remark);
    block.set_state(ExecuteState::WARNING, remark);
}

// Everything that can be wrong before the work is found first: mode, robot, needs. A block around
// the first one takes its own path, since its usual work would choose a branch or pass anew.
void ActionContext::do_work(Block& block)
{
    try {
        static_cast<void>(block.enabled_state()); // throws for a mode of another version
        prepare_robot();
        check_needs(block);
        if (way_to_first_.contains(&block))
            run_around_first(block);
        else if (block.type().run)
            block.type().run(block, *this);
        else
            carry_out(block.type().steps(block), block);
    } catch (const ValueNotSetError&) {
        throw block.not_set_error();
    } catch (const Interruption& ending) { // of the user's code, which must not end the editor
        // If the user has interrupted the run, that goes first and ends it. Otherwise the code has
        // ended itself, for instance with sys.exit(), and this becomes a usual failure of the
        // block.
        check_interruption();
        throw RuntimeError("The code ended itself with " + ending.type_name() + ". Let it return instead.");
    }
}

// The first thing that is missing is reported, before the block does any of its work. Needed
// parameters are evaluated for this, so an error in their expressions shows up here too.
void ActionContext::check_needs(const Block& block)
{
    for (const auto& [parameter, message] : block.type().needs)
        if (is_blank(block[parameter]))
            throw ValueError(T(block.type().key.name.c_str(), message.c_str()).toStdString());
    const Parameter* object = block.search_object_parameter();
    if (object && !object->optional && block[object->name].is_null())
        throw ValueError(
            T("ActionContext", "Choose a search object first. It says what to look for on the screen.")
                .toStdString());
    if (block.type().check)
        block.type().check(block, *this);
}

// An unset parameter is blank without being evaluated. After that the value decides: one that
// counts as false, or a text of spaces only, is blank.
bool ActionContext::is_blank(const ParameterValue& value)
{
    if (!value.content() || value.is_null())
        return true;
    PyRef content = evaluate(value.term());
    return !content.truth() || trim(content.text()).empty();
}

// The caption, the error and the names of loop items can each quote a secret, so the finished
// sentence is masked as a whole.
std::string ActionContext::sentence_on(const Block& block, const std::exception& failure,
                                       double seconds) const
{
    QString text = block.caption() + ": " + failure_sentence(failure, seconds) + items_at_work();
    if (robot_.type_name() == "DesktopRobot" && may_be_behind_editor(failure))
        text +=
            ". " + T("ActionContext",
                     "The robot doesn't see what is behind the editor's windows. If it is there, move them "
                     "away or make them smaller.");
    return without_secrets(text.toStdString());
}

// " (mail: Invoice 4711, ann@example.com)", of all loops around the block: whoever reads of a failure that
// was handled must find what it was about.
QString ActionContext::items_at_work() const
{
    QStringList items;
    for (const LoopContext* loop : loops_) {
        if (loop->item.empty())
            continue;
        // This runs while another failure is being reported, so an error here only leaves the item
        // out and doesn't replace that failure.
        try {
            const PyRef name_of = PyRef::imported("tarvik_editor.support", "RunContext").attribute("name_of");
            const std::string name = name_of.call({variables_[Value(loop->item)]}).text();
            items.append(QString::fromStdString(loop->item + ": " + name));
        } catch (const std::exception&) { // the user's code has deleted it, or it can't be written
        }
    }
    return items.isEmpty() ? QString() : " (" + items.join("; ") + ")";
}

// Expects a sentence that is already masked, as sentence_on() returns it, and masks the message
// and the trace itself. Entries are only added: the counts of handled and left-behind failures
// rely on a list that doesn't shrink.
void ActionContext::mark_failed(const Block& block, const std::exception& failure, std::string sentence)
{
    auto* raised = dynamic_cast<const ScriptError*>(&failure);
    failures_.push_back({.action_id = block.unique_id(),
                         .action_name = block.type().name,
                         .sentence = std::move(sentence),
                         .kind = kind_of(failure),
                         .message = without_secrets(failure.what()),
                         .trace = without_secrets(raised ? raised->trace() : exception_text(failure))});
}

// Python quotes in its errors what it was given: "invalid literal for int(): '...'".
std::string ActionContext::without_secrets(std::string text) const
{
    // Secrets come from two places: those that a term took from the vault, also as plain text, and
    // those that stand among the variables now.
    std::vector<std::string> secrets(used_secrets_.begin(), used_secrets_.end());
    PyIteration values(variables_.attribute("values").call());
    for (PyRef value; values.next(value);)
        if (value.type_name() == "Secret")
            secrets.push_back(value.text());
    // Longest first: with "abc" before "abcdef", the longer one would become "********def" and
    // show its end.
    std::ranges::sort(secrets, std::greater(), &std::string::size); // one may be a part of another
    for (const std::string& secret : secrets)
        if (!secret.empty())
            text = replace_all(text, secret, "********");
    return text;
}

void ActionContext::trigger_end()
{
    // The deadline must be there before the stop is seen. The other way round, a waiting block
    // could find the stop with a deadline of 0 and be interrupted in the middle of its input.
    last_moment_ = monotonic_time() + TIME_TO_COMPLETE;
    stopped_ = true;
}

// After a stop at 100 s the last moment is 105. At 102, a block that has begun its input and needs
// 2 s more may go on, as 104 is before 105; with 4 s to go it is interrupted. A block that has
// begun nothing is interrupted at its next check. Work that only looks doesn't count as begun.
void ActionContext::check_wait(bool is_at_work, double seconds_to_go)
{
    const bool has_begun = has_begun_input_ || (is_at_work && !only_looks_);
    const bool may_complete = has_begun && monotonic_time() + seconds_to_go < last_moment_;
    if (stopped_ && !may_complete)
        interrupt();
    check_interruption();
}

void ActionContext::check_interruption() const
{
    if (interrupted_)
        throw StopThreadExecution();
}

// Without asking which branch or pass it would be now. A loop that stands nowhere, or with which the run
// ends, has no further passes.
void ActionContext::run_around_first(Block& block)
{
    // A stored pass counts even if its number is 0, since the test is whether there is one. The
    // parent of the root is not on the way, so a root that is a loop gets no further passes.
    const bool has_passes = way_to_first_.at(&block) && way_to_first_.contains(block.parent());
    const auto leads_there = [&](const BlockPtr& child) {
        return child.get() == first_ || way_to_first_.contains(child.get());
    };
    // One child is the first block or leads to it, as this block is on the way, so the search
    // finds it. For a loop without further passes, begin_pass says no at once: loop() does the
    // present pass without asking it, and ends when it asks for the next.
    if (block.type().execute_children_policy == ActionExecuteChildrenPolicy::SINGLE)
        run(**std::ranges::find_if(block.children(), leads_there));
    else if (block.type().is_loop && !has_passes)
        loop(block, [](int) { return false; });
    else if (block.type().run)
        block.type().run(block, *this);
    else
        carry_out(block.type().steps(block), block);
}

// Each pass asks begin_pass, clears the marks inside, runs the children and then decides whether
// another may follow. A stop ends the loop before its next pass, without an exception.
void ActionContext::loop(Block& block, const std::function<bool(int)>& begin_pass, LoopContext loop)
{
    // The stack holds a pointer to the parameter of this function, so it has to be removed on each
    // way out, exceptions included.
    struct OnStack
    {
        std::vector<LoopContext*>& loops;
        OnStack(std::vector<LoopContext*>& loops, LoopContext& loop) : loops(loops)
        {
            loops.push_back(&loop);
        }
        ~OnStack() { loops.pop_back(); }
    } on_stack(loops_, loop);

    const bool had_failed = has_failed();
    bool is_in_pass = false;
    int number = 0;
    // The run begins inside this loop, so its stored pass is continued and not begun again. With
    // pass 3 stored, the children run as pass 3, their marks stay, and the first call is
    // begin_pass(4).
    if (const auto here = way_to_first_.find(&block); here != way_to_first_.end()) {
        is_in_pass = true;
        number = here->second.value_or(0);
        block.set_iteration(here->second);
    }
    for (; !stopped_; ++number) {
        check_interruption();
        // The last pass may have ended as skipped, and should_run() would then refuse all children
        // of this one.
        loop.state = LoopContext::State::running;
        if (!std::exchange(is_in_pass, false)) {
            if (!begin_pass(number))
                return;
            for (const BlockPtr& child : block.children())
                child->visit([](Block& inside) {
                    forget_pass(inside);
                    inside.clear_state();
                });
        }
        control_.pass_begins(number);
        // Tells the control of the end of the pass also when an interruption is thrown through it.
        struct EndsInAnyCase
        {
            RunControl& control;
            ~EndsInAnyCase() { control.pass_ends(); }
        } pass{control_};
        run_children(block);
        // A skipped pass is no reason to end: the state is reset above and the next pass begins.
        if (loop.state == LoopContext::State::left || (skips_ && loop.ends_with_failure) ||
            !goes_on(block, had_failed))
            return;
    }
}

// Whether there is anything left to do behind a pass. One that has failed stays as it is, to be looked at,
// unless another one can follow.
bool ActionContext::goes_on(const Block& loop, bool had_failed)
{
    if (!skips_)
        return true;
    // Nobody has handled the failure. Another pass makes sense only if a direct child runs despite
    // failures; skips_ stays set, so the others are skipped in it.
    if (failures_handled_ < failures_.size())
        return std::ranges::any_of(loop.children(), &Block::runs_despite_failures);
    skips_ = false;
    // After two failures, both handled, the count becomes 2 and has_failed() says no, so a block
    // for failures waits for a third one. If there was a failure before the loop began, it must
    // still be seen inside, and the count stays.
    if (!had_failed)
        failures_left_behind_ = failures_.size();
    return true;
}

// All steps work for the same block, also those nested in a scope. The last kind marks the place
// of the children, so steps before and after it stand around their run.
void ActionContext::carry_out(const Steps& steps, Block& block)
{
    for (const Step& step : steps)
        std::visit(
            [&]<class Kind>(const Kind& kind) {
                if constexpr (std::is_same_v<Kind, steps::Do>) {
                    evaluate(kind.term);
                } else if constexpr (std::is_same_v<Kind, steps::Assign>) {
                    set_variable(kind.variable, evaluate(kind.value));
                } else if constexpr (std::is_same_v<Kind, steps::Let>) {
                    // Assigning and not only inserting matters in a loop, where the next pass sets
                    // the same name again.
                    locals_.insert_or_assign(kind.name, evaluate(kind.value));
                } else if constexpr (std::is_same_v<Kind, steps::With>) {
                    PyScope scope(evaluate(kind.scope));
                    carry_out(kind.inside, block);
                    // Reached only if nothing inside has thrown.
                    scope.leave();
                } else {
                    run_children(block);
                }
            },
            step.kind());
}

PyRef ActionContext::evaluate(const Term& term)
{
    return std::visit(
        [&]<class Kind>(const Kind& kind) -> PyRef {
            if constexpr (std::is_same_v<Kind, terms::Literal>) {
                // Python code expects pictures as numpy arrays, so a picture goes over as one;
                // other literals go over as they are.
                if (auto* picture = picture_in(kind.value))
                    return array_from_npy(to_npy(*picture));
                return kind.value;
            } else if constexpr (std::is_same_v<Kind, terms::Expression>) {
                return evaluate_expression(kind.code);
            } else if constexpr (std::is_same_v<Kind, terms::Typed>) {
                return PyRef::imported("tarvik_editor.sandbox", "text_of")
                    .call({Value(kind.text), variables_});
            } else if constexpr (std::is_same_v<Kind, terms::Source>) {
                return PyRef::imported("tarvik_editor.support", "evaluate").call({Value(kind.code)});
            } else if constexpr (std::is_same_v<Kind, terms::Robot>) {
                return robot_;
            } else if constexpr (std::is_same_v<Kind, terms::Variables>) {
                return variables_;
            } else if constexpr (std::is_same_v<Kind, terms::Runtime>) {
                PyRef found = PyRef::imported("tarvik");
                // A path with dots is followed one attribute at a time, starting at the package.
                for (const std::string& name : split(kind.path, "."))
                    found = found.attribute(name);
                return found;
            } else if constexpr (std::is_same_v<Kind, terms::Support>) {
                return PyRef::imported("tarvik_editor.support", kind.name);
            } else if constexpr (std::is_same_v<Kind, terms::Imported>) {
                return PyRef::imported(kind.module, kind.name);
            } else if constexpr (std::is_same_v<Kind, terms::CodeModule>) {
                return PyRef::imported("tarvik_editor.support", "code_module")
                    .call({Value(kind.name), Value(kind.code)});
            } else if constexpr (std::is_same_v<Kind, terms::Local>) {
                // Throws if no Let step has set the name before.
                return locals_.at(kind.name);
            } else if constexpr (std::is_same_v<Kind, terms::Setting>) {
                return setting(kind.name);
            } else if constexpr (std::is_same_v<Kind, terms::VaultSecret>) {
                const Secret secret = needed_secret(kind.key);
                // Remembered before the value goes out: as plain text it can no longer be told
                // from other texts, and without_secrets() could not find it among the variables.
                used_secrets_.insert(secret.plain_text());
                return kind.is_plain ? Value(secret.plain_text()) : Value(secret);
            } else if constexpr (std::is_same_v<Kind, terms::Member>) {
                return evaluate(kind.object).attribute(kind.name);
            } else if constexpr (std::is_same_v<Kind, terms::Call>) {
                return call(kind);
            } else if constexpr (std::is_same_v<Kind, terms::List>) {
                std::vector<PyRef> items;
                for (const Term& item : kind.items)
                    items.push_back(evaluate(item));
                return list_of(items);
            } else {
                std::vector<std::pair<PyRef, PyRef>> entries;
                for (const auto& [key, value] : kind.entries)
                    entries.emplace_back(evaluate(key), evaluate(value));
                return dict_of(entries);
            }
        },
        term.kind());
}

// A sentence in which a value is missing fails; this says which variable it is.
PyRef ActionContext::evaluate_expression(const std::string& code)
{
    try {
        return editor::evaluate(code, variables_);
    } catch (const std::exception&) {
        // Looks for the cause only after the failure. Each value in the sentence is evaluated
        // alone, and the first that is None is named. If the code is no sentence, or no value is
        // None, the first error goes on unchanged.
        const auto parts = parts_of_sentence(QString::fromStdString(code));
        for (const SentencePart& part : parts.value_or(std::vector<SentencePart>()))
            if (part.is_value && !part.content.contains('(') && // what is called may not give the same twice
                editor::evaluate(part.content.toStdString(), variables_).is_none())
                throw nothing_to_write(part.content.toStdString());
        throw;
    }
}

PyRef ActionContext::call(const terms::Call& call)
{
    // Of None the user would hear only that it is no text, and not where it came from.
    const auto* support = std::get_if<terms::Support>(&call.function.kind());
    const bool writes = support && (support->name == "format_to_locale" || support->name == "as_text");
    // Only an argument that is itself an expression is checked, since its code is what the message
    // shows. Other functions may get None.
    const auto value_of = [&](const Term& term) {
        PyRef value = evaluate(term);
        if (const auto* typed = std::get_if<terms::Expression>(&term.kind());
            writes && typed && value.is_none())
            throw nothing_to_write(typed->code);
        return value;
    };
    PyRef function = evaluate(call.function);
    std::vector<PyRef> arguments;
    std::vector<std::pair<std::string, PyRef>> named;
    for (const Term::Argument& argument : call.arguments)
        if (argument.name.empty())
            arguments.push_back(value_of(argument.term));
        else
            named.emplace_back(argument.name, value_of(argument.term));
    // Evaluating the arguments may have taken a while. If the run was interrupted meanwhile, the
    // function must not begin.
    check_interruption();
    return function.call(arguments, named);
}

PyRef ActionContext::setting(const std::string& name)
{
    if (name == "temp_dir" || name == "log_folder") {
        const std::string& folder = name == "temp_dir" ? options_.temporary_folder : options_.log_folder;
        if (folder.empty())
            throw RuntimeError("The run has no folder for its files.");
        return PyRef::imported("pathlib", "Path").call({Value(folder)});
    }
    // Gives the sentences of all failures of the run, also of those that were handled or left
    // behind by a loop.
    if (name == "failures") {
        ValueList sentences;
        std::ranges::transform(failures_, std::back_inserter(sentences), &CollectedException::sentence);
        return Value(sentences);
    }
    // Any name not treated above gives the formats, so a new setting needs its own branch before
    // this line.
    return name == "locale_name" ? Value(options_.settings.locale_name)
                                 : Value(options_.settings.locale_formats);
}

// A single failure stands alone without a bullet; two give "• first\n• second", and none gives an
// empty text.
std::string ActionContext::failures_summary() const
{
    if (failures_.size() == 1)
        return failures_.front().sentence;
    std::string summary;
    for (const CollectedException& failure : failures_)
        summary += (summary.empty() ? "• " : "\n• ") + failure.sentence;
    return summary;
}

std::string ActionContext::failures_detail() const
{
    std::string detail;
    for (std::size_t i = 0; i < failures_.size(); ++i) {
        const CollectedException& failure = failures_[i];
        // Counts from 1. An entry ends with a line break and the next one begins with another,
        // which leaves an empty line between them.
        detail += fmt::format("{}=== Exception {}: {} ({}) ===\nError: {}\nTraceback:\n{}\n", i ? "\n" : "",
                              i + 1, failure.action_name, failure.action_id, failure.message, failure.trace);
    }
    return detail;
}

}
