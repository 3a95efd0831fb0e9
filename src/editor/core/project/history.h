/*
 * Keeps undo and redo as two stacks around the present state. A step moves the present state onto
 * one stack and takes the last of the other; a new state clears what was undone, so the history
 * has no branches.
 */
#pragma once

#include "tarvik/base/exceptions.h"

#include <deque>
#include <optional>
#include <utility>
#include <vector>

namespace tarvik::editor {

// The present state of something, the states before it, as far as they are kept, and those that were undone.
template <class Item>
class HistoryBuffer
{
public:
    explicit HistoryBuffer(std::size_t size = 20) : size_(size) {}

    void set(Item item)
    {
        current_ = std::move(item);
        back_.clear();
        forward_.clear();
    }
    void add(Item item)
    {
        remember(std::exchange(current_, std::move(item)));
        forward_.clear();
    }
    void replace(Item item) { current_ = std::move(item); } // which is no step
    void back()
    {
        if (!back_available())
            throw RuntimeError("Cannot move back in history - already at the earliest change");
        // The last state is moved out first and its place removed after. A, B with C present
        // becomes A with B present, and C can be redone.
        forward_.push_back(std::exchange(current_, std::move(back_.back())));
        back_.pop_back();
    }
    void forward()
    {
        if (!forward_available())
            throw RuntimeError("Cannot move forward in history - already at the latest change");
        Item next = std::move(forward_.back());
        forward_.pop_back();
        remember(std::exchange(current_, std::move(next)));
    }

    bool back_available() const { return !back_.empty(); }
    bool forward_available() const { return !forward_.empty(); }
    const Item& current() const { return current_; }

private:
    void remember(Item item)
    {
        back_.push_back(std::move(item));
        // The limit counts the states before the present one: after set, with a size of 20, the
        // 21st add drops the oldest.
        if (back_.size() > size_)
            back_.pop_front();
    }

    const std::size_t size_;
    Item current_;
    std::deque<Item> back_;
    // The next one to redo is at the end. It needs no limit of its own, as it is filled from back_
    // alone.
    std::vector<Item> forward_;
};

}
