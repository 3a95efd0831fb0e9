/*
 * Turns a tree of blocks into the text of a Python script. Writing a block asks its type for a
 * script or for steps, whose terms become code and end up as indented lines in one body. On the
 * way the context gathers what the head of the script needs: pictures, code modules, secrets and
 * the robots that can run what was written. The script is therefore put together only after the
 * blocks are written. The level, the indentation and the flag for an open step are shared by the
 * nested calls, which decide from them whether a block gets a step of its own.
 */
#include "editor/core/export/generation_context.h"

#include "editor/core/python/script_writer.h"
#include "editor/core/values/image.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/robot/robots.h"
#include "tarvik/robot/waiting.h"

#include <fmt/format.h>

namespace tarvik::editor {

namespace {

constexpr std::string_view RUN_CONTEXT = "rc", CHECK = "rc.check_should_run()";

// How the run context's step is called that lets a block run when its enable mode says so.
const char* step_method(EnableState state)
{
    // The modes for production and for test also end in run_on_success. What sets them apart is
    // the argument that step_of adds.
    switch (state) {
    case EnableState::DISABLED:
        return "run_never";
    case EnableState::RUN_ALWAYS:
        return "run_always";
    case EnableState::RUN_ON_FAILURE:
        return "run_on_failure";
    default:
        return "run_on_success";
    }
}

// An optional block that is enabled for production only gives "with
// rc.run_on_success(suppress=True, is_production_run=True):". A required block in the plain mode
// gives "with rc.run_on_success():".
std::string step_of(const Block& block)
{
    EnableState state = block.enabled_state();
    std::vector<std::string> arguments;
    if (!block.required())
        arguments.push_back("suppress=True");
    if (state == EnableState::ENABLED_PROD || state == EnableState::ENABLED_TEST)
        arguments.push_back(state == EnableState::ENABLED_PROD ? "is_production_run=True"
                                                               : "is_production_run=False");
    return fmt::format("with {}.{}({}):", RUN_CONTEXT, step_method(state), join(arguments, ", "));
}

// Whether a block and everything inside it only runs while nothing has failed, and fails the run when it
// does. Several of them can follow each other in one step, which their first failure ends.
bool runs_plainly(const Block& block)
{
    // A comment counts as plain whatever its mode is. For other blocks one deviating descendant is
    // enough to say no, since the check goes down through all children.
    return block.type().is_comment ||
           (block["enable_execution"].value() == Value(enum_text(EnableState::ENABLED)) && block.required() &&
            std::ranges::all_of(block.children(),
                                [](const BlockPtr& child) { return runs_plainly(*child); }));
}

// The value that a robot's method takes for an argument that is not given.
std::optional<Value> default_of(const std::string& method, const std::string& argument)
{
    // The first robot class whose method declares the argument decides, and later classes are not
    // compared with it.
    for (const RobotClass& robot : robot_classes())
        if (const RobotMethod* known = robot.method(method))
            for (const Argument& declared : known->signature.arguments())
                if (declared.name == argument)
                    return declared.default_value;
    // Without a known default the caller writes the argument out.
    return {};
}

bool is_switched_off(const Block* block)
{
    // A block is also off when one around it is, so the search climbs to the root. No block at all
    // counts as switched on.
    for (; block; block = block->parent())
        if (const ParameterValue* mode = block->values().find("enable_execution");
            mode && mode->value() == Value(enum_text(EnableState::DISABLED)))
            return true;
    return false;
}

// The formats stand at the head of a script, for all of it.
bool is_said_once(const Term& term)
{
    auto* setting = std::get_if<terms::Setting>(&term.kind());
    return setting && setting->name.starts_with("locale_");
}

std::string member_code(const AnyMember& member)
{
    // This type alone is reached through an import. Members of all other types are written below
    // tarvik.scroll_option, so an enum that lives elsewhere needs a branch of its own here.
    if (member.type == &enum_type(IMPLICIT_WAIT))
        return "_imported('tarvik.core.actions.base', 'IMPLICIT_WAIT')";
    const std::string& name = member_at(*member.type, member.position).name;
    return "tarvik.scroll_option." + name;
}

}

std::string python_literal(const Value& value)
{
    if (auto* member = value.get_if<AnyMember>())
        return member_code(*member);
    return printed(value);
}

void PythonGenerationContext::line(std::string_view code)
{
    // One blank per level is enough for Python. Only the start of the text is indented, so code
    // with line breaks in it would leave its block.
    body_.append(static_cast<std::size_t>(indentation_), ' ');
    body_ += code;
    body_ += '\n';
}

void PythonGenerationContext::comment(const std::string& text)
{
    // Written as a call with a literal, not with a "#", so that line breaks and quotes in the text
    // stay inside the string.
    line("_comment(" + python_literal(text) + ")");
}

void PythonGenerationContext::prefer(ActionRobotAvailability robot)
{
    // If robots_ holds desktop and web, preferring web leaves web alone. If only desktop is left,
    // all of the list counts as other and it stays as it is, because a script without a robot
    // could not run the blocks.
    const auto is_other = [&](auto other) { return !works_for(robot, other); };
    if (!std::ranges::all_of(robots_, is_other))
        std::erase_if(robots_, is_other);
}

// There are three ways out: the body alone for the outermost block and for comments, the body with
// its captions inside a step that is already open, or a step of its own.
void PythonGenerationContext::write(const Block& block)
{
    const BlockType& type = block.type();
    // Each block narrows the list for good, a switched-off one too, because its code is still in
    // the script.
    std::erase_if(robots_, [&](auto robot) { return !works_for(type.which_robot, robot); });
    auto write_body = [&] {
        ++level_;
        // secret_code reads present_ to name the block that needs a secret. The former block is
        // put back afterwards, as the rest of an outer block may follow its children. After an
        // exception neither present_ nor level_ is restored, so the export ends there.
        const Block* around = std::exchange(present_, &block);
        try {
            if (type.script)
                type.script(block, *this);
            else
                write(type.steps(block), block);
        } catch (const ValueNotSetError&) {
            // The term that lacks a value does not know its block, so the error is replaced by one
            // that the block makes.
            throw block.not_set_error();
        }
        present_ = around;
        --level_;
    };
    // generate_expressions relies on this too: each of its blocks starts at level 0 and so becomes
    // bare statements without a run context.
    if (level_ == 0 || type.is_comment)
        return write_body();
    if (is_in_step_) {
        if (type.script_comment)
            comment(type.script_comment(block));
        write_body();
        if (type.script_end)
            comment(type.script_end(block));
        return;
    }
    // A mode that the enum does not know cannot be mapped to a step. The body is still written,
    // below "if False:", so that it is kept in the script but does not run.
    if (const ParameterValue& mode = block["enable_execution"];
        !enum_type(EnableState{}).with_value(mode.value())) {
        comment("TODO: handle state " + mode.text()); // which only another version knows
        return inside("if False:", write_body);
    }
    inside(step_of(block), [&] {
        if (type.script_comment)
            comment(type.script_comment(block));
        // Comes first in the step, after its comment at most, so that the run context is asked
        // before any statement of the block.
        line(CHECK);
        // Children may share this step only if all of them are plain and the block is required.
        // With a single child that runs always, the flag stays false and write_children opens
        // steps for them instead.
        is_in_step_ = block.required() && std::ranges::all_of(block.children(), [](const BlockPtr& child) {
                          return runs_plainly(*child);
                      });
        write_body();
        // Has to be reset before the next sibling, which would otherwise be written without a
        // step.
        is_in_step_ = false;
    });
    // Stands behind the step, at the indentation of its "with" line.
    if (type.script_end)
        comment(type.script_end(block));
}

// Puts neighbours that run plainly into one step. For children A, B, C and D, of which only C runs
// always, there is one step for A and B, one that write makes for C, and one for D.
void PythonGenerationContext::write_children(const Block& block)
{
    bool has_statement = false, is_step_open = false;
    const auto end_step = [&] {
        // Does nothing unless this call opened the step. A step that came from the block around
        // must stay open, and its flag untouched.
        if (std::exchange(is_step_open, false)) {
            is_in_step_ = false;
            --indentation_;
        }
    };
    for (const BlockPtr& child : block.children()) {
        const BlockType& type = child->type();
        // Such a child leaves no line behind and does not end an open step.
        if (!type.include_in_serialization)
            continue;
        // A type with a script_comment gets a step of its own, so that its comment stands at the
        // head of that step. If the step around is shared already, write puts the comment in line.
        const bool can_share = runs_plainly(*child) && !type.script_comment;
        if (!can_share)
            end_step();
        else if (!is_in_step_ && !type.is_comment) {
            // The first child can speak for those that follow, because plain blocks all have the
            // same head. Comments do not open a step, but may stand in one.
            line(step_of(*child));
            ++indentation_;
            line(CHECK);
            is_step_open = is_in_step_ = true;
        }
        write(*child);
        // Comments do not count, so a branch with nothing else still gets its "pass". Python does
        // not accept an empty block.
        has_statement |= !type.is_comment;
    }
    end_step();
    if (!has_statement)
        line("pass");
}

void PythonGenerationContext::write(const Steps& steps, const Block& block)
{
    // A scope writes its inner steps with the same block, so the last case, which marks the place
    // of the children, also works inside a "with". An assignment of 5 to total gives
    // "variables['total'] = 5".
    for (const Step& step : steps)
        std::visit(
            [&]<class Kind>(const Kind& kind) {
                if constexpr (std::is_same_v<Kind, steps::Do>)
                    line(code(kind.term));
                else if constexpr (std::is_same_v<Kind, steps::Assign>)
                    line(variable(kind.variable, block) + " = " + code(kind.value));
                else if constexpr (std::is_same_v<Kind, steps::Let>)
                    line(kind.name + " = " + code(kind.value));
                else if constexpr (std::is_same_v<Kind, steps::With>)
                    inside("with " + code(kind.scope) + ":", [&] { write(kind.inside, block); });
                else
                    write_children(block);
            },
            step.kind());
}

std::string PythonGenerationContext::variable(const std::string& name, const Block& block)
{
    // Blanks alone count as no name. A name that passes is used untrimmed, as the key.
    if (trim(name).empty())
        throw ExportValidationError("The variable of '" + block.caption().toStdString() + "' has no name.");
    return "variables[" + python_literal(name) + "]";
}

// Not a pure function: pictures, code modules and secrets are noted in the context while their
// term is turned into text. Call it only for terms that go into the script.
std::string PythonGenerationContext::code(const Term& term)
{
    auto listed = [&](const std::vector<Term>& items) {
        std::vector<std::string> codes;
        for (const Term& item : items)
            codes.push_back(code(item));
        return join(codes, ", ");
    };
    return std::visit(
        [&]<class Kind>(const Kind& kind) -> std::string {
            // A picture has no literal form in the script, so a name such as IMAGE_1 stands for it
            // and the data goes to the head.
            if constexpr (std::is_same_v<Kind, terms::Literal>)
                return picture_in(kind.value) ? add_constant("IMAGE", kind.value)
                                              : python_literal(kind.value);
            else if constexpr (std::is_same_v<Kind, terms::Expression>)
                return "_expression(" + python_literal(kind.code) + ")";
            else if constexpr (std::is_same_v<Kind, terms::Typed>)
                return "_typed(" + python_literal(kind.text) + ")";
            else if constexpr (std::is_same_v<Kind, terms::Source>)
                return "(" + kind.code + ")";
            else if constexpr (std::is_same_v<Kind, terms::Robot>)
                return "robot";
            else if constexpr (std::is_same_v<Kind, terms::Variables>)
                return "variables";
            else if constexpr (std::is_same_v<Kind, terms::Runtime>)
                return "tarvik." + kind.path;
            else if constexpr (std::is_same_v<Kind, terms::Support>)
                return kind.name;
            else if constexpr (std::is_same_v<Kind, terms::Imported>)
                return fmt::format("_imported('{}', '{}')", kind.module, kind.name);
            else if constexpr (std::is_same_v<Kind, terms::CodeModule>) {
                // The name alone would mean nothing in the script, so the module's code is
                // registered along with it.
                import_as_code(kind.name, kind.code);
                return kind.name;
            } else if constexpr (std::is_same_v<Kind, terms::Local>)
                return kind.name;
            else if constexpr (std::is_same_v<Kind, terms::Setting>)
                return kind.name == "failures" ? "rc.exceptions" : kind.name;
            else if constexpr (std::is_same_v<Kind, terms::VaultSecret>) {
                return secret_code(kind);
            } else if constexpr (std::is_same_v<Kind, terms::Member>)
                return code(kind.object) + "." + kind.name;
            else if constexpr (std::is_same_v<Kind, terms::Call>)
                return call_code(kind);
            else if constexpr (std::is_same_v<Kind, terms::List>)
                return "[" + listed(kind.items) + "]";
            else {
                // What remains is a dictionary. Its keys are terms as well and go through the same
                // translation.
                std::vector<std::string> entries;
                for (const auto& [key, value] : kind.entries)
                    entries.push_back(code(key) + ": " + code(value));
                return "{" + join(entries, ", ") + "}";
            }
        },
        term.kind());
}

// Found before the first step, by load_secrets. Another program that runs scripts may put the texts in
// itself.
std::string PythonGenerationContext::secret_code(const terms::VaultSecret& secret)
{
    // Each key is listed once, with the first block that needs it. A secret used only in
    // switched-off blocks is not listed, though their code still mentions it.
    const bool is_known = std::ranges::find(secrets_, secret.key,
                                            &std::pair<std::string, std::string>::first) != secrets_.end();
    if (!is_known && !is_switched_off(present_))
        secrets_.emplace_back(secret.key, present_ ? present_->caption().toStdString() : std::string());
    // For a key "mail" this is secrets['{{SECRET:mail}}'], and a plain one is wrapped in str().
    const std::string code = "secrets[" + python_literal("{{SECRET:" + secret.key + "}}") + "]";
    return secret.is_plain ? "str(" + code + ")" : code;
}

std::string PythonGenerationContext::call_code(const terms::Call& call)
{
    // Only a method called directly on the robot can have its defaults looked up. Other calls keep
    // all named arguments.
    auto* member = std::get_if<terms::Member>(&call.function.kind());
    bool is_robots = member && std::holds_alternative<terms::Robot>(member->object.kind());
    std::vector<std::string> arguments;
    for (const Term::Argument& argument : call.arguments) {
        if (is_said_once(argument.term))
            continue;
        std::string value = code(argument.term);
        // An argument without a name is kept even if it equals a default, as those after it would
        // move to the wrong place.
        if (argument.name.empty()) {
            arguments.push_back(std::move(value));
            continue;
        }
        // The comparison is between texts of code. If the method's default for timeout is 30, a
        // literal 30 is left out, while a variable that happens to hold 30 is written.
        auto usual = is_robots ? default_of(member->name, argument.name) : std::nullopt;
        if (!usual || python_literal(*usual) != value)
            arguments.push_back(argument.name + "=" + value);
    }
    return code(call.function) + "(" + join(arguments, ", ") + ")";
}

std::string PythonGenerationContext::next_name(const std::string& base)
{
    // Each base counts for itself and starts with 1.
    return fmt::format("{}_{}", base, ++counters_[base]);
}

std::string PythonGenerationContext::add_constant(const std::string& base_name, const Value& picture)
{
    // An equal picture is stored once and keeps its first name, so many blocks can look for the
    // same one without making the script longer.
    for (const auto& [name, known] : constants_)
        if (known == picture)
            return name;
    std::string name = next_name(base_name);
    constants_.emplace_back(name, picture);
    return name;
}

void PythonGenerationContext::import_as_code(const std::string& module, std::string code)
{
    // There is one text for each module name. A later one replaces the earlier and keeps its place
    // in the order.
    auto known = std::ranges::find(code_modules_, module, &std::pair<std::string, std::string>::first);
    if (known == code_modules_.end())
        code_modules_.emplace_back(module, std::move(code));
    else
        known->second = std::move(code);
}

std::string PythonGenerationContext::script() const
{
    ScriptParts parts{.body = body_,
                      .code_modules = code_modules_,
                      .animation_timeout = settings_.animation_timeout,
                      .implicit_wait_timeout = settings_.implicit_wait_timeout,
                      .locale_name = settings_.locale_name,
                      .locale_formats = settings_.locale_formats,
                      .vault = vault_.scenario_id,
                      .secrets = secrets_,
                      .vault_entries = vault_.entries};
    for (const ActionRobotAvailability robot : robots_)
        parts.robots.emplace_back(robot == ActionRobotAvailability::DESKTOP ? "DesktopRobot"
                                  : robot == ActionRobotAvailability::WEB   ? "WebRobot"
                                                                            : "RDPRobot");
    // Each constant has to be a picture, as the result of picture_in is used unchecked. The call
    // in code() makes sure of that beforehand.
    for (const auto& [name, picture] : constants_)
        parts.pictures.emplace_back(name, to_npy(*picture_in(picture)));
    return write_script(parts);
}

std::string PythonGenerationContext::statements() const
{
    return write_statements(
        {.body = body_, .vault = vault_.scenario_id, .secrets = secrets_, .vault_entries = vault_.entries});
}

std::string generate_code(const Block& root, const ScenarioSettings& settings, const ScriptVault& vault,
                          ActionRobotAvailability robot)
{
    PythonGenerationContext ctx(settings, vault);
    ctx.write(root);
    // Has to come after writing: only then does robots_ say which robots can run all blocks.
    // Chosen earlier, the preferred robot could be struck out by a later block and leave none.
    ctx.prefer(robot);
    return ctx.script();
}

std::string generate_expressions(const std::vector<BlockPtr>& blocks, const ScriptVault& vault)
{
    // One context serves all blocks, so they share their numbering and their list of secrets.
    PythonGenerationContext ctx({}, vault);
    for (const BlockPtr& block : blocks)
        ctx.write(*block);
    return ctx.statements();
}

}
