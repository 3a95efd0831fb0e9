/*
 * Writes the log of a made-up failed run, loads it into the log view and follows the ways a user
 * has from there: details, project, diagram, messages and screenshots. The screens are drawn here
 * and carry their number in one pixel, so a test can tell which one is shown. Loading and changing
 * pictures take effect later, so the tests wait with shows(). Logs that cannot be read, the folder
 * log of a script and the names of log tabs are covered too.
 */
#include "editor/core/archive/log_source.h"
#include "editor/core/blocks/families.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/run_log/run_log_recorder.h"
#include "editor/ui/logs/log_detail_view.h"
#include "editor/ui/logs/unified_log_detail_window.h"
#include "support/python.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"
#include "tarvik/base/files.h"
#include "tarvik/image/screen.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/logging/context.h"
#include "tarvik/logging/image.h"

#include <QGraphicsPixmapItem>
#include <QMenu>
#include <QTest>

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The n-th screen of a shop. Its upper left corner tells them apart.
Screen shop(int number)
{
    cv::Mat picture(720, 1280, CV_8UC3, cv::Scalar(245, 242, 240));
    cv::rectangle(picture, {0, 0, 1280, 60}, cv::Scalar(160, 90, 40), cv::FILLED);
    cv::putText(picture, "Order " + std::to_string(number), {24, 42}, cv::FONT_HERSHEY_SIMPLEX, 1,
                cv::Scalar::all(255), 2, cv::LINE_AA);
    cv::rectangle(picture, {500, 300, 280, 60}, cv::Scalar(80, 160, 40), cv::FILLED);
    // Set after the header was painted, which would cover it otherwise. The three channels are
    // equal, so the order of colours does not matter when shown_screen() reads red; a number has
    // to stay below 256 to fit.
    picture.at<cv::Vec3b>(0, 0) = cv::Vec3b::all(static_cast<uchar>(number));
    return Screen(picture);
}

// Last night's run: it typed, waited, and did not find the button of the third order.
class PastRun : public testing::Test
{
protected:
    static void SetUpTestSuite() { need_python(); }

    // Builds the block tree, records the messages, marks the failed blocks and packs it all into a
    // zip file in the temporary folder, whose path it returns. The tree is the action with a plain
    // section and "order", which in turn holds a plain section and "button".
    std::filesystem::path failed_run()
    {
        const BlockType& section = *find_block_type({"tarvik_editor.actions.markup", "Section"});
        const BlockPtr button = Block::create(section, {}, {}, "button"),
                       order = Block::create(section, {}, {Block::create(section), button}, "order");
        ScenarioRunStorage run{.root_action =
                                   Block::create(action_block(), {}, {Block::create(section), order})};
        run.properties = {.scenario_name = "Orders <b>of the night</b>",
                          .project_file =
                              "/home/ann/Documents/Tarvik-Editor/Projects/Orders of the night.json",
                          .start_time = parse_date_time("2025-01-31T02:00:00+01:00"),
                          .end_time = parse_date_time("2025-01-31T02:05:09+01:00"),
                          .status = ScenarioEndStatus::FAILURE,
                          .execution_mode = ScenarioExecutionMode::SCHEDULED,
                          .editor_version = "1.0.0"};
        // Lets the debug messages through while recording. Of the twelve messages four are debug
        // ones, which is why the view lists eight at first.
        get_logger().set_level(log_level::DEBUG);
        {
            // The block ends the recorder before the run is completed and saved.
            RunLogRecorder log(run.log_data);
            const auto robot = get_logger_advanced("robot");
            log.push(LogNodeType::ACTION, Value("order"));
            robot.error("No connection, trying again");
            log.push(LogNodeType::ACTION, Value("button"));
            for (int number : {1, 2, 3}) {
                robot.info("Clicked on 'Confirm'",
                           {.image = logging::Image(shop(number)).draw_point({640, 330})});
                robot.debug("Waited 0.2 s");
            }
            robot.warning("The page is slow");
            robot.info("Looking for 'Confirm'", {.image = shop(4)});
            robot.error("Text 'Confirm' was not found within 30 s.\nThe screen shows: Order 4");
            robot.debug("Gives up");
            // Leaves "button", so the last message belongs to "order" again.
            log.pop();
            robot.info("Closing the browser", {.image = shop(5)});
        }
        get_logger().set_level(0);
        // The failure runs from the root down to the innermost block, and the plain sections
        // beside it do not get the state. The project tab is expected to select "button", the
        // deepest of the three.
        for (const BlockPtr& failed : {run.root_action, order, button})
            failed->set_state(ExecuteState::ERROR);
        run.add_state(*run.root_action);
        const auto file = folder.path() / "Orders_2025-01-31_02-05-09.zip";
        run.save_as_zip(file);
        return file;
    }

