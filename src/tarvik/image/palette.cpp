/*
 * Turns an 8-bit blue-green-red picture into a palette and one byte per pixel that points into it.
 * A first pass numbers the colours as they are and stops at the 257th. Then a second way counts
 * the pixels in 32768 coarse bins, joins the used bins into at most 256 groups by median cut, and
 * gives each group the mean colour of its pixels. A last pass over the picture looks up each
 * pixel's bin to find its group.
 */
#include "tarvik/image/palette.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <optional>
#include <unordered_map>

namespace tarvik {

namespace {

constexpr std::size_t MAX_COLORS = 256;

std::optional<PalettedImage> exact(const cv::Mat& image)
{
    PalettedImage result{{}, cv::Mat(image.size(), CV_8UC1)};
    std::unordered_map<std::uint32_t, std::uint8_t> positions;
    // The colour of the pixel before and its position, which spares a map lookup within a run of
    // one colour.
    std::optional<std::pair<std::uint32_t, std::uint8_t>> last;
    for (int y = 0; y < image.rows; ++y)
        for (int x = 0; x < image.cols; ++x) {
            auto pixel = image.at<cv::Vec3b>(y, x);
            auto color = static_cast<std::uint32_t>(pixel[0] | pixel[1] << 8 | pixel[2] << 16);
            if (!last || last->first != color) {
                auto [entry, is_new] =
                    positions.try_emplace(color, static_cast<std::uint8_t>(result.palette.size()));
                // A 257th colour was entered with position 256, which wraps to 0 in a byte;
                // returning here keeps that entry from being used.
                if (is_new && result.palette.size() == MAX_COLORS)
                    return {};
                if (is_new)
                    result.palette.push_back(pixel);
                last = *entry;
            }
            result.indexes.at<std::uint8_t>(y, x) = last->second;
        }
    return result;
}

// Colours whose channels agree in the upper five bits share a bin.
struct Bin
{
    std::uint64_t count = 0;
    std::array<std::uint64_t, 3> sum{};

    // Needs a count above 0, which group_bins ensures by leaving out unused bins.
    double mean(std::size_t channel) const { return double(sum[channel]) / double(count); }
};

std::size_t bin_of(const cv::Vec3b& pixel)
{
    // Five bits for each channel: the pixel (255, 8, 0) gives 31 + (1 << 5) = 63, and white gives
    // 32767, the last bin.
    return static_cast<std::size_t>(pixel[0] >> 3 | pixel[1] >> 3 << 5 | pixel[2] >> 3 << 10);
}

// Some bins that will share one colour.
struct Group
{
    std::vector<std::size_t> bins;
    std::size_t widest_channel = 0;
    double weight = 0; // how much is gained by splitting it

    // Needs at least one member, because minmax has no answer for an empty range.
    Group(std::vector<std::size_t> members, const std::vector<Bin>& all) : bins(std::move(members))
    {
        double pixels = 0;
        for (std::size_t bin : bins)
            pixels += double(all[bin].count);
        for (std::size_t channel = 0; channel < 3; ++channel) {
            auto [low, high] =
                std::ranges::minmax(bins, {}, [&](std::size_t bin) { return all[bin].mean(channel); });
            double width = all[high].mean(channel) - all[low].mean(channel);
            // Width counts fully and the number of pixels by its root: a width of 40 over 100
            // pixels weighs 400, more than a width of 100 over 9 pixels with 300.
            if (width * std::sqrt(pixels) > weight) {
                weight = width * std::sqrt(pixels);
                widest_channel = channel;
            }
        }
    }
};

// Median cut: splits the group that gains most, at the middle of its pixels, until there are enough.
std::vector<Group> group_bins(const std::vector<Bin>& bins)
{
    std::vector<std::size_t> used;
    for (std::size_t i = 0; i < bins.size(); ++i)
        if (bins[i].count > 0)
            used.push_back(i);
    std::vector<Group> groups = {Group(used, bins)};
    while (groups.size() < MAX_COLORS) {
        auto widest = std::ranges::max_element(groups, {}, &Group::weight);
        // Different bins differ in the upper bits of some channel and so in its mean. Weight 0
        // therefore means that every group is down to one bin, and a group split below has at
        // least two.
        if (widest->weight == 0)
            break;
        std::vector<std::size_t> members = std::move(widest->bins);
        std::ranges::sort(members, {},
                          [&](std::size_t bin) { return bins[bin].mean(widest->widest_channel); });
        std::uint64_t pixels = 0, passed = 0;
        for (std::size_t bin : members)
            pixels += bins[bin].count;
        std::size_t cut = 0;
        // Leaves at least one bin on either side. Counts of 5, 1, 1, 1 are cut after the first
        // bin, as 5 is already half of 8; counts of 1, 1, 1, 5 are cut after the third.
        do
            passed += bins[members[cut++]].count;
        while (cut + 1 < members.size() && passed * 2 < pixels);
        auto middle = members.begin() + static_cast<std::ptrdiff_t>(cut);
        *widest = Group({members.begin(), middle}, bins);
        // Comes after the assignment through `widest`, since growing the vector can invalidate
        // that iterator.
        groups.emplace_back(std::vector(middle, members.end()), bins);
    }
    return groups;
}

}

PalettedImage reduce_colors(const cv::Mat& image)
{
    if (auto result = exact(image))
        return std::move(*result);

    std::vector<Bin> bins(1 << 15);
    for (int y = 0; y < image.rows; ++y)
        for (int x = 0; x < image.cols; ++x) {
            auto pixel = image.at<cv::Vec3b>(y, x);
            Bin& bin = bins[bin_of(pixel)];
            ++bin.count;
            for (int channel = 0; channel < 3; ++channel)
                bin.sum[static_cast<std::size_t>(channel)] += pixel[channel];
        }

    PalettedImage result{{}, cv::Mat(image.size(), CV_8UC1)};
    std::vector<std::uint8_t> index_of_bin(bins.size());
    for (const Group& group : group_bins(bins)) {
        Bin all;
        for (std::size_t bin : group.bins) {
            // Fits a byte, as there are at most 256 groups. Bins without pixels keep 0, but no
            // pixel looks them up.
            index_of_bin[bin] = static_cast<std::uint8_t>(result.palette.size());
            all.count += bins[bin].count;
            for (std::size_t channel = 0; channel < 3; ++channel)
                all.sum[channel] += bins[bin].sum[channel];
        }
        auto rounded = [&](std::size_t channel) {
            // Adding a half before the cut rounds to the nearest: 127.5 becomes 128, and a mean of
            // 255 stays 255.
            return static_cast<std::uint8_t>(all.mean(channel) + 0.5);
        };
        result.palette.emplace_back(rounded(0), rounded(1), rounded(2));
    }
    for (int y = 0; y < image.rows; ++y)
        for (int x = 0; x < image.cols; ++x)
            result.indexes.at<std::uint8_t>(y, x) = index_of_bin[bin_of(image.at<cv::Vec3b>(y, x))];
    return result;
}

}
