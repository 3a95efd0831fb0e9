#include "editor/core/keys/key_texts.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/key_edit.h"
#include "editor/ui/widgets/keyboard_dialog.h"

#include <QHBoxLayout>
#include <QToolButton>

namespace tarvik::editor {

namespace {

// As values hold them: the names of the keys.
Value names_of(const std::optional<KeyChain>& keys)
{
    if (!keys)
        return nullptr;
    const std::vector<std::string> names = keys->names();
    return ValueList(names.begin(), names.end());
}

std::optional<KeyChain> keys_in(const Value& value)
{
    return chosen_keys(ParameterValue(values::keys(), value));
}

}

Control key_control(const Parameter&, ParameterWidgetContext&)
{
    auto* widget = new QWidget;
    auto* edit = new KeyEdit;
    auto* select = new QToolButton;
    select->setText(T("KeyShortcutWidget", "Select"));
    auto* layout = new QHBoxLayout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    layout->addWidget(edit);
    layout->addWidget(select);
    widget->setFocusProxy(edit);
    on(select, &QToolButton::clicked, widget, [=] {
        KeyboardDialog dialog(widget);
        if (dialog.exec() != QDialog::Accepted)
            return;
        edit->set_current_key(dialog.selected_key());
        edit->setFocus();
    });
    return {.widget = widget,
            .read = [=] { return names_of(edit->current_key()); },
            .write = [=](const Value& value) { edit->set_current_key(keys_in(value)); },
            .shows_nothing = true};
}

// Those that are held down during a click.
Control modifiers_control(const Parameter&, ParameterWidgetContext&)
{
    static constexpr std::pair<const char*, BaseKey> KEYS[]{
        {"Ctrl", BaseKey::LEFT_CONTROL}, {"Alt", BaseKey::LEFT_ALT}, {"Shift", BaseKey::LEFT_SHIFT}};
    auto* widget = new QWidget;
    auto* layout = new QHBoxLayout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(4);
    std::vector<std::pair<QToolButton*, BaseKey>> buttons;
    for (const auto& [text, key] : KEYS) {
        auto* button = new QToolButton;
        button->setText(text);
        button->setCheckable(true);
        layout->addWidget(button);
        buttons.emplace_back(button, key);
    }
    layout->addStretch();

    return {.widget = widget,
            .read =
                [=] {
                    std::vector<BaseKey> held;
                    for (const auto& [button, key] : buttons)
                        if (button->isChecked())
                            held.push_back(key);
                    return names_of(join_key_combination(held));
                },
            .write =
                [=](const Value& value) {
                    const auto keys = keys_in(value);
                    for (const auto& [button, key] : buttons)
                        button->setChecked(keys && std::ranges::count(*keys, key));
                },
            .shows_nothing = true};
}

}
