#include "family_test.h"

#include "editor/core/block/content_hash.h"
#include "editor/core/blocks/ai.h"
#include "editor/core/values/data.h"
#include "editor/core/values/email_client.h"
#include "editor/core/values/options.h"
#include "editor/core/values/tables.h"

using namespace tarvik;
using namespace tarvik::editor;
using testing::AllOf;
using testing::Each;
using testing::HasSubstr;
using testing::Not;
using values::variable;

// Blocks whose work needs Windows, a mail server or the cloud: here it is only recorded.
namespace {

using Services = FamilyTest;

TEST_F(Services, FilesRunCommandsOnWindows)
{
    const std::string module = "file_actions",
                      config =
                          "config=ConfigWinRunActions(timeout=10, as_admin=False, use_likely_area=False, "
                          "sleep_time=1, sensitive_data=False, ignore_length_limit=False, keep_alive=False)";
    const Set from{"source_file", wrap_value("C:/a.txt")}, to{"destination_directory", variable("name")};
    // clang-format off
    check({
        {module, "OpenFolderAction", {{"path_to_directory", wrap_value("C:/Temp")}},
         "WinRunOpenExplorer('C:/Temp', " + config + ")(robot)"},
        {module, "CopyFileAction", {from, to},
         "WinRunCopyFile(source_path='C:/a.txt', destination_path=variables['name'], recursive=False, force=False, " + config + ")(robot)"},
        {module, "RemoveFileAction", {{"path_to_file", wrap_value("C:/a.txt")}},
         "WinRunRemoveFile('C:/a.txt', recursive=False, " + config + ")(robot)"},
        {module, "MoveFileAction", {from, to},
         "WinRunMoveFile(source_path='C:/a.txt', destination_path=variables['name'], " + config + ")(robot)"},
        {"other", "RDPCreateDirectory", {{"path_to_directory", wrap_value("C:/New")}, {"timeout", wrap_value(15)}},
         "WinRunCreateDirectory('C:/New', config=ConfigWinRunActions(timeout=15, use_likely_area=False, ignore_length_limit=False, keep_alive=False))(robot)"},
        {"other", "CloseAllWindowsAction", {}, "WinRunCloseAllOpenWindows(force=False, " + config + ")(robot)"},
    });
    // clang-format on
    EXPECT_EQ(refusal(module, "RemoveFileAction", {{"path_to_file", wrap_value("  ")}}),
              "There is no path of what to remove.");
}

TEST_F(Services, RemoteMachinesStartProgramsAndMoveFiles)
{
    const Set local{"local_path", wrap_value("/tmp/a.txt")}, remote{"remote_path", wrap_value("C:/O'Neill")};
    const std::string command = "robot.start_process(convert_command(PowerShellCommandsFactory.";
    // clang-format off
    check({
        {"other", "StartProcessDesktopAction", {{"command", wrap_value("true 'one argument'")}},
         "subprocess.Popen(split_command(\"true 'one argument'\"))"},
        {"other", "StartProcessRDPAction", {{"command", variable("name")}},
         "robot.start_process(name=variables['name'])"},
        {"other", "RDPOpenUrl", {{"url", wrap_value("example.com")}, {"timeout", wrap_value(30)}},
         "robot.start_process(name=convert_to_url('example.com'), timeout=30)"},
        {"other", "RDPGetFileFromMachine", {local, remote},
         command + "copy_clipboard_file(\"C:/O'Neill\")))\nrobot.transfer_files_from_guests_clipboard(folder_path='/tmp/a.txt')"},
        {"other", "RDPTransferToMachine", {local, {"transfer_mode", wrap_value("Clipboard-Only")}},
         "robot.transfer_files_to_guests_clipboard(file_path='/tmp/a.txt')"},
        {"other", "RDPTransferToMachine", {local, remote, {"transfer_mode", wrap_value("Clipboard")}},
         command + "open_explorer(\"C:/O'Neill\")))\nrobot.transfer_files_to_guests_clipboard(file_path='/tmp/a.txt', paste=True)"},
    });
    // clang-format on
    EXPECT_EQ(refusal("other", "StartProcessRDPAction"), "Command is empty!");
    EXPECT_EQ(refusal("other", "RDPTransferToMachine", {local, {"transfer_mode", wrap_value("Clipboard")}}),
              "No remote directory selected.");
    EXPECT_EQ(refusal("other", "RDPTransferToMachine",
                      {local, remote, {"transfer_mode", wrap_value("Shared Folder")}}),
              "Robot instance is not a RDP Robot!");
    EXPECT_EQ(generate_expressions({block("other", "RDPTransferToMachine",
                                          {local, remote, {"transfer_mode", wrap_value("Shared Folder")}})}),
              "copy('/tmp/a.txt', robot.local_shared_folder())\n" + command +
                  "copy_file(source_path=pathlib.PureWindowsPath("
                  "robot.remote_shared_folder(), pathlib.Path('/tmp/a.txt').name), "
                  "destination_path=\"C:/O'Neill\")))");
}

TEST_F(Services, MessagesCollectThemForTheReport)
{
    const auto message = [](const char* title) {
        return block("message", "NotifierMessageAction",
                     {{"message", wrap_value("amount")},
                      {"title", wrap_value(title)},
                      {"block_id", wrap_value("name")}});
    };
    EXPECT_EQ(generate_expressions({message("")}), "variables['TARVIK_NOTIFICATIONS'].append(Notification("
                                                   "message=as_text(variables['amount']), "
                                                   "msg_type=NotificationType.INFO, "
                                                   "block_id=text_of(lambda: variables['name'], 'name')))");
    // What looks like an expression need not be one.
    BlockPtr root =
        group({message("Sales-2024"), message("two words"), message("'quoted'"), message("list"),
               block("other", "AssignAction",
                     {{"assign_item",
                       {values::assignment(),
                        values::new_assignment("notes", "[str(note) for note in TARVIK_NOTIFICATIONS]")}}})});
    Outcome live = run(*root);
    EXPECT_THAT(live.variables["notes"].as_text(),
                testing::AllOf(HasSubstr("Sales-2024"), HasSubstr("two words"), HasSubstr("title='quoted'"),
                               HasSubstr("title='list'"), HasSubstr("block_id='Ann'")));
    EXPECT_EQ(live, run_as_script(*root));
    EXPECT_EQ(refusal("message", "NotifierMessageAction"), "Message cannot be empty");
}

const char* const ACCOUNT = R"({"has_imap": true, "has_smtp": true, "same_credentials": true,
    "imap": {"kind": "exchangelib", "server": "in.example.com", "username": "ann", "password": "hush", "email_address": "ann@example.com"},
    "smtp": {"kind": "basic", "server": "out.example.com", "username": "", "password": ""}})";

