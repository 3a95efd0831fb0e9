/*
 * Keeps a path as a list of parts and joins them only when its text is asked for. Text enters
 * through add, which splits it; whole paths are combined part by part.
 */
#include "tarvik/base/str_path.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

namespace tarvik {

StrPath::StrPath(std::string_view text, std::string separator)
    : StrPath(std::vector{std::string(text)}, std::move(separator))
{
}

StrPath::StrPath(const std::vector<std::string>& texts, std::string separator)
    : separator_(std::move(separator))
{
    // split would find an empty separator at the same place again and again and never end.
    if (separator_.empty())
        throw ValueError("The separator of a path must not be empty");
    // Each text may hold several parts itself: "a/b" and "c" give three.
    for (const std::string& text : texts)
        add(text);
}

void StrPath::add(std::string_view text)
{
    for (std::string& part : split(text, separator_))
        if (!part.empty())
            parts_.push_back(std::move(part));
}

StrPath StrPath::operator/(std::string_view text) const
{
    StrPath path = *this;
    path.add(text);
    return path;
}

StrPath StrPath::operator/(const StrPath& other) const
{
    StrPath path = *this;
    // Nothing is split here: a part b/c from a path separated by dots stays one part behind a path
    // separated by slashes.
    path.parts_.insert(path.parts_.end(), other.parts_.begin(), other.parts_.end());
    return path;
}

std::string StrPath::text() const
{
    return join(parts_, separator_);
}

std::string printed(const StrPath& path)
{
    return "StrPath(" + path.text() + ")";
}

}

// The separator is left out because == ignores it too, and equal paths must have equal hashes. The
// factor 31 makes the order of the parts count.
std::size_t std::hash<tarvik::StrPath>::operator()(const tarvik::StrPath& path) const noexcept
{
    std::size_t hash = 0;
    for (const std::string& part : path.parts())
        hash = hash * 31 + std::hash<std::string>()(part);
    return hash;
}
