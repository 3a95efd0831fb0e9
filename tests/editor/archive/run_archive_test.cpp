#include "editor/core/archive/log_source.h"
#include "editor/core/archive/runs_table.h"
#include "editor/core/blocks/families.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/run_log/run_log_recorder.h"
#include "support/message_of.h"
#include "support/python.h"
#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "tarvik/base/content_limit.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/image/screen.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/zip_archive.h"
#include "tarvik/logging/zip_reader.h"

#include <QConcatenateTablesProxyModel>

#include <gmock/gmock.h>

#include <regex>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

const Screen SCREEN(cv::Mat(20, 30, CV_8UC3, cv::Scalar(10, 20, 30)));

class Archives : public testing::Test
{
protected:
    static void SetUpTestSuite() { need_python(); }

    std::filesystem::path file(const std::string& name) const { return folder.path() / name; }
    void write_zip(const std::string& name,
                   const std::vector<std::pair<std::string, std::string>>& entries) const
    {
        logging::ZipArchive archive(file(name));
        for (const auto& [entry, content] : entries)
            archive.add_content(content, entry, logging::ZipArchive::Method::compress);
        archive.finish();
    }
    void write_run(const std::string& name, const std::string& start_time) const
    {
        write_zip(name + ".zip", {{"properties.json", R"({"scenario_name": ")" + name +
                                                          R"(", "start_time": )" + start_time + "}"}});
    }

    const TemporaryFolder folder;
};

TEST_F(Archives, KeepARunWithItsLogAndItsPictures)
{
    const BlockType& comment = *find_block_type({"tarvik_editor.actions.markup", "Section"});
    BlockPtr click = Block::create(comment, {}, {}, "the-click-of-this-run");
    ScenarioRunStorage run{.root_action = Block::create(action_block(), {}, {click}, "the-root-of-this-run")};
    run.properties.scenario_name = "Účty";
    run.properties.start_time = parse_date_time("2025-01-31T14:05:09.125+01:00");
    run.properties.end_time = parse_date_time("2025-01-31T13:07:00Z");
    run.properties.status = ScenarioEndStatus::FORCE_CANCELLED;
    run.properties.metrics_storage.api_ocr_calls += 7;
    run.report_html = "<p>ž</p>";
    {
        get_logger().set_level(log_level::INFO);
        RunLogRecorder log(run.log_data);
        log.push(LogNodeType::ACTION, click->unique_id());
        get_logger_advanced("robot").info("clicked", {.image = logging::Image(SCREEN).draw_point({3, 4})});
        get_logger_advanced("robot").info("waits", {.image = SCREEN});
        get_editor_logger("worker").warning("of no interest");
        get_logger().set_level(0);
    }
    click->set_state(ExecuteState::ERROR);
    run.add_state(*run.root_action);
    run.save_as_zip(file("run.zip"));

    std::vector<std::string> heard;
    const LogContext log = load_log_source(
        file("run.zip"), {.phase = [&](const std::string& phase) { heard.push_back(phase); },
                          .pictures =
                              [&](auto done, auto total) {
                                  heard.push_back(std::to_string(done) + " of " + std::to_string(total));
                              }});
    EXPECT_THAT(heard, ElementsAre("Loading actions", "Loading log records", "Loading run state",
                                   "Loading screenshots", "0 of 1", "1 of 1"));
    EXPECT_EQ(log.root_action->find_unique_id(click->unique_id())->state(), ExecuteState::ERROR);
    EXPECT_FALSE(log.contains_unrecognized_data);
    EXPECT_EQ(log.properties.scenario_name, "Účty");
    EXPECT_EQ(log.properties.start_time, run.properties.start_time);
    EXPECT_EQ(log.properties.status, ScenarioEndStatus::FORCE_CANCELLED);
    EXPECT_EQ(log.properties.metrics_storage.api_ocr_calls, 7);
    ASSERT_EQ(log.records.size(), 2u);
    EXPECT_THAT(log.records[0].msg, HasSubstr("clicked"));
    EXPECT_TRUE(std::regex_match(log.records[0].time, std::regex(R"([\d-]{10} [\d:.]{8,15}[+-]\d\d:\d\d)")))
        << log.records[0].time;
    EXPECT_EQ(log.records[0].annotation.size(), 1u);
    EXPECT_THAT(log.ordered_images, ElementsAre(log.records[1].image));
    EXPECT_TRUE(Screen(log.get_image(log.records[0].image)) == SCREEN);
    EXPECT_EQ(ScenarioRunStorage::load_from_zip(file("run.zip")).report_html, run.report_html);

    logging::ZipReader archive(file("run.zip"));
    EXPECT_FALSE(archive.read("report.txt"));
    EXPECT_EQ(archive.read("state.json"), R"({"the-root-of-this-run": 0, "the-click-of-this-run": 3})");
    EXPECT_THAT(
        *archive.read("properties.json"),
        AllOf(HasSubstr(R"("start_time": "2025-01-31T14:05:09.125000+01:00")"),
              HasSubstr(R"("end_time": "2025-01-31T13:07:00Z", "status": "Cancelled - Force quit")")));
}

