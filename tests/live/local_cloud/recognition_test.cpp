/*
 * Measures how well a locally run recognition service reads pictures of pages. Each test sends a
 * picture through recognise(), which shares one server and one token among all of them, and gets
 * back boxes of words and of controls. For pages drawn by a browser the truth is known, so pairs()
 * matches it with the findings by is_same() and the tests demand a least share of matches. For
 * stored pictures the tests compare the texts or count the controls instead.
 */
#include "support/local_cloud.h"
#include "support/page_picture.h"

#include "tarvik/cloud/base64_files.h"
#include "tarvik/cloud/recognition.h"
#include "tarvik/image/image_file.h"
#include "tarvik/recognition/line_grouping.h"

#include <chrono>
#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

using testing_support::LocalCloud;
using testing_support::page_picture;
using testing_support::PagePicture;
using testing_support::TrueControl;
using testing_support::TrueWord;

// Server, client and token are made at the first call and kept until the program ends, so later
// calls only pay for their own request. One request asks for words and controls together. The
// status is checked with EXPECT because ASSERT works only in functions that return void; after a
// failure the body is still parsed.
cloud::UIRecognition recognise(const cv::Mat& picture)
{
    static LocalCloud cloud;
    static HttpClient http;
    // Stands last of the three statics, since its initialiser already sends a request with the
    // other two.
    static const std::string token = [] {
        HttpResponse response =
            http.send({.method = "POST",
                       .url = cloud.url("/v1/auth/token"),
                       .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                       .body = "grant_type=password&username=tester&password=a+key+for+tests"});
        return response.json().as_map().find("access_token")->as_text();
    }();
    HttpResponse response =
        http.send({.method = "POST",
                   .url = cloud.url("/v1/detect?ocr=true&ouir=true"),
                   .headers = {{"Authorization", "Bearer " + token}, {"Content-Type", "application/json"}},
                   .body = R"({"image_base64": ")" + encode_base64_image(picture) + R"("})"});
    EXPECT_EQ(response.status, 200) << response.body;
    return from_json<cloud::UIRecognition>(response.body);
}

// Takes left, top, right and bottom; the right and bottom edges lie outside. {10, 20, 50, 40}
// gives a rectangle 40 wide and 20 high. Fewer than four numbers throw.
cv::Rect rectangle(const std::vector<int>& sides)
{
    return {cv::Point(sides.at(0), sides.at(1)), cv::Point(sides.at(2), sides.at(3))};
}
cv::Rect rectangle(const BoundBox& box)
{
    return {cv::Point(box.x_min, box.y_min), cv::Point(box.x_max, box.y_max)};
}

// The middle of the word lies where the browser drew it.
bool is_same(const TrueWord& word, const BoundBox& box)
{
    // A word without a box of its own must have the place inside which it lies.
    cv::Rect place = rectangle(word.box ? *word.box : *word.inside), found = rectangle(box);
    // Moving by 2 and growing by 4 adds two pixels on each side: 10 to 50 becomes 8 to 52.
    place -= cv::Point(2, 2);
    place += cv::Size(4, 4);
    return box.text == word.text && place.contains((found.tl() + found.br()) / 2);
}

// Both boxes agree in more than three quarters of their area; of an icon the page knows the square around it.
bool is_same(const TrueControl& control, const BoundBox& box)
{
    if (enum_text(box.label) != control.label)
        return false;
    if (control.checked && box.checkbox_state() != control.checked)
        return false;
    cv::Rect place = rectangle(control.box), found = rectangle(box);
    double common = (place & found).area();
    // A control 100 by 20 that is found 10 pixels too far right shares 1800 of 2200 pixels, 0.82,
    // and passes; at 15 pixels it is 1700 of 2300, 0.74, and fails. An icon of 10 by 10 within a
    // square of 20 by 20 would only reach 0.25 that way, so it is enough that it lies mostly in
    // the square and fills more than a twentieth of it.
    return control.label == "icon" ? common > 0.8 * found.area() && common > 0.05 * place.area()
                                   : common / (place | found).area() > 0.75;
}

