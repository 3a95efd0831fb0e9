/*
 * Takes a scenario from its registration to its closing: start() runs the hooks before_run, run
 * and after_run, and close() saves the statistics, closes robots and mail and posts the metrics.
 * Robots, mail services, report builder and cloud client are made at the first request and then
 * kept. Failures travel as exception pointers, which ending_of turns into texts for the log and
 * the steps. Failures of hooks are also gathered in failures_, which the report builder and the
 * notifier are given.
 */
#include "tarvik/scenario/base_scenario.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/host.h"
#include "tarvik/base/interruption.h"
#include "tarvik/base/sleep.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/context.h"
#include "tarvik/robot/close_all.h"
#include "tarvik/run/init_logging.h"
#include "tarvik/run/scenario_run.h"
#include "tarvik/scenario/run_stats.h"
#include "tarvik/scenario/service_builder.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr const char* NO_STATS = "Failed to save scenario stats";
constexpr double PATIENCE = 10; // seconds that a finished run waits for a server that is away

// What ended a part of the scenario.
struct Ending
{
    StepRunException in_steps;
    std::string trace;
    bool is_interruption = false;
    // Stays true for ordinary exceptions; an interruption brings its own answer. Without trouble,
    // no error is logged, no error folder is written and the steps finish without an exception.
    bool is_trouble = true;
};

Ending ending_of(std::exception_ptr thrown)
{
    // An exception pointer shows its content only when rethrown, and it must not be null.
    // Interruption is tried first, so that the general handler cannot take it.
    try {
        std::rethrow_exception(thrown);
    } catch (const Interruption& interruption) {
        return {{interruption.message(), interruption.type_name()},
                interruption.trace(),
                true,
                interruption.is_trouble()};
    } catch (const std::exception& error) {
        return {StepRunException::of(error), exception_text(error)};
    }
}

// Scenarios of one process share their log folder, but each has its own statistics.
std::filesystem::path free_stats_folder(const std::filesystem::path& wanted)
{
    if (!std::filesystem::exists(wanted))
        return wanted;
    // Raises the index until a path is free: when the folders of index 3 and 4 exist and 3 is
    // wanted, the result has index 5.
    LogRunFolder folder = LogRunFolder::from_path(wanted);
    while (std::filesystem::exists(folder.full_path()))
        ++folder.run_index;
    return folder.full_path();
}

std::shared_ptr<LoggingContext> log_of(const ScenarioOptions& options,
                                       const std::shared_ptr<GlobalContext>& context)
{
    return options.logging_enabled ? init_logging({}, context) : nullptr;
}

}

// Members are initialised in the order of their declaration, not of this list, and some read
// others: the scenario's name falls back on class_name_, while the log folder and the error
// handler need global_context_. Their declarations must keep that order.
BaseScenario::BaseScenario(std::string class_name, ValueMap config, const ScenarioOptions& options)
    : class_name_(std::move(class_name)), config_(std::move(config)),
      scenario_name_(options.scenario_name.value_or(class_name_)),
      global_context_(options.global_context ? options.global_context
                                             : GlobalContext::instance({}, {}, scenario_info_.metrics)),
      log_folder_(std::filesystem::absolute(global_context_->tarvik_config()->logger.log_folder)),
      error_handler_(log_of(options, global_context_)),
      steps_run_handler_(std::make_shared<StepsRunHandler>(scenario_info_.metrics)),
      logger_(get_logger_advanced("template." + class_name_, class_name_))
{
    logger_.debug("Initialized scenario");
}

void BaseScenario::enter_context()
{
    // Needs a shared_ptr that already owns the scenario, so it cannot be called from the
    // constructor.
    global_context_->register_scenario(shared_from_this());
}

void BaseScenario::leave_context()
{
    global_context_->unregister_scenario(*this);
}

