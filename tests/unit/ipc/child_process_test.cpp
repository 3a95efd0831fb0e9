/*
 * Starts real programs and checks how their end is described, which variables they see, and that a
 * failed start leaves no child. The expectations about variables and groups are tested inside the
 * shell, whose exit status then carries the answer back through ending().
 */
#include "tarvik/base/errors.h"
#include "tarvik/ipc/child_process.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>

namespace tarvik {

TEST(ChildProcess, TellsHowItEnded)
{
    ChildProcess failed({"sh", {"-c", "exit 3"}});
    EXPECT_TRUE(failed.wait(60));
    EXPECT_EQ(failed.ending(), "it ended with exit status 3");

    ChildProcess sleeping({"sleep", {"60"}});
    EXPECT_FALSE(sleeping.wait(0.01));
    EXPECT_EQ(sleeping.ending(), "");
    sleeping.terminate();
    EXPECT_TRUE(sleeping.wait(60));
    EXPECT_EQ(sleeping.ending(), "it was ended by signal 15 (Terminated)");
    // Asking a process to end once more after wait has seen its end must do no harm.
    sleeping.terminate();

    EXPECT_THROW(ChildProcess({"no-such-program"}), FileNotFoundError);
}

TEST(ChildProcess, TakesVariablesAndLeadsAGroup)
{
    ChildProcess process({.program = "sh",
                          .arguments = {"-c", "test \"$DOOR\" = open && ps -o pgid= $$ | grep -q $$"},
                          .variables = {"DOOR=open"},
                          .leads_group = true});
    EXPECT_TRUE(process.wait(60));
    EXPECT_EQ(process.ending(), "it ended with exit status 0");
}

// Of two variables of one name, some programs take the first and some the last.
TEST(ChildProcess, ReplacesVariables)
{
    setenv("DOOR", "closed", 1);
    ChildProcess process(
        {.program = "sh",
         .arguments = {"-c", "test \"$(tr '\\0' '\\n' < /proc/$$/environ | grep ^DOOR=)\" = DOOR=open"},
         .variables = {"DOOR=open"}});
    unsetenv("DOOR");
    EXPECT_TRUE(process.wait(60));
    EXPECT_EQ(process.ending(), "it ended with exit status 0");
}

TEST(ChildProcess, LeavesNoProcessThatItCannotWatch)
{
    rlimit former{};
    getrlimit(RLIMIT_NOFILE, &former);
    // A soft limit of 0 makes new descriptors fail. The hard limit stays as it was, since an
    // ordinary process could not raise it again afterwards.
    rlimit none{0, former.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    EXPECT_THROW(ChildProcess({"sleep", {"60"}}), OSError);
    setrlimit(RLIMIT_NOFILE, &former);
    // With WNOHANG, waitpid would give 0 for a child that still runs. It gives -1 if there is
    // none.
    EXPECT_EQ(waitpid(-1, nullptr, WNOHANG), -1) << "there is no child";
}

}
