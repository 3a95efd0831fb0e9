#include "editor/ui/dialogs/manual_dialog.h"

#include "editor/core/blocks/shortcuts.h"
#include "editor/core/texts/translation.h"

#include <QKeySequence>
#include <QLabel>

namespace tarvik::editor {

ManualDialog::ManualDialog(QWidget* parent) : QDialog(parent)
{
    setupUi(this);
    load_default_shortcuts();
}

void ManualDialog::load_default_shortcuts()
{
    for (const BlockShortcut& shortcut : ALL_ACTION_SHORTCUTS()) {
        const QString keys = QKeySequence(shortcut.keys).toString(QKeySequence::NativeText);
        const QString name = T("action_name", shortcut.action_class->name.c_str());
        formLayout->addRow(fill(T("Manual Dialog", "Create {} action"), {name}), new QLabel(keys));
    }
}

}

#include "moc_manual_dialog.cpp"
