/*
 * Follows projects through loading, undo, crashes, recovery, scheduling and settings, with real
 * files in a temporary folder. Most tests let one ProjectManager end with unsaved changes and let
 * another on the same folder look for the work that was lost, then restore or refuse it. Work
 * counts as lost only when no living manager or handle holds it, so the scopes and resets in these
 * tests matter. Scheduler tests pass in their own clock, and settings tests open several AppConfig
 * objects on one folder.
 */
#include "editor/core/blocks/families.h"
#include "editor/core/project/project_manager.h"
#include "editor/core/project/scheduler.h"
#include "editor/core/settings/app_config.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/secret_store.h"
#include "support/python.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <csignal>
#include <set>
#include <sys/wait.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::ThrowsMessage;

namespace {

BlockPtr section(const std::string& title, const std::string& id = {})
{
    ParameterValues values;
    values.set("title", wrap_value(title));
    return Block::create(*find_block_type({"tarvik_editor.actions.markup", "Section"}), std::move(values), {},
                         id);
}

class Projects : public testing::Test
{
protected:
    static void SetUpTestSuite() { need_python(); }

    std::filesystem::path file(const std::string& name) { return folder.path() / name; }
    // Without notify_changes the block would be in the tree but would be neither an undo step nor
    // in the recovery file.
    void add(ProjectManager& manager, const std::string& title)
    {
        manager.scenario().root->add_child(section(title));
        manager.notify_changes();
    }
    // Counts the direct children of the root, so in most tests the number of additions now in
    // effect.
    static std::size_t size(const ProjectManager& manager)
    {
        return manager.project().scenario.root->children().size();
    }
    // It ends without warning after a change, as by a power cut.
    void crash(const std::string& name, const std::string& title = "lost")
    {
        // The manager goes away with an unsaved change and without remove_recovery. Its recovery
        // file stays, no longer in use, for the next manager to find.
        ProjectManager killed(folder.path());
        killed.load_project(file(name));
        add(killed, title);
    }
    // The newest work comes first in the list. Without any, at() throws and the test fails here.
    static void restore_latest(ProjectManager& manager) { manager.restore(manager.lost_work().at(0)); }