TEST_F(Services, MailUsesAccountsOfTheVault)
{
    MemoryVault vault;
    vault.entries["work"] = ACCOUNT;
    const std::string
        module = "email_v2",
        in = "(config=IMAPExchangelibConfig(server='in.example.com', username='ann', "
             "password=str(copied_secrets['{{SECRET:work#imap.password}}']), "
             "email_address='ann@example.com'), ",
        out = "SendEmailAction(config=SMTPExchangelibConfig(server='out.example.com', username='ann', "
              "password=str(copied_secrets['{{SECRET:work#imap.password}}']), "
              "email_address='ann@example.com'), ";
    const Set account{"account", wrap_value("'work'")}, mail{"message", wrap_value("mail")},
        to{"recipients", wrap_value("info@müller.de, b@example.com")};
    // clang-format off
    check({
        {module, "FetchEmails", {account, {"seen_status", wrap_value("unseen")}},
         "variables['emails'] = FetchEmailsAction" + in + "folder='INBOX', limit=10, seen=False)(robot=robot)"},
        {module, "SendEmail", {account, to, {"subject", wrap_value("Hi")}, {"message", wrap_value("'Dear ' + name")}},
         out + "recipients=['info@müller.de', 'b@example.com'], subject='Hi', message=as_text('Dear ' + variables['name']), message_as_html=False)(robot=robot)"},
        {module, "SendEmail", {account, {"recipients", variable("['c@example.com']")}, {"message", wrap_value("f'{name}!'")}},
         out + "recipients=normalize_recipients(['c@example.com']), subject='', message=f\"{variables['name']}!\", message_as_html=False)(robot=robot)"},
        {module, "MoveEmail", {account, {"message", wrap_value("items")}},
         "MoveEmailAction" + in + "message=variables['items'], destination_folder='Archive')(robot=robot)"},
        {module, "SetEmailSeen", {account, {"message", wrap_value("items")}},
         "SetEmailSeenAction" + in + "message=variables['items'], seen=True)(robot=robot)"},
    });
    // clang-format on
    EXPECT_EQ(
        script_of(block(module, "ForwardEmail", {account, mail, to})),
        out + "recipients=['info@müller.de', 'b@example.com'], subject='Fwd: ' + variables['mail'].subject, "
              "message='', "
              "reply_msg=variables['mail'], attachments=variables['mail'].file_attachments)(robot=robot)");

    EXPECT_EQ(refusal(module, "SendEmail", {account, {"recipients", wrap_value("a@example.com;")}, mail}),
              "Invalid email addresses: ");
    EXPECT_EQ(refusal(module, "DeleteEmail", {{"account", wrap_value("home")}, mail}),
              "The vault has no account \"home\" that reads e-mails.");
    EXPECT_THAT(generate_expressions({block(module, "DeleteEmail", {{"account", wrap_value("home")}, mail})}),
                HasSubstr("IMAPBasicConfig(server='TODO-vault-not-resolved', username='', password='')"));

    // The half for sending still has the password of the time when it had a sign-in of its own.
    vault.entries["work"] = R"({"same_credentials": true,
        "imap": {"kind": "outlook_confidential", "username": "ann", "client_id": "7", "secret": "hush"},
        "smtp": {"kind": "basic", "server": "out.example.com", "username": "bob", "password": "former"}})";
    EXPECT_THAT(
        generate_expressions({block(module, "SendEmail", {account, mail, to})}),
        HasSubstr("config=SMTPOutlookOAuth2ConfidentialConfig(server='out.example.com', username='ann', "
                  "client_id='7', secret=str(copied_secrets['{{SECRET:work#imap.secret}}']))"));
}

