#pragma once

#include <string>
#include <vector>

namespace tarvik {

// A folder of a mailbox: a text in the form that its server writes, or the names of the folders on the way to
// it, which may hold any sign.
class FolderPath
{
public:
    FolderPath() = default;
    FolderPath(std::string text) : text_(std::move(text)) {}
    FolderPath(const char* text) : text_(text) {}
    FolderPath(std::vector<std::string> parts, const std::string& delimiter);

    const std::string& text() const { return text_; }
    std::vector<std::string> parts(const std::string& delimiter) const; // a text is split there
    bool is_empty() const { return text_.empty(); }

private:
    std::string text_;
    std::vector<std::string> parts_; // of a path that was given so
};

}
