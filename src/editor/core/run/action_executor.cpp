/*
 * Runs blocks on a worker thread while other threads steer it. start() takes the session's lock
 * and launches work(), which gives the lock back and closes the log before it reports the end by
 * signals. Meanwhile stop(), answer() and refuse() come in from outside: they change state and
 * wake changed_, on which sleep(), pause() and ask() wait. mutex_ guards the answer and the script
 * thread they share.
 */
#include "editor/core/run/action_executor.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/interruption.h"
#include "tarvik/base/sleep.h"

#include <chrono>

namespace tarvik::editor {

namespace {

constexpr double SLICE = 0.1; // seconds after which a wait looks whether it shall go on

// The user may change them right after the run.
PyRef copy_of(const PyRef& variables)
{
    try {
        return PyRef::imported("builtins", "dict").call({variables});
    } catch (...) { // an interrupt that comes late
        return variables;
    }
}

}

// The two callbacks use context_, whose construction is still waiting for this robot, so they may
// be called only after the constructor is through.
ActionExecutor::ActionExecutor(BlocksToRun blocks, std::shared_ptr<TarvikService> session, PyRef variables,
                               RunOptions options, double wait_after, std::shared_ptr<RunLog> log,
                               std::function<void()> prepare)
    : blocks_(std::move(blocks)), session_(std::move(session)), wait_after_(wait_after),
      prepare_(std::move(prepare)),
      context_(session_ ? session_->create_runner_robot({.waits = [this] { context_.check_wait(); },
                                                         .begins_input = [this] { context_.begins_input(); }})
                        : PyRef(),
               std::move(variables), std::move(options), *this),
      log_(log ? std::make_unique<RunLogRecorder>(std::move(log)) : nullptr)
{
}

ActionExecutor::~ActionExecutor()
{
    // Forced, so that a block at work is interrupted too and join() need not wait for its regular
    // end.
    stop(true);
    if (thread_.joinable())
        thread_.join();
}

void ActionExecutor::start()
{
    if (!blocks_.are_there())
        throw RuntimeError("The block to begin with was read anew from its file. Choose it again.");
    // Checked last, so that the refusal above leaves the session unlocked. work() unlocks it, on
    // the other thread.
    if (session_ && !session_->try_lock())
        throw RuntimeError("The robot is busy. Try again when its present work has ended.");
    is_running_ = true;
    thread_ = std::thread([this] { work(); });
}

void ActionExecutor::stop(bool force)
{
    if (force || context_.should_stop())
        context_.interrupt();
    else
        context_.trigger_end();
    // The context has changed before the lock is taken: a waiting thread either sees that when it
    // tests, or already waits and gets the notification.
    std::lock_guard lock(mutex_);
    changed_.notify_all();
    if (context_.is_interrupted() && script_thread_)
        script_thread_->interrupt();
}

void ActionExecutor::set_script_thread(bool is_working)
{
    std::lock_guard lock(mutex_);
    script_thread_.reset();
    if (is_working)
        script_thread_.emplace();
}

void ActionExecutor::work()
{
    set_script_thread(true);
    ScopedSleep interruptible([this](double seconds) { sleep(seconds); });
    std::string own_failure; // of the run itself, which must not end the editor
    try {
        if (prepare_)
            prepare_();
        // Without its secrets no block starts, but the steps after the try still run, so
        // `finished` comes then too.
        if (context_.has_secrets(blocks_))
            for (const BlockPtr& block : blocks_)
                context_.start(*block, blocks_.first().get());
    } catch (const StopThreadExecution&) {
    } catch (const Interruption&) {
    } catch (const std::exception& failure) {
        own_failure = exception_text(failure);
    }
    set_script_thread(false);
    last_variables_ = copy_of(context_.variables());
    // This precedes the signals, so whoever hears `finished` finds the session given back and
    // is_running() false.
    if (session_)
        session_->unlock();
    log_.reset();
    is_running_ = false;
    if (!own_failure.empty() || !context_.collected_exceptions().empty())
        Q_EMIT error(QString::fromStdString(context_.failures_summary() + own_failure),
                     QString::fromStdString(context_.failures_detail() + own_failure));
    Q_EMIT finished();
}

// Who sleeps for no time is at work, as on a request, and asks whether to go on.
void ActionExecutor::sleep(double seconds)
{
    const double end = monotonic_time() + seconds;
    context_.check_wait(seconds == 0);
    // The time left is measured against `end` anew, so a notification meant for another wait does
    // not shorten this one: 0.25 s becomes slices of 0.1, 0.1 and about 0.05.
    for (double left = seconds; left > 0; left = end - monotonic_time()) {
        std::unique_lock lock(mutex_);
        changed_.wait_for(lock, std::chrono::duration<double>(std::min(left, SLICE)));
        context_.check_wait(false, end - monotonic_time());
    }
}

void ActionExecutor::pause()
{
    std::unique_lock lock(mutex_);
    changed_.wait_for(lock, std::chrono::duration<double>(wait_after_),
                      [&] { return context_.should_stop(); });
}

void ActionExecutor::block_begins(const Block& block)
{
    if (log_)
        log_->push(LogNodeType::ACTION, block.unique_id());
}

void ActionExecutor::block_ends(const Block&)
{
    if (log_)
        log_->pop();
    Q_EMIT action_finished();
}

void ActionExecutor::pass_begins(int number)
{
    if (log_)
        log_->push(LogNodeType::ITERATION, number);
}

void ActionExecutor::pass_ends()
{
    if (log_)
        log_->pop();
}

Value ActionExecutor::ask(const std::string& what, const Value& values)
{
    std::unique_lock lock(mutex_);
    answer_ = {};
    int request = ++last_request_;
    // Unlocked for the signal, since a receiver that is called directly may answer at once, and
    // answer() takes the same mutex.
    lock.unlock();
    Q_EMIT interaction_requested(request, QString::fromStdString(what), values);
    lock.lock();
    changed_.wait(lock, [&] { return answer_.given || context_.should_stop(); });
    if (!answer_.given)
        context_.check_wait();
    if (!answer_.refusal.empty())
        throw RuntimeError(answer_.refusal);
    return answer_.value;
}

void ActionExecutor::answer(int request, const Value& answer)
{
    std::lock_guard lock(mutex_);
    // Only the first reply to the latest request counts: while request 4 is open, a late reply to
    // 3 is dropped.
    if (request == last_request_ && !answer_.given)
        answer_ = {.given = true, .value = answer};
    changed_.notify_all();
}

void ActionExecutor::refuse(int request, const std::string& why)
{
    std::lock_guard lock(mutex_);
    // `why` must not be empty, since ask() knows a refusal by its text.
    if (request == last_request_ && !answer_.given)
        answer_ = {.given = true, .refusal = why};
    changed_.notify_all();
}

}
