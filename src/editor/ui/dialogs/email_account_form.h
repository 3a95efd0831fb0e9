#pragma once

#include "editor/core/values/mail_account.h"
#include "editor/ui/support/background.h"
#include "tarvik/record/value.h"

#include <QWidget>

class QCheckBox;
class QComboBox;
class QGroupBox;
class QPushButton;
class QStackedWidget;

namespace tarvik::editor {

class StatusLabel;

// One half of a mail account: how to sign in to its server, which may be done in several ways, and the fields
// of each of them. All are named as the vault stores them.
class ProtocolForm : public QWidget
{
    Q_OBJECT

public:
    explicit ProtocolForm(MailHalf half, QWidget* parent = nullptr);

    ValueMap to_dict() const;
    void from_dict(const ValueMap& fields);

    void set_auth_enabled(bool enabled);         // the fields that say who signs in
    void sign_in_as(const ProtocolForm& reader); // copies them
    void test_connection();

Q_SIGNALS:
    void test_started();
    void test_completed(bool ok, const QString& message);
    void field_edited();

private:
    struct Field
    {
        std::string name;
        bool is_optional;
        QWidget* input;
    };
    std::string current_kind() const;
    QWidget* make_page(int method);
    QWidget* make_input(int method, int field);
    void on_edited();
    void enable_sign_in();

    const MailHalf half_;
    QComboBox* kind_combo_;
    QStackedWidget* stack_;
    std::vector<std::vector<Field>> fields_; // by page
    std::optional<ValueMap> foreign_;        // of an unknown kind, kept until the user edits something
    bool is_auth_enabled_ = true;
    Background testing_;
};

// A whole mail account: to read mail, to send it, or both, with one sign-in for the two if the user wants so.
class EmailAccountForm : public QWidget
{
    Q_OBJECT

public:
    explicit EmailAccountForm(QWidget* parent = nullptr);

    ValueMap to_dict();
    void from_dict(const ValueMap& account);

private:
    struct Half
    {
        QGroupBox* group;
        ProtocolForm* form;
        QPushButton* test;
        StatusLabel* status;
    };
    Half make_half(MailHalf half, const QString& hint, const QString& title, const QString& test);
    void connect_half(const Half& half);
    bool has_same_credentials() const;
    void update_layout();
    void mirror_credentials();

    QCheckBox* same_credentials_;
    Half imap_, smtp_;
};

}
