/*
 * Covers the path of a logged screenshot from drawing to finished picture. An Image collects
 * drawing steps on top of a Screen, the handler stores it as a PNG with a JSON file of lines
 * beside it, and generate_image_logs_from_metadata turns those lines back into pictures. The
 * fixture feeds this path either through real records or with hand-written metadata, then compares
 * file names or pixels. Its folders and clock are shared by the helpers, and metadata has to be on
 * disk before the rendering call.
 */
#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/image/image_file.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/image_handler.h"
#include "tarvik/logging/image_metadata.h"
#include "tarvik/logging/image_render.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/logging/zip_archive.h"

#include <gmock/gmock.h>
#include <opencv2/core.hpp>
#include <zip.h>

using namespace tarvik;
using namespace tarvik::logging;
namespace fs = std::filesystem;

namespace {

Screen screen(int gray)
{
    // cv::Mat takes rows before columns, so this is 80 wide and 60 high; points drawn in the tests
    // have to stay within x 79 and y 59 to be visible.
    return Screen(cv::Mat(60, 80, CV_8UC3, cv::Scalar::all(gray)));
}

bool same(const cv::Mat& a, const cv::Mat& b)
{
    // The sizes go first because cv::norm throws on matrices of different size. NORM_INF is the
    // largest difference of a channel, so 0 means identical pixels.
    return a.size() == b.size() && cv::norm(a, b, cv::NORM_INF) == 0;
}

std::vector<std::string> names_in(const fs::path& folder, const std::string& extension)
{
    std::vector<std::string> names;
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == extension)
            names.push_back(entry.path().filename().string());
    // A directory is iterated in unspecified order; sorting lets the tests compare with fixed
    // lists.
    std::ranges::sort(names);
    return names;
}

// The member order matters: the paths are built from folder_ and the handler from run_, so each
// has to be declared after what it uses. Destruction runs backwards, so the handler is gone before
// the temporary folder.
class ImageLogs : public testing::Test
{
protected:
    // Logs at a new second each time.
    void log(const Image& image, const std::string& message = "found")
    {
        LogRecord record;
        record.name = "tarvik.core";
        record.message = message;
        // The clock moves before it is used, so the first record carries 01:05:21 and not the
        // 01:05:20 that time_ starts with.
        record.created = time_ = time_ + std::chrono::seconds(1);
        record.image = std::make_shared<const Image>(image);
        handler_.handle(record);
    }

    // Writes a pair of files with the same stem, a picture and its lines. The name is free, which
    // lets a test choose the time that the renderer reads from it.
    void write_lines(const std::string& name, const std::vector<std::string>& lines)
    {
        fs::create_directories(metadata_);
        save_image(metadata_ / (name + ".png"), screen(200).image());
        write_file(metadata_ / (name + ".json"), join(lines, "\n"));
    }

    const TemporaryFolder folder_;
    const fs::path run_ = folder_.path() / "run";
    const fs::path metadata_ = run_ / "images_metadata";
    const fs::path images_ = run_ / "images";
    DateTime time_ = parse_date_time("2024-10-17T01:05:20+00:00");
    ImageHandler handler_{run_, {}};
    RecordingHandler messages_{get_simple_logger(), log_level::INFO};
};

// The timestamp goes into the line as it is and comes back as the start of the picture's name:
// "b1" ends up as b1_n_INFO.png. The methods are inserted without quotes, so they must be a JSON
// array already.
std::string plain_line(const std::string& timestamp, const std::string& methods = "[]")
{
    return R"({"image_hash": "x", "timestamp": ")" + timestamp +
           R"(", "tarvik_version": "1.0.0", "log_record": )" +
           R"({"logger_name": "n", "logger_level": "INFO", "message": "m", "image_methods": )" + methods +
           "}}";
}

}

