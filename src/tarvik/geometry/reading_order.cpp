#include "tarvik/geometry/reading_order.h"

#include <numeric>

namespace tarvik {

// A natural merge sort: it joins the runs that the list has already. Unlike std::stable_sort it promises
// nothing less for a comparison that is not transitive, and sorting twice changes nothing.
std::vector<std::size_t> reading_order(const std::vector<const Area*>& areas)
{
    auto before = [&](std::size_t a, std::size_t b) { return reads_before(*areas[a], *areas[b]); };
    std::vector<std::size_t> order(areas.size()), merged(areas.size());
    std::iota(order.begin(), order.end(), 0);

    std::vector<std::size_t> runs{0}; // where the runs start, and the end of the last one
    for (std::size_t i = 1; i < order.size(); ++i)
        if (before(i, i - 1))
            runs.push_back(i);
    runs.push_back(order.size());

    while (runs.size() > 2) {
        std::vector<std::size_t> longer{0};
        for (std::size_t i = 0; i + 1 < runs.size(); i += 2) {
            std::size_t left = runs[i], middle = runs[i + 1],
                        end = i + 2 < runs.size() ? runs[i + 2] : middle;
            std::size_t right = middle;
            for (std::size_t to = left, from = left; to < end; ++to) {
                bool take_right = from == middle || (right < end && before(order[right], order[from]));
                merged[to] = order[take_right ? right++ : from++];
            }
            longer.push_back(end);
        }
        order.swap(merged);
        runs.swap(longer);
    }
    return order;
}

}
