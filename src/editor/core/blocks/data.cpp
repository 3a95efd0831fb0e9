/*
 * Defines three blocks that bring data into variables: from a CSV file, from an SQL query and from
 * a form that the user fills in. The first two describe their work as steps, which call a support
 * function and assign its result to the variable that the user named. The form has separate code
 * for running and for export: ask_for_values shows it through the context, and write_questions
 * writes a Python line with input() for each row. Both look up the type of a row in constructor,
 * so a type added there works in both.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/run/action_context.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/tables.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"

#include <fmt/format.h>

namespace tarvik::editor {

namespace {

// Part of the key of all three types, and so of what files call them.
constexpr const char* MODULE = "other";

Steps load_table(const Block& block)
{
    // Without a delimiter the reader finds it, which only the slower one can.
    const bool detects = !block["delimiter"].value().truth();
    // With ";" as the delimiter the call gets sep and lineterminator. Without one it gets an empty
    // sep and engine="python", and the line terminator that the user chose is not passed on.
    return {assign(text_in(block, "variable_name"),
                   support("csv_get_table")
                       .call({block["file_path"].term(),
                              block["output_type"].term(),
                              {"sep", detects ? nullptr : block["delimiter"].term()},
                              {"encoding", block["encoding"].term()},
                              {"decimal", block["decimal"].term()},
                              detects ? Term::Argument("engine", "python")
                                      : Term::Argument("lineterminator", block["line_terminator"].term())}))};
}

// "param1=a; param2=b"
Value additional_parameters(const Block& block)
{
    // Blank text gives null, not an empty map, so the connection helper sees that nothing was set.
    const std::string text = trim(text_in(block, "additional_params"));
    if (text.empty())
        return nullptr;
    ValueMap parameters;
    for (const std::string& part : split(text, ";")) {
        // "param1=a; param2=b" is cut at the semicolon, then at "=", and trimmed to param1: a and
        // param2: b. A part needs exactly one "=", so neither a name nor a value can contain "="
        // or ";", and anything else is refused with the whole text in the message.
        std::vector<std::string> pair = split(part, "=");
        if (pair.size() != 2)
            throw ValueError("Additional parameters must look like 'param1=a; param2=b', not '" + text +
                             "'.");
        parameters.set(trim(pair[0]), trim(pair[1]));
    }
    return parameters;
}

Steps query_database(const Block& block)
{
    // The parameters are passed under their own names, so these are also the argument names of
    // pyodbc_get_conn_string. Renaming one here has to go together with that function.
    auto settings = named(block, {"driver", "server", "username", "password", "database", "port", "encrypt",
                                  "trust_server_certificate", "trusted_connection"});
    // Added separately, because the text has to be parsed into a map first, while the others are
    // passed on as their terms.
    settings.emplace_back("additional_params", additional_parameters(block));
    return {
        assign(text_in(block, "variable_name"),
               support("pyodbc_connect_execute_query")
                   .call({{"connection_string", support("pyodbc_get_conn_string").call(std::move(settings))},
                          {"query", block["sql_query"].term()}}))};
}

// The types that the user can ask for, and what makes one of a typed text. Others are for the editor alone.
const char* constructor(const Value& type)
{
    // The values are names of Python builtins: ask_for_values imports them, and write_questions
    // writes them into the script. "pathlib" yields a plain str.
    static const std::map<std::string, const char*> constructors{
        {"string", "str"},  {"pathlib", "str"}, {"integer", "int"},
        {"float", "float"}, {"bool", "bool"},   {"boolean", "bool"}}; // the last in older files
    // Null stands for a type that users cannot fill in, and both callers have to check for it.
    auto found = constructors.find(type.as_text());
    return found == constructors.end() ? nullptr : found->second;
}

// Keeps what can be kept, and tells of all the rest at once.
void ask_for_values(Block& block, ActionContext& context)
{
    ValueMap rows;
    // Numbers the rows from 0, since the size is read before the row is added: the first gets 0,
    // the second 1. The form receives them as a map in that order.
    for (const Value& row : block["values"].value().as_list())
        rows.set(static_cast<std::int64_t>(rows.size()), row);
    const Value answer = context.ask("input_form", rows);
    // The answer is keyed by variable name, and each entry is a list of the typed text and its
    // type.
    const auto is_empty = [](const ValueEntry& entry) { return entry.second.as_list().at(0) == Value(""); };
    // Fails only if each value is empty; one filled field is enough. An answer without entries
    // fails as well, since all_of is true for an empty range.
    if (block["require_all_values"].value().truth() && std::ranges::all_of(answer.as_map(), is_empty))
        throw ValueError("All input values are empty!");

    std::vector<std::string> refused;
    for (const ValueEntry& entry : answer.as_map()) {
        const std::string &name = entry.first.as_text(), &text = entry.second.as_list().at(0).as_text();
        // The ?: turns a null into an empty text, because a std::string must not be built from a
        // null pointer.
        const std::string make = constructor(entry.second.as_list().at(1)) ?: "";
        // A type without a constructor is passed over. An empty number field leaves its variable
        // untouched, as int("") would fail in Python, but an empty text field does set the
        // variable, to "".
        if (make.empty() || (is_empty(entry) && (make == "int" || make == "float")))
            continue;
        try {
            // Python does the conversion, so its rules decide what counts as a number: "42" for an
            // integer sets 42, and "abc" raises an error and ends up in `refused`.
            context.set_variable(name, PyRef::imported("builtins", make).call({Value(text)}));
        } catch (const Error&) {
            refused.push_back(fmt::format("'{}' ({})", name, text));
        }
    }
    // Thrown after the loop, so users see all refused values in one message. The variables that
    // were accepted stay set although the block fails.
    if (!refused.empty())
        throw ValueError("These input values are no numbers: " + join(refused, ", "));
}

void write_questions(const Block& block, PythonGenerationContext& ctx)
{
    for (const Value& row : block["values"].value().as_list()) {
        const std::string& name = row.as_list().at(0).as_text();
        // The type is the last column of a row, the name the first. An unknown type stops the
        // export here, while a run passes over it.
        const char* make = constructor(row.as_list().back());
        if (!make)
            throw ExportValidationError(fmt::format("The input value '{}' has an unknown type.", name));
        // For "age" with the type "integer" the script assigns int(input(...)) to the entry "age"
        // of variables. python_literal quotes the name and the question, so quotes or backslashes
        // in a name do not break the script.
        ctx.line(fmt::format("variables[{}] = {}(input({}))", python_literal(name), make,
                             python_literal(fmt::format("Enter value for {}:", name))));
    }
}

}

// clang-format off
std::vector<const BlockType*> data_blocks()
{
    using enum ActionMenuTarget;
    // Shared by the four connection fields, so the same message appears whichever of them is
    // empty.
    constexpr const char* ALL_FIELDS = "All required fields must be filled in: username, server, port and database.";

    // The delimiter starts as null, which is what makes load_table let the reader find it.
    static const BlockType load_csv = BlockTypeBuilder(base_block(), MODULE, "LoadCSVFileAction", "Load CSV File")
        .menu(ActionMenuPath::FILES_EXCEL).offered_at(SIDEBAR).icon(ActionIcons::FILE)
        .parameters(ParameterTable()
            .add("file_path", "File Path", values::text()).variable().file({"csv"}).placeholder("Example: /path/to/file.csv")
            .add("output_type", "Result type", values::choice<CsvCommandResult>()).by_default("list_of_dict")
            .add("variable_name", "Save to variable", values::text()).widget("variable-name")
            .add("delimiter", "Delimiter", values::text()).by_default(nullptr).optional().advanced()
                .widget("delimiter").hint("subtype", "separator")
            .add("encoding", "Encoding", values::text()).by_default("utf-8").advanced().widget("encoding")
            .add("decimal", "Decimal", values::text()).by_default(".").advanced()
                .widget("delimiter").hint("subtype", "decimal")
            .add("line_terminator", "Line Terminator", values::text()).by_default(nullptr).optional().advanced()
                .widget("delimiter").hint("subtype", "line-end"))
        .needs({{"file_path", "File path is empty!"}, {"variable_name", "Variable name is empty!"}})
        .info({{"File", "file_path", 64}, {"Variable", "variable_name"}})
        .steps(load_table);

    // The three switches for encryption, certificate and trusted connection start as null, so "not
    // set" stays distinct from a plain no. The names of these parameters reach query_database and
    // the helper behind it unchanged.
    static const BlockType sql = BlockTypeBuilder(base_block(), MODULE, "ExecuteSQLAction", "Execute SQL")
        .menu(ActionMenuPath::TOOLS).offered_at(SIDEBAR).icon(ActionIcons::SQL)
        .robots(ActionRobotAvailability::DESKTOP | ActionRobotAvailability::RDP)
        .parameters(ParameterTable()
            .add("driver", "SQL Driver", values::text()).widget("sql-driver")
            .add("variable_name", "Save to variable", values::text()).widget("variable-name")
            .add("server", "Server", values::text()).placeholder("Example: db.example.com")
            .add("port", "Port", values::integer()).by_default(1433)
            .add("database", "Database", values::text()).placeholder("Example: SQLDB1")
            .add("username", "Username", values::text())
            .add("password", "Password", values::text()).by_default("").secret()
            .add("sql_query", "SQL Query", values::text()).placeholder("Example: SELECT * FROM table")
            .add("encrypt", "Encrypt", values::boolean()).by_default(nullptr).optional()
            .add("trust_server_certificate", "Trust Server Certificate", values::boolean()).by_default(nullptr).optional()
            .add("trusted_connection", "Trusted Connection", values::boolean()).by_default(nullptr).optional()
            .add("additional_params", "Additional Parameters", values::text()).by_default(nullptr).optional()
                .placeholder("Example: param1=a; param2=b, ..."))
        .needs({{"driver", "No SQL driver is available! Please ensure a driver is installed."},
                {"username", ALL_FIELDS}, {"server", ALL_FIELDS}, {"database", ALL_FIELDS}, {"port", ALL_FIELDS},
                {"variable_name", "The variable name field must be filled in!"}})
        .info({{"", "sql_query", 64}})
        .steps(query_database);

    // Sets run and script directly instead of steps, because a run shows a form in the editor
    // while an exported script asks on the console, and one list of steps could not describe both.
    static const BlockType form = BlockTypeBuilder(base_block(), MODULE, "InputFormAction", "Input Form")
        .menu(ActionMenuPath::PROJECT).offered_at(SIDEBAR).icon(ActionIcons::INPUT)
        .parameters(ParameterTable()
            .add("values", "Input Values", values::text_table()).widget("input-form-values")
            .add("require_all_values", "Require All Values", values::boolean()).by_default(true).advanced())
        .needs({{"values", "There are no values to ask for."}})
        .with([](BlockType& type) { type.run = ask_for_values; type.script = write_questions; });

    // The addresses stay valid after the return, as the types are static, and each call gives the
    // same ones. A new type has to be added here to be part of the family.
    return {&load_csv, &sql, &form};
}
// clang-format on

}
