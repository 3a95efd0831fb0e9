/*
 * Builds a panel with two folder sections, one for temporary files and one for a shared folder,
 * and keeps both in step with the disk. When a section has finished a listing it emits listed, and
 * watch() then points the file system watcher at the folders now shown. A change in one of them
 * starts a short timer, whose timeout makes both sections list again.
 */
#include "editor/ui/window/files_widget.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/folder_section.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QLabel>
#include <QScrollArea>
#include <QSplitter>
#include <QToolButton>

namespace tarvik::editor {

FilesWidget::FilesWidget(QWidget* parent) : QWidget(parent), title_(new QLabel), refresh_(new QToolButton)
{
    refresh_->setIcon(get_themed_icon(Rc_IconsPaths::RELOAD));
    refresh_->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    auto* header = new QHBoxLayout;
    header->addWidget(title_);
    header->addStretch();
    header->addWidget(refresh_);

    auto* sections = new QSplitter(Qt::Vertical);
    sections->setChildrenCollapsible(false);
    sections->addWidget(temporary_ = new FolderSection(true, sections));
    sections->addWidget(shared_ = new FolderSection(false, sections));
    auto* all = new QVBoxLayout(this);
    all->addLayout(header);
    auto* area = new QScrollArea; // so that the panel may be lower than both
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(sections);
    all->addWidget(area);
    set_texts();

    constexpr int SOON = 200; // ms
    soon_.setSingleShot(true);
    soon_.setInterval(SOON);
    on(&soon_, &QTimer::timeout, this, &FilesWidget::refresh_all);
    on(refresh_, &QToolButton::clicked, this, &FilesWidget::refresh_all);
    // Starting a running timer begins its 200 ms anew: changes at 0, 50 and 120 ms give one
    // refresh at about 320 ms.
    on(&watcher_, &QFileSystemWatcher::directoryChanged, &soon_, [this] { soon_.start(); });
    for (FolderSection* section : {temporary_, shared_})
        on(section, &FolderSection::listed, this, &FilesWidget::watch);
}

void FilesWidget::set_texts()
{
    title_->setText(T("FilesWidget", "Files"));
    refresh_->setText(T("FilesWidget", "Refresh"));
    refresh_->setToolTip(T("FilesWidget", "Refresh"));
    temporary_->set_texts(T("FilesWidget", "Temp (this session)"));
    shared_->set_texts(T("FilesWidget", "Shared folder (RDP)"));
}

void FilesWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        set_texts();
    QWidget::changeEvent(event);
}

void FilesWidget::set_temp_dir(const std::filesystem::path& folder)
{
    temporary_->set_path(folder);
}

void FilesWidget::set_shared_folder(const std::optional<std::filesystem::path>& folder)
{
    shared_->set_path(folder);
    // Without a folder the section emits no listed, so the directories it showed before would stay
    // watched if this call were left out.
    watch();
}

void FilesWidget::refresh_all()
{
    temporary_->refresh();
    shared_->refresh();
}

void FilesWidget::watch()
{
    // With A and B watched and B and C wanted, B is struck from gone, A stays in it to be removed,
    // and C goes into added. B is thus watched without a break.
    const QStringList wanted = temporary_->folders() + shared_->folders();
    QStringList gone = watcher_.directories(), added;
    for (const QString& folder : wanted)
        if (gone.removeAll(folder) == 0)
            added.push_back(folder);
    // Qt prints a warning when it gets an empty list of paths.
    if (!gone.empty())
        watcher_.removePaths(gone);
    if (!added.empty())
        watcher_.addPaths(added);
}

}

#include "moc_files_widget.cpp"
