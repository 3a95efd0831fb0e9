#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

// A path of a Windows machine, on whatever system this runs. Both slashes separate; the text has backslashes.
class WindowsPath
{
public:
    WindowsPath(std::string_view text = {});
    WindowsPath(const char* text) : WindowsPath(std::string_view(text)) {}
    WindowsPath(const std::string& text) : WindowsPath(std::string_view(text)) {}
    WindowsPath(const std::vector<std::string>& parts); // one below the other; throws ValueError without any

    // A complete path replaces this one; one that begins with a slash stays on its drive.
    WindowsPath operator/(const WindowsPath& below) const;

    std::string text() const;

private:
    std::string drive_; // "C:" or "\\server\share"
    bool is_rooted_ = false;
    std::vector<std::string> parts_;
};

}
