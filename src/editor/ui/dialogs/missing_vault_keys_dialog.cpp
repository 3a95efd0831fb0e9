#include "editor/ui/dialogs/missing_vault_keys_dialog.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/dialogs/vault_dialog.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/support/guarded.h"

namespace tarvik::editor {

namespace {

constexpr int LEAST_WIDTH = 520, LEAST_TABLE_HEIGHT = 140, SPACING = 12;

QTableWidget* make_table(const std::vector<std::string>& keys)
{
    auto* table = new QTableWidget(static_cast<int>(keys.size()), 1);
    table->setHorizontalHeaderLabels({T("MissingVaultKeysDialog", "Key name")});
    table->horizontalHeader()->setStretchLastSection(true);
    table->verticalHeader()->hide();
    table->setMinimumHeight(LEAST_TABLE_HEIGHT);
    table->setTabKeyNavigation(false);
    for (int row = 0; const std::string& key : keys) {
        auto* item = new QTableWidgetItem(QString::fromStdString(key));
        item->setFlags(Qt::ItemIsEnabled);
        table->setItem(row++, 0, item);
    }
    return table;
}

}

MissingVaultKeysDialog::MissingVaultKeysDialog(std::vector<std::string> missing_keys, Vault vault,
                                               std::string scenario_id, QWidget* parent)
    : QDialog(parent), missing_keys_(std::move(missing_keys)), vault_(std::move(vault)),
      scenario_id_(std::move(scenario_id)), working_(this)
{
    setWindowTitle(T("MissingVaultKeysDialog", "Missing Vault Secrets"));
    setMinimumWidth(LEAST_WIDTH);
    auto* text =
        new QLabel(fill(T("MissingVaultKeysDialog",
                          "This project references <b>{count}</b> vault secret(s) that are not present in "
                          "your local vault. Add the missing keys below before running the project."),
                        {{"count", missing_keys_.size()}}));
    text->setTextFormat(Qt::RichText);
    text->setWordWrap(true);
    problem_ = new StatusLabel(this, StatusLabelStyleState::ERROR);

    auto* buttons = new QHBoxLayout;
    auto add_button = [&](const char* text, const char* tool_tip, auto handler) {
        auto* button = new QPushButton(T("MissingVaultKeysDialog", text));
        button->setToolTip(T("MissingVaultKeysDialog", tool_tip));
        on(button, &QAbstractButton::clicked, this, handler);
        buttons->addWidget(button);
        return button;
    };
    import_ = add_button("Import from .vault",
                         "Load key names from a .vault file and create them with empty values",
                         &MissingVaultKeysDialog::import_entries);
    create_ = add_button("Create all empty",
                         "Create all missing keys with an empty value — fill them in via the Vault dialog",
                         &MissingVaultKeysDialog::create_empty);
    buttons->addStretch();
    add_button("Skip", "Close without creating keys — a run that needs them asks for them first",
               &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->setSpacing(SPACING);
    layout->addWidget(text);
    layout->addWidget(make_table(missing_keys_), 1);
    layout->addWidget(problem_);
    layout->addLayout(buttons);
}

void MissingVaultKeysDialog::import_entries()
{
    import_vault({.parent = this,
                  .background = working_,
                  .vault = vault_,
                  .begun = [this] { show_busy(true); },
                  .failed = [this](std::exception_ptr failure) { show_failure(failure); }},
                 [this](const NewKeys& keys) {
                     show_busy(false);
                     if (keys)
                         open_vault_dialog_for(!keys->empty());
                 });
}

void MissingVaultKeysDialog::create_empty()
{
    show_busy(true);
    working_.run(
        [vault = vault_, missing = missing_keys_] {
            bool has_new_keys = false;
            for (const std::string& key : missing)
                if (!vault->exists(key)) {
                    vault->set_secret(key, "");
                    has_new_keys = true;
                }
            return has_new_keys;
        },
        [this](bool has_new_keys) { open_vault_dialog_for(has_new_keys); },
        [this](std::exception_ptr failure) { show_failure(failure); });
}

// There the user fills in what is still empty.
void MissingVaultKeysDialog::open_vault_dialog_for(bool has_new_keys)
{
    Q_EMIT vault_changed();
    if (!has_new_keys)
        return accept();
    auto* dialog = new VaultDialog(vault_, scenario_id_, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(dialog, &VaultDialog::secrets_changed, this, &MissingVaultKeysDialog::vault_changed);
    on(dialog, &QDialog::finished, this, &QDialog::accept);
    dialog->open();
}

void MissingVaultKeysDialog::show_busy(bool is_busy)
{
    problem_->hide();
    for (QPushButton* button : {import_, create_})
        button->setDisabled(is_busy);
}

void MissingVaultKeysDialog::show_failure(std::exception_ptr failure)
{
    show_busy(false);
    problem_->show_failure(failure);
}

}

#include "moc_missing_vault_keys_dialog.cpp"
