/*
 * Keeps the one context that a process shares and takes it down in a fixed order. Callers get it
 * through instance(), which makes it on first use, or build a separate one with create().
 * Scenario, log and services register themselves, and close() then ends the scenario, the
 * services, the log and the temporary folder, one after the other. Two locks divide the work: one
 * admits a single closing thread, the other guards the registered members and is released before
 * foreign code is closed, since that code may call back into the context.
 */
#include "tarvik/run/global_context.h"

#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/config/load.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/context.h"
#include "tarvik/logging/run_logs.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

struct Instance
{
    std::mutex mutex;
    std::shared_ptr<GlobalContext> context;
};

Instance& instance_slot()
{
    static auto* slot = new Instance; // closed explicitly or by the exit hook, never by static destruction
    return *slot;
}

Logger& logger()
{
    static Logger& logger = get_logger("core.GlobalContext");
    return logger;
}

}

const RecordType& GlobalContextSettings::record_type()
{
    // Built once, at the first call; the language makes the initialization of a local static
    // thread-safe.
    static const RecordType type =
        RecordBuilder<GlobalContextSettings>("GlobalContextSettings")
            .fields(TARVIK_MEMBERS(GlobalContextSettings, trim_stats_logs, register_at_exit_close));
    return type;
}

// Two threads may both find no context and both make one. The slot is checked again under the
// lock, the first to arrive stores its own, and the other closes what it made and returns the
// stored one.
std::shared_ptr<GlobalContext> GlobalContext::instance(std::shared_ptr<const TarvikConfig> tarvik_config,
                                                       const GlobalContextSettings& settings,
                                                       std::shared_ptr<MetricsStorage> metrics_storage)
{
    if (auto context = get_global_context())
        return context;
    // Without the lock: a warning about the configuration may reach a script that asks for the context.
    auto made = create(std::move(tarvik_config), settings, std::move(metrics_storage));
    {
        std::lock_guard lock(instance_slot().mutex);
        if (!instance_slot().context)
            return instance_slot().context = made;
    }
    made->close();
    return instance(); // another thread was faster
}

// Closes before it forgets. If closing throws, the context stays in the slot, and a later call can
// go on with it.
void GlobalContext::clear()
{
    auto context = get_global_context();
    if (!context)
        return;
    context->close();
    std::lock_guard lock(instance_slot().mutex);
    // Forgets just the context that was closed here; another thread may have cleared the slot and
    // filled it anew in the meantime.
    if (instance_slot().context == context)
        instance_slot().context = nullptr;
}

// Null arguments are replaced by the default configuration and fresh counters. The slot is not
// touched, so two calls give two independent contexts.
std::shared_ptr<GlobalContext> GlobalContext::create(std::shared_ptr<const TarvikConfig> tarvik_config,
                                                     const GlobalContextSettings& settings,
                                                     std::shared_ptr<MetricsStorage> metrics_storage)
{
    if (!tarvik_config)
        tarvik_config = std::make_shared<TarvikConfig>(load_default_config());
    if (!metrics_storage)
        metrics_storage = std::make_shared<MetricsStorage>();
    std::shared_ptr<GlobalContext> context(new GlobalContext(tarvik_config, std::move(metrics_storage)));
    if (settings.trim_stats_logs) {
        const auto& stats = tarvik_config->logger.stats;
        trim_run_logs({get_stats_folder(tarvik_config->logger.log_folder)},
                      {.max_disk_size = stats.retention_disk_size, .max_days_old = stats.retention_days});
    }
    // The hook holds a weak pointer, so it does not keep the context alive until exit. For a
    // context that is already gone it does nothing.
    if (settings.register_at_exit_close)
        host().at_exit([hook = std::weak_ptr(context)] {
            if (auto context = hook.lock())
                context->close_for_good();
        });
    return context;
}

GlobalContext::GlobalContext(std::shared_ptr<const TarvikConfig> tarvik_config,
                             std::shared_ptr<MetricsStorage> metrics_storage)
    : tarvik_config_(std::move(tarvik_config)), metrics_storage_(std::move(metrics_storage))
{
}

void GlobalContext::close()
{
    std::lock_guard lock(closing_);
    // Set before the work starts: something that calls close() again while it is being closed, on
    // this thread, returns here at once. Another thread waits on the lock until the first has
    // finished.
    if (std::exchange(closed_, true))
        return;
    // The order matters. Closing the scenario and the services still writes messages, so the log
    // ends after them, and the temporary folder goes last, when its users are closed.
    try {
        close_scenario();
        close_services();
        if (auto logging = logging_context())
            logging->close(is_main_process());
        tmp_folders_.close();
    } catch (...) {
        closed_ = false; // a later call goes on with what is left
        throw;
    }
}

void GlobalContext::close_for_good()
{
    try {
        // If this throws, the temporary folder, which is its last step, may not have been reached,
        // so the handler closes it before passing the error on.
        close();
    } catch (...) { // an interrupt, behind which nobody goes on with closing
        tmp_folders_.close();
        throw;
    }
}

