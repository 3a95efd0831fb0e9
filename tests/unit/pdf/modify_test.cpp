/*
 * Checks the tools that stamp, merge and split PDF files, and the page ranges and resolution they
 * work with. The fixture writes small source files whose pages each hold one word, "p1", "p2" and
 * so on. After a tool has run, its output is opened again and judged by the words or pixels on its
 * pages. This keeps the tests free of how the tools write their PDF objects, and an additional
 * word on a page must be the stamp.
 */
#include "tarvik/pdf/modify.h"

#include "support/fake_robot.h"
#include "support/message_of.h"
#include "support/pdf_document.h"
#include "support/recorded_warnings.h"
#include "tarvik/image/encoding.h"
#include "tarvik/pdf/cut.h"
#include "tarvik/pdf/extract_text.h"
#include "tarvik/pdf/page_images.h"

#include <gmock/gmock.h>
#include <opencv2/core.hpp>

namespace tarvik {

using testing::ElementsAre;
using testing::HasSubstr;
using testing_support::PdfDocument;

namespace {

// GoogleTest makes a new fixture for each test, so names such as "a.pdf" can be used again without
// tests meeting in the same folder.
class ModifyPdf : public testing::Test
{
protected:
    std::filesystem::path write(const std::string& name, int pages,
                                const std::string& entries = "/MediaBox [0 0 595 842]")
    {
        PdfDocument document;
        for (int page = 1; page <= pages; ++page)
            document.page(fmt::format("BT /F1 12 Tf 300 400 Td (p{}) Tj ET", page), entries);
        return document.write(folder_.path() / name);
    }
    static std::vector<std::vector<BoundBox>> words(const std::filesystem::path& path)
    {
        std::vector<std::vector<BoundBox>> pages;
        // The boxes are measured in pixels at 199 per inch, the resolution that an A4 page gets,
        // so they can be compared with the coordinates of a stamp.
        for (auto& [page, boxes] : extract_text(pdf::File(path), 199).page_boxes)
            pages.push_back(boxes);
        return pages;
    }
    static std::vector<std::string> first_words(const std::filesystem::path& path)
    {
        std::vector<std::string> texts;
        // A page without words makes at() throw, so the test fails instead of reading past the
        // end.
        for (const auto& page : words(path))
            texts.push_back(page.at(0).text);
        return texts;
    }
    std::filesystem::path picture(const std::string& name, int width, int height)
    {
        // OpenCV takes rows before columns, hence height first, and its colours are in the order
        // blue, green, red: this picture is all red.
        auto file = encode_png(cv::Mat(height, width, CV_8UC3, cv::Scalar(0, 0, 255)));
        write_file(folder_.path() / name, {reinterpret_cast<const char*>(file.data()), file.size()});
        return folder_.path() / name;
    }

