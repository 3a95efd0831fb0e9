#include "editor/ui/dialogs/action_edit_dialog.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"

#include <QDialogButtonBox>
#include <QPushButton>
#include <QVBoxLayout>

using namespace tarvik::editor;

struct ActionEditWizard::Parts
{
    ActionEditData data;
    bool run_after_save = false;
};

ActionEditWizard::ActionEditWizard(ActionEditData data, QWidget* parent)
    : QDialog(parent), parts_(new Parts{std::move(data)})
{
    auto* buttons = new QDialogButtonBox(this);
    auto* save = buttons->addButton(T("ActionEditPage", "Save"), QDialogButtonBox::AcceptRole);
    auto* cancel = buttons->addButton(T("ActionEditPage", "Cancel"), QDialogButtonBox::RejectRole);
    on(save, &QPushButton::clicked, this, &QDialog::accept);
    on(cancel, &QPushButton::clicked, this, &QDialog::reject);
    if (parts_->data.action_model->type().can_auto_execute) {
        auto* execute =
            buttons->addButton(T("ActionEditPage", "Save and Execute"), QDialogButtonBox::AcceptRole);
        on(execute, &QPushButton::clicked, this, [this] {
            parts_->run_after_save = true;
            accept();
        });
    }
    auto* layout = new QVBoxLayout(this);
    layout->addStretch();
    layout->addWidget(buttons);
}

ActionEditWizard::~ActionEditWizard() = default;

bool ActionEditWizard::run_after_save() const
{
    return parts_->run_after_save;
}

#include "moc_action_edit_dialog.cpp"
