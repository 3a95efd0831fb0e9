#include "support/fast_time.h"
#include "support/message_of.h"
#include "support/processes.h"
#include "support/temporary_folder.h"
#include "support/waiting.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/resources.h"
#include "tarvik/ipc/helper.h"
#include "tarvik/runner/mask_service.h"
#include "tarvik/runner/proxy_device.h"
#include "tarvik/runner/runner_manager.h"

#include <csignal>
#include <future>
#include <gmock/gmock.h>
#include <opencv2/core.hpp>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

// The capture process here is tests/support/scripted_child.cpp.
namespace tarvik {

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::StartsWith;

const BoundBox BOX(10, 10, 20, 20);

std::shared_ptr<RunnerManager> make_manager(ValueMap script = {}, RunnerTimeouts timeouts = {})
{
    set_helper_program(library_folder().parent_path() / "bin/tarvik-scripted-child");
    WebDeviceSpecs specs;
    specs.desired_capabilities = std::move(script);
    return std::make_shared<RunnerManager>(specs, TarvikConfig{}, "web-1", nullptr, timeouts);
}

std::shared_ptr<RunnerManager> started_manager(ValueMap script = {}, RunnerTimeouts timeouts = {})
{
    auto manager = make_manager(std::move(script), timeouts);
    manager->start();
    return manager;
}

// Tells the device to misbehave; gives the capture process's number.
int run_script(BaseRunnerManager& manager, const std::string& script)
{
    return static_cast<int>(call_remote<Value>(manager, "execute_script", script).as_integer());
}

bool ends(int process)
{
    return comes_true([&] { return !is_alive(process); });
}

// Gives the command a while that it never needs, and waits until it has begun.
std::future<std::string> begin_endless_command(BaseRunnerManager& manager)
{
    TemporaryFolder folder;
    std::filesystem::path begun = folder.path() / "begun";
    auto command = std::async(std::launch::async, [&manager, script = "sleep 600 " + begun.string()] {
        return message_of<ChildProcessError>([&] { run_script(manager, script); });
    });
    EXPECT_TRUE(comes_true([&] { return exists(begun); }));
    return command;
}

int blue(const Screen& screen, int x = 0, int y = 0)
{
    return screen.image().at<cv::Vec3b>(y, x)[0];
}

}

TEST(RunnerManager, ShowsWhatTheDeviceShowsAndRunsItsOperations)
{
    auto manager = started_manager();
    ProxyDevice device("web-1", manager);
    MaskServiceProxy masks("web-1", manager);
    Screen before = manager->last_image().screen;
    EXPECT_EQ(before.width(), 1920);

    device.click(BOX, 0, 0, false);
    masks.add_screen_mask({{BOX, Color(0, 0, 200)}});
    ASSERT_TRUE(manager->wait_for_new_screen(60));
    Screen after = manager->last_image().screen;
    EXPECT_EQ(blue(after), blue(before) + 20);
    EXPECT_EQ(blue(after, 15, 15), 200);
    EXPECT_EQ(blue(device.get_screen(), 15, 15), blue(after)) << "the device itself knows no masks";

    manager->close();
    EXPECT_EQ(blue(after, 15, 15), 200) << "screens outlive the capture process";
}

TEST(RunnerManager, TellsWhenTheScreenSettles)
{
    auto manager = started_manager();
    ASSERT_TRUE(manager->wait_stable_screen(60));
    run_script(*manager, "animate 1");
    manager->reset_stable_transition();
    ASSERT_TRUE(manager->wait_for_new_screen(60) && manager->wait_for_new_screen(60));
    EXPECT_FALSE(manager->wait_stable_screen(0.3));
    run_script(*manager, "animate 0");
    EXPECT_TRUE(manager->wait_stable_transition(60));
    EXPECT_TRUE(manager->wait_stable_screen(0));
}

TEST(RunnerManager, ThrowsTheErrorsOfCommandsHere)
{
    auto manager = started_manager();
    EXPECT_EQ(message_of<ValueError>([&] { run_script(*manager, "fail"); }), "The script fails");
    EXPECT_THAT(message_of<AttributeError>([&] { manager->mediate_command("fly"); }),
                StartsWith("Method `fly` was not found."));
    EXPECT_THAT(message_of<TypeError>([&] { manager->mediate_command("click", {1}); }),
                HasSubstr("arguments"));
    EXPECT_GT(run_script(*manager, ""), 0) << "it serves on";
}

