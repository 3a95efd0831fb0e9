/*
 * Shows one folder as a tree and lets the user open, copy the path of, or delete what is in it.
 * Listing and deleting each have a Background member of their own. set_path() and refresh() start
 * a listing, show() turns its result into rows and emits listed, and a finished deletion refreshes
 * again. Rows of entries carry their path as user data, which the double click and the menu read
 * back through path_of().
 */
#include "editor/ui/window/folder_section.h"

#include "editor/core/project/scenario_files.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/open_path.h"
#include "editor/ui/support/questions.h"
#include "tarvik/base/private_folder.h"

#include <QClipboard>
#include <QFileIconProvider>
#include <QGuiApplication>
#include <QHBoxLayout>
#include <QHeaderView>
#include <QLineEdit>
#include <QMenu>
#include <QStyle>
#include <QToolButton>
#include <QTreeWidget>

namespace tarvik::editor {

namespace {

QString translated(const char* text)
{
    return T("FilesWidget", text);
}

QToolButton* small_button(const QIcon& icon)
{
    auto* button = new QToolButton;
    button->setIcon(icon);
    button->setIconSize({16, 16});
    button->setAutoRaise(true);
    return button;
}

}

FolderSection::FolderSection(bool is_clearable, QWidget* parent)
    : QGroupBox(parent), path_(new QLineEdit), open_(small_button(style()->standardIcon(QStyle::SP_DirIcon))),
      tree_(new QTreeWidget), listing_(this), removing_(this)
{
    auto* row = new QHBoxLayout;
    path_->setReadOnly(true);
    row->addWidget(path_);
    row->addWidget(open_);
    // Without this button clear_ stays null, so each later use of it is checked.
    if (is_clearable)
        row->addWidget(clear_ = small_button(get_themed_icon(Rc_IconsPaths::DELETE)));
    auto* all = new QVBoxLayout(this);
    all->addLayout(row);
    all->addWidget(tree_);
    tree_->setHeaderHidden(true);
    tree_->setContextMenuPolicy(Qt::CustomContextMenu);

    on(open_, &QToolButton::clicked, this, &FolderSection::open_folder);
    if (clear_)
        on(clear_, &QToolButton::clicked, this, &FolderSection::clear);
    on(tree_, &QTreeWidget::customContextMenuRequested, this, &FolderSection::show_menu);
    on(tree_, &QTreeWidget::itemDoubleClicked, this, [](QTreeWidgetItem* item) {
        // The row of a note has no path; path_of() then gives an empty one and nothing is opened.
        if (const Path path = path_of(item); !path.empty())
            open_path(path);
    });
    set_path({});
}

void FolderSection::set_texts(const QString& title)
{
    setTitle(title);
    path_->setPlaceholderText(translated("Not configured"));
    open_->setToolTip(translated("Open folder in file explorer"));
    if (clear_)
        clear_->setToolTip(translated("Delete all files in this folder"));
}

void FolderSection::set_path(const std::optional<Path>& folder)
{
    // Rows of another folder go at once, while for the same folder the old ones stay visible until
    // the new listing arrives.
    if (folder_ != folder)
        tree_->clear();
    folder_ = folder;
    setEnabled(folder.has_value());
    path_->setText(folder ? QString::fromStdString(folder->string()) : QString());
    // Puts the cursor at the end without selecting, so that a path too long for the field shows
    // its last part.
    path_->end(false);
    refresh();
}

// Static and given the folder as an argument, so it touches no member while it works in the
// background. A folder that doesn't exist gives neither entries nor a note, an empty one gives a
// note, and a filesystem_error becomes one of two notes.
FolderSection::Listing FolderSection::read(const Path& folder)
{
    std::error_code ignored;
    if (!std::filesystem::exists(folder, ignored))
        return {};
    try {
        Listing listing{.entries = list_folder(folder)};
        if (listing.entries.empty())
            listing.note = "(empty)";
        return listing;
    } catch (const std::filesystem::filesystem_error& error) {
        const bool is_forbidden = error.code() == std::errc::permission_denied;
        return {.note = is_forbidden ? "[Permission denied]" : "[Folder not accessible]"};
    }
}

void FolderSection::refresh()
{
    if (!folder_) {
        // The result of a listing still under way must not reach show(), which reads folder_
        // without a check.
        listing_.drop();
        folders_.clear();
        return tree_->clear();
    }
    listing_.run([folder = *folder_] { return read(folder); },
                 [this](const Listing& listing) { show(listing); });
}

void FolderSection::show(const Listing& listing)
{
    tree_->clear();
    // The folder itself comes first, so that it is watched even while it is empty; add() appends
    // the folders below it.
    folders_ = {QString::fromStdString(folder_->string())};
    if (listing.note)
        new QTreeWidgetItem(tree_, {translated(listing.note)});
    for (const FolderEntry& entry : listing.entries)
        add(tree_->invisibleRootItem(), entry);
    // The rows are new after each listing, so ones that the user had collapsed are open again.
    tree_->expandAll();
    // Comes last, because listeners ask for folders(), which is complete only now.
    Q_EMIT listed();
}

// Goes down depth first: for a folder a with a folder b in it, folders_ grows by a, then a/b, and
// the row of b hangs below that of a.
void FolderSection::add(QTreeWidgetItem* parent, const FolderEntry& entry)
{
    const QString path = QString::fromStdString(entry.path.string());
    auto* item = new QTreeWidgetItem(parent);
    item->setText(0, QString::fromStdString(entry.path.filename().string() +
                                            (entry.size ? "  (" + size_text(*entry.size) + ")" : "")));
    item->setIcon(
        0, QFileIconProvider().icon(entry.is_folder ? QFileIconProvider::Folder : QFileIconProvider::File));
    item->setData(0, Qt::UserRole, path);
    // Qt renders a tool tip that looks like HTML as rich text, so a name containing tags is
    // escaped.
    item->setToolTip(0, path.toHtmlEscaped());
    if (entry.is_folder)
        folders_.push_back(path);
    for (const FolderEntry& inner : entry.inside)
        add(item, inner);
}

QStringList FolderSection::folders() const
{
    return folders_;
}

// A null item, as from a click beside the rows, gives an empty path, and so does a row without
// user data.
FolderSection::Path FolderSection::path_of(const QTreeWidgetItem* item)
{
    return item ? item->data(0, Qt::UserRole).toString().toStdString() : std::string();
}

// Needs a folder to be set. The button can't be clicked without one, since set_path() disables the
// whole section then.
void FolderSection::open_folder()
{
    create_private_folder(*folder_);
    open_path(*folder_);
}

void FolderSection::clear()
{
    if (!folder_ || !std::filesystem::exists(*folder_))
        return;
    const QString text = fill(translated("Are you sure you want to delete all files in '{}'?"),
                              {folder_->filename().string()});
    // The work holds its own copy of the path, so it doesn't depend on folder_ once it has
    // started.
    if (questions().ask(this, {.title = translated("Clear folder"), .text = text}) == QMessageBox::Yes)
        removing_.run([folder = *folder_] { clear_dir_contents(folder); }, [this] { refresh(); });
}

void FolderSection::show_menu(const QPoint& place)
{
    const Path path = path_of(tree_->itemAt(place));
    if (path.empty())
        return;
    QMenu menu(this);
    // The actions hold the path and not the row, because a refresh while the menu is open deletes
    // the rows.
    on(menu.addAction(translated("Open")), &QAction::triggered, this, [path] { open_path(path); });
    on(menu.addAction(translated("Copy path")), &QAction::triggered, this,
       [path] { QGuiApplication::clipboard()->setText(QString::fromStdString(path.string())); });
    menu.addSeparator();
    on(menu.addAction(translated("Delete")), &QAction::triggered, this, [this, path] { remove(path); });
    // The place is relative to the viewport and not to the tree, so it is mapped from there.
    menu.exec(tree_->viewport()->mapToGlobal(place));
}

void FolderSection::remove(const Path& path)
{
    // Looks at a link itself. Plain exists(path) would follow it, and a link whose target is gone
    // could not be deleted.
    if (!std::filesystem::exists(std::filesystem::symlink_status(path)))
        return;
    const QString text =
        fill(translated("Are you sure you want to delete '{}'?"), {path.filename().string()});
    if (questions().ask(this, {.title = translated("Delete item"), .text = text}) != QMessageBox::Yes)
        return;
    // The error is caught within the work and returned as text; an empty string means success.
    auto work = [path]() -> std::string { // why it failed
        try {
            std::filesystem::remove_all(path); // of a link only the link
            return {};
        } catch (const std::filesystem::filesystem_error& error) {
            return error.code().message();
        }
    };
    removing_.run(work, [this](const std::string& failure) {
        // Also needed after a failure, since remove_all may have deleted a part before it stopped.
        refresh();
        if (!failure.empty())
            tell(this, translated("Error"), fill(translated("Failed to delete item: {}"), {failure}),
                 QMessageBox::Critical);
    });
}

}

#include "moc_folder_section.cpp"
