#include "tarvik/powershell/windows_path.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik {

namespace {

// The length of "C:" or of "\\server\share" at the begin of a path.
std::size_t drive_length(const std::string& path)
{
    if (path.size() >= 2 && path[1] == ':')
        return 2;
    if (!path.starts_with("\\\\"))
        return 0;
    std::size_t server_end = path.find('\\', 2);
    if (server_end == path.npos || server_end == 2 || server_end + 1 == path.size() ||
        path[server_end + 1] == '\\')
        return 0;
    return std::min(path.find('\\', server_end + 1), path.size());
}

}

WindowsPath::WindowsPath(std::string_view text)
{
    std::string path = replace_all(std::string(text), "/", "\\");
    std::size_t length = drive_length(path);
    drive_ = path.substr(0, length);
    path.erase(0, length);
    is_rooted_ = path.starts_with('\\') || drive_.starts_with('\\');
    parts_ = split(path, "\\");
    std::erase_if(parts_, [](const std::string& part) { return part.empty() || part == "."; });
}

WindowsPath::WindowsPath(const std::vector<std::string>& parts)
{
    if (parts.empty())
        throw ValueError("No path supplied");
    for (const std::string& part : parts)
        *this = *this / part;
}

WindowsPath WindowsPath::operator/(const WindowsPath& below) const
{
    if (!below.drive_.empty())
        return below;
    WindowsPath joined = below;
    joined.drive_ = drive_;
    if (below.is_rooted_)
        return joined;
    joined.is_rooted_ = is_rooted_;
    joined.parts_.insert(joined.parts_.begin(), parts_.begin(), parts_.end());
    return joined;
}

std::string WindowsPath::text() const
{
    std::string text = drive_ + (is_rooted_ ? "\\" : "") + join(parts_, "\\");
    return text.empty() ? "." : text;
}

}
