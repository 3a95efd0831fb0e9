#pragma once

#include "tarvik/base/errors.h"

#include <functional>
#include <list>
#include <unordered_map>
#include <utility>

namespace tarvik {

// A mapping that remembers the order of its entries and drops the oldest when there are too many.
// Only `use` makes an entry young again.
template <class Key, class T, class Hash = std::hash<Key>>
class LimitedSizeDict
{
public:
    using Entry = std::pair<const Key, T>;

    explicit LimitedSizeDict(std::size_t max_size = 1) : max_size_(max_size) {}
    LimitedSizeDict(LimitedSizeDict&&) = default;
    LimitedSizeDict& operator=(LimitedSizeDict&&) = default;

    // An existing key keeps its place in the order.
    void store(Key key, T value)
    {
        if (T* existing = find(key)) {
            *existing = std::move(value);
            return;
        }
        entries_.emplace_back(std::move(key), std::move(value));
        places_.emplace(entries_.back().first, std::prev(entries_.end()));
        if (entries_.size() > max_size_) {
            places_.erase(entries_.front().first);
            entries_.pop_front();
        }
    }

    // Reads an entry and makes it the youngest. Throws KeyError when there is none.
    T& use(const Key& key)
    {
        auto place = places_.find(key);
        if (place == places_.end())
            throw KeyError("The key is not in the mapping");
        entries_.splice(entries_.end(), entries_, place->second);
        return place->second->second;
    }

    // Null when there is none; the order stays.
    T* find(const Key& key)
    {
        auto place = places_.find(key);
        return place == places_.end() ? nullptr : &place->second->second;
    }
    const T* find(const Key& key) const { return const_cast<LimitedSizeDict*>(this)->find(key); }
    bool contains(const Key& key) const { return places_.contains(key); }

    // From the oldest to the youngest.
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    std::size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }
    std::size_t max_size() const { return max_size_; }

private:
    std::size_t max_size_;
    std::list<Entry> entries_;
    std::unordered_map<Key, typename std::list<Entry>::iterator, Hash> places_;
};

}
