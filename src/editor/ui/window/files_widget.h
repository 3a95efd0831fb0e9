#pragma once

#include <QFileSystemWatcher>
#include <QTimer>
#include <QWidget>

#include <filesystem>
#include <optional>

class QLabel;
class QToolButton;

namespace tarvik::editor {

class FolderSection;

// What runs leave on the disk: the files of this session, and the folder shared with a remote desktop. Both
// are shown live.
class FilesWidget : public QWidget
{
    Q_OBJECT

public:
    explicit FilesWidget(QWidget* parent = nullptr);

    void set_temp_dir(const std::filesystem::path& folder);
    void set_shared_folder(const std::optional<std::filesystem::path>& folder);
    void refresh_all();

protected:
    void changeEvent(QEvent* event) override;

private:
    void set_texts();
    void watch(); // what the sections show by now

    QLabel* title_;
    QToolButton* refresh_;
    FolderSection *temporary_, *shared_;
    QFileSystemWatcher watcher_;
    QTimer soon_; // many changes are one
};

}
