#pragma once

#include "editor/core/keys/key_texts.h"

#include <QWidget>

#include <map>

class QToolButton;

namespace tarvik::editor {

// A keyboard on the screen. The user picks one key, and with it one of each kind of modifier.
class KeyboardWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KeyboardWidget(QWidget* parent = nullptr);

    std::optional<KeyChain> current_key() const;
    void set_current_key(const std::optional<KeyChain>& keys);

Q_SIGNALS:
    void changed();

private:
    void pick(BaseKey key, bool is_picked);

    std::map<BaseKey, QToolButton*> buttons_;
    std::map<KeyGroup, BaseKey> picked_;
};

}
