#include "tarvik/pdf/page_images.h"

#include "support/message_of.h"
#include "support/pdf_document.h"
#include "support/temporary_folder.h"
#include "tarvik/base/exceptions.h"

#include <gmock/gmock.h>
#include <opencv2/core.hpp>

namespace tarvik {

using testing::HasSubstr;
using testing_support::PdfDocument;

TEST(PageImages, ShowTheVisiblePartOfEachPage)
{
    TemporaryFolder folder;
    PdfDocument document;
    document.page("1 0 0 rg 0 742 100 100 re f");
    document.page("", "/MediaBox [0 0 1000 1000] /CropBox [0 0 72 144] /Rotate 90");
    auto path = document.write(folder.path() / "document.pdf");
    PageImages pages(path);
    std::filesystem::remove(path); // it was read
    ASSERT_EQ(pages.size(), 2u);
    EXPECT_EQ(pages.dpi(), 199);

    cv::Mat first = pages.page(0).image();
    EXPECT_EQ(first.size(), cv::Size(1645, 2327));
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
    for (int i = 0; i < 30; ++i)
        EXPECT_NEAR(images[static_cast<std::size_t>(i)].image().at<cv::Vec3b>(50, 50)[0], 255 * i / 30, 1);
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
    auto large = PdfDocument().page("", "/MediaBox [0 0 9 9]").page("", "/MediaBox [0 0 14400 14400]");
    EXPECT_EQ(message(large.write(folder.path() / "large.pdf")),
              "Page 2 is too large to be drawn with 200 pixels an inch.");
}

}