    TemporaryFolder folder_;
    FakeServices services_;
};

}

TEST_F(ModifyPdf, StampsTextsWherePagesShowThem)
{
    // All five pages look the same to a reader, upright and 595 by 842 points. They differ in the
    // origin of their box or in their rotation, so the same coordinates must put the text at the
    // same visible place.
    for (const char* page :
         {"/MediaBox [0 0 595 842]", "/MediaBox [100 50 695 892]", "/MediaBox [0 0 842 595] /Rotate 90",
          "/MediaBox [0 0 842 595] /Rotate 270", "/MediaBox [0 0 595 842] /Rotate 180"}) {
        auto stamped = PDFAddText{.pdf_path = write("a.pdf", 1, page),
                                  .text_to_add = "P\u0159\u00edli\u0161",
                                  .coordinates = std::array{100, 300},
                                  .font = PDFTextFonts::HELVETICA,
                                  .font_size = 40,
                                  .output_path = folder_.path() / "out.pdf"}(services_);
        // Without this flag a page on which the word is never found would pass, as no expectation
        // in the loop would run.
        bool is_found = false;
        auto pages = words(stamped);
        for (const BoundBox& word : pages[0])
            if (word.text == "Prilis") {
                is_found = true;
                EXPECT_NEAR(word.x_min, 100, 3) << page;
                // The text starts 300 pixels from the top and is 40 high, which gives 340. The
                // fifth of the font size below the baseline adds 8, so the box ends near 348.
                EXPECT_NEAR(word.y_max, 340 + 0.2 * 40, 4) << page;
            }
        EXPECT_TRUE(is_found) << page;
    }
}

TEST_F(ModifyPdf, StampsTheChosenPages)
{
    auto source = write("a.pdf", 4);
    // Each page has one word of its own, so a count of 2 marks a stamped page. The source is used
    // again by each call, and the counts show that earlier stamps went to a copy.
    auto stamped_pages = [&](const PageSelection& pages) {
        auto copy = PDFAddText{.pdf_path = source,
                               .text_to_add = "new",
                               .coordinates = std::array{0, 0},
                               .page_index = pages}(services_);
        std::vector<std::size_t> counts;
        for (const auto& page : words(copy))
            counts.push_back(page.size());
        return counts;
    };
    // Numbers count from 0, with negative ones from the end, while texts count from 1. So 0 is the
    // first page, but "0" is turned into index -1 and refused, not taken for the last page.
    EXPECT_THAT(stamped_pages(0), ElementsAre(2, 1, 1, 1));
    EXPECT_THAT(stamped_pages("2-"), ElementsAre(1, 2, 2, 2));
    EXPECT_THAT(stamped_pages(-1), ElementsAre(1, 1, 1, 2));
    EXPECT_THAT(message_of<PDFIndexPageError>([&] { stamped_pages("0"); }), HasSubstr("-1 out of range"));
    EXPECT_THAT(message_of<PDFIndexPageError>([&] { stamped_pages(4); }), HasSubstr("4 out of range"));
    EXPECT_THAT(message_of<ValueError>([&] { stamped_pages("a"); }), HasSubstr("Invalid page range 'a'"));
}

TEST_F(ModifyPdf, RefusesStampsThatNobodyWouldSee)
{
    auto stamp = [&](int x, int y, const char* entries = "/MediaBox [0 0 595 842]") {
        return PDFAddText{.pdf_path = write("a.pdf", 1, entries),
                          .text_to_add = "PAID",
                          .coordinates = std::array{x, y},
                          .font_size = 40}(services_);
    };
    // The size is in pixels at 199 per inch: 595 * 199 / 72 is about 1645, and 842 * 199 / 72
    // about 2327.
    EXPECT_THAT(message_of<ValueError>([&] { stamp(10000, 50000); }),
                HasSubstr("(10000, 50000) is outside of page 1, which has 1645 x 2327 pixels"));
    // With a height of 40 pixels, a text at -41 ends above the page. At -20 a part of it still
    // reaches in.
    EXPECT_THROW(stamp(0, -41), ValueError);
    EXPECT_THROW(stamp(-200, 0), ValueError);
    EXPECT_NO_THROW(stamp(-20, -20)) << "a part of it is seen";
    // Once rotated, the page is shown 2327 pixels wide, so 2000 lies inside. The unrotated width
    // of 1645 would refuse it.
    EXPECT_NO_THROW(stamp(2000, 10, "/MediaBox [0 0 595 842] /Rotate 90"));
    EXPECT_THROW(PDFAddImage({.pdf_path = write("a.pdf", 1),
                              .image_path = picture("red.png", 40, 20),
                              .coordinates = std::array{0, 2400}})(services_),
                 ValueError);
}

TEST_F(ModifyPdf, DrawsPicturesInTheirSize)
{
    auto stamp = picture("red.png", 400, 200);
    // The picture has 400 by 200 pixels. Keeping its ratio, it is fitted into the given box: 200
    // by 200 allows half the size, so 200 by 100. A width of 800 doesn't enlarge it. Without the
    // ratio it is stretched to exactly 300 by 300.
    const std::tuple<std::optional<int>, std::optional<int>, bool, int, int> CASES[] = {
        {200, 200, true, 200, 100},
        {800, {}, true, 400, 200},
        {300, 300, false, 300, 300},
        {{}, {}, true, 400, 200}};
    for (auto [width, height, preserve, drawn_width, drawn_height] : CASES) {
        auto copy = PDFAddImage{.pdf_path = write("a.pdf", 1),
                                .image_path = stamp,
                                .coordinates = std::array{100, 50},
                                .width = width,
                                .height = height,
                                .preserve_ratio = preserve}(services_);
        cv::Mat red;
        // The mask keeps nearly pure red alone, so the black word on the page doesn't widen the
        // rectangle around the picture.
        cv::inRange(PageImages(copy).page(0).image(), cv::Scalar(0, 0, 250), cv::Scalar(5, 5, 255), red);
        cv::Rect place = cv::boundingRect(red);
        EXPECT_NEAR(place.x, 100, 3);
        EXPECT_NEAR(place.y, 50, 3);
        EXPECT_NEAR(place.width, drawn_width, 4);
        EXPECT_NEAR(place.height, drawn_height, 4);
    }
}

TEST_F(ModifyPdf, MergesFilesAndPictures)
{
    RecordedWarnings warnings;
    // The unsupported file is skipped with a warning and the rest is merged, two pages and a
    // picture. As the output path is a folder, the name is made from the first file.
    auto merged = PDFMergeFiles{
        .files = std::vector<std::filesystem::path>{write("a.pdf", 2), picture("b.png", 300, 100), "c.txt"},
        .output_path = folder_.path()}(services_);
    EXPECT_THAT(merged.filename().string(),
                testing::AllOf(testing::StartsWith("a_modified_"), testing::EndsWith(".pdf")));
    pdf::File file(merged);
    ASSERT_EQ(file.number_of_pages(), 3);
    // A picture becomes a page of its own size, with one point for each pixel.
    EXPECT_EQ(file.page_box(2).width, 300);
    EXPECT_EQ(PageImages(merged).page(2).image().at<cv::Vec3b>(10, 10), cv::Vec3b(0, 0, 255));
    EXPECT_THAT(warnings.take(), ElementsAre("Unsupported file format: c.txt"));
    // With nothing left to merge after skipping there is no file to write, which is an error just
    // like an empty list.
    EXPECT_THROW(merge_files_into_pdf({"c.txt"}, folder_.path()), ValueError);
    EXPECT_THROW(merge_files_into_pdf({}, folder_.path()), ValueError);
}

TEST_F(ModifyPdf, SplitsByRanges)
{
    auto source = write("a.pdf", 5);
    auto folder = folder_.path() / "new folder";
    auto parts = PDFSplitPages{.pdf_path = source,
                               .split_page_ranges = std::vector<std::string>{"1-2", "5,3"},
                               .output_dir = folder}(services_);
    ASSERT_EQ(parts.size(), 2u);
    EXPECT_THAT(first_words(parts[0]), ElementsAre("p1", "p2"));
    EXPECT_THAT(first_words(parts[1]), ElementsAre("p3", "p5"));
    EXPECT_EQ(parts[0].parent_path(), folder);

    // With a single range, a path ending in .pdf names the file itself, not a folder.
    auto alone = folder_.path() / "alone.pdf";
    EXPECT_THAT((PDFSplitPages{.pdf_path = source,
                               .split_page_ranges = std::vector<std::string>{"4"},
                               .output_dir = alone}(services_)),
                ElementsAre(alone));
    EXPECT_THAT((PDFSplitPages{.pdf_path = source,
                               .split_page_ranges = std::vector<std::string>{},
                               .output_dir = folder}(services_)),
                ElementsAre());
    // A valid range stands before each wrong one. The folder must still be missing afterwards, so
    // all ranges have to be checked before anything is written.
    for (const char* wrong : {"5-3", "9", "0", "x"})
        EXPECT_THROW((PDFSplitPages{.pdf_path = source,
                                    .split_page_ranges = std::vector<std::string>{"1", wrong},
                                    .output_dir = folder_.path() / "none"}(services_)),
                     Error)
            << wrong;
    EXPECT_FALSE(std::filesystem::exists(folder_.path() / "none"));
}

TEST(PageRanges, AreTexts)
{
    // A number passes unchanged, while texts are turned into sorted indexes from 0 without
    // repeats. The largest page closes an open range, "3-" with 5 giving 2 to 4, but doesn't cut a
    // closed one. A reversed range is empty, and a third number is ignored.
    const std::tuple<PageSelection, std::optional<int>, std::vector<int>> CASES[] = {
        {3, {}, {3}},         {"", {}, {}},         {"1,3-5,7", {}, {0, 2, 3, 4, 6}},
        {"2, 2 ,,", {}, {1}}, {"3-", 5, {2, 3, 4}}, {"1-10", 3, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9}},
        {"5-3", {}, {}},      {"2-3-9", {}, {1, 2}}};
    for (const auto& [pages, max_page, expected] : CASES)
        EXPECT_EQ(parse_page_ranges(pages, max_page), expected);
    EXPECT_EQ(message_of<ValueError>([] { parse_page_ranges("1, 3-"); }),
              "Invalid page range ' 3-'. Max page is not defined, cannot parse endless range");
    // "1-2000000000" is well formed but would fill the memory with indexes, so its length alone
    // makes it invalid.
    for (const char* wrong : {"-3", "a", "1-2000000000"})
        EXPECT_THAT(message_of<ValueError>([&] { parse_page_ranges(wrong); }),
                    HasSubstr("Invalid page range"))
            << wrong;
}

TEST(PageSize, DecidesAboutTheResolution)
{
    // The argument is an area in square points. The resolution falls as the area grows, which
    // keeps all three pages between 3.7 and 3.9 million pixels.
    EXPECT_EQ(calculate_dynamic_dpi(595 * 842), 199);
    EXPECT_EQ(calculate_dynamic_dpi(612 * 792), 200);
    EXPECT_EQ(calculate_dynamic_dpi(1684 * 2384), 70);
}

}
