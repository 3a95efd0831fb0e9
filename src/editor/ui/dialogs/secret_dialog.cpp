#include "editor/ui/dialogs/secret_dialog.h"

#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "editor/ui/dialogs/email_account_form.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/support/fit_content.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/widgets/secret_field.h"
#include "tarvik/base/text.h"
#include "tarvik/record/json.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QPushButton>
#include <QStackedWidget>

namespace tarvik::editor {

namespace {

constexpr QSize SMALLEST(600, 260);

struct EntryType
{
    std::string name;
    const char* label;
};

const std::array ENTRY_TYPES{EntryType{PLAIN_ENTRY, "Password"},
                             EntryType{EMAIL_ACCOUNT_ENTRY, "Email Account"}}; // in the order of the pages

}

QString entry_type_label(const std::string& type)
{
    for (const auto& [name, label] : ENTRY_TYPES)
        if (name == type)
            return T("VaultDialog", label);
    return QString::fromStdString(type).toUpper();
}

SecretDialog::SecretDialog(Vault vault, std::optional<VaultEntry> edited, QWidget* parent)
    : QDialog(parent), vault_(std::move(vault)), edited_(std::move(edited)), storing_(this)
{
    setWindowTitle(edited_ ? T("VaultDialog", "Edit Secret") : T("VaultDialog", "Add Secret"));
    setMinimumSize(SMALLEST);
    key_ = new QLineEdit(edited_ ? QString::fromStdString(edited_->key) : "");
    type_ = new QComboBox;
    auto* head = new QFormLayout;
    head->addRow(T("VaultDialog", "Key:"), key_);
    head->addRow(T("VaultDialog", "Type:"), type_);

    body_ = new QStackedWidget;
    set_up_types();
    problem_ = new StatusLabel(this, StatusLabelStyleState::ERROR);
    buttons_ = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel);
    on(buttons_, &QDialogButtonBox::accepted, this, &SecretDialog::accept);
    on(buttons_, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->addLayout(head);
    layout->addWidget(body_, 1);
    layout->addWidget(problem_);
    layout->addWidget(buttons_);
    show_page(type_->currentIndex());
    on(type_, &QComboBox::currentIndexChanged, this, &SecretDialog::show_page);
}

void SecretDialog::set_up_types()
{
    auto* password_page = new QWidget;
    auto* password_layout = new QFormLayout(password_page);
    password_layout->setContentsMargins({});
    password_ = new SecretField;
    password_layout->addRow(T("VaultDialog", "Password:"), password_);
    account_page_ = new QScrollArea;
    account_page_->setFrameShape(QFrame::NoFrame);
    account_page_->setWidgetResizable(true);
    account_ = new EmailAccountForm;
    account_page_->setWidget(account_);
    body_->addWidget(password_page);
    body_->addWidget(account_page_);

    for (const auto& [name, label] : ENTRY_TYPES)
        type_->addItem(T("VaultDialog", label), QString::fromStdString(name));
    if (!edited_)
        return;
    type_->setEnabled(false);
    type_->setCurrentIndex(std::max(0, type_->findData(QString::fromStdString(edited_->type))));
    if (edited_->type == PLAIN_ENTRY && edited_->value.is_text())
        password_->line()->setText(QString::fromStdString(edited_->value.as_text()));
    else if (edited_->type == EMAIL_ACCOUNT_ENTRY && edited_->value.is_map())
        account_->from_dict(edited_->value.as_map());
}

// The window is as large as this page needs it.
void SecretDialog::show_page(int page)
{
    body_->setCurrentIndex(page);
    for (int each = 0; each < body_->count(); ++each) {
        const auto policy = each == page ? QSizePolicy::Preferred : QSizePolicy::Ignored;
        body_->widget(each)->setSizePolicy(policy, policy);
    }
    if (body_->currentWidget() == account_page_)
        fit_content(*this, *account_page_);
    else
        resize(sizeHint());
}

void SecretDialog::focus_on_key()
{
    key_->setFocus();
    key_->selectAll();
}

void SecretDialog::focus_on_value()
{
    if (body_->currentWidget()->isAncestorOf(password_)) {
        password_->setFocus();
        password_->line()->selectAll();
    } else
        account_->setFocus();
}

SecretDialog::Typed SecretDialog::read() const
{
    const std::string type = type_->currentData().toString().toStdString();
    return {key_->text().trimmed().toStdString(),
            type == EMAIL_ACCOUNT_ENTRY ? tarvik::to_json(account_->to_dict())
                                        : password_->line()->text().toStdString(),
            type};
}

bool SecretDialog::is_complete(const Typed& typed)
{
    auto refuse = [this](const QString& title, const QString& text) {
        tell(this, title, text, QMessageBox::Warning);
        return false;
    };
    if (typed.key.empty() || typed.value.empty())
        return refuse(T("VaultDialog", "Invalid Input"),
                      T("VaultDialog", "Both Key and value are required."));
    if (typed.key.find(',') != typed.key.npos)
        return refuse(T("VaultDialog", "Restricted Key"), T("VaultDialog", "A key can't contain a comma."));
    if (!is_vault_key(typed.key) || typed.key.starts_with(values::HIDDEN_TEXT_KEY))
        return refuse(T("VaultDialog", "Restricted Key"), T("VaultDialog", "This key name is reserved."));
    return true;
}

void SecretDialog::accept()
{
    const Typed typed = read();
    if (storing_.is_running() || !is_complete(typed))
        return;
    if (edited_ && edited_->key == typed.key)
        return store(typed);
    auto is_taken = std::make_shared<bool>();
    run([vault = vault_, key = typed.key, is_taken] { *is_taken = vault->exists(key); },
        [=, this] {
            const QString text =
                T("VaultDialog", "Secret '{key}' already exists. Do you want to overwrite it?");
            if (!*is_taken || questions().ask(this, {.title = T("VaultDialog", "Confirm Overwrite"),
                                                     .text = fill(text, {{"key", typed.key}}),
                                                     .preferred = QMessageBox::No}) == QMessageBox::Yes)
                store(typed);
        });
}

void SecretDialog::store(const Typed& typed)
{
    run(
        [vault = vault_, typed, former = edited_ ? edited_->key : typed.key] {
            vault->set_secret(typed.key, typed.value, typed.type);
            if (former != typed.key)
                vault->delete_secret(former); // last, so that the secret is always under one of them
        },
        [this] { QDialog::accept(); });
}

// The desktop may ask the user to unlock its store first.
void SecretDialog::run(std::function<void()> work, std::function<void()> then)
{
    QPushButton* ok = buttons_->button(QDialogButtonBox::Ok);
    ok->setEnabled(false);
    problem_->hide();
    storing_.run(
        std::move(work),
        [=] {
            ok->setEnabled(true);
            then();
        },
        [=, this](std::exception_ptr failure) {
            ok->setEnabled(true);
            problem_->show_failure(failure);
        });
}

}

#include "moc_secret_dialog.cpp"
