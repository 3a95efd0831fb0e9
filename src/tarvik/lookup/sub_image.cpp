#include "tarvik/lookup/sub_image.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/logging/image.h"
#include "tarvik/search/errors.h"

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <map>
#include <numbers>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr double GOLDEN_SECTION = 1 / std::numbers::phi;
constexpr double PROMISING_SCORE = 0.7; // a scale that is worth a closer look around it
constexpr double CONVINCING_SCORE = 0.9;
// One of the two at 100 %, the other at 125 or 150 %. The peaks are so narrow that a search misses most.
constexpr double DISPLAY_SCALES[] = {0.8, 1.25, 1 / 1.5, 1.5};
constexpr int LAST_LEVEL = 7;
constexpr double EXACT_SCORE = 0.9999; // the scores are rounded, so an exact copy may miss 1 by a little
constexpr std::size_t MOST_MATCHES = 1000;
constexpr double MOST_OVERLAP = 0.5;

double best_score(const cv::Mat& scores)
{
    double best = 0;
    if (!scores.empty())
        cv::minMaxLoc(scores, nullptr, &best);
    return best;
}

// OpenCV calls every place a perfect match for a picture of one colour.
bool is_plain(const cv::Mat& picture)
{
    cv::Scalar mean, deviation;
    cv::meanStdDev(picture, mean, deviation);
    return cv::norm(deviation) < 1e-4; // one pixel of a whole screen that differs by 1 gives 7e-4
}

// The likeness of a picture at every position, computed by all processors: a strip of the screen for each.
cv::Mat match(const cv::Mat& screen, const cv::Mat& picture)
{
    cv::Mat scores(screen.rows - picture.rows + 1, screen.cols - picture.cols + 1, CV_32F);
    int strips = std::clamp(scores.rows / picture.rows, 1, cv::getNumThreads());
    cv::parallel_for_({0, strips}, [&](const cv::Range& range) {
        for (int strip = range.start; strip < range.end; ++strip) {
            int from = scores.rows * strip / strips, to = scores.rows * (strip + 1) / strips;
            cv::Mat part = scores.rowRange(from, to);
            cv::matchTemplate(screen.rowRange(from, to + picture.rows - 1), picture, part,
                              cv::TM_CCOEFF_NORMED);
        }
    });
    return scores;
}

// One picture on one screen, at any scale.
class ScaledMatching
{
public:
    ScaledMatching(const cv::Mat& screen, const cv::Mat& picture) : screen_(screen), picture_(picture) {}

    // A scale above 1 shrinks the picture.
    cv::Size size_at(double scale) const
    {
        return {static_cast<int>(picture_.cols / scale), static_cast<int>(picture_.rows / scale)};
    }

    // Empty where the scaled picture cannot be found.
    cv::Mat scores(double scale) const
    {
        cv::Size size = size_at(scale);
        if (size.empty() || size.width > screen_.cols || size.height > screen_.rows)
            return {};
        cv::Mat scaled = picture_;
        if (size != picture_.size())
            cv::resize(picture_, scaled, size);
        if (is_plain(scaled))
            return {};
        return match(screen_, scaled);
    }

    double best_at(double scale)
    {
        cv::Size size = size_at(scale);
        auto [known, is_new] = best_by_size_.try_emplace({size.width, size.height});
        if (is_new)
            known->second = best_score(scores(scale));
        return known->second;
    }

    // A golden-section search for a score that is neither smooth nor has one peak only: both sides are
    // searched, a side without promise less deeply. The scales that the sides share are matched once.
    double search_for_scale(double from, double to, std::optional<double> upper = {},
                            std::optional<double> lower = {}, int level = 0)
    {
        if (level > LAST_LEVEL)
            return lower ? *lower : upper.value();
        double width = to - from;
        double high = upper ? *upper : from + width * GOLDEN_SECTION;
        double low = lower ? *lower : from + width * (1 - GOLDEN_SECTION);
        auto next_level = [&](double scale) { return level + (best_at(scale) > PROMISING_SCORE ? 1 : 3); };

        double above = search_for_scale(low, to, {}, high, next_level(high));
        if (best_at(above) > CONVINCING_SCORE)
            return above;
        double below = search_for_scale(from, high, low, {}, next_level(low));
        return best_at(above) > best_at(below) ? above : below;
    }

private:
    const cv::Mat& screen_;
    const cv::Mat& picture_;
    std::map<std::pair<int, int>, double> best_by_size_;
};

