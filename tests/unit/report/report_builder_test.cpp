/*
 * Checks the ReportBuilder, which collects log entries in sections and turns them into a RunReport
 * or an HTML page. Entries go to whichever section is active: the default one at first, another
 * between enter() and leave(). The finished report then sums up its status from all entries.
 */
#include "tarvik/base/errors.h"
#include "tarvik/report/report_builder.h"
#include "tarvik/run/scenario_run.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::HasSubstr;
using testing::Not;

// A fixed start keeps durations and the page independent of the clock.
const DateTime START = parse_date_time("2026-12-31T22:00:00+01:00");

std::shared_ptr<ReportBuilder> builder()
{
    return std::make_shared<ReportBuilder>("Orders <x>", "run-1", START,
                                           std::map<LogStatus, std::string>{{LogStatus::SUCCESS, "Booked"}});
}

TEST(ReportBuilder, KeepsEntriesInTheirSections)
{
    auto report = builder();
    ReportSectionManager second = report->create_section("B");
    // Creating a section does not make it active; only enter() does.
    EXPECT_EQ(report->active_section_id(), ReportBuilder::DEFAULT_SECTION);
    second.enter()->successful("inside");
    second.leave();
    // The returned entry is the one in the report, so what is added to it afterwards still shows
    // up there.
    report->warning("outside")->add_sub_message("later");

    RunReport finished = report->get_run_report(START + std::chrono::seconds(3725));
    ASSERT_EQ(finished.sections.size(), 2u);
    // The default section comes first although its entry was logged second.
    EXPECT_EQ(finished.sections[0].log_entries.at(0)->sub_messages, std::vector<std::string>{"later"});
    EXPECT_EQ(finished.sections[1].log_entries.at(0)->status_text, "Booked");
    EXPECT_EQ(report->metrics().warning, 1);
    // Section names are unique, and only existing sections can be made active.
    EXPECT_THROW(report->create_section("B"), ValueError);
    EXPECT_THROW(report->set_active_section("C"), ValueError);
}

TEST(ReportBuilder, LeavesOutAnEmptyDefaultSection)
{
    auto report = builder();
    report->create_section("A").enter()->inactive("x");
    // Without entries the default section is dropped, and "A" moves to the front.
    EXPECT_EQ(report->get_run_report(START).sections.size(), 1u);
}

TEST(RunReport, SumsUpItsStatus)
{
    using S = LogStatus;
    // Errors alone give ERROR, but a single success beside them lowers that to WARNING. No entries
    // at all count as a success.
    const std::pair<std::vector<S>, ReportStatus> cases[] = {
        {{}, ReportStatus::SUCCESS},
        {{S::INFO, S::INACTIVE}, ReportStatus::SUCCESS},
        {{S::SUCCESS, S::WARNING}, ReportStatus::WARNING},
        {{S::SUCCESS, S::ERROR}, ReportStatus::WARNING},
        {{S::ERROR, S::ERROR}, ReportStatus::ERROR},
    };
    for (const auto& [statuses, expected] : cases) {
        // A new builder for each case, as entries would otherwise add up.
        auto report = builder();
        for (LogStatus status : statuses)
            report->custom("x", status);
        EXPECT_EQ(report->get_run_report(START).overall_status(), expected);
    }
}

TEST(RunReport, BecomesAPageThatRunsNothingOfItsTexts)
{
    auto report = builder();
    report->error("**Bold** <script>alert(1)</script> [x](javascript:alert(1))", {"a <b>"});
    PerformanceMetrics performance;
    performance.total_runs = 1234;
    std::string page = report->generate_html_report(START + std::chrono::seconds(3725), performance);
    EXPECT_THAT(page, HasSubstr("Orders &lt;x&gt;"));
    EXPECT_THAT(page, HasSubstr("<strong>Bold</strong>"));
    // 3725 seconds are 3600 + 120 + 5.
    EXPECT_THAT(page, HasSubstr("1h 2m 5s"));
    EXPECT_THAT(page, HasSubstr("1.2k"));
    EXPECT_THAT(page, HasSubstr("class=\"head ERROR\""));
    // Holds for the whole page, so its own template may not contain a script either.
    EXPECT_THAT(page, Not(HasSubstr("<script")));
    EXPECT_THAT(page, Not(HasSubstr("href=\"javascript")));
}

}
}