void BaseScenario::start()
{
    enter_context();
    logger_.info(fmt::format("Starting scenario '{}', with run-id {}", class_name_, tarvik_run_id()));
    // The failure is held back until the steps are finished and their tree is in the log, then it
    // goes on to the caller.
    std::exception_ptr failure;
    try {
        run_hooks();
    } catch (...) {
        failure = std::current_exception();
    }
    finish_steps(failure);
    logger_.info("Steps tree:\n" + steps_tree());
    if (failure)
        std::rethrow_exception(failure);
}

void BaseScenario::finish_steps(std::exception_ptr& failure)
{
    std::optional<StepRunException> exception;
    // The steps hear of a failure only when it is trouble; after a harmless interruption they
    // finish as if there were none.
    if (failure && ending_of(failure).is_trouble)
        exception = ending_of(failure).in_steps;
    try {
        steps_run_handler_->finish(exception);
    } catch (const std::exception& error) {
        logger_.exception("The steps of the scenario could not be finished", error);
        // An earlier failure keeps its place; this one becomes the scenario's failure only when
        // there was none.
        if (!failure)
            failure = std::current_exception();
    }
}

void BaseScenario::run_hooks()
{
    // When this hook fails, neither run() nor after_run() is called.
    with_error_folder("_before_run", [this] { before_run(); });
    try {
        logged("_run", [this] { run(); });
    } catch (...) {
        // The failure is dealt with before after_run(), which could change what the error folder
        // is to show. after_run() still gets its turn, so that it can tidy up after a failed run.
        std::exception_ptr failure = tell_of(std::current_exception());
        // When this fails too, that goes on from here, with the failure of the run as its context.
        logged("_after_run", [this] { after_run(); });
        std::rethrow_exception(failure);
    }
    with_error_folder("_after_run", [this] { after_run(); });
}

void BaseScenario::logged(const char* hook, const std::function<void()>& call) const
{
    try {
        call();
    } catch (...) {
        // Added before the question of trouble, so interruptions without trouble are gathered as
        // well.
        failures_->add(std::current_exception());
        Ending ending = ending_of(std::current_exception());
        const char* happened = ending.is_interruption ? "was interrupted" : "failed";
        if (ending.is_trouble)
            logger_.logger().log({.level = log_level::ERROR,
                                  .message = fmt::format("Scenario {} during {}", happened, hook),
                                  .where = std::source_location::current(),
                                  .exception_text = ending.trace,
                                  .robot_id = class_name_});
        throw;
    }
}

void BaseScenario::with_error_folder(const char* hook, const std::function<void()>& call) const
{
    try {
        logged(hook, call);
    } catch (...) {
        // Errors while writing are caught and logged in there, so the failure of the hook is what
        // goes on.
        write_error_folder(std::current_exception());
        throw;
    }
}

// Gives what goes on from here: the failure of the run, unless the scenario's own hook fails over it.
std::exception_ptr BaseScenario::tell_of(std::exception_ptr failure)
{
    try {
        // An interruption does not reach on_error(), the scenario's own hook; its error folder is
        // written here directly.
        if (ending_of(failure).is_interruption)
            write_error_folder(failure);
        else
            on_error(failure);
    } catch (...) {
        return std::current_exception();
    }
    return failure;
}

void BaseScenario::write_error_folder(std::exception_ptr failure) const
{
    const Ending ending = ending_of(failure);
    if (!ending.is_trouble)
        return;
    try {
        error_handler_.collect(ending.trace);
    } catch (const std::exception& error) {
        logger_.exception("The error folder could not be written", error);
    }
}

void BaseScenario::close()
{
    logger_.info("Closing scenario");
    // Set before the statistics are saved and posted, since both use scenario_info_.
    scenario_info_.set_end_time();
    // Read now, because the notifier and the report builder are released next while their figures
    // are posted only at the end.
    const auto notifications = collect_notification_metrics(email_notifier_.get(), report_builder_.get());
    email_notifier_ = nullptr;
    report_builder_ = nullptr;
    // The cloud comes last: whoever waits for it holds nothing open any more.
    close_all({[&] { save_stats(); }, [&] { close_robots(); }, [&] { close_mail(); },
               [&] { leave_context(); }, [&] { post_metrics(notifications); }});
    auto logging = global_context_->logging_context();
    logger_.info(fmt::format("Scenario '{}' finished \u2014 run-id: {}, logs stored in: {}", class_name_,
                             tarvik_run_id(), logging ? logging->script_run_log_folder().string() : "None"));
}

