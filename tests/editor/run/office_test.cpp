/*
 * Builds whole scenarios of the kind used in offices, such as filling forms from a CSV file,
 * forwarding mail or reading a PDF, and checks that a direct run and the exported script have the
 * same outcome. The fixture's small helpers each make one block, so that a scenario reads like a
 * list of steps. SetUp() prepares what the blocks refer to: the orders file and the vault entry
 * for the mail account. On request the scripts are also written to a folder.
 */
#include "family_test.h"

#include "editor/core/blocks/families.h"
#include "editor/core/values/data.h"
#include "editor/core/values/tables.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"

using namespace tarvik;
using namespace tarvik::editor;
using values::variable;

namespace {

// What people in an office let a robot do. To read their scripts: TARVIK_SCRIPTS=folder
// build/bin/test_editor_run
class Office : public FamilyTest
{
protected:
    // Holds orders.csv. It has to outlive the runs, because orders() puts the path of the file
    // into its block.
    TemporaryFolder folder;
    MemoryVault vault;

    void SetUp() override
    {
        // The second row leaves Item and Due empty and the price has a decimal comma, so the
        // scenarios meet gaps and numbers that are not written as in Python.
        write_file(folder.path() / "orders.csv",
                   "Customer;Item;Price;Due\nAnn Lee;Lamp;12,50;2027-01-05\nBob;;7;\n");
        const std::string half = R"({"kind": "basic", "server": "mail.example.com", "username": "ann",)"
                                 R"( "password": "pass"})";
        // The entry is a JSON object that holds the same server and login twice, for fetching
        // under "imap" and for sending under "smtp". Its key is the account name that the mail
        // blocks use.
        vault.entries["office"] = R"({"imap": )" + half + R"(, "smtp": )" + half + "}";
    }

