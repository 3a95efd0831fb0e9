/*
 * Follows the typed words down the tree of commands, reads the remaining ones as options of the
 * command it reached, then checks the values and fills the gaps. parse() writes into the caller's
 * Invocation step by step, so path and command are of use even when a UsageError breaks it off.
 * Reading only collects text; complete() checks it afterwards, and is left out when help is
 * wanted.
 */
#include "cli/kit/parser.h"

#include "cli/kit/console.h"
#include "tarvik/base/files.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <utility>

namespace tarvik::cli {

namespace {

using Words = std::vector<std::string>;

std::size_t distance(std::string_view a, std::string_view b) // of Levenshtein
{
    // One row of the table is enough: before round i, row[j] is the distance from the first i - 1
    // letters of a to the first j of b. The exchange keeps the old row[j], which is the diagonal
    // neighbour of the next cell. "lgo" and "log" are 2 apart, since a swap counts as two changes.
    std::vector<std::size_t> row(b.size() + 1);
    for (std::size_t j = 0; j <= b.size(); ++j)
        row[j] = j;
    for (std::size_t i = 1; i <= a.size(); ++i) {
        std::size_t corner = std::exchange(row[0], i);
        for (std::size_t j = 1; j <= b.size(); ++j)
            corner = std::exchange(row[j],
                                   std::min({row[j] + 1, row[j - 1] + 1, corner + (a[i - 1] != b[j - 1])}));
    }
    return row.back();
}

std::string did_you_mean(const std::string& typed, const Words& known)
{
    auto nearest =
        std::ranges::min_element(known, {}, [&](const std::string& name) { return distance(typed, name); });
    // A third of the typed letters may be wrong, and at least one: "vdeo" has 4 letters and may be
    // 1 off, "--outptu" has 8 and may be 2 off. Without known names there is nothing to offer.
    if (nearest == known.end() || distance(typed, *nearest) > std::max<std::size_t>(1, typed.size() / 3))
        return "";
    return " Did you mean '" + *nearest + "'?";
}

// Each word is an option, or the value of the one before it.
class OptionReader
{
public:
    OptionReader(const Command& command, Invocation& invocation) : command_(command), invocation_(invocation)
    {
        // Gives each option an empty list, so that one that was not typed has its entry too.
        for (const Option& option : command.options)
            invocation_.arguments.values[option.name()];
    }

    void read(const Words& words)
    {
        for (auto word = words.begin(); word != words.end(); ++word) {
            // Values are used up by take(), so a word without a hyphen that turns up here belongs
            // to no option.
            if (!word->starts_with("-") || *word == "-")
                throw UsageError("Got unexpected extra argument '" + *word + "'.");
            // Only long options are cut at the equals sign: "--jobs=4" becomes "--jobs" and "4".
            // Other words are looked up whole, so "-lq" can be a name of its own, and are read
            // letter by letter only when that fails.
            const auto equals = word->starts_with("--") ? word->find('=') : word->npos;
            if (const Option* option = find(word->substr(0, equals)))
                take(*option, equals == word->npos ? std::nullopt : std::optional(word->substr(equals + 1)),
                     word, words.end());
            else if (word->starts_with("--"))
                throw unknown(*word);
            else
                read_letters(word, words.end());
        }
    }

private:
    const Option* find(std::string_view name) const
    {
        auto has_name = [&](const Option& option) {
            const Words names = option.all_names();
            return std::ranges::find(names, name) != names.end();
        };
        // The command's own options come first, so they win over the help option where both have
        // the same name.
        auto found = std::ranges::find_if(command_.options, has_name);
        if (found != command_.options.end())
            return &*found;
        return has_name(help_option()) ? &help_option() : nullptr;
    }

    UsageError unknown(const std::string& word) const
    {
        Words names = help_option().all_names();
        for (const Option& option : command_.options)
            std::ranges::copy(option.all_names(), std::back_inserter(names));
        return UsageError("No such option '" + word + "'." + did_you_mean(word, names));
    }

    // -dp4200: switches may share a hyphen, and a value may follow its letter.
    void read_letters(Words::const_iterator& word, Words::const_iterator end)
    {
        const std::string letters = *word;
        for (std::size_t i = 1; i < letters.size(); ++i) {
            const Option* option = find(std::string{'-', letters[i]});
            if (!option)
                throw unknown(letters);
            if (option->takes == Takes::NOTHING) {
                take(*option, {}, word, end);
                continue;
            }
            // In -dp4200, with d a switch, the loop goes on to p; p takes a value, so the rest of
            // the word, 4200, belongs to it and no more letters are read. If nothing follows the
            // letter, take() uses the next word.
            const std::string rest = letters.substr(i + 1);
            return take(*option, rest.empty() ? std::nullopt : std::optional(rest), word, end);
        }
    }

