/*
 * Starts a local cloud server for each test, talks to it over HTTP and checks what it answers. A
 * test signs in through Client, which keeps the token and adds it to later requests, then sends a
 * picture drawn on the spot with OpenCV or a small PDF and compares the parsed answer with the
 * coordinates and texts it drew. Most picture tests hold a pair of lookalikes, so a change in
 * recognition that helps one kind of control shows at once if it harms another. The last tests
 * cover played answers, the request log, metrics, shutdown and start options.
 */
#include "support/local_cloud.h"
#include "support/pdf_document.h"
#include "support/temporary_folder.h"
#include "support/word_boxes.h"

#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/cloud/base64_files.h"
#include "tarvik/cloud/invoice.h"
#include "tarvik/cloud/recognition.h"
#include "tarvik/image/encoding.h"
#include "tarvik/image/screen.h"

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

using testing::HasSubstr;
using testing_support::LocalCloud;

// An aggregate, so a test writes Client client{cloud} and gets an empty token. The server has to
// be declared first: the client holds only a reference to it, and locals are destroyed in reverse
// order.
struct Client
{
    LocalCloud& cloud;
    HttpClient http{};
    std::string token{};

    // Returns the raw answer and leaves the token alone, so tests can try bad forms without
    // changing who the client is signed in as.
    HttpResponse sign_in(const std::string& form)
    {
        return http.send({.method = "POST",
                          .url = cloud.url("/v1/auth/token"),
                          .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                          .body = form});
    }
    // Keeps the token for every later send(). It reads access_token without checking the status
    // first, so it fits only where the sign-in is expected to succeed. In a form body a plus sign
    // stands for a space, so the password is "a key for tests".
    HttpResponse sign_in()
    {
        HttpResponse response = sign_in("grant_type=password&username=tester&password=a+key+for+tests");
        token = response.json().as_map().find("access_token")->as_text();
        return response;
    }
    HttpResponse send(const std::string& method, const std::string& path, const std::string& body = {})
    {
        HttpHeaders headers{{"Content-Type", "application/json"}, {"Tarvik-Scenario-Name", "nightly"}};
        // Without a token the header is left out altogether instead of being sent empty. The
        // sign-in test relies on this to tell a missing token (401) from a wrong one (403).
        if (!token.empty())
            headers["Authorization"] = "Bearer " + token;
        return http.send({.method = method, .url = cloud.url(path), .headers = headers, .body = body});
    }
    cloud::UIRecognition detect(const cv::Mat& picture, const std::string& query = "ocr=true&ouir=true")
    {
        HttpResponse response = send("POST", "/v1/detect?" + query, body(picture));
        // EXPECT and not ASSERT, because ASSERT needs a function that returns void. After a wrong
        // status the body is therefore still parsed, and the message shows what the server said.
        EXPECT_EQ(response.status, 200) << response.body;
        return from_json<cloud::UIRecognition>(response.body);
    }
    static std::string body(const cv::Mat& picture)
    {
        return R"({"image_base64": ")" + encode_base64_image(picture) +
               R"(", "ocr_language": null, "extra": {}})";
    }
};

// A white form with one blue button.
cv::Mat picture()
{
    // OpenCV takes rows before columns, so this is 400 wide and 200 high, and its colours run
    // blue, green, red: (200, 90, 20) is a blue.
    cv::Mat image(200, 400, CV_8UC3, cv::Scalar(255, 255, 255));
    cv::rectangle(image, cv::Rect(60, 80, 140, 40), cv::Scalar(200, 90, 20), cv::FILLED);
    cv::putText(image, "Save", cv::Point(98, 107), cv::FONT_HERSHEY_SIMPLEX, 0.8, cv::Scalar(255, 255, 255),
                2, cv::LINE_AA);
    return image;
}

