/*
 * Turns the picture of a paper page into dark print on even white. Both entries go through
 * on_white, which makes the page gray, divides it by an estimate of its bare paper and turns it
 * level; then they sharpen it, lift its noise to white and remove specks. clean_scan ends by
 * removing the rules of tables. scan_as_screen first decides whether the picture shows paper at
 * all, and draws the rules anew instead. It must measure them before it clears what is far from
 * strong ink, and draw them after the last change of brightness.
 */
#include "local_cloud/pixels/scan.h"

#include "tarvik/image/pixels.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <opencv2/imgproc.hpp>
#include <vector>

namespace tarvik::local_cloud {
namespace {

constexpr int WHITE = 255;

// Paper is judged on a small copy of this resolution, where a closing by 7 pixels, about a seventh
// of an inch, covers the strokes of letters with the paper around them.
constexpr int COARSE_DPI = 50;
constexpr double DARKEST_PAPER = 0.8; // of the usual one

// Of a page as large as most are.
int dpi_of(const cv::Mat& page)
{
    // A long side of 2340 pixels gives 200 dpi. The lower bound keeps the coarse copy from being
    // larger than the picture.
    constexpr double LONG_SIDE = 11.7; // inches
    return std::max(COARSE_DPI, static_cast<int>(std::max(page.cols, page.rows) / LONG_SIDE));
}

// Calls for each pixel of the page that lies in these cells of the coarse picture.
template <class Change>
void change_pixels(cv::Mat& page, const cv::Mat& cells, const cv::Rect& box, Change change)
{
    // Measured from the sizes, because those of the coarse picture are rounded. The loops may
    // touch pixels of a neighbouring cell or beyond the page, so each is looked up again before it
    // is changed.
    const double width = static_cast<double>(page.cols) / cells.cols,
                 height = static_cast<double>(page.rows) / cells.rows;
    for (int y = static_cast<int>(box.y * height); y < (box.y + box.height) * height; ++y)
        for (int x = static_cast<int>(box.x * width); x < (box.x + box.width) * width; ++x)
            if (y < page.rows && x < page.cols &&
                cells.at<std::uint8_t>(static_cast<int>(y / height), static_cast<int>(x / width)))
                change(page.at<std::uint8_t>(y, x));
}

// Coloured heads of tables and the like become white, and the letters on them dark.
void whiten_panels(cv::Mat& page, const cv::Mat& coarse, const cv::Mat& bare, int paper)
{
    constexpr int LETTER = 7, TEXT = 15, LEAST_SIDE = 7, CLEARLY = 40;
    cv::Mat filled, whole, labels, stats, centroids;
    // Opening removes bright details narrower than LETTER, so light letters on a dark panel take
    // its colour.
    cv::morphologyEx(coarse, filled, cv::MORPH_OPEN, cv::Mat::ones(LETTER, LETTER, CV_8U));
    // `bare` has lost its dark letters already; what is still dark there is a panel, a picture or
    // a deep shadow.
    const cv::Mat dark = bare < DARKEST_PAPER * paper;
    cv::morphologyEx(dark, whole, cv::MORPH_CLOSE, cv::Mat::ones(TEXT, TEXT, CV_8U)); // below its letters
    // The closing has also bridged the paper between panels that are close together. A gap stays
    // filled only where the opened picture is dark too, as it is below light letters.
    whole &= (filled < DARKEST_PAPER * paper) | dark;
    const int count = cv::connectedComponentsWithStats(whole, labels, stats, centroids, 4, CV_32S);
    for (int i = 1; i < count; ++i) {
        const int* row = stats.ptr<int>(i);
        const cv::Rect box(row[cv::CC_STAT_LEFT], row[cv::CC_STAT_TOP], row[cv::CC_STAT_WIDTH],
                           row[cv::CC_STAT_HEIGHT]);
        const cv::Mat panel = labels == i, ground = panel & dark;
        if (std::min(box.width, box.height) < LEAST_SIDE || cv::countNonZero(ground) == 0)
            continue;
        // The mean of the panel without the gaps that its light letters left in the mask.
        const int colour = static_cast<int>(cv::mean(coarse, ground)[0]);
        int brighter = 0, darker = 0;
        change_pixels(page, panel, box, [&](std::uint8_t pixel) {
            brighter += pixel > colour + CLEARLY;
            darker += pixel < colour - CLEARLY;
        });
        // The majority of clearly different pixels tells whether the letters are light or dark.
        // With paper 240 and a panel of 100, light letters are turned over: 100 becomes 240, 170
        // becomes 120 and 240 becomes 0. With dark letters the panel is stretched: 100 becomes 240
        // and 50 becomes 120. The aim is the brightness of the paper, not white, since
        // whiten_paper still divides by it.
        change_pixels(page, panel, box, [&](std::uint8_t& pixel) {
            pixel = cv::saturate_cast<std::uint8_t>(
                brighter > darker ? paper * (1 - double(pixel - colour) / std::max(1, paper - colour))
                                  : paper * double(pixel) / std::max(1, colour));
        });
    }
}

// Paper is bright and changes slowly: shadows, folds, yellowed edges. What is darker was printed.
void whiten_paper(cv::Mat& page, int dpi)
{
    constexpr int LETTER = 7, SHADOW = 15;
    cv::Mat coarse, paper;
    const double scale = static_cast<double>(COARSE_DPI) / dpi;
    cv::resize(page, coarse, {}, scale, scale, cv::INTER_AREA);
    cv::morphologyEx(coarse, paper, cv::MORPH_CLOSE, cv::Mat::ones(LETTER, LETTER, CV_8U));
    std::array<int, WHITE + 1> counts{};
    for (auto pixel = paper.begin<std::uint8_t>(); pixel != paper.end<std::uint8_t>(); ++pixel)
        ++counts[*pixel];
    // The most frequent brightness, which a shadow over a smaller part of the page does not move.
    const auto usual = static_cast<int>(std::ranges::max_element(counts) - counts.begin());
    // Needs the estimate before it is smoothed, while the panels still have sharp edges.
    whiten_panels(page, coarse, paper, usual);
    cv::medianBlur(paper, paper, SHADOW);
    // Panels now have the brightness of paper in the page but are still dark in the estimate.
    // Dividing by that would wash out their letters.
    paper.setTo(usual, paper < DARKEST_PAPER * usual);
    cv::resize(paper, paper, page.size(), 0, 0, cv::INTER_LINEAR);
    // Scales the paper at each place to white: where it is 200, a pixel of 200 becomes 255 and one
    // of 50 becomes 64.
    cv::divide(page, paper, page, WHITE);
}

// What is brighter is paper with its noise.
double least_white(const cv::Mat& page)
{
    constexpr int DARKEST = 200, BRIGHTEST = 245, CLEARLY = 5; // so many times the usual noise
    std::array<int, WHITE + 1> counts{};
    for (auto pixel = page.begin<std::uint8_t>(); pixel != page.end<std::uint8_t>(); ++pixel)
        ++counts[*pixel];
    const auto bright = counts.begin() + DARKEST;
    // Half of the bright pixels; print darker than DARKEST has no say in what the noise is.
    const int half = std::accumulate(bright, counts.end(), 0) / 2;
    auto quantile = [&](int pixels) {
        int value = DARKEST;
        for (int sum = counts[value]; sum < pixels && value < WHITE;)
            sum += counts[++value];
        return value;
    };
    // The noise is the distance from the median of the bright pixels down to their lower quartile.
    // With 253 and 250 the limit is 253 - 5 * 4 = 233. The added 1 keeps some distance on a page
    // without noise.
    const int usual = quantile(half), darker = quantile(half / 2);
    return std::clamp(usual - CLEARLY * (usual - darker + 1), DARKEST, BRIGHTEST);
}

// What is small, or nowhere darker than this.
void remove_specks(cv::Mat& page, int dpi, int faintest_ink = WHITE)
{
    // 9 pixels at 300 dpi, 4 at 200.
    const int smallest = dpi * dpi / 10000; // in pixels
    cv::Mat labels, stats, centroids;
    cv::connectedComponentsWithStats(page < WHITE, labels, stats, centroids, 8, CV_32S);
    std::vector<bool> is_ink(static_cast<std::size_t>(stats.rows));
    // A patch is kept if it is large enough and at least one of its pixels is darker than
    // faintest_ink. Label 0, the white, never gets the mark, and painting it white changes
    // nothing.
    for (int y = 0; y < page.rows; ++y)
        for (int x = 0; x < page.cols; ++x)
            if (const int speck = labels.at<int>(y, x); page.at<std::uint8_t>(y, x) < faintest_ink)
                is_ink[speck] = stats.at<int>(speck, cv::CC_STAT_AREA) >= smallest;
    for (int y = 0; y < page.rows; ++y)
        for (int x = 0; x < page.cols; ++x)
            if (!is_ink[labels.at<int>(y, x)])
                page.at<std::uint8_t>(y, x) = WHITE;
}

// Scanners blur the letters.
void sharpen(cv::Mat& page, int dpi)
{
    // The first is in inches, 1.5 pixels at 200 dpi. The weights 1.5 and -0.5 add up to 1, so even
    // places keep their brightness, while a pixel of 100 whose surroundings blur it to 140 becomes
    // 80.
    constexpr double BLUR = 0.0075, SHARPER = 0.5;
    cv::Mat soft;
    cv::GaussianBlur(page, soft, {0, 0}, BLUR * dpi);
    cv::addWeighted(page, 1 + SHARPER, soft, -SHARPER, 0, page);
}

int greatest_thickness(int dpi) // of a rule
{
    return std::max(2, dpi / 30);
}

// A strip of ones that lies along the rule or across it, so that the same steps serve both
// directions.
cv::Mat bar(bool is_level, int along, int across)
{
    return is_level ? cv::Mat::ones(across, along, CV_8U) : cv::Mat::ones(along, across, CV_8U);
}

// The lines of tables and forms, level or upright, with the pixels beside them.
cv::Mat rules_of(const cv::Mat& ink, int dpi, bool is_level)
{
    cv::Mat rules, panels;
    cv::dilate(ink, rules, bar(is_level, 1, 3)); // they may go up or down by a pixel
    // Leaves what goes on for at least half an inch, which strokes of letters seldom do.
    cv::morphologyEx(rules, rules, cv::MORPH_OPEN, bar(is_level, dpi / 2, 1));
    // The dilation has made a line two pixels thicker. At 200 dpi, a line of 6 is now 8 thick and
    // passes below the 9 asked here; one of 7 reaches them and is left out as a panel.
    cv::morphologyEx(rules, panels, cv::MORPH_OPEN, bar(is_level, 1, greatest_thickness(dpi) + 3));
    return rules & ~panels;
}

// They would be read as letters where they touch some.
void remove_rules(cv::Mat& page, int dpi)
{
    constexpr int FAINT = 245;
    const cv::Mat ink = page < FAINT;
    cv::Mat rules = cv::Mat::zeros(page.size(), CV_8U);
    for (const bool is_level : {true, false}) {
        const cv::Mat lines = rules_of(ink, dpi, is_level);
        cv::Mat letters;
        // Without the lines, a stroke that crosses a rule is in two pieces. Closing across the
        // rule joins them, and the pixels between them are not erased with it.
        cv::morphologyEx(ink & ~lines, letters, cv::MORPH_CLOSE,
                         bar(is_level, 1, greatest_thickness(dpi) + 1));
        rules |= lines & ~letters;
    }
    page.setTo(WHITE, rules);
}

std::vector<cv::Rect> straight_rules(const cv::Mat& ink, int dpi)
{
    std::vector<cv::Rect> rules;
    // The box of a part that leans or has something thick attached is higher than a straight line
    // can be. Such parts are left as they are.
    for (const bool is_level : {true, false})
        for (const cv::Rect& rule : connected_parts(rules_of(ink, dpi, is_level)))
            if ((is_level ? rule.height : rule.width) <= greatest_thickness(dpi) + 3)
                rules.push_back(rule);
    return rules;
}

// Straight and without gaps, as a screen shows the cells of a table.
void draw_rules(cv::Mat& page, const std::vector<cv::Rect>& rules)
{
    constexpr int GRAY = 128, THICKNESS = 2;
    // All are erased before the first is drawn; otherwise erasing one would cut the lines that
    // cross it.
    for (const cv::Rect& rule : rules)
        page(rule).setTo(WHITE);
    for (cv::Rect rule : rules) {
        // Names for the thin direction of this copy. A level rule at y = 100 that is 6 high
        // becomes one at 102 that is 2 high.
        int &begin = rule.width > rule.height ? rule.y : rule.x,
            &size = rule.width > rule.height ? rule.height : rule.width;
        begin += (size - THICKNESS) / 2;
        size = THICKNESS;
        page(rule).setTo(GRAY);
    }
}

// Compressed, screens are still flat in most places; paper is so nowhere. Browsers mix the neighbouring
// colours of a wide gradient by a pattern, which repeats itself.
bool is_grainy(const cv::Mat& picture)
{
    constexpr int SIDE = 4, PATTERN = 8;
    constexpr double MOST_FLAT = 0.25;
    int flat = 0, all = 0;
    // The range of x leaves room for the pixel that is PATTERN further right. A picture too small
    // for one square is not grainy.
    for (int y = 0; y + SIDE <= picture.rows; y += SIDE)
        for (int x = 0; x + PATTERN + SIDE <= picture.cols; x += SIDE, ++all) {
            const cv::Vec3b first = picture.at<cv::Vec3b>(y, x);
            bool is_flat = true, is_repeated = true;
            for (int i = 0; i < SIDE * SIDE && (is_flat || is_repeated); ++i) {
                const cv::Vec3b* pixel = picture.ptr<cv::Vec3b>(y + i / SIDE, x + i % SIDE);
                is_flat &= *pixel == first;
                is_repeated &= *pixel == pixel[PATTERN];
            }
            flat += is_flat || is_repeated;
        }
    return flat < MOST_FLAT * all;
}

// One bright colour behind everything, which shadows may change. Photographs have many.
bool is_on_paper(const cv::Mat& picture)
{
    constexpr int LETTER = 7, SPARSE = 4, DARKEST = 100;
    constexpr double DEEPEST_SHADOW = 0.6, BRIGHTEST = 1.15, OTHER_TINT = 0.06, LEAST_PAPER = 0.75;
    cv::Mat coarse;
    const double scale = static_cast<double>(COARSE_DPI) / dpi_of(picture);
    cv::resize(picture, coarse, {}, scale, scale, cv::INTER_AREA);
    // Takes the letters away, so that the colours sampled below are mostly those of the ground.
    cv::morphologyEx(coarse, coarse, cv::MORPH_CLOSE, cv::Mat::ones(LETTER, LETTER, CV_8U));
    cv::resize(coarse, coarse, {}, 1.0 / SPARSE, 1.0 / SPARSE, cv::INTER_NEAREST);
    struct Colour
    {
        double brightness, blue, red;
    };
    // Blue and red are relative to the mean, 1 for gray, so a shadow changes the brightness but
    // hardly the tint: blue 180, green 200, red 220 and the darker 126, 140, 154 both give 0.9 and
    // 1.1.
    std::vector<Colour> colours;
    for (auto pixel = coarse.begin<cv::Vec3b>(); pixel != coarse.end<cv::Vec3b>(); ++pixel) {
        const double sum = std::max(1, (*pixel)[0] + (*pixel)[1] + (*pixel)[2]);
        colours.push_back({sum / 3, 3 * (*pixel)[0] / sum, 3 * (*pixel)[2] / sum});
    }
    // The median of one part at a time. This reorders the colours, which does no harm, as they are
    // only counted afterwards.
    auto usual = [&](double Colour::*part) {
        const auto middle = colours.begin() + std::ssize(colours) / 2;
        std::ranges::nth_element(colours, middle, {}, part);
        return (*middle).*part;
    };
    const Colour paper{usual(&Colour::brightness), usual(&Colour::blue), usual(&Colour::red)};
    const auto like_paper = std::ranges::count_if(colours, [&](const Colour& colour) {
        return colour.brightness > DEEPEST_SHADOW * paper.brightness &&
               colour.brightness < BRIGHTEST * paper.brightness &&
               std::abs(colour.blue - paper.blue) < OTHER_TINT &&
               std::abs(colour.red - paper.red) < OTHER_TINT;
    });
    return paper.brightness >= DARKEST &&
           static_cast<double>(like_paper) >= LEAST_PAPER * static_cast<double>(colours.size());
}

// Level, on white paper.
CleanScan on_white(const cv::Mat& page, int dpi, const Tilt& tilt)
{
    // In radians, a shift of half a pixel over 1000. Below it, turning would blur more than it
    // straightens.
    constexpr double LEAST_ANGLE = 0.0005;
    cv::Mat gray;
    cv::cvtColor(page, gray, cv::COLOR_BGR2GRAY);
    whiten_paper(gray, dpi);
    CleanScan scan{.picture = gray, .tilt = tilt};
    // The paper is white by now, so the corners that turning leaves empty can be filled with white
    // and show no edge.
    if (std::abs(tilt.angle) >= LEAST_ANGLE)
        cv::warpAffine(gray, scan.picture, cv::getRotationMatrix2D(tilt.middle, tilt.angle * 180 / CV_PI, 1),
                       gray.size(), cv::INTER_CUBIC, cv::BORDER_CONSTANT, WHITE);
    return scan;
}

}

std::optional<CleanScan> scan_as_screen(const cv::Mat& picture)
{
    constexpr int LEAST_SIDE = 400;
    constexpr double CLOSE_TO_LETTERS = 0.025; // inches
    constexpr int FAINT = 40, LIGHTEST_INK = 235;
    constexpr double NOISE = 0.4, STRONGER = 1.2; // thin strokes lose much of their ink on paper
    if (std::min(picture.cols, picture.rows) < LEAST_SIDE || !is_on_paper(picture))
        return {};
    Tilt tilt = tilt_of(picture);
    // A tilt is sign enough of a scan or photograph; a level picture could be a screen and must
    // also show grain.
    if (tilt.is_level()) {
        if (!is_grainy(picture))
            return {};
        tilt.angle = 0; // turning it would only blur the letters
    }
    const int dpi = dpi_of(picture), reach = static_cast<int>(std::lround(CLOSE_TO_LETTERS * dpi));
    CleanScan scan = on_white(picture, dpi, tilt);
    // Thin strokes are as faint as the noise, but they go on beside strong ones.
    const double white = least_white(scan.picture);
    // Looked for now, because faint lines far from strong ink are cleared below.
    const std::vector<cv::Rect> rules = straight_rules(scan.picture < white, dpi);
    cv::Mat near_ink;
    cv::dilate(scan.picture < white - FAINT, near_ink,
               cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * reach + 1, 2 * reach + 1}));
    scan.picture.setTo(WHITE, ~near_ink);
    sharpen(scan.picture, dpi);
    // Lifts the paper by part of its noise. With white at 235 this is 255 / 247; together with the
    // stronger contrast, 247 stays at white, while 100 falls to 73.
    const double brighter = WHITE / (WHITE - NOISE * (WHITE - white));
    scan.picture.convertTo(scan.picture, CV_8U, STRONGER * brighter, WHITE * (1 - STRONGER));
    scan.picture.setTo(WHITE, scan.picture > LIGHTEST_INK); // noise beside letters would make them wider
    // After the noise has become white, since what is left of it would join specks to letters.
    remove_specks(scan.picture, dpi, static_cast<int>(white) - FAINT);
    draw_rules(scan.picture, rules);
    cv::cvtColor(scan.picture, scan.picture, cv::COLOR_GRAY2BGR);
    return scan;
}

CleanScan clean_scan(const cv::Mat& page, int dpi)
{
    CleanScan scan = on_white(page, dpi, tilt_of(page));
    cv::Mat& level = scan.picture;
    sharpen(level, dpi);
    // Scales the limit of the paper to white and saturates above it: with a limit of 240, a pixel
    // of 80 becomes 85. `level` is the picture of the scan itself, so each step changes what is
    // returned.
    level.convertTo(level, CV_8U, WHITE / least_white(level));
    remove_specks(level, dpi);
    // Comes after the noise is lifted, as it takes for ink whatever is darker than 245.
    remove_rules(level, dpi);
    return scan;
}

}
