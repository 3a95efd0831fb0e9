#pragma once

#include "ui_notification_list_widget.h"

#include "editor/core/run/notifications.h"

#include <QWidget>

class QTreeWidget;
class QTreeWidgetItem;

namespace tarvik::editor {

// What a run has to report, by the sections of its report.
class NotificationListWidget : public QWidget, public Ui_NotificationListWidget
{
    Q_OBJECT

public:
    explicit NotificationListWidget(QWidget* parent = nullptr);

    void update_notifications(std::vector<Notification> notifications);
    const std::vector<Notification>& notifications() const { return notifications_; }

Q_SIGNALS:
    void clear_notification_signal();
    void preview_report_signal();

protected:
    void changeEvent(QEvent* event) override;

private:
    void set_texts();
    void fill();
    void add_row(QTreeWidgetItem* parent, const Notification& notification);

    std::vector<Notification> notifications_;
    QTreeWidget* tree_;
    QToolButton* preview_;
};

}
