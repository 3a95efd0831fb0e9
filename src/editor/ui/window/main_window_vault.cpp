#include "editor/ui/dialogs/missing_vault_keys_dialog.h"
#include "editor/ui/dialogs/secrets_of_run_dialog.h"
#include "editor/ui/dialogs/vault_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

void MainWindow::open_vault()
{
    auto* dialog = new VaultDialog(secrets_.vault(), project().scenario.id, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(dialog, &VaultDialog::secrets_changed, &secrets_, &ProjectSecrets::read);
    dialog->open();
}

// A project from another machine comes without its secrets. Only when they are there is it time for a robot.
void MainWindow::ask_for_missing_secrets()
{
    std::vector<std::string> missing = secrets_.missing();
    if (missing.empty())
        return prompt_open_robot();
    auto* dialog =
        new MissingVaultKeysDialog(std::move(missing), secrets_.vault(), project().scenario.id, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(dialog, &MissingVaultKeysDialog::vault_changed, &secrets_, &ProjectSecrets::read);
    on(dialog, &QDialog::finished, this, &MainWindow::prompt_open_robot);
    dialog->open();
}

// The run looks again when the vault has what was typed here, and its variables with it.
void MainWindow::ask_for_secrets_of_run(int request, const Value& missing)
{
    auto* dialog = new SecretsOfRunDialog(missing, secrets_.vault(), project().scenario.id, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(&run_, &RunSession::ended, dialog, &QDialog::close);
    on(dialog, &SecretsOfRunDialog::vault_changed, &secrets_, &ProjectSecrets::read);
    on(dialog, &QDialog::finished, this, [this, request](int result) {
        secrets_.when_read([this, request, result] {
            if (!run_.is_running())
                return;
            leave_keys_to_robot();
            run_.answer(request, result == QDialog::Accepted);
        });
    });
    dialog->show(); // beside the window, in which the run can be stopped
}

}
