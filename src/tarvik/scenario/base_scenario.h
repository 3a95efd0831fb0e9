#pragma once

#include "tarvik/cloud/cloud_client.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/mail/extractor.h"
#include "tarvik/report/report_builder.h"
#include "tarvik/robot/robot_base.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/run_failures.h"
#include "tarvik/run/scenario_info.h"
#include "tarvik/run/steps_run_handler.h"
#include "tarvik/scenario/email_notifier.h"
#include "tarvik/scenario/error_handler.h"

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

struct ScenarioOptions
{
    bool logging_enabled = true;
    std::shared_ptr<GlobalContext> global_context = {}; // null = the one of the process
    std::optional<std::string> scenario_name = {};      // for metrics and reports; nothing = the class's
};

// A scenario that needs no more than its work in `run` and its configuration. It makes robots and reports
// when they are asked for the first time. Whatever ends it, it leaves an error folder and the statistics of
// the run, closes what it made, and throws the first thing that went wrong. One thread drives it.
class BaseScenario : public RunningScenario, public std::enable_shared_from_this<BaseScenario>
{
public:
    BaseScenario(std::string class_name, ValueMap config, const ScenarioOptions& options = {});

    void start(); // stays registered in the global context until it is closed
    void close() override;

    std::shared_ptr<BaseRobot> robot(const std::string& robot_name);
    std::shared_ptr<ReportBuilder> report_builder(bool email_notifier_configuration = false);

    const std::shared_ptr<EmailClient>& email_client();
    const std::shared_ptr<EmailExtractor>& email_extractor();
    void set_email_extractor_params(mail::Conditions attachment_conditions); // before the extractor is made
    const std::shared_ptr<EmailNotifier>& email_notifier();                  // deprecated

    // Gives the HTML of the report. An empty report is not sent unless that is wanted; then the text is
    // empty.
    std::string send_report_via_email_client(const Mailboxes& recipients,
                                             const std::vector<std::filesystem::path>& attachments = {},
                                             bool send_if_empty = false);
    // Without recipients the service chooses them.
    cloud::ReportResponse send_report_via_tarvik_service(const std::vector<std::string>& recipients,
                                                         bool send_if_empty = false,
                                                         bool only_generate = false);

    const ErrorHandler& error_handler() const { return error_handler_; }
    std::shared_ptr<StepsRunHandler> steps_run_handler() const override { return steps_run_handler_; }
    std::string steps_tree() const { return steps_run_handler_->tree(); }
    const std::shared_ptr<GlobalContext>& global_context() const { return global_context_; }
    const TemporaryFileStorage& tmp_folder() const { return global_context_->tmp_folders(); }
    const TarvikLoggerAdapter& logger() const { return logger_; }
    std::string text_form() const override { return "<" + class_name_ + ">"; }

protected:
    virtual void before_run() {} // when it fails, nothing else runs
    virtual void run() = 0;
    virtual void after_run() {} // runs however `run` ended
    virtual void on_error(std::exception_ptr failure) { write_error_folder(failure); } // of `run`

    virtual ValueMap config() const { return config_; }
    virtual void enter_context();
    virtual void leave_context();

private:
    void run_hooks();
    void logged(const char* hook, const std::function<void()>& call) const;
    void with_error_folder(const char* hook, const std::function<void()>& call) const;
    std::exception_ptr tell_of(std::exception_ptr failure);
    void write_error_folder(std::exception_ptr failure) const;
    void finish_steps(std::exception_ptr& failure);

    void save_stats();
    void close_robots();
    void close_mail();
    void post_metrics(const NotificationMetrics& notifications);

    bool has_report_to_send(bool send_if_empty) const;
    ReportBuilder::Performance monthly_metrics() const;
    CloudClient& cloud_client();

    const std::string class_name_;
    const ValueMap config_;
    ScenarioInfo scenario_info_;
    const std::string scenario_name_;
    const std::shared_ptr<GlobalContext> global_context_;
    const std::filesystem::path log_folder_; // complete, as a script may change its working folder
    std::filesystem::path stats_folder_;     // chosen when it is first written
    std::vector<std::pair<std::string, std::shared_ptr<BaseRobot>>> robots_;
    std::shared_ptr<EmailClient> email_client_;
    std::shared_ptr<EmailExtractor> email_extractor_;
    mail::Conditions attachment_conditions_;
    std::shared_ptr<EmailNotifier> email_notifier_;
    std::shared_ptr<ReportBuilder> report_builder_;
    const std::shared_ptr<RunFailures> failures_ = std::make_shared<RunFailures>();
    const ErrorHandler error_handler_;
    const std::shared_ptr<StepsRunHandler> steps_run_handler_;
    const TarvikLoggerAdapter logger_;
    std::unique_ptr<CloudClient> cloud_client_;
};

}
