/*
 * Takes the client through sign-in and text recognition against a local cloud server, with a drawn
 * picture in place of a real screen.
 */
#include "support/local_cloud.h"
#include "support/temporary_folder.h"
#include "tarvik/cloud/cloud_client.h"
#include "tarvik/http/errors.h"

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

using testing_support::LocalCloud;

TEST(CloudClientWithALocalCloud, SignsInAndReadsAScreen)
{
    LocalCloud server;
    TemporaryFolder folder;
    CloudClient client({server.url(), LocalCloud::CLIENT_ID, LocalCloud::API_KEY, folder.path()});
    EXPECT_EQ(client.get_profile().username, LocalCloud::CLIENT_ID);

    cv::Mat screen(200, 600, CV_8UC3, cv::Scalar::all(255));
    cv::putText(screen, "Customer name", {40, 100}, cv::FONT_HERSHEY_SIMPLEX, 1, cv::Scalar::all(0), 2,
                cv::LINE_AA);
    auto found =
        client.post_ui_recognition({.image = Screen(screen), .call_ocr = true, .ocr_language = "en"});
    // The words may come back in separate boxes, so their texts are joined with spaces before the
    // search.
    std::string text;
    for (const BoundBox& box : found.ocr_boxes)
        text += box.text + " ";
    EXPECT_THAT(text, testing::HasSubstr("Customer name"));

    CloudClient stranger({server.url(), LocalCloud::CLIENT_ID, "a wrong key", folder.path()});
    // Both clients share a token folder. Without this the stranger could use the token the first
    // client stored there, and its wrong key would never be tried.
    stranger.clean_token();
    EXPECT_THROW(stranger.get_profile(), HTTPResponseError);
}

}
}
