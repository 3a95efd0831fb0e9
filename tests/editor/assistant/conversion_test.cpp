/*
 * Checks how the service's answers become typed blocks and how blocks are written out as text for
 * the service. Most cases make a round trip: a small JSON answer is turned into new blocks, and
 * these are serialized again so that the converted values can be compared as text. The remaining
 * ones read a field directly or test the numbered outline on its own. No server is involved, but
 * the mail account test sets the current secrets, which are shared state and must be reset at its
 * end.
 */
#include "editor/core/assistant/operations.h"
#include "editor/core/assistant/outline.h"
#include "editor/core/values/secret_store.h"
#include "editor/core/vault/vault_manager.h"
#include "small_scenario.h"
#include "support/memory_credentials.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Both texts are pasted into the JSON as they are: arguments must be whole members such as "args":
// [1], and references the inside of an object, which may be empty. Doubled braces are literal ones
// for fmt. If the answer yields no block, at(0) throws.
BlockPtr converted(const std::string& type, const std::string& arguments, const std::string& references = {})
{
    return new_blocks(from_json<ActionOperationsResponse>(fmt::format(
                          R"({{"operations": [{{"operation": "create", "references": {{{}}},
                                                "actions": [{{"data_type": "{}", {}}}]}}]}})",
                          references, type, arguments)))
        .at(0);
}

