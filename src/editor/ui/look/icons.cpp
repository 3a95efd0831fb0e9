/*
 * Keeps one QIcon per path in a map that fills on demand.
 */
#include "editor/ui/look/icons.h"

#include <QCoreApplication>

#include <unordered_map>

namespace tarvik::editor {
namespace {

std::unordered_map<QString, QIcon> icons;

}

const QIcon& stored_icon(QLatin1StringView path)
{
    if (icons.empty())
        qAddPostRoutine([] { icons.clear(); }); // pictures must not outlive the application
    QIcon& icon = icons[path];
    if (icon.isNull())
        icon = QIcon(path);
    // The reference survives later insertions, as unordered_map never moves its elements.
    return icon;
}

}
