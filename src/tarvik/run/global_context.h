#pragma once

#include "tarvik/record/record.h"
#include "tarvik/run/metrics.h"
#include "tarvik/run/temporary_file_storage.h"
#include "tarvik/run/unique_priority_queue.h"

#include <filesystem>
#include <memory>
#include <mutex>
#include <string>

namespace tarvik {

class LoggingContext;
class StepsRunHandler;
struct TarvikConfig;

// What the context knows of the scenario that runs in it.
class RunningScenario
{
public:
    virtual ~RunningScenario() = default;
    virtual std::shared_ptr<StepsRunHandler> steps_run_handler() const = 0;
    virtual void close() = 0;
    virtual std::string text_form() const = 0;
};

// What the context closes at the end of the process: robots, for one.
class ClosableService
{
public:
    virtual ~ClosableService() = default;
    virtual void close() = 0; // NotImplementedError when the object behind it cannot be closed
    virtual std::string text_form() const = 0;
    virtual bool is_same(const ClosableService& other) const { return this == &other; }
};

struct GlobalContextSettings
{
    bool trim_stats_logs = false; // delete old statistics at the start
    bool register_at_exit_close = true;

    static const RecordType& record_type();
};

// What outlives every robot of the process and is cleaned up last: the configuration, the counters, a
// temporary folder, the running scenario, the log, and the services to close.
class GlobalContext
{
public:
    // The process's context. Makes it when there is none yet; otherwise the arguments count nothing.
    static std::shared_ptr<GlobalContext> instance(std::shared_ptr<const TarvikConfig> tarvik_config = {},
                                                   const GlobalContextSettings& settings = {},
                                                   std::shared_ptr<MetricsStorage> metrics_storage = {});
    static void clear(); // closes and forgets it

    // A context of its own, closed at exit when the settings say so.
    static std::shared_ptr<GlobalContext> create(std::shared_ptr<const TarvikConfig> tarvik_config = {},
                                                 const GlobalContextSettings& settings = {},
                                                 std::shared_ptr<MetricsStorage> metrics_storage = {});

    // Closes the scenario, the services, the log and the temporary folder. Later calls do nothing.
    void close();

    const std::shared_ptr<const TarvikConfig>& tarvik_config() const { return tarvik_config_; }
    const std::shared_ptr<MetricsStorage>& metrics_storage() const { return metrics_storage_; }
    const TemporaryFileStorage& tmp_folders() const { return tmp_folders_; }

    // Registering the same service again does nothing; with another priority it throws ValueError. Those of
    // higher priority close first, then in the order of registration.
    void register_service(std::shared_ptr<ClosableService> service, int priority = 0);
    void unregister_service(std::shared_ptr<ClosableService> service);

    std::shared_ptr<RunningScenario> scenario() const; // null when none runs
    void register_scenario(std::shared_ptr<RunningScenario> scenario);
    void unregister_scenario(const RunningScenario& scenario);

    std::shared_ptr<LoggingContext> logging_context() const; // null before init_logging
    void register_logging_context(std::shared_ptr<LoggingContext> logging_context);
    void close_logging();
    std::filesystem::path script_run_log_folder() const;

private:
    struct Service
    {
        std::shared_ptr<ClosableService> object;
        bool operator==(const Service& other) const { return object->is_same(*other.object); }
        friend std::string text_form(const Service& service) { return service.object->text_form(); }
    };

    GlobalContext(std::shared_ptr<const TarvikConfig> tarvik_config,
                  std::shared_ptr<MetricsStorage> metrics_storage);

    void close_for_good(); // at the exit of the host
    void close_scenario();
    void close_services();
    static void close_service(ClosableService& service);

    const std::shared_ptr<const TarvikConfig> tarvik_config_;
    const std::shared_ptr<MetricsStorage> metrics_storage_;
    TemporaryFileStorage tmp_folders_;

    std::recursive_mutex closing_; // what is closed may ask the context to close, which does nothing
    bool closed_ = false;

    mutable std::mutex mutex_; // of the members below; never held while something is closed
    std::shared_ptr<RunningScenario> scenario_;
    std::shared_ptr<LoggingContext> logging_context_;
    UniquePriorityQueue<Service> services_;
};

std::shared_ptr<GlobalContext> get_global_context(); // null when there is none

// The given context or, with a warning, the process's one.
std::shared_ptr<GlobalContext> create_global_context(std::shared_ptr<GlobalContext> global_context = {});

bool is_main_process(); // false in the processes that the runtime starts

// "desktop-Xy_12a"
std::string generate_unique_robot_id(const std::string& name_prefix);

}