// Pairs what is there with what was found. Gives the number of pairs and names the rest.
template <class True>
std::size_t pairs(const std::vector<True>& there, std::vector<BoundBox> found, std::string& rest)
{
    std::size_t count = 0;
    for (const True& one : there) {
        auto match =
            std::find_if(found.begin(), found.end(), [&](const BoundBox& box) { return is_same(one, box); });
        if (match == found.end()) {
            rest += "\n  missed " + printed(one);
            continue;
        }
        // A box answers for one true thing only, so a second one in the same place needs a box of
        // its own. The list is a copy, and the caller's stays whole.
        found.erase(match);
        ++count;
    }
    // What is left by now matched nothing. The text is added to rest and never clears it, so words
    // and controls can share one report.
    for (const BoundBox& box : found)
        rest += "\n  wrong " + box.text_form();
    return count;
}

struct Expected
{
    const char* page;
    double words, controls; // the least share that is found, and the least share of findings that is right
    int scale = 1;
};

// googletest finds this by its name and shows the page instead of the bytes of the struct.
void PrintTo(const Expected& expected, std::ostream* stream)
{
    *stream << expected.page;
}

class Recognition : public testing::TestWithParam<Expected>
{
};

TEST_P(Recognition, FindsWhatThePageShows)
{
    PagePicture page = page_picture(GetParam().page, GetParam().scale);
    cloud::UIRecognition found = recognise(page.picture);

    std::string rest;
    double words = pairs(page.words, found.ocr_boxes, rest),
           controls = pairs(page.controls, found.ouir_boxes, rest);
    // The first check of each pair counts against what is there, the second against what was
    // found, so neither missing nor inventing things goes unnoticed. With 0.99 and 200 words on
    // the page, 198 must be matched; if 203 were found, 201 must be. A share of 0 always holds,
    // which leaves the controls of such pages unjudged.
    EXPECT_GE(words, GetParam().words * page.words.size()) << rest;
    EXPECT_GE(words, GetParam().words * found.ocr_boxes.size()) << rest;
    EXPECT_GE(controls, GetParam().controls * page.controls.size()) << rest;
    EXPECT_GE(controls, GetParam().controls * found.ouir_boxes.size()) << rest;
}

// The last argument names the tests. Names must be unique, so a page that comes in both sizes gets
// "_enlarged" for the larger; a third size of the same page would clash.
INSTANTIATE_TEST_SUITE_P(
    Pages, Recognition,
    testing::Values(Expected{"form", 0.99, 0.97}, Expected{"table", 0.99, 1}, Expected{"amounts", 0.99, 1},
                    Expected{"small_texts", 0.97, 0}, Expected{"links", 0.96, 1}, Expected{"dialog", 0.99, 1},
                    Expected{"list", 0.99, 1}, Expected{"dark", 0.94, 0.9}, Expected{"czech", 0.98, 0.95},
                    Expected{"german", 0.94, 0.95}, Expected{"toolbar", 0.95, 0.95},
                    Expected{"desktop", 1, 1}, Expected{"desktop", 0.97, 1, 2}, Expected{"czech", 1, 1, 2},
                    Expected{"form", 0.95, 1, 2}, Expected{"selected", 0.97, 0}, Expected{"numbers", 0.99, 0},
                    Expected{"values", 0.998, 0}, Expected{"fixed_pitch", 1, 0}, Expected{"badges", 1, 0},
                    Expected{"gradients", 0.92, 0}, Expected{"faded", 1, 1}, Expected{"bills", 1, 0},
                    Expected{"signs", 1, 0}, Expected{"headlines", 1, 0}, Expected{"coloured", 0.97, 1},
                    Expected{"coloured", 0.97, 1, 2}, Expected{"underlined", 0.97, 1},
                    Expected{"underlined", 0.97, 1, 2}, Expected{"filters", 0.98, 1}, Expected{"veil", 1, 1},
                    Expected{"tiles", 1, 0.9}, Expected{"tiles", 1, 1, 2}),
    [](const auto& info) { return info.param.page + std::string(info.param.scale > 1 ? "_enlarged" : ""); });

