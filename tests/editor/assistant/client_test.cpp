/*
 * Runs the assistant's cloud client against a local server that plays back scripted replies, and
 * checks both directions of the exchange. A test first queues the replies it needs, then calls one
 * of the request functions, and afterwards looks at the blocks, texts or errors that came out and
 * at the JSON body the server received. Replies queued for one path are used in the order they
 * were given, so a reply has to be in place before the call that needs it. Variables are set
 * before the call as well, because the surroundings sent with a request are read from the store.
 */
#include "editor/core/assistant/client.h"

#include "editor/core/assistant/expression_reply.h"
#include "editor/core/assistant/operations.h"
#include "editor/core/assistant/variable_path.h"
#include "editor/core/python/evaluator.h"
#include "editor/core/values/email_client.h"
#include "editor/core/values/image.h"
#include "small_scenario.h"
#include "support/local_cloud.h"
#include "support/memory_vault.h"
#include "support/temporary_folder.h"
#include "support/variables_test.h"
#include "tarvik/image/screen.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

const std::string OPERATIONS = "/v1/llm/actions/operations", DESCRIPTIONS = "/v1/llm/actions/descriptions",
                  REFINE = "/v1/llm/prompts/refine";

// The client before the local cloud, which answers from a script.
class Client : public VariablesTest
{
protected:
    // The body has to be valid JSON even where it plays a damaged answer, since it is parsed here
    // and enters the script as a value.
    void answer(const std::string& path, const std::string& body, int status = 200)
    {
        server.answer({{"path", path}, {"status", status}, {"body", parse_json(body)}});
    }
    Surroundings surroundings() const { return {.variables = store.mapping()}; }

    // What the last request to this path said.
    Value sent(const std::string& path)
    {
        // Each match overwrites the one before, so the last request wins. A body recorded as text
        // is parsed first, so callers can index the result either way.
        Value body;
        for (const Value& request : server.requests())
            if (request["path"] == Value(path))
                body = request["body"].is_text() ? parse_json(request["body"].as_text()) : request["body"];
        return body;
    }

    // The order of these members matters: the client's initializer reads the server's address and
    // the folder's path, so both must be constructed before it, and they are destroyed after it.
    testing_support::LocalCloud server;
    TemporaryFolder folder;
    CloudClient client{{server.url(), testing_support::LocalCloud::CLIENT_ID,
                        testing_support::LocalCloud::API_KEY, folder.path()}};
};

TEST_F(Client, AsksForOperationsAndTranslatesTheAnswer)
{
    // In the numbering sent to the service, the blocks count depth first: 1 is "first", 2 the
    // loop, 3 "inner" inside it, 4 the condition.
    BlockPtr root = small_scenario();
    set("invoice", PyRef(ValueMap{{"items", ValueList{ValueMap{{"total", 5}}}}}));
    // The id "3:" puts the first comment right after block 3, inside the loop, and "4:else" puts
    // the second at the end of the condition's other branch. The path turns into subscripts
    // because "invoice" is set to a map above.
    answer(OPERATIONS, R"({"operations": [{"operation": "create", "actions": [
        {"data_type": "CommentAction", "id": "3:", "kwargs": {"comment": {"name": "invoice", "path": "items[0].total"}}},
        {"data_type": "CommentAction", "id": "n", "parent_id": "4:else", "kwargs": {"comment": "new"}}]}]})");
    const auto proposal =
        generate_operations(client, operations_request("Add two", surroundings(), root->children()));
    const OperationResult result = apply_operations(proposal, *root);
    EXPECT_EQ(shape(root->children()),
              "first, loop(inner, invoice['items'][0]['total']), condition(yes | no, new), last");

    const Value request = sent(OPERATIONS);
    EXPECT_EQ(request["user_prompt"], Value("Add two"));
    EXPECT_EQ(request["client_type"], Value("editor"));
    EXPECT_EQ(request["context"]["robot_type"], Value("rdp"));
    // Compared with a fresh scenario, because root already holds the two added blocks by now and
    // would give a longer text than the one that was sent.
    EXPECT_EQ(request["context"]["history"],
              Value(get_action_list_text_with_id_map(small_scenario()->children()).text));
}

