/*
 * Shows an editable combo box for an account name with a line for complaints below it. The names
 * come from the secret store through a background task, and offer() puts them into the box; until
 * then judge() stays silent. Each change of the text runs judge() again. The control reads and
 * writes through content() and show_content(), which share the stored spelling and the text that
 * was shown for it.
 */
#include "editor/core/texts/translation.h"
#include "editor/core/values/mail_account.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/support/background.h"

#include <QComboBox>
#include <QVBoxLayout>

namespace tarvik::editor {

namespace {

// Offers the e-mail accounts of the vault that can do what the block wants, and says so when the named one is
// none of them.
class MailAccountField final : public QWidget
{
public:
    MailAccountField(MailHalf half, const std::shared_ptr<const SecretStore>& secrets) : half_(half)
    {
        box_ = new QComboBox;
        box_->setEditable(true); // the account may be on another machine
        box_->setInsertPolicy(QComboBox::NoInsert);
        auto* layout = new QVBoxLayout(this);
        layout->setContentsMargins({});
        layout->setSpacing(2);
        layout->addWidget(box_);
        layout->addWidget(problem_ = new StatusLabel(this, StatusLabelStyleState::ERROR));
        problem_->setWordWrap(true);
        setFocusProxy(box_);
        on(box_, &QComboBox::editTextChanged, this, &MailAccountField::judge);
        // Without a store nothing is read, so is_read_ stays false and judge() doesn't complain
        // about any name.
        if (secrets)
            reading_.run([half, secrets] { return mail_accounts(*secrets, half); },
                         [this](const std::vector<std::string>& accounts) { offer(accounts); });
    }

    // An account that stays the same is kept as an older version wrote it.
    Value content() const
    {
        const QString name = box_->currentText();
        // Typing something and restoring the shown text gives the stored spelling back; another
        // text is taken without the blanks around it.
        return name == shown_ ? stored_ : name.trimmed().toStdString();
    }

    void show_content(const std::string& stored)
    {
        stored_ = stored;
        box_->setEditText(QString::fromStdString(normalize_vault_key(stored)));
        // Taken from the box and not from the normalized text, because content() compares it with
        // what the box holds.
        shown_ = box_->currentText();
    }

private:
    void offer(const std::vector<std::string>& accounts)
    {
        // Adding the first item to an empty box makes it current and replaces the typed text, so
        // the text is saved here and put back afterwards.
        const QString name = box_->currentText();
        for (const std::string& account : accounts)
            box_->addItem(QString::fromStdString(account));
        box_->setEditText(name);
        is_read_ = true;
        // Needed after is_read_ is set: the signals sent while the box was filled found it false
        // and cleared the message.
        judge();
    }

    void judge()
    {
        const QString name = box_->currentText().trimmed();
        const bool is_missing = box_->findText(name, Qt::MatchExactly | Qt::MatchCaseSensitive) < 0;
        // An empty name draws a message only when the box has no items at all.
        if (!is_read_ || (name.isEmpty() && box_->count() > 0))
            problem_->show_text({});
        else if (name.isEmpty())
            problem_->show_text(no_mail_account(half_));
        else
            problem_->show_text(is_missing ? wrong_mail_account(name.toStdString(), half_) : QString());
    }

    const MailHalf half_;
    std::string stored_;
    QString shown_; // for it
    bool is_read_ = false;
    QComboBox* box_;
    StatusLabel* problem_;
    Background reading_{this};
};

}

Control mail_account_control(const Parameter& parameter, ParameterWidgetContext& context)
{
    // A missing hint, or one other than "smtp", means imap.
    const MailHalf half =
        hint(parameter, MAIL_ACCOUNT_HINT) == Value("smtp") ? MailHalf::smtp : MailHalf::imap;
    auto* field = new MailAccountField(half, context.secrets);
    return {.widget = field,
            .read = [=] { return field->content(); },
            .write = [=](const Value& value) { field->show_content(value.as_text()); }};
}

}