    // Loads a log and waits for its end, good or bad. The tabs are disabled as soon as load()
    // returns and enabled again once it is done, so the first check must come before events are
    // processed. A failed ASSERT leaves only this helper, not the test that called it.
    void show(const std::filesystem::path& path)
    {
        view.resize(900, 600);
        view.show();
        view.load(path);
        EXPECT_FALSE(view.tabWidget->isEnabled());
        ASSERT_TRUE(shows([&] { return view.tabWidget->isEnabled(); }));
    }
    // The number of the screen that the view shows.
    int shown_screen() const
    {
        // items() lists the topmost item first. The cast is not checked, so the scene must have a
        // pixmap item there.
        const QPixmap picture =
            static_cast<QGraphicsPixmapItem*>(view.screenshots_tab->graphics_view->items().front())->pixmap();
        // 0 stands for no picture, so real screens are numbered from 1.
        return picture.isNull() ? 0 : picture.toImage().pixelColor(0, 0).red();
    }
    // Reads column 3 of the rows that the model offers at the moment, so a filter set in the view
    // shortens the result.
    std::vector<std::string> messages() const
    {
        std::vector<std::string> messages;
        const QAbstractItemModel& log = *view.logs_view->model();
        for (int row = 0; row < log.rowCount(); ++row)
            messages.push_back(log.index(row, 3).data().toString().toStdString());
        return messages;
    }

    // Members are destroyed in reverse order, so the view goes before the answers and the folder
    // it was given files from.
    const TemporaryFolder folder;
    Answers answers;
    LogDetailView view;
};

TEST_F(PastRun, LeadsFromTheFailureToItsStepItsMessageAndItsPicture)
{
    show(failed_run());
    EXPECT_EQ(view.scenario_name_value->text(), "Orders <b>of the night</b>");
    EXPECT_EQ(view.duration_value->text(), "5 minutes and 9 seconds");
    EXPECT_EQ(view.status_value->text(), "Failure");
    ASSERT_TRUE(view.btn_go_to_error->isVisible());
    // Sent directly, so the view has handled it when sendEvent() returns. The path must survive
    // it, because the form itself has no text for that label.
    QEvent other_language(QEvent::LanguageChange);
    QCoreApplication::sendEvent(&view, &other_language);
    EXPECT_THAT(view.file_path_value->text().toStdString(), HasSubstr("Orders_2025")) << "empty in the form";
    take_picture(view, "log-details");

    view.tabWidget->setCurrentWidget(view.project_tab);
    EXPECT_EQ(block_at(view.commands_view->currentIndex())->unique_id(), "button");
    take_picture(view, "log-project");
    view.tabWidget->setCurrentWidget(view.diagram_tab);
    take_picture(view, "log-diagram");

    EXPECT_EQ(messages().size(), 8);
    view.tabWidget->setCurrentWidget(view.logs_tab);
    take_picture(view, "log-logs");
    // The first way leads to the message of the failure, the second one to its picture.
    const QList<QAction*> ways = view.btn_go_to_error->menu()->actions();
    ways.at(0)->trigger();
    // Only the two errors are left of the eight messages.
    EXPECT_THAT(messages(), ElementsAre(HasSubstr("trying again"), HasSubstr("'Confirm' was not found")));
    EXPECT_EQ(view.logs_view->currentIndex().row(), 1) << "the first one was overcome";
    take_picture(view, "log-error");

    ways.at(1)->trigger();
    EXPECT_EQ(view.tabWidget->currentWidget(), view.screenshots_tab);
    // Screen 4 belongs to the message right before the last error, while screen 5 comes two
    // messages after it.
    EXPECT_TRUE(shows([&] { return shown_screen() == 4; }));
    take_picture(view, "log-screenshots");
    view.screenshots_tab->action_generate_images->trigger();
    EXPECT_THAT(answers.asked, ElementsAre("Generate Images"));
}

TEST_F(PastRun, NamesItsTab)
{
    const DateTime start = parse_date_time("2025-01-31T02:00:00+01:00");
    const std::string name(40, 'n');
    const UnifiedLogDetailWindow planned({.start_time = start, .is_scheduled = true}),
        external(
            {.scenario_name = name, .project_file = folder.path(), .start_time = start, .is_external = true});
    // The character before AM is a narrow no-break space, U+202F, and not a plain one.
    EXPECT_EQ(planned.get_name(), QString("Log: Jan 31, 2025, 2:00:00\u202fAM"));
    EXPECT_EQ(planned.stack->currentWidget(), planned.scheduled_page);
    // The name of 40 letters is cut to 29 and three dots, 32 in all; the prefix is not counted,
    // and the tooltip keeps the whole name.
    EXPECT_EQ(external.get_name().toStdString(), "External log: " + name.substr(0, 29) + "...");
    EXPECT_EQ(external.get_tooltip().toStdString(), "External log: " + name);
}

