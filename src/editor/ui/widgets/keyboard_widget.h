#pragma once

#include <QWidget>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/keys/key_texts.h"

#include <map>
#endif

class QToolButton;

// A keyboard on the screen. The user picks one key, and with it one of each kind of modifier.
class KeyboardWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KeyboardWidget(QWidget* parent = nullptr);

    std::optional<tarvik::KeyChain> current_key() const;
    void set_current_key(const std::optional<tarvik::KeyChain>& keys);

Q_SIGNALS:
    void changed();

private:
    void pick(tarvik::BaseKey key, bool is_picked);

    std::map<tarvik::BaseKey, QToolButton*> buttons_;
    std::map<tarvik::editor::KeyGroup, tarvik::BaseKey> picked_;
};
