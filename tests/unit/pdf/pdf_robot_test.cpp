#include "tarvik/pdf/pdf_robot.h"

#include "support/fake_robot.h"
#include "support/local_cloud.h"
#include "support/message_of.h"
#include "support/pdf_document.h"
#include "support/recorded_warnings.h"
#include "tarvik/geometry/plain_text.h"
#include "tarvik/image/encoding.h"
#include "tarvik/pdf/cut.h"
#include "tarvik/pdf/extract.h"
#include "tarvik/pdf/modify.h"
#include "tarvik/pdf/page_images.h"

#include <chrono>
#include <future>
#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>
#include <thread>

namespace tarvik {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing_support::LocalCloud;
using testing_support::PdfDocument;

namespace {

const std::string SCAN = "0.5 g 100 100 300 300 re f"; // without any text

class PdfRobot : public testing::Test
{
protected:
    PdfRobot()
    {
        auto config = std::make_shared<TarvikConfig>(*offline_config());
        config->vision_server.hostname = cloud_.url("/");
        config->credentials = {{}, LocalCloud::CLIENT_ID, LocalCloud::API_KEY, folder_.path()};
        config->streaming.enabled = false;
        context_ = GlobalContext::create(config, {.register_at_exit_close = false});
    }
    ~PdfRobot() override { context_->close(); }

    std::filesystem::path write(const std::string& name, const std::vector<std::string>& pages)
    {
        PdfDocument document;
        for (const std::string& page : pages)
            document.page(page);
        return document.write(folder_.path() / name);
    }
    static std::string text(const std::string& words)
    {
        return "BT /F1 12 Tf 72 700 Td (" + words + ") Tj ET\n";
    }

    std::vector<std::string> found(PDFRobot& robot, const std::string& wanted = "")
    {
        std::vector<std::string> texts;
        for (const BoundBox& box : convert_get_result_to_list(robot.get({.elements = {Text(wanted)}})))
            texts.push_back(box.text);
        return texts;
    }
    PDFRobotOptions options() const { return {.global_context = context_}; }

    // What recognition finds on every picture.
    void recognise(const std::vector<std::string>& words)
    {
        Scene scene;
        for (int x = 100; const std::string& word : words)
            scene.text(x += 200, 100, word);
        cloud_.answer({{"path", "/v1/detect"},
                       {"times", 100},
                       {"body", parse_json(to_json(cloud::UIRecognition{scene.words, {}}))}});
    }
    int detections() { return static_cast<int>(context_->metrics_storage()->api_ocr_calls); }

