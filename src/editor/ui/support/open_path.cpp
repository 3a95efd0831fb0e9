/*
 * Hands a path to the desktop as a file URL, and throws an OSError when that is refused.
 */
#include "editor/ui/support/open_path.h"

#include "tarvik/base/errors.h"

#include <QDesktopServices>
#include <QUrl>

namespace tarvik::editor {

void open_path(const std::filesystem::path& path)
{
    if (!QDesktopServices::openUrl(QUrl::fromLocalFile(QString::fromStdString(path.string()))))
        throw OSError("The desktop has no program that opens '" + path.string() + "'.");
}

}