TEST_F(Client, MakesNewBlocksWithoutAScenario)
{
    // With no scenario there is nothing to update, so the "update" has to yield a new block just
    // as the "create" does, in the order of the answer.
    answer(
        OPERATIONS,
        R"({"operations": [{"operation": "update", "actions": [{"data_type": "CommentAction", "id": "1", "kwargs": {"comment": "a"}}]},
                                          {"operation": "create", "actions": [{"data_type": "CommentAction", "kwargs": {"comment": "b"}}]}]})");
    EXPECT_EQ(shape(new_blocks(generate_operations(client, operations_request("Two notes", surroundings())))),
              "a, b");
    EXPECT_TRUE(sent(OPERATIONS)["context"]["history"].is_null());
}

// Whatever is wrong with an answer, it is an error or changes what it can; the scenario is whole afterwards.
TEST_F(Client, SurvivesDamagedAnswers)
{
    // The list runs from a wrong outer shape, through missing or mistyped members and malformed
    // ids, to updates and deletions aimed at real blocks. In the last entry "a" contains itself,
    // so resolving references must come to an end.
    const char* answers[]{
        "{}",
        "[]",
        R"("nothing")",
        R"({"operations": null})",
        R"({"operations": [{"actions": []}]})",
        R"({"operations": [{"operation": "explode"}]})",
        R"({"operations": [{"operation": "create", "actions": [{}]}]})",
        R"({"operations": [{"operation": "create", "actions": [{"data_type": 7}]}]})",
        R"({"operations": [{"operation": "create", "actions": [{"data_type": "", "id": ":", "parent_id": ":"}]}]})",
        R"({"operations": [{"operation": "create", "actions": [{"data_type": "ClickAction", "args": [{"$ref": "gone"}], "id": "::", "parent_id": "2:2:if"}]}]})",
        R"({"operations": [{"operation": "update", "actions": [{"data_type": "ConditionAction", "id": "2", "kwargs": {"condition": null}}]}]})",
        R"({"operations": [{"operation": "update", "actions": [{"data_type": "TruthyBlock", "id": "1"}, {"data_type": "ActionBlock", "id": "4"}]}]})",
        R"({"operations": [{"operation": "delete", "actions": [{"data_type": "x", "id": "5"}, {"data_type": "x", "id": "99"}, {"data_type": "x", "id": "1:"}]}]})",
        R"({"operations": [{"operation": "create", "references": {"a": {"data_type": "list", "args": [{"$ref": "a"}]}}, "actions": [{"data_type": "CommentAction", "args": [{"$ref": "a"}, 1, 2, 3]}]}]})",
    };
    // Every answer gets its own scenario, so damage done by one cannot show up under the next.
    for (const char* text : answers) {
        SCOPED_TRACE(text);
        BlockPtr root = small_scenario();
        answer(OPERATIONS, text);
        // Both outcomes are accepted: the operations are applied as far as they go, or an Error
        // with a text is thrown. Another kind of exception leaves the loop and fails the test.
        try {
            apply_operations(
                generate_operations(client, operations_request("?", surroundings(), root->children())),
                *root);
        } catch (const Error& error) {
            EXPECT_STRNE(error.what(), "");
        }
        // Blocks are looked up by their lasting ids, not by the numbers the service uses. Number
        // 5, which one answer deletes, is the first branch of the condition, hence the check below
        // that both branches are still there.
        for (const char* id : {"first", "loop", "inner", "condition", "yes", "no", "last"})
            EXPECT_TRUE(root->find_unique_id(id)) << id;
        EXPECT_EQ(root->find_unique_id("condition")->children().size(), 2);
    }

    BlockPtr root = small_scenario();
    // The service's own explanation in "detail" has to reach the message of the Error, not just
    // the fact that status 422 came back.
    server.answer(
        {{"path", OPERATIONS}, {"status", 422}, {"body", ValueMap{{"detail", "The prompt is too long."}}}});
    EXPECT_THAT(
        [&] { generate_operations(client, operations_request("?", surroundings(), root->children())); },
        testing::ThrowsMessage<Error>(HasSubstr("The prompt is too long.")));
}

