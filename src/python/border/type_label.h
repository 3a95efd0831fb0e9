#pragma once

#include <pybind11/pybind11.h>
#include <string_view>
#include <utility>

namespace tarvik::python {

// The name of a type as signatures show it: "BoundBox" for tarvik::BoundBox.
template <class T>
constexpr std::string_view type_label_text()
{
    std::string_view text = __PRETTY_FUNCTION__; // ...[with T = tarvik::BoundBox; ...]
    text.remove_prefix(text.find("T = ") + 4);
    text = text.substr(0, text.find_first_of(";]<"));
    return text.substr(text.rfind(':') + 1);
}

template <class T, std::size_t... I>
constexpr auto type_label(std::index_sequence<I...>)
{
    constexpr char text[] = {type_label_text<T>()[I]..., '\0'};
    return pybind11::detail::const_name(text);
}

template <class T>
constexpr auto type_label()
{
    return type_label<T>(std::make_index_sequence<type_label_text<T>().size()>());
}

}
