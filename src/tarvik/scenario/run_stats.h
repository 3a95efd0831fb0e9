#pragma once

#include "tarvik/cloud/cloud_client.h"
#include "tarvik/report/report_builder.h"
#include "tarvik/run/scenario_info.h"
#include "tarvik/run/steps_run_handler.h"

#include <filesystem>
#include <string>

namespace tarvik {

class BaseNotifier;

// How many lines of each kind the run's report has. The notifier counts before the builder; both may be null.
NotificationMetrics collect_notification_metrics(const BaseNotifier* notifier,
                                                 const ReportBuilder* report_builder);

// Writes "steps.json" and "metrics.json", from which reports and statistics are made later.
void save_scenario_stats(const std::filesystem::path& stats_folder, const StepsRunHandler& steps_run_handler,
                         const ScenarioInfo& scenario_info);

// Tells the cloud API what the run used. Nothing is sent for a run without any use, or shorter than a second.
void post_scenario_metrics(const ScenarioInfo& scenario_info, const NotificationMetrics& notifications,
                           CloudClient& cloud_client, const std::string& scenario_name);

}
