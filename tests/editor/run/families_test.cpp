/*
 * Checks the block families, test by test, against the Python code they export and against what
 * they do when they run. Many cases are rows for check(): module, block type, values and expected
 * code. refusal() gives the message with which a block turns down missing or wrong values. Where a
 * line of code says too little, a tree is run live by run() and as its exported script by
 * run_as_script(), and the outcomes, made of failures, variables and calls, are compared. The
 * tests of data and imports write real files, and the form gets its answers from the fixture.
 */
#include "family_test.h"

#include "editor/core/values/data.h"
#include "editor/core/values/tables.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"

#include <fstream>
#include <sys/stat.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::HasSubstr;
using values::variable;

namespace {

// Names that belong to one shortcut stay in one list, in the order in which they are pressed:
// LEFT_CONTROL and KEY_C become tarvik.key.LEFT_CONTROL.KEY_C.
ParameterValue keys(ValueList names)
{
    return {values::keys(), std::move(names)};
}

using Families = FamilyTest;

// A search object becomes a wait_for() line before a shortcut, but the first argument of
// type_text(). Without one, clear_and_type() gets None in its place. A computed text goes through
// format_to_locale(), a literal does not, and a key beside the text adds a line after the typing.
TEST_F(Families, OfTheKeyboard)
{
    const ParameterValue ok = text_on_screen("OK");
    const std::string module = "keyboard_actions";
    // clang-format off
    check({
        {module, "KeyShortcut", {{"key", keys({"LEFT_CONTROL", "KEY_C"})}},
         "robot.key_shortcut(tarvik.key.LEFT_CONTROL.KEY_C)"},
        {module, "KeyShortcut", {{"key", keys({"ENTER"})}, {"search_object", ok}, {"wait", wrap_value(false)}},
         "robot.wait_for(tarvik.Text('OK'))\nrobot.key_shortcut(tarvik.key.ENTER, wait=False)"},
        {module, "TypeText", {{"text", variable("amount * 2")}},
         "robot.type_text(format_to_locale(variables['amount'] * 2))"},
        {module, "TypeText", {{"text", wrap_value("Hi")}, {"clear", wrap_value(true)}, {"key", keys({"TAB"})}},
         "robot.clear_and_type(None, 'Hi')\nrobot.key_shortcut(tarvik.key.TAB)"},
        {module, "TypeText", {{"text", wrap_value("Hi")}, {"search_object", ok}, {"timeout_between_actions", wrap_value(2)}},
         "robot.type_text(tarvik.Text('OK'), 'Hi', sleep_time=2)"},
        {module, "GetClipboardDesktopAction", {{"variable", wrap_value("text")}},
         "variables['text'] = robot.get_clipboard_text()"},
        {module, "SetClipboardRDPAction", {{"text", variable("name")}},
         "robot.set_clipboard_text(value=variables['name'])"},
    });
    // clang-format on
    EXPECT_EQ(refusal(module, "KeyShortcut"), "Key can not be None!");
}

TEST_F(Families, OfInputAndWaits)
{
    const std::string module = "input_actions",
                      found = "robot.wait_for(tarvik.Text('Total'), ignore_timeout_exception=True)";
    const Set total{"search_object", text_on_screen("Total")}, into{"variable_name", wrap_value("x")};
    const auto kept = [](const char* what) { return std::pair{"result_type", wrap_value(what)}; };
    // The search ignores its timeout, so box can be empty, and the selectors guard against that
    // with "if box else None". For is_visible the selector is bool(box), so a missing object gives
    // False instead of None. The "raw" result skips process_get_result() and keeps the box itself.
    const auto got = [&](const std::string& selector) {
        return "variables['x'] = process_get_result(" + found + ", lambda box: " + selector + ")";
    };
    // clang-format off
    check({
        {module, "GetAction", {total, into}, got("box.plain_text if box else None")},
        {module, "GetAction", {{"search_object", text_on_screen("Missing")}, into, kept("is_visible")},
         "variables['x'] = process_get_result(robot.wait_for(tarvik.Text('Missing'), ignore_timeout_exception=True), lambda box: bool(box))"},
        {module, "GetAction", {total, into, kept("regex")},
         got("convert_match_to_dict(box.regex_match) if box else None")},
        {module, "GetAction", {total, into, {"result_is_secret", wrap_value(true)}},
         got("tarvik.Secret(box.plain_text) if box else None")},
        {module, "GetAction", {total, into, kept("raw")}, "variables['x'] = " + found},
        {module, "ConstantAction", {into, {"value", wrap_value(true)}}, "variables['x'] = True"},
        {module, "WaitForAction", {total}, "robot.wait_for(tarvik.Text('Total'), timeout=30)"},
        {module, "WaitUntilDisappearAction", {total, {"ignore_timeout_exception", wrap_value(true)}},
         "robot.wait_until_disappear(tarvik.Text('Total'), ignore_timeout_exception=True)"},
    });
    // clang-format on
    BlockPtr missing = block(module, "GetAction", {{"search_object", text_on_screen("Missing")}, into});
    // Nothing found is a warning and no failure: the run goes on, and the remark tells why the
    // variable is None.
    EXPECT_EQ(run(*group({missing})).failures, Value(ValueList()));
    EXPECT_EQ(missing->state(), ExecuteState::WARNING);
    EXPECT_EQ(missing->remark(), "Nothing was found, so the variable 'x' is None.");
    // One block types the variable, the other shows it in a message. The search before them only
    // warns, so the single failure counted below is that of the writing block, and the script must
    // stop at the same call.
    for (BlockPtr writes : {block("keyboard_actions", "TypeText", {{"text", variable("x")}}),
                            block("message", "NotifierMessageAction", {{"message", wrap_value("x")}})}) {
        BlockPtr root = group({missing->copy(), writes});
        const Outcome live = run(*root);
        EXPECT_EQ(live.failures.as_list().size(), 1) << "\"None\" would be written";
        EXPECT_EQ(live.calls, run_as_script(*root).calls);
        EXPECT_EQ(writes->state(), ExecuteState::ERROR);
    }
}

// The value would be lost.
TEST_F(Families, AskForTheNameOfTheirVariable)
{
    // Each case leaves out the name alone. The CSV block needs its path here, since an empty path
    // is refused first and with another message. The iterator of the loop is a blank, which counts
    // as empty too.
    const std::tuple<std::string, std::string, Values> cases[]{
        {"input_actions", "GetAction", {{"search_object", text_on_screen("Total")}}},
        {"keyboard_actions", "GetClipboardDesktopAction", {}},
        {"keyboard_actions", "GetClipboardRDPAction", {}},
        {"other", "LoadCSVFileAction", {{"file_path", wrap_value("table.csv")}}},
        {"loop", "LoopOverAction", {{"iterable", wrap_value("items")}, {"iterator", wrap_value(" ")}}},
    };
    for (const auto& [module, name, values] : cases) {
        SCOPED_TRACE(name);
        EXPECT_EQ(refusal(module, name, values), "Variable name is empty!");
        // The export has to refuse as well, or the script would run without keeping the value.
        EXPECT_THROW(generate_code(*group({block(module, name, values)}), {}), RuntimeError);
    }
}

TEST_F(Families, OfTheScreen)
{
    const Set total{"search_object", text_on_screen("Total")};
    // clang-format off
    check({
        {"screen", "SetWorkingAreaAction", {total}, "robot.set_working_area(tarvik.Text('Total'))"},
        {"screen", "ResetWorkingAreaAction", {}, "robot.set_working_area(None)"},
        {"screen", "AddMaskAction", {total}, "robot.add_mask(tarvik.Text('Total'))"},
        {"screen", "ClearMasksAction", {}, "robot.clear_screen_masks()"},
    });
    // clang-format on
    BlockPtr masked = block("screen", "AddMaskAction", {total, {"inside", wrap_value(false)}},
                            {block("screen", "ClearMasksAction")});
    // With children the same AddMaskAction becomes a with statement around them, and its caption
    // changes. Setting inside to false masks all four sides and leaves the object itself out of
    // the mask.
    EXPECT_EQ(masked->caption(), "With Mask");
    EXPECT_THAT(
        generate_expressions({masked}),
        HasSubstr("with robot.add_mask_by_display(tarvik.Text('Total'), to_top=True, to_right=True, "
                  "to_bottom=True, to_left=True, include_object=False):\n    with rc.run_on_success():"));
    BlockPtr root = group({masked});
    Outcome live = run(*root);
    // The last call recorded is the end of the with statement, so the mask is taken back after the
    // children have run, live as in the script.
    EXPECT_EQ(live.calls.as_list().back(), Value("undone"));
    EXPECT_EQ(live, run_as_script(*root));
}

TEST_F(Families, OfTools)
{
    // clang-format off
    check({
        {"other", "SleepAction", {{"timeout", wrap_value(0)}}, "sleep(0)"},
        {"other", "GoToUrlAction", {{"url", wrap_value("'https://example.com/' + name")}},
         "robot.go_to_url(url='https://example.com/' + variables['name'])"},
        {"other", "AssignAction", {{"assign_item", {values::assignment(), values::new_assignment(" total ", "amount * 2")}}},
         "variables['total'] = variables['amount'] * 2"},
    });
    // clang-format on
    EXPECT_EQ(refusal("other", "SleepAction", {{"timeout", wrap_value(-1)}}),
              "Timeout must be greater than 0");

    // Only exports the assignment and runs nothing, so the errors below come from the check of
    // name and code before a script exists.
    const auto exported = [](const std::string& name, const std::string& code) {
        return generate_expressions(
            {block("other", "AssignAction",
                   {{"assign_item", {values::assignment(), values::new_assignment(name, code)}}})});
    };
    // Refused are an empty name, empty code, code that does not parse, and the bare name of a
    // Python type, which would parse.
    EXPECT_THROW(exported("", "1"), ExportValidationError);
    EXPECT_THROW(exported("a", ""), ExportValidationError);
    EXPECT_THROW(exported("a", "1 +"), ExportValidationError);
    EXPECT_THROW(exported("a", "list"), ExportValidationError);
    EXPECT_EQ(refusal("other", "AssignAction"), "Create-variable action has no variable name set.");
}

TEST_F(Families, OfToolsRunTheUsersOwnCode)
{
    // The first block counts its calls in a global of its module, which shows whether that module
    // is kept. In the second, yield makes run a generator, whose body does nothing until something
    // iterates over it.
    BlockPtr root = group({
        block("other", "PythonCodeBlock",
              {{"code", wrap_value("count = 0\n"
                                   "def run(robot, variables):\n"
                                   "    global count\n"
                                   "    count += 1\n"
                                   "    variables['count'] = count\n"
                                   "    robot.click(variables['name'])\n")}}),
        block("other", "PythonCodeBlock",
              {{"code", wrap_value("def run(robot, variables):\n"
                                   "    variables['first'] = 1\n"
                                   "    yield\n"
                                   "    variables['second'] = 2\n")}}),
    });
    Outcome live = run(*root);
    // Set after the yield, so the generator was run to its end and not just to its first stop.
    EXPECT_EQ(live.variables["second"], Value("2")) << live;
    EXPECT_EQ(run(*root).variables["count"], Value("2")) << "a module keeps its state";
    Block& code = *root->children()[0];
    // A line break more is enough to make it new code with a fresh module. The count goes 1, 2 and
    // then 1 again, so this outcome equals the first one.
    code.set("code", wrap_value(code["code"].value().as_text() + "\n"));
    EXPECT_EQ(live, run(*root)) << "until its code changes";
    EXPECT_EQ(live.calls, run_as_script(*root).calls);

    // Two sessions give the modules of two scenarios the same names.
    BlockPtr other = root->copy(true);
    // If the module of the earlier script were taken again by its name, the click would carry
    // variables['name'] instead of 'other'.
    other->children()[0]->set("code", wrap_value("def run(robot, variables):\n    robot.click('other')\n"));
    EXPECT_THAT(printed(run_as_script(*other).calls), HasSubstr("click('other'"));
}

TEST_F(Families, OfDataReadTablesAndDatabases)
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path();
    const std::string table = folder / "tarvik_test_items.csv", database = folder / "tarvik_test_shop.db";
    // The temporary stream closes at the end of this statement, so the whole table is on disk
    // before a block reads it.
    std::ofstream(table) << "id,Item Name\n007,Lamp\n";
    // A database left by an interrupted run would have the same name, so the test starts by
    // removing it.
    std::filesystem::remove(database);
    const Set into{"variable_name", wrap_value("x")}, csv{"file_path", wrap_value(table)};
    // Server and username are filled with "-" because empty ones are refused, even for a database
    // in a file. The password may stay empty.
    const auto query = [&](const std::string& text) {
        return Values{into,
                      {"driver", wrap_value("SQLite3")},
                      {"server", wrap_value("-")},
                      {"username", wrap_value("-")},
                      {"password", wrap_value("")},
                      {"database", wrap_value(database)},
                      {"additional_params", wrap_value("Application Name=x; b=c")},
                      {"sql_query", wrap_value(text)}};
    };
    // The port is not among the values, so 1433 is the default. The additional parameters are
    // split at ";" and "=" and trimmed: "Application Name=x; b=c" gives two entries, the second
    // with the key 'b'.
    const auto queried = [&](const std::string& text) {
        return "variables['x'] = "
               "pyodbc_connect_execute_query(connection_string=pyodbc_get_conn_string(driver='SQLite3', "
               "server='-', "
               "username='-', password='', database='" +
               database +
               "', port=1433, encrypt=None, trust_server_certificate=None, "
               "trusted_connection=None, additional_params={'Application Name': 'x', 'b': 'c'}), query='" +
               text + "')";
    };
    // clang-format off
    check({
        {"other", "LoadCSVFileAction", {into, csv},
         "variables['x'] = csv_get_table('" + table + "', 'list_of_dict', sep=None, encoding='utf-8', decimal='.', engine='python')"},
        {"other", "LoadCSVFileAction", {into, csv, {"delimiter", wrap_value(";")}},
         "variables['x'] = csv_get_table('" + table + "', 'list_of_dict', sep=';', encoding='utf-8', decimal='.', lineterminator=None)"},
        {"other", "ExecuteSQLAction", query("CREATE TABLE IF NOT EXISTS items (id INTEGER)"),
         queried("CREATE TABLE IF NOT EXISTS items (id INTEGER)")},
        {"other", "ExecuteSQLAction", query("SELECT 5 AS five"), queried("SELECT 5 AS five")},
    });
    // clang-format on
    EXPECT_EQ(refusal("other", "LoadCSVFileAction"), "File path is empty!");
    EXPECT_EQ(refusal("other", "LoadCSVFileAction", {into, {"file_path", wrap_value("none.csv")}}),
              "File not found: none.csv");
    // The driver alone is not enough, and the refusal names the missing fields together instead of
    // one at a time.
    EXPECT_EQ(refusal("other", "ExecuteSQLAction", {{"driver", wrap_value("SQLite3")}}),
              "All required fields must be filled in: username, server, port and database.");
    std::filesystem::remove(table);
    std::filesystem::remove(database);
}

