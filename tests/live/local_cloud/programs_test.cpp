#include "support/fake_services.h"
#include "support/local_cloud.h"
#include "support/support_folder.h"
#include "tarvik/image/image_file.h"
#include "tarvik/search/objects.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing_support::LocalCloud;

// Pieces of other programs' windows, on which robots once took one thing for another.
struct Sought
{
    const char* picture;
    SearchTarget object;
    Point place;
    std::string text = {}; // of texts
};

TEST(Programs, ShowWhatRobotsLookFor)
{
    const Sought THINGS[] = {
        {"calculator", Button("-"), {230, 186}}, // beside "+/-" and "<-"
        {"columns", Below(Text(), Text("Size")), {272, 167}, "1 byte"},
        {"columns", Text("plain text document"), {175, 167}, "plain text document"},
        {"combo_boxes", Input("Search for:"), {275, 24}},
        {"combo_boxes", Input("Replace with:"), {275, 62}},
        {"menu", Text("4"), {32, 62}, "4"},
        {"selected_list", Input("Column"), {261, 38}},
        {"spelling", Text("Lampa stolní"), {79, 60}, "Lampa stolní"},
        {"spelling", Text("Židle"), {53, 76}, "Židle"},
    };
    LocalCloud cloud;
    TemporaryFolder folder;
    for (const auto& [picture, object, place, text] : THINGS) {
        SCOPED_TRACE(picture + std::string(" ") + text);
        FakeServices services(
            {Screen(load_image(support_folder() / "pictures/programs" / (std::string(picture) + ".png")))});
        services.cloud = std::make_shared<CloudClient>(
            CloudClientOptions{cloud.url(), LocalCloud::CLIENT_ID, LocalCloud::API_KEY, folder.path()});
        std::optional<BoundBox> found = services.lookup_service()->lookup({object}).second.at(0);
        ASSERT_TRUE(found);
        EXPECT_TRUE(Area(place.x, place.y, place.x + 1, place.y + 1).is_inside(*found)) << found->text_form();
        EXPECT_EQ(text.empty() ? text : found->text, text);
    }
}

}
}