TEST_F(Services, MailSendsTheReport)
{
    MemoryVault vault;
    vault.entries["work"] = ACCOUNT;
    ParameterValue by_account(values::account_delivery());
    by_account.fields().set("account", wrap_value("work"));
    const Set to{"recipients", wrap_value("a@example.com")}, not_kept{"save_to_logs", wrap_value(false)};
    const std::string request = "report_request = build_report_request(report_title='Tarvik Editor Report', "
                                "events=with_failures(variables.get('TARVIK_NOTIFICATIONS', []), "
                                "rc.exceptions), "
                                "recipients=['a@example.com'], "
                                "start_time=variables.get('TARVIK_REPORT_START_TIME'), language='cs')\n";
    EXPECT_EQ(generate_expressions({block("message", "NotifierSendReportAction", {to})}),
              request + "report_response = send_report_via_api(robot.ser_fact.cloud_client, report_request)");
    EXPECT_THAT(
        generate_expressions({block("message", "NotifierSendReportAction", {to, {"delivery", by_account}})}),
        HasSubstr(request + "report_response = generate_report_via_api(robot.ser_fact.cloud_client, "
                            "report_request)\nSendEmailAction(config=SMTPExchangelibConfig("));
    EXPECT_EQ(refusal("message", "NotifierSendReportAction",
                      {to, {"delivery", ParameterValue(values::account_delivery())}}),
              "Choose the e-mail account that sends the report.");
    BlockPtr root = group({block("message", "NotifierSendReportAction", {to, not_kept})});
    EXPECT_EQ(run(*root).failures, run_as_script(*root).failures);
}

TEST_F(Services, NoReportOfAFailedRunTellsOfSuccess)
{
    MemoryVault vault;
    vault.entries["work"] = ACCOUNT;
    ParameterValue by_account(values::account_delivery());
    by_account.fields().set("account", wrap_value("work"));
    const auto scroll = [](const char* clicks, bool is_required) { // 13 times fails
        return block("mouse_actions", "ScrollAction",
                     {{"clicks", variable(clicks)}, {"required_success", wrap_value(is_required)}});
    };
    const auto send = block("message", "NotifierSendReportAction",
                            {{"recipients", wrap_value("a@example.com")},
                             {"delivery", by_account},
                             {"save_to_logs", wrap_value(false)},
                             {"enable_execution", wrap_value("Run Always")}});
    const auto reported = [&](const BlockPtr& work) {
        BlockPtr root = group({work, send});
        std::vector<std::string> reports;
        for (const Outcome& outcome : {run(*root), run_as_script(*root)})
            reports.push_back(outcome.calls.as_list().back().as_text());
        return reports;
    };
    const BlockPtr loop =
        block("loop", "LoopOverAction", {{"iterable", wrap_value("[12, 13, 14]")}}, {scroll("item", true)});
    EXPECT_THAT(reported(loop),
                Each(AllOf(HasSubstr("status=40"), HasSubstr("nothing moves ("), HasSubstr(": 13)"))));
    EXPECT_THAT(reported(scroll("13", false)), Each(Not(HasSubstr("status=40"))));
}

