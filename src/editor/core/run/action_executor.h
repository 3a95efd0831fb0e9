#pragma once

#include <QObject>

#include "editor/core/python/script_thread.h"
#include "editor/core/run/action_context.h"
#include "editor/core/run/blocks_to_run.h"
#include "editor/core/run_log/run_log_recorder.h"
#include "editor/core/session/tarvik_service.h"

#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>

namespace tarvik::editor {

// Runs blocks, or a whole scenario, on a thread of its own, with the robot of the session. Its signals
// arrive on the thread that made it. It serves for one run; destroying it ends the run and waits for its
// thread.
class ActionExecutor final : public QObject, private RunControl
{
    Q_OBJECT

public:
    // The session may be null for runs that need no robot. What the run logs goes into `log`, if there is
    // one, which is complete when the run has finished. `prepare` comes first, on the thread of the run.
    ActionExecutor(BlocksToRun blocks, std::shared_ptr<TarvikService> session, PyRef variables,
                   RunOptions options, double wait_after = 2, std::shared_ptr<RunLog> log = nullptr,
                   std::function<void()> prepare = {});
    ~ActionExecutor() override;

    // Throws RuntimeError while somebody else works with the robot, or when the blocks are gone.
    void start();
    // Ends the waits of the present block; a second call, or `force`, ends its work too.
    void stop(bool force = false);
    bool is_running() const { return is_running_; }
    const ActionContext& context() const { return context_; }
    const PyRef& last_variables() const { return last_variables_; } // as the run left them

    void answer(int request, const Value& answer); // to interaction_requested
    void refuse(int request, const std::string& why);

Q_SIGNALS:
    void action_finished();
    void interaction_requested(int request, const QString& what, const tarvik::Value& values);
    void error(const QString& summary, const QString& detail); // before `finished`, when blocks failed
    void finished();

private:
    struct Answer
    {
        bool given = false;
        Value value;
        std::string refusal;
    };

    void pause() override;
    void block_begins(const Block& block) override;
    void block_ends(const Block&) override;
    void pass_begins(int number) override;
    void pass_ends() override;
    Value ask(const std::string& what, const Value& values) override;
    void work();
    void set_script_thread(bool is_working);
    void sleep(double seconds);

    const BlocksToRun blocks_;
    const std::shared_ptr<TarvikService> session_;
    const double wait_after_;
    const std::function<void()> prepare_;
    PyRef last_variables_;
    ActionContext context_;
    std::unique_ptr<RunLogRecorder> log_;
    std::atomic<bool> is_running_ = false;
    std::thread thread_;

    std::mutex mutex_; // guards what follows
    std::condition_variable changed_;
    int last_request_ = 0;
    std::optional<ScriptThread> script_thread_; // while the run lasts
    Answer answer_;
};

}
