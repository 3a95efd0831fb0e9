#pragma once

#include "editor/ui/dialogs/vault_files.h"

#include <QDialog>

class QLineEdit;

namespace tarvik::editor {

class StatusLabel;

// A run needs secrets that this machine lacks. What the user types goes into the vault.
class SecretsOfRunDialog : public QDialog
{
    Q_OBJECT

public:
    using Vault = std::shared_ptr<VaultManager>;
    // `missing` as the run describes it.
    SecretsOfRunDialog(const Value& missing, Vault vault, std::string scenario_id, QWidget* parent = nullptr);

Q_SIGNALS:
    void vault_changed();

private:
    void keep();
    void open_vault();

    const Vault vault_;
    const std::string scenario_id_;
    std::vector<std::pair<std::string, QLineEdit*>> lines_; // by keys
    StatusLabel* problem_;
    Background keeping_;
};

}