struct Scores
{
    cv::Mat scores; // empty when the picture is nowhere
    cv::Size size;  // in which it was found
};

Scores scores_at_best_scale(const cv::Mat& screen, const cv::Mat& picture, double threshold)
{
    ScaledMatching matching(screen, picture);
    cv::Mat scores = matching.scores(1);
    double best = best_score(scores);
    if (best >= threshold)
        return {scores, picture.size()};

    // Enlarged to twice its size at most, shrunk to no less than 20 pixels.
    double from = std::max({double(picture.cols) / screen.cols, double(picture.rows) / screen.rows, 0.5});
    double to = std::min(std::min(picture.cols, picture.rows) / 20.0, 5.0);
    double scale = 1;
    for (double usual : DISPLAY_SCALES)
        if (usual <= std::max(to, 1.0) && matching.best_at(usual) > best) {
            scale = usual;
            best = matching.best_at(usual);
        }
    if (best < threshold)
        scale = matching.search_for_scale(from, to);
    if (matching.best_at(scale) < threshold)
        return {};
    return {matching.scores(scale), matching.size_at(scale)};
}

struct Match
{
    Area area;
    double score;
};

[[noreturn]] void refuse_matches(const Screen& screen, std::size_t count)
{
    throw TooManyElementsError("Too many matches were found when searching for custom elements."
                               "The search has been stopped for performance reasons."
                               "This is most likely a result of an improper template to search for.",
                               {}, screen, static_cast<int>(count));
}

std::vector<Match> matches_from(const cv::Mat& scores, double threshold, const cv::Size& size,
                                const Screen& screen)
{
    std::vector<cv::Point> positions;
    if (!scores.empty())
        cv::findNonZero(scores >= threshold, positions);
    if (positions.size() > MOST_MATCHES)
        refuse_matches(screen, positions.size());
    std::vector<Match> matches;
    for (const cv::Point& at : positions)
        matches.push_back({{at.x, at.y, at.x + size.width, at.y + size.height}, scores.at<float>(at)});
    return matches;
}

// Around each object many positions match. The best stays; it may also drop one that has dropped others.
std::vector<Match> without_duplicates(const std::vector<Match>& matches)
{
    std::vector<Match> kept;
    auto overlaps = [](const Match& a, const Match& b) { return a.area.iou(b.area) > MOST_OVERLAP; };
    for (const Match& match : matches)
        if (std::ranges::none_of(
                matches,
                [&](const Match& other) { return other.score > match.score && overlaps(match, other); }) &&
            std::ranges::none_of(kept, [&](const Match& other) {
                return other.score == match.score && overlaps(match, other);
            }))
            kept.push_back(match);
    return kept;
}

}

std::vector<BoundBox> SubImageSearchService::find_k_best_matches_of_subimage(const Screen& image,
                                                                             const Screen& sub_image,
                                                                             double match_threshold) const
{
    cv::Size size = sub_image.image().size();
    if (size.width > image.width() || size.height > image.height())
        throw ImageError(
            fmt::format("The picture to find ({} x {}) is larger than the screen ({} x {}). Cut a "
                        "smaller one out of a screenshot.",
                        size.width, size.height, image.width(), image.height()));
    if (is_plain(sub_image.image()))
        refuse_matches(image, static_cast<std::size_t>(image.image().total()));
    match_threshold = std::min(match_threshold, EXACT_SCORE);

    auto [scores, found_size] = scores_at_best_scale(image.image(), sub_image.image(), match_threshold);
    auto matches = without_duplicates(matches_from(scores, match_threshold, found_size, image));
    std::ranges::stable_sort(matches, std::greater(), &Match::score);

    std::vector<BoundBox> boxes;
    for (const Match& match : matches) {
        boxes.push_back(BoundBox::from_area(match.area, TarvikCoreElementLabels::SUB_IMAGE));
        boxes.back().score = std::min(match.score, 1.0);
    }
    if (logger().is_enabled_for(log_level::DEBUG)) {
        std::vector<std::string> printed_scores;
        for (const BoundBox& box : boxes)
            printed_scores.push_back(printed(box.score));
        logger().debug(
            fmt::format("find_k_best_matches_of_subimage, scores='[{}]'", fmt::join(printed_scores, ", ")),
            {.image = logging::Image(image).draw_boxes(boxes)});
    }
    return boxes;
}

}
