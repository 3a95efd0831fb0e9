/*
 * Keeps pairs of text and value in a vector, so iteration follows insertion order. Lookup is a
 * linear search that the other methods build on, which suits small tables. Pointers and references
 * to values stay valid only until an entry is added or erased.
 */
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace tarvik {

// Texts to values, in the order they came: files and messages keep that order.
template <class T>
class Mapping
{
public:
    using Entry = std::pair<std::string, T>;
    using value_type = Entry;
    using const_iterator = typename std::vector<Entry>::const_iterator;

    Mapping() = default;
    // Repeated keys are kept as they come, and find() returns the first of them.
    Mapping(std::initializer_list<Entry> entries) : entries_(entries) {}

    T* find(std::string_view key) &
    {
        for (Entry& entry : entries_)
            if (entry.first == key)
                return &entry.second;
        return nullptr;
    }
    // The cast only reuses the search above, which changes nothing, and the result is const again.
    const T* find(std::string_view key) const& { return const_cast<Mapping*>(this)->find(key); }
    const T* find(std::string_view key) const&& = delete; // it would point into what is gone
    bool contains(std::string_view key) const { return find(key) != nullptr; }

    T& operator[](std::string_view key)
    {
        if (T* found = find(key))
            return *found;
        // A missing key is appended with a value-initialised T, so even reading through [] adds an
        // entry. Use find() to look without adding.
        return entries_.emplace_back(std::string(key), T()).second;
    }

    void erase(std::string_view key)
    {
        std::erase_if(entries_, [&](const Entry& entry) { return entry.first == key; });
    }

    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    auto begin() { return entries_.begin(); }
    auto end() { return entries_.end(); }
    std::size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }

    // Equal with the same entries in any order.
    bool operator==(const Mapping& other) const
    {
        // With equal sizes checked first, an extra entry in the other mapping cannot go unnoticed
        // by the loop, which looks only for this mapping's keys.
        if (size() != other.size())
            return false;
        for (const Entry& entry : entries_) {
            const T* twin = other.find(entry.first);
            if (!twin || !(*twin == entry.second))
                return false;
        }
        return true;
    }

private:
    std::vector<Entry> entries_;
};

}
