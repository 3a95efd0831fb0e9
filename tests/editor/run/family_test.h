/*
 * Puts blocks through both ways of executing them, directly and as an exported script. For each
 * case, check() compares the script with the expected text, then the two outcomes with each other,
 * and demands that nothing failed. refusal() serves incomplete blocks: it starts one and returns
 * the message of its failure.
 */
#pragma once

#include "scenario_test.h"

#include "editor/core/values/choices.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"

namespace tarvik::editor {

using Set = std::pair<std::string, ParameterValue>;
using Values = std::vector<Set>;

inline ParameterValue text_on_screen(const std::string& label)
{
    ParameterValue value(values::search_object("Text"));
    value.fields().set("text", wrap_value(label));
    return value;
}

struct Case
{
    std::string module, name;
    Values values;
    std::string script; // without the step around it
};

class FamilyTest : public ScenarioTest
{
protected:
    // Each block does the same in a run and as the script that is expected.
    void check(const std::vector<Case>& cases)
    {
        for (const auto& [module, name, values, script] : cases) {
            SCOPED_TRACE(name);
            BlockPtr tested = block(module, name, values);
            EXPECT_EQ(script_of(tested), script);
            BlockPtr root = group({tested});
            Outcome live = run(*root);
            EXPECT_EQ(live, run_as_script(*root));
            EXPECT_EQ(live.failures, Value(ValueList()));
        }
    }
    // Without the lines that load its secrets.
    static std::string script_of(const BlockPtr& block)
    {
        const std::string script = generate_expressions({block});
        const std::size_t loading = script.find("\ncopied_secrets = ");
        // Drops everything up to the end of the loading line, so "a\ncopied_secrets = {}\nb"
        // leaves "b". The search starts at loading + 1 because loading itself points at a line
        // break.
        return loading == script.npos ? script : script.substr(script.find('\n', loading + 1) + 1);
    }
    // What a run says when something is missing.
    std::string refusal(const std::string& module, const std::string& name, const Values& values = {})
    {
        RunOptions options;
        ActionContext context(PyRef(), helper("new_variables").call(), options, *this);
        context.start(*group({block(module, name, values)}));
        const auto& failures = context.collected_exceptions();
        // Any count but one is returned as text, such as "0 failures", so a block that runs
        // through does not look like a refusal.
        return failures.size() == 1 ? failures[0].message : std::to_string(failures.size()) + " failures";
    }
};

}