// Remote desktops send such pictures.
TEST(Words, AreReadOnCompressedPictures)
{
    PagePicture page = page_picture("form");
    std::vector<std::uint8_t> compressed = encode_image(page.picture, ".jpg");
    std::string rest;
    // The picture has gone through lossy JPEG, so the bound is lower than the 0.99 for the same
    // page in Recognition.
    double words = pairs(page.words, recognise(decode_image(compressed)).ocr_boxes, rest);
    EXPECT_GE(words, 0.97 * page.words.size()) << rest;
}

// A card of the editor, whose signs reach from its first line into the second.
TEST(Words, AreToldFromTheSignsBesideTwoLines)
{
    std::vector<std::string> words;
    // The loop keeps the whole temporary result alive, because it binds to a member of it.
    for (const BoundBox& box : recognise(load_image(support_folder() / "pictures/card.png")).ocr_boxes)
        words.push_back(box.text);
    EXPECT_THAT(words, testing::IsSupersetOf({"Repeat", "for", "each", "item", "Index", "1", "For", "lamp"}));
}

// The first entries are selected. The lists are hardly larger than a selected text.
TEST(Words, AreReadInShortLists)
{
    // The first pair is spelled out because the type of the list is deduced from it; the others
    // can then be plain braces.
    for (const auto& [picture, entries] :
         {std::pair("short_list", std::vector<std::string>{"Red", "Green", "Blue"}),
          {"narrow_list", {"10", "50", "200"}}}) {
        std::vector<std::string> words;
        for (const BoundBox& box :
             recognise(load_image(support_folder() / "pictures" / (picture + std::string(".png")))).ocr_boxes)
            words.push_back(box.text);
        EXPECT_THAT(words, testing::IsSupersetOf(entries)) << picture;
    }
}

// Fields into which somebody has just typed. In some the cursor and a digit are one stroke.
TEST(Words, AreReadBesideTheTextCursor)
{
    for (auto [picture, expected] :
         {std::pair("cursors", "335 . 07 7 , 05 2 , 14 € 18 335 , 01 - 10 511 , 88 Kč "),
          {"cursors_at_borders", "0 , 7993 2 / 15 / 22 5 174 - 290 - 0584 "},
          {"cursor_behind_comma", "52 292 , 80 "}}) {
        std::vector<BoundBox> words =
            recognise(load_image(support_folder() / "pictures" / (picture + std::string(".png")))).ocr_boxes;
        // Sorts by the exact upper edge, then from left to right, so words of one line keep their
        // order only if their tops are equal.
        std::ranges::sort(words, {}, [](const BoundBox& word) { return std::pair(word.y_min, word.x_min); });
        std::string texts;
        for (const BoundBox& word : words)
            texts += word.text + " ";
        // The whole text must agree, so a stray mark read from the cursor fails as well as a
        // missing digit. Each word adds a blank, hence the one at the end of what is expected.
        EXPECT_EQ(texts, expected) << picture;
    }
}

// The lines of this page happen to fit slanting ones, as if it were a scan that lay askew.
TEST(Words, OfAPageAreNotReadAsThoseOfAScan)
{
    std::vector<BoundBox> words = recognise(load_image(support_folder() / "pictures/links.png")).ocr_boxes;
    // Dividing by 12 puts middles of nearly the same height into one row: 100 and 107 both give 8,
    // and then the left edge decides.
    std::ranges::sort(words, {},
                      [](const BoundBox& word) { return std::pair(word.center_point().y / 12, word.x_min); });
    // Joined without blanks, so a value is found even if it was read in several pieces.
    std::string texts;
    for (const BoundBox& word : words)
        texts += word.text;
    for (const char* value : {"B-194/97", "39,609.36", "197,31", "27241,41Kč"})
        EXPECT_THAT(texts, testing::HasSubstr(value));
}