TEST_F(Client, FetchesDescriptionsInParts)
{
    // 31 blocks make three requests of 15, 15 and 1. Each block's text is also the id under which
    // its description is returned.
    std::vector<BlockPtr> blocks;
    for (int i = 0; i < 31; ++i)
        blocks.push_back(comment(std::to_string(i)));
    const std::string one = R"({"high_level_description": "h", "low_level_description": "l"})";
    answer(DESCRIPTIONS, R"({"descriptions": [)" + one + "," + one + "]}"); // of 15
    answer(DESCRIPTIONS, R"({"detail": "no"})", 400);
    answer(DESCRIPTIONS, R"({"descriptions": [)" + one + "," + one + "]}"); // of 1
    std::vector<std::size_t> parts;
    // The refused second request costs its 15 blocks their descriptions but neither throws nor
    // stops the third, and the callback is not run for it. Descriptions are matched to blocks by
    // position: the first reply covers "0" and "1", and the third covers "30", with its surplus
    // second entry dropped.
    const Descriptions all =
        fetch_descriptions(client, descriptions_request(surroundings(), blocks),
                           [&](const Descriptions& part) { parts.push_back(part.size()); });
    EXPECT_THAT(parts, ElementsAre(2, 1));
    EXPECT_EQ(all, (Descriptions{{"0", {"h", "l"}}, {"1", {"h", "l"}}, {"30", {"h", "l"}}}));
    EXPECT_EQ(sent(DESCRIPTIONS)["modified_actions"],
              Value(ValueList{"CommentAction (comment='30', enable_execution='Enabled')"}));

    answer(DESCRIPTIONS, R"({"descriptions": [)" + one + "]}");
    // The stop is requested from within the callback of the first part. Had all three parts gone
    // out, the last request would hold one action and not 15.
    std::stop_source stop;
    fetch_descriptions(
        client, descriptions_request(surroundings(), blocks),
        [&](const Descriptions&) { stop.request_stop(); }, stop.get_token());
    EXPECT_EQ(sent(DESCRIPTIONS)["modified_actions"].as_list().size(), 15) << "nothing after the stop";
}

TEST_F(Client, AsksForAPromptThatFits)
{
    // The prompt is just blanks, so a ready-made one that starts with "Describe what" must be sent
    // in its place. The changed action is the one from the last list, "b".
    answer(REFINE, R"({"generated_prompt": "Say b"})");
    EXPECT_EQ(generate_prompt_from_actions(client, refine_request("  ", {comment("a")}, {comment("b")})),
              "Say b");
    EXPECT_THAT(sent(REFINE)["user_prompt"].as_text(), HasSubstr("Describe what"));
    EXPECT_THAT(sent(REFINE)["modified_action"].as_text(), HasSubstr("comment='b'"));
}