// Blocks as the service writes them, and a part of what it reads afterwards.
// clang-format off
TEST(Conversion, MakesTypedValuesOfWhatTheServiceWrites)
{
    // The references come last so that cases without any can leave them out. The cases pin down
    // how loosely arguments are read: "12" becomes the number 12, while "soon" falls back to 60
    // and an unknown result type to 'text'. Numbered keys are sorted by name, so "key_2": "v"
    // written before "key_1": "ctrl" still gives control, then V. A type that may not be created
    // becomes a comment that names it.
    const struct
    {
        std::string type, arguments, line, references;
    } cases[]{
        {"GoToUrl", R"("args": ["'https://example.com'"])", R"(GoToUrlAction (enable_execution='Enabled', url="'https://example.com'"))"},
        {"TypeText", R"("kwargs": {"text_to_type": "hello"})", "text='hello'"},
        {"TypeText", R"("kwargs": {"text": "hello", "key": "Enter", "wait_after": 2})", "key=['ENTER']"},
        {"TypeText", R"("kwargs": {"text": "hello", "key": "Enter", "wait_after": 2})", "wait=2"},
        {"TypeText", R"("kwargs": {"text": "alt tab"})", "(clear=False, enable_execution"}, // without a key
        {"KeyShortcut", R"("kwargs": {"key": "Ctrl + Shift + X"})", "key=['LEFT_CONTROL', 'LEFT_SHIFT', 'KEY_X']"},
        {"KeyShortcut", R"("kwargs": {"key_2": "v", "key_1": "ctrl"})", "key=['LEFT_CONTROL', 'KEY_V']"},
        {"KeyShortcut", R"("kwargs": {"modifiers": ["ctrl", "alt"], "key": "delete"})", "key=['LEFT_CONTROL', 'LEFT_ALT', 'DELETE']"},
        {"KeyShortcut", R"("kwargs": {"shortcut": "alt+f4"})", "key=['LEFT_ALT', 'F4']"},
        {"KeyShortcut", R"("kwargs": {"key": "space"})", "key=['SPACE']"},
        {"KeyShortcut", R"("kwargs": {"key": "Page Up"})", "key=['PAGE_UP']"},
        {"KeyShortcut", R"("kwargs": {"key": "any key"})", "key={}"},
        {"KeyShortcut", R"("kwargs": {"key": {"$ref": "a"}})", "key=['LEFT_CONTROL']", R"("a": {"data_type": "BaseKey", "kwargs": {"value": "ctrlleft"}})"},
        {"GetAction", R"("kwargs": {"return_variable": "found", "result_type": "IS_VISIBLE", "timeout": "12"})",
         "result_type='is_visible', timeout=12, variable_name='found'"},
        {"GetAction", R"("kwargs": {"result_type": "everything", "timeout": "soon"})", "result_type='text', timeout=60"},
        {"AssignAction", R"("args": [{"name": "total", "expression": "1 + 2"}])", "assign_item={'name': 'total', 'expression': '1 + 2'}"},
        {"AssignAction", R"("args": [{"$ref": "a"}])", "assign_item={'name': 'total', 'expression': '1 + 2'}", R"("a": {"data_type": "VariableDropdownData", "args": ["total", "1 + 2"]})"},
        {"InputFormAction", R"("args": [{"$ref": "a"}])", "values=[['age', 'integer']]",
         R"("a": {"data_type": "KeywordValue", "kwargs": {"rows": [{"$ref": "b"}]}}, "b": {"data_type": "tuple", "args": ["age", "integer"]})"},
        {"ConstantAction", R"("args": ["rate", 2.5])", "value=2.5, variable_name='rate'"},
        {"LoadCSVFileAction", R"("args": [{"name": "row", "path": "items[0].file's"}])", R"(file_path='row[\'items\'][0]["file\'s"]')"},
        {"CommentAction", R"("kwargs": {"comment": [1, "2", null]})", R"(comment="[1, '2', None]")"},
        {"CommentAction", R"("args": [{"$ref": "a"}])", R"(comment="Pen(args=[1], kwargs={'a': 'b'}))", R"("a": {"data_type": "Pen", "args": [1], "kwargs": {"a": "b"}})"},
        {"ImportScenarioAction", R"("kwargs": {"file_path": "/tmp/x.json"})", "Unknown Action: ImportScenarioAction(file_path="},
    };
    // The expected line is searched for as a part, so a case need not repeat fields it is not
    // about.
    for (const auto& [type, arguments, line, references] : cases) {
        SCOPED_TRACE(type + " " + arguments);
        EXPECT_THAT(serialize_actions_for_descriptions({converted(type, arguments, references)}).front(), HasSubstr(line));
    }
}

TEST(Conversion, MakesSearchObjects)
{
    // The expected texts stop where a case has made its point, so they are compared as beginnings.
    // A find method may come as a plain argument or wrapped in "kwargs". A literal label keeps
    // "strict", while a label taken from a variable shows False despite the 1. The object that
    // refers to itself ends with an empty query and no endless descent.
    const std::pair<std::string, std::string> cases[]{ // "a" of the references
        {R"("a": {"data_type": "Text", "args": ["OK"], "kwargs": {"find_method": {"$ref": "b"}}}, "b": {"data_type": "FindMethod", "args": ["equal"]})",
         "{'text': 'OK', 'find_method': ['EQUAL'], 'element_index': None}"},
        {R"("a": {"data_type": "Text", "args": ["OK"], "kwargs": {"find_method": {"$ref": "b"}}}, "b": {"data_type": "FindMethod", "kwargs": {"args": ["substring"]}})",
         "{'text': 'OK', 'find_method': ['SUBSTRING']"},
        {R"("a": {"data_type": "Text", "args": ["[0-9]+"], "kwargs": {"regex": true}})", "{'text': '[0-9]+'"},
        {R"("a": {"data_type": "Button", "kwargs": {"label": {"$ref": "b"}, "strict": 1}}, "b": {"data_type": "VariableReference", "kwargs": {"variable_name": "name"}})",
         "{'text': 'name', 'find_method': ['AUTO'], 'element_index': None, 'strict': False}"},
        {R"("a": {"data_type": "Button", "kwargs": {"label": "OK", "strict": 1}})", "{'text': 'OK', 'find_method': ['AUTO'], 'element_index': None, 'strict': True}"},
        {R"("a": {"data_type": "Below", "args": [{"$ref": "b"}, {"$ref": "c"}]}, "b": {"data_type": "Input"}, "c": {"data_type": "Text", "kwargs": {"label": {"name": "title"}}})",
         "{'query': {'text': {}, 'find_method': ['AUTO'], 'element_index': None, 'strict': False}, 'reference': {'text': 'title'"},
        {R"("a": {"data_type": "CustomBox", "args": [{"$ref": "b"}], "kwargs": {"y_min_offset": "10"}}, "b": {"data_type": "Text", "args": ["OK"]})",
         "{'search_object': {'text': 'OK', 'find_method': ['AUTO'], 'element_index': None}, 'top_offset': 10"},
        {R"("a": {"data_type": "Below", "args": [{"$ref": "a"}]})", "{'query': None"}, // refers to itself
    };
    for (const auto& [references, seen] : cases) {
        SCOPED_TRACE(references);
        EXPECT_THAT(serialize_actions_for_descriptions({converted("ClickAction", R"("kwargs": {"search_object": {"$ref": "a"}})", references)}).front(),
                    HasSubstr("search_object=" + seen));
    }
    // A picture would have to be opened first, and nothing stands for "a".
    for (const std::string references : {R"("a": {"data_type": "Image", "args": ["/etc/passwd"]})", R"("b": {"data_type": "Text"})"})
        EXPECT_TRUE((*converted("ClickAction", R"("kwargs": {"search_object": {"$ref": "a"}})", references))["search_object"].is_null());
}
// clang-format on

// Where a field takes an expression, the service may write a text as people do.
TEST(Conversion, TakesATextForATextWhereAnExpressionBelongs)
{
    // The written text goes into a JSON string without escaping, so the cases must not contain
    // double quotes or backslashes.
    const auto url = [](const char* written) {
        return (*converted("GoToUrl", fmt::format(R"("args": ["{}"])", written)))["url"].value().as_text();
    };
    // What reads as an expression is kept and other text is quoted. Parsing alone does not decide:
    // "Hello, world" is a valid tuple in Python and "Paid" a valid name, yet both become texts
    // here. A "$server" inside a text is taken out as a variable and the pieces are joined with
    // sentence().
    for (const auto& [written, expression] : std::vector<std::pair<const char*, std::string>>{
             {"https://example.com", "'https://example.com'"},
             {"'https://example.com'", "'https://example.com'"},
             {"Invoices are paid", "'Invoices are paid'"},
             {"Paid", "'Paid'"},
             {"Hello, world", "'Hello, world'"},
             {"https://$server/x", "sentence('https://', server, '/x')"},
             {"'Hello ' + name", "'Hello ' + name"},
             {"sentence('Hello ', name)", "sentence('Hello ', name)"},
             {"f'{base}/login'", "f'{base}/login'"},
             {"orders[0].link", "orders[0].link"},
             {"'?'.join(sorted(parts, key=lambda x: x[1]))", "'?'.join(sorted(parts, key=lambda x: x[1]))"},
         })
        EXPECT_EQ(url(written), expression);

    // A lone word is a variable if somebody gives it a value.
    auto answer = from_json<ActionOperationsResponse>(R"({"operations": [{"operation": "create", "actions": [
        {"data_type": "GetAction", "kwargs": {"variable_name": "found"}},
        {"data_type": "GoToUrl", "args": ["found"]},
        {"data_type": "GoToUrl", "args": ["known"]},
        {"data_type": "GoToUrl", "args": ["later"]},
        {"data_type": "AssignAction", "args": [{"name": "later", "expression": "Paid in full"}]}]}]})");
    // Names that already have a value before these blocks run; they are not part of the JSON
    // above.
    answer.variables = {"known"};
    const auto blocks = new_blocks(answer);
    // The order of the blocks counts. "found" is set by the block before and stays a variable, as
    // does "known", but "later" is assigned in the block after its use and so becomes a text.
    EXPECT_EQ((*blocks.at(1))["url"].value(), Value("found"));
    EXPECT_EQ((*blocks.at(2))["url"].value(), Value("known"));
    EXPECT_EQ((*blocks.at(3))["url"].value(), Value("'later'"));
    EXPECT_EQ((*blocks.at(4))["assign_item"].value()["expression"], Value("'Paid in full'"));
}

