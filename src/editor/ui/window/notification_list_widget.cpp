#include "editor/ui/window/notification_list_widget.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

#include <QEvent>
#include <QHeaderView>
#include <QTreeWidget>

#include <algorithm>

namespace tarvik::editor {

namespace {

struct Look
{
    const char *type, *label;
    QLatin1StringView icon;
    const char* color; // null = that of all texts
};

const Look& look_of(const std::string& type)
{
    static const Look LOOKS[]{{"info", "Info", Rc_IconsPaths::INFO_CIRCLE, nullptr},
                              {"inactive", "Inactive", Rc_IconsPaths::INFO_CIRCLE, "#808080"},
                              {"success", "Success", Rc_IconsPaths::STATUS_SUCCESS, nullptr},
                              {"warning", "Warning", Rc_IconsPaths::WARNING, "#cc8400"},
                              {"error", "Error", Rc_IconsPaths::DIALOG_ERROR_SYMBOLIC, "#d9534f"}};
    const Look* found = std::ranges::find(LOOKS, type, &Look::type);
    return found == std::end(LOOKS) ? LOOKS[0] : *found;
}

QString section_title(const std::vector<const Notification*>& messages)
{
    auto titled =
        std::ranges::find_if(messages, [](const Notification* one) { return !one->section_title.empty(); });
    return QString::fromStdString(titled == messages.end() ? messages.front()->block_id
                                                           : (*titled)->section_title);
}

}

NotificationListWidget::NotificationListWidget(QWidget* parent)
    : QWidget(parent), tree_(new QTreeWidget), preview_(new QToolButton)
{
    setupUi(this);
    apply_themed_icons({{preview_, Rc_IconsPaths::INFO_CIRCLE}, {btn_clear, Rc_IconsPaths::RUBBER}});
    preview_->setIconSize(btn_clear->iconSize());
    preview_->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    auto* header = static_cast<QHBoxLayout*>(header_widget->layout());
    header->insertWidget(header->indexOf(btn_clear), preview_);
    header->insertSpacing(header->indexOf(btn_clear), 8);

    delete verticalLayout->replaceWidget(table_widget, tree_);
    table_widget->hide(); // the form translates it with each change of the language
    setTabOrder(preview_, btn_clear);
    tree_->setColumnCount(2);
    tree_->setIconSize({16, 16});
    tree_->setUniformRowHeights(true);
    tree_->header()->setSectionResizeMode(0, QHeaderView::ResizeToContents);
    set_texts();

    on(btn_clear, &QToolButton::clicked, this, &NotificationListWidget::clear_notification_signal);
    on(preview_, &QToolButton::clicked, this, &NotificationListWidget::preview_report_signal);
}

void NotificationListWidget::set_texts()
{
    preview_->setText(T("NotificationListWidget", "Preview Report"));
    preview_->setToolTip(T("NotificationListWidget", "Render the notification list as HTML email report"));
    tree_->setHeaderLabels({T("NotificationListWidget", "Type"), T("NotificationListWidget", "Message")});
}

void NotificationListWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        retranslateUi(this);
        set_texts();
    }
    QWidget::changeEvent(event);
}

void NotificationListWidget::update_notifications(std::vector<Notification> notifications)
{
    if (notifications == notifications_)
        return;
    notifications_ = std::move(notifications);
    fill();
}

void NotificationListWidget::fill()
{
    tree_->clear();
    std::vector<std::vector<const Notification*>> sections;
    for (const Notification& one : notifications_) {
        if (one.block_id.empty()) {
            add_row(tree_->invisibleRootItem(), one);
            continue;
        }
        auto section = std::ranges::find_if(
            sections, [&](const auto& known) { return known.front()->block_id == one.block_id; });
        (section == sections.end() ? sections.emplace_back() : *section).push_back(&one);
    }
    for (const auto& messages : sections) {
        auto* section = new QTreeWidgetItem(tree_);
        section->setText(0, QString("%1   (%2)").arg(section_title(messages)).arg(messages.size()));
        section->setFlags(Qt::ItemIsEnabled);
        section->setFirstColumnSpanned(true);
        QFont bold = tree_->font();
        bold.setBold(true);
        section->setFont(0, bold);
        for (const Notification* message : messages)
            add_row(section, *message);
        section->setExpanded(true);
    }
    tree_->scrollToBottom();
}

void NotificationListWidget::add_row(QTreeWidgetItem* parent, const Notification& notification)
{
    const Look& look = look_of(notification.type);
    auto* row = new QTreeWidgetItem(parent);
    row->setIcon(0, get_state_icon(look.icon));
    row->setText(0, notification.title.empty() ? look.label : QString::fromStdString(notification.title));
    row->setText(1, QString::fromStdString(notification.message));
    row->setToolTip(1, row->text(1).toHtmlEscaped());
    if (look.color)
        for (int column : {0, 1})
            row->setForeground(column, QColor(look.color));
}

}

#include "moc_notification_list_widget.cpp"
