#include "cli/kit/console.h"

#include "tarvik/base/text.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <iostream>
#include <sys/ioctl.h>
#include <termios.h>
#include <unistd.h>

namespace tarvik::cli {

namespace {

constexpr int READABLE = 100;

std::string read_line()
{
    std::string line;
    if (!std::getline(std::cin, line))
        throw Aborted();
    return line;
}

class HiddenInput
{
public:
    HiddenInput()
    {
        tcgetattr(STDIN_FILENO, &before_);
        termios hidden = before_;
        hidden.c_lflag &= ~tcflag_t(ECHO | ICANON | ISIG);
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &hidden);
    }

    ~HiddenInput()
    {
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &before_);
        std::cerr << std::endl;
    }

private:
    termios before_{};
};

}

std::string styled(std::string_view text, Style style, std::FILE* stream)
{
    static constexpr std::array CODES{"", "1", "2", "31", "32", "33", "37;41"};
    const char* no_color = std::getenv("NO_COLOR");
    if (style == Style::PLAIN || !isatty(fileno(stream)) || (no_color && *no_color))
        return std::string(text);
    return "\033[" + std::string(CODES[std::size_t(style)]) + "m" + std::string(text) + "\033[0m";
}

int terminal_width()
{
    winsize size{};
    const bool known = ioctl(STDOUT_FILENO, TIOCGWINSZ, &size) == 0 && size.ws_col > 0;
    return std::clamp<int>(known ? size.ws_col : READABLE, 40, READABLE);
}

void print(std::string_view line)
{
    std::cout << line << '\n';
}

void print_error(std::string_view text)
{
    std::cout.flush();
    std::cerr << styled("Error:", Style::RED, stderr) << ' ' << text << std::endl;
}

void print_warning(std::string_view text)
{
    std::cout.flush();
    std::cerr << styled("Warning:", Style::YELLOW, stderr) << ' ' << text << std::endl;
}

bool is_output_whole()
{
    return std::cout.flush() && !std::ferror(stdout);
}

std::string ask_hidden(const std::string& what)
{
    std::cerr << ascii_upper(what.substr(0, 1)) << what.substr(1) << ": " << std::flush;
    if (!isatty(STDIN_FILENO))
        return read_line();
    const HiddenInput hidden; // which gives Ctrl-C as a letter, so that the terminal is restored after it too
    std::string text;
    for (char letter; read(STDIN_FILENO, &letter, 1) == 1;) {
        constexpr char CTRL_C = 3, CTRL_D = 4, BACKSPACE = 8, DELETE = 127;
        if (letter == CTRL_C || letter == CTRL_D)
            break;
        if (letter == '\n' || letter == '\r')
            return text;
        if (letter != BACKSPACE && letter != DELETE)
            text += letter;
        else if (std::u32string typed = to_code_points(text); !typed.empty())
            text = to_utf8(typed.substr(0, typed.size() - 1));
    }
    throw Aborted();
}

bool confirm(const std::string& question, bool by_default)
{
    while (true) {
        std::cerr << question << (by_default ? " [Y/n]: " : " [y/N]: ") << std::flush;
        const std::string answer = ascii_lower(trim(read_line()));
        if (answer.empty())
            return by_default;
        if (answer == "y" || answer == "yes")
            return true;
        if (answer == "n" || answer == "no")
            return false;
        std::cerr << "Please answer with y or n.\n";
    }
}

Progress::Progress(std::string what, std::size_t total) : what_(std::move(what)), total_(total) {}

Progress::~Progress()
{
    if (isatty(STDERR_FILENO))
        std::cerr << "\r\033[K" << std::flush;
}

void Progress::next(const std::string& detail)
{
    ++done_;
    if (!isatty(STDERR_FILENO))
        return;
    std::u32string line = to_code_points(what_ + " " + std::to_string(done_) + "/" + std::to_string(total_) +
                                         (detail.empty() ? "" : "  " + detail));
    line.resize(std::min<std::size_t>(line.size(), std::size_t(terminal_width()) - 1));
    std::cerr << "\r\033[K" << to_utf8(line) << std::flush;
}

}
