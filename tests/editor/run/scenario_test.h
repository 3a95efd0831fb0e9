#pragma once

#include "editor/core/export/generation_context.h"
#include "editor/core/run/action_context.h"
#include "support/memory_vault.h"
#include "support/python.h"
#include "support/support_folder.h"

#include <gmock/gmock.h>

namespace tarvik::editor {

// What a scenario did: to the robot, to its variables, and what failed.
struct Outcome
{
    Value calls, variables, failures;
    bool operator==(const Outcome&) const = default;
};

inline std::ostream& operator<<(std::ostream& out, const Outcome& outcome)
{
    return out << printed(outcome.calls) << " " << printed(outcome.variables) << " "
               << printed(outcome.failures);
}

// Runs blocks, and the script made of them, each with a new recording robot.
class ScenarioTest : public testing::Test, protected RunControl
{
protected:
    static void SetUpTestSuite()
    {
        need_python();
        PyRef::imported("sys", "path")
            .attribute("insert")
            .call({Value(0), Value((support_folder().parent_path() / "editor/run").string())});
    }

    static BlockPtr block(const std::string& module, const std::string& name,
                          const std::vector<std::pair<std::string, ParameterValue>>& values = {},
                          std::vector<BlockPtr> children = {})
    {
        ParameterValues set;
        for (const auto& [parameter, value] : values)
            set.set(parameter, value);
        const BlockType* type = find_block_type({"tarvik_editor.actions." + module, name});
        if (!type)
            throw KeyError("There is no block " + module + "." + name);
        return Block::create(*type, std::move(set), std::move(children));
    }
    static BlockPtr group(std::vector<BlockPtr> children, const std::string& mode = "Enabled")
    {
        return block("block", "ActionBlock", {{"enable_execution", wrap_value(mode)}}, std::move(children));
    }

    Outcome run(Block& root) { return run(root, helper("new_variables").call()); }
    // With the variables as another run has left them.
    Outcome run(Block& root, const PyRef& variables, const Block* first = nullptr)
    {
        PyRef robot = helper("RecordingRobot").call();
        ActionContext context(robot, variables, {.is_prod = true, .settings = SETTINGS}, *this);
        context.start(root, first);
        ValueList failures;
        for (const CollectedException& failure : context.collected_exceptions())
            failures.push_back(failure.kind);
        return {robot.attribute("calls").value(), helper("listed").call({variables}).value(), failures};
    }

    Outcome run_as_script(const Block& root)
    {
        PyRef robot = helper("RecordingRobot").call(), variables = helper("new_variables").call();
        Value code = filled(generate_code(root, SETTINGS));
        PyRef failures = helper("run_script").call({code, robot, variables});
        return {robot.attribute("calls").value(), helper("listed").call({variables}).value(),
                failures.value()};
    }

    Value ask(const std::string&, const Value&) override { return answer; }
    Value answer;

    static PyRef helper(const std::string& name) { return PyRef::imported("recording_robot", name); }

private:
    // The host of a script puts the secrets in.
    static std::string filled(std::string code)
    {
        const std::string begin = "{{SECRET:", end = "}}";
        for (std::size_t at = 0; (at = code.find(begin, at)) != code.npos;) {
            const std::size_t key = at + begin.size(), stop = code.find(end, key);
            code.replace(at, stop + end.size() - at,
                         find_secret(code.substr(key, stop - key)).value_or(Secret("")).plain_text());
        }
        return code;
    }
    inline static const ScenarioSettings SETTINGS{.locale_name = "de_DE", .implicit_wait_timeout = 0};
};

}
