#include "editor/ui/dialogs/email_account_form.h"

#include "editor/core/texts/translation.h"
#include "editor/core/vault/mail_connection.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/support/guarded.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QLineEdit>
#include <QPushButton>
#include <QSpinBox>
#include <QStackedWidget>

namespace tarvik::editor {

namespace {

enum class Input
{
    TEXT,
    OPTIONAL_TEXT, // null when empty
    SECRET,
    PORT, // null: as the server's kind has it
    SWITCH,
};

struct FieldSpec
{
    const char *name, *label;
    Input input = Input::TEXT;
    const char* placeholder = "";
    bool is_for_sending_only = false;
};

struct Method
{
    const char *kind, *label;
    std::vector<FieldSpec> fields;
};

// clang-format off
const FieldSpec USERNAME{"username", "Username"},
                PASSWORD{"password", "Password", Input::SECRET},
                SENDER_NAME{"sender_name", "Sender name", Input::OPTIONAL_TEXT, "", true},
                SEND_AS{"email_address", "Send-as email", Input::OPTIONAL_TEXT, "optional — for shared mailbox sending", true},
                NO_VERIFY{"no_verify", "Disable SSL verification", Input::SWITCH};

const std::vector<Method> METHODS{
    {"basic", "Basic (username + password)",
     {{"server", "Server", Input::TEXT, "mail.example.com"}, USERNAME, PASSWORD, {"port", "Port", Input::PORT},
      {"starttls", "StartTLS", Input::SWITCH}, SENDER_NAME, SEND_AS, NO_VERIFY}},
    {"outlook_confidential", "Outlook OAuth2 (client secret)",
     {{"username", "Username", Input::TEXT, "ann@example.onmicrosoft.com"}, {"client_id", "Client ID"},
      {"authority_url", "Authority URL", Input::TEXT, "https://login.microsoftonline.com/<tenant-id>"},
      {"secret", "Client secret", Input::SECRET}, SENDER_NAME, SEND_AS}},
    {"exchangelib", "Exchange (EWS)",
     {{"server", "Server", Input::TEXT, "exchange.example.com"}, USERNAME, PASSWORD, {"email_address", "Email address"},
      {"service_endpoint", "Treat \"Server\" as service endpoint", Input::SWITCH}, SENDER_NAME, NO_VERIFY}},
};
// clang-format on

constexpr int MAX_PORT = 65535;

QString text(const char* source)
{
    return T("vault_entry_forms", source);
}

Value read(const QWidget* input, bool is_optional)
{
    if (const auto* box = qobject_cast<const QCheckBox*>(input))
        return box->isChecked();
    if (const auto* port = qobject_cast<const QSpinBox*>(input))
        return port->value() ? Value(port->value()) : Value();
    const auto* line = qobject_cast<const QLineEdit*>(input);
    const bool is_secret = line->echoMode() == QLineEdit::Password;
    const QString typed = is_secret ? line->text() : line->text().trimmed();
    return is_optional && typed.isEmpty() ? Value() : Value(typed.toStdString());
}

void fill_in(QWidget* input, const Value& value)
{
    if (auto* box = qobject_cast<QCheckBox*>(input))
        box->setChecked(value.truth());
    else if (auto* port = qobject_cast<QSpinBox*>(input))
        port->setValue(value.is(Value::Kind::integer) ? static_cast<int>(value.as_integer()) : 0);
    else if (auto* line = qobject_cast<QLineEdit*>(input)) {
        const QString shown = value.is_text() ? QString::fromStdString(value.as_text()) : QString();
        if (line->text() != shown)
            line->setText(shown);
    }
}

// An account says for each half whether it is in use; one without that says so by having the half.
bool is_on(const ValueMap& account, const char* has, const char* half)
{
    if (!account.contains("has_imap") && !account.contains("has_smtp"))
        return true;
    const Value* said = account.find(has);
    const Value* fields = account.find(half);
    return said ? said->truth() : fields && fields->truth();
}

}

ProtocolForm::ProtocolForm(MailHalf half, QWidget* parent) : QWidget(parent), half_(half), testing_(this)
{
    kind_combo_ = new QComboBox;
    stack_ = new QStackedWidget;
    auto* method = new QFormLayout;
    method->addRow(text("Auth method:"), kind_combo_);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addLayout(method);
    layout->addWidget(stack_);

    for (const Method& each : METHODS) {
        kind_combo_->addItem(each.label, each.kind);
        fields_.emplace_back();
        stack_->addWidget(make_page(stack_->count()));
    }
    on(kind_combo_, &QComboBox::currentIndexChanged, this, [this](int page) {
        stack_->setCurrentIndex(page);
        enable_sign_in();
        on_edited();
    });
}

QWidget* ProtocolForm::make_page(int method)
{
    auto* page = new QWidget;
    auto* layout = new QFormLayout(page);
    layout->setContentsMargins({});
    const std::vector<FieldSpec>& fields = METHODS[method].fields;
    for (int field = 0; field < static_cast<int>(fields.size()); ++field)
        if (half_ == MailHalf::smtp || !fields[field].is_for_sending_only)
            layout->addRow(text(fields[field].label), make_input(method, field));
    return page;
}

QWidget* ProtocolForm::make_input(int method, int field)
{
    const FieldSpec& spec = METHODS[method].fields[field];
    QWidget* input = nullptr;
    if (spec.input == Input::SWITCH) {
        auto* box = new QCheckBox;
        box->setChecked(half_ == MailHalf::smtp && spec.name == std::string_view("starttls"));
        on(box, &QCheckBox::toggled, this, &ProtocolForm::on_edited);
        input = box;
    } else if (spec.input == Input::PORT) {
        auto* port = new QSpinBox;
        port->setMaximum(MAX_PORT);
        port->setSpecialValueText(text("Auto"));
        on(port, &QSpinBox::valueChanged, this, &ProtocolForm::on_edited);
        input = port;
    } else {
        auto* line = new QLineEdit;
        line->setPlaceholderText(spec.placeholder);
        if (spec.input == Input::SECRET)
            line->setEchoMode(QLineEdit::Password);
        on(line, &QLineEdit::textEdited, this, &ProtocolForm::on_edited);
        input = line;
    }
    input->setObjectName(spec.name);
    fields_[method].push_back({spec.name, spec.input == Input::OPTIONAL_TEXT, input});
    return input;
}

// What was said of the account is no longer true.
void ProtocolForm::on_edited()
{
    foreign_.reset();
    testing_.drop();
    Q_EMIT field_edited();
}

std::string ProtocolForm::current_kind() const
{
    return kind_combo_->currentData().toString().toStdString();
}

void ProtocolForm::set_auth_enabled(bool enabled)
{
    is_auth_enabled_ = enabled;
    enable_sign_in();
}

void ProtocolForm::enable_sign_in()
{
    const std::vector<std::string>& sign_in = *sign_in_fields(current_kind());
    for (const Field& field : fields_[stack_->currentIndex()])
        field.input->setEnabled(is_auth_enabled_ || std::ranges::find(sign_in, field.name) == sign_in.end());
}

ValueMap ProtocolForm::to_dict() const
{
    if (foreign_)
        return *foreign_;
    ValueMap fields{{"kind", current_kind()}};
    for (const Field& field : fields_[stack_->currentIndex()])
        fields[field.name] = read(field.input, field.is_optional);
    return fields;
}

void ProtocolForm::from_dict(const ValueMap& fields)
{
    const Value* kind = fields.find("kind");
    const int page =
        kind ? kind_combo_->findData(kind->is_text() ? QString::fromStdString(kind->as_text()) : "") : 0;
    if (page < 0) {
        foreign_ = fields;
        return;
    }
    foreign_.reset();
    kind_combo_->setCurrentIndex(page);
    for (const Field& field : fields_[page]) {
        const Value* value = fields.find(field.name);
        const bool is_on = !value && half_ == MailHalf::smtp && field.name == "starttls";
        fill_in(field.input, value ? *value : Value(is_on));
    }
}

void ProtocolForm::sign_in_as(const ProtocolForm& reader)
{
    if (foreign_ || reader.foreign_)
        return;
    kind_combo_->setCurrentIndex(reader.kind_combo_->currentIndex());
    ValueMap fields = to_dict();
    const ValueMap readers = reader.to_dict();
    for (const std::string& name : *sign_in_fields(current_kind()))
        fields[name] = *readers.find(name);
    from_dict(fields);
}

void ProtocolForm::test_connection()
{
    if (testing_.is_running())
        return;
    Q_EMIT test_started();
    testing_.run([half = half_, fields = to_dict()] { test_mail_connection(half, fields); },
                 [this] { Q_EMIT test_completed(true, text("Connection successful.")); },
                 [this](std::exception_ptr failure) {
                     Q_EMIT test_completed(false, friendly_connection_error(failure));
                 });
}

EmailAccountForm::EmailAccountForm(QWidget* parent) : QWidget(parent)
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    same_credentials_ =
        new QCheckBox(text("Use the same credentials for receiving (IMAP) and sending (SMTP)"));
    same_credentials_->setChecked(true);
    layout->addWidget(same_credentials_);
    imap_ = make_half(MailHalf::imap, text("IMAP — for receiving emails (reading the inbox)."),
                      text("Receiving (IMAP)"), text("Test IMAP"));
    smtp_ = make_half(MailHalf::smtp, text("SMTP — for sending emails (outgoing mail)."),
                      text("Sending (SMTP)"), text("Test SMTP"));

