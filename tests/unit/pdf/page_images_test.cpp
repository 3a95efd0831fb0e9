/*
 * Checks how PDF pages are turned into images: their size, colours and order, the memory they
 * take, and the errors for files that can't be drawn. Most tests write a small document into a
 * temporary folder, draw it and look at single pixels, whose colour tells which page or part they
 * came from. Tilted scans are drawn with OpenCV instead, as straightening works on images.
 * Encrypted, damaged and oversized files must fail with a message that helps the user.
 */
#include "tarvik/pdf/page_images.h"

#include "support/message_of.h"
#include "support/pdf_document.h"
#include "support/temporary_folder.h"
#include "tarvik/base/content_limit.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/pdf/file.h"
#include "tarvik/pdf/straighten.h"

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>
#include <qpdf/Pl_Flate.hh>
#include <qpdf/Pl_String.hh>
#include <qpdf/QPDFWriter.hh>

namespace tarvik {

using testing::HasSubstr;
using testing_support::PdfDocument;

TEST(PageImages, ShowTheVisiblePartOfEachPage)
{
    TemporaryFolder folder;
    PdfDocument document;
    // PDF counts from the bottom left, so this red square of 100 points touches the top left
    // corner of a page 842 high.
    document.page("1 0 0 rg 0 742 100 100 re f");
    // The crop box, not the media box, decides what is seen: 72 by 144 points are 199 by 398
    // pixels, and the rotation swaps them.
    document.page("", "/MediaBox [0 0 1000 1000] /CropBox [0 0 72 144] /Rotate 90");
    auto path = document.write(folder.path() / "document.pdf");
    PageImages pages(path);
    std::filesystem::remove(path); // it was read
    ASSERT_EQ(pages.size(), 2u);
    EXPECT_EQ(pages.dpi(), 199);

    cv::Mat first = pages.page(0).image();
    EXPECT_EQ(first.size(), cv::Size(1645, 2327));
    // at() takes the row first. The square is about 276 pixels wide, so column 100 is red and
    // column 300 already white.
    EXPECT_EQ(first.at<cv::Vec3b>(100, 100), cv::Vec3b(0, 0, 255));
    EXPECT_EQ(first.at<cv::Vec3b>(100, 300), cv::Vec3b(255, 255, 255));
    EXPECT_EQ(pages.page(1).image().size(), cv::Size(398, 199)) << "with the resolution of the first page";
}

TEST(PageImages, AreDrawnBySeveralProcesses)
{
    TemporaryFolder folder;
    PdfDocument document;
    for (int i = 0; i < 30; ++i) // more than a process may hand over without a copy
        document.page(fmt::format("{} g 0 0 100 100 re f", i / 30.0), "/MediaBox [0 0 100 100]");
    auto [images, dpi] = convert_pdf_to_images(document.write(folder.path() / "document.pdf"), 10000, 72);
    ASSERT_EQ(images.size(), 30u);
    EXPECT_EQ(dpi, 72);
    // Page i is filled with the grey i / 30, so its pixel tells its number: page 15 has about 127.
    // Neighbours differ by 8.5, and the tolerance of 1 would reveal pages in the wrong order.
    for (int i = 0; i < 30; ++i)
        EXPECT_NEAR(images[static_cast<std::size_t>(i)].image().at<cv::Vec3b>(50, 50)[0], 255 * i / 30, 1);
}

TEST(PageImages, OfLongFilesDoNotFillTheMemory)
{
    TemporaryFolder folder;
    PdfDocument document;
    for (int i = 0; i < 60; ++i)
        document.page(fmt::format("{} g 0 0 100 100 re f", i / 60.0), "/MediaBox [0 0 100 100]");
    PageImages pages(document.write(folder.path() / "document.pdf"), 10000, 72);
    auto all = pages.all();
    // Equal addresses mean that the last page is still held. The first one was let go and gets new
    // pixels; as the list keeps the old ones alive, the new address can't be the same by chance.
    EXPECT_EQ(pages.page(59).image().data, all[59].image().data);
    EXPECT_NE(pages.page(0).image().data, all[0].image().data) << "drawn again";
    EXPECT_EQ(pages.page(0), all[0]);
}

TEST(PageImages, NeedThePasswordOfTheFile)
{
    TemporaryFolder folder;
    auto path = PdfDocument().page("BT /F1 12 Tf 72 700 Td (secret) Tj ET").write(folder.path() / "a.pdf");
    pdf::File file(path);
    QPDFWriter writer(file.objects(), (folder.path() / "locked.pdf").c_str());
    writer.setR6EncryptionParameters("hunter2", "owner", true, true, true, true, true, true, qpdf_r3p_full,
                                     true);
    writer.write();
    // Both ways of opening the file, for images and for its objects, have to name it and tell the
    // user what to do.
    auto tells_file_and_way_out =
        testing::AllOf(HasSubstr("locked.pdf"), HasSubstr("Save a copy that needs no password"));
    EXPECT_THAT(message_of<PDFEncryptionError>([&] { PageImages(folder.path() / "locked.pdf"); }),
                tells_file_and_way_out);
    EXPECT_THAT(message_of<PDFEncryptionError>([&] { pdf::File(folder.path() / "locked.pdf"); }),
                tells_file_and_way_out);
    EXPECT_EQ(pdf::File(folder.path() / "locked.pdf", "hunter2").number_of_pages(), 1);
}

TEST(PageImages, StraightenScansThatLieAskew)
{
    auto tilted = [](double degrees, int lines) {
        cv::Mat page(1200, 1000, CV_8UC3, cv::Scalar::all(255));
        double slope = std::tan(degrees * CV_PI / 180);
        for (int i = 0; i < lines; ++i)
            cv::line(page, {100, 100 + 70 * i}, {900, 100 + 70 * i + static_cast<int>(800 * slope)},
                     {0, 0, 0}, 3);
        return Screen(page);
    };
    Screen straight = straightened(tilted(1.5, 14));
    EXPECT_EQ(straight.image().size(), cv::Size(1000, 1200));
    EXPECT_LT(std::abs(calculate_rotation_angle(straight.image()).first), 0.4);
    // These come back unchanged: a page that is already straight, one tilted too far to be
    // corrected, and one with too few lines to judge the angle by.
    for (auto [degrees, lines] : {std::pair(0.0, 14), {5.0, 14}, {1.5, 5}})
        EXPECT_EQ(straightened(tilted(degrees, lines)), tilted(degrees, lines)) << degrees;
}

std::string packed(const std::string& bytes)
{
    std::string result;
    Pl_String end("end", nullptr, result);
    Pl_Flate flate("flate", &end, Pl_Flate::a_deflate);
    flate.writeString(bytes);
    // Deflate holds back data until it is finished; without this call the result would be cut
    // short.
    flate.finish();
    return result;
}

TEST(PageImages, TellWhyAFileCannotBeDrawn)
{
    TemporaryFolder folder;
    auto message = [](const std::filesystem::path& path) {
        return message_of<Error>([&] { convert_pdf_to_images(path); });
    };
    write_file(folder.path() / "text.pdf", "no PDF");
    EXPECT_THAT(message(folder.path() / "text.pdf"), HasSubstr("no PDF file"));
    EXPECT_THAT(message(folder.path() / "none.pdf"), HasSubstr("none.pdf"));
    // The limit applies while this object lives, so it needs a name and must stay in scope for the
    // files below.
    const ContentLimit limit(1'000'000); // what follows takes as long as it is large
    for (const auto& [kind, is_drawn] : {std::pair("/Type /ObjStm /N 1 /First 4", false),
                                         {"/Subtype /Form", false},
                                         {"/Subtype /Image", true},
                                         {"/Type /EmbeddedFile", true}}) {
        PdfDocument document;
        // Packed twice, two million spaces shrink to very little, so the size shows only on
        // unpacking. Streams of objects and forms are refused for it, while images and attachments
        // that no page uses don't stop the drawing.
        document.stream(packed(packed(std::string(2'000'000, ' '))),
                        std::string(kind) + " /Filter [/FlateDecode /FlateDecode]");
        document.page("");
        const auto path = document.write(folder.path() / "packed.pdf");
        EXPECT_THAT(message_of<Error>([&] {
                        convert_pdf_to_images(path);
                        // Reached only when the conversion succeeds, this gives that outcome a
                        // text too, so one expectation serves both.
                        throw ValueError("drawn");
                    }),
                    HasSubstr(is_drawn ? "drawn" : "A stream of this PDF file is too large"))
            << kind;
    }
    // The tiny first page sets the resolution to 200. At that, the second, 14400 points or 200
    // inches wide, would need 40000 pixels on each side.
    auto large = PdfDocument().page("", "/MediaBox [0 0 9 9]").page("", "/MediaBox [0 0 14400 14400]");
    EXPECT_EQ(message(large.write(folder.path() / "large.pdf")),
              "Page 2 is too large to be drawn with 200 pixels an inch.");
}

}
