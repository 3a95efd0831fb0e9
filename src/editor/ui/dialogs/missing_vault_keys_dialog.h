#pragma once

#include "editor/ui/dialogs/vault_files.h"

#include <QDialog>

class QDialogButtonBox;

namespace tarvik::editor {

class StatusLabel;

// A project names secrets that this machine's vault lacks: they come from a file, or the user types them in.
class MissingVaultKeysDialog : public QDialog
{
    Q_OBJECT

public:
    using Vault = std::shared_ptr<VaultManager>;
    MissingVaultKeysDialog(std::vector<std::string> missing_keys, Vault vault, std::string scenario_id,
                           QWidget* parent = nullptr);

Q_SIGNALS:
    void vault_changed();

private:
    void import_entries();
    void create_empty();
    void open_vault_dialog_for(bool has_new_keys);
    void show_busy(bool is_busy);
    void show_failure(std::exception_ptr failure);

    const std::vector<std::string> missing_keys_;
    const Vault vault_;
    const std::string scenario_id_;
    StatusLabel* problem_;
    QPushButton *import_, *create_;
    Background working_;
};

}
