#include "tarvik/robot/process_service.h"

#include "support/message_of.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"

#include <csignal>
#include <gmock/gmock.h>
#include <sys/wait.h>

namespace tarvik {

namespace {

bool ends(int process)
{
    siginfo_t info{};
    return waitid(P_PID, static_cast<id_t>(process), &info, WEXITED | WNOWAIT) == 0 &&
           info.si_status == SIGTERM;
}

}

TEST(ProcessService, EndsWhatItStarted)
{
    ProcessService service("desktop-1");
    int ended = service.start("sleep", {"60"}, true);
    service.terminate(ended);
    EXPECT_TRUE(ends(ended));
    service.terminate(ended); // only says so

    int kept = service.start("sleep", {"60"}, true), other = service.start("sleep", {"60"}, false);
    service.close();
    EXPECT_TRUE(ends(other));
    EXPECT_EQ(kill(kept, 0), 0);
    service.terminate(kept);

    EXPECT_THROW(service.terminate(1), KeyError);
    EXPECT_THROW(service.start("no-such-program", {}, false), FileNotFoundError);
}

TEST(ProcessService, TellsOfProgramsThatFail)
{
    ProcessService service("desktop-1");
    auto check_ended = [&](const char* command) {
        const int process = service.start("sh", {"-c", command}, false);
        siginfo_t info{};
        waitid(P_PID, static_cast<id_t>(process), &info, WEXITED | WNOWAIT);
        service.check(process);
    };
    EXPECT_THAT(message_of<RuntimeError>([&] { check_ended("exit 3"); }),
                testing::HasSubstr("'sh -c exit 3' has failed: it ended with exit status 3"));
    EXPECT_NO_THROW(check_ended("true")) << "it may have passed its work on to another";
    EXPECT_NO_THROW(service.check(service.start("sleep", {"60"}, false)));
    service.close();
}

TEST(ProcessService, KeepsNothingOpenForEndedPrograms)
{
    auto open_files = [] {
        std::filesystem::directory_iterator files("/proc/self/fd");
        return std::distance(begin(files), end(files));
    };
    ProcessService service("desktop-1");
    auto before = open_files();
    std::vector<int> processes;
    for (int i = 0; i < 5; ++i) {
        processes.push_back(service.start("true", {}, false));
        siginfo_t info{};
        waitid(P_PID, static_cast<id_t>(processes.back()), &info, WEXITED | WNOWAIT);
    }
    EXPECT_LE(open_files() - before, 1) << "of the last one";
    service.terminate(processes.front()); // only says that it has ended
}

TEST(ProcessService, LeavesNoEndedProgramsBehind)
{
    auto run_one = [] {
        ProcessService service("desktop-1");
        int process = service.start("sleep", {"60"}, false);
        service.close();
        EXPECT_TRUE(ends(process));
        return process;
    };
    int first = run_one();
    run_one();
    EXPECT_NE(kill(first, 0), 0) << "it still has its place in the system's list";
}

TEST(ProcessService, UsesNoShell)
{
    TemporaryFolder folder;
    ProcessService service("desktop-1");
    int process = service.start("touch", {folder.path() / "a b; $HOME"}, false);
    siginfo_t info{};
    waitid(P_PID, static_cast<id_t>(process), &info, WEXITED | WNOWAIT);
    EXPECT_TRUE(std::filesystem::exists(folder.path() / "a b; $HOME"));
}

}
