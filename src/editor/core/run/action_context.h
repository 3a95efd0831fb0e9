#pragma once

#include "editor/core/block/block.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/python/reference.h"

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
};

struct CollectedException
{
    std::string action_id;
    std::string action_name;
    std::string kind; // "TimeoutError"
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
    const Block* start_at = nullptr;  // blocks before it are passed over
    ScenarioSettings settings;
    std::string temporary_folder, log_folder; // for the files of blocks, and for the report
};

// Everything that a running block sees: the robot, the variables, the loops and failures of the run. A run
// has one thread of its own, on which blocks call each other.
class ActionContext
{
public:
    ActionContext(PyRef robot, PyRef variables, RunOptions options, RunControl& control);

    // Runs a block with which everything begins; several can follow each other. Failures of blocks are
    // collected, not thrown. Throws StopThreadExecution after an interruption.
    void start(Block& root);

    // For blocks: runs another one, unless its enable mode, a loop, a failure or the user says no.
    void run(Block& block);
    void run_children(Block& block);

    PyRef evaluate(const Term& term);
    void carry_out(const Steps& steps, Block& block);
    bool is_blank(const ParameterValue& value); // not set, or nothing that can be seen
    const PyRef& robot() const { return robot_; }
    void set_variable(const std::string& name, const PyRef& value)
    {
        variables_.set_item(Value(name), value);
    }

    Value ask(const std::string& what, const Value& values) { return control_.ask(what, values); }

    // Ends the run behind the present block, or at once. Both may be called from other threads.
    void trigger_end() { stopped_ = true; }
    void interrupt() { interrupted_ = stopped_ = true; }
    bool should_stop() const { return stopped_; }
    bool is_interrupted() const { return interrupted_; }
    void check_interruption() const; // throws StopThreadExecution

    // Runs the children of a loop once for each pass. `begin_pass` gets the number of the pass, and tells
    // whether there is one.
    void loop(Block& block, const std::function<bool(int number)>& begin_pass);
    LoopContext* current_loop() { return loops_.empty() ? nullptr : loops_.back(); }

    bool has_failed() const { return has_failed_; }
    const std::vector<CollectedException>& collected_exceptions() const { return failures_; }
    std::string failures_summary() const;
    std::string failures_detail() const;

private:
    bool should_run(const Block& block) const;
    void run_body(Block& block);
    void prepare_robot();
    void fail(Block& block, const std::exception& failure);
    void do_work(Block& block);
    void check_needs(const Block& block);
    void mark_failed(const Block& block, const std::exception& failure);
    std::string without_secrets(std::string text) const;
    PyRef call(const terms::Call& call);
    PyRef setting(const std::string& name);

    const PyRef robot_;
    const PyRef variables_;
    const RunOptions options_;
    RunControl& control_;
    std::atomic<bool> stopped_ = false, interrupted_ = false;
    bool passing_over_;
    bool is_robot_prepared_ = false;
    bool has_failed_ = false;  // the run
    bool failed_here_ = false; // the same, but for what a block that runs despite failures has inside
    std::map<std::string, PyRef> locals_; // of the present block
    std::set<std::string> used_secrets_;
    std::vector<LoopContext*> loops_;
    std::vector<CollectedException> failures_;
};

}
