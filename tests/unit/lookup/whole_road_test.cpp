/*
 * Runs a lookup from a screenshot to boxes, with a local server giving the cloud's answer. One
 * scene supplies both the picture and the words and elements of that answer, so the two agree.
 */
#include "support/fake_services.h"
#include "support/local_cloud.h"
#include "tarvik/search/objects.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing_support::LocalCloud;

// From a screenshot over the cloud's answers to the boxes of search objects.
TEST(WholeRoad, FindsElementsOnAPicture)
{
    Scene scene = Scene()
                      .text(40, 40, "First name")
                      .element(TarvikCoreElementLabels::INPUT_ELEMENT, 200, 32)
                      .text(40, 100, "Notes")
                      .element(TarvikCoreElementLabels::TEXT_AREA_ELEMENT, 200, 92, 300, 80)
                      .button(40, 200, "Save")
                      .button(200, 200, "Cancel");
    LocalCloud cloud;
    // The answer belongs to the SHA-1 of this very picture, so the client has to send it
    // unchanged.
    cloud.answer({{"path", "/v1/detect"},
                  {"picture", scene.screen().sha1()},
                  {"body", parse_json(to_json(cloud::UIRecognition{scene.words, scene.elements}))}});

    // Declared before the services, so that it outlives the client that is given its path.
    TemporaryFolder folder;
    FakeServices services({scene.screen()});
    // Put in place before the lookup service is asked for.
    services.cloud = std::make_shared<CloudClient>(
        CloudClientOptions{cloud.url(), LocalCloud::CLIENT_ID, LocalCloud::API_KEY, folder.path()});

    auto [screen, boxes] = services.lookup_service()->lookup(
        {Input("First name"), Button("Save") | Button("Store"), OnTheRight(TextArea(), Text("Notes")),
         Below(Button(), Text("Notes"))});
    EXPECT_EQ(screen, scene.screen());
    // Results follow the order of the search objects, not the screen. Save appears twice, as the
    // alternative and as the button below Notes.
    EXPECT_THAT(boxes, ElementsAre(Area(200, 32, 400, 62), Area(40, 200, 140, 230), Area(200, 92, 500, 172),
                                   Area(40, 200, 140, 230)));
    // Four objects share one recognition of each kind.
    EXPECT_EQ(services.cloud->metrics_storage()->api_ocr_calls, 1);
    EXPECT_EQ(services.cloud->metrics_storage()->api_ouir_calls, 1);
}

}
}