TEST_F(Families, OfDataAskTheUser)
{
    // A row is a name, an empty text and a type; the last row has only name and type, and must
    // work as well.
    const ValueList rows{ValueList{"age", "", "integer"}, ValueList{"size", "", "float"},
                         ValueList{"who", "", "string"}, ValueList{"adult", "", "boolean"},
                         ValueList{"likes tea", "bool"}};
    BlockPtr form = block("other", "InputFormAction", {{"values", {values::text_table(), rows}}});
    BlockPtr root = group({form});
    const auto answers = [](const char* age, const char* who) {
        return ValueMap{{"age", ValueList{age, "integer"}},
                        {"size", ValueList{"", "float"}},
                        {"who", ValueList{who, "string"}},
                        {"adult", ValueList{"", "boolean"}},
                        {"likes tea", ValueList{who, "bool"}}};
    };
    // The answer has to be set before run(), which takes it as what the user entered: for each
    // name the typed text and its type.
    answer = answers("7", "Bob");
    Value variables = run(*root).variables;
    // Variables are compared in their printed form: the whole number 7 is "7", while a text would
    // keep its quotes, as 'Bob' does below. An empty answer to a boolean is False, and any text,
    // here "Bob", is True.
    EXPECT_EQ(variables["age"], Value("7"));
    EXPECT_EQ(variables["adult"], Value("False"));
    EXPECT_EQ(variables["likes tea"], Value("True"));
    EXPECT_EQ(variables["size"], Value()) << "left empty";

    // "seven" is no whole number, so the form fails with one ValueError, yet the answers that
    // could be converted still become variables.
    answer = answers("seven", "Bob");
    Outcome refused = run(*root);
    EXPECT_EQ(refused.failures, Value(ValueList{"ValueError"}));
    EXPECT_EQ(refused.variables["who"], Value("'Bob'")) << "one wrong answer loses no other";

    answer = answers("", "");
    EXPECT_EQ(run(*root).failures, Value(ValueList{"ValueError"}));
    // The script has no form. It asks on the console for one value after another and converts each
    // by its type.
    EXPECT_THAT(generate_expressions({form}),
                HasSubstr("variables['age'] = int(input('Enter value for age:'))\n"
                          "variables['size'] = float(input('Enter value for size:'))\n"));
}

