#pragma once

#include "editor/core/block/block.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/python/reference.h"
#include "editor/core/run/blocks_to_run.h"

#include <atomic>
#include <functional>
#include <set>
#include <string>
#include <vector>

namespace tarvik::editor {

// The user ended the run at once. No failure of a block, so no block may catch it.
struct StopThreadExecution
{
};

// One running loop. Blocks inside it end it, or its present pass.
struct LoopContext
{
    enum class State
    {
        running,
        left,    // "Stop the loop"
        skipped, // "Skip to the next iteration"
    };
    State state = State::running;
    std::string item;               // the variable that holds the present one, if it goes through some
    bool ends_with_failure = false; // what waits for its blocks can't go on when some of them were skipped
};

struct CollectedException
{
    std::string action_id;
    std::string action_name;
    std::string sentence; // for the user: "Click: no button 'Save' on the screen after 3 s"
    std::string kind;     // "TimeoutError"
    std::string message;
    std::string trace;
};

// Whoever started a run hears of it here, on its thread.
class RunControl
{
public:
    virtual ~RunControl() = default;
    virtual void pause() {} // before a block does its work, and before the next one
    virtual void block_begins(const Block&) {}
    virtual void block_ends(const Block&) {}
    virtual void pass_begins(int) {} // of a loop
    virtual void pass_ends() {}
    virtual Value ask(const std::string& what, const Value& values) = 0; // the user; waits for the answer
};

struct RunOptions
{
    bool is_prod = false;
    std::set<std::string> forced_ids; // run whatever their enable mode says
    ScenarioSettings settings;
    std::string temporary_folder, log_folder; // for the files of blocks, and for the report
    std::vector<std::string> vault_entries;   // that expressions may name
    bool asks_for_secrets = false;            // there is somebody to ask
};

// Everything that a running block sees: the robot, the variables, the loops and failures of the run. A run
// has one thread of its own, on which blocks call each other. Which of them run is told in
// docs/architecture.md, "How a scenario runs"; the run context of scripts follows the same rules.
class ActionContext
{
public:
    ActionContext(PyRef robot, PyRef variables, RunOptions options, RunControl& control);

    // To be called before the first block starts, so that nobody is left with half of the work: whether all
    // secrets are there that may be needed. Those that are missing can be given by the user.
    bool has_secrets(const BlocksToRun& blocks);

    // Runs a block with which everything begins; several can follow each other. Failures of blocks are
    // collected, not thrown. Throws StopThreadExecution after an interruption. With `first`, a block inside
    // it, the run begins there, in the passes in which the loops around that one stand.
    void start(Block& root, const Block* first = nullptr);

    // For blocks: runs another one, unless its enable mode, a loop, a failure or the user says no.
    void run(Block& block);
    void run_children(Block& block);

    PyRef evaluate(const Term& term);
    void carry_out(const Steps& steps, Block& block);
    bool is_blank(const ParameterValue& value);         // not set, or nothing that can be seen
    void warn(Block& block, const std::string& remark); // it did its work, and the user must know more
    const PyRef& robot() const { return robot_; }
    const PyRef& variables() const { return variables_; }
    void set_variable(const std::string& name, const PyRef& value)
    {
        variables_.set_item(Value(name), value);
    }

    Value ask(const std::string& what, const Value& values) { return control_.ask(what, values); }

    // Ends the run behind the present block, which waits for nothing any more, or at once. Both may be called
    // from other threads.
    void trigger_end();
    void interrupt() { interrupted_ = stopped_ = true; }
    bool should_stop() const { return stopped_; }
    bool is_interrupted() const { return interrupted_; }
    void check_interruption() const; // throws StopThreadExecution

    // For who waits. A stop ends every wait, but a block that has begun an input, or works on something, gets
    // some seconds to complete it: half of a text, or a button held down, would be worse than the wait.
    void check_wait(bool is_at_work = false, double seconds_to_go = 0); // throws StopThreadExecution
    void begins_input() { has_begun_input_ = true; }

    // Runs the children of a loop once for each pass. `begin_pass` gets the number of the pass, and tells
    // whether there is one.
    void loop(Block& block, const std::function<bool(int number)>& begin_pass, LoopContext loop = {});
    LoopContext* current_loop() { return loops_.empty() ? nullptr : loops_.back(); }

    bool has_failed() const { return failures_.size() > failures_left_behind_; } // as far as blocks know
    const std::vector<CollectedException>& collected_exceptions() const { return failures_; }
    std::string failures_summary() const; // for the user
    std::string failures_detail() const;  // for whoever helps them

private:
    bool is_switched_off(const Block& block) const;
    bool should_run(const Block& block) const;
    std::vector<Block*> blocks_to_come(const BlocksToRun& blocks) const;
    void add_with_children(Block& block, std::vector<Block*>& to_come) const;
    bool enters(Block& block);
    void run_body(Block& block);
    void run_around_first(Block& block);
    bool goes_on(const Block& loop, bool had_failed);
    void prepare_robot();
    void fail(Block& block, const std::exception& failure, double seconds);
    void do_work(Block& block);
    void check_needs(const Block& block);
    std::string sentence_on(const Block& block, const std::exception& failure, double seconds) const;
    QString items_at_work() const;
    void mark_failed(const Block& block, const std::exception& failure, std::string sentence);
    std::string without_secrets(std::string text) const;
    PyRef call(const terms::Call& call);
    PyRef evaluate_expression(const std::string& code);
    PyRef setting(const std::string& name);

    const PyRef robot_;
    const PyRef variables_;
    const RunOptions options_;
    RunControl& control_;
    std::atomic<bool> stopped_ = false, interrupted_ = false;
    std::atomic<double> last_moment_ = 0; // for the present block, after a stop
    // The present block: whether its robot got an input, and whether all that it does before is to look.
    std::atomic<bool> has_begun_input_ = false, only_looks_ = false;
    bool is_robot_prepared_ = false;
    // The blocks around the one with which the run begins, until it does, and the passes of those that loop.
    std::map<const Block*, std::optional<int>> way_to_first_;
    const Block* first_ = nullptr;
    bool skips_ = false;                   // all blocks but those that run despite failures
    std::size_t failures_handled_ = 0;     // by blocks that run on failure
    std::size_t failures_left_behind_ = 0; // by a loop that goes on as if they had never been
    std::map<std::string, PyRef> locals_;  // of the present block
    std::set<std::string> used_secrets_;
    std::vector<LoopContext*> loops_;
    std::vector<CollectedException> failures_;
};

}