void GlobalContext::close_scenario()
{
    // Works on a copy taken under the lock, because the scenario may unregister itself while it
    // closes, and that takes the same non-recursive mutex. The copy also outlives the lock below,
    // so the scenario is not destroyed while the mutex is held.
    auto running = scenario();
    if (!running)
        return;
    logger().warning("Scenario is still running, closing it");
    // Ordinary errors are logged and the scenario is forgotten all the same. Anything not derived
    // from std::exception leaves it registered, for the next close() to try again.
    try {
        running->close();
    } catch (const std::exception& error) {
        logger().exception("Error while closing scenario", error);
    }
    std::lock_guard lock(mutex_);
    scenario_ = nullptr;
}

void GlobalContext::close_services()
{
    // Takes out one service at a time and closes it with the lock released, so a closing service
    // can register or unregister others. Those added meanwhile are closed as well, since the loop
    // ends only when the queue is empty.
    for (;;) {
        std::shared_ptr<ClosableService> service;
        {
            std::lock_guard lock(mutex_);
            if (services_.empty())
                return;
            service = services_.pop().object;
        }
        close_service(*service);
    }
}

void GlobalContext::close_service(ClosableService& service)
{
    std::string name = service.text_form();
    logger().debug("Closing " + name);
    // One service that fails must not keep the next from closing, so errors end here as log lines.
    // What is not a std::exception passes through and stops the whole close().
    try {
        service.close();
    } catch (const NotImplementedError&) {
        logger().warning("Cannot close " + name + " - no close method");
    } catch (const std::exception& error) {
        logger().exception("Cannot close " + name + " - exception", error);
    }
}

void GlobalContext::register_service(std::shared_ptr<ClosableService> service, int priority)
{
    // The text comes from the service's own code, so it is asked for before the lock is taken.
    logger().debug("Service registered - " + service->text_form());
    std::lock_guard lock(mutex_);
    services_.add({std::move(service)}, priority);
}

void GlobalContext::unregister_service(std::shared_ptr<ClosableService> service)
{
    logger().debug("Service unregistered - " + service->text_form());
    Service removed; // outlives the lock, as a script's object waits for the interpreter's when it goes
    std::lock_guard lock(mutex_);
    removed = services_.remove({std::move(service)});
}

std::shared_ptr<RunningScenario> GlobalContext::scenario() const
{
    std::lock_guard lock(mutex_);
    return scenario_;
}

void GlobalContext::register_scenario(std::shared_ptr<RunningScenario> scenario)
{
    std::lock_guard lock(mutex_);
    // One scenario at a time: the running one has to be unregistered before the next can register.
    if (scenario_)
        throw RuntimeError("Scenario is already set");
    scenario_ = std::move(scenario);
}

void GlobalContext::unregister_scenario(const RunningScenario& scenario)
{
    std::lock_guard lock(mutex_);
    // Compares addresses, so an equal but different object is refused, and so is a call when no
    // scenario is registered, with "None" in the message.
    if (scenario_.get() != &scenario)
        throw RuntimeError(fmt::format("Trying to unregister different scenario, saved={}, given={}",
                                       scenario_ ? scenario_->text_form() : "None", scenario.text_form()));
    scenario_ = nullptr;
}

std::shared_ptr<LoggingContext> GlobalContext::logging_context() const
{
    std::lock_guard lock(mutex_);
    return logging_context_;
}

void GlobalContext::register_logging_context(std::shared_ptr<LoggingContext> logging_context)
{
    std::lock_guard lock(mutex_);
    if (logging_context_)
        throw RuntimeError("Logging context is already set");
    logging_context_ = std::move(logging_context);
}

// Closes outside the lock and forgets the log afterwards, so a new one can be registered. Without
// a log it does nothing.
void GlobalContext::close_logging()
{
    auto logging = logging_context(); // outlives the lock
    if (!logging)
        return;
    logging->close();
    std::lock_guard lock(mutex_);
    logging_context_ = nullptr;
}

std::filesystem::path GlobalContext::script_run_log_folder() const
{
    auto logging = logging_context();
    if (!logging)
        throw RuntimeError("Logging was not initialized, run 'tarvik.init_logging()' first");
    return logging->script_run_log_folder();
}

std::shared_ptr<GlobalContext> get_global_context()
{
    std::lock_guard lock(instance_slot().mutex);
    return instance_slot().context;
}

// The warning comes whenever no context is given, even if the process already has one that is then
// reused.
std::shared_ptr<GlobalContext> create_global_context(std::shared_ptr<GlobalContext> global_context)
{
    if (global_context)
        return global_context;
    warn("Global context was not provided, creating new one. It's recommended to provide global context to "
         "all Tarvik services. This can be achieved automatically by using `BaseScenario` class. "
         "The structure of a scenario is described in the documentation, chapter \"Scenarios\".");
    return GlobalContext::instance();
}

bool is_main_process()
{
    return host().process_name() == "MainProcess";
}

std::string generate_unique_robot_id(const std::string& name_prefix)
{
    // Six base64 characters carry 36 bits, about 69 billion values. With the prefix "desktop" the
    // id has 7 + 1 + 6 = 14 characters, and its random part may itself contain "-" or "_".
    return name_prefix + "-" + to_url_safe_base64(uuid4_bytes()).substr(0, 6);
}

}
