/*
 * Finds by what angle a scanned page is turned, and moves areas and boxes between the level page
 * and the scan. tilt_of reduces the page to its thin dark strokes, tries angles with fit, which
 * scores how sharply the ink gathers in rows, and drops the best angle again when do_words_fit
 * finds that the single words do not bear it out. The forms of done and undone all end in turned,
 * where a flag tells the direction. Angles are measured on a scaled copy, but the middle is in
 * pixels of the page itself.
 */
#include "tarvik/image/tilt.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

constexpr int SIDE = 1000; // of the picture that is measured

using Points = std::vector<cv::Point>;

// What is clearly darker than the paper around it, at the size that is measured, without lines and charts.
cv::Mat ink_of(const cv::Mat& page)
{
    constexpr int STROKE = 15, CLEARLY = 40, LONGEST_WORD = SIDE / 10;
    cv::Mat gray, paper;
    cv::cvtColor(page, gray, cv::COLOR_BGR2GRAY);
    // The longer side becomes 1000 pixels, so the limits in pixels mean the same for each page:
    // 3000 x 2000 shrinks to 1000 x 667. Both sides take one scale, which leaves the angle as it
    // is.
    const double scale = static_cast<double>(SIDE) / std::max(gray.cols, gray.rows);
    cv::resize(gray, gray, {}, scale, scale, scale < 1 ? cv::INTER_AREA : cv::INTER_LINEAR);
    // Closing fills dark details narrower than 15 pixels with the brightness around them. What
    // remains is the paper, and the difference to it is large at thin strokes, on grey paper as on
    // white.
    cv::morphologyEx(gray, paper, cv::MORPH_CLOSE, cv::Mat::ones(STROKE, STROKE, CV_8U));
    cv::Mat ink = paper - gray > CLEARLY, parts, boxes, centres;
    cv::connectedComponentsWithStats(ink, parts, boxes, centres, 8, CV_32S);
    // Connected ink wider than 100 pixels is taken for a line or chart and cleared. Label 0 is the
    // background, where the ink is 0 anyway.
    for (int y = 0; y < ink.rows; ++y)
        for (int x = 0; x < ink.cols; ++x)
            if (boxes.at<int>(parts.at<int>(y, x), cv::CC_STAT_WIDTH) > LONGEST_WORD)
                ink.at<std::uint8_t>(y, x) = 0;
    return ink;
}

// Where lines are level, there is much ink in some rows of the picture, and none beside them.
double fit(const Points& ink, double angle)
{
    // Parts of a row: whole ones would fit level lines alone, and parts in their order those that go down.
    constexpr std::array PARTS{-0.4375, 0.0625, -0.1875, 0.3125, -0.3125, 0.1875, -0.0625, 0.4375};
    // The index stays inside: y is below 1000 and the angle at most 0.062, so row lies between
    // about 468 and 1531 of 2000. A wider range of angles or a larger SIDE must be checked against
    // this.
    std::vector<double> rows(static_cast<std::size_t>(2 * SIDE));
    for (const cv::Point& point : ink) {
        // Takes back the slope: at angle 0.01 a line stands 4 pixels lower at x = 900 than at the
        // middle, and 0.01 * 400 removes just that.
        const double row = SIDE / 2 + point.y + PARTS[static_cast<std::size_t>(point.x) % PARTS.size()] -
                           angle * (point.x - SIDE / 2);
        const auto whole = static_cast<std::size_t>(row);
        // A point is shared between two neighbouring rows, 600.25 giving 0.75 to row 600 and 0.25
        // to row 601, so that small changes of the angle show in the sum.
        const double part = row - static_cast<double>(whole);
        rows[whole] += 1 - part;
        rows[whole + 1] += part;
    }
    double sum = 0;
    // Squares favour sharp edges: rows of 0, 10, 0 give 200, the same ink spread as 0, 5, 5, 0
    // gives 50.
    for (std::size_t i = 1; i < rows.size(); ++i)
        sum += (rows[i] - rows[i - 1]) * (rows[i] - rows[i - 1]);
    return sum;
}

// On a display, the columns of a page may fit together better when they are turned, but no word does.
bool do_words_fit(const cv::Mat& ink, double angle)
{
    constexpr int GAP = 9;
    constexpr double LEAST = 0.95; // the shortest tell little
    cv::Mat joined, labels;
    // Fills gaps of up to 8 pixels within a row, which joins letters to words but leaves columns
    // apart.
    cv::morphologyEx(ink, joined, cv::MORPH_CLOSE, cv::Mat::ones(1, GAP, CV_8U));
    std::vector<Points> words(static_cast<std::size_t>(cv::connectedComponents(joined, labels)));
    for (int y = 0; y < ink.rows; ++y)
        for (int x = 0; x < ink.cols; ++x)
            if (ink.at<std::uint8_t>(y, x))
                words[static_cast<std::size_t>(labels.at<int>(y, x))].emplace_back(x, y);
    double level = 0, turned = 0;
    // Each word is scored alone, so how the columns stand to each other has no influence. The
    // background's list stays empty and adds 0.
    for (const Points& word : words) {
        level += fit(word, 0);
        turned += fit(word, angle);
    }
    return turned >= LEAST * level;
}

