#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/run/prefect_flow.h"
#include "tarvik/run/scenario_run.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;

StepRun root_with(std::vector<StepRunState> states)
{
    StepRun root;
    root.start_datetime = DateTime::now_local();
    for (StepRunState state : states) {
        auto step = std::make_shared<StepRun>(root);
        step->sub_steps.clear();
        step->id = generate_children_id(root);
        step->state = state;
        root.sub_steps.push_back(step);
    }
    return root;
}

TEST(ScenarioInfo, JsonKeepsTimesWithTheirZoneAndReadsBack)
{
    ScenarioInfo info;
    info.start_time = parse_date_time("2024-03-31T01:30:00+01:00");
    info.end_time = parse_date_time("2024-03-31T03:30:05.5+02:00"); // over the change to summer time
    info.metrics->email_sent += 2;
    std::string json = to_json(info, {}, {.indent = 2});
    EXPECT_THAT(json, HasSubstr(R"("duration": "PT1H5.5S")"));
    EXPECT_THAT(json, HasSubstr("\n    \"email_sent\": 2,"));
    EXPECT_EQ(from_json<ScenarioInfo>(json), info);
    EXPECT_THROW(from_json<ScenarioInfo>(R"({"start_time": "2024-03-31T01:30:00"})"), ValueError);

    info.set_end_time();
    EXPECT_EQ(info.duration(), 1h + 5500ms) << "an end time stays";
}

TEST(ScenarioInfo, TableListsCountersThenStepMetrics)
{
    ScenarioInfo info;
    info.metrics->increment_additional_metric({"Žádosti", {}, MetricType::SUCCESS_RATE}, true);
    std::string table = info.as_pretty_table();
    EXPECT_THAT(table, testing::StartsWith("+-------------------------------+\n"
                                           "|     Tarvik Scenario Info      |\n"
                                           "+-----------------------+-------+\n"
                                           "| Key                   | Value |\n"));
    EXPECT_THAT(table, testing::EndsWith("| actions_used          |     0 |\n"
                                         "| Žádosti               |   1.0 |\n"
                                         "+-----------------------+-------+"));
}

TEST(StepsSuccessRate, CountsTopLevelStepsOfRunsWithSeveral)
{
    using enum StepRunState;
    auto rate = [](std::vector<std::vector<StepRunState>> runs) {
        std::vector<ScenarioRun> scenario_runs(1); // one without steps
        for (const auto& states : runs)
            scenario_runs.push_back({{}, root_with(states)});
        return calculate_steps_success_rate(scenario_runs);
    };
    EXPECT_EQ(rate({}), 1.0);
    EXPECT_EQ(rate({{CRASHED}}), 1.0);
    EXPECT_EQ(rate({{CRASHED}, {COMPLETED, FAILED, CRASHED, RUNNING}, {COMPLETED, COMPLETED}}), 0.8);
}

TEST(StepsSuccessRate, KnowsRunsThatFailedBesideTheirSteps)
{
    using enum StepRunState;
    auto run = [](StepRunState end, std::vector<StepRunState> steps) {
        ScenarioRun run{{}, root_with(steps)};
        run.step_run->state = end;
        return run;
    };
    EXPECT_EQ(calculate_steps_success_rate({run(CRASHED, {}), run(COMPLETED, {})}), 0.5);
    EXPECT_EQ(calculate_steps_success_rate({run(CRASHED, {COMPLETED, COMPLETED, COMPLETED})}), 0.75);
    EXPECT_EQ(calculate_steps_success_rate({run(CRASHED, {COMPLETED, CRASHED})}), 0.5)
        << "one crash, not two";
}

class ScenarioStatistics : public testing::Test
{
protected:
    void add_run(const std::string& name, int emails)
    {
        ScenarioInfo info;
        info.end_time = info.start_time + 10s;
        info.metrics->email_sent += emails;
        std::filesystem::create_directory(folder.path() / name);
        write_file(folder.path() / name / "metrics.json", to_json(info));
        write_file(folder.path() / name / "steps.json", to_json(root_with({StepRunState::COMPLETED})));
    }

    TemporaryFolder folder;
};

TEST_F(ScenarioStatistics, SumTheReadableRunsOfAScriptInAPeriod)
{
    add_run("run--2024_03_15-14_05_09_123456_+0100--invoices--a", 1);
    add_run("run--2024_03_16-14_05_09_123456_+0100--invoices--b", 2);
    add_run("run-2024_03_17-07_08_09-invoices", 4); // as older versions named them
    add_run("run--2024_03_16-14_05_09_123456_+0100--other--c", 8);
    add_run("run--2024_04_16-14_05_09_123456_+0100--invoices--d", 16);
    add_run("run--2024_03_16-15_05_09_123456_+0100--invoices--broken", 32);
    write_file(folder.path() / "run--2024_03_16-15_05_09_123456_+0100--invoices--broken" / "steps.json",
               R"({"surprise": 1})");
    std::filesystem::create_directory(folder.path() /
                                      "run--2024_03_16-16_05_09_123456_+0100--invoices--empty");

    auto stats =
        calculate_scenario_metrics(folder.path(), "invoices", parse_date_time("2024-03-01T00:00:00Z"),
                                   parse_date_time("2024-04-01T00:00:00Z"));
    ASSERT_TRUE(stats);
    EXPECT_EQ(stats->metrics().email_sent, 7);
    EXPECT_EQ(stats->duration(), 30s);
    EXPECT_EQ(to_value(*stats)["metrics"]["email_sent"], Value(7));

    EXPECT_EQ(calculate_scenario_metrics(folder.path(), "nobody"), std::nullopt);
    EXPECT_THROW(calculate_scenario_metrics(folder.path() / "missing", "invoices"), NotADirectoryError);
    EXPECT_THROW(ScenarioRun::load_from_stats_folder(folder.path()), FileNotFoundError);
}

TEST(PrefectFlowRun, ReadsOlderProjectsAndSplitsTheReport)
{
    auto run = [](const std::string& state, const std::string& markdown) {
        return from_json<PrefectFlowRun>(
            R"({"id": "1", "start_time": "2024-03-15T10:00:00Z", "end_time": "2024-03-15T10:01:00Z", "state": ")" +
            state +
            R"(", "scheduled_start_time": "2024-03-15T10:00:00Z", "flow": {"id": "f", "name": "n", )"
            R"("is_schedule_active": true, "project": {"name": "p"}}, "markdown": ")" +
            markdown + R"("})");
    };
    auto good = run("Success", " all fine "), bad = run("Failed", "two done\\n\\n# Error\\nlost # Error\\n");
    EXPECT_EQ(good.flow.project_name, "p");
    EXPECT_EQ(good.markdown.report_section, " all fine ");
    EXPECT_EQ(bad.markdown.report_section, "two done");
    EXPECT_EQ(bad.markdown.error_section, "# Error\nlost # Error");
    EXPECT_DOUBLE_EQ(calculate_flows_success_rate({good, bad, good}), 2.0 / 3);
    EXPECT_EQ(calculate_flows_duration({good, bad, good}), 2min);
    EXPECT_EQ(calculate_flows_success_rate({}), 0);
}

}
}
