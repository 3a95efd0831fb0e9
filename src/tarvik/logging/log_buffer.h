#pragma once

#include "tarvik/base/errors.h"

#include <deque>
#include <mutex>
#include <string>
#include <vector>

namespace tarvik::logging {

// Keeps the newest entries; a full buffer drops its oldest.
template <class T>
class LogBuffer
{
public:
    explicit LogBuffer(std::size_t capacity) : capacity_(capacity)
    {
        if (capacity == 0)
            throw ValueError("buffer size must be > 0, current=0");
    }

    void push(T entry)
    {
        std::lock_guard lock(mutex_);
        if (entries_.size() == capacity_)
            entries_.pop_front();
        entries_.push_back(std::move(entry));
    }

    std::vector<T> entries() const // oldest first
    {
        std::lock_guard lock(mutex_);
        return {entries_.begin(), entries_.end()};
    }

    void clear()
    {
        std::lock_guard lock(mutex_);
        entries_.clear();
    }

    std::size_t capacity() const { return capacity_; }

private:
    const std::size_t capacity_;
    mutable std::mutex mutex_;
    std::deque<T> entries_;
};

}
