#include "cli/kit/command.h"

#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik::cli {

std::vector<std::string> Option::all_names() const
{
    return split(names, ", ");
}

std::string Option::name() const
{
    const std::string last = all_names().back();
    return last.substr(last.find_first_not_of('-'));
}

const Command* Command::find(std::string_view wanted) const
{
    auto found = std::ranges::find(commands, wanted, &Command::name);
    return found == commands.end() ? nullptr : &*found;
}

const Option& help_option()
{
    static const Option option{
        .names = "-h, --help", .takes = Takes::NOTHING, .help = "Show this message and exit."};
    return option;
}

}
