/*
 * Keeps distinct values in a vector sorted by ascending priority. add finds the place that
 * preserves this order, so pop can take the highest priority from the end without searching;
 * remove looks a value up and leaves the rest to pop(index).
 */
#pragma once

#include "tarvik/base/errors.h"

#include <algorithm>
#include <string>
#include <vector>

namespace tarvik {

// Values in ascending order of priority, each only once. The last has the highest priority and, among equal
// ones, came first. Needs == and text_form(value) of the values.
template <class T>
class UniquePriorityQueue
{
public:
    void add(T value, int priority = 0)
    {
        auto same = std::ranges::find(items_, value, &Item::value);
        if (same != items_.end()) {
            // Adding a value again with the same priority changes nothing.
            if (same->priority != priority)
                throw ValueError("Value " + text_form(value) +
                                 " is already registered with different priority");
            return;
        }
        // lower_bound gives the first place whose priority is not lower, so a new value goes
        // before its equals. Adding a and then b, both with priority 1, stores b, a, and pop
        // returns a first.
        items_.insert(std::ranges::lower_bound(items_, priority, {}, &Item::priority),
                      {std::move(value), priority});
    }

    T remove(const T& value)
    {
        auto same = std::ranges::find(items_, value, &Item::value);
        if (same == items_.end())
            throw ValueError("Value " + text_form(value) + " is not registered");
        return pop(static_cast<std::size_t>(same - items_.begin()));
    }

    T pop()
    {
        if (items_.empty())
            throw IndexError("pop from empty UniquePriorityQueue");
        return pop(items_.size() - 1);
    }
    T pop(std::size_t index)
    {
        if (index >= items_.size())
            throw IndexError(items_.empty() ? "pop from empty UniquePriorityQueue"
                                            : "pop index out of range");
        // Moved out first, because erase shifts the later items over this place.
        T value = std::move(items_[index].value);
        items_.erase(items_.begin() + static_cast<std::ptrdiff_t>(index));
        return value;
    }

    std::size_t size() const { return items_.size(); }
    bool empty() const { return items_.empty(); }

private:
    struct Item
    {
        T value;
        int priority;
    };
    std::vector<Item> items_;
};

}
