#include "editor/ui/window/execution_status_widget.h"

#include "support/widgets.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using enum ScenarioRunStatus;

TEST(ExecutionStatus, KeepsHowARunEnded)
{
    struct Case
    {
        std::vector<ScenarioRunStatus> reports;
        const char* shown;
    };
    const Case CASES[] = {
        {{RUNNING, COMPLETED}, "Completed"},
        {{RUNNING, SKIPPED, COMPLETED}, "Skipped"},
        {{RUNNING, FAILED, COMPLETED}, "Failed"},
        {{FAILED, PENDING}, "Pending"},
        {{FAILED, RUNNING, COMPLETED}, "Completed"},
        {{SCHEDULED}, "Scheduled"},
        {{RUNNING, STOPPING}, "Stopping..."},
        {{STOPPING, STOPPED, COMPLETED}, "Stopped"},
        {{STOPPING, FAILED}, "Failed"},
    };
    for (const Case& c : CASES) {
        ExecutionStatusWidget strip;
        for (ScenarioRunStatus status : c.reports)
            strip.set_run_status(status);
        EXPECT_EQ(strip.status_text_label->text(), c.shown);
    }
}

TEST(ExecutionStatus, CountsWhatAllRunsConsumed)
{
    ExecutionStatusWidget strip;
    const auto run = std::make_shared<MetricsStorage>();
    strip.assign_execution_storage(run);
    run->api_ocr_calls += 12;
    run->api_reader_pages += 3;
    strip.update_actions_count();
    EXPECT_EQ(strip.actions_count_label->text(), "42");
    EXPECT_EQ(strip.reset_execution_storage(), run);
    const auto next = std::make_shared<MetricsStorage>();
    strip.assign_execution_storage(next);
    ++next->api_ocr_calls;
    strip.set_run_status(RUNNING);
    strip.set_loaded_project("/home/ann/Documents/Tarvik-Editor/Projects/Invoices.json");
    EXPECT_EQ(strip.actions_count_label->text(), "43");
    strip.set_run_status(COMPLETED);
    strip.resize(900, strip.sizeHint().height());
    take_picture(strip, "status");

    QEvent change(QEvent::LanguageChange);
    QCoreApplication::sendEvent(&strip, &change);
    EXPECT_EQ(strip.status_text_label->text(), "Completed");
    EXPECT_EQ(strip.actions_count_label->text(), "43");
    EXPECT_EQ(strip.project_path_label->text(), "/home/ann/Documents/Tarvik-Editor/Projects/Invoices.json");
}

}
}
