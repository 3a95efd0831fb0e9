#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

// A path of text parts with any separator, such as a folder of a mailbox. It never changes.
class StrPath
{
public:
    // Splits at the separator and drops empty parts: "a//b/" has the parts a and b.
    explicit StrPath(std::string_view text = {}, std::string separator = "/");
    explicit StrPath(const std::vector<std::string>& texts, std::string separator = "/");

    StrPath operator/(std::string_view text) const; // split as above
    StrPath operator/(const StrPath& other) const;  // the parts as they are; the left separator stays

    const std::vector<std::string>& parts() const { return parts_; }
    const std::string& separator() const { return separator_; }
    std::string text() const;

    bool operator==(const StrPath& other) const { return parts_ == other.parts_; }

private:
    void add(std::string_view text);

    std::vector<std::string> parts_;
    std::string separator_;
};

std::string printed(const StrPath& path); // StrPath(a/b)

}

template <>
struct std::hash<tarvik::StrPath>
{
    std::size_t operator()(const tarvik::StrPath& path) const noexcept;
};