    void take(const Option& option, std::optional<std::string> value, Words::const_iterator& word,
              Words::const_iterator end)
    {
        // The address tells it apart, because find() hands out help_option() itself and no copy.
        // Reading goes on afterwards, so a mistyped option behind --help is still an error.
        if (&option == &help_option()) {
            invocation_.wants_help = true;
            return;
        }
        if (option.takes == Takes::NOTHING) {
            if (value)
                throw UsageError("Option '" + option.all_names().back() + "' does not take a value.");
            value = "true";
        } else if (!value) {
            if (std::next(word) == end)
                throw UsageError("Option '" + *word + "' requires an argument.");
            // This moves the iterator of the loop in read(), which therefore skips the value. The
            // word is taken as it is, even with a hyphen in front: "--since -5" gives "-5".
            value = *++word;
        }
        auto& values = invocation_.arguments.values[option.name()];
        if (!option.is_repeatable)
            values.clear(); // the last one counts
        values.push_back(*std::move(value));
    }

    const Command& command_;
    Invocation& invocation_;
};

void check(const Option& option, const std::string& value)
{
    namespace fs = std::filesystem;
    // With an error code these calls do not throw; a path that cannot be examined counts as one
    // that does not exist.
    std::error_code ignored;
    const bool exists = fs::exists(value, ignored), is_folder = fs::is_directory(value, ignored);
    const char* const kind = option.takes == Takes::FOLDER ? "Directory" : "File";
    switch (option.takes) {
    case Takes::INTEGER:
        if (!number_from<int>(value))
            throw bad_value(option.names, "'" + value + "' is not a valid integer.");
        break;
    case Takes::FILE:
    case Takes::FOLDER:
    case Takes::FILE_OR_FOLDER:
        if (!exists)
            throw bad_value(option.names, std::string(option.takes == Takes::FILE_OR_FOLDER ? "Path" : kind) +
                                              " '" + value + "' does not exist.");
        // For Takes::FILE and a directory this compares true with false, and refuses it.
        if (option.takes != Takes::FILE_OR_FOLDER && is_folder != (option.takes == Takes::FOLDER))
            throw bad_value(option.names, std::string(kind) + " '" + value + "' is a " +
                                              (is_folder ? "directory." : "file."));
        break;
    case Takes::NEW_FOLDER:
        // The folder may be there or not; only something else under its name is refused.
        if (exists && !is_folder)
            throw bad_value(option.names, "Directory '" + value + "' is a file.");
        break;
    case Takes::NOTHING:
    case Takes::TEXT:
    case Takes::SECRET:
        break;
    }
}

void complete(const Command& command, Arguments& arguments)
{
    for (const Option& option : command.options) {
        // Typed values are checked first, then a gap is filled: by the default, by a question for
        // a required secret, or else by an error. The default itself is not checked. "--since="
        // counts as given, with an empty text.
        auto& values = arguments.values[option.name()];
        for (const std::string& value : values)
            check(option, value);
        if (!values.empty())
            continue;
        if (!option.otherwise.empty())
            values.push_back(option.otherwise);
        else if (option.takes == Takes::SECRET && option.is_required)
            values.push_back(ask_hidden(option.name()));
        else if (option.is_required)
            throw UsageError("Missing option '" + join(option.all_names(), "' / '") + "'.");
    }
}

}

std::string Invocation::name() const
{
    return join(path, " ");
}

void parse(const Command& root, const Words& words, Invocation& invocation)
{
    // A reference to the caller's pointer, so each step down is already recorded if the next word
    // is unknown.
    const Command*& command = invocation.command;
    command = &root;
    auto word = words.begin();
    for (; !command->commands.empty() && word != words.end() && !word->starts_with("-"); ++word) {
        const Command* next = command->find(*word);
        if (!next) {
            Words names;
            std::ranges::transform(command->commands, std::back_inserter(names), &Command::name);
            throw UsageError("No such command '" + *word + "'." + did_you_mean(*word, names));
        }
        invocation.path.push_back(*word);
        command = next;
    }
    OptionReader(*command, invocation).read({word, words.end()});
    invocation.wants_help |= !command->commands.empty();
    if (!invocation.wants_help)
        complete(*command, invocation.arguments);
}

}
