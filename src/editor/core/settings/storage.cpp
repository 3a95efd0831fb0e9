#include "editor/core/settings/storage.h"

#include "tarvik/base/files.h"

#include <QStandardPaths>

namespace tarvik::editor {

const Storage& storage()
{
    static const Storage folders = [] {
#ifdef Q_OS_LINUX
        constexpr auto place = QStandardPaths::AppConfigLocation;
#else
        constexpr auto place = QStandardPaths::AppLocalDataLocation;
#endif
        std::filesystem::path system =
            std::filesystem::path(QStandardPaths::writableLocation(place).toStdString()) / "tarvik";
        std::filesystem::path editor = system / "editor";
        return Storage{.system = system,
                       .editor = editor,
                       .runs = editor / "runs",
                       .profiles = editor / "profiles",
                       .old_profiles = system / "editor_profiles",
                       .cache = editor / "cache",
                       .logs = editor / "logs",
                       .tarvik_config = editor / "tarvik-config.yaml"};
    }();
    return folders;
}

std::filesystem::path default_projects_folder()
{
    return home_folder() / "Documents" / "Tarvik-Editor" / "Projects";
}

}
