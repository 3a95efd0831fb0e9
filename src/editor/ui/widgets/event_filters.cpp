#include "editor/ui/widgets/event_filters.h"

#include "editor/core/keys/key_texts.h"
#include "editor/core/keys/native_keys.h"
#include "tarvik/base/errors.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QDialog>
#include <QGraphicsSceneMouseEvent>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTextEdit>
#include <QToolButton>

#include <utility>

namespace tarvik::editor {

std::optional<BaseKey> key_of(const QKeyEvent& event)
{
#ifdef Q_OS_MACOS
    const quint32 code = event.nativeVirtualKey();
#else
    const quint32 code = event.nativeScanCode();
#endif
    try {
        return get_key_from_native_code(static_cast<int>(code));
    } catch (const ValueError&) {
        return {};
    }
}

namespace {

bool has_focus_for_texts()
{
    const QWidget* focused = QApplication::focusWidget();
    const auto* box = qobject_cast<const QComboBox*>(focused);
    return qobject_cast<const QLineEdit*>(focused) || qobject_cast<const QTextEdit*>(focused) ||
           qobject_cast<const QPlainTextEdit*>(focused) || qobject_cast<const QAbstractSpinBox*>(focused) ||
           (box && box->isEditable());
}

// Robots know keys by their place on an American keyboard. Such as "ü" is another one there, or none.
bool is_own_text(const QKeyEvent& event, const std::optional<BaseKey>& key)
{
    const QString text = event.text();
    return !(event.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier)) &&
           !text.isEmpty() && text[0].isPrint() && text != " " &&
           !(key && text.compare(QString::fromStdString(get_key_text(*key, true)), Qt::CaseInsensitive) == 0);
}

}

KeyPressFilter::KeyPressFilter(QWidget* window) : QObject(window), window_(window)
{
    qApp->installEventFilter(this);
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, const QWidget* now) {
        if (!now || now->window() != window_ || has_focus_for_texts())
            release_all(); // nobody tells here when they are let go there
    });
}

void KeyPressFilter::set_enable(bool enable)
{
    enable_ = enable;
    release_all();
}

// The robot must not be left with a key that nobody holds.
void KeyPressFilter::release_all()
{
    for (BaseKey key : std::exchange(pressed_, {}))
        Q_EMIT key_release_event(key);
}

bool KeyPressFilter::eventFilter(QObject* watched, QEvent* event)
{
    const QEvent::Type type = event->type();
    if (!enable_ ||
        (type != QEvent::KeyPress && type != QEvent::KeyRelease && type != QEvent::ShortcutOverride))
        return false;
    const auto* widget = qobject_cast<const QWidget*>(watched);
    if (!widget || widget->window() != window_ || has_focus_for_texts())
        return false;
    const auto& key_event = static_cast<const QKeyEvent&>(*event);
    if (type == QEvent::ShortcutOverride)
        event->accept(); // then it comes as a key
    else if (type == QEvent::KeyPress)
        press(key_event);
    else if (const std::optional<BaseKey> key = key_of(key_event); key && pressed_.erase(*key))
        Q_EMIT key_release_event(*key);
    return true;
}

void KeyPressFilter::press(const QKeyEvent& event)
{
    const std::optional<BaseKey> key = key_of(event);
    if (is_own_text(event, key))
        return type(event.text());
    if (!key || event.key() == Qt::Key_AltGr) // which is a part of such a text
        return;
    pressed_.insert(*key);
    Q_EMIT key_press_event(*key);
}

// The text has its capitals already.
void KeyPressFilter::type(const QString& text)
{
    const std::set<BaseKey> held = pressed_;
    release_all();
    Q_EMIT text_event(text);
    for (BaseKey key : {BaseKey::LEFT_SHIFT, BaseKey::RIGHT_SHIFT})
        if (held.contains(key)) {
            pressed_.insert(key);
            Q_EMIT key_press_event(key);
        }
}

MousePressFilter::MousePressFilter(QObject* watched) : QObject(watched)
{
    watched->installEventFilter(this);
}

void MousePressFilter::set_enable(bool enable)
{
    enable_ = enable;
    is_left_pressed_ = false;
}

bool MousePressFilter::eventFilter(QObject*, QEvent* event)
{
    if (!enable_)
        return false;
    switch (event->type()) {
    case QEvent::GraphicsSceneMousePress:
    case QEvent::GraphicsSceneMouseDoubleClick:
    case QEvent::GraphicsSceneMouseRelease:
    case QEvent::GraphicsSceneMouseMove:
        if (!take(static_cast<const QGraphicsSceneMouseEvent&>(*event)))
            return false;
        break;
    case QEvent::GraphicsSceneContextMenu:
        break;
    default:
        return false;
    }
    event->accept(); // else the view takes a press for the start of a selection
    return true;
}

bool MousePressFilter::take(const QGraphicsSceneMouseEvent& event)
{
    const QPoint place(static_cast<int>(event.scenePos().x()), static_cast<int>(event.scenePos().y()));
    if (event.type() == QEvent::GraphicsSceneMouseMove) {
        if (is_left_pressed_)
            Q_EMIT mouse_move_event(place);
        return true;
    }
    if (event.button() != Qt::LeftButton && event.button() != Qt::RightButton)
        return false;
    const bool press = event.type() != QEvent::GraphicsSceneMouseRelease;
    if (event.button() == Qt::LeftButton)
        is_left_pressed_ = press;
    Q_EMIT mouse_click_event(event.button(), press, place);
    return true;
}

WheelFilter::WheelFilter()
{
    qApp->installEventFilter(this);
}

bool WheelFilter::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() != QEvent::Wheel && event->type() != QEvent::Polish)
        return false;
    auto* field = qobject_cast<QWidget*>(watched);
    if (!qobject_cast<QComboBox*>(watched) && !qobject_cast<QAbstractSpinBox*>(watched))
        return false;
    if (event->type() == QEvent::Polish) {
        if (field->focusPolicy() == Qt::WheelFocus) // the wheel itself would give it the focus
            field->setFocusPolicy(Qt::StrongFocus);
        return false;
    }
    if (field->hasFocus())
        return false;
    event->ignore(); // so that the page gets it
    return true;
}

HoverFilter::HoverFilter()
{
    qApp->installEventFilter(this);
}

bool HoverFilter::eventFilter(QObject* watched, QEvent* event)
{
    switch (event->type()) {
    case QEvent::Hide:
        if (qobject_cast<QDialog*>(watched))
            closed_at_ = QCursor::pos();
        return false;
    case QEvent::Enter:
        return qobject_cast<QToolButton*>(watched) && QCursor::pos() == closed_at_;
    case QEvent::HoverMove:
        if (auto* button = qobject_cast<QToolButton*>(watched); button && !button->underMouse()) {
            button->setAttribute(Qt::WA_UnderMouse);
            button->update();
        }
        return false;
    default:
        return false;
    }
}

FocusEventFilter::FocusEventFilter(QObject* watched) : QObject(watched)
{
    watched->installEventFilter(this);
}

bool FocusEventFilter::eventFilter(QObject*, QEvent* event)
{
    if (event->type() == QEvent::FocusIn)
        Q_EMIT focus_in();
    if (event->type() == QEvent::FocusOut)
        Q_EMIT focus_out();
    return false;
}

}

#include "moc_event_filters.cpp"
