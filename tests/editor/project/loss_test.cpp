/*
 * Checks that projects, secrets and settings survive when the editor is killed, a vault file is
 * damaged or the disk is full. For the kills, a forked child repeats some work until SIGKILL ends
 * it, and the parent then examines what is on the disk. Parent and child share nothing but files,
 * so secrets go through a store that keeps them in files too. The test of the full disk needs a
 * small disk named by SMALL_DISK and is skipped without it.
 */
#include "editor/core/project/project_manager.h"
#include "editor/core/settings/app_config.h"
#include "editor/core/values/primitive.h"
#include "editor/core/vault/vault_manager.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"

#include <gmock/gmock.h>

#include <csignal>
#include <fstream>
#include <sys/wait.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::Contains;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

// Keeps its entries in files, so that they outlive a process that is killed.
class FolderStore final : public CredentialStore
{
public:
    explicit FolderStore(std::filesystem::path folder) : folder_(std::move(folder)) {}

    std::optional<std::string> get(const std::string& service, const std::string& account) const override
    {
        auto file = entry(service, account);
        return std::filesystem::exists(file) ? std::optional(read_file(file)) : std::nullopt;
    }
    std::optional<std::string> find(const std::string&) const override { return {}; }
    void set(const std::string& service, const std::string& account, const std::string& text) override
    {
        write_file(entry(service, account), text, FileAccess::owner_only, FileSync::later);
    }
    void remove(const std::string& service, const std::string& account) override
    {
        remove_path(entry(service, account));
    }

private:
    // Each pair of service and account has a file of its own, named by the two with a space
    // between them.
    std::filesystem::path entry(const std::string& service, const std::string& account) const
    {
        return folder_ / (service + " " + account);
    }
    const std::filesystem::path folder_;
};

// Another process repeats the work, until it is killed: each time a little later.
void kill_during(const std::function<void()>& work, const std::function<void()>& check_what_is_left)
{
    // Stops after the first failure, as later rounds would only work on files that are already
    // damaged.
    for (int round = 0; round < 50 && !testing::Test::HasFailure(); ++round) {
        SCOPED_TRACE(round);
        pid_t child = fork();
        if (child == 0)
            try {
                // The child must not return into the test, or two processes would go on with it.
                // It loops until the signal comes, and an exception ends it with _exit, which
                // skips the destructors and exit handlers inherited from the parent.
                for (;;)
                    work();
            } catch (...) {
                _exit(1);
            }
        // From 0.5 ms in the first round to 25 ms in the fiftieth, so that the kills hit different
        // points of the work.
        usleep(500 * (round + 1));
        kill(child, SIGKILL);
        int end = 0;
        waitpid(child, &end, 0);
        // Work that threw ends with _exit(1) and counts as exited, not as signalled. As waitpid
        // has returned, nothing is written any more while the check reads.
        ASSERT_TRUE(WIFSIGNALED(end)) << "the work failed by itself";
        check_what_is_left();
    }
}

void add_section(ProjectManager& manager, const std::string& title)
{
    ParameterValues values;
    values.set("title", wrap_value(title));
    // The block goes straight into the tree; notify_changes then makes it a step that can be
    // undone and writes it to the recovery folder, which is where a full disk shows.
    manager.scenario().root->add_child(
        Block::create(*find_block_type({"tarvik_editor.actions.markup", "Section"}), std::move(values)));
    manager.notify_changes();
}

std::vector<std::string> names_in(const std::filesystem::path& folder)
{
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        names.push_back(entry.path().filename());
    return names;
}

class NothingIsLost : public testing::Test
{
protected:
    TemporaryFolder folder;
    std::shared_ptr<FolderStore> store = std::make_shared<FolderStore>(folder.path());
};