void BaseScenario::save_stats()
{
    // Statistics that cannot be saved are logged and do not fail the closing.
    try {
        // Chosen once, so that a second save goes to the same folder; otherwise the first save
        // would make that folder count as taken and move the second to the next index.
        if (stats_folder_.empty())
            stats_folder_ = free_stats_folder(
                get_stats_run_folder(log_folder_, global_context_->script_run_log_folder().filename()));
        logger_.debug("Saving scenario stats to " + stats_folder_.string());
        logger_.debug(printed(scenario_info_));
        logger_.debug("\n" + scenario_info_.as_pretty_table());
        save_scenario_stats(stats_folder_, *steps_run_handler_, scenario_info_);
    } catch (const std::exception& error) {
        logger_.exception(NO_STATS, error);
    }
}

void BaseScenario::post_metrics(const NotificationMetrics& notifications)
{
    // The default hostname counts as no server, so nothing is tried and no time is spent waiting.
    if (global_context_->tarvik_config()->vision_server.hostname == VisionServerConfig().hostname)
        return logger_.debug("No server is configured, so the metrics of this run stay here");
    // Replaces sleeping while the metrics are posted, so that repeated attempts end in a
    // TimeoutError. After 7 seconds a sleep of 2 is allowed, but one of 4 would end at 11 and
    // throws at once without sleeping. Only sleeps are checked; a request under way is not cut
    // off.
    ScopedSleep impatient([end = monotonic_time() + PATIENCE](double seconds) {
        if (monotonic_time() + seconds > end)
            throw TimeoutError(
                "The server of the cloud API is away, so it does not get the metrics of this run.");
        host().sleep(seconds);
    });
    try {
        post_scenario_metrics(scenario_info_, notifications, cloud_client(), scenario_name_);
    } catch (const std::exception& error) {
        logger_.exception(NO_STATS, error);
    }
}

void BaseScenario::close_robots()
{
    std::vector<std::function<void()>> closings;
    // The list is emptied before a robot is closed, so a second closing finds none. Each closing
    // holds its robot by a copy of the pointer, because the exchanged list is gone after the loop.
    for (const auto& [name, robot] : std::exchange(robots_, {}))
        closings.push_back([robot = robot] { robot->close(); });
    close_all(closings);
}

void BaseScenario::close_mail()
{
    // Both members are emptied first, so closing again does nothing, and a service that was never
    // made is skipped.
    auto client = std::exchange(email_client_, nullptr);
    auto extractor = std::exchange(email_extractor_, nullptr);
    close_all({[&] {
                   if (client)
                       client->close();
               },
               [&] {
                   if (extractor)
                       extractor->close();
               }});
}

std::shared_ptr<BaseRobot> BaseScenario::robot(const std::string& robot_name)
{
    for (const auto& [name, robot] : robots_)
        if (name == robot_name)
            return robot;
    // Entered in the list only once it is made, so a failed attempt leaves nothing behind and the
    // next call tries again.
    auto made = ServiceBuilder::robot(robot_name, config(), tmp_folder().unique_folder(), global_context_);
    robots_.emplace_back(robot_name, made);
    return made;
}

std::shared_ptr<ReportBuilder> BaseScenario::report_builder(bool email_notifier_configuration)
{
    // The argument counts only at the first call; later calls give the same builder, whatever they
    // pass.
    if (!report_builder_) {
        report_builder_ = ServiceBuilder::report_builder(config(), email_notifier_configuration);
        report_builder_->tell_failures_of(failures_);
    }
    return report_builder_;
}

