/*
 * Holds the settings of the prompt in a menu: four toggles, and below them two rows with a number
 * box each. The controls themselves are the only store, and the getters read them when called. A
 * toggle or a new context limit is reported through one common signal that doesn't say what
 * changed, so listeners ask for what they need. Texts are set apart from the building of the menu,
 * so that a change of language can set them again.
 */
#include "editor/ui/assistant/prompt_settings_menu.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/decimal_box.h"

#include <QEvent>
#include <QHBoxLayout>
#include <QLabel>
#include <QSpinBox>
#include <QWidgetAction>

namespace tarvik::editor {

PromptSettingsMenu::PromptSettingsMenu(QWidget* parent)
    : QMenu(parent), details_(add_toggle()), focus_(add_toggle()), context_(add_toggle()),
      automatic_(add_toggle()), limit_(new QSpinBox), delay_(new DecimalBox)
{
    setToolTipsVisible(true);
    focus_->setChecked(true);
    // 0 is the least value on purpose: the box shows a word for it instead of the number, and
    // context_limit() also gives 0 when the focus toggle is off.
    limit_->setRange(0, 50);
    limit_->setValue(3);
    delay_->setRange(0.5, 30);
    delay_->setSingleStep(0.5);
    delay_->setDecimals(1);
    delay_->setValue(2);
    // Auto mode starts unchecked, and `toggled` comes only with a change, so the first state has
    // to be set by hand.
    delay_->setEnabled(false);
    addSeparator();
    // Both labels must exist before set_texts() is called, as it writes to them.
    limit_label_ = add_row(limit_);
    delay_label_ = add_row(delay_);
    set_texts();

    on(automatic_, &QAction::toggled, delay_, &QWidget::setEnabled);
    on(limit_, &QSpinBox::valueChanged, this, &PromptSettingsMenu::changed);
}

QAction* PromptSettingsMenu::add_toggle()
{
    // The text stays empty until set_texts() fills it in, since the toggles are made while members
    // are still being initialised.
    QAction* toggle = addAction(QString());
    toggle->setCheckable(true);
    on(toggle, &QAction::toggled, this, &PromptSettingsMenu::changed);
    return toggle;
}

QLabel* PromptSettingsMenu::add_row(QWidget* control)
{
    auto* label = new QLabel;
    label->setStyleSheet(STYLE_TOOLBAR_LABEL);
    auto* row = new QWidget;
    auto* layout = new QHBoxLayout(row);
    layout->setContentsMargins(8, 2, 8, 2);
    layout->setSpacing(8);
    layout->addWidget(label, 1);
    layout->addWidget(control);
    // The action takes over the row, and with it the label and the control; the menu owns the
    // action.
    auto* entry = new QWidgetAction(this);
    entry->setDefaultWidget(row);
    addAction(entry);
    return label;
}

// clang-format off
void PromptSettingsMenu::set_texts()
{
    details_->setText(T("ScenarioPromptWidget", "Show details"));
    details_->setToolTip(T("ScenarioPromptWidget", "Render low-level technical detail under each action."));
    focus_->setText(T("ScenarioPromptWidget", "Auto-focus"));
    focus_->setToolTip(T("ScenarioPromptWidget", "Send only the changed sections to the AI instead of the whole scenario."));
    context_->setText(T("ScenarioPromptWidget", "Show context"));
    context_->setToolTip(T("ScenarioPromptWidget", "Highlight which actions are included in the AI context window."));
    automatic_->setText(T("ScenarioPromptWidget", "Auto mode"));
    automatic_->setToolTip(T("ScenarioPromptWidget", "Automatically sync and apply changes without clicking buttons."));
    limit_label_->setText(T("ScenarioPromptWidget", "Context:"));
    limit_->setSuffix(T("ScenarioPromptWidget", " actions"));
    // Qt shows this in place of the least value and without the suffix: in English 0 reads "All"
    // and 3 reads "3 actions".
    limit_->setSpecialValueText(T("ScenarioPromptWidget", "All"));
    delay_label_->setText(T("ScenarioPromptWidget", "Auto delay:"));
    delay_->setSuffix(T("ScenarioPromptWidget", " s"));
    delay_->setToolTip(T("ScenarioPromptWidget", "Delay before auto-sync triggers"));
}
// clang-format on

std::chrono::milliseconds PromptSettingsMenu::delay() const
{
    // The box counts in seconds: 2.5 becomes 2500 ms.
    return std::chrono::milliseconds(static_cast<int>(delay_->value() * 1000));
}

std::size_t PromptSettingsMenu::context_limit() const
{
    // The range of the box starts at 0, so the cast to an unsigned type can't wrap around.
    return focus_->isChecked() ? static_cast<std::size_t>(limit_->value()) : 0;
}

void PromptSettingsMenu::changeEvent(QEvent* event)
{
    // Only texts are replaced; checks and numbers stay as the user left them.
    if (event->type() == QEvent::LanguageChange)
        set_texts();
    QMenu::changeEvent(event);
}

}

#include "moc_prompt_settings_menu.cpp"