// Turns a place as drawn into the box expected in an answer. br() lies one past the last pixel, so
// Rect(30, 70, 300, 28) becomes 30, 70, 330, 98.
BoundBox control(TarvikCoreElementLabels label, const cv::Rect& place)
{
    return {place.x, place.y, place.br().x, place.br().y, label};
}

// The steps depend on each other. The three refused forms store no token, so the first profile
// request goes out without one; the made-up token is then sent as it is, and the last sign-in
// replaces it with a real one.
TEST(LocalCloud, SignsInOnlyWithItsAccount)
{
    LocalCloud cloud;
    Client client{cloud};
    EXPECT_EQ(client.sign_in("grant_type=password&username=tester").status, 422);
    EXPECT_EQ(client.sign_in("grant_type=password&username=tester&password=guess").status, 401);
    EXPECT_EQ(client.sign_in("grant_type=magic&username=tester&password=a+key+for+tests").status, 400);
    EXPECT_EQ(client.send("GET", "/v1/auth/profile").status, 401);
    client.token = "made up";
    EXPECT_EQ(client.send("GET", "/v1/auth/profile").status, 403); // on which clients ask for a new token
    EXPECT_EQ(client.sign_in().status, 200);
    EXPECT_THAT(client.send("GET", "/v1/auth/profile").body, HasSubstr(R"("username": "tester")"));
}

TEST(LocalCloud, FindsTheButtonAndItsText)
{
    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    cloud::UIRecognition found = client.detect(picture());
    // ASSERT stops the test here, since the next lines index into the list.
    ASSERT_EQ(found.ocr_boxes.size(), 1u);
    EXPECT_EQ(found.ocr_boxes[0].text, "Save");
    EXPECT_EQ(found.ocr_boxes[0].text_type, "word");
    ASSERT_EQ(found.ouir_boxes.size(), 1u);
    // The button was drawn at (60, 80) with a size of 140 by 40, which gives the far corner (200,
    // 120).
    EXPECT_EQ(found.ouir_boxes[0], BoundBox(60, 80, 200, 120, TarvikCoreElementLabels::BUTTON_ELEMENT));

    EXPECT_TRUE(client.detect(picture(), "ocr=true&ouir=false").ouir_boxes.empty());
    EXPECT_TRUE(client.detect(picture(), "ocr=false&ouir=true").ocr_boxes.empty());
    // Asking for neither texts nor controls is refused. This goes through send() because detect()
    // expects status 200.
    EXPECT_EQ(client.send("POST", "/v1/detect?ocr=false&ouir=false", client.body(picture())).status, 422);
    EXPECT_THAT(client.send("POST", "/v1/detect?ocr=true", R"({"image_base64": "bm8gcGljdHVyZQ=="})").body,
                HasSubstr("no PNG or JPEG picture"));

    // A small file that would fill gigabytes.
    std::vector<std::uint8_t> file = encode_png(picture());
    // A PNG header holds the width in bytes 16 to 19 and the height in bytes 20 to 23, highest
    // byte first. Width 400 is 0x0190 and becomes 0x4E90, or 20112; height 200 is 0x00C8 and
    // becomes 0x4EC8, or 20168. At three bytes a pixel that is about 1.2 GB, while the file keeps
    // its size.
    file[18] = file[22] = 0x4E;
    EXPECT_THAT(
        client.send("POST", "/v1/detect?ocr=true", R"({"image_base64": ")" + to_base64(file) + R"("})").body,
        HasSubstr("too large"));

    TemporaryFolder folder;
    write_file(folder.path() / "large.png", {reinterpret_cast<const char*>(file.data()), file.size()});
    // The link leads to the running test program, so the server program has to lie in the same
    // folder, wherever the tests are started from.
    const std::filesystem::path program =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tarvik-cloud";
    const std::string command = program.string() + " --picture " + (folder.path() / "large.png").string();
    // popen passes on only standard output, so the shell joins standard error to it. The pointer
    // calls pclose when the test ends, also after a failed expectation.
    std::unique_ptr<FILE, int (*)(FILE*)> told(popen((command + " 2>&1").c_str(), "r"), pclose);
    // Starts empty, so if nothing can be read the comparison below fails on an empty text and not
    // on uninitialised memory.
    char line[200] = "";
    EXPECT_TRUE(std::fgets(line, sizeof line, told.get()));
    EXPECT_THAT(line, HasSubstr("too large"));
}

