/*
 * Follows a secret from being typed to being hidden in the log. TypedSecret compares the screen
 * before typing with the one after, secret_places then finds the text on later screens, and the
 * logger blanks it in message, boxes and picture. What was learnt outlives the TypedSecret object,
 * so a secret has to be typed before the other checks mean anything.
 */
#include "tarvik/logging/shown_secrets.h"

#include "support/recording_handler.h"
#include "support/scene.h"
#include "tarvik/logging/adapter.h"
#include "tarvik/logging/image.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

const Area FIELD(100, 100, 300, 130);

// Scrolling moves the content up by that many pixels. The token is added last because typed()
// takes the last word as the one just entered.
Scene form(int scrolled = 0, const std::string& token = "")
{
    Scene scene;
    scene.text(20, 107 - scrolled, "Token").element(Scene::INPUT_ELEMENT, 100, 100 - scrolled);
    scene.text(20, 407 - scrolled, "Order").text(100, 407 - scrolled, "4711");
    return token.empty() ? scene : scene.text(110, 107 - scrolled, token);
}

Screen typed(const Scene& before, const Scene& after, std::optional<Area> field)
{
    logging::TypedSecret secret(before.screen(), field);
    Screen screen = after.screen();
    // The cursor stands right behind the typed word at a fixed height, so the scene must not be
    // scrolled. It has to be ignored when the secret is recognised.
    screen.image()(cv::Rect(after.words.back().x_max, 106, 1, 18)) = cv::Scalar(0, 0, 0); // the text cursor
    EXPECT_TRUE(secret.is_typed(screen));
    EXPECT_FALSE(logging::secret_places(screen).empty());
    return screen;
}

TEST(ShownSecrets, ArePaintedOverWhereTheyWereTyped)
{
    typed(form(), form(0, "hunter2"), FIELD);
    const Screen marked = form(0, "hunter2").screen();
    // Inverts the pixels around the word, so white 255 becomes 0, as a selection does.
    marked.image()(cv::Rect(108, 107, 70, 18)) =
        cv::Scalar(255, 255, 255) - marked.image()(cv::Rect(108, 107, 70, 18));
    struct Case
    {
        const char* what;
        Screen screen;
        std::vector<Area> places;
    };
    // The order counts, as the cases share what is known about the secret. Scrolled by 60, the
    // field's 100 to 130 becomes 40 to 70; after another page the secret is still recognised.
    const Case CASES[] = {
        {"shown", form(0, "hunter2").screen(), {FIELD}},
        {"selected", marked, {FIELD}},
        {"scrolled", form(60, "hunter2").screen(), {Area(100, 40, 300, 70)}},
        {"scrolled back", form(0, "hunter2").screen(), {FIELD}},
        {"another page", Scene().text(110, 107, "Welcome").text(110, 127, "Ann").screen(), {}},
        {"back again", form(0, "hunter2").screen(), {FIELD}},
        {"emptied", form().screen(), {}},
        {"another text", form(0, "Vienna").screen(), {}},
    };
    for (const auto& [what, screen, places] : CASES)
        EXPECT_EQ(logging::secret_places(screen), places) << what;
}

TEST(ShownSecrets, StandNowhereInTheLog)
{
    const Scene scene = form(0, "hunter2");
    const Screen screen = typed(form(), scene, {}); // into what has the focus
    RecordingHandler log;
    get_logger_advanced("test").error(
        "found", {.image = logging::Image(screen).draw_boxes(scene.words), .data = scene.words});
    const LogRecord record = log.records().at(0);
    EXPECT_THAT(record.message, testing::HasSubstr("'4711'"));
    EXPECT_THAT(record.message, testing::Not(testing::HasSubstr("hunter")));
    const auto& boxes = std::get<logging::MethodDrawBoxes>(record.image->metadata().at(0)).boxes;
    EXPECT_EQ(boxes.at(2).text, "4711");
    EXPECT_EQ(boxes.at(3).text, "");
    cv::Mat difference;
    // reshape(1) turns three channels into three columns, giving the single channel that
    // countNonZero needs. Horizontal positions are therefore tripled: 300 to 900 stands for pixels
    // 100 to 300, the width of the field.
    cv::compare(record.image->image().reshape(1), screen.image().reshape(1), difference, cv::CMP_NE);
    const cv::Rect painted = cv::boundingRect(difference);
    EXPECT_TRUE((painted & cv::Rect(300, 95, 600, 40)) == painted) << painted; // three bytes a pixel
    // Counts the bytes left unchanged where the word stood; none may remain.
    EXPECT_EQ(cv::countNonZero(difference(cv::Rect(330, 108, 170, 12)) == 0), 0);
}

}
}
