#pragma once

#include "tarvik/constants/keys.h"

#include <QObject>
#include <QPoint>

#include <optional>
#include <set>

class QGraphicsSceneMouseEvent;
class QKeyEvent;

// What the user does in the main window while it controls the robot. A filter is made with the object that it
// watches, and lives as long.
namespace tarvik::editor {

std::optional<BaseKey> key_of(const QKeyEvent& event); // nothing for one that robots don't have

// The keys that are pressed in a window, before its widgets and shortcuts get them. Only a field for texts
// keeps its keys.
class KeyPressFilter final : public QObject
{
    Q_OBJECT

public:
    explicit KeyPressFilter(QWidget* window);

    void set_enable(bool enable);

Q_SIGNALS:
    void key_press_event(tarvik::BaseKey key);
    void key_release_event(tarvik::BaseKey key); // for each key that was pressed, wherever it is let go
    void text_event(const QString& text); // of a key that has another meaning here than on robots' keyboards

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void press(const QKeyEvent& event);
    void type(const QString& text);
    void release_all();

    const QWidget* const window_;
    bool enable_ = false;
    std::set<BaseKey> pressed_;
};

// Clicks and drags on a scene that shows the robot's screen, in pixels of that screen.
class MousePressFilter final : public QObject
{
    Q_OBJECT

public:
    explicit MousePressFilter(QObject* watched);

    void set_enable(bool enable);

Q_SIGNALS:
    void mouse_click_event(Qt::MouseButton button, bool press, QPoint place); // the left or the right one
    void mouse_move_event(QPoint place);                                      // while the left button is held

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    bool take(const QGraphicsSceneMouseEvent& event); // false when it is none for the robot

    bool enable_ = true;
    bool is_left_pressed_ = false;
};

// Keeps the choices and numbers of all windows from changing when the wheel only moves the page under the
// mouse: they take it once they have the focus.
class WheelFilter final : public QObject
{
public:
    WheelFilter();

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
};

// Keeps tool buttons from lighting up because a dialog over them closes, which looks as if they were switched
// on. They do so once the mouse moves there.
class HoverFilter final : public QObject
{
public:
    HoverFilter();

private:
    bool eventFilter(QObject* watched, QEvent* event) override;

    QPoint closed_at_;
};

class FocusEventFilter final : public QObject
{
    Q_OBJECT

public:
    explicit FocusEventFilter(QObject* watched);

Q_SIGNALS:
    void focus_in();
    void focus_out();

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
};

}