TEST_F(NothingIsLost, WhenTheEditorIsKilledWhileAProjectGetsAnotherName)
{
    const Scenario scenario;
    // Stored before the first fork, so each child starts with a vault that has the pin.
    VaultManager::load(store, scenario.id)->set_secret("pin", "1234");
    const std::vector files{folder.path() / "a.json", folder.path() / "b.json"};
    const auto rename_to = [&](ProjectManager& manager, const std::filesystem::path& file) {
        const std::string id = Scenario().id;
        // The vault is copied to the new id before a file with that id is saved. The other way
        // round, a kill between the two steps would leave a project whose id leads to no secret.
        VaultManager::load(store, manager.project().scenario.id)->copy_to(*VaultManager::load(store, id));
        manager.save_project_as(file, id);
    };
    kill_during(
        [&] {
            ProjectManager manager(folder.path());
            manager.open({.scenario = scenario});
            for (const auto& file : files)
                rename_to(manager, file);
        },
        [&] {
            // An early kill may leave neither file. One that exists must be readable, and its id
            // must lead to the pin.
            for (const auto& file : files)
                if (std::filesystem::exists(file)) {
                    auto pin = VaultManager::load(store, load_scenario(file).id)->get_secret("pin");
                    ASSERT_TRUE(pin);
                    EXPECT_EQ(pin->plain_text(), "1234");
                }
        });
}

TEST_F(NothingIsLost, AndWhatAKilledEditorLeavesGoesWithALaterSave)
{
    const std::filesystem::path file = folder.path() / "a.json";
    const auto drafts = [&] {
        std::vector<std::filesystem::path> drafts;
        for (const auto& entry : std::filesystem::directory_iterator(folder.path()))
            if (entry.path().extension() == ".tmp")
                drafts.push_back(entry);
        return drafts;
    };
    Scenario scenario;
    // Three million characters make a write last long enough for some kills to fall into the
    // middle of it and leave drafts; at least two are needed below.
    scenario.settings.scenario_prompt = std::string(3'000'000, 'x');
    save_scenario(file, scenario);
    kill_during([&, text = read_file(file)] { write_file(file, text); }, [] {});
    ASSERT_GE(drafts().size(), 2u);
    // The notes have the name of the project in front and .tmp at the end, just like a draft, so a
    // cleanup that goes by these two alone would delete them.
    const std::filesystem::path notes = folder.path() / "a.json.my notes.tmp", fresh = drafts().front();
    write_file(notes, "precious");
    // The notes are among these and become 25 hours old as well, so it can't be their age that
    // spares them. Just the one fresh draft keeps its time.
    for (const std::filesystem::path& draft : drafts())
        if (draft != fresh) // another editor may be at work on it
            last_write_time(draft, std::filesystem::file_time_type::clock::now() - std::chrono::hours(25));
    ProjectManager manager(folder.path());
    manager.load_project(file);
    manager.save_project();
    EXPECT_THAT(drafts(), UnorderedElementsAre(notes, fresh));
}

TEST_F(NothingIsLost, WhenTheEditorIsKilledWhileItsVaultChanges)
{
    const std::string account = R"({"imap": {}})";
    auto vault = VaultManager::load(store, "scenario");
    vault->set_secret("mail", account, EMAIL_ACCOUNT_ENTRY);
    write_file(folder.path() / "more.vault",
               R"({"secrets": {"office": "{\"imap\": {}}"}, "entry_types": {"office": "email_account"}})");
    kill_during(
        [&] {
            // Each pass ends as it began, with "mail" there and "office" gone, so it can be
            // repeated without end.
            vault->rename("mail", "post");
            vault->rename("post", "mail");
            vault->import_from_file(folder.path() / "more.vault", [] { return ""; });
            vault->delete_secret("office");
        },
        [&] {
            std::vector<std::string> whole;
            // After a kill a key may be listed without its secret, and is then passed over. A key
            // that has one must have the right text and type too, and the account must be left
            // under at least one of its two names.
            for (const std::string& key : vault->export_keys())
                if (auto secret = vault->get_secret(key)) {
                    EXPECT_EQ(secret->plain_text(), account);
                    EXPECT_EQ(vault->get_entry_type(key), EMAIL_ACCOUNT_ENTRY) << key;
                    whole.push_back(key);
                }
            EXPECT_THAT(whole, Contains(testing::AnyOf("mail", "post")));
            // The next child starts by renaming "mail", so the account has to be back under that
            // name.
            if (vault->get_secret("post"))
                vault->rename("post", "mail");
        });
}