TEST(Outline, SaysNothingOfAVaultEntryThatIsNotChosen)
{
    BlockPtr type = block("type", "TypeText");
    type->set("text", ParameterValue(values::vault_entry()));
    // The leading space makes this match a field called text and not the end of a longer name.
    EXPECT_THAT(get_action_list_text({type}), testing::Not(HasSubstr(" text=")));
}

TEST(Conversion, EndsWhereReferencesMultiply)
{
    // Entry 30 is an empty list, and every entry before it refers twice to the next. Expanded in
    // full, entry 0 would hold 2 to the power of 30 lists, more than a billion, so the conversion
    // has to cut off early to finish at all.
    std::string references = R"("30": {"data_type": "list"})";
    for (int i = 0; i < 30; ++i)
        references +=
            fmt::format(R"(, "{}": {{"data_type": "list", "args": [{{"$ref": "{}"}}, {{"$ref": "{}"}}]}})", i,
                        i + 1, i + 1);
    EXPECT_LT(
        (*converted("CommentAction", R"("args": [{"$ref": "0"}])", references))["comment"].text().size(),
        1'000'000);
}

TEST(Conversion, TakesTheOnlyMailAccount)
{
    auto vault = std::make_shared<VaultManager>(std::make_shared<MemoryCredentials>(), "test");
    // Takes a plain pointer, so the vault must outlive its use. The reset in the last line keeps
    // later tests from reaching a vault that is gone.
    set_current_secrets(vault.get());
    // Sends one SendEmail block through the conversion and returns what its account field holds,
    // or nothing if no account was chosen.
    const auto account = [](const char* arguments) {
        auto blocks = new_blocks(from_json<ActionOperationsResponse>(
            std::string(
                R"({"operations": [{"operation": "create", "actions": [{"data_type": "SendEmail", )") +
            arguments + "}]}]}"));
        return (*blocks.at(0))["account"].content();
    };
    const auto add = [&](const char* key) { vault->set_secret(key, "{}", EMAIL_ACCOUNT_ENTRY); };

    // With no account in the vault there is nothing to choose, with one it is taken, and with two
    // the choice is left open again. A name the service gives is kept even though "home" is not in
    // the vault at that point.
    EXPECT_EQ(account(R"("args": [])"), std::nullopt);
    add("work");
    EXPECT_EQ(account(R"("args": [])"), Value("work"));
    EXPECT_EQ(account(R"("kwargs": {"account": "home"})"), Value("home"));
    add("home");
    EXPECT_EQ(account(R"("args": [])"), std::nullopt);
    set_current_secrets(nullptr);
}