TEST(LogImage, draws_once_and_never_on_the_screen_itself)
{
    const Screen white = screen(255);
    Image image(white);
    image.draw_point({10, 20}).arrowed_line({0, 0}, {30, 30}, {9, 9, 9}, {.thickness = 2, .tip_length = 0.5});
    const cv::Mat drawn = image.processed_image();
    // The point is x 10, y 20, whereas at() takes row and column, hence 20, 10. OpenCV orders
    // channels blue, green, red, so this is red.
    EXPECT_EQ(drawn.at<cv::Vec3b>(20, 10), cv::Vec3b(0, 0, 255));
    // The picture has been drawn by now. A further step leaves that result in place, as the same
    // data pointer shows, while a copy of the image draws afresh and includes the box.
    image.draw_boxes({BoundBox(40, 40, 50, 50)});
    EXPECT_EQ(image.processed_image().data, drawn.data);
    EXPECT_FALSE(same(Image(image).processed_image(), drawn));
    EXPECT_TRUE(same(white.image(), screen(255).image()));

    EXPECT_TRUE(Image(white).draw_boxes({}).metadata().empty());
    // The two screens are separate objects with equal pixels, so equality goes by content and
    // drawing steps, not by identity.
    EXPECT_EQ(Image(white).draw_point({1, 1}), Image(screen(255)).draw_point({1, 1}));
    EXPECT_FALSE(Image(white).draw_point({1, 1}) == Image(white).draw_point({1, 2}));
}

TEST_F(ImageLogs, store_a_screenshot_once_and_draw_it_for_every_record)
{
    BoundBox box(10, 30, 40, 50, TarvikCoreElementLabels::BUTTON_ELEMENT);
    // The screens run 1, 1, 2, 1. The second record shares the files of the first, and the fourth
    // gets new ones because another screen came between, which makes three pairs for four records.
    std::vector<Image> logged = {
        Image(screen(1)), Image(screen(1)).draw_boxes({box}), Image(screen(2)).draw_point({5, 5}),
        Image(screen(1)).arrowed_line({1, 1}, {40, 40}, {7, 8, 9}, {.tip_length = 0.3})};
    for (const Image& image : logged)
        log(image);
    EXPECT_EQ(names_in(metadata_, ".png").size(), 3u) << "a screenshot that returns starts anew";
    EXPECT_EQ(names_in(metadata_, ".json").size(), 3u);

    generate_image_logs_from_metadata(metadata_, {.output_folder = images_});
    EXPECT_THAT(names_in(images_, ".png"),
                testing::ElementsAre("2024-10-17_01-05-21-000_tarvik.core_INFO.png",
                                     "2024-10-17_01-05-22-000_tarvik.core_INFO.png",
                                     "2024-10-17_01-05-23-000_tarvik.core_INFO.png",
                                     "2024-10-17_01-05-24-000_tarvik.core_INFO.png"));
    // Record i was logged at second 21 + i, so its digit in the name is i + 1. The exact
    // comparison works because PNG keeps pixels unchanged.
    for (int i = 0; i < 4; ++i)
        EXPECT_TRUE(same(load_image(images_ / ("2024-10-17_01-05-2" + std::to_string(i + 1) +
                                               "-000_tarvik.core_INFO.png")),
                         logged[static_cast<std::size_t>(i)].processed_image()))
            << i;
}

TEST_F(ImageLogs, lines_of_older_versions_are_drawn)
{
    // The boxes contain a null, which has to be passed over: the expected image has a single box.
    // Arguments come by position in "args" and by name in "kwargs".
    const char* methods = R"([{"name": "_process_draw_point", "args": [[10, 20], [0, 0, 255]]},
        {"name": "_process_draw_boxes", "args": [[null, {"##BoundBox##": 1, "label": "text", "score": 0.5,
            "box": {"xmin": 40, "ymin": 30, "xmax": 60, "ymax": 50}}]], "kwargs": {"no_text": true}},
        {"name": "arrowed_line", "args": [[0, 0], [9, 9], [1, 2, 3]]}])";
    auto entry = ImageMetadataLog::from_line(plain_line("2024-10-17_01-05-23-7", methods));
    EXPECT_EQ(entry.log_record.logger_message, "m");

    BoundBox box(40, 30, 60, 50, TarvikCoreElementLabels::TEXT_ELEMENT);
    Image expected = Image(screen(9))
                         .draw_point({10, 20})
                         .draw_boxes({box}, true, true)
                         .arrowed_line({0, 0}, {9, 9}, {1, 2, 3});
    // draw paints into the matrix it is given, so it gets a copy of its own.
    cv::Mat drawn = screen(9).image().clone();
    draw(drawn, entry.log_record.image_methods);
    EXPECT_TRUE(same(drawn, expected.processed_image()));
}

