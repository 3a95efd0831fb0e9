/*
 * Checks the errors that a search raises and the pictures kept for them. An error without a
 * message of its own composes one from the elements it was given, and it keeps those elements for
 * its handler. When it also carries a screen, that screen can be saved under a name with a
 * timestamp. The image functions beneath report failure by their result instead of throwing.
 */
#include "support/temporary_folder.h"
#include "tarvik/base/error_registry.h"
#include "tarvik/image/image_file.h"
#include "tarvik/search/elements.h"
#include "tarvik/search/errors.h"

#include <gmock/gmock.h>
#include <regex>

namespace tarvik {
namespace {

const SearchTarget A = Text("A"), B = Area(1, 2, 3, 4);

TEST(SearchErrors, DefaultMessagesNameTheElements)
{
    // With neither a message nor an element there is nothing to compose, so the message stays
    // empty.
    EXPECT_EQ(SearchObjectError().message(), "");
    EXPECT_EQ(SearchObjectError("", A).message(), "Object <Text 'A' FindMethod.AUTO/> not found");
    // A list changes the wording to the plural, and its elements are joined by commas.
    EXPECT_EQ(SearchObjectError("", std::vector<SearchTarget>{A, B}).message(),
              "Objects <Text 'A' FindMethod.AUTO/>, <Area [1, 2],[3, 4]/> not found");
    EXPECT_EQ(TooManyElementsError("", A, {}, 3).message(),
              "Too many elements (3) found for <Text 'A' FindMethod.AUTO/>");
    EXPECT_EQ(ElementIndexError("", A, {}, 4, 2).message(),
              "Element index 4 out of range, only 2 result(s) found for <Text 'A' FindMethod.AUTO/>");
    EXPECT_EQ(ReferenceElementError("", B).message(), "Reference element <Area [1, 2],[3, 4]/> not found");
    EXPECT_EQ(WorkingAreaError("", {A, B}).message(),
              "Working area not found for areas [<Text 'A' FindMethod.AUTO/>, <Area [1, 2],[3, 4]/>]");

    // An explicit message wins over the composed one, but the elements are still stored.
    TooManyElementsError own("mine", A, {}, 3);
    EXPECT_EQ(own.message(), "mine");
    EXPECT_THAT(own.elements(), testing::ElementsAre(A));
    EXPECT_EQ(error_type_of(own).name, "TooManyElementsError");
}

TEST(SearchErrors, SavesTheScreenOfASearchFailureOnly)
{
    TemporaryFolder folder;
    auto output = folder.path() / "a" / "b";
    EXPECT_EQ(save_exception_debug_images(CheckCommandError("no screen"), output), std::nullopt);
    EXPECT_EQ(save_exception_debug_images(ValueError("other"), output), std::nullopt);
    // The folder is created with its parents even though neither call above had a screen to save.
    EXPECT_TRUE(std::filesystem::is_directory(output));

    Screen screen(cv::Mat(4, 6, CV_8UC3, cv::Scalar(10, 20, 30)));
    auto path = save_exception_debug_images(CheckCommandError("x", A, screen), output, "login");
    ASSERT_TRUE(path);
    EXPECT_TRUE(std::regex_match(path->filename().string(), std::regex(R"(login_error_\d{8}_\d{6}\.png)")))
        << *path;
    // PNG is lossless, so the picture read back must have the same hash as the screen.
    EXPECT_EQ(sha1_hash_img(load_image(*path)), screen.sha1());
}

TEST(SaveImage, ReportsAPictureThatWasNotWritten)
{
    TemporaryFolder folder;
    cv::Mat image(4, 6, CV_8UC3, cv::Scalar(1, 2, 3));
    // Three ways to fail: a path below a device file, an extension that no encoder knows, and a
    // missing folder that the last argument forbids to create.
    EXPECT_FALSE(save_image("/dev/full/x.png", image));
    EXPECT_FALSE(save_image(folder.path() / "picture.nonsense", image));
    EXPECT_FALSE(save_image(folder.path() / "missing" / "x.png", image, false));
    // A missing file gives an empty picture, so callers have to check for that before using it.
    EXPECT_TRUE(load_image(folder.path() / "missing.png").empty());
}

}
}