// What stands inside or touches them must not hide them: a typed text goes into another field then.
TEST(LocalCloud, FindsControlsByTheirFrames)
{
    cv::Mat image(220, 420, CV_8UC3, cv::Scalar(255, 255, 255));
    const cv::Scalar pale(236, 236, 236), grey(150, 150, 150), blue(200, 90, 20);
    // The pale frames differ from the white ground by only 19 of 255 levels. The first also holds
    // a filled blue bar with white text, as a field does when its content is selected.
    const cv::Rect selected(30, 30, 300, 34), empty(30, 80, 90, 30);
    cv::rectangle(image, selected, pale);
    cv::rectangle(image, cv::Rect(38, 37, 80, 20), blue, cv::FILLED);
    cv::putText(image, "Novak", cv::Point(40, 53), cv::FONT_HERSHEY_SIMPLEX, 0.6, cv::Scalar(255, 255, 255),
                1, cv::LINE_AA);
    cv::rectangle(image, empty, pale);
    // The first button covers columns 30 to 70 and the second begins at column 70, so both draw
    // their edge on the same column.
    const cv::Rect first(30, 140, 41, 30), second(70, 140, 41, 30); // with one line between them
    for (const cv::Rect& button : {first, second}) {
        cv::rectangle(image, button, grey);
        cv::circle(image, (button.tl() + button.br()) / 2, 7, blue, cv::FILLED, cv::LINE_AA);
    }

    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    std::vector<BoundBox> found = client.detect(image).ouir_boxes;
    using enum TarvikCoreElementLabels;
    for (auto [label, place] : {std::pair(INPUT_ELEMENT, selected), std::pair(INPUT_ELEMENT, empty),
                                std::pair(BUTTON_ELEMENT, first), std::pair(BUTTON_ELEMENT, second)}) {
        // Each side may be off by two pixels. The two buttons begin 40 pixels apart, so one can't
        // pass for the other.
        auto is_there = [&](const BoundBox& box) {
            return box.label == label && std::abs(box.x_min - place.x) <= 2 &&
                   std::abs(box.y_min - place.y) <= 2 && std::abs(box.x_max - place.br().x) <= 2 &&
                   std::abs(box.y_max - place.br().y) <= 2;
        };
        // Exactly one match: zero means the control was missed, two that it was reported twice.
        // Boxes found elsewhere in the picture are not judged here.
        EXPECT_EQ(std::ranges::count_if(found, is_there), 1) << "at " << place.x << ", " << place.y;
    }
}