TEST_F(Families, OfToolsImportOtherScenarios)
{
    const TemporaryFolder folder;
    const std::string file = (folder.path() / "import.json").string();
    // Writes the tree into the one file that the import blocks point to, so each save replaces
    // what the next import will read.
    const auto save = [&](const BlockPtr& root) {
        StoredWriter writer;
        const Value stored = root->write(writer);
        write_file(file, R"({"root_action": )" + writer.document(stored) + "}");
    };
    const auto import = [&] {
        return block("other", "ImportScenarioAction", {{"file_path", wrap_value(file)}});
    };
    save(group({block("screen", "ClearMasksAction")}));
    BlockPtr root = group({import()});
    // The import block and the step it brings make two; the root of the imported file is not
    // counted. A copy must have them too.
    EXPECT_EQ(root->copy()->num_children_recursive(), 2);
    EXPECT_EQ(run(*root), run_as_script(*root));
    StoredWriter again;
    EXPECT_EQ(root->children()[0]->write(again)["children"], Value(ValueList())) << "they are read anew";

    // A broken import may not pass as an empty one: the live run counts one failure, and the
    // export throws. The block is made anew each time, after the file has been changed.
    const auto fails = [&](const std::string& why) {
        SCOPED_TRACE(why);
        BlockPtr root = group({import()});
        EXPECT_EQ(run(*root).failures.as_list().size(), 1) << "its steps are missing";
        EXPECT_ANY_THROW(generate_code(*root, {}));
    };
    // The file now imports itself, so reading it step by step would never come to an end.
    save(group({block("screen", "ClearMasksAction"), import()}));
    fails("imports itself");
    write_file(file, "{");
    fails("damaged");
    std::filesystem::remove(file);
    fails("missing");
    // The name is free, as the file was removed above; mkfifo() would fail on an existing one.
    // Opening a pipe for reading blocks until someone writes to it, so a plain open would hang
    // here.
    mkfifo(file.c_str(), 0600);
    fails("a pipe");
    std::filesystem::remove(file);
    // /dev/zero delivers bytes forever, so reading up to the end of the file would never return.
    // The link also shows that the target counts, not the harmless name with .json.
    std::filesystem::create_symlink("/dev/zero", file);
    fails("without end");
    EXPECT_EQ(refusal("other", "ImportScenarioAction"), "No scenario file is chosen.");
}

}
