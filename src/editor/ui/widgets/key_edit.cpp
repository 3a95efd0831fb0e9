#include "editor/ui/widgets/key_edit.h"

#include "editor/core/keys/key_texts.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/event_filters.h"

#include <QKeyEvent>

namespace tarvik::editor {

KeyEdit::KeyEdit(QWidget* parent) : QLineEdit(parent)
{
    setContextMenuPolicy(Qt::NoContextMenu);
    setPlaceholderText(T("KeyEdit", "Push key combination"));
    setClearButtonEnabled(true);
    setAttribute(Qt::WA_InputMethodEnabled, false); // it would keep the keys for itself
    on(this, &QLineEdit::textChanged, this, [this](const QString& text) {
        if (text.isEmpty() && current_key_) // by the clear button
            set_current_key({});
        else if (text != text_of_key()) // pasted or dropped
            setText(text_of_key());
    });
}

QString KeyEdit::text_of_key() const
{
    return QString::fromStdString(get_key_text(current_key_));
}

void KeyEdit::set_current_key(std::optional<KeyChain> keys)
{
    current_key_ = std::move(keys);
    setText(text_of_key());
    Q_EMIT key_combination_changed();
}

bool KeyEdit::event(QEvent* event)
{
    if (event->type() == QEvent::ShortcutOverride) {
        event->accept(); // no shortcut of a window, but the next key
        return true;
    }
    return QLineEdit::event(event);
}

void KeyEdit::keyPressEvent(QKeyEvent* event)
{
    const auto key = key_of(*event);
    if (!key)
        return;
    if (const KeyGroup group = key_group(*key); group != KeyGroup::other) {
        modifiers_.insert_or_assign(static_cast<int>(group), *key);
        return;
    }
    std::vector<BaseKey> keys{*key};
    for (const auto& [group, modifier] : modifiers_)
        keys.push_back(modifier);
    set_current_key(join_key_combination(sort_key_combo(std::move(keys))));
}

void KeyEdit::keyReleaseEvent(QKeyEvent* event)
{
    if (const auto key = key_of(*event))
        modifiers_.erase(static_cast<int>(key_group(*key)));
}

// Who clicked into the empty field and presses Tab means that key. Otherwise it leads on, as in other fields.
bool KeyEdit::focusNextPrevChild(bool next)
{
    return !(was_clicked_ && !current_key_) && QLineEdit::focusNextPrevChild(next);
}

void KeyEdit::mousePressEvent(QMouseEvent* event)
{
    was_clicked_ = true;
    QLineEdit::mousePressEvent(event);
}

void KeyEdit::focusOutEvent(QFocusEvent* event)
{
    was_clicked_ = false;
    modifiers_.clear(); // nobody tells when they are let go elsewhere
    QLineEdit::focusOutEvent(event);
}

}

#include "moc_key_edit.cpp"
