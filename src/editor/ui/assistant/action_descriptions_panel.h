#pragma once

#include "editor/core/assistant/records.h"

#include <QTimer>
#include <QWidget>

class QLabel;
class QPlainTextEdit;
class QPushButton;

namespace tarvik::editor {

// The description of one block, beside the cards. What the user edits there is told once they pause.
class ActionDescriptionsPanel : public QWidget
{
    Q_OBJECT

public:
    explicit ActionDescriptionsPanel(QWidget* parent = nullptr);

    // An edit of the block before is told first. What the user is typing for this one stays.
    void set_active_action(const Block& block, const ActionDescription& description,
                           const QString& number = "-");
    void tell_edit();                       // that was typed a moment ago, without the usual pause
    void set_sync_enabled(bool is_enabled); // not at first
    void set_read_only(bool is_read_only);
    void clear();

Q_SIGNALS:
    void description_changed(const std::string& uid, const QString& high, const QString& low);
    void sync_action_requested(const std::string& uid);

protected:
    void changeEvent(QEvent* event) override;

private:
    QWidget* make_header();
    QWidget* make_section();
    void set_texts();
    void set_low(const std::string& low);
    void commit();

    std::string uid_; // of the block; empty for none
    QString low_;     // of which the panel shows the beginning
    QWidget* section_;
    QLabel *heading_, *title_, *high_label_, *low_label_;
    QPushButton* sync_button_;
    QPlainTextEdit *high_edit_, *low_edit_;
    QTimer pause_;
};

}
