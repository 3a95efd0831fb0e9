/*
 * Turns contents into Values and back, so that one process can hand them to another. The general
 * Transfer goes through the codec of the type; the special ones take containers apart and call the
 * Transfer of their items, so they can be nested. For each type, write and read must stay each
 * other's reverse.
 */
#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen_codec.h"
#include "tarvik/record/cumulative.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// The content must point to a finished object of the very type that the codec is for, as the
// compiler can't check a void pointer.
void read_transferred(const Codec& codec, const Value& value, void* content); // throws TypeError

// How a type travels between the processes of one run: complete, also where its files leave something out.
// Pictures stay pictures in the Value; how their pixels reach the other process is the pipe's affair.
template <class T>
struct Transfer
{
    static Value write(const T& content) { return codec<T>().write(static_cast<const void*>(&content), {}); }
    static T read(const Value& value)
    {
        // The type needs a default constructor, since the codec fills an object that exists
        // already.
        T content{};
        read_transferred(codec<T>(), value, &content);
        return content;
    }
};

template <>
struct Transfer<BoundBox>
{
    static Value write(const BoundBox& box) { return to_transfer(box); }
    static BoundBox read(const Value& value) { return from_transfer(value); }
};

template <class T>
struct Transfer<std::optional<T>>
{
    // Nothing travels as null. An item that is itself written as null would therefore come back as
    // nothing.
    static Value write(const std::optional<T>& content)
    {
        return content ? Transfer<T>::write(*content) : Value();
    }
    static std::optional<T> read(const Value& value)
    {
        return value.is_null() ? std::nullopt : std::optional(Transfer<T>::read(value));
    }
};

template <class T>
struct Transfer<std::vector<T>>
{
    static Value write(const std::vector<T>& items)
    {
        // Order and duplicates are kept, and an empty vector becomes an empty list.
        ValueList list;
        for (const T& item : items)
            list.push_back(Transfer<T>::write(item));
        return list;
    }
    static std::vector<T> read(const Value& value)
    {
        std::vector<T> items;
        for (const Value& item : value.as_list())
            items.push_back(Transfer<T>::read(item));
        return items;
    }
};

template <class T>
struct Transfer<std::map<std::string, T>>
{
    static Value write(const std::map<std::string, T>& items)
    {
        ValueMap map;
        for (const auto& [name, item] : items)
            map.set(name, Transfer<T>::write(item));
        return map;
    }
    static std::map<std::string, T> read(const Value& value)
    {
        std::map<std::string, T> items;
        // If a name came twice, emplace would keep the first item.
        for (const auto& [name, item] : value.as_map())
            items.emplace(name.as_text(), Transfer<T>::read(item));
        return items;
    }
};

template <Enumeration E>
struct Transfer<CumulativeEnum<E>>
{
    static Value write(const CumulativeEnum<E>& chain)
    {
        // The names travel, not the numbers behind them.
        return Transfer<std::vector<std::string>>::write(chain.names());
    }
    static CumulativeEnum<E> read(const Value& value)
    {
        return CumulativeEnum<E>::from_names(Transfer<std::vector<std::string>>::read(value));
    }
};

}
