#include "editor/core/log/editor_log.h"
#include "editor/core/values/primitive.h"
#include "editor/ui/dialogs/missing_vault_keys_dialog.h"
#include "editor/ui/dialogs/vault_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

// The desktop's password store may ask the user to unlock it, so nobody waits for it here. `former` is the
// vault of the project that this one was saved from: its secrets come along.
void MainWindow::load_project_vault(const std::shared_ptr<VaultManager>& former)
{
    struct Loaded
    {
        std::shared_ptr<VaultManager> vault;
        std::vector<std::string> keys;
    };
    const Scenario& scenario = project().scenario;
    std::shared_ptr<VaultManager>& vault = vaults_[scenario.id];
    if (!vault)
        vault = std::make_shared<VaultManager>(credentials_, GLOBAL_VAULT + ":" + scenario.id);
    if (!former && vault_manager_ != vault)
        vault_keys_.clear(); // they are those of another project
    vault_manager_ = vault;
    set_current_secrets(vault.get());
    is_vault_read_ = false;
    loading_vault_.run(
        [store = credentials_, id = scenario.id, used = scenario.root->vault_keys(), former,
         secrets = project().new_secrets] {
            Loaded loaded{.vault = VaultManager::load(store, id, used)};
            for (const auto& [key, secret] : secrets)
                if (!loaded.vault->exists(key))
                    loaded.vault->keep(key, secret);
            if (former)
                former->copy_to(*loaded.vault);
            loaded.keys = loaded.vault->export_keys();
            return loaded;
        },
        [this](Loaded loaded) {
            for (const std::string& key : vault_keys_)
                if (std::ranges::find(loaded.keys, key) == loaded.keys.end())
                    delete_variable(QString::fromStdString(key));
            vault_keys_ = std::move(loaded.keys);
            is_vault_read_ = true;
            project_manager_.forget_new_secrets();
            update_default_variables(false);
            if (asks_for_secrets_)
                ask_for_missing_secrets();
            run_scheduled_when_ready();
        },
        [this, former](std::exception_ptr failure) {
            run_scheduled_when_ready();
            if (std::exchange(asks_for_secrets_, false))
                prompt_open_robot();
            if ((former && !vault_keys_.empty()) || !project().new_secrets.empty())
                return process_exception(failure);
            try {
                std::rethrow_exception(failure);
            } catch (const std::exception& error) {
                get_editor_logger("main").warning(std::string("The project's vault can't be read: ") +
                                                  error.what());
            }
        });
}

void MainWindow::open_vault()
{
    auto* dialog = new VaultDialog(vault_manager_, project().scenario.id, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(dialog, &VaultDialog::secrets_changed, this, [this] { load_project_vault(); });
    dialog->open();
}

// A project from another machine comes without its secrets. Only when they are there is it time for a robot.
void MainWindow::ask_for_missing_secrets()
{
    asks_for_secrets_ = loading_vault_.is_running();
    if (asks_for_secrets_)
        return; // the vault tells when it is read
    std::vector<std::string> missing;
    for (const std::string& key : project().scenario.root->vault_keys())
        if (!key.starts_with(values::HIDDEN_TEXT_KEY) &&
            std::ranges::find(vault_keys_, key) == vault_keys_.end())
            missing.push_back(key);
    if (missing.empty() || !is_vault_read_)
        return prompt_open_robot();
    auto* dialog =
        new MissingVaultKeysDialog(std::move(missing), vault_manager_, project().scenario.id, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(dialog, &MissingVaultKeysDialog::vault_changed, this, [this] { load_project_vault(); });
    on(dialog, &QDialog::finished, this, &MainWindow::prompt_open_robot);
    dialog->open();
}

}