    TemporaryFolder folder_;
    LocalCloud cloud_;
    std::shared_ptr<GlobalContext> context_;
};

}

TEST_F(PdfRobot, FindsTextsOfTheFileWithoutAskingAnybody)
{
    auto robot = create_pdf_robot(write("a.pdf", {text("Total 12"), text("Page two")}), options());
    EXPECT_TRUE(robot->is_digital());
    EXPECT_EQ(robot->number_of_pages(), 2);
    auto box = convert_get_result_to_list(robot->get({.elements = {Text("Total")}})).at(0);
    EXPECT_NEAR(box.x_min, 72 * 199 / 72, 1);
    EXPECT_NEAR(box.y_max, (842 - 700 + 2.5) * 199 / 72, 1);

    robot->set_page(-1);
    EXPECT_EQ(robot->current_page(), 1);
    EXPECT_THAT(found(*robot, "two"), ElementsAre("two"));
    EXPECT_THAT(message_of<PDFIndexPageError>([&] { robot->set_page(2); }),
                HasSubstr("contains only 2 pages"));
    EXPECT_EQ(detections(), 0);
    EXPECT_EQ(context_->metrics_storage()->pdf_digital, 1);
}

TEST_F(PdfRobot, KnowsWhereTheFileHasNoBlanks)
{
    auto robot = create_pdf_robot(
        write("a.pdf", {text("Write to jan@example.com - ABC-123/45, 1,210.00 EUR.")}), options());
    EXPECT_EQ(plain_text(convert_get_result_to_list(robot->get({.elements = {Text("")}})).at(0)),
              "Write to jan@example.com - ABC-123/45, 1,210.00 EUR.");
}

TEST_F(PdfRobot, AsksRecognitionOnceForEachPageOfAScan)
{
    PdfDocument document;
    document.page(SCAN).page(SCAN + " 0 0 50 50 re f");
    document.catalog =
        fmt::format("/Names << /EmbeddedFiles << /Names [(a) {} 0 R] >> >>",
                    document.object(fmt::format("<< /Type /Filespec /F (invoice.xml) /EF << /F {} 0 R >> >>",
                                                document.stream("<invoice/>", "/Type /EmbeddedFile"))));
    recognise({"Total"});
    auto robot = create_pdf_robot(document.write(folder_.path() / "scan.pdf"), options());
    EXPECT_FALSE(robot->is_digital());
    ASSERT_EQ(robot->file_attachments().size(), 1u) << "though the texts come from elsewhere";
    EXPECT_EQ(robot->file_attachments()[0].text_form(), "PDFAttachment(name=invoice.xml, size=10)");
    EXPECT_EQ(detections(), 0) << "nobody has searched yet";
    EXPECT_THAT(found(*robot, "Total"), ElementsAre("Total"));
    found(*robot, "Total");
    EXPECT_EQ(detections(), 1);
    robot->set_page(1);
    found(*robot, "Total");
    robot->set_page(0);
    found(*robot, "Total");
    EXPECT_EQ(detections(), 2);
    EXPECT_EQ(context_->metrics_storage()->pdf_ocr, 1);
    EXPECT_EQ(message_of<ValueError>([&] { robot->switch_to_pdf_text(); }),
              "No text has been extracted from the PDF.");
}

// In a table with thin lines, on grey and grainy paper with a shadow, level or askew.
TEST_F(PdfRobot, ReadsValuesBesideTheirLabelsOnScans)
{
    constexpr int FIRST_LINE = 700, LINE = 20, VALUES = 150; // points
    const std::vector<std::pair<std::string, std::string>> lines{
        {"Subtotal", "1.238,12"},  {"Discount", "-632,60"},   {"Shipping", "7,90"},
        {"Weight", "0"},           {"Ordered", "13.08.2019"}, {"Phone", "0451/8811"},
        {"Client", "DE904191929"}, {"Paid", "110.011,10"}};
    const int bottom = FIRST_LINE - LINE * static_cast<int>(lines.size()) + 14;
    std::string content = "0.5 w 0.5 G\n";
    for (const int x : {62, VALUES - 6, VALUES + 64})
        content += fmt::format("{} {} m {} {} l S\n", x, bottom, x, FIRST_LINE + 14);
    for (int y = FIRST_LINE; const auto& [label, value] : lines) {
        content += fmt::format("62 {} m {} {} l S\n", y + 14, VALUES + 64, y + 14);
        content +=
            fmt::format("BT /F1 10 Tf 72 {} Td ({}) Tj {} 0 Td ({}) Tj ET\n", y, label, VALUES - 72, value);
        y -= LINE;
    }
    const cv::Mat print = PageImages(write("print.pdf", {content})).page(0).image();
    for (const double degrees : {0.0, 1.5, -3.0}) {
        SCOPED_TRACE(degrees);
        const cv::Mat turn =
            cv::getRotationMatrix2D(cv::Point2f(print.cols / 2.0F, print.rows / 2.0F), -degrees, 1);
        cv::Mat paper, grain(print.size(), CV_16SC3);
        cv::warpAffine(print, paper, turn, print.size(), cv::INTER_LINEAR, cv::BORDER_CONSTANT,
                       cv::Scalar::all(255));
        for (int x = 0; x < paper.cols; ++x)
            paper.col(x) *= 0.7 + 0.2 * x / paper.cols;
        cv::RNG(7).fill(grain, cv::RNG::NORMAL, 0, 8);
        cv::add(paper, grain, paper, cv::noArray(), CV_8U);
        const auto picture = encode_png(paper);
        write_file(folder_.path() / "scan.png",
                   {reinterpret_cast<const char*>(picture.data()), picture.size()});
        const auto robot = create_pdf_robot(
            merge_files_into_pdf({folder_.path() / "scan.png"}, folder_.path() / "scan.pdf"), options());
        const double points = print.rows / 842.0;
        for (int y = FIRST_LINE; const auto& [label, value] : lines) {
            SCOPED_TRACE(label);
            const auto boxes = convert_get_result_to_list(
                robot->get({.elements = {std::make_shared<OnTheRight>(Text(), Text(label))}}));
            ASSERT_FALSE(boxes.empty());
            std::string text = boxes.front().text;
            std::erase(text, ' ');
            EXPECT_EQ(text, value);
            const cv::Mat begin =
                turn * (cv::Mat_<double>(3, 1) << VALUES * points, (842 - y - 4) * points, 1);
            EXPECT_NEAR(boxes.front().x_min, begin.at<double>(0), 8);
            EXPECT_NEAR(boxes.front().center_point().y, begin.at<double>(1), 8);
            y -= LINE;
        }
        robot->close();
    }
}

TEST_F(PdfRobot, ActionsReadScansWithRecognition)
{
    recognise({"Total", "12"});
    auto robot = create_pdf_robot(std::nullopt, options());
    ServiceFactory& services = *robot->ser_fact();
    auto scan = write("scan.pdf", {SCAN}), mixed = write("mixed.pdf", {SCAN, text("digital")});
    EXPECT_EQ((PDFExtractTextBoxes{.pdf_path = scan}(services).at(0).size()), 2u);
    EXPECT_FALSE((PDFExtractComponents{.pdf_path = scan}(services).is_digital));
    EXPECT_THAT(extract_text_per_page(services, scan), ElementsAre(HasSubstr("Total")));
    EXPECT_THROW(extract_pdf_data(services, scan, {.no_ocr_fallback = true}), PDFError);
    EXPECT_EQ(detections(), 1) << "the same page is read once";

    auto boxes = PDFExtractTextBoxes{.pdf_path = mixed}(services);
    EXPECT_THAT(boxes.at(0), IsEmpty());
    EXPECT_EQ(boxes.at(1).at(0).text, "digital");
    EXPECT_THAT(extract_text_per_page(services, mixed), ElementsAre("", HasSubstr("digital")));
    EXPECT_THAT(extract_text_per_page(services, mixed, {.force_ocr = true, .pages = "2"}),
                ElementsAre(HasSubstr("Total")));
    EXPECT_THROW(extract_text_per_page(services, mixed, {.pages = 2}), PDFIndexPageError);
    EXPECT_THROW(extract_text_per_page(services, mixed, {.pages = "0"}), PDFIndexPageError);
    EXPECT_EQ(context_->metrics_storage()->pdf_digital, 1);
    EXPECT_EQ(context_->metrics_storage()->pdf_ocr, 2);
}

TEST_F(PdfRobot, CutsWhatFollowsThePagesThatADocumentCounts)
{
    auto robot = create_pdf_robot(std::nullopt, options());
    const std::pair<std::vector<std::string>, int> CASES[] = {
        {{text("Strana 1 z 2"), text("b"), text("c")}, 2},
        {{text("cover"), text("Page 2 of 3"), text("c"), text("d")}, 3},
        {{text("Page 1/3"), text("b"), text("c")}, 3},
        {{text("Page 1 of 7"), text("b"), text("c")}, 3},
    };
    for (const auto& [pages, expected] : CASES) {
        robot->parse(write("a.pdf", pages));
        auto cut = PDFFindAndCutPages{}(*robot);
        EXPECT_EQ(pdf::File(cut).number_of_pages(), expected) << pages[0];
        EXPECT_EQ(cut == robot->source_file(), expected == static_cast<int>(pages.size()));
    }
    EXPECT_EQ(detections(), 0);
}

TEST_F(PdfRobot, HidesDigitalTextsUnderMasks)
{
    auto robot = create_pdf_robot(write("a.pdf", {text("secret open"), text("secret other")}), options());
    auto secret = convert_get_result_to_list(robot->get({.elements = {Text("secret")}})).at(0);
    {
        SettingScope masked(robot->set({.masks = {Mask{.element = secret}}}));
        EXPECT_THAT(found(*robot, "secret"), IsEmpty());
        EXPECT_THAT(found(*robot, "open"), ElementsAre("open"));
        robot->set_page(1);
        EXPECT_THAT(found(*robot, "secret"), IsEmpty()) << "on the next page too";
        robot->set_page(0);
    }
    EXPECT_THAT(found(*robot, "secret"), ElementsAre("secret"));
    EXPECT_EQ(detections(), 0);
}

TEST_F(PdfRobot, SearchesOtherTextsForAWhile)
{
    recognise({"read"});
    auto robot = create_pdf_robot(write("a.pdf", {text("digital")}), options());
    {
        SettingScope recognised(robot->switch_to_ocr());
        EXPECT_THAT(found(*robot, "read"), ElementsAre("read"));
        SettingScope again(robot->switch_to_ocr()); // changes nothing, so its end restores nothing
    }
    EXPECT_THAT(found(*robot, "digital"), ElementsAre("digital"));
}

TEST_F(PdfRobot, HasNoFileAfterOneThatCannotBeUsed)
{
    auto robot = create_pdf_robot(write("good.pdf", {text("good")}), options());
    int changes = 0;
    auto subscription = robot->on_pdf_changed([&] { ++changes; });
    EXPECT_THAT(message_of<FileNotFoundError>([&] { robot->parse(folder_.path() / "none.pdf"); }),
                HasSubstr("not found!"));
    EXPECT_THAT(message_of<IsADirectoryError>([&] { robot->parse(folder_.path()); }), HasSubstr("directory"));
    EXPECT_THAT(found(*robot, "good"), ElementsAre("good")) << "such mistakes change nothing";

    robot->parse(write("scan.pdf", {SCAN}), {.only_digital = true});
    EXPECT_EQ(robot->size(), 0u);
    EXPECT_EQ(robot->source_file(), std::nullopt);
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(message_of<PDFError>([&] { robot->save(folder_.path() / "x.pdf"); }),
              "No PDF file has been parsed yet!");

    write_file(folder_.path() / "broken.pdf", "no PDF");
    EXPECT_THROW(robot->parse(folder_.path() / "broken.pdf"), PDFError);
    EXPECT_EQ(robot->number_of_pages(), 0);
    robot->parse(write("next.pdf", {text("next")}));
    EXPECT_EQ(changes, 1);
}

TEST_F(PdfRobot, MayBeClosedWhileAnotherThreadDrawsItsPages)
{
    auto robot = create_pdf_robot(write("long.pdf", std::vector<std::string>(12, SCAN)), options());
    auto drawn = std::async(std::launch::async, [&] { return robot->pages().size(); });
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    robot->close();
    EXPECT_THAT(drawn.get(), testing::AnyOf(12, 0)); // none if it was closed first
}

TEST_F(PdfRobot, StampsThePageThatItShows)
{
    RecordedWarnings warnings;
    auto source = write("a.pdf", {text("first"), text("second")});
    auto robot = create_pdf_robot(source, options());
    robot->set_page(1);
    robot->add_text("Paid  \u017elu\u0165", 100, 50, PDFTextFonts::HELVETICA, 40);
    EXPECT_THAT(warnings.take(), ElementsAre(HasSubstr("PDFAddText")));
    auto paid = convert_get_result_to_list(robot->get({.elements = {Text("Paid")}})).at(0);
    EXPECT_EQ(paid.x_min, 100);
    EXPECT_TRUE(robot->is_modified());

    robot->save(source); // over itself
    auto saved = create_pdf_robot(source, options());
    EXPECT_THAT(found(*saved, "first"), ElementsAre("first"));
    EXPECT_THAT(found(*saved, "Paid"), IsEmpty());
    saved->set_page(1);
    auto drawn = convert_get_result_to_list(saved->get({.elements = {Text("Paid")}})).at(0);
    EXPECT_NEAR(drawn.x_min, paid.x_min, 3) << "whole points";
    EXPECT_NEAR(drawn.x_max, paid.x_max, 3);
}

TEST_F(PdfRobot, HoldsSeveralFiles)
{
    std::filesystem::create_directory(folder_.path() / "other");
    auto robot = create_pdf_robot(std::vector{write("a.pdf", {text("one")}), write("b.pdf", {text("two")}),
                                              write("other/a.pdf", {text("three")})},
                                  options());
    EXPECT_EQ(robot->size(), 3u);
    EXPECT_EQ(robot->source_file(), std::nullopt);
    std::vector<std::string> texts;
    for (const std::string& name : robot->loaded_files()) {
        robot->set_pdf(name);
        texts.push_back(found(*robot).at(0));
    }
    EXPECT_THAT(texts, ElementsAre("one", "two", "three"));
    robot->parse(folder_.path() / "b.pdf");
    EXPECT_EQ(robot->size(), 3u);
    EXPECT_THAT(found(*robot), ElementsAre("two"));

    auto single = create_pdf_robot(write("c.pdf", {text("four")}), options());
    auto both = single->add_file(folder_.path() / "b.pdf");
    EXPECT_THAT(both->loaded_files(), ElementsAre("c.pdf", "b.pdf"));
    both->set_pdf("c.pdf");
    EXPECT_THAT(found(*both), ElementsAre("four"));
}

}
