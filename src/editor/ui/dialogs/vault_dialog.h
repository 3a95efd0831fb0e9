#pragma once

#include "ui_vault_dialog.h"

#include "editor/ui/dialogs/secret_dialog.h"
#include "editor/ui/dialogs/vault_files.h"

namespace tarvik::editor {

class StatusLabel;

// "Secure Vault": the secrets of one project. Reading and changing them goes on beside the window, because
// the desktop may ask the user to unlock its store first.
class VaultDialog : public QDialog, public Ui_VaultDialog
{
    Q_OBJECT

public:
    using Vault = SecretDialog::Vault;
    VaultDialog(Vault vault, std::string scenario_id, QWidget* parent = nullptr);

Q_SIGNALS:
    void secrets_changed();

private:
    void set_up_table();
    void set_up_buttons();
    void add_row(const VaultEntry& entry);
    QWidget* make_key_cell(const VaultEntry& entry);
    QWidget* make_value_cell(const VaultEntry& entry);
    QWidget* make_actions_cell(const VaultEntry& entry);

    enum class Focus
    {
        KEY,
        VALUE,
    };
    void edit(std::optional<VaultEntry> entry, Focus focus);
    void remove(const std::string& key);
    void export_entries();
    void import_entries();
    VaultFileTask file_task();

    void refresh_list();
    void on_changed();
    void show_entries(std::vector<VaultEntry> entries);
    void show_busy(bool is_busy);
    void show_failure(std::exception_ptr failure);

    const Vault vault_;
    const std::string scenario_id_;
    std::vector<VaultEntry> entries_; // one for each row
    StatusLabel* problem_;
    Background working_;
};

}