TEST_F(Services, OlderMailClientsStillRun)
{
    MemoryVault vault;
    ParameterValue account = ParameterValue(*email_client_parameter("", "").choices[3].type);
    account.fields().set("server", wrap_value("in.example.com"));
    account.fields().set("username", variable("name"));
    EXPECT_EQ(refusal("message", "CreateEmailClientAction", {{"email_client", account}}),
              "Password cannot be empty");
    account.fields().set("password", values::hidden_text(Secret("hush")));

    const Set uuid{"email_uuid", wrap_value("7")};
    BlockPtr root = group({
        block("message", "CreateEmailClientAction", {{"email_client", account}}),
        block("message", "MoveEmail", {uuid, {"destination_folder", wrap_value("Done")}}),
        block("message", "DeleteEmail", {uuid}),
        block("message", "SendEmail",
              {{"recipients", wrap_value("a@example.com")}, {"expression", wrap_value("name")}}),
    });
    Outcome live = run(*root);
    EXPECT_EQ(live.failures, Value(ValueList()));
    EXPECT_THAT(live.variables["email_client"].as_text(),
                HasSubstr("password='hush', port=993, starttls=True"));
    EXPECT_EQ(live, run_as_script(*root));
    EXPECT_EQ(
        generate_expressions({block("message", "SendEmail",
                                    {{"recipients", wrap_value("?")}, {"expression", wrap_value("")}})}),
        "# TODO: Fix recipient emails\n# TODO: Fix message\nsend_email(variables['email_client'], "
        "['nobody@example.invalid'], None, 'Dummy message')");
    EXPECT_EQ(refusal("message", "DeleteEmail", {uuid}), "Variable 'email_client' not found in context");
}

TEST_F(Services, ReadDocuments)
{
    const Set pdf{"file_path", wrap_value("a.pdf")}, into{"variable_name", wrap_value("x")};
    const auto exported = [](const std::string& module, const std::string& name, const Values& values) {
        return generate_expressions({block(module, name, values)});
    };
    EXPECT_EQ(exported("pdf", "ProcessInvoiceAction", {pdf, into}),
              "variables['x'] = pdf_process_invoice('a.pdf', robot)");
    EXPECT_EQ(exported("pdf", "TarvikReaderAction",
                       {pdf, into, {"order_number_formats", wrap_value(".* ODR.*; B")}}),
              "variables['x'] = pdf_parse_reader('a.pdf', ['.* ODR.*', 'B'], None, False)");
    EXPECT_EQ(exported("pdf", "ExtractPDFAction",
                       {pdf,
                        into,
                        {"elements_lookup",
                         {values::search_table(), search_table({{{"total", text_on_screen("Total")}}})}}}),
              "variables['x'] = pdf_extract_values('a.pdf', [['total', tarvik.Text('Total')]])");
    EXPECT_EQ(exported("pdf", "AddImageToPDFAction",
                       {{"input_file_path", wrap_value("a.pdf")},
                        {"output_file_path", variable("name")},
                        {"image_path", wrap_value("b.png")}}),
              "pdf_add_image('a.pdf', variables['name'], 'b.png', 0, 0, None, None, True)");

    ParameterValue path(values::variable_source());
    path.fields().set("variable_name", wrap_value("items[0]"));
    const auto template_of = [](const char* type) {
        return Set{"values", {values::text_table(), ValueList{ValueList{"age", type}}}};
    };
    EXPECT_EQ(exported("ai", "ProcessTextAction", {{"source", path}, template_of("list[integer]")}),
              "variables['processed_text'] = process_document_to_structured_data(robot, "
              "variables['items'][0], {'age': 'list[int]'}, '', "
              "method='text', image_context_enabled=False, json_schema='')");
    EXPECT_ANY_THROW(exported("ai", "ProcessTextAction", {{"source", path}, template_of("datetime")}));
}

TEST_F(Services, KnowWhetherBlocksOfTheAiWereChanged)
{
    BlockPtr prompt = block("ai", "GenerateEditorAction", {}, {block("other", "SleepAction")});
    EXPECT_TRUE(are_as_generated(*prompt));
    EXPECT_TRUE(are_as_generated(*prompt->copy()));
    prompt->children()[0]->set("timeout", wrap_value(7));
    EXPECT_FALSE(are_as_generated(*prompt));
    EXPECT_FALSE(are_as_generated(*prompt->copy())) << "loading and copying is no answer of the AI";
    prompt->set("title", wrap_value("Wait"));
    EXPECT_EQ(prompt->children().size(), 1) << "a new title leaves the blocks alone";
}

TEST_F(Services, TakeOverBlocksOfTheAi)
{
    BlockPtr prompt = block("ai", "GenerateEditorAction", {});
    EXPECT_FALSE(take_new_actions(*prompt));
    const std::vector<BlockPtr> made{block("screen", "ClearMasksAction")};
    Value answer = values::new_ai_prompt("Forget them");
    answer.as_map()["actions"] = kept(snapshot(made));
    answer.as_map()["actions_hash"] = calculate_actions_hash(made);
    prompt->set("prompt", {values::ai_prompt(), answer});
    prompt->insert_children(0, take_new_actions(*prompt).value());
    EXPECT_EQ(prompt->children()[0]->unique_id(), made[0]->unique_id());
    EXPECT_TRUE(are_as_generated(*prompt));
    EXPECT_FALSE(take_new_actions(*prompt)) << "once";
    EXPECT_EQ(generate_expressions({prompt}),
              "with rc.run_on_success():\n    rc.check_should_run()\n    robot.clear_screen_masks()");
}

}
