#include "editor/core/stored/document_file.h"

#include "tarvik/base/content_limit.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"

namespace tarvik::editor {

std::string read_document(const std::filesystem::path& file)
{
    const bool exists = std::filesystem::exists(file); // otherwise the error tells more
    if (exists && !std::filesystem::is_regular_file(file))
        throw OSError("'" + file.string() + "' is no file.");
    if (exists && !ContentLimit::allows(std::filesystem::file_size(file)))
        throw OSError("Cannot read '" + file.string() + "': " + ContentLimit::REASON + ".");
    return read_file(file);
}

}