TEST_F(Archives, TellWhatOnlyAnotherVersionKnows)
{
    struct Case
    {
        std::string properties, states;
        bool is_known;
    };
    for (const auto& [properties, states, is_known] : std::initializer_list<Case>{
             {R"({})", "{}", true},
             {R"({"status": "Success - Exception retried", "editor_version_tuple": ["1", "2", "3", "4"]})",
              "{}", true},
             {R"({"status": "Paused"})", "{}", false},
             {R"({"execution_mode": "Remote"})", "{}", false},
             {R"({"editor_version_tuple": [1, 2, 3]})", "{}", false},
             {R"({"editor_version_tuple": null})", R"({"some-id": 2})", true},
             {R"({})", R"({"some-id": 9})", false}}) {
        write_zip("a.zip", {{"properties.json", properties}, {"state.json", states}});
        const auto run = ScenarioRunStorage::load_from_zip(file("a.zip"));
        EXPECT_EQ(run.contains_unrecognized_data, !is_known) << properties << states;
        EXPECT_TRUE(run.root_action->children().empty());
    }
    write_zip("a.zip",
              {{"properties.json", R"({"status": "Paused", "editor_version_tuple": ["1", 2, 3, "4"]})"}});
    const auto properties = ScenarioRunStorage::load_properties(file("a.zip"));
    EXPECT_EQ(properties.status, ScenarioEndStatus::CORRUPTED);
    EXPECT_EQ(properties.editor_version_tuple, (std::array{1, 2, 3, 4}));
}

TEST_F(Archives, SayWhichFileIsDamaged)
{
    write_file(file("text.zip"), "no archive");
    write_zip("time.zip", {{"properties.json", R"({"start_time": "soon"})"}});
    write_zip("log.zip", {{"log.json", "{"}});
    EXPECT_THROW(load_log_source(file("text.zip")), OSError);
    EXPECT_THROW(load_log_source(file("time.zip")), ValueError);
    EXPECT_THROW(load_log_source(file("log.zip")), ValueError);
    EXPECT_THROW(load_log_source(file("missing.zip")), OSError);
}

TEST_F(Archives, FillNoMemoryFromASmallFile)
{
    const std::string large(100'000, ' ');
    const ContentLimit limit(150'000);
    const std::vector<std::pair<std::string, std::string>> ARCHIVES[] = {
        {{"log.json", large + large}}, {{"log_images/a.png", large}, {"log_images/b.png", large}}};
    for (const auto& entries : ARCHIVES) {
        write_zip("small.zip", entries);
        EXPECT_THAT(message_of<OSError>([&] { load_log_source(file("small.zip")); }),
                    HasSubstr("more than 1 GB"));
    }
}

TEST_F(Archives, AreListedBelowTheScheduledRuns)
{
    FolderRunDataModel past;
    EXPECT_FALSE(past.canFetchMore());
    EXPECT_THROW(past.set_source_folder(file("missing")), NotADirectoryError);
    past.set_source_folder(folder.path());
    ScheduledRunDataModel scheduled;
    QConcatenateTablesProxyModel both;
    both.addSourceModel(&past);
    both.addSourceModel(&scheduled);
    RunDataProxyModel table;
    table.setSourceModel(&both);
    auto names = [&] {
        std::vector<std::string> names;
        for (int row = 0; row < table.rowCount(); ++row)
            names.push_back(table.index(row, PROJECT_NAME).data().toString().toStdString());
        return names;
    };
    RecordingHandler recorded(get_editor_logger());

    write_run("old", R"("2025-01-31T14:05:09+01:00")");
    write_run("undated", "null");
    write_run("new", R"("2026-12-01T08:00:00+01:00")");
    write_file(file("damaged.zip"), "no archive");
    const DateTime changed = parse_date_time("2026-06-01T08:00:00Z");
    std::filesystem::last_write_time(
        file("undated.zip"),
        std::chrono::file_clock::from_sys(std::chrono::system_clock::time_point(changed.unix_time())));
    ASSERT_TRUE(past.canFetchMore());
    past.fetchMore();
    EXPECT_THAT(names(), ElementsAre("new", "undated", "old"));
    EXPECT_FALSE(past.canFetchMore()) << "a damaged file is not tried again";
    EXPECT_THAT(recorded.messages(),
                ElementsAre(HasSubstr("Failed to load item from file: " + file("damaged.zip").string())));

    scheduled.set_scenarios(
        {{.project_name = "tonight", .expected_start_time = parse_date_time("2020-01-01T20:00:00Z")}});
    write_run("newest", R"("2026-12-02T08:00:00+01:00")");
    past.fetchMore();
    EXPECT_THAT(names(), ElementsAre("tonight", "newest", "new", "undated", "old"));
    EXPECT_EQ(table.index(0, STATUS).data(Qt::ToolTipRole), "Scheduled");
    EXPECT_EQ(table.index(1, STATUS).data(ICON_ROLE), ":/icons/status-success.svg");
    EXPECT_EQ(table.index(1, TIMESTAMP).data().toString(), QString("12/2/26, 8:00\u202fAM"));
    EXPECT_EQ(table.index(1, 0).data(RAW_DATA_ROLE).value<RunDataStorage>().project_file, file("newest.zip"));
}

}
