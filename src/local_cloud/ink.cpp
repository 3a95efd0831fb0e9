/*
 * Separates what is drawn from the flat areas that it is drawn on. Areas that are neither ground
 * nor rule form a mask, its connected pieces become blots, and each blot gets the ground that wins
 * a vote along the edge around it.
 */
#include "local_cloud/ink.h"

#include "local_cloud/boxes.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {

Ground ground_of(const FlatAreas& flat, const cv::Rect& box)
{
    std::vector<std::pair<int, int>> votes; // area, pixels
    auto vote = [&](int x, int y) {
        // Pixels outside the picture or on something drawn have no vote, but they still count in
        // the share below.
        if (x < 0 || y < 0 || x >= flat.labels.cols || y >= flat.labels.rows ||
            !is_ground(flat.areas[flat.at(x, y)]))
            return;
        int area = flat.at(x, y);
        for (auto& [known, count] : votes)
            if (known == area) {
                ++count;
                return;
            }
        votes.emplace_back(area, 1);
    };
    for (int x = box.x; x < right(box); ++x) {
        vote(x, box.y);
        vote(x, bottom(box) - 1);
    }
    // Leaves out the corners, which have voted with the rows above.
    for (int y = box.y + 1; y < bottom(box) - 1; ++y) {
        vote(box.x, y);
        vote(right(box) - 1, y);
    }
    auto most =
        std::max_element(votes.begin(), votes.end(), [](auto a, auto b) { return a.second < b.second; });
    if (most == votes.end())
        return {};
    // A box of 10 x 6 has 28 pixels along its edge, so 14 votes are a share of 0.5.
    return {.area = most->first, .share = most->second / (2.0 * (box.width + box.height) - 4)};
}

Ink find_ink(const FlatAreas& flat)
{
    std::vector<std::uint8_t> drawn(flat.areas.size());
    for (std::size_t i = 0; i < drawn.size(); ++i)
        drawn[i] = is_ground(flat.areas[i]) || is_rule(flat.areas[i]) ? 0 : 255;

    cv::Mat mask(flat.labels.size(), CV_8U);
    for (int y = 0; y < mask.rows; ++y) {
        const int* areas = flat.labels.ptr<int>(y);
        std::uint8_t* pixels = mask.ptr(y);
        for (int x = 0; x < mask.cols; ++x)
            pixels[x] = drawn[areas[x]];
    }

    Ink ink;
    cv::Mat stats, centroids;
    int count = cv::connectedComponentsWithStats(mask, ink.labels, stats, centroids, 8, CV_32S);
    // Component 0 is what has no ink. Skipping it gives the blot at index 0 the label 1, as `Ink`
    // promises.
    for (int i = 1; i < count; ++i) {
        const int* row = stats.ptr<int>(i);
        ink.blots.push_back(
            {{row[cv::CC_STAT_LEFT], row[cv::CC_STAT_TOP], row[cv::CC_STAT_WIDTH], row[cv::CC_STAT_HEIGHT]},
             row[cv::CC_STAT_AREA]});
        // One pixel larger, so that the vote runs around the ink and not through it.
        ink.blots.back().ground = ground_of(flat, grown(ink.blots.back().box, 1)).area;
    }
    return ink;
}

}