    static BlockPtr click(const ParameterValue& on)
    {
        return block("mouse_actions", "ClickAction", {{"search_object", on}});
    }
    static ParameterValue field(const std::string& label)
    {
        ParameterValue value(values::search_object("Input"));
        value.fields().set("text", wrap_value(label));
        return value;
    }
    // The label is taken literally, the code is an expression: type("Total", "total") finds the
    // input labelled Total and types the value of the variable total.
    static BlockPtr type(const std::string& label, const std::string& code)
    {
        return block("keyboard_actions", "TypeText",
                     {{"search_object", field(label)}, {"text", variable(code)}});
    }
    // The code is evaluated when the block runs, so set("left", "left - 1") counts down.
    static BlockPtr set(const std::string& name, const std::string& code)
    {
        return block("other", "AssignAction",
                     {{"assign_item", {values::assignment(), values::new_assignment(name, code)}}});
    }
    static BlockPtr section(const std::string& title, std::vector<BlockPtr> children)
    {
        return block("markup", "Section", {{"title", wrap_value(title)}}, std::move(children));
    }
    // The name of the loop variable comes first, then the expression to loop over, in the order of
    // a Python for statement.
    static BlockPtr for_each(const std::string& item, const std::string& items,
                             std::vector<BlockPtr> children)
    {
        return block("loop", "LoopOverAction",
                     {{"iterable", wrap_value(items)}, {"iterator", wrap_value(item)}}, std::move(children));
    }
    static BlockPtr only_if(const std::string& condition, std::vector<BlockPtr> then,
                            std::vector<BlockPtr> otherwise = {})
    {
        // Both branches are created even if one has no blocks, so the condition has its two
        // children in the order true, false.
        return block("condition", "ConditionAction", {{"condition", wrap_value(condition)}},
                     {Block::create(truthy_block(), {}, std::move(then)),
                      Block::create(falsy_block(), {}, std::move(otherwise))});
    }
    BlockPtr orders() const
    {
        // The comma has to be named as the decimal sign for "12,50" to be read as a number. The
        // method is not static because the path depends on the fixture's folder.
        return block("other", "LoadCSVFileAction",
                     {{"file_path", wrap_value((folder.path() / "orders.csv").string())},
                      {"variable_name", wrap_value("orders")},
                      {"decimal", wrap_value(",")}});
    }
    static BlockPtr mail(const std::string& to, const std::string& subject, const std::string& message)
    {
        return block("email_v2", "SendEmail",
                     {{"account", wrap_value("office")},
                      {"recipients", wrap_value(to)},
                      {"subject", wrap_value(subject)},
                      {"message", wrap_value(message)}});
    }
    // Changes the block it is given and returns the same one, so that the call can stand in a list
    // of children.
    static BlockPtr state(BlockPtr block, const char* mode)
    {
        block->set("enable_execution", wrap_value(mode));
        return block;
    }
};

TEST_F(Office, WorkIsDoneByARunAndByItsScript)
{
    const auto get = [](const std::string& label, const std::string& name) {
        return block("input_actions", "GetAction",
                     {{"search_object", field(label)}, {"variable_name", wrap_value(name)}});
    };
    const auto url = [](const std::string& address) {
        return block("other", "GoToUrlAction", {{"url", wrap_value("'" + address + "'")}});
    };
    // The message is an expression too, as in sentence('Order of ', order['Customer']).
    const auto note = [](const std::string& message, const char* type = "info") {
        return block(
            "message", "NotifierMessageAction",
            {{"message", wrap_value(message)}, {"msg_type", {values::choice<NotificationType>(), type}}});
    };
    // The names on the left become the keys of the result, which the PDF scenario reads as
    // invoice['Number'] and invoice['Total'].
    const SearchObjectKeyword on_invoice{
        {{"Total", text_on_screen("Total amount")}, {"Number", text_on_screen("Invoice number")}}};

    // Each name also serves as a file name, so it must be unique and fit for one. Some scenarios
    // leave the straight path on purpose. In "with_a_way_back" the 13 scrolls fail, after which
    // "Cancel" runs because of the failure and "Log out" in any case. In "only_what_is_due" a row
    // without a due date gets a warning and ContinueAction, which passes over the click on "Send"
    // behind the condition. In "own_code" the total of 12.5 exceeds 10, so the code adds a
    // variable whose name has a space in it and is thus no Python identifier.
    const std::pair<const char*, BlockPtr> scenarios[]{
        {"web_form_from_csv",
         group({url("https://shop.example/new"), orders(),
                for_each("order", "orders",
                         {type("Customer", "order['Customer']"), type("Item", "order['Item']"),
                          type("Price", "float(order['Price'])"), click(text_on_screen("Save"))})})},
        {"mails_with_attachments",
         group({block("email_v2", "FetchEmails", {{"account", wrap_value("office")}}),
                for_each("message", "emails",
                         {block("email_v2", "ForwardEmail",
                                {{"account", wrap_value("office")},
                                 {"message", wrap_value("message")},
                                 {"recipients", wrap_value("books@example.com")}}),
                          block("email_v2", "MoveEmail",
                                {{"account", wrap_value("office")}, {"message", wrap_value("message")}})})})},
        {"desktop_program",
         group({section("Open the order", {click(text_on_screen("Orders")), type("Number", "amount"),
                                           block("keyboard_actions", "KeyShortcut",
                                                 {{"key", {values::keys(), ValueList{"ENTER"}}}})}),
                section("Take over the price", {get("Price", "price"), set("gross", "amount * 1.21"),
                                                type("Gross", "sentence('Gross: ', gross)")})})},
        {"pdf_values_into_a_table",
         group({block("pdf", "ExtractPDFAction",
                      {{"file_path",
                        wrap_value((support_folder() / "../../examples/pages/invoice.pdf").string())},
                       {"variable_name", wrap_value("invoice")},
                       {"elements_lookup", {values::search_table(), search_table(on_invoice)}}}),
                click(text_on_screen("New row")), type("Number", "invoice['Number']"),
                type("Total", "invoice['Total']")})},
        {"report_by_mail",
         group({orders(), for_each("order", "orders", {note("sentence('Order of ', order['Customer'])")}),
                mail("ann@example.com; bob@example.com", "Orders of today",
                     "sentence('There are ', len(orders), ' orders, worth ', amount)")})},
        {"only_what_is_due",
         group({orders(), for_each("order", "orders",
                                   {only_if("order['Due']", {type("Due", "order['Due']")},
                                            {note("sentence('Not due: ', order['Customer'])", "warning"),
                                             block("loop", "ContinueAction")}),
                                    click(text_on_screen("Send"))})})},
        {"with_a_way_back", group({click(text_on_screen("Start")),
                                   block("mouse_actions", "ScrollAction", {{"clicks", wrap_value(13)}}),
                                   state(click(text_on_screen("Cancel")), "Run on Failure"),
                                   state(click(text_on_screen("Log out")), "Run Always")})},
        {"own_code", group({set("total", "12.5"),
                            block("other", "PythonCodeBlock",
                                  {{"comment", wrap_value("Check the total")},
                                   {"code", wrap_value("def run(robot, variables):\n"
                                                       "    if variables['total'] > 10:\n"
                                                       "        variables['needs approval'] = True\n")}}),
                            type("Total", "total")})},
        {"wait_and_read",
         group({block("input_actions", "WaitForAction", {{"search_object", text_on_screen("Ready")}}),
                block("loop", "LoopWhileAction", {{"condition", wrap_value("left > 7")}},
                      {click(text_on_screen("Next")), set("left", "left - 1")}),
                get("Result", "result"), set("day", "CONSTANTS['FULL_DATE']")})},
        {"one_click", group({click(text_on_screen("Save"))})},
    };
    // Null if the variable is not set; then no files are written.
    const char* shown = std::getenv("TARVIK_SCRIPTS");
    for (const auto& [name, root] : scenarios) {
        SCOPED_TRACE(name);
        // This script, with German formats, is for reading: it goes into the file and into the
        // message of a mismatch. run_as_script() gets just the blocks and none of these settings.
        const std::string script = generate_code(
            *root,
            {.locale_name = "de_DE",
             .locale_formats = {{"datetime", ValueMap{{"format", "d.M.y HH:mm:ss"}}},
                                {"date", ValueMap{{"format", "d.M.y"}}},
                                {"decimal", ValueMap{{"format", nullptr}, {"group_separator", false}}}}});
        if (shown)
            write_file(std::filesystem::path(shown) / (std::string(name) + ".py"), script);
        // Compares the outcomes without asking for success, since a scenario may contain a step
        // that fails. Failures have to be the same on both sides.
        EXPECT_EQ(run(*root), run_as_script(*root)) << script;
    }
}

}
