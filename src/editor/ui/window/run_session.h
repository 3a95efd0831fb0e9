#pragma once

#include "editor/core/archive/run_archive.h"
#include "editor/core/run/action_executor.h"
#include "editor/ui/window/run_saver.h"

#include <optional>

namespace tarvik::editor {

struct RunOrder
{
    BlocksToRun blocks;
    std::shared_ptr<TarvikService> robot;
    PyRef variables;
    std::function<void()> prepare = {}; // first, on the thread of the run
    RunOptions options;
    double wait_after = 2;
    std::optional<ScenarioRunProperties> kept = {}; // of a whole scenario: it comes to the past runs
};

struct RunFailure
{
    QString summary, detail;
    std::filesystem::path log = {}; // an archive, which is still being written, or the folder of the runtime
};

// The one run that the window works with: of some blocks, or of a whole scenario, of which an archive is
// kept.
class RunSession final : public QObject
{
    Q_OBJECT

public:
    explicit RunSession(std::filesystem::path archives);

    void start(RunOrder order); // throws while another run is under way, or somebody works with the robot
    bool is_running() const { return executor_ != nullptr; } // until its last block has ended
    bool is_released() const { return is_released_; }        // the user has ended it by force, and may go on
    bool was_stopped() const { return was_stopped_; }        // the last one, by the user
    const QString& last_failure() const { return last_failure_; } // of the last one; empty = it has none

    void stop(); // when the present block has ended
    void stop_by_force();
    void answer(int request, const Value& answer); // to the requests below

Q_SIGNALS:
    void started();
    void block_finished();
    void form_requested(int request, const tarvik::Value& fields);     // the run waits for the answer
    void secrets_requested(int request, const tarvik::Value& missing); // so it does, with no block begun
    void stopped();                                                    // by the user; its end follows
    void ended(const std::optional<tarvik::editor::RunFailure>& failure);
    void counts_anew(); // what robots consume, in the runtime's global context
    void saved();       // an archive

private:
    struct Record
    {
        BlockPtr root; // that runs; by its end another project may be open
        ScenarioRunStorage storage;
    };

    void stop_with(ScenarioEndStatus status, bool by_force);
    void finish();
    std::filesystem::path save(Record record, const PyRef& variables, const MetricsStorage& used);
    MetricsStorage take_metrics();

    const std::filesystem::path archives_;
    std::unique_ptr<ActionExecutor> executor_;
    bool is_released_ = false, was_stopped_ = false;
    std::optional<RunFailure> failure_;
    QString last_failure_;
    std::optional<Record> record_;
    RunSaver saver_;
};

}
