#pragma once

#include "tarvik/record/codec.h"

#include <map>

namespace tarvik {

// Something for each page of a document, by the page's index.
template <class T>
using ByPage = std::map<int, T>;

template <class T>
struct CodecOf<std::map<int, T>> final : ContainerCodec<std::map<int, T>>
{
    void read(const Value& input, std::map<int, T>& member, Problems& problems) const override
    {
        if (!input.is_map())
            return problems.expected("a mapping", input);
        std::map<int, T> entries;
        auto before = problems.count();
        for (const auto& [key, value] : input.as_map()) {
            int page = 0;
            codec<int>().read(key, static_cast<void*>(&page), problems);
            Problems::Inside entry(problems, static_cast<std::size_t>(page));
            codec<T>().read(value, static_cast<void*>(&entries[page]), problems);
        }
        if (problems.count() == before)
            member = std::move(entries);
    }
    Value write(const std::map<int, T>& member, const WriteStyle& style) const override
    {
        ValueMap map;
        for (const auto& [page, value] : member)
            map.set(style.json ? Value(std::to_string(page)) : Value(page),
                    codec<T>().write(static_cast<const void*>(&value), style));
        return map;
    }
    bool equal(const std::map<int, T>& left, const std::map<int, T>& right) const override
    {
        return std::ranges::equal(left, right, [](const auto& a, const auto& b) {
            return a.first == b.first && codec<T>().equal(&a.second, &b.second);
        });
    }
    std::string type_text() const override { return "mapping of page indexes to " + codec<T>().type_text(); }
};

}
