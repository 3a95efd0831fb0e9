/*
 * Checks that a burst of assignments to the scenario variables ends in one change signal, that a
 * reset drops ordinary variables but keeps secrets, and that replacing the secrets leaves ordinary
 * variables alone.
 */
#include "editor/ui/window/scenario_variables.h"
#include "support/python.h"
#include "support/widgets.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

TEST(ScenarioVariables, BeginWithTheSecretsOfTheProject)
{
    need_python();
    ScenarioVariables variables;
    const auto has = [&](const char* name) {
        // settling() returns a callable, and the second pair of parentheses runs it, here before
        // each lookup in the Python mapping.
        variables.settling()();
        return variables.mapping().attribute("__contains__").call({Value(name)}).value() == Value(true);
    };
    int told = 0;
    QObject::connect(&variables, &ScenarioVariables::changed, [&] { ++told; });
    variables.set_secrets({"door", "safe"});
    for (int i = 0; i < 1000; ++i)
        variables.set("orders", Value(i));
    variables.settling()();
    ASSERT_TRUE(shows([&] { return told > 0; }));
    EXPECT_EQ(told, 1) << "whoever shows them keeps up";

    variables.reset();
    EXPECT_FALSE(has("orders"));
    EXPECT_TRUE(has("door"));
    EXPECT_TRUE(has("TARVIK_DEBUG"));
    variables.set("orders", Value(1));
    variables.set_secrets({"safe"});
    EXPECT_FALSE(has("door"));
    EXPECT_TRUE(has("orders")) << "which nobody has reset";
}

}
}
