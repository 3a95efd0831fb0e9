/*
 * Checks when RecognitionService asks the server for texts and elements, and when it answers from
 * what it already holds. The fixture scripts an HTTP server that hands out the token and the
 * detections, and connects the service to it through a CloudClient; requests() then tells which
 * kinds were asked for since the last look. Screens are mostly plain pictures told apart by a
 * number, so the same number stands for the same screen.
 */
#include "tarvik/recognition/recognition_service.h"

#include "support/fake_runner_manager.h"
#include "support/http_server.h"
#include "support/temporary_folder.h"
#include "tarvik/http/errors.h"
#include "tarvik/record/json.h"

#include <future>
#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// "Save" stands in a button, "Open" beside an icon.
constexpr const char* ANSWER = R"({
    "ocr_boxes": [
        {"x_min": 20, "y_min": 20, "x_max": 50, "y_max": 36, "label": "text", "text": "Save", "text_type": "word"},
        {"x_min": 20, "y_min": 120, "x_max": 50, "y_max": 136, "label": "text", "text": "Open", "text_type": "word"}],
    "ouir_boxes": [
        {"x_min": 10, "y_min": 10, "x_max": 60, "y_max": 46, "label": "button"},
        {"x_min": 0, "y_min": 120, "x_max": 16, "y_max": 136, "label": "icon"}]})";

// The number becomes the value of one colour channel, so it has to stay between 0 and 255 to give
// a picture of its own. Two calls with the same number give separate screens with equal pixels.
Screen picture(int number)
{
    return Screen(cv::Mat(200, 200, CV_8UC3, cv::Scalar(number, 0, 0)));
}

std::vector<UIElementType> types_of(const std::vector<UIGroupPtr>& groups)
{
    std::vector<UIElementType> types;
    for (const UIGroupPtr& group : groups)
        types.push_back(group->type());
    return types;
}

struct Recognition : testing::Test
{
    Recognition()
    {
        // The token is valid for an hour, far longer than a test runs, so it does not expire on
        // the way.
        server.answer("/v1/auth/token",
                      {{.body = to_json(BearerToken{"t1", DateTime::now_utc() + std::chrono::hours(1)})}});
        server.answer("/v1/detect", {{.body = ANSWER}});
    }

    // What was asked for since the last call: texts, elements or both.
    std::vector<std::string> requests()
    {
        std::vector<std::string> kinds;
        auto all = server.requests("/v1/detect");
        // The position in the log is kept between calls, so some tests call this just to discard
        // what came before. Texts alone give "texts " with a blank at the end; both kinds in one
        // request give "texts elements".
        for (; seen < all.size(); ++seen)
            kinds.push_back(std::string(all[seen].get_param_value("ocr") == "true" ? "texts " : "") +
                            (all[seen].get_param_value("ouir") == "true" ? "elements" : ""));
        return kinds;
    }

    // Members are built in the order of their declaration. The service takes the address of the
    // server, the folder and the area, so it has to stay below them. It also exists before the
    // constructor body scripts the answers.
    testing_support::ScriptedServer server;
    std::size_t seen = 0;
    TemporaryFolder folder;
    // The test holds on to the area as well, so it can change the setting under a service that is
    // already built.
    std::shared_ptr<WorkingAreaServiceProxy> area =
        std::make_shared<WorkingAreaServiceProxy>("robot", std::make_shared<FakeRunnerManager>());
    RecognitionService service{
        "robot", VisionServerConfig(),
        std::make_shared<CloudClient>(CloudClientOptions{server.url(), "ann", "key", folder.path()}), area,
        std::make_shared<ObjectTextMatchingService>("robot")};
};

TEST_F(Recognition, AsksOnlyForWhatIsMissing)
{
    Screen screen = picture(1);
    service.get_raw_data(screen, false, false);
    EXPECT_THAT(requests(), IsEmpty());
    EXPECT_EQ(service.get_element_predictions(screen, UIElementType::TEXT_ELEMENT).size(), 2u);
    EXPECT_THAT(requests(), ElementsAre("texts "));
    EXPECT_THAT(types_of(service.get_element_predictions(screen, UIElementType::BUTTON_ELEMENT)),
                ElementsAre(UIElementType::BUTTON_ELEMENT));
    EXPECT_THAT(requests(), ElementsAre("elements"));
    // Answered from the elements that were fetched for the button, so no further request goes out.
    EXPECT_EQ(service.get_element_predictions(screen, UIElementType::ICON_ELEMENT).size(), 2u);
    // The clone has equal pixels in other memory, so the entry is found by content and not by
    // address. The flag tells whether this very call fetched the texts.
    EXPECT_FALSE(service.get_raw_data(Screen(screen.image().clone()), true, true).ocr_fetched);
    EXPECT_THAT(requests(), IsEmpty());

    EXPECT_TRUE(service.get_raw_data(picture(2), true, true).ouir_fetched);
    // When both kinds are missing, they are fetched with one request instead of two.
    EXPECT_THAT(requests(), ElementsAre("texts elements"));
}

