#include "editor/ui/widgets/keyboard_dialog.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/keyboard_widget.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QPushButton>
#include <QToolButton>
#include <QVBoxLayout>

namespace tarvik::editor {

using enum BaseKey;

namespace {

const KeyChain OFTEN_USED_SHORTCUTS[]{
    {LEFT_ALT, F4},
    {LEFT_CONTROL, KEY_A},
    {LEFT_CONTROL, KEY_C},
    {LEFT_CONTROL, KEY_V},
    {LEFT_CONTROL, LEFT_ALT, DELETE},
    {LEFT_WINDOW, KEY_R},
    {LEFT_WINDOW, UP_ARROW},
    {LEFT_CONTROL, F4},
    {LEFT_ALT, TAB},
    {LEFT_CONTROL, TAB},
};

QString shown(const std::optional<KeyChain>& keys)
{
    return QString::fromStdString(get_key_text(keys, true));
}

}

KeyboardDialog::KeyboardDialog(QWidget* parent) : QDialog(parent), keyboard_(new KeyboardWidget)
{
    setWindowTitle(T("KeyboardDialog", "Select key combination"));
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(T("KeyboardDialog", "Often used key combinations:")));
    layout->addWidget(create_often_used());
    layout->addSpacing(8);
    layout->addWidget(new QLabel(T("KeyboardDialog", "Select keys:")));
    layout->addWidget(keyboard_);
    layout->addSpacing(8);
    layout->addLayout(create_bottom());
    layout->setSizeConstraint(QLayout::SetFixedSize);
}

QWidget* KeyboardDialog::create_often_used()
{
    auto* row = new QWidget;
    auto* layout = new QHBoxLayout(row);
    layout->setContentsMargins({});
    for (const KeyChain& keys : OFTEN_USED_SHORTCUTS) {
        auto* button = new QToolButton;
        button->setText(shown(keys));
        layout->addWidget(button);
        on(button, &QToolButton::clicked, this, [this, keys] {
            keyboard_->set_current_key(keys);
            accept();
        });
    }
    layout->addStretch();
    return row;
}

QLayout* KeyboardDialog::create_bottom()
{
    auto* title = new QLabel("<b>" + T("KeyboardDialog", "Current key combination:") + "</b>");
    auto* current = new QLabel;
    auto* clear = new QToolButton;
    clear->setText(T("KeyboardDialog", "Clear"));
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    auto* layout = new QHBoxLayout;
    layout->addWidget(title);
    layout->addWidget(current);
    layout->addWidget(clear);
    layout->addStretch();
    layout->addWidget(buttons);

    on(clear, &QToolButton::clicked, this, [this] { keyboard_->set_current_key({}); });
    on(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    on(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    auto show_current = [=, this] {
        const auto keys = keyboard_->current_key();
        current->setText(shown(keys));
        for (QWidget* widget : std::initializer_list<QWidget*>{title, clear})
            widget->setVisible(keys.has_value());
        QPushButton* ok = buttons->button(QDialogButtonBox::Ok);
        ok->setEnabled(keys.has_value());
        if (keys)
            ok->setFocus(); // Enter takes them over
    };
    on(keyboard_, &KeyboardWidget::changed, this, show_current);
    show_current();
    return layout;
}

std::optional<KeyChain> KeyboardDialog::selected_key() const
{
    return keyboard_->current_key();
}

}

#include "moc_keyboard_dialog.cpp"
