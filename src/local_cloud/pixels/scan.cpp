#include "local_cloud/pixels/scan.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <opencv2/imgproc.hpp>
#include <vector>

namespace tarvik::local_cloud {
namespace {

constexpr int WHITE = 255;
constexpr int INK = 160; // darker than this, once the paper is white

constexpr int COARSE_DPI = 50;
constexpr double DARKEST_PAPER = 0.8; // of the usual one

// Calls for each pixel of the page that lies in these cells of the coarse picture.
template <class Change>
void change_pixels(cv::Mat& page, const cv::Mat& cells, const cv::Rect& box, Change change)
{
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
    cv::morphologyEx(coarse, filled, cv::MORPH_OPEN, cv::Mat::ones(LETTER, LETTER, CV_8U));
    const cv::Mat dark = bare < DARKEST_PAPER * paper;
    cv::morphologyEx(dark, whole, cv::MORPH_CLOSE, cv::Mat::ones(TEXT, TEXT, CV_8U)); // below its letters
    whole &= (filled < DARKEST_PAPER * paper) | dark;
    const int count = cv::connectedComponentsWithStats(whole, labels, stats, centroids, 4, CV_32S);
    for (int i = 1; i < count; ++i) {
        const int* row = stats.ptr<int>(i);
        const cv::Rect box(row[cv::CC_STAT_LEFT], row[cv::CC_STAT_TOP], row[cv::CC_STAT_WIDTH],
                           row[cv::CC_STAT_HEIGHT]);
        const cv::Mat panel = labels == i, ground = panel & dark;
        if (std::min(box.width, box.height) < LEAST_SIDE || cv::countNonZero(ground) == 0)
            continue;
        const int colour = static_cast<int>(cv::mean(coarse, ground)[0]);
        int brighter = 0, darker = 0;
        change_pixels(page, panel, box, [&](std::uint8_t pixel) {
            brighter += pixel > colour + CLEARLY;
            darker += pixel < colour - CLEARLY;
        });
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
    const auto usual = static_cast<int>(std::ranges::max_element(counts) - counts.begin());
    whiten_panels(page, coarse, paper, usual);
    cv::medianBlur(paper, paper, SHADOW);
    paper.setTo(usual, paper < DARKEST_PAPER * usual);
    cv::resize(paper, paper, page.size(), 0, 0, cv::INTER_LINEAR);
    cv::divide(page, paper, page, WHITE);
}

// Where lines are level, there is much ink in some rows of the picture, and none beside them.
double angle_of(const cv::Mat& ink)
{
    constexpr int SIDE = 1000;
    constexpr double GREATEST = 0.06, STEP = 0.002, FINE_STEP = 0.0002;
    cv::Mat small;
    const double scale = static_cast<double>(SIDE) / std::max(ink.cols, ink.rows);
    cv::resize(ink, small, {}, scale, scale, cv::INTER_AREA);
    std::vector<cv::Point> points;
    cv::findNonZero(small > WHITE / 4, points);
    auto fit = [&](double angle) {
        std::vector<double> rows(static_cast<std::size_t>(2 * SIDE));
        for (const cv::Point& point : points) {
            const double row = SIDE / 2 + point.y - angle * (point.x - small.cols / 2);
            const auto whole = static_cast<std::size_t>(row);
            rows[whole] += 1 - (row - std::floor(row));
            rows[whole + 1] += row - std::floor(row);
        }
        double sum = 0;
        for (std::size_t i = 1; i < rows.size(); ++i)
            sum += (rows[i] - rows[i - 1]) * (rows[i] - rows[i - 1]);
        return sum;
    };
    double best = 0, best_fit = fit(0);
    auto look = [&](double from, double to, double step) {
        for (double angle = from; angle <= to; angle += step)
            if (const double found = fit(angle); found > best_fit) {
                best_fit = found;
                best = angle;
            }
    };
    look(-GREATEST, GREATEST, STEP);
    look(best - STEP, best + STEP, FINE_STEP);
    return best;
}

// What is brighter is paper with its noise.
double least_white(const cv::Mat& page)
{
    constexpr int DARKEST = 200, BRIGHTEST = 245, CLEARLY = 5; // so many times the usual noise
    std::array<int, WHITE + 1> counts{};
    for (auto pixel = page.begin<std::uint8_t>(); pixel != page.end<std::uint8_t>(); ++pixel)
        ++counts[*pixel];
    const auto bright = counts.begin() + DARKEST;
    const int half = std::accumulate(bright, counts.end(), 0) / 2;
    auto quantile = [&](int pixels) {
        int value = DARKEST;
        for (int sum = counts[value]; sum < pixels && value < WHITE;)
            sum += counts[++value];
        return value;
    };
    const int usual = quantile(half), darker = quantile(half / 2);
    return std::clamp(usual - CLEARLY * (usual - darker + 1), DARKEST, BRIGHTEST);
}

void remove_specks(cv::Mat& page, int dpi)
{
    const int smallest = dpi * dpi / 10000; // in pixels
    cv::Mat labels, stats, centroids;
    cv::connectedComponentsWithStats(page < WHITE, labels, stats, centroids, 8, CV_32S);
    for (int y = 0; y < page.rows; ++y)
        for (int x = 0; x < page.cols; ++x)
            if (const int speck = labels.at<int>(y, x);
                speck > 0 && stats.at<int>(speck, cv::CC_STAT_AREA) < smallest)
                page.at<std::uint8_t>(y, x) = WHITE;
}

// The lines of tables and forms, which would be read as letters where they touch some.
void remove_rules(cv::Mat& page, int dpi)
{
    constexpr int FAINT = 245;
    const int length = dpi / 2, thickness = std::max(2, dpi / 30);
    const cv::Mat ink = page < FAINT;
    cv::Mat rules = cv::Mat::zeros(page.size(), CV_8U);
    for (const bool is_level : {true, false}) {
        auto bar = [&](int along, int across) {
            return is_level ? cv::Mat::ones(across, along, CV_8U) : cv::Mat::ones(along, across, CV_8U);
        };
        cv::Mat lines, panels, letters;
        cv::dilate(ink, lines, bar(1, 3)); // they may go up or down by a pixel
        cv::morphologyEx(lines, lines, cv::MORPH_OPEN, bar(length, 1));
        cv::morphologyEx(lines, panels, cv::MORPH_OPEN, bar(1, thickness + 3));
        lines &= ~panels;
        cv::morphologyEx(ink & ~lines, letters, cv::MORPH_CLOSE, bar(1, thickness + 1));
        rules |= lines & ~letters;
    }
    page.setTo(WHITE, rules);
}

}

Area Tilt::done(const Area& level) const
{
    const auto centre = level.center_point();
    const double x = centre.x - middle.x, y = centre.y - middle.y;
    const auto right = static_cast<int>(std::lround(x * std::cos(angle) - y * std::sin(angle) - x)),
               down = static_cast<int>(std::lround(x * std::sin(angle) + y * std::cos(angle) - y));
    return {level.x_min + right, level.y_min + down, level.x_max + right, level.y_max + down};
}

CleanScan clean_scan(const cv::Mat& page, int dpi)
{
    constexpr double LEAST_ANGLE = 0.0005, BLUR = 0.0075, SHARPER = 0.5;
    cv::Mat gray, level;
    cv::cvtColor(page, gray, cv::COLOR_BGR2GRAY);
    whiten_paper(gray, dpi);
    CleanScan scan{.tilt = {angle_of(gray < INK), {page.cols / 2.0, page.rows / 2.0}}};
    if (std::abs(scan.tilt.angle) >= LEAST_ANGLE)
        cv::warpAffine(gray, level,
                       cv::getRotationMatrix2D(scan.tilt.middle, scan.tilt.angle * 180 / CV_PI, 1),
                       gray.size(), cv::INTER_CUBIC, cv::BORDER_CONSTANT, WHITE);
    else
        level = gray;
    cv::Mat soft; // scanners blur the letters
    cv::GaussianBlur(level, soft, {0, 0}, BLUR * dpi);
    cv::addWeighted(level, 1 + SHARPER, soft, -SHARPER, 0, level);
    level.convertTo(level, CV_8U, WHITE / least_white(level));
    remove_specks(level, dpi);
    remove_rules(level, dpi);
    scan.picture = level;
    return scan;
}

}