TEST(RunnerManager, RefusesWhatDoesNotFitItsState)
{
    auto manager = make_manager();
    auto command = [&] { run_script(*manager, ""); };
    EXPECT_EQ(message_of<RuntimeError>(command), "RunnerManager is not yet running");
    EXPECT_EQ(message_of<RuntimeError>([&] { manager->pause(); }), "RunnerManager is not yet running");
    manager->close();

    manager->start();
    EXPECT_EQ(message_of<RuntimeError>([&] { manager->start(); }), "RunnerManager is already running");
    manager->pause();
    EXPECT_EQ(message_of<RuntimeError>(command), "Can't execute any command, robot is paused");
    EXPECT_EQ(message_of<RuntimeError>([&] { manager->wait_stable_screen({}); }),
              "Can't execute any command, robot is paused");
    manager->reset_stable_transition();
    manager->unpause();
    command();

    manager->close();
    EXPECT_EQ(message_of<RuntimeError>(command), "RunnerManager is not yet running");
    manager->start();
    command();
}

TEST(RunnerManager, CapturesNothingWhilePaused)
{
    auto manager = make_manager();
    manager->start(true);
    EXPECT_TRUE(manager->last_image().screen.empty());
    manager->unpause();
    ASSERT_TRUE(manager->wait_for_new_screen(60));
    manager->pause();
    EXPECT_TRUE(comes_true([&] { // the last capture may have been under way
        double time = manager->last_image().time;
        tarvik_sleep(0.2);
        return manager->last_image().time == time;
    }));
}

TEST(RunnerManager, SurvivesTroubleOfTheDevice)
{
    auto manager = started_manager();
    run_script(*manager, "reconnect 2");
    EXPECT_GT(run_script(*manager, ""), 0) << "the command waits for the device";

    run_script(*manager, "alert 3");
    EXPECT_TRUE(manager->wait_for_new_screen(60));

    run_script(*manager, "close");
    EXPECT_THAT(message_of<RuntimeError>([&] { manager->wait_for_new_screen(60); }),
                StartsWith("The browser is lost"))
        << "no action may take the new one for its success";
    EXPECT_TRUE(manager->wait_for_new_screen(60));
    EXPECT_EQ(blue(manager->last_image().screen), 20) << "a new device took the place of the closed one";

    run_script(*manager, "reconnect 100");
    EXPECT_THAT(message_of<ChildProcessRunnerError>([&] { run_script(*manager, ""); }),
                HasSubstr("Could not call function `execute_script` in 3"));
}

TEST(RunnerManager, EndsEveryWaitWhenTheCaptureProcessDies)
{
    auto manager = started_manager();
    int process = run_script(*manager, "animate 1");
    int program = run_script(*manager, "program");
    auto wait = std::async(std::launch::async, [&] {
        return message_of<ChildProcessRunnerError>([&] { manager->wait_stable_transition({}); });
    });
    auto command = begin_endless_command(*manager);
    kill(process, SIGKILL);
    EXPECT_THAT(wait.get(), HasSubstr("signal 9"));
    EXPECT_THAT(command.get(), HasSubstr("signal 9"));
    EXPECT_THAT(message_of<ChildProcessRunnerError>([&] { manager->last_image(); }), HasSubstr("signal 9"));

    EXPECT_TRUE(ends(program)) << "nothing that the device started is left";

    manager->close();
    manager->start();
    EXPECT_THAT(message_of<ChildProcessRunnerError>([&] { run_script(*manager, "crash"); }),
                HasSubstr("signal 11"));
}

TEST(RunnerManager, ReportsWhyItCannotStart)
{
    TemporaryFolder folder;
    std::string closed = folder.path() / "closed";
    auto manager = make_manager({{"start", "fail"}, {"closed", closed}});
    EXPECT_THAT(
        message_of<ChildProcessRunnerError>([&] { manager->start(); }),
        AllOf(StartsWith("Runner process ended with an error.\n\n-----"),
              HasSubstr("Following traceback is from the process: \n\nValueError: The script fails")));
    EXPECT_EQ(read_file(closed), "closed") << "what the device had opened is closed";
    EXPECT_FALSE(manager->is_started());

    EXPECT_THAT(message_of<ChildProcessNotAliveError>([&] {
                    started_manager({{"start", "crash"}});
                }),
                AllOf(StartsWith("Worker process is not alive"), HasSubstr("signal 11")));
    EXPECT_EQ(message_of<TimeoutError>([&] {
                  started_manager({{"start", "sleep 600"}}, {0.2, 0.2});
              }),
              "Failed to start worker process");
}