    TemporaryFolder folder;
};

TEST_F(Projects, ReadFilesOfTheFirstVersions)
{
    StoredWriter writer;
    // The document is the bare root block with no scenario around it, and loading has to build one
    // for it.
    BlockPtr root = Block::create(
        action_block(), {},
        {section("a", "short"), section("b", "twice-the-same"), section("c", "twice-the-same")});
    Value blocks = root->write(writer);
    write_file(file("old.json"), writer.document(blocks));

    Scenario scenario = load_scenario(file("old.json"));
    ASSERT_EQ(scenario.root->children().size(), 3u);
    // Ids are unique after loading: "short" is replaced by one of 22 characters, the first of the
    // two equal ids stays, and the second gets a new one.
    EXPECT_EQ(scenario.root->children()[0]->unique_id().size(), 22u);
    EXPECT_EQ(scenario.root->children()[1]->unique_id(), "twice-the-same");
    EXPECT_EQ(scenario.root->children()[2]->unique_id().size(), 22u);

    save_scenario(file("new.json"), scenario);
    EXPECT_THAT(read_file(file("new.json")), HasSubstr(R"("root_action":{"obj":{)"));
    // The replaced ids must have been saved as well, or each load would make other ones and the
    // texts would differ.
    EXPECT_EQ(to_text(load_scenario(file("new.json"))), to_text(scenario));
}

TEST_F(Projects, KeepWhatOnlyOtherVersionsKnow)
{
    // Each level has a field of its own that this version doesn't know: owner, holidays, jitter
    // and retries.
    write_file(
        file("later.json"),
        R"({"owner": {"name": "Ann"}, "schedule": {"holidays": ["2027-01-01"], "config": {"cron": "0 9 * * *", )"
        R"("jitter": 5}}, "settings": {"locale_name": "cs_CZ", "retries": 3}})");
    ProjectManager manager(folder.path());
    manager.load_project(file("later.json"));
    manager.scenario().settings.locale_name = "de_DE";
    manager.scenario().schedule->config->cron = "0 8 * * *";
    manager.notify_changes();
    // Going back and forward replaces the scenario with one from the history, so the unknown
    // fields have to be kept there too and not just between load and save.
    manager.history_back();
    manager.history_forward();
    manager.save_project();
    const Value saved = parse_json(read_file(file("later.json")));
    EXPECT_EQ(saved["owner"]["name"], Value("Ann"));
    EXPECT_EQ(saved["schedule"]["holidays"], Value(ValueList{"2027-01-01"}));
    EXPECT_EQ(saved["schedule"]["config"]["jitter"], Value(5));
    EXPECT_EQ(saved["schedule"]["config"]["cron"], Value("0 8 * * *"));
    EXPECT_EQ(saved["settings"]["retries"], Value(3));
    EXPECT_EQ(saved["settings"]["locale_name"], Value("de_DE"));
}

TEST_F(Projects, RefuseWhatIsNoScenario)
{
    ProjectManager manager(folder.path());
    // Opening a pipe to read it normally waits for a writer, so the load must refuse it before
    // that or the test would hang.
    ASSERT_EQ(mkfifo(file("pipe.json").c_str(), 0600), 0);
    EXPECT_THROW(manager.load_project(file("pipe.json")), OSError) << "which nobody would ever fill";
    for (const char* text : {"", "[]", R"({"id": "7"})", R"({"schedule": {"config": {"cron": "every day"}}})",
                             R"({"schedule": {"config": {"timezone": "Mars/Olympus"}}})"}) {
        write_file(file("bad.json"), text);
        // Whatever is wrong with the text, the message has to name the file.
        EXPECT_THAT([&] { load_scenario(file("bad.json")); },
                    ThrowsMessage<ValueError>(HasSubstr(file("bad.json").string())))
            << text;
    }
}

TEST_F(Projects, KeepWhatCanBeUndone)
{
    ProjectManager manager(folder.path());
    // The history reaches back 20 steps: of 25 additions 20 can be undone, which leaves 5, and one
    // more undo throws.
    for (int i = 0; i < 25; ++i)
        add(manager, std::to_string(i));
    for (int i = 0; i < 20; ++i)
        manager.history_back();
    EXPECT_EQ(size(manager), 5u);
    EXPECT_THROW(manager.history_back(), RuntimeError);
    manager.history_forward();
    EXPECT_EQ(size(manager), 6u);
    // A change made after an undo drops the steps that lay ahead.
    add(manager, "another way");
    EXPECT_FALSE(manager.history_forward_available());

    manager.save_project_as(file("a.json"));
    // Whether there are unsaved changes depends on the state that was saved, so an undo can bring
    // them about and a redo can take them away.
    manager.history_back();
    EXPECT_TRUE(manager.project().unsaved_changes) << "the file holds something else";
    manager.history_forward();
    EXPECT_FALSE(manager.project().unsaved_changes);
}

TEST_F(Projects, KeepWhatWasRecoveredWhenALaterStepIsUndone)
{
    {
        ProjectManager killed(folder.path());
        add(killed, "first");
    }
    ProjectManager manager(folder.path());
    // Restoring is a step of its own. The first undo takes back "second" and leaves the recovered
    // block, the next one takes back the recovery itself.
    restore_latest(manager);
    add(manager, "second");
    manager.history_back();
    EXPECT_EQ(size(manager), 1u);
    manager.history_back();
    EXPECT_EQ(size(manager), 0u) << "the state before the recovery";
}

// Files of the older kind hold them. A password store that is locked can't take them over.
TEST_F(Projects, KeepHiddenTextsInTheirFileUntilAVaultHasThem)
{
    {
        // Must exist before the hidden text is made, so that secrets.all() has the text when the
        // scenario is written.
        const NewSecrets secrets;
        Scenario old;
        old.root->add_child(
            Block::create(*find_block_type({"tarvik_editor.actions.keyboard_actions", "TypeText"})));
        old.root->children()[0]->set("text", values::hidden_text(Secret("of last year")));
        write_file(file("old.json"), to_text(old, secrets.all()));
    }
    {
        ProjectManager killed(folder.path());
        killed.load_project(file("old.json"));
        add(killed, "first");
    }
    ProjectManager manager(folder.path());
    manager.load_project(file("old.json"));
    // The hidden text now has to come through the recovery file, an undo and a save. Two blocks
    // are left at the end: the one with the text and "first", while "second" was undone.
    restore_latest(manager);
    add(manager, "second");
    manager.history_back();
    manager.save_project();
    EXPECT_FALSE(manager.project().unsaved_changes);
    EXPECT_FALSE(manager.changed_elsewhere());
    const Project saved = Project::from_file(file("old.json"));
    EXPECT_EQ(saved.scenario.root->children().size(), 2u);
    ASSERT_EQ(saved.new_secrets.size(), 1u);
    EXPECT_EQ(saved.new_secrets.begin()->second, Secret("of last year"));

    // Until this call each save writes the text into the file again, as it may be the only place
    // that has it.
    manager.forget_new_secrets();
    manager.save_project();
    EXPECT_THAT(read_file(file("old.json")), Not(HasSubstr("of last year")));
}

TEST_F(Projects, KeepRedoWhenNothingWasChanged)
{
    TreeLook look;
    // The manager asks for the look whenever it needs it, so a change to this variable counts from
    // the next step on.
    ProjectManager manager(folder.path(), [&] { return look; });
    std::optional<int> cursor;
    QObject::connect(&manager, &ProjectManager::look_requested, [&](const TreeLook& asked) {
        cursor = asked.cursor ? std::optional(asked.cursor->row) : std::nullopt;
    });
    add(manager, "first");
    look.cursor = {.around = "loop", .row = 1};
    // Nothing in the scenario differs, so this adds no step but updates the look of the present
    // one. Hence the undo of "second" asks for row 1, where the cursor was before that block was
    // added.
    manager.notify_changes(); // the cursor was moved
    look.cursor = {.around = "loop", .row = 2};
    add(manager, "second");
    manager.save_project_as(file("a.json"));
    manager.history_back();
    EXPECT_EQ(cursor, 1);

    manager.scenario().settings.ai_descriptions["x"] = {"Clicks", ""};
    // Takes the description into the present step instead of making a new one. The next call then
    // finds nothing changed, and the step ahead stays available.
    manager.join_changes();
    manager.notify_changes(); // a block was opened and saved as it was
    ASSERT_TRUE(manager.history_forward_available());
    manager.history_forward();
    EXPECT_EQ(size(manager), 2u);
    EXPECT_FALSE(manager.project().unsaved_changes);
    // Two additions, two undos. A step left by the calls that changed nothing would make the size
    // 1 here.
    manager.history_back();
    manager.history_back();
    EXPECT_EQ(size(manager), 0u) << "no step that does nothing";
}

TEST_F(Projects, BelongToTwoEditorsAtOnce)
{
    ProjectManager mine(folder.path());
    add(mine, "first");
    mine.save_project(file("a.json"));
    // Held by a pointer so that it can be ended in the middle of the test, which stands for its
    // crash.
    auto other = std::make_unique<ProjectManager>(folder.path());
    other->load_project(file("a.json"));
    EXPECT_FALSE(mine.changed_elsewhere());

    add(mine, "mine");
    EXPECT_THAT(other->lost_work(), IsEmpty()) << "it is in use";
    add(*other, "of the other");
    other->save_project();
    ASSERT_TRUE(mine.changed_elsewhere());
    EXPECT_LT(DateTime::now_utc() - *mine.changed_elsewhere(), std::chrono::minutes(1));
    EXPECT_FALSE(other->changed_elsewhere());
    // Saving replaces what the other editor wrote, and from then on this state is the one that is
    // compared with the file.
    mine.save_project();
    EXPECT_FALSE(mine.changed_elsewhere());
    remove(file("a.json"));
    EXPECT_FALSE(mine.changed_elsewhere()) << "saving replaces nothing";

    // Both crash; who opens the project again finds the one, and then the other.
    mine.save_project();
    // Takes up the state just saved, so that both have the same file open when they crash.
    other->load_project(file("a.json"));
    add(mine, "lost by one");
    add(*other, "lost by the other");
    // One manager is destroyed and the other turns to a new project. Either way the unsaved work
    // is let go but not deleted.
    other.reset();
    mine.new_project();
    std::set<std::string> found;
    for (int lost = 0; lost < 2; ++lost) {
        ProjectManager next(folder.path());
        next.load_project(file("a.json"));
        restore_latest(next);
        EXPECT_EQ(next.project().file, file("a.json"));
        // A set, since it doesn't matter which one turns up first. Removing the recovery after
        // each pass keeps the same one from being found twice.
        found.insert(next.scenario().root->children().back()->caption().toStdString());
        next.remove_recovery();
    }
    EXPECT_THAT(found, ElementsAre("lost by one", "lost by the other"));
}

// Each crash leaves something, and nothing that follows may take its place but what the user wants there.
TEST_F(Projects, KeepTheWorkOfEachCrashUntilSomebodyDecides)
{
    const auto captions = [](const ProjectManager& manager) {
        std::vector<std::string> captions;
        for (const BlockPtr& block : manager.project().scenario.root->children())
            captions.push_back(block->caption().toStdString());
        return captions;
    };
    constexpr int CRASHES = 12;
    for (int crash = 0; crash < CRASHES; ++crash) {
        ProjectManager killed(folder.path());
        // No manager takes over or deletes what the ones before it have left, so number 5 finds
        // five.
        EXPECT_EQ(killed.lost_work().size(), crash);
        add(killed, std::to_string(crash));
    }
    ProjectManager manager(folder.path());
    add(manager, "saved");
    manager.save_project(file("a.json"));
    std::vector<ProjectManager::LostWork> lost = manager.lost_work();
    ASSERT_EQ(lost.size(), CRASHES);
    // The handles in the list above hold the works they stand for, so another manager sees none
    // while that list lives.
    EXPECT_THAT(ProjectManager(folder.path()).lost_work(), IsEmpty()) << "another editor asks about them";
    manager.restore(lost[0]);
    // The last of the twelve, number 11, replaces what was open instead of being added to it. It
    // belonged to no file, so the project has none now, and a save can't overwrite a.json.
    EXPECT_THAT(captions(manager), ElementsAre(std::to_string(CRASHES - 1)));
    EXPECT_FALSE(manager.project().file) << "it isn't the project that was open";
    EXPECT_EQ(load_scenario(file("a.json")).root->children().size(), 1u);
    // Lets go of the other eleven, while the restored one stays in use by this manager.
    lost.clear();
    add(manager, "more");
    EXPECT_EQ(ProjectManager(folder.path()).lost_work().size(), CRASHES - 1) << "one is open";
}

TEST_F(Projects, KeepTheLostWorkOfOthersThatWasRefused)
{
    for (const char* name : {"a.json", "b.json"}) {
        save_scenario(file(name), {});
        crash(name);
    }
    ProjectManager manager(folder.path());
    // A refusal counts for the project that is open and its saved state. The steps below change
    // projects between a refusal and the next change to show it.
    const auto refuse_all = [&] {
        for (const auto& lost : manager.lost_work())
            manager.refuse(lost);
    };
    const auto discard_and_open = [&](const char* name) {
        manager.remove_recovery();
        manager.load_project(file(name));
    };
    refuse_all();
    // This project has no file, so its changes must not take the place of what a.json and b.json
    // have lost.
    add(manager, "of a third project");
    EXPECT_EQ(manager.lost_work().size(), 2u);
    discard_and_open("a.json");
    refuse_all();
    discard_and_open("b.json");
    // The refusals were made while a.json was open and don't count for b.json, so this change
    // replaces neither work.
    add(manager, "kept");
    EXPECT_EQ(manager.lost_work().size(), 2u) << "it was refused for the saved state of another one";
    refuse_all();
    // Now both are refused with b.json open, and the change may replace the work of b.json. That
    // of a.json is left.
    add(manager, "instead of what was lost");
    EXPECT_EQ(manager.lost_work().size(), 1u);

    // Who wants the second of two has to refuse the first.
    crash("a.json");
    discard_and_open("a.json");
    {
        // Two works of a.json are there now. The inner scope lets go of the handles before the
        // next change is made and the rest are counted.
        const auto lost = manager.lost_work();
        manager.refuse(lost.at(0));
        manager.restore(lost.at(1));
    }
    add(manager, "more");
    EXPECT_EQ(manager.lost_work().size(), 1u);
}

TEST_F(Projects, FindTheirLostWorkWhereverTheyWereMoved)
{
    create_directory(file("old"));
    {
        ProjectManager manager(folder.path());
        add(manager, "saved");
        manager.save_project(file("old/a.json"));
    }
    crash("old/a.json");
    // Moving the folder changes the path of the project but neither its content nor the file
    // itself.
    rename(file("old"), file("new"));
    ProjectManager manager(folder.path());
    manager.load_project(file("new/a.json"));
    // Needs exactly one lost work, and one that surely belongs to the open project. The weaker
    // may_be_of is asked separately.
    const auto is_found = [&] {
        const auto lost = manager.lost_work();
        return lost.size() == 1 && lost.front()->is_of(manager.mark());
    };
    EXPECT_TRUE(is_found());
    // The copy has the same content as the project that crashed, so content alone can't decide.
    // Moving the folder back puts the original where the lost work expects it.
    copy(file("new/a.json"), file("copy.json"));
    rename(file("new"), file("old"));
    manager.load_project(file("copy.json"));
    EXPECT_FALSE(is_found()) << "the original is still there";
    EXPECT_FALSE(manager.lost_work().at(0)->may_be_of(manager.mark()));

    // With the original gone the copy might be its successor, but that isn't certain: is_of stays
    // false while may_be_of becomes true.
    remove(file("old/a.json"));
    EXPECT_FALSE(is_found());
    EXPECT_TRUE(manager.lost_work().at(0)->may_be_of(manager.mark()));
    copy(file("copy.json"), file("new copy.json")); // which gets the number of the original on the disk
    manager.load_project(file("new copy.json"));
    EXPECT_FALSE(is_found());

    // Another project has taken its place.
    save_scenario(file("old/a.json"), {});
    // The right path with a different scenario is no match either. The work can still be restored,
    // with both blocks, but it gets no file, so that a save doesn't replace the project that lives
    // there now.
    manager.load_project(file("old/a.json"));
    EXPECT_FALSE(is_found());
    restore_latest(manager);
    EXPECT_EQ(size(manager), 2u);
    EXPECT_FALSE(manager.project().file);
}

// A copy of a template, or of the file itself, has taken the place of the one that was archived.
TEST_F(Projects, LeaveTheLostWorkOfAnArchivedOneAlone)
{
    save_scenario(file("template.json"), {});
    // First the archived project is an unchanged copy of the template, then one with a saved block
    // of its own. In the first case the file that takes its place has the very same content.
    for (const bool is_same : {true, false}) {
        SCOPED_TRACE(is_same);
        // The second pass finds an a.json left by the first.
        copy(file("template.json"), file("a.json"), std::filesystem::copy_options::overwrite_existing);
        if (!is_same) {
            ProjectManager manager(folder.path());
            manager.load_project(file("a.json"));
            add(manager, "saved");
            manager.save_project();
        }
        crash("a.json");
        rename(file("a.json"), file("archived.json"));
        copy(file("template.json"), file("a.json"));
        ProjectManager manager(folder.path());
        manager.load_project(file("a.json"));
        // The refusal is made in the copy, while the work belongs to the archived project. So
        // neither the change nor the save that follows may delete it.
        manager.refuse(manager.lost_work().at(0));
        add(manager, "in the copy");
        manager.save_project();
        ASSERT_EQ(manager.lost_work().size(), 1u);
        restore_latest(manager);
        EXPECT_TRUE(manager.changed_elsewhere()) << "saving has to ask";

        // One undone step too many, and it goes on in another way.
        manager.history_back();
        add(manager, "in the copy");
        manager.save_project();
        manager.load_project(file("archived.json"));
        const auto lost = manager.lost_work();
        ASSERT_EQ(lost.size(), 1u);
        EXPECT_TRUE(lost[0]->is_of(manager.mark()));
        manager.restore(lost[0]);
        // Back with its own file, the work fits the content that it was based on.
        EXPECT_FALSE(manager.changed_elsewhere());
        // Leaves no lost work for the second pass, which counts again from one.
        manager.remove_recovery();
    }
}

TEST_F(Projects, KnowTheirLostWorkAfterTheyWereSaved)
{
    save_scenario(file("a.json"), {});
    crash("a.json");
    ProjectManager manager(folder.path());
    manager.load_project(file("a.json"));
    // Nobody has restored or refused the work yet, so it has to survive this change and the save.
    // After the renaming neither path nor content is what it was at the crash, and it still has to
    // be recognised.
    add(manager, "before anybody has answered");
    manager.save_project();
    rename(file("a.json"), file("b.json"));
    manager.load_project(file("b.json"));
    restore_latest(manager);
    EXPECT_EQ(manager.project().file, file("b.json"));
    // The file has got a block since the crash that the restored work doesn't contain, so saving
    // would replace something.
    EXPECT_TRUE(manager.changed_elsewhere());

    manager.load_project(file("b.json"));
    manager.refuse(manager.lost_work().at(0));
    manager.save_project_as(file("c.json"));
    add(manager, "in a copy");
    // Loading b.json lets go of the unsaved change in c.json, which becomes the second lost work.
    manager.load_project(file("b.json"));
    ASSERT_EQ(manager.lost_work().size(), 2u) << "it was refused for the saved state of another one";
    for (const auto& lost : manager.lost_work())
        manager.refuse(lost);
    manager.save_project();
    // Both were refused, yet this change replaces just one of them.
    add(manager, "instead of it");
    EXPECT_EQ(manager.lost_work().size(), 1u);
}

TEST_F(Projects, KeepRestoredWorkThatWasUndone)
{
    save_scenario(file("a.json"), {});
    for (const bool has_file : {true, false}) {
        SCOPED_TRACE(has_file);
        crash("a.json");
        // With the file moved away the manager starts with an untitled project, and the lost work
        // belongs to another one.
        if (!has_file)
            rename(file("a.json"), file("moved.json"));
        // Each start stands for a new editor: it must find exactly one work, still tied to a.json,
        // and restores it.
        const auto start = [&] {
            auto manager = std::make_unique<ProjectManager>(folder.path());
            if (has_file)
                manager->load_project(file("a.json"));
            EXPECT_EQ(manager->lost_work().size(), 1u);
            EXPECT_EQ(manager->lost_work().at(0)->project().file, file("a.json"));
            restore_latest(*manager);
            return manager;
        };
        auto manager = start();
        add(*manager, "more");
        // The first undo takes back "more", the second the recovery. Although nothing is unsaved
        // then, the lost work must not go with this manager.
        manager->history_back();
        manager->history_back();
        EXPECT_EQ(size(*manager), 0u);
        EXPECT_FALSE(manager->project().unsaved_changes);
        // Has to come before the next start. In a plain assignment the old manager would still
        // live while start() runs, and its work would count as in use.
        manager = nullptr;

        manager = start();
        // One block, the state that was restored; "more" had been undone before the editor ended.
        EXPECT_EQ(size(*manager), 1u);
        manager->history_back();
        manager->history_forward();
        add(*manager, "more");
        manager = nullptr;

        manager = start();
        EXPECT_EQ(size(*manager), 2u);
        // One undo takes back the whole recovery, as it was a single step. The change that follows
        // goes another way and replaces the lost work if that belongs to the open file.
        manager->history_back();
        add(*manager, "instead of it");
        EXPECT_EQ(manager->lost_work().size(), has_file ? 0u : 1u) << "that of another project stays";
        manager->remove_recovery();
    }
}

TEST_F(Projects, TellThatTheirFileHasChangedSinceTheCrash)
{
    {
        ProjectManager manager(folder.path());
        manager.save_project(file("a.json"));
        add(manager, "lost");
    }
    ProjectManager other(folder.path());
    other.load_project(file("a.json"));
    restore_latest(other);
    EXPECT_FALSE(other.changed_elsewhere());
    Scenario theirs = load_scenario(file("a.json"));
    // Changes the content of the file without touching its blocks, which has to count as a change
    // too.
    theirs.vault_entries = {"pin"};
    save_scenario(file("a.json"), theirs);
    EXPECT_TRUE(other.changed_elsewhere());
    // Lets go of the restored work, so that it can be found again after the file is loaded in its
    // changed state.
    other.new_project();
    other.load_project(file("a.json"));
    restore_latest(other);
    EXPECT_TRUE(other.changed_elsewhere()) << "it was so already when the file was read";
}

// Their names are all that tells whose they are.
TEST_F(Projects, TakeTheRecoveryFilesOfOlderEditors)
{
    {
        ProjectManager manager(folder.path());
        add(manager, "untitled");
        ProjectManager other(folder.path());
        other.save_project(file("a.json"));
        add(other, "of a file");
    }
    // Turns the recovery files into the older form: the first line goes, with what it tells about
    // the project, and the brace that it began with is put back.
    for (const auto& entry : std::filesystem::directory_iterator(folder.path()))
        if (entry.path().extension() == ".bak")
            write_file(entry.path(),
                       "{" + read_file(entry.path()).substr(read_file(entry.path()).find('\n') + 1));
    ProjectManager manager(folder.path());
    // One of the two: an untitled project finds the untitled work, and that of a.json turns up
    // once a.json is open.
    EXPECT_EQ(manager.lost_work().size(), 1u);
    restore_latest(manager);
    EXPECT_EQ(size(manager), 1u);
    manager.remove_recovery();
    manager.load_project(file("a.json"));
    restore_latest(manager);
    EXPECT_EQ(size(manager), 1u);
    EXPECT_EQ(manager.project().file, file("a.json"));
    EXPECT_FALSE(manager.changed_elsewhere());

    manager.load_project(file("a.json"));
    // Only the time of the file changes, not its content. For a work without a first line the time
    // is what shows that the file was saved later.
    last_write_time(file("a.json"), std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
    restore_latest(manager);
    EXPECT_TRUE(manager.changed_elsewhere()) << "somebody has saved it since";
}

TEST_F(Projects, AreOldOrNewWhateverHappensWhileTheyAreSaved)
{
    ProjectManager manager(folder.path());
    add(manager, "first");
    manager.save_project_as(file("a.json"));
    for (int round = 0; round < 30; ++round) {
        pid_t child = fork();
        if (child == 0)
            for (ProjectManager killed(folder.path());;) {
                killed.load_project(file("a.json"));
                // The long title makes both files larger, so that a kill is more likely to fall
                // into a write.
                add(killed, std::string(20'000, 'x'));
                killed.save_project();
                // Leaves a state that differs from the saved one, so the recovery file changes in
                // each pass as well.
                killed.history_back();
            }
        // From 3 ms in the first round to 90 ms in the thirtieth.
        usleep(3'000 * (round + 1));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        ASSERT_GE(load_scenario(file("a.json")).root->children().size(), 1u) << "round " << round;
        // What a killed child left must be whole enough to be restored. It is then removed, so
        // that it doesn't pile up over the rounds.
        for (const auto& lost : manager.lost_work()) {
            manager.restore(lost);
            ASSERT_GE(size(manager), 1u);
            manager.remove_recovery();
        }
    }
}

TEST_F(Projects, RunThroughAYearOfSchedules)
{
    Scenario scenario;
    // In Prague 2:30 doesn't exist in the night when the clocks go forward and comes twice when
    // they go back.
    scenario.schedule =
        ScheduleSettings{CronSchedule{"Europe/Prague", "cron", "30 2 * * *"}, true, "desktop"};
    save_scenario(file("night.json"), scenario);
    // A new id for each file, since otherwise the three would be one and the same scenario to
    // anything that goes by ids.
    scenario.id = Scenario().id;
    scenario.schedule->config->cron = "0 6 1 * *";
    save_scenario(file("unreachable.json"), scenario);
    scenario.id = Scenario().id;
    // February has no 31st, so no run can be found for this one.
    scenario.schedule->config->cron = "0 6 31 2 *";
    save_scenario(file("never.json"), scenario);

    DateTime now({2026, 1, 1, 12}, std::chrono::hours(1));
    SchedulerTask scheduler(
        {file("night.json"), file("missing.json"), file("unreachable.json"), file("never.json")}, {},
        [&] { return now; });
    std::string offered, project;
    QObject::connect(&scheduler, &SchedulerTask::progress, [&](const QString& file, const QString& id) {
        project = std::filesystem::path(file.toStdString()).stem().string();
        offered = id.toStdString();
    });
    std::set<std::string> nights;
    // One tick an hour from noon on 1 January 2026 to 11:00 on 2 January 2027. The nights in
    // between are those of 2 January 2026 to 2 January 2027, both included, which makes 366.
    for (int tick = 0; tick < 366 * 24; ++tick, now = now + std::chrono::hours(1)) {
        offered.clear();
        scheduler.tick();
        // Runs of this project are offered but get no answer, as if it couldn't be started. They
        // must not hold up the nightly ones.
        if (offered.empty() || project == "unreachable")
            continue;
        std::vector<ScenarioRun> runs = scheduler.runs();
        const ScenarioRun& run = *std::ranges::find(runs, offered, &ScenarioRun::id);
        // The insertion fails if a date comes up again, which catches a second run in the night
        // with two 2:30s.
        EXPECT_TRUE(nights.insert(iso_text(run.expected_start_time.date())).second)
            << iso_text(run.expected_start_time);
        scheduler.notify_run_running(offered);
        // Each third tick reports a failure, which must lead neither to a repeated run nor to a
        // night left out.
        scheduler.notify_run_finished(tick % 3 ? ScenarioRunStatus::COMPLETED : ScenarioRunStatus::FAILED);
    }
    EXPECT_EQ(nights.size(), 366u) << "once a night, also when the clocks change, whatever else can't start";
}

TEST_F(Projects, RunAsTheirSchedulesWereSavedLast)
{
    Scenario scenario;
    int edition = 0;
    const auto save = [&](const char* cron, bool is_on) {
        scenario.schedule = ScheduleSettings{CronSchedule{"UTC", "cron", cron}, is_on, "desktop"};
        save_scenario(file("a.json"), scenario);
        // Gives each save a time of its own, 1 s, 2 s and so on. Saves in quick succession could
        // otherwise have the same time and look unchanged.
        last_write_time(file("a.json"), std::filesystem::file_time_type(std::chrono::seconds(++edition)));
    };
    save("* * * * *", true);
    DateTime now({2026, 1, 1, 12, 0, 30}, std::chrono::seconds(0));
    SchedulerTask scheduler({file("a.json")}, {}, [&] { return now; });
    int offered = 0;
    QObject::connect(&scheduler, &SchedulerTask::progress, [&] { ++offered; });
    const auto next = [&] { return scheduler.runs().at(0).expected_start_time.fields().minute; };
    scheduler.tick();
    // The clock stands at 12:00:30, so the next full minute is 12:01. It is offered by the tick at
    // 12:01:30.
    EXPECT_EQ(next(), 1);
    now = now + std::chrono::minutes(1);
    scheduler.tick();
    EXPECT_EQ(offered, 1);

    scenario.root->add_child(section("a block"));
    save("* * * * *", true);
    scheduler.serve(file("a.json"));
    EXPECT_EQ(next(), 1) << "the schedule is the same, and its run waits";
    save("*/20 * * * *", true);
    scheduler.serve(file("a.json"));
    // The new schedule replaces the run that was waiting for 12:01 with one for 12:20, and nothing
    // is offered before a tick finds that one due.
    EXPECT_EQ(next(), 20);
    EXPECT_EQ(offered, 1);
    save("*/20 * * * *", false);
    now = now + std::chrono::hours(1);
    // At 13:01:30 the run of 12:20 would be due, but the file now has the schedule switched off.
    // The tick must read the file before it offers anything.
    scheduler.tick(); // another program has written it
    EXPECT_EQ(scheduler.runs().size(), 0u);
    EXPECT_EQ(offered, 1);

    scenario.id = Scenario().id;
    scenario.schedule->auto_schedule = true;
    save_scenario(file("new.json"), scenario);
    // This file wasn't given to the constructor; serving it is enough to have it scheduled.
    scheduler.serve(file("new.json"));
    EXPECT_EQ(scheduler.runs().at(0).project_name, "new");
}

TEST_F(Projects, SettingsOfOldVersionsAreBroughtUpToDate)
{
    write_file(file("config.yaml"), "version: 3\ngeneral:\n  find_timeout: 120\n  style_theme: dark\n");
    {
        AppConfig config(folder.path());
        // Values from version 3 give way to those of today: 120 becomes 30, and the dark theme
        // becomes that of the system.
        EXPECT_EQ(config.data().general.find_timeout, 30);
        EXPECT_EQ(config.data().general.style_theme, StyleTheme::SYSTEM);
        config.add_recent_file("/a.json");
        config.add_recent_file("/b.json");
        // A file that is already in the list moves to the front instead of being listed twice, so
        // the order is a, b.
        config.add_recent_file("/a.json");
        ConfigModel changed = config.data();
        EXPECT_EQ(config.update(changed), changes::NONE);
        changed.general.find_timeout = 300;
        changed.tarvik.credentials.client_id = "me";
        // The result combines a flag for each kind of change, and an update without any difference
        // gives NONE, as above.
        EXPECT_EQ(config.update(changed), changes::OTHER | changes::TARVIK | changes::RESTART_REQUIRED);
    }
    AppConfig again(folder.path());
    EXPECT_EQ(again.data().general.find_timeout, 300);
    EXPECT_EQ(again.data().tarvik.credentials.client_id, "me");
    EXPECT_THAT(again.data().recent_files, ElementsAre("/a.json", "/b.json"));
    // The id was read back above, so it is stored, but not in this file.
    EXPECT_THAT(read_file(file("config.yaml")), Not(HasSubstr("client_id")));
}

TEST_F(Projects, EachOfTwoEditorsStoresWhatWasChangedThere)
{
    // Both read the settings before either changes them, so what the second one has in memory soon
    // falls behind the file.
    AppConfig first(folder.path()), second(folder.path());
    const auto change = [](AppConfig& config, auto change) {
        // Passes on a whole copy of the settings, including values that are out of date. The
        // update has to find what was changed in it and store just that, or the second editor
        // would undo the dark theme and the decimal format.
        ConfigModel data = config.data();
        change(data);
        config.update(std::move(data));
    };
    change(first, [](ConfigModel& data) {
        data.general.style_theme = StyleTheme::DARK;
        data.general.default_scenario_formats.decimal.format = "#,##0.00";
        data.tarvik.credentials.client_id = "me";
    });
    first.add_recent_file("/a.json");
    change(second, [](ConfigModel& data) {
        data.general.find_timeout = 77;
        // A neighbour of the decimal format that the first editor has set, so merging whole groups
        // of settings wouldn't be enough.
        data.general.default_scenario_formats.date.format = "y-MM-dd";
        data.tarvik.streaming.pause_timeout = 5;
    });
    second.add_recent_file("/b.json");
    // Going back to the default is a change as well and has to replace the stored DARK.
    change(first, [](ConfigModel& data) { data.general.style_theme = StyleTheme::SYSTEM; });
    first.remove_recent_file("/a.json");

    // A third object reads what is on the disk, as neither of the two needs to know what the other
    // has stored.
    const ConfigModel stored = AppConfig(folder.path()).data();
    EXPECT_EQ(stored.general.style_theme, StyleTheme::SYSTEM) << "as everybody has it";
    EXPECT_EQ(stored.general.find_timeout, 77);
    EXPECT_EQ(stored.general.default_scenario_formats.decimal.format, "#,##0.00");
    EXPECT_EQ(stored.general.default_scenario_formats.date.format, "y-MM-dd");
    EXPECT_EQ(stored.tarvik.credentials.client_id, "me");
    EXPECT_EQ(stored.tarvik.streaming.pause_timeout, 5);
    // Removing /a.json in the first editor must not take along the /b.json that the second has
    // added.
    EXPECT_THAT(stored.recent_files, ElementsAre("/b.json"));
}

}