const std::shared_ptr<EmailClient>& BaseScenario::email_client()
{
    if (!email_client_)
        email_client_ = ServiceBuilder::email_client(config(), global_context_);
    return email_client_;
}

const std::shared_ptr<EmailExtractor>& BaseScenario::email_extractor()
{
    // Makes the email client too when there is none yet. The attachment conditions are read just
    // here, which is why they cannot be changed afterwards.
    if (!email_extractor_)
        email_extractor_ = ServiceBuilder::email_extractor(config(), email_client(), attachment_conditions_);
    return email_extractor_;
}

void BaseScenario::set_email_extractor_params(mail::Conditions attachment_conditions)
{
    if (email_extractor_)
        throw ValueError("Email extractor was already initialized and its parameters cannot be changed");
    attachment_conditions_ = std::move(attachment_conditions);
}

const std::shared_ptr<EmailNotifier>& BaseScenario::email_notifier()
{
    if (!email_notifier_) {
        email_notifier_ = ServiceBuilder::email_notifier(config(), email_client());
        email_notifier_->tell_failures_of(failures_);
    }
    return email_notifier_;
}

std::string BaseScenario::send_report_via_email_client(const Mailboxes& recipients,
                                                       const std::vector<std::filesystem::path>& attachments,
                                                       bool send_if_empty)
{
    // A missing client is an error even when the report turns out to be empty. A missing report
    // builder is left to has_report_to_send(), which throws for it.
    if (report_builder_ && !email_client_)
        throw ValueError("Email client is not initialized: call email_client() before.");
    if (!has_report_to_send(send_if_empty))
        return {};
    MailText mail{.recipients = recipients,
                  .subject = report_builder_->title(),
                  .message = report_builder_->generate_html_report(DateTime::now_local(), monthly_metrics()),
                  .attachments = {attachments.begin(), attachments.end()},
                  .message_as_html = true};
    email_client_->send_mail(mail);
    return mail.message;
}

cloud::ReportResponse BaseScenario::send_report_via_tarvik_service(const std::vector<std::string>& recipients,
                                                                   bool send_if_empty, bool only_generate)
{
    // With nothing to send, the caller gets a default response and the cloud is not contacted.
    if (!has_report_to_send(send_if_empty))
        return {};
    RunReport report = report_builder_->get_run_report(DateTime::now_local(), monthly_metrics());
    cloud::ReportRequest request;
    request.recipients = recipients;
    request.scenario_name = scenario_name_;
    request.report_title = report_builder_->title();
    request.scenario_run_id = report.scenario_run_id;
    request.start_time = report.start_time;
    request.end_time = report.end_time;
    request.sections = report.sections;
    request.performance_metrics = report.performance_metrics;
    // The flag is turned round: the request takes whether to send, the caller says whether only to
    // generate.
    return cloud_client().post_report(request, !only_generate);
}

bool BaseScenario::has_report_to_send(bool send_if_empty) const
{
    // Checked first, so send_if_empty does not help without a builder.
    if (!report_builder_)
        throw ValueError("Report builder is not initialized");
    if (!report_builder_->is_empty() || send_if_empty)
        return true;
    logger_.info("Report is empty, skipping sending");
    return false;
}

ReportBuilder::Performance BaseScenario::monthly_metrics() const
{
    if (!std::filesystem::exists(get_stats_folder(log_folder_))) // in the very first run
        return {};
    // May find no metrics although the folder exists; the report then goes without them, as in the
    // first run.
    auto metrics = calculate_monthly_metrics(log_folder_);
    if (!metrics)
        return {};
    return std::make_shared<const ScenarioRunStats>(std::move(*metrics));
}

CloudClient& BaseScenario::cloud_client()
{
    // One client serves both the reports and the metrics at closing, and it is given the metrics
    // object of this scenario.
    if (!cloud_client_)
        cloud_client_ = std::make_unique<CloudClient>(
            CloudClientOptions::from_tarvik_config(*global_context_->tarvik_config()),
            scenario_info_.metrics);
    return *cloud_client_;
}

}
