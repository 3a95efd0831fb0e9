#pragma once

#include "tarvik/config/tarvik_config.h"
#include "tarvik/runner/runner_manager_base.h"

#include <mutex>

namespace tarvik {

// Seconds. After them a process that hangs is given up.
struct RunnerTimeouts
{
    double start = RunnerServiceConstants::TIMEOUT_FOR_SUBPROCESS_INIT; // until the first frame
    double end = RunnerServiceConstants::TIMEOUT_FOR_SUBPROCESS;
};

// A robot on a live target. Its driver runs in a capture process of its own, which this manager starts and
// ends. Any thread may call; commands run one after the other.
class RunnerManager : public BaseRunnerManager
{
public:
    RunnerManager(DeviceSpecs specs, const TarvikConfig& config, std::string robot_id,
                  std::shared_ptr<BaseStreamingManager> streaming_manager = {}, RunnerTimeouts timeouts = {});
    ~RunnerManager() override;

    // Returns when the first frame is there, or the target is ready in case of a pause. After a failure the
    // manager is as before.
    void start(bool pause = false, const std::optional<std::filesystem::path>& logging_folder = {}) override;
    bool is_started() const override;
    void close() override;
    void pause() override;
    void unpause() override;

    Value mediate_command(std::string_view name, const ValueList& arguments = {}) override;
    CapturedScreen last_image() override;
    std::string trouble() const override;
    bool wait(ScreenEvent event, std::optional<double> timeout) override;
    void forget(ScreenEvent event) override;

private:
    struct Runner;
    void end(double timeout);
    std::shared_ptr<Runner> running() const;
    std::shared_ptr<Runner> unpaused() const;
    static void check_doubt(Runner& runner);  // throws once what is doubted
    static void check_target(Runner& runner); // throws once when it is no longer the same

    const LoggingConfig logging_;
    const RunnerTimeouts timeouts_;
    mutable std::mutex mutex_; // guards the pointer
    std::shared_ptr<Runner> runner_;
};

}