TEST_F(PastRun, IsPlayedAsAFilm)
{
    show(failed_run());
    view.tabWidget->setCurrentWidget(view.screenshots_tab);
    CarouselWidget& film = *view.screenshots_tab;
    EXPECT_TRUE(shows([&] { return shown_screen() == 1; }));
    // m11() is the horizontal scale. The picture is 1280 wide and the view 900, so it has to be
    // shrunk to fit.
    EXPECT_LT(film.graphics_view->transform().m11(), 1) << "the whole screen is seen";
    film.speed_combo->setCurrentText("0.1s");
    film.play_tool_button->click();
    EXPECT_TRUE(film.stop_tool_button->isVisible());
    // The film has ended when the last screen is shown and the play button is back.
    EXPECT_TRUE(shows([&] { return shown_screen() == 5 && film.play_tool_button->isVisible(); }));

    // A click beside the handle goes straight there.
    VideoSlider& slider = *film.img_slider;
    // Five screens give the positions 0 to 4, so the middle of the slider is 2, which is the third
    // screen.
    QTest::mouseClick(&slider, Qt::LeftButton, {}, {slider.width() / 2, slider.height() / 2});
    EXPECT_EQ(slider.value(), 2);
    EXPECT_TRUE(shows([&] { return shown_screen() == 3; }));

    // Actual size is a scale of 1, and one step in makes it 1.1. Neither another screen nor a new
    // window size may fit the picture again after that.
    film.action_actual_size->trigger();
    film.action_zoom_in->trigger();
    slider.setValue(0);
    EXPECT_TRUE(shows([&] { return shown_screen() == 1; }));
    view.resize(1000, 700);
    EXPECT_DOUBLE_EQ(film.graphics_view->transform().m11(), 1.1) << "as the user chose it";
}

TEST_F(PastRun, StaysWhenAnotherCannotBeRead)
{
    const auto damaged = folder.path() / "damaged.zip";
    write_file(damaged, "no archive");
    show(failed_run());
    // The folder exists, but holds no log, and is reported like the missing file.
    for (const auto& path : {damaged, folder.path() / "missing.zip", folder.path()})
        show(path);
    EXPECT_THAT(answers.asked, ElementsAre("Failed to load log", "Log file not found", "Log file not found"));
    EXPECT_EQ(view.status_value->text(), "Failure");

    // The next load starts before the outcome of this one was handled, so the damaged file raises
    // no fourth question.
    view.load(damaged); // is of no interest any more
    show(failed_run());
    EXPECT_EQ(answers.asked.size(), 3);
}

TEST_F(PastRun, OfAScriptIsShownFromItsFolder)
{
    const auto run = folder.path() / "run-1";
    {
        // The context writes the log into the folder as long as it lives, so it has to end before
        // the view reads it.
        LoggingContext context(std::make_shared<TarvikConfig>(), run);
        get_logger_advanced("robot").info("Clicked",
                                          {.image = logging::Image(shop(1)).draw_point({640, 330})});
    }
    get_logger().set_level(0);
    show(run);
    EXPECT_FALSE(view.tabWidget->isTabVisible(view.tabWidget->indexOf(view.project_tab)));
    EXPECT_EQ(view.scenario_name_value->text(), "run-1");
    view.tabWidget->setCurrentWidget(view.screenshots_tab);
    EXPECT_TRUE(shows([&] { return shown_screen() == 1; }));

    // Reads the middle of the green button, which is the point that was recorded with the click.
    // The pixel changes once the point is drawn, while the corner still tells that it is screen 1.
    const auto drawing = [&] {
        const auto* picture =
            static_cast<QGraphicsPixmapItem*>(view.screenshots_tab->graphics_view->items()[0]);
        return picture->pixmap().toImage().pixelColor(640, 330);
    };
    const QColor before = drawing();
    view.screenshots_tab->action_generate_images->trigger();
    EXPECT_TRUE(shows([&] { return drawing() != before && shown_screen() == 1; }));

    for (const char* pictures : {"out", "images_metadata"})
        remove_all(run / pictures);
    // The slider is at 0 already and setValue(0) would emit nothing, so the signal is emitted by
    // hand to load the picture again, now without its files.
    view.screenshots_tab->img_slider->valueChanged(0);
    EXPECT_TRUE(shows([&] { return shown_screen() == 0; }));
    EXPECT_THAT(answers.asked, ElementsAre());
}

}
}