TEST(LocalCloud, ReadsWhatStandsInAFrame)
{
    cv::Mat image(160, 420, CV_8UC3, cv::Scalar(227, 233, 237));
    const cv::Scalar dark(60, 60, 60), white(255, 255, 255);
    auto write = [&](const char* text, int x, int y) {
        cv::putText(image, text, {x, y}, cv::FONT_HERSHEY_SIMPLEX, 0.45, dark, 1, cv::LINE_AA);
    };
    // The name of a menu on which the pointer rests, in a frame with a soft edge.
    cv::rectangle(image, cv::Rect(45, 19, 36, 21), cv::Scalar(200, 205, 209));
    // Together with the lighter outline one pixel further out, this makes the edge fade over two
    // pixels. The white filling starts one pixel further in, at (47, 21), and leaves both lines
    // visible.
    cv::rectangle(image, cv::Rect(46, 20, 34, 19), cv::Scalar(113, 116, 118));
    cv::rectangle(image, cv::Rect(47, 21, 32, 17), white, cv::FILLED);
    write("Edit", 50, 34);
    // The lower end of a dialog, which a menu in front of it cuts off in the middle of a letter.
    cv::rectangle(image, cv::Rect(20, 90, 380, 44), white, cv::FILLED);
    // Starts at x = 12, eight pixels left of the dialog. The next line paints columns 0 to 19 in
    // the background colour and so cuts the word, which works only in this order.
    write("Show again", 12, 117);
    cv::rectangle(image, cv::Rect(0, 60, 20, 100), cv::Scalar(227, 233, 237), cv::FILLED);
    const cv::Rect button(300, 95, 85, 34);
    cv::rectangle(image, button, cv::Scalar(244, 246, 246), cv::FILLED);
    cv::rectangle(image, button, cv::Scalar(194, 199, 205));
    // The offsets 84 and 33 are the button's width and height less one, its last column and row.
    // Giving the corner pixels the dialog's white makes the corners look rounded.
    for (const cv::Point corner : {cv::Point(0, 0), cv::Point(84, 0), cv::Point(0, 33), cv::Point(84, 33)})
        image.at<cv::Vec3b>(button.tl() + corner) = cv::Vec3b(255, 255, 255);
    write("Close", 322, 117);

    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    // A superset, because the cut-off text may be read in some form or not at all; only the two
    // whole words are required.
    EXPECT_THAT(texts_of(client.detect(image).ocr_boxes), testing::IsSupersetOf({"Edit", "Close"}));
}

TEST(LocalCloud, TellsHighFieldsWithoutGapsFromRowsOfATable)
{
    cv::Mat image(240, 900, CV_8UC3, cv::Scalar(238, 238, 238));
    const cv::Scalar blue(150, 110, 90), white(255, 255, 255);
    auto draw = [&](const cv::Rect& box) {
        cv::rectangle(image, box, white, cv::FILLED);
        cv::rectangle(image, box, blue);
    };
    // Each field is 66 high and y grows by 66, so the fields start at 10, 76 and 142 and the edge
    // of one lies directly on the edge of the next.
    int y = 10;
    for (const char* name : {"Title", "Author", "Year"}) {
        cv::putText(image, name, {10, y + 18}, cv::FONT_HERSHEY_SIMPLEX, 0.45, cv::Scalar(60, 60, 60), 1,
                    cv::LINE_AA);
        draw({80, y, 350, 66});
        draw({500, y, 350, 66}); // without a name
        y += 66;
    }

    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    const std::vector<BoundBox> found = client.detect(image).ouir_boxes;
    // Six equal frames are drawn but three are expected, all in the left column, where a name
    // stands beside each. The frames at x = 500 have none and must not be reported.
    EXPECT_EQ(found.size(), 3u);
    for (const BoundBox& box : found) {
        EXPECT_EQ(box.label, TarvikCoreElementLabels::TEXT_AREA_ELEMENT);
        EXPECT_EQ(box.x_min, 80);
    }
}

// Both are frames side by side or below each other.
TEST(LocalCloud, TellsButtonsFromCells)
{
    cv::Mat image(340, 420, CV_8UC3, cv::Scalar(255, 255, 255));
    const cv::Scalar grey(170, 170, 170), pale(240, 240, 240), black(30, 30, 30);
    // Buttons and cells get the same colours, height and outline. They differ in where the text
    // stands, centred or six pixels from the left edge, and in whether they are stacked or in a
    // row.
    auto draw = [&](const cv::Rect& box, const std::string& text, bool is_centred) {
        cv::rectangle(image, box, pale, cv::FILLED);
        cv::rectangle(image, box, grey);
        int width = cv::getTextSize(text, cv::FONT_HERSHEY_SIMPLEX, 0.5, 1, nullptr).width;
        cv::putText(image, text, {is_centred ? box.x + (box.width - width) / 2 : box.x + 6, box.y + 20},
                    cv::FONT_HERSHEY_SIMPLEX, 0.5, black, 1, cv::LINE_AA);
    };
    std::vector<BoundBox> buttons;
    for (const char* text : {"Move up", "Move down", "Rename"}) {
        // The number of buttons so far serves as the row index, so the place must be computed
        // before push_back. A step of 29 at a height of 30 lets neighbours share one line: rows 20
        // to 49, then 49 to 78.
        const cv::Rect place(30, 20 + 29 * static_cast<int>(buttons.size()), 140, 30);
        draw(place, text, true);
        buttons.push_back(control(TarvikCoreElementLabels::BUTTON_ELEMENT, place));
    }
    int x = 30;
    for (const char* text : {"Name", "Size", "Changed"}) {
        draw({x, 200, 110, 30}, text, false);
        // Cells are 110 wide and move by 109, so they share an edge line just as the buttons do.
        x += 109;
    }

    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    // The order is free but the list must be complete, so a cell reported as any kind of control
    // fails the test too.
    EXPECT_THAT(client.detect(image).ouir_boxes, testing::UnorderedElementsAreArray(buttons));
}