TEST(RunnerManager, WritesIntoTheLogOfTheRun)
{
    TemporaryFolder folder;
    auto manager = make_manager();
    manager->start(false, folder.path());
    EXPECT_THROW(run_script(*manager, "fail"), ValueError);
    manager->close();
    std::string log;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder.path()))
        if (file.path().filename().string().find("RunnerProcess_web-1") != std::string::npos)
            log = read_file(file.path());
    EXPECT_THAT(log, AllOf(HasSubstr("Command `execute_script` failed"), HasSubstr("The script fails")));
}

TEST(RunnerManager, ClosesAlsoWhenTheDeviceHangs)
{
    auto manager = started_manager({}, {.end = 0.3});
    int process = run_script(*manager, "");
    auto command = begin_endless_command(*manager);
    manager->close();
    EXPECT_FALSE(is_alive(process));
    EXPECT_THAT(command.get(), HasSubstr("signal 9"));
}

TEST(RunnerManager, KillsACaptureProcessThatDoesNotReact)
{
    for (const std::string& argument :
         {std::string(), std::string(5'000'000, 'x')}) { // nobody takes the second
        auto manager = started_manager();
        int process = run_script(*manager, "");
        kill(process, SIGSTOP);
        FastTime time(20);
        EXPECT_THAT(message_of<ChildProcessRunnerError>([&] { run_script(*manager, argument); }),
                    HasSubstr("it did not react for 30 seconds and was killed"));
        EXPECT_TRUE(ends(process));
    }
    auto manager = started_manager();
    int process = run_script(*manager, "");
    kill(process, SIGSTOP);
    FastTime time(20);
    const double start = monotonic_time();
    manager->close();
    EXPECT_LT(monotonic_time() - start, 20);
    EXPECT_TRUE(ends(process));
}

TEST(RunnerManager, IsAsBeforeWhenTheHostInterruptsItsStart)
{
    auto manager = make_manager({{"start", "sleep 0.3"}});
    {
        ScopedSleep interrupting([](double) { throw 2; }); // as Ctrl-C, which is no std::exception
        EXPECT_THROW(manager->start(), int);
    }
    EXPECT_FALSE(manager->is_started());
    manager->start();
}

TEST(RunnerManager, NoticesAProgramThatEndsAtOnce)
{
    auto manager = make_manager({{"extension", std::string(5'000'000, 'x')}}); // more than a connection holds
    set_helper_program("/bin/false");
    EXPECT_THAT(message_of<ChildProcessError>([&] { manager->start(); }), HasSubstr("exit status 1"));
}

TEST(RunnerManager, LetsTheHostInterruptWaitsAndCommands)
{
    auto manager = started_manager();
    {
        ScopedSleep interrupting([](double) { throw RuntimeError("stopped"); });
        EXPECT_EQ(message_of<RuntimeError>([&] { run_script(*manager, "sleep 1"); }), "stopped");
        EXPECT_EQ(message_of<RuntimeError>([&] { call_remote<Screen>(*manager, "get_screen"); }), "stopped");
        manager->forget(ScreenEvent::stable_transition);
        EXPECT_EQ(message_of<RuntimeError>([&] { manager->wait_stable_transition({}); }), "stopped");
    }
    EXPECT_GT(run_script(*manager, std::string(5'000'000, ' ')), 0) << "it waits for no one to read a screen";
    EXPECT_EQ(call_remote<int>(*manager, "get_target_fps"), 30)
        << "not the answer of the interrupted command";
}

TEST(HelperProgram, EndsQuietlyWhenItsParentIsGoneAtOnce)
{
    auto [here, there] = connected_sockets(SOCK_STREAM);
    ChildProcess helper({program_path("tarvik-child"), {}, "", there.number()});
    here.close();
    there.close();
    EXPECT_TRUE(helper.wait(10));
    EXPECT_EQ(helper.ending(), "it ended with exit status 1");
}

TEST(RunnerManager, LeavesNothingBehindWhenItsProcessIsKilled)
{
    TemporaryFolder folder;
    std::string closed = folder.path() / "closed";
    int numbers[2];
    ASSERT_EQ(pipe(numbers), 0);
    if (fork() == 0) {
        [&]() noexcept {
            auto manager = started_manager({{"closed", closed}});
            int process = run_script(*manager, "");
            checked(static_cast<int>(write(numbers[1], &process, sizeof process)), "write");
            kill(getpid(), SIGKILL);
        }();
    }
    close(numbers[1]);
    int process = 0;
    ASSERT_EQ(read(numbers[0], &process, sizeof process), static_cast<ssize_t>(sizeof process));
    EXPECT_TRUE(ends(process));
    EXPECT_EQ(read_file(closed), "closed");
    wait(nullptr);
}

}
