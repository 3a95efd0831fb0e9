/*
 * Declares a group box that shows one folder as a tree and can delete from it. set_path() chooses
 * the folder and starts a listing; once listed is emitted, folders() gives the directories that
 * are shown.
 */
#pragma once

#include "editor/core/project/folder_listing.h"
#include "editor/ui/support/background.h"

#include <QGroupBox>

class QLineEdit;
class QToolButton;
class QTreeWidget;
class QTreeWidgetItem;

namespace tarvik::editor {

// One folder with everything in it.
class FolderSection : public QGroupBox
{
    Q_OBJECT

public:
    using Path = std::filesystem::path;

    FolderSection(bool is_clearable, QWidget* parent);

    void set_path(const std::optional<Path>& folder);
    void refresh();
    void set_texts(const QString& title);
    QStringList folders() const; // that are shown, with itself

Q_SIGNALS:
    void listed();

private:
    struct Listing // what the background found
    {
        std::vector<FolderEntry> entries;
        // Points to a string literal, so it outlives the background work; show() translates it.
        const char* note = nullptr; // in place of entries
    };
    static Listing read(const Path& folder);

    void show(const Listing& listing);
    void add(QTreeWidgetItem* parent, const FolderEntry& entry);
    void open_folder();
    void clear();
    void show_menu(const QPoint& place);
    void remove(const Path& path);
    static Path path_of(const QTreeWidgetItem* item);

    // Empty while none is configured.
    std::optional<Path> folder_;
    QStringList folders_;
    QLineEdit* path_;
    QToolButton *open_, *clear_ = nullptr;
    QTreeWidget* tree_;
    Background listing_, removing_;
};

}