    on(same_credentials_, &QCheckBox::toggled, this, &EmailAccountForm::update_layout);
    connect_half(imap_);
    connect_half(smtp_);
    on(imap_.form, &ProtocolForm::field_edited, this, &EmailAccountForm::mirror_credentials);
    update_layout();
    setFocusProxy(imap_.group);
}

EmailAccountForm::Half EmailAccountForm::make_half(MailHalf half, const QString& hint, const QString& title,
                                                   const QString& test)
{
    auto* explanation = new QLabel(hint);
    explanation->setWordWrap(true);
    explanation->setStyleSheet("font-style: italic; color: palette(placeholder-text);");
    const Half made{new QGroupBox(title), new ProtocolForm(half), new QPushButton(test),
                    new StatusLabel(this)};
    made.group->setCheckable(true);
    made.test->setAutoDefault(false);
    auto* inside = new QVBoxLayout(made.group);
    inside->addWidget(made.form);
    auto* testing = new QHBoxLayout;
    testing->addWidget(made.test);
    testing->addWidget(made.status, 1);
    testing->addStretch();
    auto* whole = static_cast<QVBoxLayout*>(layout());
    whole->addWidget(explanation);
    whole->addWidget(made.group);
    whole->addLayout(testing);
    return made;
}

void EmailAccountForm::connect_half(const Half& half)
{
    on(half.group, &QGroupBox::toggled, this, &EmailAccountForm::update_layout);
    on(half.test, &QAbstractButton::clicked, this, [this, half] {
        mirror_credentials();
        half.form->test_connection();
    });
    auto show_status = [half](StatusLabelStyleState state, const QString& text) {
        half.status->set_state(state);
        half.status->show_text(text);
    };
    on(half.form, &ProtocolForm::test_started, this, [half, show_status] {
        half.test->setEnabled(false);
        show_status(StatusLabelStyleState::DEFAULT, text("Testing…"));
    });
    on(half.form, &ProtocolForm::test_completed, this, [half, show_status](bool ok, const QString& message) {
        half.test->setEnabled(half.group->isChecked());
        show_status(ok ? StatusLabelStyleState::SUCCESS : StatusLabelStyleState::ERROR,
                    (ok ? "✓ " : "✗ ") + message);
    });
    on(half.form, &ProtocolForm::field_edited, this, [half, show_status] {
        half.test->setEnabled(half.group->isChecked());
        show_status(StatusLabelStyleState::DEFAULT, {});
    });
}

