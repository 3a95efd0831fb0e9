#pragma once

#include "tarvik/constants/keys.h"

#include <QLineEdit>

#include <map>
#include <optional>

namespace tarvik::editor {

// Takes the keys that the user presses, instead of what they would write.
class KeyEdit : public QLineEdit
{
    Q_OBJECT

public:
    explicit KeyEdit(QWidget* parent = nullptr);

    const std::optional<KeyChain>& current_key() const { return current_key_; }
    void set_current_key(std::optional<KeyChain> keys);

Q_SIGNALS:
    void key_combination_changed();

protected:
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    bool focusNextPrevChild(bool next) override;
    void mousePressEvent(QMouseEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    QString text_of_key() const;

    std::optional<KeyChain> current_key_;
    // Those that are held down. Of the left and the right one, the last counts.
    std::map<int, BaseKey> modifiers_;
    bool was_clicked_ = false; // since it has the focus
};

}