TEST_F(ImageLogs, newest_files_first_also_when_milliseconds_have_fewer_digits)
{
    // Compared as text, "7" would come after "123", though 7 milliseconds are earlier. File a
    // would then count as newer than b, and c and a together would already give the three images
    // asked for.
    write_lines("2024-10-17_01-05-23-7_a", {plain_line("oldest")});
    write_lines("2024-10-17_01-05-23-123_b", {plain_line("b1"), plain_line("b2"), plain_line("b3")});
    write_lines("2024-10-17_01-05-24-1_c", {plain_line("c1"), plain_line("c2")});
    // Files are taken whole: c brings two images, which is short of three, so b follows with its
    // three lines and five are drawn.
    generate_image_logs_from_metadata(metadata_, {.output_folder = images_, .last_n_images = 3});
    EXPECT_THAT(names_in(images_, ".png"),
                testing::ElementsAre("b1_n_INFO.png", "b2_n_INFO.png", "b3_n_INFO.png", "c1_n_INFO.png",
                                     "c2_n_INFO.png"));
}

TEST_F(ImageLogs, are_drawn_inside_the_folder_whatever_a_line_says)
{
    // The timestamp becomes part of a file name. Its slashes turn into underscores while the dots
    // stay, so the picture lands directly in the output folder.
    write_lines("2024-10-17_01-05-23-7_a", {plain_line("../../b/c")});
    generate_image_logs_from_metadata(metadata_, {.output_folder = images_});
    EXPECT_THAT(names_in(images_, ".png"), testing::ElementsAre(".._.._b_c_n_INFO.png"));
}

TEST_F(ImageLogs, bounds_are_moments_or_times_of_any_day)
{
    write_lines("2024-10-17_09-59-59-7_a", {plain_line("early")});
    write_lines("2024-10-18_10-00-00-0_b", {plain_line("at ten")});
    write_lines("2024-10-19_11-00-00-0_c", {plain_line("late")});
    // A Duration is a time of day that applies to any date, a DateTime one moment. The first file
    // misses ten o'clock by a second, the last lies after the moment, and the middle one meets
    // both bounds exactly, so both are inclusive.
    generate_image_logs_from_metadata(metadata_, {.output_folder = images_,
                                                  .since = Duration(std::chrono::hours(10)),
                                                  .before = parse_date_time("2024-10-18T10:00:00+00:00")});
    EXPECT_THAT(names_in(images_, ".png"), testing::ElementsAre("at ten_n_INFO.png"));
    // This moment is built without an offset from UTC, unlike the parsed one above, and is
    // refused.
    EXPECT_THROW(generate_image_logs_from_metadata(metadata_, {.since = DateTime({2024, 1, 1})}), TypeError);
}

TEST_F(ImageLogs, every_line_of_a_screen_that_stood_still_is_drawn)
{
    std::vector<std::string> lines, expected;
    for (char name = 'a'; name < 'a' + 12; ++name) {
        lines.push_back(plain_line(std::string(1, name)));
        expected.push_back(std::string(1, name) + "_n_INFO.png");
    }
    write_lines("2024-10-17_01-05-23-7_a", lines);
    generate_image_logs_from_metadata(metadata_, {.output_folder = images_});
    EXPECT_EQ(names_in(images_, ".png"), expected);
}

