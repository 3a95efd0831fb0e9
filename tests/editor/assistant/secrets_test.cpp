/*
 * Fills a project with secrets and pictures marked with one word, uses the assistant's features
 * one after another against a local server, and searches the recorded requests for that word.
 * confidential() makes the values, confidential_blocks() gives each a block of its own, and
 * SetUp() opens them as a project together with marked variables. Requests pile up during the
 * test, so the search runs once, at the end, after the test has waited for each feature to ask.
 */
#include "connected_editor.h"
#include "editor/core/blocks/ai.h"
#include "editor/core/python/evaluator.h"
#include "editor/core/values/image.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "editor/core/values/tables.h"
#include "editor/ui/assistant/ai_prompt_widget.h"
#include "editor/ui/assistant/block_editor.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/assistant/scoped_prompt_dialog.h"
#include "editor/ui/expression/llm_compact_widget.h"
#include "editor/ui/expression/variable_drop_down.h"
#include "support/blocks.h"
#include "tarvik/base/text.h"

#include <QPlainTextEdit>
#include <QPushButton>

#include <set>

namespace tarvik::editor {
namespace {

using testing::HasSubstr;
using testing::Not;

const std::string MARK = "classified"; // stands in everything that must stay here

// The parameter with each kind of secret and picture that it can hold, also deep inside of it.
std::vector<ParameterValue> confidential(const Parameter& parameter, int depth = 0)
{
    // A hit inside a field comes back wrapped in a fresh value of the outer type, a hit in a
    // choice comes back as it is. A parameter that can't hold anything confidential gives an empty
    // list.
    std::vector<ParameterValue> all;
    if (parameter.hints.contains("can_be_secret")) {
        all.push_back(values::hidden_text(Secret(MARK + " " + parameter.name)));
        // Holds only the name of the entry; SetUp() stores the marked text under "door".
        all.emplace_back(values::vault_entry(), "door");
    }
    // The shape needs 1 x 10 x 1 = 10 bytes, which the ten letters of MARK fill exactly.
    if (parameter.type == &values::image())
        all.emplace_back(*parameter.type,
                         picture_value(PixelArray{.shape = {1, MARK.size(), 1}, .bytes = MARK}));
    // Starts at depth 1, so the fields of the search object are filled, but not the fields within
    // those.
    if (parameter.type == &values::search_table())
        for (ParameterValue& value : confidential(search_object_parameter({}, {}), 1))
            all.emplace_back(*parameter.type, search_table({{{"total", std::move(value)}}}));
    for (const Parameter& choice : parameter.choices)
        std::ranges::move(confidential(choice, depth), std::back_inserter(all));
    // Limits the descent: depth 0 opens fields at depth 1, these open theirs at depth 2, and those
    // are not opened further, even if a type contains itself.
    if (parameter.type && depth < 2)
        for (const Parameter& field : parameter.type->fields())
            for (ParameterValue& value : confidential(field, depth + 1)) {
                all.emplace_back(*parameter.type);
                all.back().fields().set(field.name, std::move(value));
            }
    return all;
}

std::vector<BlockPtr> confidential_blocks()
{
    std::vector<BlockPtr> blocks;
    std::set<std::string> seen;
    // A parameter name that several block types share is tried only with the first type that has
    // it.
    for (const BlockType* type : block_types())
        for (const Parameter& parameter : type->parameters)
            if (seen.insert(parameter.name).second)
                for (const ParameterValue& value : confidential(parameter)) {
                    // A parameter holds one value at a time, so each value needs another block.
                    blocks.push_back(Block::create(*type));
                    blocks.back()->set(parameter.name, value);
                }
    return blocks;
}

class WhatLeavesTheHouse : public ConnectedEditor
{
protected:
    // A project full of secrets, and variables that runs have filled with them.
    void SetUp() override
    {
        // The vault's name contains the scenario's id, so the scenario has to exist first.
        Scenario scenario;
        VaultManager vault(credentials, GLOBAL_VAULT + ":" + scenario.id);
        vault.set_secret("door", MARK + " entry");
        set_current_secrets(&vault);
        BlockPtr prompt = block("GenerateEditorAction", {}, confidential_blocks());
        // Keeps the test from passing just because there was nothing to find.
        EXPECT_GT(prompt->children().size(), 50);
        prompt->children().front()->set("enable_execution", wrap_value("Disabled"));
        scenario.root->add_child(prompt);
        open_project(scenario);

        const auto set = [&](const char* name, const PyRef& value) {
            Q_EMIT window->variables_widget->set_variable_signal(name, value);
        };
        // Goes into the variables as it is, deep inside a list, and as part of a computed text.
        // "total" is harmless, and its name has to show up in the requests.
        const PyRef secret(Value(Secret(MARK + " variable")));
        set("password", secret);
        set("accounts", list_of({dict_of({{Value("secret"), secret}})}));
        set("header", evaluate("f'Bearer {password}'", dict_of({{Value("password"), secret}})));
        set("total", Value(12));
    }