// The font leaves as much room behind a comma as others for a blank, and wide blanks beside the points of
// dates.
TEST(Words, OfOneCellStandTogetherInFixedPitchFonts)
{
    const cv::Mat picture = load_image(support_folder() / "pictures/fixed_pitch_cells.png");
    std::vector<std::string> lines;
    for (const BoundBox& line :
         LineGroupingService::create_lines(recognise(picture).ocr_boxes, {}, true, {}, {}, picture))
        lines.push_back(line.text);
    // Whole lines are compared, so a cell that was split, or joined with its neighbour, matches
    // none of these.
    EXPECT_THAT(lines, testing::IsSupersetOf({"29 843 , 44 Kč", "149 763 , 92 Kč", "- 35 263 , 23 Kč",
                                              "EUR 73 . 490 , 59", "4 . 3 . 2020", "21 . 11 . 2026"}));
}

// Each choice stands as close to the last text as to its own.
TEST(Controls, AreToldFromTheTextsAroundThem)
{
    std::vector<std::string> found;
    const auto [words, controls] = [] {
        cloud::UIRecognition all = recognise(load_image(support_folder() / "pictures/choices.png"));
        return std::pair(all.ocr_boxes, all.ouir_boxes);
    }();
    for (const BoundBox& box : words)
        found.push_back(box.text);
    EXPECT_THAT(found, testing::IsSupersetOf({"Girokonto", "Sparkonto", "Depot"}));
    // Exactly three: a letter or sign taken for a fourth choice fails too.
    EXPECT_EQ(std::ranges::count(controls, TarvikCoreElementLabels::RADIO_BUTTON_ELEMENT, &BoundBox::label),
              3);
}

TEST(Icons, HaveTheirCategories)
{
    PagePicture page = page_picture("toolbar");
    std::vector<BoundBox> found = recognise(page.picture).ouir_boxes;
    int named = 0, all = 0;
    for (const TrueControl& icon : page.controls)
        for (const BoundBox& box : found)
            if (icon.category && is_same(icon, box)) {
                // Counts only icons that were found, as Recognition already judges the missed ones
                // on this page. The label is compared in is_same() before the category is read.
                ++all;
                named += enum_text(box.icon_info->category) == *icon.category;
            }
    EXPECT_GE(named, 0.7 * all) << "of " << all;
}

// Clicks rely on it: what stays on the screen keeps its boxes, whatever else appears.
TEST(Boxes, StayWhereTheyAre)
{
    cv::Mat before = page_picture("form").picture;
    cloud::UIRecognition first = recognise(before);
    // The same page drawn anew must give equal boxes in the same order; otherwise the comparison
    // below would say nothing about the change.
    EXPECT_EQ(first.ocr_boxes, recognise(page_picture("form").picture).ocr_boxes);

    // A plain copy of a cv::Mat shares its pixels, so drawing on it would change the first picture
    // too.
    cv::Mat after = before.clone();
    cv::rectangle(after, cv::Rect(700, 800, 500, 200), cv::Scalar(255, 255, 255), cv::FILLED);
    cv::putText(after, "Saved", cv::Point(760, 900), cv::FONT_HERSHEY_SIMPLEX, 1, cv::Scalar(0, 0, 0), 2,
                cv::LINE_AA);
    cloud::UIRecognition second = recognise(after);
    // The new message may add boxes, but each earlier one must come back equal, not merely close.
    EXPECT_THAT(second.ocr_boxes, testing::IsSupersetOf(first.ocr_boxes));
    EXPECT_THAT(second.ouir_boxes, testing::IsSupersetOf(first.ouir_boxes));
}

}
}