// The one that is at hand has a frame, unlike the others.
TEST(LocalCloud, TakesNoHighlightedCellForAButton)
{
    cv::Mat image(200, 420, CV_8UC3, cv::Scalar(35, 35, 35));
    // Paints the cell line by line as a faint gradient. Integer division lowers blue by one every
    // three rows and green by one every four, from (60, 52, 38) at the top to (50, 45, 38) in row
    // 30.
    for (int row = 0; row < 31; ++row)
        cv::rectangle(image, cv::Rect(30, 30 + row, 104, 1), cv::Scalar(60 - row / 3, 52 - row / 4, 38),
                      cv::FILLED);
    // Has to follow the gradient, which would otherwise paint over the outline.
    cv::rectangle(image, cv::Rect(30, 30, 104, 31), cv::Scalar(75, 58, 38));
    int y = 50;
    // The first element names std::pair so that the type of the list can be deduced; the others
    // may then be plain braces. Only the left cell of the first row lies on the highlight.
    for (const auto& [right, group] :
         {std::pair("Read", "Staff"), {"Write", "Guests"}, {"Delete", "Staff"}}) {
        for (auto [text, x] : {std::pair(right, 35), std::pair(group, 139)})
            cv::putText(image, text, cv::Point(x, y), cv::FONT_HERSHEY_SIMPLEX, 0.45,
                        cv::Scalar(230, 230, 230), 1, cv::LINE_AA);
        y += 31;
    }
    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    EXPECT_THAT(client.detect(image).ouir_boxes, testing::IsEmpty());
}

TEST(LocalCloud, FindsDarkRadioButtonsWithoutAnOutline)
{
    cv::Mat image(160, 300, CV_8UC3, cv::Scalar(44, 44, 44));
    for (int y : {40, 70}) {
        // The disc is only nine levels darker than the ground, and no line marks its edge.
        cv::circle(image, {37, y}, 7, cv::Scalar(35, 35, 35), cv::FILLED, cv::LINE_AA);
        cv::putText(image, "Courier", cv::Point(52, y + 5), cv::FONT_HERSHEY_SIMPLEX, 0.45,
                    cv::Scalar(230, 230, 230), 1, cv::LINE_AA);
    }
    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    const std::vector<BoundBox> found = client.detect(image).ouir_boxes;
    EXPECT_THAT(found, testing::SizeIs(2));
    for (const BoundBox& box : found)
        EXPECT_EQ(box.label, TarvikCoreElementLabels::RADIO_BUTTON_ELEMENT);
}