    bool has_asked(const std::string& path, int times)
    {
        // Counts from the start of the test, which is why the test waits for 2 and later for 3
        // requests on the same path.
        return std::ranges::count(server.requests(), Value(path),
                                  [](const Value& request) { return request["path"]; }) >= times;
    }

    void expect_only_what_may_go()
    {
        std::string everything;
        // Taken by value, because the picture is removed from it below.
        for (Value request : server.requests()) {
            Value& body = request.as_map()["body"];
            // The robot's screen, so that the blocks of a prompt find what is on it.
            if (request["path"] == Value(OPERATIONS) && body["context"]["history"].is_null())
                body.as_map()["context"].as_map().erase("image_base64");
            everything += to_json(request);
        }
        // Proves that the features really sent something; with no requests at all the searches
        // below would succeed too.
        for (const char* text : {"operations", "descriptions", "refine", "expressions", "total"})
            EXPECT_THAT(everything, HasSubstr(text));
        EXPECT_THAT(everything, Not(HasSubstr("iVBOR"))) << "a picture";
        for (const std::string& text : {MARK, in_base64(0), in_base64(1), in_base64(2)})
            if (const std::size_t at = everything.find(text); at != everything.npos)
                ADD_FAILURE() << everything.substr(at - std::min<std::size_t>(at, 300), 400);
    }

    // Behind so many other letters.
    static std::string in_base64(std::size_t shift)
    {
        // Base64 turns three bytes into four letters, so the word has three spellings, depending
        // on where it starts. Skipping 4 letters drops the first three bytes and with them the
        // blanks. The next 8 letters stand for bytes 3 to 8, which all come from MARK: "ssifie"
        // for shift 0, "lassif" for shift 2.
        const std::string text = std::string(shift, ' ') + MARK;
        return to_base64({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()}).substr(4, 8);
    }
};

TEST_F(WhatLeavesTheHouse, HoldsNoSecrets)
{
    // The first block is the GenerateEditorAction that has the confidential blocks as its
    // children.
    AIPromptWidget& prompt = *edit(EditEventData{.action = blocks()[0]}).findChild<AIPromptWidget*>();
    // An answer has to be ready before the click that fetches it. The wait after the click keeps
    // one request from running into the next.
    answer(REFINE, R"({"generated_prompt": "Type"})");
    prompt.regenerate_button->click();
    ASSERT_TRUE(shows([&] { return prompt.accept_button->isVisible(); }))
        << prompt.message_label->text().toStdString();
    prompt.accept_button->click();
    answer(OPERATIONS, R"({"operations": []})");
    prompt.generate_button->click();
    ASSERT_TRUE(shows([&] { return prompt.generate_button->isEnabled(); }));
    close_dialog("Save");

    auto& condition = edit(CreateEventData{.action_class = &condition_block()});
    condition.findChild<VariableDropDown*>()->findChild<QPushButton*>()->click();
    auto& expression = *open_dialog<LLMCompactWidget>();
    answer(EXPRESSIONS, R"({"expression": {"function": "len", "arguments": [{"name": "total"}]}})");
    expression.txtPrompt->setPlainText("The total");
    expression.btnRun->click();
    ASSERT_TRUE(shows([&] { return expression.btnUse->isEnabled(); }));

    // The scenario in words asks for descriptions by itself.
    close_dialog("Cancel");
    server.answer({{"path", DESCRIPTIONS}, {"times", 0}, {"body", ValueMap{{"descriptions", ValueList()}}}});
    auto& tab = *window->findChild<ScenarioPromptWidget*>();
    window->left_tabs_upper->setCurrentWidget(&tab);
    ASSERT_TRUE(shows([&] { return has_asked(DESCRIPTIONS, 1); }));
    answer(OPERATIONS, R"({"operations": []})");
    Q_EMIT tab.findChild<BlockEditor*>()->requests().instruction_submitted("Go on", {TOP_ANCHOR_UID, {}});
    ASSERT_TRUE(shows([&] { return has_asked(OPERATIONS, 2); }));
    answer(OPERATIONS, R"({"operations": []})");
    // Here the confidential blocks are themselves the selection that the instruction is about.
    Q_EMIT window->commands_widget->treeView->ai_prompt_triggered(blocks()[0]->children());
    auto* selected = open_dialog<ScopedAIPromptDialog>();
    selected->findChild<QPlainTextEdit*>()->setPlainText("Shorter");
    selected->findChild<QPushButton*>()->click();
    ASSERT_TRUE(shows([&] { return has_asked(OPERATIONS, 3); }));

    expect_only_what_may_go();
}

}
}
