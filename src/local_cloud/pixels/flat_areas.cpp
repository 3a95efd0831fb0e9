#include "local_cloud/pixels/flat_areas.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"
#include "local_cloud/pixels/groups.h"

#include <algorithm>
#include <map>
#include <opencv2/core/utility.hpp>
#include <opencv2/imgproc.hpp>
#include <optional>

namespace tarvik::local_cloud {
namespace {

// Between neighbouring pixels of one area. Gradients of old programs and soft shadows change by less, pale
// borders by more.
constexpr int LARGEST_STEP = 2;
constexpr int LARGEST_SMOOTHED_STEP = 4;

// Remote desktops may send compressed pictures, in which hardly two pixels beside a text are equal. Colours
// go up and down there, while those of a glossy button go one way.
bool is_compressed(const cv::Mat& picture)
{
    constexpr int FAINT = 8, EVERY_ROW = 7;
    int faint = 0, strong = 0, turns = 0, all = 0;
    for (int y = 0; y < picture.rows; y += EVERY_ROW) {
        const auto* row = picture.ptr<cv::Vec3b>(y);
        int last = 0; // by how much the pixel before is brighter than the one before that
        for (int x = 1; x < picture.cols; ++x) {
            const int change = apart(row[x], row[x - 1]);
            const bool is_faint = change > 0 && change <= FAINT;
            const int brighter =
                is_faint ? row[x][0] + row[x][1] + row[x][2] - row[x - 1][0] - row[x - 1][1] - row[x - 1][2]
                         : 0;
            faint += is_faint;
            strong += change > FAINT;
            turns += brighter * last < 0;
            last = brighter;
        }
        all += picture.cols;
    }
    return turns > all / 400 && 5 * faint > 2 * strong;
}

struct Run
{
    int begin, end; // columns
};

std::vector<Run> runs_of(const cv::Vec3b* row, int width, int largest_step)
{
    std::vector<Run> runs;
    int begin = 0;
    for (int x = 1; x <= width; ++x) {
        if (x < width && apart(row[x], row[x - 1]) <= largest_step)
            continue;
        runs.push_back({begin, x});
        begin = x;
    }
    return runs;
}

bool touch(const cv::Vec3b* above, const cv::Vec3b* below, int begin, int end, int largest_step)
{
    for (int x = begin; x < end; ++x)
        if (apart(above[x], below[x]) <= largest_step)
            return true;
    return false;
}

// Whether the colour changes from row to row around y, and not along them, as on the glossy buttons of many
// programs. There a greater step divides nothing.
bool is_on_gradient(const cv::Mat& picture, int x, int y)
{
    constexpr int LARGEST_GRADIENT_STEP = 16, LEAST_STEPS = 4, BESIDE = 1;
    if (x < BESIDE || x + BESIDE >= picture.cols ||
        apart(picture.at<cv::Vec3b>(y, x), picture.at<cv::Vec3b>(y - 1, x)) > LARGEST_GRADIENT_STEP)
        return false;
    int steps = 0;
    cv::Vec3i direction = cv::Vec3i(picture.at<cv::Vec3b>(y, x)) - cv::Vec3i(picture.at<cv::Vec3b>(y - 1, x));
    for (int row = std::max(1, y - 3); row <= std::min(picture.rows - 1, y + 3); ++row) {
        const auto* above = picture.ptr<cv::Vec3b>(row - 1);
        const auto* below = picture.ptr<cv::Vec3b>(row);
        bool is_even = apart(below[x], below[x - BESIDE]) <= 1 && apart(below[x], below[x + BESIDE]) <= 1;
        int change = apart(above[x], below[x]);
        bool goes_on = direction.dot(cv::Vec3i(below[x]) - cv::Vec3i(above[x])) > 0;
        if (is_even && change <= LARGEST_GRADIENT_STEP && goes_on)
            ++steps;
        else if (row == y)
            return false;
    }
    return steps >= LEAST_STEPS;
}

// Letters above or below may hide it in one place.
bool is_on_gradient(const cv::Mat& picture, int begin, int end, int y)
{
    constexpr int LEAST_WIDTH = 3;
    return end - begin >= LEAST_WIDTH &&
           (is_on_gradient(picture, (begin + end) / 2, y) || is_on_gradient(picture, begin + 1, y) ||
            is_on_gradient(picture, end - 2, y));
}

void measure_thickness(FlatAreas& found)
{
    int width = found.labels.cols;
    std::vector<int> above(width + 1), current(width + 1); // largest square that ends at a pixel
    for (int y = 0; y < found.labels.rows; ++y) {
        const int* labels = found.labels.ptr<int>(y);
        const int* labels_above = y > 0 ? found.labels.ptr<int>(y - 1) : nullptr;
        for (int x = 0; x < width; ++x) {
            int label = labels[x];
            int side = 1;
            if (x > 0 && y > 0 && labels[x - 1] == label && labels_above[x] == label &&
                labels_above[x - 1] == label)
                side = std::min({current[x], above[x + 1], above[x]}) + 1;
            current[x + 1] = side;
            int& thickness = found.areas[label].thickness;
            thickness = std::max(thickness, std::min(side, 255));
        }
        std::swap(above, current);
    }
}

// The e of a bold headline is as solid as a button with a sign. Beside it stand other strokes of its colour
// and weight, and so on along the line.
void mark_letters(FlatAreas& found)
{
    constexpr int LEAST_THICKNESS = 5, GREATEST_HEIGHT = 96, CLEAR = 80;
    auto can_be_letter = [&](const FlatArea& area) {
        const cv::Rect& box = area.box;
        if (area.thickness < LEAST_THICKNESS || 5 * area.thickness > 2 * box.height ||
            box.height > GREATEST_HEIGHT || box.width > 2 * box.height || 10 * area.size > 8 * box.area())
            return false;
        int above = found.at(box.x + box.width / 2, std::max(0, box.y - 3));
        return apart(found.areas[above].colour, area.colour) >= CLEAR;
    };
    std::vector<FlatArea*> letters, solid;
    for (FlatArea& area : found.areas)
        if (can_be_letter(area))
            (is_ground(area) ? solid : letters).push_back(&area);
    auto follows = [](const FlatArea& a, const FlatArea& b) {
        auto [lower, higher] = std::minmax({a.box.height, b.box.height});
        return apart(a.colour, b.colour) <= LARGEST_STEP && 2 * lower >= higher &&
               2 * std::min(a.thickness, b.thickness) >= std::max(a.thickness, b.thickness) &&
               2 * common_height(a.box, b.box) > lower && -common_width(a.box, b.box) <= lower;
    };
    for (std::size_t i = 0; i < letters.size() && !solid.empty(); ++i)
        std::erase_if(solid, [&](FlatArea* area) {
            if (!follows(*letters[i], *area))
                return false;
            area->is_letter = true;
            letters.push_back(area);
            return true;
        });
}

// Makes an area of its own of what the area has inside the box, unless that is all of it.
void separate(FlatAreas& found, int number, const cv::Rect& box)
{
    const cv::Rect whole = found.areas[number].box;
    std::vector<cv::Point> inside;
    FlatArea part{.colour = found.areas[number].colour}, rest = part;
    for (int y = whole.y; y < bottom(whole); ++y)
        for (int x = whole.x; x < right(whole); ++x) {
            if (found.at(x, y) != number)
                continue;
            FlatArea& area = box.contains({x, y}) ? part : rest;
            area.box |= cv::Rect(x, y, 1, 1);
            ++area.size;
            if (&area == &part)
                inside.emplace_back(x, y);
        }
    if (part.size == 0 || rest.size == 0) {
        found.areas[number] = part.size == 0 ? rest : part;
        return;
    }
    for (const cv::Point& pixel : inside)
        found.labels.at<int>(pixel) = static_cast<int>(found.areas.size());
    found.areas[number] = rest;
    found.areas.push_back(part);
}

// Gives the box, which lies in one area, to another one.
void hand_over(FlatAreas& found, const cv::Rect& box, int to)
{
    found.areas[found.at(box.x, box.y)].size -= box.area();
    found.labels(box).setTo(to);
    found.areas[to].box |= box;
    found.areas[to].size += box.area();
}

// The columns that the area fills from top to bottom, if they are few and lie side by side, and the rest of
// it ends above their foot.
std::optional<cv::Range> stroke_beyond(const FlatAreas& found, int number)
{
    constexpr int GREATEST_WIDTH = 3, LEAST_FOOT = 2;
    const cv::Rect& box = found.areas[number].box;
    std::vector<int> full;
    for (int x = box.x; x < right(box) && static_cast<int>(full.size()) <= GREATEST_WIDTH; ++x) {
        int y = box.y;
        while (y < bottom(box) && found.at(x, y) == number)
            ++y;
        if (y == bottom(box))
            full.push_back(x);
    }
    if (full.empty() || full.back() - full.front() >= GREATEST_WIDTH)
        return {};
    const cv::Range stroke(full.front(), full.back() + 1);
    if (stroke.start > box.x && stroke.end < right(box)) // as that of a plus
        return {};
    for (int y = bottom(box) - LEAST_FOOT; y < bottom(box); ++y)
        for (int x = box.x; x < right(box); ++x)
            if ((x < stroke.start || x >= stroke.end) && found.at(x, y) == number)
                return {};
    return stroke;
}

// The text cursor touches letters that have its colour. It becomes an area of its own, as the strokes of some
// letters do.
void part_cursors(FlatAreas& found)
{
    constexpr int LEAST_HEIGHT = 10, GREATEST_HEIGHT = 96;
    const int count = static_cast<int>(found.areas.size());
    for (int i = 0; i < count; ++i) {
        const FlatArea whole = found.areas[i];
        const cv::Rect& box = whole.box;
        if (box.height < LEAST_HEIGHT || box.height > GREATEST_HEIGHT || box.width > 2 * box.height ||
            whole.size == box.area())
            continue;
        const std::optional<cv::Range> stroke = stroke_beyond(found, i);
        if (!stroke)
            continue;
        separate(found, i, {stroke->start, box.y, stroke->size(), box.height});
    }
}

// The rows of a thin line that the area fills from end to end; the rest of it are tails of letters that cross
// the line.
std::optional<cv::Range> line_in(const FlatAreas& found, int number)
{
    constexpr int GREATEST_THICKNESS = 3;
    const cv::Rect& box = found.areas[number].box;
    std::vector<int> full;
    for (int y = box.y; y < bottom(box); ++y) {
        const int* labels = found.labels.ptr<int>(y);
        if (std::all_of(labels + box.x, labels + right(box), [&](int label) { return label == number; }))
            full.push_back(y);
    }
    if (full.empty() || full.back() - full.front() >= GREATEST_THICKNESS ||
        full.back() - full.front() >= static_cast<int>(full.size()))
        return {};
    return cv::Range(full.front(), full.back() + 1);
}

// Browsers leave gaps in the line below a text where letters cross it. Others don't, and then the comma there
// is a part of the line: makes the same gaps.
void part_underlines(FlatAreas& found)
{
    constexpr int LEAST_WIDTH = 12, GREATEST_HEIGHT = 10, WIDEST_TAIL = 4, LEAST_DISTANCE = 16, CLEAR = 96;
    const int count = static_cast<int>(found.areas.size());
    for (int i = 0; i < count; ++i) {
        const FlatArea whole = found.areas[i];
        const cv::Rect& box = whole.box;
        if (box.width < LEAST_WIDTH || box.height > GREATEST_HEIGHT || box.y == 0 ||
            2 * box.height > box.width)
            continue;
        const std::optional<cv::Range> line = line_in(found, i);
        if (!line || line->start == 0)
            continue;
        std::map<int, int> above; // how many columns of the line touch each area there
        for (int x = box.x; x < right(box); ++x)
            ++above[found.at(x, line->start - 1)];
        const int ground =
            std::ranges::max_element(above, {}, [](auto& entry) { return entry.second; })->first;
        auto is_inked = [&](int x) {
            return apart(found.areas[found.at(x, line->start - 1)].colour, found.areas[ground].colour) >=
                   CLEAR;
        };
        std::vector<cv::Range> tails;
        for (int x = box.x; x < right(box); ++x)
            if (is_inked(x)) {
                if (tails.empty() || tails.back().end < x)
                    tails.emplace_back(x, x);
                tails.back().end = x + 1;
            }
        // All letters touch the line when it is that close.
        if (tails.empty() || LEAST_DISTANCE * static_cast<int>(tails.size()) > box.width ||
            std::ranges::any_of(tails, [](const cv::Range& tail) { return tail.size() > WIDEST_TAIL; }))
            continue;
        for (const cv::Range& tail : tails)
            for (int x = tail.start; x < tail.end; ++x)
                if (const int letter = found.at(x, line->start - 1); letter != i)
                    hand_over(found, {x, line->start, 1, line->size()}, letter);
        int begin = box.x;
        for (std::size_t k = 0; k < tails.size(); ++k) { // what is left of each, with its part above the line
            const bool is_last = k + 1 == tails.size();
            const int end = is_last ? right(box) : (tails[k].end + tails[k + 1].start) / 2;
            separate(found, i, {begin, line->start, tails[k].start - begin, line->size()});
            separate(found, i, {tails[k].end, line->start, end - tails[k].end, line->size()});
            if (!is_last)
                separate(found, i, {begin, box.y, end - begin, box.height});
            begin = end;
        }
    }
}

FlatAreas flat_areas(const cv::Mat& picture, int largest_step)
{
    int width = picture.cols, height = picture.rows;
    std::vector<std::vector<Run>> rows(height);
    cv::parallel_for_(cv::Range(0, height), [&](const cv::Range& range) {
        for (int y = range.start; y < range.end; ++y)
            rows[y] = runs_of(picture.ptr<cv::Vec3b>(y), width, largest_step);
    });

    std::vector<int> first_of_row(height + 1); // the number of its first run
    for (int y = 0; y < height; ++y)
        first_of_row[y + 1] = first_of_row[y] + static_cast<int>(rows[y].size());
    Groups joined(first_of_row[height]);
    for (int y = 1; y < height; ++y) {
        const auto* above = picture.ptr<cv::Vec3b>(y - 1);
        const auto* below = picture.ptr<cv::Vec3b>(y);
        for (std::size_t i = 0, j = 0; i < rows[y - 1].size() && j < rows[y].size();) {
            Run a = rows[y - 1][i], b = rows[y][j];
            int begin = std::max(a.begin, b.begin), end = std::min(a.end, b.end);
            if (touch(above, below, begin, end, largest_step) || is_on_gradient(picture, begin, end, y))
                joined.join(first_of_row[y - 1] + static_cast<int>(i), first_of_row[y] + static_cast<int>(j));
            if (a.end <= b.end)
                ++i;
            if (b.end <= a.end)
                ++j;
        }
    }

    FlatAreas found;
    found.labels.create(height, width, CV_32S);
    std::vector<int> index(first_of_row[height], -1);
    for (int y = 0; y < height; ++y) {
        int* labels = found.labels.ptr<int>(y);
        for (std::size_t i = 0; i < rows[y].size(); ++i) {
            Run run = rows[y][i];
            int& area = index[joined.of(first_of_row[y] + static_cast<int>(i))];
            cv::Rect strip(run.begin, y, run.end - run.begin, 1);
            if (area < 0) {
                area = static_cast<int>(found.areas.size());
                found.areas.push_back({.box = strip, .colour = picture.at<cv::Vec3b>(y, run.begin)});
            }
            found.areas[area].box |= strip;
            found.areas[area].size += strip.width;
            std::fill(labels + run.begin, labels + run.end, area);
        }
    }
    part_cursors(found);
    part_underlines(found);
    measure_thickness(found);
    for (int i = 0; i < static_cast<int>(found.areas.size()); ++i) {
        FlatArea& area = found.areas[i];
        int right = area.box.x + area.box.width - 1, bottom = area.box.y + area.box.height - 1;
        for (cv::Point corner : {cv::Point(area.box.x, area.box.y), cv::Point(right, area.box.y),
                                 cv::Point(area.box.x, bottom), cv::Point(right, bottom)})
            area.corners += found.at(corner.x, corner.y) == i;
    }
    mark_letters(found);
    return found;
}

}

FlatAreas find_flat_areas(const cv::Mat& picture)
{
    if (!is_compressed(picture))
        return flat_areas(picture, LARGEST_STEP);
    cv::Mat smoothed;
    cv::bilateralFilter(picture, smoothed, 7, 50, 7);
    return flat_areas(smoothed, LARGEST_SMOOTHED_STEP);
}

}
