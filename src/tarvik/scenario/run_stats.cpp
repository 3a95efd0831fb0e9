/*
 * Carries the results of a run outward: it picks the notification counts, writes steps and metrics
 * as JSON files, and sends the metrics to the cloud.
 */
#include "tarvik/scenario/run_stats.h"

#include "tarvik/base/files.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/notifier/base_notifier.h"

namespace tarvik {

NotificationMetrics collect_notification_metrics(const BaseNotifier* notifier,
                                                 const ReportBuilder* report_builder)
{
    // The counts are not added up: with a notifier the builder is not asked, and with neither of
    // them the default counts are given.
    if (notifier)
        return notifier->metrics();
    return report_builder ? report_builder->metrics() : NotificationMetrics();
}

void save_scenario_stats(const std::filesystem::path& stats_folder, const StepsRunHandler& steps_run_handler,
                         const ScenarioInfo& scenario_info)
{
    const JsonStyle style{.indent = 2};
    create_private_folder(stats_folder);
    write_file(get_stats_run_steps_file(stats_folder), to_json(*steps_run_handler.root_step(), {}, style));
    write_file(get_stats_run_metrics_file(stats_folder), to_json(scenario_info, {}, style));
}

void post_scenario_metrics(const ScenarioInfo& scenario_info, const NotificationMetrics& notifications,
                           CloudClient& cloud_client, const std::string& scenario_name)
{
    // `metrics` must not be null. The figures are turned into a separate map, so the `run_time`
    // added for the request does not reach the stored metrics.
    ValueMap used = to_value(*scenario_info.metrics).as_map();
    if (auto duration = scenario_info.duration())
        used["run_time"] = *duration;
    auto request = from_value<cloud::MetricsRequest>(used);
    request.notifications = notifications;
    cloud_client.post_metrics(request, scenario_name);
}

}
