#include "editor/ui/window/project_view.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/ui/look/initial_picture.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

#include <QEvent>
#include <QStyledItemDelegate>

namespace tarvik::editor {

namespace {

constexpr QSize HEADING_ICON(24, 24);

// Rows as wide as their list, which cuts what is too long for them where it was told to.
class FittingRows final : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        return {0, QStyledItemDelegate::sizeHint(option, index).height()};
    }
};

}

ProjectView::ProjectView(QWidget* parent) : QWidget(parent)
{
    setupUi(this);
    apply_themed_icons(
        {{refresh_button, Rc_IconsPaths::REPEAT}, {open_project_button, Rc_IconsPaths::FILE_ZIPPER}});
    show_heading_icons();
    recent_files_list->setItemDelegate(new FittingRows(recent_files_list));
    recent_files_list->setTextElideMode(Qt::ElideLeft); // a path ends with the project's name
    on(recent_files_list, &QListWidget::itemActivated, this,
       [this](QListWidgetItem* item) { Q_EMIT load_file(item->text()); });
    on(open_project_button, &QAbstractButton::clicked, this, &ProjectView::open_project);
    on(new_project_button, &QAbstractButton::clicked, this, &ProjectView::create_project);
    on(refresh_button, &QAbstractButton::clicked, this, &ProjectView::reload_recent_files);
}

void ProjectView::set_config(const AppConfig& config)
{
    config_ = &config;
    on(config_, &AppConfig::config_data_changed, this, [this](int changed) {
        if (changed & changes::RECENT_FILES)
            reload_recent_files();
    });
    reload_recent_files();
}

void ProjectView::reload_recent_files()
{
    recent_files_list->clear();
    for (const std::string& file : config_->data().recent_files) {
        const QString path = QString::fromStdString(file);
        (new QListWidgetItem(generate_image_with_initial_core(path), path, recent_files_list))
            ->setToolTip(path);
    }
}

void ProjectView::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslateUi(this);
    if (event->type() == QEvent::PaletteChange)
        show_heading_icons();
    QWidget::changeEvent(event);
}

void ProjectView::show_heading_icons()
{
    recent_files_icon->setPixmap(get_themed_icon(Rc_IconsPaths::HISTORY2).pixmap(HEADING_ICON));
    file_description_icon->setPixmap(get_themed_icon(Rc_IconsPaths::INFO_CIRCLE).pixmap(HEADING_ICON));
}

}

#include "moc_project_view.cpp"
