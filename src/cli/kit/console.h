#pragma once

#include <cstdio>
#include <stdexcept>
#include <string>
#include <string_view>

// What the tool says to a person. In a pipe or a file, and with NO_COLOR set, it is plain text.
namespace tarvik::cli {

enum class Style
{
    PLAIN,
    BOLD,
    FAINT,
    RED,
    GREEN,
    YELLOW,
    ALARM // white on red
};
std::string styled(std::string_view text, Style style, std::FILE* stream = stdout);

int terminal_width(); // at most 100, so that lines stay readable

void print(std::string_view line);       // a line on the standard output
void print_error(std::string_view text); // "Error: ..." on the other
void print_warning(std::string_view text);
bool is_output_whole(); // whether all that was printed has arrived, which a full disk prevents

// The user said no, or ended the input.
struct Aborted : std::runtime_error
{
    Aborted() : std::runtime_error("Aborted!") {}
};

std::string ask_hidden(const std::string& what); // "Password: ", without showing what is typed
bool confirm(const std::string& question, bool by_default = false);

// How far long work is: one line that renews itself on a terminal, and nothing elsewhere.
class Progress
{
public:
    Progress(std::string what, std::size_t total);
    ~Progress(); // removes the line

    Progress(const Progress&) = delete;
    Progress& operator=(const Progress&) = delete;

    void next(const std::string& detail = {}); // begins another one

private:
    const std::string what_;
    const std::size_t total_;
    std::size_t done_ = 0;
};

}