// Everything that could hold a secret holds the same one, which is then looked for in all that was sent.
TEST_F(Client, SendsNoSecretsAndNoPictures)
{
    // The text is 13 bytes long, which the picture below relies on: its shape of 1 by 13 by 1
    // needs exactly that many bytes.
    const std::string secret = "marked-secret";
    MemoryVault vault;
    vault.entries["api_key"] = secret;
    ParameterValue account(*email_client_parameter({}, {}).choices.front().type);
    account.fields().set("password", values::hidden_text(Secret(secret)));
    // Each block hides the secret in another way: as hidden text, as a reference to a vault entry,
    // as the pixels of a picture, and as a field inside a mail account.
    BlockPtr type = block("type", "TypeText"), entry = block("entry", "TypeText"),
             click = block("click", "ClickAction");
    type->set("text", values::hidden_text(Secret(secret)));
    entry->set("text", ParameterValue(values::vault_entry(), "api_key"));
    ParameterValue picture(values::search_object("Image"));
    picture.fields().set(
        "image",
        ParameterValue(values::image(), picture_value(PixelArray{.shape = {1, 13, 1}, .bytes = secret})));
    click->set("search_object", picture);
    BlockPtr mail = block("mail", "CommentAction");
    mail->set("comment", account);
    const std::vector<BlockPtr> blocks{type, entry, click, mail};

    set("plain", Value("told"));
    set("password", Value(Secret(secret)));
    set("nested", list_of({dict_of({{Value("deep"), Value(Secret(secret))}})}));
    set("api_key", vault_variable("api_key", [&] { return Secret(secret); }));
    set("header", evaluate("{'Authorization': f'Bearer {api_key}'}", store.mapping()));
    set("client", PyRef::imported("types", "SimpleNamespace").call({}, {{"token", Value(secret)}}));

    server.clear();
    const std::string operations = R"({"operations": []})";
    answer(OPERATIONS, operations);
    generate_operations(client, operations_request("Go on", surroundings(), blocks));
    answer(DESCRIPTIONS, R"({"descriptions": []})");
    fetch_descriptions(client, descriptions_request(surroundings(), blocks));
    answer(REFINE, R"({"generated_prompt": ""})");
    generate_prompt_from_actions(client, refine_request("Go on", blocks, blocks));
    answer("/v1/llm/expressions", R"({"expression": {"function": "len", "arguments": [{"name": "plain"}]}})");
    EXPECT_EQ(generate_expression(client, "How long?", store.mapping()), "len(plain)");

    // Of the six variables two are sent. "plain" keeps its value and "api_key" gets a placeholder,
    // so the service can use the name. "password", "nested", "header" and "client" are left out
    // entirely, as the secret sits in them directly, deep in a list, inside a computed text or in
    // an attribute.
    const Value variables = sent(OPERATIONS)["context"]["variables"];
    EXPECT_EQ(variables["plain"]["value"], Value("told"));
    EXPECT_EQ(variables["api_key"]["value"], Value("placeholder: xyz"));
    EXPECT_EQ(variables.as_map().size(), 2);
    // The history describes a picture by its shape and leaves out the pixels.
    EXPECT_THAT(sent(OPERATIONS)["context"]["history"].as_text(), HasSubstr("'image': 'img(1, 13, 1)'"));
    EXPECT_EQ(sent("/v1/llm/expressions")["variables"].as_map().size(), 1); // without the vault's entry
    const std::string everything = to_json(Value(server.requests()));
    // Shows that the collected text really contains the requests; without it the two checks below
    // would also pass on an empty record.
    EXPECT_THAT(everything, HasSubstr("Go on"));
    EXPECT_THAT(everything, Not(HasSubstr(secret)));
    // Twelve characters of base64 stand for the first nine bytes, "marked-se". Cutting there keeps
    // the padding, which depends on what follows, out of the comparison.
    EXPECT_THAT(everything, Not(HasSubstr(to_base64(as_bytes(secret)).substr(0, 12))));
}

TEST_F(Client, WritesPathsAsTheValuesNeedThem)
{
    // The same path needs subscripts for a map and attributes for an object. Here "items" is a map
    // key in one value and an attribute in the other, whose list holds the map again.
    const PyRef data(ValueMap{{"items", ValueList{ValueMap{{"total", 5}}}}});
    const PyRef object = PyRef::imported("types", "SimpleNamespace").call({}, {{"items", list_of({data})}});
    // If a value is given, each step follows what is found there: "items[0].items" on the object
    // becomes x.items[0]['items']. Without one, the type "object" asks for attributes, and
    // otherwise names become keys. A leading "x" is not repeated, "0" and "007" become the indexes
    // 0 and 7, and a name that cannot be an attribute, such as "or 1", stays a quoted key even for
    // an object.
    const struct
    {
        std::string path, type;
        std::optional<PyRef> value;
        std::string expression;
    } cases[]{
        {"", "", {}, "x"},
        {"x", "", {}, "x"},
        {"x.items[0].total", "", data, "x['items'][0]['total']"},
        {"items.0.total", "", {}, "x['items'][0]['total']"},
        {"items[0].items", "", object, "x.items[0]['items']"},
        {"items[0].total", "object", {}, "x.items[0].total"},
        {"items[007]", "", {}, "x['items'][7]"},
        {"it's", "", {}, "x[\"it's\"]"},
        {"or 1", "object", {}, "x['or 1']"},
    };
    for (const auto& [path, type, value, expression] : cases)
        EXPECT_EQ(variable_path("x", path, type, value), expression) << path;
}

}
