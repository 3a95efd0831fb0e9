#pragma once

#include <QMenu>

#include <chrono>

class QDoubleSpinBox;
class QLabel;
class QSpinBox;

namespace tarvik::editor {

// How the tab of the scenario in words works, for as long as the window is open.
class PromptSettingsMenu : public QMenu
{
    Q_OBJECT

public:
    explicit PromptSettingsMenu(QWidget* parent = nullptr);

    bool shows_details() const { return details_->isChecked(); }
    bool shows_context() const { return context_->isChecked(); }
    bool is_automatic() const { return automatic_->isChecked(); }
    std::chrono::milliseconds delay() const; // before something happens by itself
    std::size_t context_limit() const;       // blocks on both sides of a change; 0: all

Q_SIGNALS:
    void changed();

protected:
    void changeEvent(QEvent* event) override;

private:
    QAction* add_toggle();
    QLabel* add_row(QWidget* control);
    void set_texts();

    QAction *const details_, *const focus_, *const context_, *const automatic_;
    QSpinBox* const limit_;
    QDoubleSpinBox* const delay_;
    QLabel *limit_label_, *delay_label_;
};

}
