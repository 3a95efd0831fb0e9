#pragma once

#include <functional>
#include <iterator>
#include <optional>
#include <utility>
#include <vector>

namespace tarvik {

// Hands out one element after the other, and does the work for each when it is asked for it:
//
//   for (const EmailMessage& mail : client.fetch())
//
template <class T>
class LazySequence
{
public:
    using Next = std::function<std::optional<T>()>; // nothing = that was all

    LazySequence() = default;
    explicit LazySequence(Next next) : next_(std::move(next)) {}

    std::optional<T> next()
    {
        std::optional<T> element;
        if (next_)
            element = next_();
        if (!element)
            next_ = nullptr; // lets go of what it holds
        return element;
    }

    std::vector<T> all()
    {
        std::vector<T> elements;
        while (auto element = next())
            elements.push_back(std::move(*element));
        return elements;
    }

    class Iterator
    {
    public:
        explicit Iterator(LazySequence& sequence) : sequence_(sequence), current_(sequence.next()) {}
        T& operator*() { return *current_; }
        T* operator->() { return &*current_; }
        Iterator& operator++()
        {
            current_ = sequence_.next();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return !current_; }

    private:
        LazySequence& sequence_;
        std::optional<T> current_;
    };
    Iterator begin() { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    Next next_;
};

}