// A click there leaves the focus where it was, and so does what is typed then.
TEST(LocalCloud, TakesNoHeadForAField)
{
    cv::Mat image(120, 700, CV_8UC3, cv::Scalar(244, 245, 246));
    // The head and the field are equally high, so height can't tell them apart. The head is a grey
    // bar without an outline, the field is white with one.
    const cv::Rect head(5, 20, 690, 28), field(30, 70, 300, 28);
    cv::rectangle(image, head, cv::Scalar(190, 190, 190), cv::FILLED);
    cv::rectangle(image, field, cv::Scalar(255, 255, 255), cv::FILLED);
    cv::rectangle(image, field, cv::Scalar(150, 150, 150));
    for (auto [text, x] : {std::pair("Account", 15), std::pair("1250", 640)})
        cv::putText(image, text, cv::Point(x, 40), cv::FONT_HERSHEY_SIMPLEX, 0.5, cv::Scalar(40, 40, 40), 1,
                    cv::LINE_AA);
    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    // Exactly one element, so the test fails if the head is reported under any label.
    EXPECT_THAT(client.detect(image).ouir_boxes,
                testing::ElementsAre(control(TarvikCoreElementLabels::INPUT_ELEMENT, field)));
}

TEST(LocalCloud, TellsCheckBoxesFromOtherSquares)
{
    cv::Mat image(200, 300, CV_8UC3, cv::Scalar(255, 255, 255));
    const cv::Scalar grey(150, 150, 150), blue(200, 90, 20);
    const cv::Rect empty(30, 30, 16, 16), partly_checked(30, 60, 16, 16);
    for (const cv::Rect& box : {empty, partly_checked})
        cv::rectangle(image, box, grey);
    cv::rectangle(image, cv::Rect(34, 64, 8, 8), blue, cv::FILLED);
    const cv::Rect focused(110, 30, 18, 18);
    // Lays a dotted ring one pixel outside the box, at offsets -1 and 18. In C++ -1 % 3 is -1, so
    // the run starts with dots at -1 and 0, skips 1, has dots at 2 and 3, skips 4, and so on.
    for (int i = -1; i < focused.width; ++i) // the dots touch it
        if (i % 3 != 1)
            for (cv::Point dot : {cv::Point(i, -1), cv::Point(i, 18), cv::Point(-1, i), cv::Point(18, i)})
                image.at<cv::Vec3b>(focused.tl() + dot) = cv::Vec3b(90, 90, 90);
    cv::rectangle(image, focused, grey);
    // Cells 18 high at a step of 17 share their edge lines and are nearly as small and square as
    // the check boxes.
    for (int y = 20; y < 160; y += 17) // the last cells of a sheet
        cv::rectangle(image, cv::Rect(200, y, 19, 18), grey);
    cv::line(image, {30, 120}, {150, 120}, grey, 3); // a slider
    // The knob is 16 by 16, the same as two of the check boxes. It is drawn after the line so that
    // it covers the line's middle.
    cv::rectangle(image, cv::Rect(80, 112, 16, 16), cv::Scalar(230, 230, 230), cv::FILLED);
    cv::rectangle(image, cv::Rect(80, 112, 16, 16), grey);

    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    const auto label = TarvikCoreElementLabels::CHECK_BOX_ELEMENT;
    std::vector<BoundBox> found = client.detect(image).ouir_boxes;
    // The sheet and the slider may be reported as something else; this test only asks that neither
    // becomes a check box. The focused box is expected without its dotted ring.
    std::erase_if(found, [&](const BoundBox& box) { return box.label != label; });
    EXPECT_THAT(found, testing::UnorderedElementsAre(control(label, empty), control(label, partly_checked),
                                                     control(label, focused)));
}

