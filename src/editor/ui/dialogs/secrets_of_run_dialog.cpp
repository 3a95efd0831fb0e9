#include "editor/ui/dialogs/secrets_of_run_dialog.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/dialogs/vault_dialog.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/secret_field.h"

#include <QDialogButtonBox>
#include <QFormLayout>
#include <QPushButton>
#include <QScrollArea>

namespace tarvik::editor {

namespace {

constexpr int LEAST_WIDTH = 520;

}

SecretsOfRunDialog::SecretsOfRunDialog(const Value& missing, Vault vault, std::string scenario_id,
                                       QWidget* parent)
    : QDialog(parent), vault_(std::move(vault)), scenario_id_(std::move(scenario_id)), keeping_(this)
{
    setWindowTitle(T("SecretsOfRunDialog", "Secrets for this run"));
    setMinimumWidth(LEAST_WIDTH);
    auto* text = new QLabel(T("SecretsOfRunDialog",
                              "The run needs secrets that are not on this machine. Type them here; the vault "
                              "keeps them. Or open the vault and import them from a file."));
    text->setWordWrap(true);

    auto* fields = new QWidget;
    auto* rows = new QFormLayout(fields);
    for (const Value& secret : missing.as_list()) {
        auto* name = new QLabel(QString::fromStdString(secret["name"].as_text()));
        name->setTextFormat(Qt::PlainText);
        if (secret["is_account"].truth()) {
            rows->addRow(name,
                         new QLabel(T("SecretsOfRunDialog", "An e-mail account: add it in the vault.")));
            continue;
        }
        auto* field = new SecretField;
        rows->addRow(name, field);
        lines_.emplace_back(secret["key"].as_text(), field->line());
    }
    auto* area = new QScrollArea;
    area->setWidgetResizable(true);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidget(fields);

    problem_ = new StatusLabel(this, StatusLabelStyleState::ERROR);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton(T("SecretsOfRunDialog", "Run"), QDialogButtonBox::AcceptRole);
    buttons->addButton(T("SecretsOfRunDialog", "Cancel"), QDialogButtonBox::RejectRole);
    auto* vault_button =
        buttons->addButton(T("SecretsOfRunDialog", "Open the vault"), QDialogButtonBox::ActionRole);
    vault_button->setAutoDefault(false);
    on(buttons, &QDialogButtonBox::accepted, this, &SecretsOfRunDialog::keep);
    on(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    on(vault_button, &QAbstractButton::clicked, this, &SecretsOfRunDialog::open_vault);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(text);
    layout->addWidget(area, 1);
    layout->addWidget(problem_);
    layout->addWidget(buttons);
}

// What is left out is asked for again.
void SecretsOfRunDialog::keep()
{
    std::vector<std::pair<std::string, Secret>> typed;
    for (const auto& [key, line] : lines_)
        if (!line->text().isEmpty())
            typed.emplace_back(key, Secret(line->text().toStdString()));
    setDisabled(true);
    keeping_.run(
        [vault = vault_, typed = std::move(typed)] {
            for (const auto& [key, secret] : typed)
                vault->keep(key, secret);
        },
        [this] {
            Q_EMIT vault_changed();
            accept();
        },
        [this](std::exception_ptr failure) {
            setDisabled(false);
            problem_->show_failure(failure);
        });
}

void SecretsOfRunDialog::open_vault()
{
    auto* dialog = new VaultDialog(vault_, scenario_id_, this);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    on(dialog, &QDialog::finished, this, &SecretsOfRunDialog::keep);
    dialog->open();
}

}

#include "moc_secrets_of_run_dialog.cpp"