TEST_F(NothingIsLost, WhenAFileWithAVaultIsDamaged)
{
    auto vault = VaultManager::load(store, "scenario");
    // In each text a good "pin" comes before the entry that spoils it: a key with a comma, a
    // secret that is a number, an empty key. An import that stored entries as it read them would
    // leave "pin" behind.
    for (const char* text : {R"({"secrets": {"pin": "1234", "a,b": "5"}})",
                             R"({"secrets": {"pin": "1", "x": 5}})", R"({"keys": ["pin", ""]})"}) {
        write_file(folder.path() / "bad.vault", text);
        EXPECT_ANY_THROW(vault->import_from_file(folder.path() / "bad.vault", [] { return ""; })) << text;
        EXPECT_THAT(vault->export_keys(), IsEmpty()) << text;
    }
}

TEST_F(NothingIsLost, WhenTheDiskIsFull)
{
    const char* small_disk = std::getenv("SMALL_DISK");
    if (!small_disk)
        GTEST_SKIP() << "Start this program with tests/support/with-small-disk.";
    // What is to survive gets written while there is still room: settings, a vault file, and a
    // project with one block saved and a second one only in the recovery folder.
    const std::filesystem::path disk = small_disk, file = disk / "a.json", recovery = disk / "recovery",
                                settings = disk / "settings", vault_file = disk / "my.vault";
    std::filesystem::create_directory(recovery);
    AppConfig config(settings);
    config.add_recent_file("/a.json");
    auto vault = VaultManager::load(store, "scenario");
    vault->export_to_file("scenario", vault_file, "open sesame");
    ProjectManager manager(recovery);
    add_section(manager, "first");
    manager.save_project_as(file);
    add_section(manager, "second");
    const std::string saved = read_file(file), exported = read_file(vault_file),
                      id = manager.project().scenario.id;

    // Takes up the rest of the disk. The stream doesn't throw when it runs out of room, so no
    // error ends the test here.
    std::ofstream(disk / "ballast") << std::string(2'000'000, 'x');
    // The third block is too large to be stored, yet it stays in memory. Undo and redo throw as
    // well but still move, from 3 children to 2 and back to 3.
    EXPECT_THROW(add_section(manager, std::string(10'000, 'x')), OSError);
    EXPECT_EQ(manager.project().scenario.root->children().size(), 3u) << "the change stands";
    EXPECT_THROW(manager.history_back(), OSError);
    EXPECT_EQ(manager.project().scenario.root->children().size(), 2u) << "and can be undone";
    EXPECT_THROW(manager.history_forward(), OSError);
    EXPECT_THROW(manager.save_project(), OSError);
    EXPECT_THROW(manager.save_project_as(disk / "b.json"), OSError);
    EXPECT_THROW(config.add_recent_file("/b.json"), OSError);
    EXPECT_THROW(vault->export_to_file("scenario", vault_file, "open sesame"), OSError);

    // Neither b.json nor a draft may be left by the attempts that failed.
    EXPECT_THAT(names_in(disk),
                UnorderedElementsAre("a.json", "recovery", "settings", "my.vault", "ballast"));
    EXPECT_EQ(read_file(file), saved);
    EXPECT_EQ(read_file(vault_file), exported);
    EXPECT_EQ(AppConfig(settings).data().recent_files, std::vector<std::string>{"/a.json"});
    EXPECT_TRUE(manager.project().unsaved_changes);
    EXPECT_EQ(manager.project().scenario.id, id);
    // The first manager is still alive, and its lock files would mark its work as in use. Without
    // them the next manager takes the work for that of a crash.
    for (const std::string& name : names_in(recovery)) // its editor is no longer there
        if (name.ends_with(".lock"))
            remove_path(recovery / name);
    ProjectManager after_a_crash(recovery);
    after_a_crash.load_project(file);
    after_a_crash.restore(after_a_crash.lost_work().at(0));
    EXPECT_EQ(after_a_crash.project().scenario.root->children().size(), 2u) << "the last state that had room";

    remove_path(disk / "ballast");
    // The failed saves have cost nothing: the manager still has its three blocks, and the same
    // call succeeds once there is room.
    manager.save_project();
    EXPECT_EQ(load_scenario(file).root->children().size(), 3u);
}

}
