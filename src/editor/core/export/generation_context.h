#pragma once

#include "editor/core/block/block.h"
#include "editor/core/script/step.h"
#include "tarvik/base/errors.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik::editor {

// A block that is not complete enough to become code.
TARVIK_ERROR(ExportValidationError, public virtual RuntimeError);

// What a run is given and a script sets for itself.
struct ScenarioSettings
{
    std::string locale_name;
    ValueMap locale_formats;
    int animation_timeout = 300;
    int implicit_wait_timeout = 30;
};

// Where the secrets of a script are: the vault of a scenario, and what is in it.
struct ScriptVault
{
    std::string scenario_id;
    std::vector<std::string> entries;
};

// One export: blocks write themselves into it, as the lines of a Python script.
//
//   ctx.inside("if " + ctx.code(condition) + ":", [&] { ctx.write(truthy_branch); });
//
// User's code and texts only ever enter as literals, so nothing in them can become another statement.
class PythonGenerationContext
{
public:
    explicit PythonGenerationContext(ScenarioSettings settings = {}, ScriptVault vault = {})
        : settings_(std::move(settings)), vault_(std::move(vault))
    {
    }

    // The script gets the robot that the scenario was made with, unless that lacks one of its commands.
    void prefer(ActionRobotAvailability robot);

    // A block as a step of the run context, which decides whether it runs, by its enable mode. The outermost
    // one is written without, and so are those that share the step around them.
    void write(const Block& block);
    bool is_in_step() const { return is_in_step_; } // whose end hears of a failure
    void write_children(const Block& block);        // `pass` when there are none
    void write(const Steps& steps, const Block& block);

    void line(std::string_view code);
    void comment(const std::string& text);
    template <class Inside>
    void inside(std::string_view head, Inside write_inside)
    {
        line(head);
        ++indentation_;
        write_inside();
        --indentation_;
    }

    std::string code(const Term& term);
    // What a block assigns to. Throws ExportValidationError for a variable without a name.
    static std::string variable(const std::string& name, const Block& block);
    std::string next_name(const std::string& base); // step_1, step_2...
    std::string add_constant(const std::string& base_name, const Value& picture);
    void import_as_code(const std::string& module,
                        std::string code); // a module that the script makes of a text

    // With imports, support functions and a function `main`, and a start for it; or the statements alone.
    std::string script() const;
    std::string statements() const;

private:
    std::string call_code(const terms::Call& call);
    std::string secret_code(const terms::VaultSecret& secret);

    const ScenarioSettings settings_;
    const ScriptVault vault_;
    std::string body_;
    int indentation_ = 0;
    int level_ = 0;
    bool is_in_step_ = false;
    std::vector<ActionRobotAvailability> robots_{ActionRobotAvailability::DESKTOP,
                                                 ActionRobotAvailability::WEB,
                                                 ActionRobotAvailability::RDP}; // that can run every block
    std::vector<std::pair<std::string, Value>> constants_;
    std::vector<std::pair<std::string, std::string>> code_modules_;
    std::map<std::string, int> counters_;
    const Block* present_ = nullptr;                           // which is being written
    std::vector<std::pair<std::string, std::string>> secrets_; // keys, and the first block that needs each
};

// A name, a text... as Python writes it.
std::string python_literal(const Value& value);

std::string generate_code(const Block& root, const ScenarioSettings& settings, const ScriptVault& vault = {},
                          ActionRobotAvailability robot = ActionRobotAvailability::ALL);
std::string generate_expressions(const std::vector<BlockPtr>& blocks, const ScriptVault& vault = {});

}
