#include "editor/core/values/primitive.h"
#include "editor/ui/window/project_secrets.h"
#include "support/memory_credentials.h"
#include "support/python.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"
#include "tarvik/base/files.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Types the secret "door".
Project project()
{
    Project project;
    const BlockPtr types =
        Block::create(*find_block_type({"tarvik_editor.actions.keyboard_actions", "TypeText"}));
    types->set("text", ParameterValue(values::vault_entry(), "door"));
    project.scenario.root->insert_children(0, {types});
    return project;
}

TEST(ProjectSecrets, BelongToTheOpenProject)
{
    need_python();
    const TemporaryFolder folder;
    const auto store = std::make_shared<MemoryCredentials>();
    ProjectManager projects(folder.path());
    ProjectSecrets secrets(projects, store);
    const auto log_copy_failure = [](std::exception_ptr failure) { log_failure("No copy", failure); };
    const auto is_read = [&] { return !secrets.is_reading(); };

    store->is_reachable = false;
    projects.open(project());
    bool is_told = false;
    secrets.when_read([&] { is_told = true; });
    EXPECT_FALSE(is_told);
    ASSERT_TRUE(shows([&] { return is_told; })) << "nobody waits for ever for a store that stays locked";
    EXPECT_THAT(secrets.missing(), IsEmpty()) << "which nobody knows";

    store->is_reachable = true;
    secrets.read();
    ASSERT_TRUE(shows(is_read));
    EXPECT_THAT(secrets.missing(), ElementsAre("door"));
    secrets.vault()->set_secret("door", "1234");
    secrets.read();
    ASSERT_TRUE(shows(is_read));
    EXPECT_THAT(secrets.missing(), IsEmpty());

    std::string copy;
    secrets.copy([&](const std::string& id) { copy = id; }, log_copy_failure);
    ASSERT_TRUE(shows([&] { return !copy.empty(); }));
    EXPECT_EQ(VaultManager(store, GLOBAL_VAULT + ":" + copy).get_secret("door"), Secret("1234"));
    store->is_reachable = false;
    copy.clear();
    secrets.copy([&](const std::string& id) { copy = id; }, log_copy_failure);
    ASSERT_TRUE(shows([&] { return !secrets.is_copying(); }));
    EXPECT_EQ(copy, "") << "it would lack its secrets";

    projects.new_project();
    EXPECT_THAT(secrets.keys(), IsEmpty()) << "at once";
}

// Projects of the older kind hold them in the clear.
TEST(ProjectSecrets, StayInTheFileUntilTheStoreIsUnlocked)
{
    need_python();
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.path() / "old.json";
    const auto store = std::make_shared<MemoryCredentials>();
    const auto text_in = [](const Project& project) {
        const auto& secrets = project.new_secrets;
        return secrets.empty() ? "" : secrets.begin()->second.plain_text();
    };
    {
        const NewSecrets secrets;
        Project old = project();
        old.scenario.root->children()[0]->set("text", values::hidden_text(Secret("of last year")));
        write_file(file, to_text(old.scenario, secrets.all()));
    }
    ProjectManager projects(folder.path());
    ProjectSecrets secrets(projects, store);
    const auto is_read = [&] { return !secrets.is_reading(); };
    store->is_reachable = false;
    projects.load_project(file);
    ASSERT_TRUE(shows(is_read));
    projects.save_project();
    EXPECT_EQ(text_in(Project::from_file(file)), "of last year");
    std::string copy;
    secrets.copy([&](const std::string& id) { copy = id; },
                 [](std::exception_ptr failure) { log_failure("No copy", failure); });
    ASSERT_TRUE(shows([&] { return !secrets.is_copying(); }));
    EXPECT_EQ(copy, "") << "which would be in clear, or lack it";

    store->is_reachable = true;
    secrets.copy([&](const std::string& id) { copy = id; },
                 [](std::exception_ptr failure) { log_failure("No copy", failure); });
    ASSERT_TRUE(shows([&] { return !copy.empty(); }));
    projects.save_project_as(folder.path() / "copy.json", copy);
    EXPECT_EQ(text_in(Project::from_file(folder.path() / "copy.json")), "") << "but a key";
    const std::string key = (*projects.project().scenario.root->children()[0])["text"]["vault_key"].text();
    EXPECT_EQ(VaultManager(store, GLOBAL_VAULT + ":" + copy).get_secret(key), Secret("of last year"));
}

}
}
