#pragma once

#include "ui_notification_list_widget.h"

#include <QWidget>

// What a run had to report.
class NotificationListWidget : public QWidget, public Ui_NotificationListWidget
{
    Q_OBJECT

public:
    explicit NotificationListWidget(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