TEST(Outline, NumbersBlocksForTheService)
{
    BlockPtr root = small_scenario();
    const Outline outline = get_action_list_text_with_id_map(root->children());
    // Two numberings run side by side: the dotted one shows the position within the parent, while
    // the id counts all blocks depth first, branches included. The comment 'no' is therefore 3.2.1
    // by position and 8 by id.
    EXPECT_EQ(outline.text, R"(1. CommentAction (id=1, comment='first', enable_execution='Enabled')
2. LoopRepeatAction (id=2, enable_execution='Enabled', iterator='i', x='1')
  2.1. CommentAction (id=3, parent_id=2, comment='inner', enable_execution='Enabled')
3. ConditionAction (id=4, condition='total > 100', enable_execution='Enabled')
  3.1. TruthyBlock (id=5, parent_id=4, enable_execution='Enabled')
    3.1.1. CommentAction (id=6, parent_id=5, comment='yes', enable_execution='Enabled')
  3.2. FalsyBlock (id=7, parent_id=4, enable_execution='Enabled')
    3.2.1. CommentAction (id=8, parent_id=7, comment='no', enable_execution='Enabled')
4. CommentAction (id=9, comment='last', enable_execution='Enabled'))");
    // Leads from the number the service sees back to the block's own id, which is how an answer
    // about "8" finds its block.
    EXPECT_EQ(outline.ids.at("8"), "no");
    EXPECT_EQ(get_action_list_text({root->children()[0]}),
              "1. CommentAction (comment='first', enable_execution='Enabled')");
    EXPECT_EQ(get_action_list_text({}), "No actions defined.");
}
}
