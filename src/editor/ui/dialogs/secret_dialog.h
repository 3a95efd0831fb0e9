#pragma once

#include "editor/core/vault/vault_manager.h"
#include "editor/ui/support/background.h"

#include <QDialog>

class QComboBox;
class QDialogButtonBox;
class QLineEdit;
class QScrollArea;
class QStackedWidget;

namespace tarvik::editor {

class EmailAccountForm;
class SecretField;
class StatusLabel;

// An entry of the vault as its dialogs show it.
struct VaultEntry
{
    std::string key;
    std::string type = PLAIN_ENTRY;
    Value value; // a text, or the fields of a mail account; null when there is none yet
};

// Adds an entry to the vault, or changes one. It stays open, with all that was typed, until the vault has it.
class SecretDialog : public QDialog
{
    Q_OBJECT

public:
    using Vault = std::shared_ptr<VaultManager>;
    SecretDialog(Vault vault, std::optional<VaultEntry> edited, QWidget* parent = nullptr);

    void accept() override;
    void focus_on_key();
    void focus_on_value();

private:
    struct Typed
    {
        std::string key, value, type;
    };
    void set_up_types();
    void show_page(int page);
    Typed read() const;
    bool is_complete(const Typed& typed);
    void store(const Typed& typed);
    void run(std::function<void()> work, std::function<void()> then);

    const Vault vault_;
    const std::optional<VaultEntry> edited_;
    QLineEdit* key_;
    QComboBox* type_;
    QStackedWidget* body_; // a page for each type
    SecretField* password_;
    QScrollArea* account_page_;
    EmailAccountForm* account_;
    StatusLabel* problem_;
    QDialogButtonBox* buttons_;
    Background storing_;
};

// "Password", "Email Account"; in capitals what this version doesn't know.
QString entry_type_label(const std::string& type);

}
