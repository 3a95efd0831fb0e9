#include "editor/core/texts/translation.h"

#include <QCoreApplication>

#include <fmt/format.h>

#include <charconv>

namespace tarvik::editor {
namespace {

// What stands between the braces: name!conversion:format.
struct Place
{
    std::string_view name;
    std::string_view conversion;
    std::string_view format;

    explicit Place(std::string_view inside)
    {
        format = cut(inside, ':');
        conversion = cut(inside, '!');
        name = inside;
    }

private:
    static std::string_view cut(std::string_view& text, char mark)
    {
        const auto at = text.find(mark);
        if (at == text.npos)
            return {};
        const std::string_view rest = text.substr(at + 1);
        text = text.substr(0, at);
        return rest;
    }
};

const Value* value_of(std::string_view name, std::initializer_list<Filling> fillings, std::size_t& next)
{
    std::size_t position = 0;
    if (name.empty())
        position = next++;
    else if (std::from_chars(name.data(), name.data() + name.size(), position).ptr !=
             name.data() + name.size()) {
        for (const Filling& filling : fillings)
            if (filling.name && filling.name == name)
                return &filling.value;
        return nullptr;
    }
    return position < fillings.size() ? &fillings.begin()[position].value : nullptr;
}

// Python's formats are those of fmt.
std::string formatted(const Value& value, const Place& place)
{
    const std::string format = fmt::format("{{:{}}}", place.format);
    if (place.conversion.empty()) {
        if (const auto* number = value.get_if<std::int64_t>())
            return fmt::format(fmt::runtime(format), *number);
        if (const auto* number = value.get_if<double>(); number && !place.format.empty())
            return fmt::format(fmt::runtime(format), *number);
    }
    const bool as_it_is = value.is_text() && place.conversion != "r";
    return fmt::format(fmt::runtime(format), as_it_is ? value.as_text() : printed(value));
}

}

QString T(const char* context, const char* source)
{
    return QCoreApplication::translate(context, source);
}

QString fill(const QString& text, std::initializer_list<Filling> fillings)
{
    const std::string source = text.toStdString();
    std::string filled;
    std::size_t next = 0;
    for (std::size_t at = 0; at < source.size();) {
        const std::size_t end = source[at] == '{' ? source.find('}', at) : source.npos;
        if (end == source.npos) {
            filled += source[at++];
            continue;
        }
        const Place place(std::string_view(source).substr(at + 1, end - at - 1));
        const Value* value = value_of(place.name, fillings, next);
        try {
            filled += value ? formatted(*value, place) : source.substr(at, end + 1 - at);
        } catch (const fmt::format_error&) {
            filled += source.substr(at, end + 1 - at);
        }
        at = end + 1;
    }
    return QString::fromStdString(filled);
}

}