TEST_F(ImageLogs, an_interrupt_ends_the_drawing)
{
    struct Interrupt // no std::exception, as that of a script
    {
    };
    // The exception comes out of the host's sleep, which the renderer calls while it waits for its
    // workers. Having no std::exception as its base, it passes by handlers that catch only that.
    struct InterruptedHost : Host
    {
        void sleep(double) const override { throw Interrupt(); }
    };
    std::vector<std::string> lines;
    // So many lines keep the workers busy beyond the first sleep; with a few, the drawing could be
    // complete before the interrupt.
    for (int i = 0; i < 2000; ++i)
        lines.push_back(plain_line(std::to_string(i)));
    write_lines("2024-10-17_01-05-23-7_a", lines);
    set_host(std::make_unique<InterruptedHost>());
    EXPECT_THROW(generate_image_logs_from_metadata(metadata_, {.output_folder = images_, .num_processes = 2}),
                 Interrupt);
    // The host is global, so the ordinary one has to return before other tests run. EXPECT_THROW
    // lets the test go on after a failure, so this line is still reached.
    set_host(std::make_unique<Host>());
    // The interrupt may come before the first picture, and names_in throws for a folder that does
    // not exist.
    EXPECT_TRUE(!fs::exists(images_) || names_in(images_, ".png").size() < lines.size());
}

TEST_F(ImageLogs, a_broken_file_is_reported_and_the_others_are_drawn)
{
    write_lines("2024-10-17_01-05-21-1_a", {plain_line("a")});
    // Two kinds of damage stand between intact files: b has JSON that breaks off, and c loses its
    // picture below. Drawing both a and d shows that neither stops the rest; the Error is raised
    // in spite of the pictures drawn.
    write_lines("2024-10-17_01-05-22-1_b", {"{\"image_hash\": "});
    write_lines("2024-10-17_01-05-23-1_c", {plain_line("c")});
    write_lines("2024-10-17_01-05-24-1_d", {plain_line("d")});
    fs::remove(metadata_ / "2024-10-17_01-05-23-1_c.png");
    EXPECT_THROW(generate_image_logs_from_metadata(metadata_, {.output_folder = images_, .num_processes = 1}),
                 Error);
    EXPECT_THAT(names_in(images_, ".png"), testing::ElementsAre("a_n_INFO.png", "d_n_INFO.png"));
    EXPECT_THAT(messages_.messages(), testing::IsSupersetOf({testing::HasSubstr("22-1_b.json"),
                                                             testing::HasSubstr("23-1_c.json")}));
}

TEST_F(ImageLogs, what_cannot_be_stored_does_not_fail_the_caller)
{
    // With a plain file at this path the handler can't create its folder. The error goes to stderr
    // instead of to the code that logs.
    write_file(run_, "a file where the folder should be");
    testing::internal::CaptureStderr();
    log(Image(screen(1)));
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("Logging error"));
    fs::remove(run_);
    // The same screen is logged again on purpose: a failed attempt must not count as stored, or
    // this record would leave no picture.
    log(Image(screen(1)));
    EXPECT_EQ(names_in(metadata_, ".png").size(), 1u);
}

TEST_F(ImageLogs, a_folder_becomes_an_archive_beside_it)
{
    write_lines("a", {"text"});
    // The second path ends in a separator. The archive still has to be named after the folder and
    // lie beside it, not inside.
    for (const fs::path& folder : {run_, run_ / ""}) {
        compress_folder(folder);
        fs::path archive = run_.string() + ".zip";
        int error = 0;
        zip_t* zip = zip_open(archive.c_str(), ZIP_RDONLY, &error);
        ASSERT_TRUE(zip) << folder;
        // The picture and the JSON file make two, so folders get no entries of their own.
        EXPECT_EQ(zip_get_num_entries(zip, 0), 2);
        EXPECT_GE(zip_name_locate(zip, "images_metadata/a.json", 0), 0);
        zip_discard(zip);
        // Without this the second round could pass on the archive of the first.
        fs::remove(archive);
    }
}
