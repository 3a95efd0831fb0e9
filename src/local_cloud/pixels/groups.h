#pragma once

#include <algorithm>
#include <numeric>
#include <vector>

namespace tarvik::local_cloud {

// Joins numbers into groups. Each number begins as a group of its own; a group is named by its least one.
class Groups
{
public:
    explicit Groups(std::size_t count) : parents_(count) { std::iota(parents_.begin(), parents_.end(), 0); }

    void join(int a, int b)
    {
        a = of(a);
        b = of(b);
        parents_[std::max(a, b)] = std::min(a, b);
    }
    int of(int i)
    {
        while (parents_[i] != i)
            i = parents_[i] = parents_[parents_[i]];
        return i;
    }

private:
    std::vector<int> parents_;
};

}
