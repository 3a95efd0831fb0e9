/*
 * Defines the blocks that collect messages and send them, as a report or straight to Slack or
 * Teams. Added messages gather in the variable TARVIK_NOTIFICATIONS, and the report reads that
 * list together with the failures. A report is sent by the cloud client or is only generated there
 * and mailed from an account, as the delivery parameter decides. In both cases the answer is kept
 * in report_response, which send_report needs afterwards to save a copy to the logs.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/blocks/recipients.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/run/action_context.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/mail_account.h"
#include "editor/core/values/options.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"

namespace tarvik::editor {

namespace {

constexpr const char* MODULE = "message";
// The name of the variable is shared by the adding and the reading side. Both must use this
// constant, or the report would miss the messages.
constexpr const char* NOTIFICATIONS = "TARVIK_NOTIFICATIONS";

std::string translated(const char* context, const char* text)
{
    return T(context, text).toStdString();
}

// What was collected so far
Term notifications()
{
    // An unset variable gives an empty list, so the first message and a report without messages
    // need no special case.
    return the_variables().member("get").call({NOTIFICATIONS, list({})});
}

Term report_entries()
{
    return support("with_failures").call({notifications(), setting("failures")});
}

// Messages for the report

Term notification(const Block& block)
{
    // The chosen value is turned into the name of its enum member, so the script refers to a
    // member of NotificationType and not to a bare string.
    const std::string type = member_name(chosen<NotificationType>(block["msg_type"]));
    std::vector<Term::Argument> arguments{{"message", text_for_readers(text_in(block, "message"))},
                                          {"msg_type", support("NotificationType").member(type)}};
    // Empty fields are left out of the call, so Notification uses its own defaults for them. A
    // section ID of two spaces is trimmed to nothing and left out too, and " orders " is passed as
    // orders.
    for (const char* name : {"block_id", "section_title", "title"})
        if (std::string text = trim(text_in(block, name)); !text.empty())
            arguments.emplace_back(name, typed(std::move(text)));
    return support("Notification").call(std::move(arguments));
}

// In a new list, so that whoever shows the variables hears of it.
void add_notification(Block& block, ActionContext& context)
{
    PyRef added = list_of({context.evaluate(notification(block))});
    // operator.add joins the two lists into a third, so the list that others may hold stays as it
    // was. With [a] before and b added, the variable is set to [a, b].
    PyRef before = context.evaluate(notifications());
    context.set_variable(NOTIFICATIONS, PyRef::imported("operator", "add").call({before, added}));
}

BlockInfo notification_info(const Block& block)
{
    constexpr const char* context = "NotifierMessageAction";
    std::string type = block["msg_type"].value().as_text();
    // The stored value is in lower case, so "info" is shown as "Info". Just the first letter is
    // taken from the upper-case copy.
    type[0] = ascii_upper(type)[0];
    BlockInfo info{{translated(context, "Type"), type},
                   {translated(context, "Message"), shortened(text_shown(block, "message"), 64)}};
    // The section is shown when its ID is more than spaces, cut to 32 characters where the message
    // gets 64.
    if (std::string section = trim(text_shown(block, "block_id")); !section.empty())
        info.emplace_back(translated(context, "Section"), shortened(section, 32));
    return info;
}

// The report

bool is_sent_by_account(const Block& block)
{
    // Types are told apart by their address, so account_delivery must hand out the same object
    // each time. A copy of the type would not be recognised here.
    return &block["delivery"].type() == &values::account_delivery();
}

std::string account(const Block& block)
{
    // The account sits inside the delivery value, so this has a meaning only when
    // is_sent_by_account is true. Callers ask that first.
    return normalize_vault_key(block["delivery"]["account"].text());
}

Steps report(const Block& block)
{
    // The recipients are checked while the steps are built, so wrong ones throw before anything is
    // generated or sent, in a run and in an export alike.
    check_recipients(block["recipients"]);
    const Term to = recipients(block["recipients"]), title = block["report_title"].term();
    const Term cloud = the_robot().member("ser_fact").member("cloud_client"),
               request = local("report_request");
    // The request is stored under a name because the next step refers to it. The start time is
    // read with get, so a variable that was never set gives None.
    Steps steps{
        let("report_request",
            support("build_report_request")
                .call({{"report_title", title},
                       {"events", report_entries()},
                       {"recipients", to},
                       {"start_time", the_variables().member("get").call({"TARVIK_REPORT_START_TIME"})},
                       {"language", block["language"].term()}}))};
    // Here the cloud service sends the report itself, and one call completes the job.
    if (!is_sent_by_account(block)) {
        steps.push_back(let("report_response", support("send_report_via_api").call({cloud, request})));
        return steps;
    }
    // Here the service makes the page and the account sends it. The mail takes its body from
    // report_response, so this step must come first. Recipients and title are given to both the
    // request and the mail.
    steps.push_back(let("report_response", support("generate_report_via_api").call({cloud, request})));
    steps.push_back(imported("tarvik.actions.email", "SendEmailAction")
                        .call({{"config", mail_config(account(block), MailHalf::smtp)},
                               {"recipients", to},
                               {"subject", title},
                               {"message", local("report_response").member("html_report")},
                               {"message_as_html", true}})
                        .call({{"robot", the_robot()}}));
    return steps;
}

// Delivery without an account has nothing to check here. The recipients are left to report, which
// checks them for both ways.
void can_send_report(const Block& block, ActionContext&)
{
    if (!is_sent_by_account(block))
        return;
    // An empty account gets its own message before the general check, so the user reads that none
    // was chosen.
    if (account(block).empty())
        throw ValueError(T("MailAccount", "Choose the e-mail account that sends the report.").toStdString());
    check_mail_account(account(block), MailHalf::smtp);
}

void send_report(Block& block, ActionContext& context)
{
    // The report has gone out once this returns, and report_response is set for the page saved
    // below. If it throws, nothing is saved.
    context.carry_out(report(block), block);
    if (!block["save_to_logs"].value().truth())
        return;
    // A copy that can't be saved must not make the block fail, since the report is already sent
    // and a repeat would send it twice. The failure is logged as a warning. The plain text is
    // rendered here from the entries, while the page comes from the answer.
    try {
        context.evaluate(support("dump_report_html_to_log_folder")
                             .call({local("report_response").member("html_report"), setting("log_folder"),
                                    support("render_report_plain_text")
                                        .call({block["report_title"].term(), report_entries()})}));
    } catch (const std::exception& error) {
        get_editor_logger("action.notifier")
            .warning("Report sent but failed to dump report to logs: " + exception_text(error));
    }
}

// clang-format off
BlockTypeBuilder message_block(const char* class_name, const char* name, ActionIcons icon, const ParameterTable& own)
{
    // The parameters come as a whole table from the caller; only the menu, the place it is offered
    // and the module are common to the four blocks.
    return BlockTypeBuilder(base_block(), MODULE, class_name, name)
        .menu(ActionMenuPath::NOTIFICATION).offered_at(ActionMenuTarget::SIDEBAR).icon(icon)
        .parameters(own);
}

}

std::vector<const BlockType*> message_blocks()
{
    // The step for a script appends to the list in place and needs the variable to exist by then.
    // A run uses add_notification, which also works when it does not. Both build the message with
    // notification, so a new field belongs there.
    static const BlockType add_message = message_block("NotifierMessageAction", "Add Message", ActionIcons::MESSAGE_ADD, ParameterTable()
            .add("message", "Message", values::text()).widget("variable-select").hint("is_text", true)
                .tooltip("The report shows Markdown: **bold**, *italic*, [links](https://example.com).")
            .add("msg_type", "Type", values::choice<NotificationType>()).by_default("info")
            .add("title", "Title", values::text()).by_default("").optional().variable()
                .tooltip("Stands in place of the type's name.")
            .add("block_id", "Section ID", values::text()).by_default("").optional().variable().widget("variable-select")
                .tooltip("Messages with the same ID stand in one section of the report; without one, in the first. Nobody sees "
                         "the ID, so two sections may have the same title. An expression, such as one with the ID of an e-mail, "
                         "makes a section for each pass of a loop.")
            .add("section_title", "Section Title", values::text()).by_default("").optional().variable().widget("variable-select")
                .tooltip("The title of the section. The first message with the ID decides it; without a title it is the ID."))
        .needs({{"message", "Message cannot be empty"}})
        .info(notification_info)
        .completed_by([](Block& block) {
            block.take_older("bold");
            block.take_older("italic");
        })
        .steps([](const Block& block) -> Steps { return {expression(NOTIFICATIONS).member("append").call({notification(block)})}; })
        .with([](BlockType& type) { type.run = add_notification; });

    // The steps are the same in a run and in a script, but saving to the logs is done by
    // send_report and is not one of the steps. A change to save_to_logs therefore does not alter
    // what report gives.
    static const BlockType send = message_block("NotifierSendReportAction", "Send As Email", ActionIcons::MESSAGE_SEND, ParameterTable()
            .add("recipients", "Recipients", values::text()).variable()
                .placeholder("Example: ann@example.com; bob@example.com; ...")
            .add("report_title", "Report Subject", values::text()).by_default("Tarvik Editor Report").variable()
            .add("language", "Language", values::choice<ReportLanguage>()).by_default("cs")
                .tooltip("The report is in this language, however it is sent.")
            .add(report_delivery_parameter("delivery", "Delivery"))
            .add("save_to_logs", "Save report to logs", values::boolean()).by_default(true).optional()
                .tooltip("Keeps the report in the folder of the logs too, as a page and as plain text."))
        .completed_by([](Block& block) { block.take_older("email_client_variable"); })
        .checked_by(can_send_report)
        .info([](const Block& block) {
            constexpr const char* context = "NotifierSendReportAction";
            BlockInfo info{{translated(context, "Subject"), shortened(block["report_title"].text(), 32)},
                           {translated(context, "Recipients"), shortened(block["recipients"].text(), 64)}};
            // The account is shown just for a delivery that has one; reading it for another would
            // look up a field of the wrong choice.
            if (is_sent_by_account(block))
                info.emplace_back(translated(context, "Account"), shortened(account(block), 32));
            return info;
        })
        .steps(report)
        .with([](BlockType& type) { type.run = send_report; });

    // The token is marked as secret, while the channel and the message are plain. The three are
    // passed by position in the order of the table.
    static const BlockType slack = message_block("SendSlackMessage", "Send Slack Message", ActionIcons::SLACK_ICON, ParameterTable()
            .add("slack_token", "Slack Token", values::text()).secret()
            .add("channel_id", "Channel ID", values::text())
            .add("message", "Message", values::text()))
        .info({{"Message", "message", 64}})
        .steps([](const Block& block) -> Steps {
            return {support("send_slack_message").call({block["slack_token"].term(), block["channel_id"].term(), block["message"].term()})};
        });

    // The address of the webhook is marked as secret, as whoever has it can post to the channel.
    // It goes first in the call, before the message.
    static const BlockType teams = message_block("SendTeamsMessage", "Send Teams Message", ActionIcons::TEAMS_ICON, ParameterTable()
            .add("webhook_url", "Webhook URL", values::text()).secret()
            .add("message", "Message", values::text()))
        .info({{"Message", "message", 64}})
        .steps([](const Block& block) -> Steps {
            return {support("send_message_to_teams").call({block["webhook_url"].term(), block["message"].term()})};
        });

    return {&add_message, &send, &slack, &teams};
}
// clang-format on

}
