/*
 * Defines the mail blocks that name an account by its key and need no client in a variable.
 * Reading, moving, copying, deleting and marking use the IMAP half of the account, sending and
 * forwarding the SMTP half. The check before a run looks at the same half that the step later puts
 * into its config. The steps meet in mail_action, which builds a call of a runtime action, and the
 * builders further down stack the parameters the blocks have in common.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/blocks/recipients.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/mail_account.h"
#include "editor/core/values/primitive.h"

namespace tarvik::editor {

namespace {

// The checks and mail_action both take the key from here, so the account that was checked is the
// one that is used.
std::string account(const Block& block)
{
    return normalize_vault_key(text_in(block, "account"));
}

void can_read(const Block& block, ActionContext&)
{
    check_mail_account(account(block), MailHalf::imap);
}

// The recipients are checked before the account, so a block with both wrong reports the recipients
// first.
void can_send(const Block& block, ActionContext&)
{
    check_recipients(block["recipients"]);
    check_mail_account(account(block), MailHalf::smtp);
}

// An action of the runtime, done with one half of the account.
Term mail_action(const Block& block, const char* action, MailHalf half, std::vector<Term::Argument> arguments)
{
    // The config goes in front of the caller's arguments. The first call makes the action and the
    // second one runs it, so deleting a mail reads DeleteEmailAction(config=...,
    // message=...)(robot=...).
    arguments.emplace(arguments.begin(), "config", mail_config(account(block), half));
    return imported("tarvik.actions.email", action).call(std::move(arguments)).call({{"robot", the_robot()}});
}

Steps send(const Block& block)
{
    // An empty message does not stop the step from being built: it becomes the text "Dummy
    // message". Any other text goes through text_for_readers.
    const std::string message = text_in(block, "message");
    return {mail_action(block, "SendEmailAction", MailHalf::smtp,
                        {{"recipients", recipients(block["recipients"])},
                         {"subject", text_in(block, "subject")},
                         {"message", message.empty() ? Term("Dummy message") : text_for_readers(message)},
                         {"message_as_html", block["message_as_html"].term()}})};
}

Steps forward(const Block& block)
{
    const std::string subject = text_in(block, "subject"), note = text_in(block, "additional_message");
    // This parameter holds an expression for the mail, not its text. When it is empty, the name
    // message stands in, so that the expressions built from it can still be parsed.
    std::string message = text_in(block, "message");
    if (message.empty())
        message = "message";
    // A comment may stand behind it.
    const auto part = [&](const std::string& name) { return "(" + message + "\n)." + name; };
    // The line break in part ends a comment that may close the expression, and without it the
    // bracket would be commented out too. For "mail # first" and no subject of its own, the
    // subject becomes 'Fwd: ' + (mail # first, then on the next line ).subject. The brackets also
    // keep the member on the whole expression: "a or b" gives (a or b).subject and not a or
    // b.subject.
    return {mail_action(
        block, "SendEmailAction", MailHalf::smtp,
        {{"recipients", recipients(block["recipients"])},
         {"subject", subject.empty() ? expression("'Fwd: ' + " + part("subject")) : Term(subject)},
         {"message", note.empty() ? Term("") : text_for_readers(note)},
         {"reply_msg", expression(message)},
         {"attachments", expression(part("file_attachments"))}})};
}

// clang-format off
BlockTypeBuilder mail_block(MailHalf half, const char* class_name, const char* name, ActionIcons icon, const ParameterTable& own)
{
    // The half given here sets the hint of the account field. It should be the half that the
    // block's check and steps use, or the field would be hinted for one and the mail sent or read
    // with the other.
    return BlockTypeBuilder(base_block(), "email_v2", class_name, name)
        .menu(ActionMenuPath::EMAIL).offered_at(ActionMenuTarget::SIDEBAR).icon(icon)
        .parameters(ParameterTable()
            .add("account", "Email Account", values::text()).widget("mail-account").hint(MAIL_ACCOUNT_HINT, half == MailHalf::imap ? "imap" : "smtp")
            .add(own));
}

ParameterTable message_parameter()
{
    return ParameterTable().add("message", "Email Message", values::text())
        .widget("variable").placeholder("variable holding an EmailMessage");
}

ParameterTable recipients_parameter()
{
    return ParameterTable().add("recipients", "Recipients", values::text()).variable()
        .placeholder("Example: ann@example.com; bob@example.com");
}

// Does something with one message of a mailbox. The other parameters are arguments of the action.
BlockTypeBuilder message_block(const char* class_name, const char* name, ActionIcons icon, const char* action,
                               const ParameterTable& own)
{
    // The table of own parameters serves twice: it adds fields to the block, and the step passes
    // each of them on under its own name. A parameter added to it must therefore have the name of
    // an argument of the action.
    return mail_block(MailHalf::imap, class_name, name, icon, message_parameter().add(own))
        .needs({{"message", "Email Message variable cannot be empty"}})
        .checked_by(can_read)
        .steps([action, own](const Block& block) -> Steps {
            // The step keeps copies of the action's name pointer and of the table, because it is
            // called after this function has returned. The message is passed as an expression,
            // apart from the loop, since the loop would pass the plain term of the parameter.
            std::vector<Term::Argument> arguments{{"message", expression_in(block, "message")}};
            for (const Parameter& parameter : own)
                arguments.emplace_back(parameter.name, block[parameter.name].term());
            return {mail_action(block, action, MailHalf::imap, std::move(arguments))};
        });
}

BlockTypeBuilder to_folder_block(const char* class_name, const char* name, const char* action)
{
    // Moving and copying differ in the action they name. The folder reaches it as the argument
    // destination_folder, through the loop in message_block.
    return message_block(class_name, name, ActionIcons::EMAIL_MOVE, action, ParameterTable()
            .add("destination_folder", "Destination Folder", values::text()).by_default("Archive").placeholder("Archive"))
        .needs({{"destination_folder", "Destination Folder cannot be empty"},
                {"message", "Email Message variable cannot be empty"}})
        .info({{"Account", "account"}, {"Destination", "destination_folder"}});
}

}

std::vector<const BlockType*> mail_blocks()
{
    // The limit is optional, and its term is passed on even when it is null. The status goes
    // through seen_filter and is given under the name seen, not under the name of the parameter.
    static const BlockType fetch = mail_block(MailHalf::imap, "FetchEmails", "Read Emails", ActionIcons::EMAIL_READ, ParameterTable()
            .add("folder", "Folder", values::text()).by_default("INBOX")
            .add("limit", "Limit", values::integer()).by_default(10).optional()
            .add("seen_status", "Filter by seen status", values::choice<EmailSeenStatus>()).by_default("unset")
            .add("emails_variable", "Save Emails To Variable", values::text()).by_default("emails")
                .widget("variable-name").placeholder("emails"))
        .needs({{"emails_variable", "Variable name cannot be empty"}, {"folder", "Folder cannot be empty"}})
        .checked_by(can_read)
        .info({{"Account", "account"}, {"Folder", "folder"}})
        .steps([](const Block& block) -> Steps {
            return {assign(text_in(block, "emails_variable"), mail_action(block, "FetchEmailsAction", MailHalf::imap,
                {{"folder", block["folder"].term()}, {"limit", block["limit"].term()}, {"seen", seen_filter(block["seen_status"])}}))};
        });

    static const BlockType send_email = mail_block(MailHalf::smtp, "SendEmail", "Send Email", ActionIcons::EMAIL_SEND, recipients_parameter()
            .add("subject", "Subject", values::text()).by_default(nullptr).optional()
            .add("message", "Message", values::text()).widget("variable-select").hint("is_text", true).placeholder("Body of the email")
            .add("message_as_html", "Send as HTML", values::boolean()).by_default(false))
        .needs({{"message", "Message cannot be empty"}})
        .checked_by(can_send)
        .info({{"Account", "account"}, {"Message", "message", 64}})
        .steps(send);

    // The note is optional, but the message is needed: subject, attachments and the mail that is
    // answered are all taken from it.
    static const BlockType forward_email = mail_block(MailHalf::smtp, "ForwardEmail", "Forward Email", ActionIcons::EMAIL_SEND, message_parameter()
            .add(recipients_parameter())
            .add("subject", "Subject", values::text()).by_default(nullptr).optional()
            .add("additional_message", "Additional Message", values::text()).by_default("").optional()
                .widget("variable-select").hint("is_text", true).placeholder("Optional note prepended to the forwarded email"))
        .needs({{"message", "Email Message variable cannot be empty"}})
        .checked_by(can_send)
        .info({{"Account", "account"}, {"Message", "message"}})
        .steps(forward);

    static const BlockType move = to_folder_block("MoveEmail", "Move Email", "MoveEmailAction");
    static const BlockType copy = to_folder_block("CopyEmail", "Copy Email", "CopyEmailAction");
    // With an empty table the action gets the config and the message alone.
    static const BlockType remove = message_block("DeleteEmail", "Delete Email", ActionIcons::EMAIL_DELETE, "DeleteEmailAction", {})
        .info({{"Account", "account"}});
    // The info is a function because the flag is shown as a translated Yes or No and not as its
    // stored value.
    static const BlockType set_seen = message_block("SetEmailSeen", "Mark Email Seen / Unseen", ActionIcons::EMAIL_READ,
            "SetEmailSeenAction", ParameterTable().add("seen", "Mark as seen", values::boolean()).by_default(true))
        .info([](const Block& block) -> BlockInfo {
            return {{T("SetEmailSeen", "Account").toStdString(), block["account"].text()},
                    {T("SetEmailSeen", "Seen").toStdString(), T("SetEmailSeen", block["seen"].value().truth() ? "Yes" : "No").toStdString()}};
        });

    return {&fetch, &send_email, &forward_email, &move, &copy, &remove, &set_seen};
}
// clang-format on

}
