#include "cli/kit/help.h"

#include "cli/kit/console.h"
#include "tarvik/base/text.h"
#include "tarvik/config/paths.h"

#include <algorithm>
#include <sstream>

namespace tarvik::cli {

namespace {

struct Row
{
    std::string left, right;
};

const char* placeholder(Takes takes)
{
    switch (takes) {
    case Takes::NOTHING:
        return "";
    case Takes::INTEGER:
        return " NUMBER";
    case Takes::FILE:
        return " FILE";
    case Takes::FOLDER:
    case Takes::NEW_FOLDER:
        return " FOLDER";
    case Takes::FILE_OR_FOLDER:
        return " PATH";
    case Takes::TEXT:
    case Takes::SECRET:
        break;
    }
    return " TEXT";
}

std::string with_paths(std::string text)
{
    if (text.find('{') == text.npos)
        return text;
    Environment environment = process_environment();
    std::error_code ignored;
    const ConfigPaths paths =
        config_paths_of(SYSTEM_NAME, environment, std::filesystem::current_path(ignored));
    text = replace_all(text, "{HOME_DIR}", paths.home_dir.string());
    text = replace_all(text, "{BACKEND_CONFIG}", paths.backend_config.string());
    return replace_all(text, "{USER_CONFIG}", paths.user_config.string());
}

Row row_of(const Option& option)
{
    std::string notes;
    if (!option.otherwise.empty())
        notes += "  [default: " + option.otherwise + "]";
    if (option.is_repeatable)
        notes += "  [repeatable]";
    if (option.is_required)
        notes += "  [required]";
    return {option.names + placeholder(option.takes), trim(option.help + notes)};
}

// Lines no longer than `width`, broken between words.
std::vector<std::string> wrapped(const std::string& text, std::size_t width)
{
    std::vector<std::string> lines(1);
    for (const std::string& word : split(text, " ")) {
        if (!lines.back().empty() && lines.back().size() + 1 + word.size() > width)
            lines.emplace_back();
        lines.back() += (lines.back().empty() ? "" : " ") + word;
    }
    return lines;
}

void write_table(std::ostream& out, const std::string& title, const std::vector<Row>& rows)
{
    constexpr std::size_t WIDEST = 30, GAP = 2;
    std::size_t width = 0;
    for (const Row& row : rows)
        if (row.left.size() <= WIDEST)
            width = std::max(width, row.left.size());
    const std::size_t indent = GAP + width + GAP;
    out << '\n' << styled(title + ":", Style::BOLD) << '\n';
    for (const Row& row : rows) {
        out << std::string(GAP, ' ') << row.left;
        std::size_t column = GAP + row.left.size();
        for (const std::string& line : wrapped(row.right, std::size_t(terminal_width()) - indent)) {
            if (column + GAP > indent) {
                out << '\n';
                column = 0;
            }
            out << std::string(indent - column, ' ') << line;
            column = indent + line.size();
        }
        out << '\n';
    }
}

// A command may need -h for something else.
Option help_option_of(const Command& command)
{
    std::vector<std::string> names = help_option().all_names();
    for (const Option& option : command.options)
        for (const std::string& taken : option.all_names())
            std::erase(names, taken);
    Option help = help_option();
    help.names = join(names, ", ");
    return help;
}

std::vector<Row> options_of(const Command& command)
{
    std::vector<Row> rows;
    std::ranges::transform(command.options, std::back_inserter(rows), row_of);
    rows.push_back(row_of(help_option_of(command)));
    return rows;
}

std::vector<std::string> sections_of(const Command& command)
{
    std::vector<std::string> sections;
    for (const Command& child : command.commands)
        if (std::ranges::find(sections, child.section) == sections.end())
            sections.push_back(child.section);
    return sections;
}

std::string usage_line(const Command& command, const std::string& name)
{
    return name + (command.commands.empty() ? " [OPTIONS]" : " COMMAND [OPTIONS]");
}

}

std::string help_text(const Command& command, const std::string& name)
{
    std::ostringstream out;
    out << styled("Usage:", Style::BOLD) << ' ' << usage_line(command, name) << "\n\n";
    for (const std::string& line : wrapped(command.help, std::size_t(terminal_width()) - 2))
        out << "  " << line << '\n';
    for (const std::string& section : sections_of(command)) {
        std::vector<Row> rows;
        for (const Command& child : command.commands)
            if (child.section == section)
                rows.push_back({child.name, child.help});
        write_table(out, section, rows);
    }
    write_table(out, "Options", options_of(command));
    return with_paths(out.str());
}

std::string usage_report(const Invocation& invocation, const UsageError& error)
{
    const std::string name = trim("tarvik " + invocation.name());
    return "Usage: " + usage_line(*invocation.command, name) + "\nTry '" + name + " --help' for help.\n\n" +
           styled("Error:", Style::RED, stderr) + " " + error.what() + "\n";
}

std::string markdown(const Command& command, const std::string& name, int level)
{
    std::ostringstream out;
    out << std::string(std::size_t(level), '#') << " " << name << "\n\n" << command.help << "\n\n";
    if (command.commands.empty() && !command.options.empty()) {
        out << "| option | |\n|---|---|\n";
        for (const Option& option : command.options) {
            const Row row = row_of(option);
            out << "| `" << row.left << "` | " << replace_all(row.right, "|", "\\|") << " |\n";
        }
        out << '\n';
    }
    for (const Command& child : command.commands)
        out << markdown(child, name + " " + child.name, level + 1);
    return with_paths(out.str());
}

}
