/*
 * Starts the driver as a child process and clears up after it and its browser. The constructor
 * makes a folder, starts the driver as leader of a process group with that folder as TMPDIR, and
 * returns once its port answers. The guard is told which group to kill. The destructor lets it do
 * so first, and kills the group and deletes the folder itself only if that did not end cleanly.
 */
#include "tarvik/device/web/driver_program.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/sleep.h"
#include "tarvik/http/errors.h"

#include <csignal>
#include <cstdlib>
#include <fmt/format.h>
#include <sys/prctl.h>
#include <sys/wait.h>

namespace tarvik {

namespace {

constexpr double MAX_START = 60; // seconds
constexpr double MAX_END = 10;
constexpr double TIME_TO_COLLECT = 1;
constexpr double PAUSE = 0.01;

// For the files of the browser. It puts a socket there, whose whole path may have 107 letters.
std::filesystem::path make_folder()
{
    // This leaves 47 of the 107 letters for what the browser adds. Under /tmp the folder's path
    // takes 22.
    constexpr std::size_t LONGEST = 60;
    constexpr const char* NAME = "tarvik-web-XXXXXX";
    std::string path = std::filesystem::temp_directory_path() / NAME;
    const bool is_short = path.size() <= LONGEST;
    if (!is_short)
        path = std::filesystem::path("/tmp") / NAME;
    if (!mkdtemp(path.data()))
        throw OSError(
            fmt::format("The folder '{}' for the browser's files cannot be made: {}.{}", path,
                        std::generic_category().message(errno),
                        is_short ? "" : " The one that TMPDIR names has too long a path for browsers."));
    return path;
}

// Keeps the other users of this machine away from the driver and from the browser, which inherits it.
std::string guard_against_others()
{
    const char* preloaded = std::getenv("LD_PRELOAD");
    // The own library stands first, and what was preloaded before stays after a colon. An empty
    // variable adds no colon.
    return "LD_PRELOAD=" + (library_folder() / "libtarvik_browser_guard.so").string() +
           (preloaded && *preloaded ? std::string(":") + preloaded : std::string());
}

ChildProcess start_driver(const std::string& program, int port, const std::filesystem::path& folder)
{
    // Orphaned descendants now become children of this process, where waitpid finds them. It must
    // be set before the driver starts, or early orphans would go elsewhere.
    prctl(PR_SET_CHILD_SUBREAPER, 1); // see collect_browser
    try {
        return ChildProcess({.program = program,
                             .arguments = {fmt::format("--port={}", port)},
                             .variables = {"TMPDIR=" + folder.string(), guard_against_others()},
                             .is_silent = true,
                             .leads_group = true});
    } catch (const FileNotFoundError&) {
        throw FileNotFoundError(
            fmt::format("The program '{}', which works the browser, was not found. Install "
                        "it, or give its path as webdriver_path.",
                        program));
    }
}

}

DriverProgram::DriverProgram(const std::string& program)
    : program_(program), folder_(make_folder()), guard_(folder_),
      process_(start_driver(program, port_.number(), folder_))
{
    // As the driver leads its group, its process id names the group too. The guard learns it
    // before the wait, because the destructor does not run when the constructor throws.
    guard_.kill_group_at_end(process_.id());
    wait_until_ready();
}

DriverProgram::~DriverProgram()
{
    bool is_clean = guard_.end();
    process_.kill(); // the guard may have been killed itself
    // A spared browser still uses its folder, so both stay whatever the guard answers.
    if (!is_browser_spared_ && !is_clean) {
        kill(-process_.id(), SIGKILL);
        std::error_code ignored;
        std::filesystem::remove_all(folder_, ignored);
    }
    // The driver is collected before the rest, since waitpid(-1) in collect_browser takes any
    // child and could take this one's ending away from process_.
    process_.wait(MAX_END);
    if (!is_browser_spared_)
        collect_browser();
}

// The processes of a browser outlive those that started them, and would stay for ever as dead ones in a
// container, where no system collects them.
void DriverProgram::collect_browser() const
{
    for (double end = monotonic_time() + TIME_TO_COLLECT; monotonic_time() < end;) {
        // Above 0 one was collected and the next is tried at once; 0 means that children still
        // live; below 0 there are none left, which ends the loop early.
        int collected = waitpid(-1, nullptr, WNOHANG);
        if (collected < 0)
            return;
        if (collected == 0)
            tarvik_sleep(PAUSE);
    }
}

std::string DriverProgram::url() const
{
    return fmt::format("http://127.0.0.1:{}", port_.number());
}

// From now on the guard kills the driver alone, and the destructor leaves out the group, the
// folder and the collecting.
void DriverProgram::spare_browser()
{
    guard_.kill_only_at_end(process_.id());
    is_browser_spared_ = true;
}

void DriverProgram::wait_until_ready() const
{
    HttpClient client;
    for (double end = monotonic_time() + MAX_START;; tarvik_sleep(PAUSE))
        try {
            client.send({.url = url() + "/status"});
            return;
        } catch (const HttpConnectionError& error) {
            // Asked before the time limit, so that a driver that has ended is reported with its
            // ending and not as a failed connection.
            if (!process_.is_running())
                throw RuntimeError(fmt::format("'{}' did not start: {}.", program_, process_.ending()));
            if (monotonic_time() > end)
                throw;
        }
}

}