TEST(LocalCloud, NamesIcons)
{
    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    cv::Mat image(60, 120, CV_8UC3, cv::Scalar(240, 240, 240));
    cv::line(image, {20, 20}, {40, 40}, cv::Scalar(60, 60, 60), 3, cv::LINE_AA);
    cv::line(image, {40, 20}, {20, 40}, cv::Scalar(60, 60, 60), 3, cv::LINE_AA);
    cv::line(image, {80, 30}, {100, 30}, cv::Scalar(60, 60, 60), 3, cv::LINE_AA);
    cv::line(image, {90, 20}, {90, 40}, cv::Scalar(60, 60, 60), 3, cv::LINE_AA);
    // The boxes are sent with the right-hand icon first. The predictions must keep that order and
    // not go from left to right, which the last expectation confirms by the x_min of the second.
    HttpResponse response =
        client.send("POST", "/v1/icon-categories",
                    R"({"image_base64": ")" + encode_base64_image(image) +
                        R"(", "boxes": [{"x_min": 70, "y_min": 10, "x_max": 110, "y_max": 50},)"
                        R"( {"x_min": 10, "y_min": 10, "x_max": 50, "y_max": 50}]})");
    auto found = from_json<cloud::IconResponse>(response.body).predictions;
    ASSERT_EQ(found.size(), 2u) << response.body;
    EXPECT_EQ(found[0].icon_info->category, IconCategory::PLUS);
    EXPECT_EQ(found[1].icon_info->category, IconCategory::X);
    EXPECT_EQ(found[1].x_min, 10);
}

TEST(LocalCloud, ReadsInvoicesByTheirLabels)
{
    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    testing_support::PdfDocument document;
    std::string content;
    int y = 800;
    // PDF heights count upwards from the foot of the page, so y falls by 14 points a line. It is
    // lowered before use: the first line stands at 786 and the tenth, with the total to pay, at
    // 660.
    for (const char* line : {"Dodavatel", "Sroubarna s.r.o.", "Lidicka 7", "602 00 Brno 2", "ICO: 123 45 678",
                             "Faktura c. F-17/2026", "Datum vystaveni: 1. 3. 2026", "Celkem bez DPH 1 000,00",
                             "DPH 21 % 210,00", "Celkem k uhrade 1 210,00 EUR"})
        content += fmt::format("BT /F1 10 Tf 72 {} Td ({}) Tj ET\n", y -= 14, line);
    std::string pdf = document.page(content).text();
    HttpResponse response = client.send("POST", "/v2/invoice",
                                        to_json(Value(ValueMap{{"file_base64", to_base64(as_bytes(pdf))}})));
    ASSERT_EQ(response.status, 200) << response.body;
    auto answer = from_json<cloud::DocumentInvoiceV2>(response.body);
    EXPECT_NEAR(answer.page_size.at(0).x_max, 8.26, 0.01);
    const cloud::InvoiceDataV2& invoice = *answer.invoice_data;
    EXPECT_EQ(invoice.vendor->name->value, "Sroubarna s.r.o.");
    EXPECT_EQ(invoice.vendor->address->city, "Brno 2");
    // Values come back normalised: the spaces inside the number are gone, the postal code is split
    // from the city, the date is read day first, and "1 210,00" becomes "1210.00".
    EXPECT_EQ(invoice.vendor->ico->value, "12345678");
    EXPECT_EQ(invoice.invoice_id->value, "F-17/2026");
    EXPECT_EQ(invoice.invoice_date->value, (Date{2026, 3, 1}));
    EXPECT_EQ(invoice.primary_total->total_amount->value->text(), "1210.00");
    EXPECT_EQ(invoice.primary_total->total_amount_without_tax->value->text(), "1000.00");
    // The answer measures in inches from the top of the page. The line stands at 660 of 842
    // points, and with 2.5 points below the baseline that gives 184.5 / 72, about 2.56.
    EXPECT_NEAR(invoice.primary_total->total_amount->bound_box->y_max, (842 - 660 + 2.5) / 72, 0.02);

    EXPECT_EQ(client.send("POST", "/v2/invoice", R"({"file_base64": "bm8gcGRm"})").status, 422);
}

TEST(LocalCloud, SaysWhatItDoesNotOffer)
{
    LocalCloud cloud;
    Client client{cloud};
    // The client never signs in here, so these paths have to answer 501 even without a token, and
    // not 401.
    for (const char* path : {"/v1/invoice", "/v1/llm/actions/operations", "/v1/report/send"}) {
        HttpResponse response = client.send("POST", path, "{}");
        EXPECT_EQ(response.status, 501) << path;
        EXPECT_THAT(response.json().as_map().find("detail")->as_text(), HasSubstr("does not offer"));
    }
}

