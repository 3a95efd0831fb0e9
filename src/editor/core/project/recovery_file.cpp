#include "editor/core/project/recovery_file.h"

#include <QCryptographicHash>

#include <vector>

namespace tarvik::editor {

namespace {

constexpr const char* WITHOUT_FILE = "\nuntitled"; // no path has a line break at its start
constexpr int MOST_EDITORS = 10;

}

RecoveryFile::RecoveryFile(const std::filesystem::path& folder,
                           const std::optional<std::filesystem::path>& project)
{
    const std::string key = project ? project->string() : WITHOUT_FILE;
    const QByteArray digest =
        QCryptographicHash::hash(QByteArray::fromStdString(key), QCryptographicHash::Sha256)
            .toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals);
    std::vector<std::filesystem::path> places{folder / ("." + digest.toStdString() + ".bak")};
    for (int editor = 2; editor <= MOST_EDITORS; ++editor)
        places.push_back(folder / ("." + digest.toStdString() + "-" + std::to_string(editor) + ".bak"));
    for (const std::filesystem::path& place : places) // what somebody lost comes first
        if (std::filesystem::exists(place) && take(place))
            return;
    for (const std::filesystem::path& place : places)
        if (!std::filesystem::exists(place) && take(place))
            return;
    path_ = places.front(); // nothing can be locked, as on a full disk
}

bool RecoveryFile::take(std::filesystem::path path)
{
    auto lock = std::make_unique<QLockFile>(QString::fromStdString(path.string() + ".lock"));
    lock->setStaleLockTime(0); // it counts as long as its editor runs
    if (!lock->tryLock())
        return false;
    path_ = std::move(path);
    lock_ = std::move(lock);
    return true;
}

}
