/*
 * Each block but the creating one looks up a mail client that an earlier step has put into a
 * variable. The creating block assigns the client, has_client checks before a run that the name
 * really holds one, and the steps pass the variable as the first argument of a support function.
 * Sending also has its own way of writing a script, which marks bad input with comments and writes
 * the step all the same.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/blocks/recipients.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/run/action_context.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/email_client.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"

#include <fmt/format.h>

// Blocks for mail that keep a client in a variable. Older files hold them; no menu offers them.
namespace tarvik::editor {

namespace {

// The name is used as an expression, so the step refers to the variable and does not pass its name
// as text.
Term client(const Block& block)
{
    return expression(text_in(block, "email_client_variable"));
}

void has_client(const Block& block, ActionContext& context)
{
    const std::string name = text_in(block, "email_client_variable");
    // The lookup uses get, so a name that was never set gives None and the plain message below,
    // not a Python KeyError. A variable that holds any other false value is reported as not found
    // too.
    PyRef client = context.evaluate(the_variables().member("get").call({name}));
    if (!client.truth())
        throw ValueError(fmt::format("Variable '{}' not found in context", name));
    // The name of the class is compared, so an object of a subclass with another name is refused.
    if (client.type_name() != "EmailClient")
        throw ValueError(fmt::format("Variable '{}' is not an EmailClient", name));
}

// Wrong recipients are reported before the variable is looked up, so that fault shows even when no
// client has been made.
void can_send(const Block& block, ActionContext& context)
{
    check_recipients(block["recipients"]);
    has_client(block, context);
}

Steps send(const Block& block)
{
    const std::string message = text_in(block, "expression");
    // The arguments go by position, so their order is part of the contract with send_email. The
    // message is an expression: 'Invoice: ' + number is worked out in the script, while an empty
    // one becomes the text "Dummy message".
    return {support("send_email")
                .call({client(block), recipients(block["recipients"]), block["subject"].term(),
                       message.empty() ? Term("Dummy message") : expression(message)})};
}

void write_send(const Block& block, PythonGenerationContext& ctx)
{
    // Only a ValueError turns into a comment; another exception leaves the function. The comments
    // are written before the step, so they stand above the call they speak of.
    try {
        check_recipients(block["recipients"]);
    } catch (const ValueError&) {
        ctx.comment("TODO: Fix recipient emails");
    }
    if (text_in(block, "expression").empty())
        ctx.comment("TODO: Fix message");
    // The step is written whatever was found above. With no message it holds the text "Dummy
    // message" under its comment.
    ctx.write(send(block), block);
}

// clang-format off
BlockTypeBuilder client_block(const char* class_name, const char* name, ActionIcons icon, const ParameterTable& own)
{
    // The module name matters: MoveEmail, DeleteEmail and SendEmail are class names in mail.cpp
    // too, where the module is email_v2, so a class name alone does not tell the types apart.
    return BlockTypeBuilder(base_block(), "message", class_name, name)
        .menu(ActionMenuPath::EMAIL).icon(icon)
        .parameters(own);
}

ParameterTable client_variable()
{
    // The default is the same name that the creating block saves to, so blocks left at their
    // defaults fit together. Change both or neither.
    return ParameterTable().add("email_client_variable", "Email Client Variable", values::text())
        .by_default("email_client").placeholder("email_client");
}

ParameterTable folder(const char* name, const char* label)
{
    return ParameterTable().add(name, label, values::text()).by_default("INBOX").variable().placeholder("INBOX");
}

}

std::vector<const BlockType*> mail_client_blocks()
{
    // The table is shared by the blocks for moving and deleting, so a change here reaches both.
    static const ParameterTable uuid = ParameterTable().add("email_uuid", "Email UUID", values::text()).variable();

    // Its client variable is the name to be assigned, so this block is not checked by has_client.
    // It verifies the credentials in place of that, and the run's context decides through the
    // callback which fields count as blank.
    static const BlockType create = client_block("CreateEmailClientAction", "Create Client (deprecated)", ActionIcons::EMAIL, ParameterTable()
            .add(email_client_parameter("email_client", "Email Client"))
            .add("email_client_variable", "Save Client To Variable", values::text()).by_default("email_client")
                .placeholder("email_client").widget("variable-name"))
        .needs({{"email_client_variable", "Variable name cannot be empty"}})
        .checked_by([](const Block& block, ActionContext& context) {
            verify_credentials(block["email_client"], [&](const ParameterValue& field) { return context.is_blank(field); });
        })
        .info({{"Client", "email_client_variable"}})
        .steps([](const Block& block) -> Steps {
            return {assign(text_in(block, "email_client_variable"), block["email_client"].term())};
        });

    // Here the mails are read into a variable of their own, and extract_emails is also given the
    // temp_dir setting. The five arguments go by position: client, folder, directory, limit and
    // filter.
    static const BlockType extract = client_block("ExtractEmails", "Read Emails (deprecated)", ActionIcons::EMAIL_READ, client_variable()
            .add(folder("folder", "Folder"))
            .add("limit", "Limit", values::integer()).by_default(10).optional()
            .add("emails_variable", "Save Emails To Variable", values::text()).by_default("emails_data")
                .placeholder("emails_data").widget("variable-name")
            .add("seen_status", "Filter by seen status", values::choice<EmailSeenStatus>()).by_default("unset"))
        .needs({{"emails_variable", "Variable name cannot be empty"}, {"folder", "Folder name cannot be empty"}})
        .checked_by(has_client)
        .info({{"Folder", "folder"}})
        .steps([](const Block& block) -> Steps {
            return {assign(text_in(block, "emails_variable"), support("extract_emails").call({client(block), block["folder"].term(),
                setting("temp_dir"), block["limit"].term(), seen_filter(block["seen_status"])}))};
        });

    // The UUID is the last parameter of the block but the second argument of the call, before both
    // folders. Source and destination are easy to swap here, as both are folder names.
    static const BlockType move = client_block("MoveEmail", "Move Email (deprecated)", ActionIcons::EMAIL_MOVE, client_variable()
            .add(folder("source_folder", "Source Folder")).add(folder("destination_folder", "Folder")).add(uuid))
        .needs({{"email_uuid", "Email UUID cannot be empty"}, {"source_folder", "Source Folder cannot be empty"},
                {"destination_folder", "Destination Folder cannot be empty"}})
        .checked_by(has_client)
        .info({{"Source", "source_folder"}, {"Destination", "destination_folder"}})
        .steps([](const Block& block) -> Steps {
            return {support("move_email").call({client(block), block["email_uuid"].term(), block["source_folder"].term(),
                                                block["destination_folder"].term()})};
        });

    // Needs the source folder along with the UUID, and passes the client, the UUID and the folder
    // in that order.
    static const BlockType remove = client_block("DeleteEmail", "Delete Email (deprecated)", ActionIcons::EMAIL_DELETE, client_variable()
            .add(folder("source_folder", "Source Folder")).add(uuid))
        .needs({{"email_uuid", "Email UUID cannot be empty"}, {"source_folder", "Source Folder cannot be empty"}})
        .checked_by(has_client)
        .info({{"Source", "source_folder"}})
        .steps([](const Block& block) -> Steps {
            return {support("delete_email").call({client(block), block["email_uuid"].term(), block["source_folder"].term()})};
        });

    // Carrying out the block and writing it to a script both use send, but writing goes through
    // write_send for the comments. A change to the call belongs in send, so that the two stay
    // alike.
    static const BlockType send_email = client_block("SendEmail", "Send Email (deprecated)", ActionIcons::EMAIL_SEND, client_variable()
            .add("recipients", "Recipients", values::text()).variable().placeholder("Example: ann@example.com; bob@example.com; ...")
            .add("subject", "Subject", values::text()).by_default(nullptr).optional().variable()
            .add("expression", "Expression", values::text()).widget("variable-select").hint("is_text", true)
                .placeholder("Example: 'Invoice-id: ' + variable_name or 'My message with text'"))
        .needs({{"expression", "Message cannot be empty"}})
        .checked_by(can_send)
        .info({{"Message", "expression", 64}})
        .steps(send)
        .with([](BlockType& type) { type.script = write_send; });

    return {&create, &extract, &move, &remove, &send_email};
}
// clang-format on

}
