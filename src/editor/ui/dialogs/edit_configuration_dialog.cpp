#include "editor/ui/dialogs/edit_configuration_dialog.h"

#include "editor/core/texts/product_info.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/support/questions.h"
#include "tarvik/config/load.h"

#include <QEvent>

namespace tarvik::editor {

EditConfigurationDialog::EditConfigurationDialog(std::filesystem::path folder) : config_(std::move(folder))
{
    setupUi(this);
    retranslate();
    fields_.emplace(this);
    fields_->show(config_.data().tarvik);
    client_id_line_edit->setFocus();
    on(buttonBox, &QDialogButtonBox::accepted, this, &EditConfigurationDialog::handle_accept);
    on(buttonBox, &QDialogButtonBox::rejected, this, &EditConfigurationDialog::handle_reject);
    on(buttonBox->button(QDialogButtonBox::Reset), &QAbstractButton::clicked, this,
       [this] { fields_->show(config_.data().tarvik); });
    on(buttonBox->button(QDialogButtonBox::RestoreDefaults), &QAbstractButton::clicked, this,
       [this] { fields_->show(tarvik::load_default_config(), RuntimeSettings::Credentials::KEEP); });
}

void EditConfigurationDialog::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    QDialog::changeEvent(event);
}

void EditConfigurationDialog::retranslate()
{
    retranslateUi(this);
    label->setText(with_product_info(label->text()));
}

void EditConfigurationDialog::handle_accept()
{
    ConfigModel tested = config_.data();
    tested.tarvik = fields_->read(tested.tarvik);
    fields_->check_auth_credentials_validity([=, this] {
        try {
            config_.update(tested);
            accept();
        } catch (const std::exception& error) { // a full disk, a folder of somebody else
            tell(this, windowTitle(), error.what(), QMessageBox::Critical);
        }
    });
}

void EditConfigurationDialog::handle_reject()
{
    const TarvikConfig& stored = config_.data().tarvik;
    QString question;
    if (stored.credentials.client_id.empty() || stored.credentials.api_key.empty())
        question =
            T("EditConfigurationDialog", "You have not set your API credentials. You cannot use Tarvik "
                                         "Editor without them. Do you want to exit?");
    else if (!(fields_->read(stored) == stored))
        question = T("EditConfigurationDialog", "You have unsaved changes. Do you want to exit?");
    if (question.isEmpty() || questions().ask(this, {.title = T("EditConfigurationDialog", "Warning"),
                                                     .text = question}) == QMessageBox::Yes)
        reject();
}

}

#include "moc_edit_configuration_dialog.cpp"
