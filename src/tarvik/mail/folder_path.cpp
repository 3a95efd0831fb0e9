#include "tarvik/mail/folder_path.h"

#include "tarvik/base/text.h"

namespace tarvik {

FolderPath::FolderPath(std::vector<std::string> parts, const std::string& delimiter)
    : text_(join(parts, delimiter)), parts_(std::move(parts))
{
}

std::vector<std::string> FolderPath::parts(const std::string& delimiter) const
{
    return !parts_.empty() || text_.empty() ? parts_ : split(text_, delimiter);
}

}