// An empty one is taken for a field: a click into the icons of a tool bar would press one of them.
TEST_F(Recognition, TakesNoButtonWithPicturesForAField)
{
    server.answer("/v1/detect", {{.body = R"({"ocr_boxes": [], "ouir_boxes": [
        {"x_min": 10, "y_min": 10, "x_max": 130, "y_max": 40, "label": "button"},
        {"x_min": 10, "y_min": 60, "x_max": 130, "y_max": 90, "label": "button"}]})"}});
    const Screen screen(cv::Mat(200, 200, CV_8UC3, cv::Scalar::all(240)));
    // The icons begin at 15, 45, 75 and 105 and are 20 wide, so all of them lie inside the first
    // button, which ends at 130.
    for (int x = 15; x < 120; x += 30) // four icons, close to each other
        cv::rectangle(screen.image(), {x, 15, 20, 20}, {120, 60, 60}, cv::FILLED);
    // The second button is not empty either, but a bar 1 pixel wide and a block at its right end
    // do not count as pictures, so it still becomes an input.
    cv::rectangle(screen.image(), {16, 66, 1, 18}, {0, 0, 0}, cv::FILLED);      // a text cursor
    cv::rectangle(screen.image(), {112, 64, 16, 22}, {200, 90, 0}, cv::FILLED); // where a list drops down
    EXPECT_THAT(types_of(service.get_element_predictions(screen, UIElementType::BUTTON_ELEMENT)),
                ElementsAre(UIElementType::BUTTON_ELEMENT, UIElementType::INPUT_ELEMENT));
}

TEST_F(Recognition, ForgetsTheScreenThatCameFirst)
{
    // The second 1 is still held, so seven calls make six requests. Then 6 pushes out 1, the
    // screen that arrived first, although it was used just before. If the last use counted, 2
    // would be gone instead.
    for (int number : {1, 2, 3, 4, 5, 1, 6})
        service.get_raw_data(picture(number), true, false);
    EXPECT_EQ(requests().size(), 6u);
    service.get_raw_data(picture(2), true, false);
    EXPECT_THAT(requests(), IsEmpty());
    service.get_raw_data(picture(1), true, false);
    EXPECT_EQ(requests().size(), 1u);
}

TEST_F(Recognition, GroupsAnewForAnotherWorkingArea)
{
    Screen screen = picture(1);
    auto all = service.get_element_predictions(screen, UIElementType::TEXT_ELEMENT);
    // This changes a group the service has already handed out, which lets the last comparison show
    // that the change survives.
    all[0]->append_unique_text_boxes({all[1]->bbox()}); // as a search does with phrases
    // Discards the first fetch, so the check at the end sees only later requests.
    requests();
    {
        // The area begins at 100, which leaves out "Save" at 20 and keeps "Open" at 120. When the
        // scope ends, the former area is back.
        SettingScope scope(area->set_working_area(BoundBox(0, 100, 200, 200)));
        auto lower = service.get_element_predictions(screen, UIElementType::TEXT_ELEMENT);
        ASSERT_EQ(lower.size(), 1u);
        EXPECT_EQ(lower[0]->bbox().text, "Open");
    }
    // The vectors hold pointers, so equality means that the very same groups came back and were
    // not built again.
    EXPECT_EQ(service.get_element_predictions(screen, UIElementType::TEXT_ELEMENT), all);
    EXPECT_THAT(requests(), IsEmpty());
}

TEST_F(Recognition, DoesNotTakeAFailureForAnEmptyScreen)
{
    // The answers are used up in order: first the error, then the boxes. Were the failure stored
    // as a result, the second call would find no texts instead of two.
    server.answer("/v1/detect", {{400, R"({"detail": "no picture"})"}, {.body = ANSWER}});
    EXPECT_THROW(service.get_raw_data(picture(1), true, true), HTTPResponseError);
    EXPECT_EQ(service.get_element_predictions(picture(1), UIElementType::TEXT_ELEMENT).size(), 2u);
}

TEST_F(Recognition, AsksOnceForSeveralThreads)
{
    // The pause holds the first request open while the other threads arrive. Without it they could
    // find a finished result, and the test would show nothing about waiting.
    server.answer("/v1/detect", {{.body = ANSWER, .pause = 0.2}});
    std::vector<std::future<RawRecognition>> calls;
    for (int i = 0; i < 4; ++i)
        calls.push_back(
            std::async(std::launch::async, [&] { return service.get_raw_data(picture(1), true, true); }));
    // get() passes on an exception from its thread, and each caller has to receive both texts, not
    // just the one whose request went out.
    for (auto& call : calls)
        EXPECT_EQ(call.get().data->ocr_data.size(), 2u);
    EXPECT_EQ(requests().size(), 1u);
}

TEST_F(Recognition, TakesTextsFromElsewhere)
{
    auto digital = std::make_shared<RecognitionState>();
    // The texts are marked as fetched, the elements are not. So the text lookup below makes no
    // request, and the button lookup asks for elements alone.
    StateRecognitionData texts{.call_ocr = true};
    texts.ocr_data = service.get_raw_data(picture(1), true, false).data->ocr_data;
    // One text fewer than the server gives, so the count tells which state an answer came from: 1
    // from this one, 2 from the former.
    texts.ocr_data.pop_back();
    digital->store(picture(1).sha1(), texts);
    auto former = service.state();
    // The texts were fetched from the server above; that request must not show up in the checks
    // that follow.
    requests();

    service.set_state(digital);
    EXPECT_EQ(service.get_element_predictions(picture(1), UIElementType::TEXT_ELEMENT).size(), 1u);
    EXPECT_THAT(requests(), IsEmpty());
    service.get_element_predictions(picture(1), UIElementType::BUTTON_ELEMENT);
    EXPECT_THAT(requests(), ElementsAre("elements"));

    service.set_state(former);
    EXPECT_EQ(service.get_element_predictions(picture(1), UIElementType::TEXT_ELEMENT).size(), 2u);
}

}
}
