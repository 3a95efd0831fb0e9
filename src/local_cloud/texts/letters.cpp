#include "local_cloud/texts/letters.h"

#include <algorithm>
#include <opencv2/core.hpp>

namespace tarvik::local_cloud {
namespace {

struct Span // columns of the line
{
    int begin, end;
    int width() const { return end - begin; }
};

// What a letter covers, from the ink that its middle stands in.
Span ink_around(int middle, const std::vector<float>& ink, int widest_gap)
{
    Span covered{middle, middle + 1};
    for (int x = middle - 1; x >= 0 && covered.begin - x - 1 <= widest_gap; --x)
        if (ink[x] > 0)
            covered.begin = x;
    for (int x = middle + 1; x < static_cast<int>(ink.size()) && x - covered.end <= widest_gap; ++x)
        if (ink[x] > 0)
            covered.end = x + 1;
    return covered;
}

// The widest gap between the middles of two letters, or the column between them with the least ink.
Span gap_between(int a, int b, const std::vector<float>& ink)
{
    Span widest{a, a};
    for (int x = a; x < b; ++x) {
        int begin = x;
        while (x < b && ink[x] == 0)
            ++x;
        if (x - begin > widest.width())
            widest = {begin, x};
    }
    if (widest.width() > 0 || a >= b)
        return widest;
    int least = static_cast<int>(std::min_element(ink.begin() + a, ink.begin() + b) - ink.begin());
    return {least, least};
}

}

std::vector<PlacedLetter> place_letters(const std::vector<Letter>& letters, const cv::Mat& drawn)
{
    if (letters.empty())
        return {};
    constexpr int FAINT = 24;
    cv::Mat columns;
    cv::reduce(cv::max(drawn, FAINT) - FAINT, columns, 0, cv::REDUCE_SUM, CV_32F);
    std::vector<float> ink(columns.begin<float>(), columns.end<float>());

    std::vector<int> middles;
    std::vector<PlacedLetter> places;
    for (const Letter& letter : letters) {
        middles.push_back(std::clamp(static_cast<int>(letter.middle), 0, drawn.cols - 1));
        places.push_back({letter});
    }
    const int widest_gap = std::max(1, drawn.rows / 8);
    for (std::size_t i = 1; i < letters.size(); ++i) {
        Span gap = gap_between(middles[i - 1], middles[i], ink);
        places[i - 1].end = gap.begin;
        places[i].begin = gap.end;
        const int farthest = std::max(gap.begin - middles[i - 1], middles[i] - gap.end);
        if (3 * gap.width() > drawn.rows || 4 * farthest > 3 * drawn.rows) { // a check box or an icon there
            places[i - 1].end = std::min(gap.begin, ink_around(middles[i - 1], ink, widest_gap).end);
            places[i].begin = std::max(gap.end, ink_around(middles[i], ink, widest_gap).begin);
        }
    }
    // They may also stand before and behind the text.
    places.front().begin = ink_around(middles.front(), ink, widest_gap).begin;
    places.back().end = ink_around(middles.back(), ink, widest_gap).end;
    return places;
}

}