TEST(LocalCloud, PlaysAnswersAndTellsWhatItWasAsked)
{
    LocalCloud cloud;
    Client client{cloud};
    // Set before the sign-in, which goes to another path and so doesn't use it up. With no "times"
    // given it is played once: the first profile request gets 503, the second the real answer.
    cloud.answer(
        {{"path", "/v1/auth/profile"}, {"status", 503}, {"headers", ValueMap{{"Retry-After", "5"}}}});
    client.sign_in();
    HttpResponse failed = client.send("GET", "/v1/auth/profile");
    EXPECT_EQ(failed.status, 503);
    EXPECT_EQ(failed.header("Retry-After"), "5");
    EXPECT_EQ(client.send("GET", "/v1/auth/profile").status, 200);

    std::string boxes = R"([{"x_min": 1, "y_min": 2, "x_max": 3, "y_max": 4, "label": "icon"}])";
    // With "times" at 0 the answer isn't used up, so both rounds of the loop get it. It is tied to
    // the hash of one picture; the plain dark picture sent afterwards gets an ordinary recognition
    // with no controls.
    cloud.answer({{"path", "/v1/detect"},
                  {"picture", sha1_hash_img(picture())},
                  {"times", 0},
                  {"body", ValueMap{{"ouir_boxes", parse_json(boxes)}}}});
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(client.detect(picture()).ouir_boxes.at(0),
                  BoundBox(1, 2, 3, 4, TarvikCoreElementLabels::ICON_ELEMENT));
    EXPECT_TRUE(client.detect(cv::Mat(50, 50, CV_8UC3, cv::Scalar(9, 9, 9))).ouir_boxes.empty());

    std::string requests = to_json(Value(cloud.requests()));
    // The log names a picture by the same hash that answer() takes, so a test can copy it from
    // there. The password and the token must not appear in it.
    EXPECT_THAT(requests, HasSubstr("sha1_hash_img " + sha1_hash_img(picture())));
    EXPECT_THAT(requests, testing::Not(HasSubstr("a key for tests")));
    EXPECT_THAT(requests, testing::Not(HasSubstr(client.token)));
}

TEST(LocalCloud, KeepsMetrics)
{
    LocalCloud cloud;
    Client client{cloud};
    client.sign_in();
    EXPECT_EQ(client.send("POST", "/v1/metrics", R"({"email_sent": 3})").status, 204);
    // Compares text and not parsed values, so it also depends on the spacing in the server's JSON.
    EXPECT_THAT(client.send("GET", "/v1/metrics").body, HasSubstr(R"("metrics": {"email_sent": 3})"));
}

TEST(LocalCloud, EndsWhenItIsAsked)
{
    LocalCloud by_input;
    EXPECT_EQ(by_input.stop(), 0);
    LocalCloud by_signal;
    // The signal may end the process before stop() is called, and stop() must still return its
    // exit status. Both ways of ending have to give 0.
    kill(by_signal.process(), SIGTERM);
    EXPECT_EQ(by_signal.stop(), 0);
}

TEST(LocalCloud, SharesItsPortWithNoOther)
{
    LocalCloud cloud;
    std::string port = cloud.url().substr(cloud.url().rfind(':') + 1);
    // The first server is still running and holds the port, so the second fails while it is being
    // constructed.
    EXPECT_THROW(LocalCloud({"--port", port}), RuntimeError);
}

TEST(LocalCloud, OpensNoControlsWithoutBeingTold)
{
    // An explicitly empty list of arguments, unlike the default construction in the other tests,
    // after which requests() works. Without such arguments the same call has to throw.
    LocalCloud cloud(std::vector<std::string>{});
    EXPECT_THROW(cloud.requests(), ValueError);
}

}
}
