#include "editor/ui/window/run_saver.h"
#include "support/widgets.h"
#include "tarvik/base/exceptions.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

TEST(RunSaver, KeepsRunsUntilTheDiskHasRoomAgain)
{
    int failures = 0;
    set_failure_reporter([&](std::exception_ptr) { ++failures; });
    std::atomic<int> attempts = 0;
    std::vector<int> written;
    RunSaver saver(std::chrono::milliseconds(5));
    saver.save([&] {
        if (++attempts < 3)
            throw OSError("No space left on device");
        written.push_back(1);
    });
    saver.save([&] { written.push_back(2); });
    int saved = 0;
    on(&saver, &RunSaver::saved, &saver, [&] { ++saved; });
    EXPECT_TRUE(shows([&] { return saved == 2; }));
    EXPECT_THAT(written, testing::ElementsAre(1, 2));
    EXPECT_EQ(failures, 1) << "told once";
    set_failure_reporter({});
}

}
}