// Around what it holds, once that is turned.
Area turned(const Area& area, const Tilt& tilt, bool is_done)
{
    const double cos = std::cos(tilt.angle), sin = std::sin(is_done ? tilt.angle : -tilt.angle);
    const double x = (area.x_min + area.x_max) / 2.0 - tilt.middle.x,
                 y = (area.y_min + area.y_max) / 2.0 - tilt.middle.y;
    // The sides of the scanned area, told by those of the level one, or the other way round.
    const double across = is_done ? std::abs(sin) : -std::abs(sin),
                 scale = is_done ? 1 : std::cos(2 * tilt.angle);
    // Turning makes a box wider by its height times the sine; the way back solves both equations,
    // hence the cosine of twice the angle. At 0.05 radians 200 x 20 becomes about 201 x 30, and
    // that gives 200 x 20 again. Flat areas could come out below zero on the way back, so a side
    // is at least 1.
    const double width = std::max(1.0, (area.width() * cos + area.height() * across) / scale),
                 height = std::max(1.0, (area.height() * cos + area.width() * across) / scale);
    const auto left = static_cast<int>(std::lround(tilt.middle.x + x * cos - y * sin - width / 2)),
               top = static_cast<int>(std::lround(tilt.middle.y + x * sin + y * cos - height / 2));
    return {left, top, left + static_cast<int>(std::lround(width)),
            top + static_cast<int>(std::lround(height))};
}

BoundBox turned(BoundBox box, const Tilt& tilt, bool is_done)
{
    // Without an angle the coordinates stay exactly as they are, with no rounding.
    if (tilt.angle == 0)
        return box;
    for (BoundBox& word : box.text_boxes)
        word = turned(std::move(word), tilt, is_done);
    Area& area = box;
    if (box.text_boxes.empty() || box.label != TarvikCoreElementLabels::TEXT_ELEMENT) {
        area = turned(area, tilt, is_done);
        return box;
    }
    // Starts from a turned word, not from the old area, which is still in the other position and
    // would stretch the result.
    area = box.text_boxes.front();
    for (const BoundBox& word : box.text_boxes)
        area = {std::min(area.x_min, word.x_min), std::min(area.y_min, word.y_min),
                std::max(area.x_max, word.x_max), std::max(area.y_max, word.y_max)};
    return box;
}

}

bool Tilt::is_level() const
{
    // 0.004 radians are 4 pixels over a width of 1000. An angle that improves the fit by less than
    // 1.3 times is not believed, however large it is.
    constexpr double LEAST_ANGLE = 0.004, LEAST_CLARITY = 1.3;
    return std::abs(angle) < LEAST_ANGLE || clarity < LEAST_CLARITY;
}

Area Tilt::done(const Area& level) const
{
    return turned(level, *this, true);
}

Area Tilt::undone(const Area& scanned) const
{
    return turned(scanned, *this, false);
}

BoundBox Tilt::done(const BoundBox& level) const
{
    return turned(level, *this, true);
}

BoundBox Tilt::undone(const BoundBox& scanned) const
{
    return turned(scanned, *this, false);
}

std::vector<BoundBox> Tilt::done(std::vector<BoundBox> level) const
{
    for (BoundBox& box : level)
        box = done(box);
    return level;
}

std::vector<BoundBox> Tilt::undone(std::vector<BoundBox> scanned) const
{
    for (BoundBox& box : scanned)
        box = undone(box);
    return scanned;
}

Tilt tilt_of(const cv::Mat& page)
{
    constexpr double GREATEST = 0.06, STEP = 0.002, FINE_STEP = 0.0002;
    Tilt tilt{.middle = {page.cols / 2.0, page.rows / 2.0}};
    const cv::Mat ink = ink_of(page);
    Points points;
    cv::findNonZero(ink, points);
    // Without ink the page counts as level. This also keeps level_fit, the divisor further down,
    // from being 0.
    if (points.empty())
        return tilt;
    const double level_fit = fit(points, 0);
    double best_fit = level_fit;
    auto look = [&](double from, double to, double step) {
        for (double angle = from; angle <= to; angle += step)
            if (const double found = fit(points, angle); found > best_fit) {
                best_fit = found;
                tilt.angle = angle;
            }
    };
    // First the whole range in coarse steps, then the surroundings of the best angle in steps ten
    // times finer. The limits are passed by value, so the second search keeps its range while it
    // changes tilt.angle.
    look(-GREATEST, GREATEST, STEP);
    look(tilt.angle - STEP, tilt.angle + STEP, FINE_STEP);
    tilt.clarity = best_fit / level_fit;
    if (!tilt.is_level() && !do_words_fit(ink, tilt.angle))
        return {.middle = tilt.middle};
    return tilt;
}

}
