#include "support/processes.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace {

// The editor as a shell starts it.
std::string editor(const std::string& arguments, const std::string& environment = "")
{
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    return tarvik::output_of(environment + (folder / "tarvik_editor").string() + " " + arguments +
                             " 2>&1; echo \"code $?\"");
}

TEST(EditorProgram, TellsHowItIsStarted)
{
    EXPECT_THAT(editor("--help"),
                testing::AllOf(testing::HasSubstr("--log-to-console"), testing::HasSubstr("code 0")));
    EXPECT_THAT(editor("scenario.json"),
                testing::AllOf(testing::HasSubstr("scenario.json"), testing::HasSubstr("code 2")));
    EXPECT_THAT(editor("", "env -u DISPLAY -u WAYLAND_DISPLAY -u QT_QPA_PLATFORM "),
                testing::AllOf(testing::HasSubstr("needs a desktop"), testing::HasSubstr("code 1")));
}

}
