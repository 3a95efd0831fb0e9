/*
 * Measures the editor's work on a scenario of 10,000 blocks without a window: building, saving,
 * loading, exporting to code, recording a change, undoing it and running. Most benchmarks share
 * long_scenario(), which also starts the Python interpreter that they need. The run benchmark has
 * its own flat list of clicks and compares it with the same call as a line of Python. Scenarios
 * are prepared before the timed loop, except where building is what is measured.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/blocks/families.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/project/project_manager.h"
#include "editor/core/python/interpreter.h"
#include "editor/core/run/action_context.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "support/temporary_folder.h"

#include <benchmark/benchmark.h>

namespace tarvik::editor {

namespace {

constexpr int BLOCKS = 10'000, IN_A_GROUP = 100;

void start_interpreter()
{
    // A local static is made on the first call only, so each benchmark may ask for the interpreter
    // and they all share one until the process ends.
    static Interpreter interpreter;
}

BlockPtr block(const char* module, const char* name, ParameterValues values = {},
               std::vector<BlockPtr> children = {})
{
    const std::string path = std::string("tarvik_editor.actions.") + module;
    return Block::create(*find_block_type({path, name}), std::move(values), std::move(children));
}

BlockPtr click(const std::string& label)
{
    // The label is not a parameter of the click itself: it is the "text" field of a search object,
    // which in turn is the value of "search_object".
    ParameterValue object(values::search_object("Text"));
    object.fields().set("text", wrap_value(label));
    ParameterValues values;
    values.set("search_object", std::move(object));
    return block("mouse_actions", "ClickAction", std::move(values));
}

BlockPtr typing(const std::string& expression)
{
    ParameterValues values;
    // An expression instead of a wrapped constant, so the scenario holds both kinds of values.
    values.set("text", values::variable(expression));
    return block("keyboard_actions", "TypeText", std::move(values));
}

// Groups that fill in a form: a click into a field, and what is typed there.
Scenario long_scenario()
{
    start_interpreter();
    Scenario scenario;
    for (int group = 0; group < BLOCKS / IN_A_GROUP; ++group) {
        std::vector<BlockPtr> steps;
        // Starts at 1 because the group counts as a block too: 99 steps and the group make 100,
        // and 100 groups make 10,000 besides the root. In group 2, step 3 clicks "Field 203" and
        // step 4 types "row_204 + 1".
        for (int step = 1; step < IN_A_GROUP; ++step) {
            const std::string number = std::to_string(group * IN_A_GROUP + step);
            steps.push_back(step % 2 ? click("Field " + number) : typing("row_" + number + " + 1"));
        }
        scenario.root->add_child(block("block", "ActionBlock", {}, std::move(steps)));
    }
    return scenario;
}

void build_blocks(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(long_scenario());
}
BENCHMARK(build_blocks)->Unit(benchmark::kMillisecond);

void save_blocks(benchmark::State& state)
{
    const TemporaryFolder folder;
    const Scenario scenario = long_scenario();
    // Each round writes over the same file, so the folder does not grow.
    for (auto _ : state)
        save_scenario(folder.path() / "long.json", scenario);
}
BENCHMARK(save_blocks)->Unit(benchmark::kMillisecond);

void load_blocks(benchmark::State& state)
{
    const TemporaryFolder folder;
    save_scenario(folder.path() / "long.json", long_scenario());
    for (auto _ : state)
        benchmark::DoNotOptimize(load_scenario(folder.path() / "long.json"));
}
BENCHMARK(load_blocks)->Unit(benchmark::kMillisecond);

void export_blocks(benchmark::State& state)
{
    const Scenario scenario = long_scenario();
    for (auto _ : state)
        benchmark::DoNotOptimize(generate_code(*scenario.root, {}));
}
BENCHMARK(export_blocks)->Unit(benchmark::kMillisecond);

// What the window waits for when a block was changed, and when that is undone.
void change_block(benchmark::State& state)
{
    const TemporaryFolder folder;
    ProjectManager manager(folder.path());
    manager.open({.scenario = long_scenario()});
    int number = 0;
    for (auto _ : state) {
        // The counter gives the title a new value in each round; with a constant one only the
        // first round would change anything.
        manager.scenario().root->children()[0]->set("title", wrap_value(std::to_string(++number)));
        manager.notify_changes();
    }
}
BENCHMARK(change_block)->Unit(benchmark::kMillisecond);

void undo_change(benchmark::State& state)
{
    const TemporaryFolder folder;
    ProjectManager manager(folder.path());
    manager.open({.scenario = long_scenario()});
    // Makes the single change that the loop then moves back and forth over.
    manager.scenario().root->children()[0]->set("title", wrap_value("Invoices"));
    manager.notify_changes();
    // With one change in the history, the rounds take turns: the first goes back, the next finds
    // nothing further back and goes forward, and so on. The time is thus the mean of undo and
    // redo.
    for (auto _ : state)
        manager.history_back_available() ? manager.history_back() : manager.history_forward();
}
BENCHMARK(undo_change)->Unit(benchmark::kMillisecond);

// A click of a robot that does nothing, in a run and as a line of a script.
void run_blocks(benchmark::State& state)
{
    // Answers any question of the run at once with an empty value, so that nothing waits for a
    // user.
    struct : RunControl
    {
        Value ask(const std::string&, const Value&) override { return {}; }
    } control;
    // A Python expression for an object on which any attribute is a function that takes all
    // arguments and returns None. robot.click(...) therefore costs only the call.
    static const char* ROBOT = "type('Robot', (), {'__getattr__': lambda *_: lambda *_, **__: None})()";
    start_interpreter();
    BlockPtr root = Block::create(action_block());
    for (int i = 0; i < BLOCKS; ++i)
        root->add_child(click("Save"));
    // eval gets an empty dictionary as its globals; Python itself adds the builtins, so that type
    // is found.
    const PyRef robot = PyRef::imported("builtins", "eval").call({Value(ROBOT), dict_of({})});
    for (auto _ : state) {
        // A context is made for each round, so no variables or failures carry over from the round
        // before.
        ActionContext context(robot, dict_of({}), {}, control);
        context.start(*root);
        if (context.has_failed())
            state.SkipWithError(context.failures_summary().c_str());
    }
    // timeit runs the setup once and the statement BLOCKS times, and returns the seconds for all
    // of them. A result of 0.02 s is 2 microseconds a line, to be set against the loop's time
    // divided by 10,000.
    const PyRef line = PyRef::imported("timeit", "timeit")
                           .call({Value("robot.click(tarvik.Text('Save'))")},
                                 {{"setup", Value(std::string("import tarvik; robot = ") + ROBOT)},
                                  {"number", Value(BLOCKS)}});
    state.counters["us_of_line"] = 1e6 * line.value().as_number() / BLOCKS;
}
BENCHMARK(run_blocks)->Unit(benchmark::kMillisecond);

}

}
