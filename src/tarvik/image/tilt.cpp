#include "tarvik/image/tilt.h"

#include <algorithm>
#include <cmath>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

constexpr int SIDE = 1000; // of the picture that is measured

// What is clearly darker than the paper around it.
std::vector<cv::Point> ink_of(const cv::Mat& page)
{
    constexpr int STROKE = 15, CLEARLY = 40, LONGEST_WORD = SIDE / 10;
    cv::Mat gray, paper;
    cv::cvtColor(page, gray, cv::COLOR_BGR2GRAY);
    const double scale = static_cast<double>(SIDE) / std::max(gray.cols, gray.rows);
    cv::resize(gray, gray, {}, scale, scale, scale < 1 ? cv::INTER_AREA : cv::INTER_LINEAR);
    cv::morphologyEx(gray, paper, cv::MORPH_CLOSE, cv::Mat::ones(STROKE, STROKE, CV_8U));
    cv::Mat parts, boxes, centres;
    cv::connectedComponentsWithStats(paper - gray > CLEARLY, parts, boxes, centres, 8, CV_32S);
    std::vector<cv::Point> points;
    for (int y = 0; y < parts.rows; ++y)
        for (int x = 0; x < parts.cols; ++x)
            if (const int part = parts.at<int>(y, x);
                part > 0 && boxes.at<int>(part, cv::CC_STAT_WIDTH) <= LONGEST_WORD)
                points.emplace_back(x, y);
    return points;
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
    const double width = std::max(1.0, (area.width() * cos + area.height() * across) / scale),
                 height = std::max(1.0, (area.height() * cos + area.width() * across) / scale);
    const auto left = static_cast<int>(std::lround(tilt.middle.x + x * cos - y * sin - width / 2)),
               top = static_cast<int>(std::lround(tilt.middle.y + x * sin + y * cos - height / 2));
    return {left, top, left + static_cast<int>(std::lround(width)),
            top + static_cast<int>(std::lround(height))};
}

BoundBox turned(BoundBox box, const Tilt& tilt, bool is_done)
{
    if (tilt.angle == 0)
        return box;
    for (BoundBox& word : box.text_boxes)
        word = turned(std::move(word), tilt, is_done);
    Area& area = box;
    if (box.text_boxes.empty() || box.label != TarvikCoreElementLabels::TEXT_ELEMENT) {
        area = turned(area, tilt, is_done);
        return box;
    }
    area = box.text_boxes.front();
    for (const BoundBox& word : box.text_boxes)
        area = {std::min(area.x_min, word.x_min), std::min(area.y_min, word.y_min),
                std::max(area.x_max, word.x_max), std::max(area.y_max, word.y_max)};
    return box;
}

}

bool Tilt::is_level() const
{
    constexpr double LEAST_ANGLE = 0.004, LEAST_CLARITY = 1.6;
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

// Where lines are level, there is much ink in some rows of the picture, and none beside them.
Tilt tilt_of(const cv::Mat& page)
{
    constexpr double GREATEST = 0.06, STEP = 0.002, FINE_STEP = 0.0002;
    constexpr int PARTS = 8; // of a row: whole ones would fit level lines alone
    Tilt tilt{.middle = {page.cols / 2.0, page.rows / 2.0}};
    const std::vector<cv::Point> ink = ink_of(page);
    if (ink.empty())
        return tilt;
    const double middle = page.cols * (static_cast<double>(SIDE) / std::max(page.cols, page.rows)) / 2;
    auto fit = [&](double angle) {
        std::vector<double> rows(static_cast<std::size_t>(2 * SIDE));
        for (const cv::Point& point : ink) {
            const double row = SIDE / 2 + point.y + static_cast<double>(point.x % PARTS) / PARTS -
                               angle * (point.x - middle);
            const auto whole = static_cast<std::size_t>(row);
            const double part = row - static_cast<double>(whole);
            rows[whole] += 1 - part;
            rows[whole + 1] += part;
        }
        double sum = 0;
        for (std::size_t i = 1; i < rows.size(); ++i)
            sum += (rows[i] - rows[i - 1]) * (rows[i] - rows[i - 1]);
        return sum;
    };
    const double level_fit = fit(0);
    double best_fit = level_fit;
    auto look = [&](double from, double to, double step) {
        for (double angle = from; angle <= to; angle += step)
            if (const double found = fit(angle); found > best_fit) {
                best_fit = found;
                tilt.angle = angle;
            }
    };
    look(-GREATEST, GREATEST, STEP);
    look(tilt.angle - STEP, tilt.angle + STEP, FINE_STEP);
    tilt.clarity = best_fit / level_fit;
    return tilt;
}

}
