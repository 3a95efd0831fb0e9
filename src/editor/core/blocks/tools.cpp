#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/blocks/imported_scenario.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/expression/conversion.h"
#include "editor/core/python/reference.h"
#include "editor/core/run/action_context.h"
#include "editor/core/texts/names.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/data.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/ascii.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"

#include <fmt/format.h>

#include <filesystem>
#include <mutex>

namespace tarvik::editor {

namespace {

constexpr const char* MODULE = "other";

// Creating a variable

std::string assigned(const Block& block, std::string_view part)
{
    return trim(block["assign_item"].value()[part].as_text());
}

Steps assign_variable(const Block& block)
{
    return {assign(assigned(block, "name"), expression(assigned(block, "expression")))};
}

void check_name(const std::string& name)
{
    if (name.empty())
        throw ExportValidationError("Create-variable action has no variable name set.");
}

void check_assignment(const std::string& name, const std::string& code)
{
    static constexpr std::array TYPES{"int", "set", "str", "bool", "dict", "list", "bytes", "float", "tuple"};
    check_name(name);
    if (code.empty())
        throw ExportValidationError(fmt::format("Variable '{}' has no expression set.", name));
    try {
        PyRef::imported("ast", "parse").call({Value(code)}, {{"mode", Value("eval")}});
    } catch (const Error& error) {
        throw ExportValidationError(
            fmt::format("Variable '{}' has an invalid expression: {}.", name, error.what()));
    }
    if (std::ranges::find(TYPES, code) != TYPES.end())
        throw ExportValidationError(
            fmt::format("Variable '{}' is assigned a bare type name '{}' instead of a value.", name, code));
}

void write_assignment(const Block& block, PythonGenerationContext& ctx)
{
    check_assignment(assigned(block, "name"), assigned(block, "expression"));
    ctx.write(assign_variable(block), block);
}

// Older files hold the two texts apart.
void mend_assignment(Block& block)
{
    auto name = block.take_older("variable_name"), code = block.take_older("expression");
    auto text = [](const auto& value) { return value && value->content() ? value->text() : std::string(); };
    if (name || code)
        block.set("assign_item", {values::assignment(), values::new_assignment(text(name), text(code))});
}

// The user's own code

constexpr const char* NEW_CODE =
    R"(#
# Write your code in the `run` function
# The function is the entry point of the script
#
# Variables are passed as parameter named `variables`
# You can access them via `variables["variable_name"]`
# Changes to the variables are saved and are available after the script ends
#
#
import tarvik
from typing import Any

def run(robot, variables: dict[str, Any]) -> None:
    # Write your code here
    pass
)";

constexpr const char* NEW_COMMENT = "Python Code Block";

// "Check the total" becomes check_the_total_code. No module that Python brings along ends so.
std::string name_of_code(const std::string& comment)
{
    std::string name;
    for (const QChar letter : QString::fromStdString(slugify(comment == NEW_COMMENT ? "Python" : comment)))
        name += letter.isLetter() || letter.isDigit() ? QString(letter).toStdString() : "_";
    if (name.empty() || ascii::is_digit(name[0]))
        name = "python_" + name;
    return name + "_code";
}

// Each block has one of its own, as long as the program runs.
std::string module_name(const Block& block)
{
    static std::mutex mutex;
    static std::map<std::string, std::vector<std::string>> blocks; // by the name that they would share
    std::lock_guard lock(mutex);
    const std::string name = name_of_code(text_in(block, "comment"));
    std::vector<std::string>& ids = blocks[name];
    const auto place = std::ranges::find(ids, block.unique_id()) - ids.begin();
    if (place == std::ssize(ids))
        ids.push_back(block.unique_id());
    return place == 0 ? name : fmt::format("{}_{}", name, place + 1);
}

Steps run_code(const Block& block)
{
    const std::string code = text_in(block, "code");
    Term result = code_module(module_name(block), code).member("run").call({the_robot(), the_variables()});
    // What yields does nothing until somebody asks for it.
    return {code.find("yield") == code.npos ? result : support("run_to_end").call({result})};
}

// Importing

BlockInfo imported_info(const Block& block)
{
    constexpr const char* context = "ImportScenarioAction";
    const std::string path = text_in(block, "file_path");
    if (path.empty())
        return {{T(context, "File").toStdString(), T(context, "No file selected").toStdString()}};
    return {{T(context, "File").toStdString(), std::filesystem::path(path).filename().string()},
            {T(context, "Actions").toStdString(), std::to_string(block.children().size())}};
}

}

// clang-format off
std::vector<const BlockType*> tool_blocks()
{
    using enum ActionMenuTarget;

    static const BlockType open_url = BlockTypeBuilder(base_block(), MODULE, "GoToUrlAction", "Open URL")
        .menu(ActionMenuPath::TOOLS, 2).offered_at(SIDEBAR | SCREEN).icon(ActionIcons::BROWSER)
        .robots(ActionRobotAvailability::WEB)
        .parameters(ParameterTable()
            .add("url", "URL", values::text()).by_default("'https://example.com'").widget("variable-select").hint("is_text", true))
        .info({{"URL", "url"}})
        .steps([](const Block& block) -> Steps { return {robot("go_to_url").call({{"url", expression_in(block, "url")}})}; });

    static const BlockType create_variable = BlockTypeBuilder(base_block(), MODULE, "AssignAction", "Create variable")
        .menu(ActionMenuPath::TOOLS, 5).offered_at(SIDEBAR).icon(ActionIcons::FORMULA)
        .parameters(ParameterTable()
            .add("assign_item", "Assignment", values::assignment()).by_default(values::new_assignment()))
        .info([](const Block& block) -> BlockInfo {
            return {{T("AssignAction", "Set").toStdString(), assigned(block, "name")},
                    {T("AssignAction", "To").toStdString(),
                     to_display(QString::fromStdString(assigned(block, "expression"))).toStdString()}};
        })
        .completed_by(mend_assignment)
        .checked_by([](const Block& block, ActionContext&) { check_name(assigned(block, "name")); })
        .steps(assign_variable)
        .with([](BlockType& type) { type.script = write_assignment; });

    static const BlockType code = BlockTypeBuilder(base_block(), MODULE, "PythonCodeBlock", "Python Code")
        .menu(ActionMenuPath::TOOLS, 6).offered_at(SIDEBAR).icon(ActionIcons::PYTHON)
        .parameters(ParameterTable()
            .add("comment", "Comment", values::text()).by_default(NEW_COMMENT)
            .add("code", "Code", values::text()).by_default(NEW_CODE).widget("python-code"))
        .info({{"", "comment"}})
        .steps(run_code);

    static const BlockType import = BlockTypeBuilder(action_block(), MODULE, "ImportScenarioAction", "Import Scenario")
        .menu(ActionMenuPath::PROJECT).offered_at(ALL).icon(ActionIcons::IMPORT)
        .parameters(ParameterTable()
            .add("file_path", "Scenario File Path", values::text()).by_default("")
                .file({"json"}).hint("description", "Path to .json scenario file"))
        .info(imported_info)
        .checked_by([](const Block& block, ActionContext&) { check_import(block); })
        .with([](BlockType& type) {
            type.modify_children = type.stores_children = false;
            type.script = [](const Block& block, PythonGenerationContext& ctx) {
                check_import(block);
                ctx.write_children(block);
            };
        })
        .completed_by(reload_imported);

    return {&open_url, &create_variable, &code, &import};
}
// clang-format on

}