bool EmailAccountForm::has_same_credentials() const
{
    return same_credentials_->isChecked() && imap_.group->isChecked() && smtp_.group->isChecked();
}

void EmailAccountForm::update_layout()
{
    same_credentials_->setVisible(imap_.group->isChecked() && smtp_.group->isChecked());
    for (const Half& half : {imap_, smtp_})
        half.test->setEnabled(half.group->isChecked());
    smtp_.form->set_auth_enabled(!has_same_credentials());
    mirror_credentials();
}

// What is typed for reading also stands below, for sending.
void EmailAccountForm::mirror_credentials()
{
    if (has_same_credentials())
        smtp_.form->sign_in_as(*imap_.form);
}

ValueMap EmailAccountForm::to_dict()
{
    mirror_credentials();
    auto fields = [](const Half& half) {
        return half.group->isChecked() ? Value(half.form->to_dict()) : Value();
    };
    return {{"has_imap", imap_.group->isChecked()},
            {"has_smtp", smtp_.group->isChecked()},
            {"same_credentials", has_same_credentials()},
            {"imap", fields(imap_)},
            {"smtp", fields(smtp_)}};
}

void EmailAccountForm::from_dict(const ValueMap& account)
{
    const bool reads = is_on(account, "has_imap", "imap"), sends = is_on(account, "has_smtp", "smtp");
    const Value* same = account.find("same_credentials");
    same_credentials_->setChecked(reads && sends && (!same || same->truth()));
    imap_.group->setChecked(reads);
    smtp_.group->setChecked(sends);
    for (const auto& [name, half] : {std::pair{"imap", imap_}, std::pair{"smtp", smtp_}})
        if (const Value* fields = account.find(name); fields && fields->is_map() && fields->truth())
            half.form->from_dict(fields->as_map());
    update_layout();
}

}

#include "moc_email_account_form.cpp"
