/*
 * Drives a whole main window the way a user does, by its actions, signals and dialogs, and checks
 * the project, the files, the backups and the vault afterwards. The fixture keeps folder,
 * settings, credentials and answers while start() replaces the window, so a new window finds what
 * the former one left behind. Answers to message boxes and file dialogs are queued in answers
 * before the gesture that asks for them, and the questions are collected in answers.asked. Much
 * happens after a gesture has returned, so tests wait with shows or dialog before they look.
 */
#include "editor/core/blocks/families.h"
#include "editor/core/python/background_threads.h"
#include "editor/core/session/profile_store.h"
#include "editor/core/settings/storage.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "editor/ui/diagram/diagram_view_widget.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/dialogs/create_robot_dialog.h"
#include "editor/ui/dialogs/exception_dialog.h"
#include "editor/ui/dialogs/missing_vault_keys_dialog.h"
#include "editor/ui/dialogs/scenario_settings_dialog.h"
#include "editor/ui/dialogs/secrets_of_run_dialog.h"
#include "editor/ui/dialogs/vault_dialog.h"
#include "editor/ui/window/main_window.h"
#include "support/busy_python.h"
#include "support/cost.h"
#include "support/desktop_window.h"
#include "support/memory_credentials.h"
#include "support/python.h"
#include "support/temporary_folder.h"
#include "support/virtual_desktop.h"
#include "support/widgets.h"
#include "tarvik/base/files.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/init_logging.h"

#include <gmock/gmock.h>

#include <QClipboard>

#include <regex>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A user who has just installed the editor.
class MainWindowTest : public testing::Test
{
protected:
    MainWindowTest()
    {
        // Static because the environment variable goes on naming this folder after a test has
        // ended. What an earlier test left in the editor's storage is removed below instead, so
        // each test begins as after an installation.
        static const TemporaryFolder home;
        qputenv("XDG_CONFIG_HOME", home.path().c_str());
        need_python();
        remove_all(storage().editor);
        for (const auto& made : {storage().cache, storage().profiles})
            create_directories(made);
        settings = std::make_unique<QSettings>(
            QString::fromStdString((folder.path() / "settings.ini").string()), QSettings::IniFormat);
        languages = std::make_unique<LanguageManager>(*settings);
        start();
    }

    void start()
    {
        // The old window must be gone before the next one is built; make_unique alone would let
        // both live for a while, as assignment comes after construction. It is destroyed without
        // close(), so it asks nothing and removes no backup, which lets start() stand for a crash
        // too.
        window.reset();
        window = std::make_unique<MainWindow>(*languages, *settings, credentials, connect);
        window->show_main_window();
    }

    bool ends()
    {
        // A close() that is refused gives false at once. An accepted one can still have work to
        // finish, hence the wait for has_ended().
        return window->close() && shows([&] { return window->has_ended(); });
    }

    // A dialog that the window has open.
    template <class Dialog>
    Dialog* dialog()
    {
        // Stays null if no such dialog appears before shows gives up. A dialog that is closed but
        // not yet deleted is found as well, which is why add_block waits for its wizard to vanish
        // before another can be opened.
        Dialog* found = nullptr;
        shows([&] { return (found = window->findChild<Dialog*>()) != nullptr; });
        return found;
    }

    void add_block()
    {
        // Looked up with findChild and not with dialog(), for the robot dialog may or may not be
        // open here, and waiting for an absent one would take the whole time limit.
        if (auto* robots = window->findChild<CreateRobotDialog*>())
            robots->reject();
        Q_EMIT window->commands_widget->action_event_signal(
            CreateEventData{.action_class = find_block_type({"tarvik_editor.actions.other", "SleepAction"})});
        dialog<ActionEditWizard>()->accept();
        shows([&] { return !window->findChild<ActionEditWizard*>(); });
    }
    void open(const std::filesystem::path& file)
    {
        answers.texts = {QString::fromStdString(file.string())};
        // The file is read after this returns; callers wait for project().file or for what the
        // project brings with it.
        window->action_open->trigger();
    }
    std::size_t blocks() const { return window->project().scenario.root->children().size(); }

    // It ends without warning, and is started again.
    void crash()
    {
        // Leaves in asked just the questions of the coming start. The ASSERT below ends this
        // helper alone, not the test that called it.
        answers.asked.clear();
        start();
        ASSERT_TRUE(dialog<CreateRobotDialog>()) << "which comes when all else is settled";
    }

    const TemporaryFolder folder;
    std::unique_ptr<QSettings> settings;
    std::unique_ptr<LanguageManager> languages;
    const std::shared_ptr<MemoryCredentials> credentials = std::make_shared<MemoryCredentials>();
    Answers answers;
    // Passed on in start(), so a test that puts another opener here has to call start()
    // afterwards.
    RobotSession::Opener connect = TarvikService::open;
    std::unique_ptr<MainWindow> window;
};

const BlockType& type(const char* module, const char* name)
{
    // The name has to be a registered one, since the pointer is dereferenced: type("other",
    // "SleepAction") looks up SleepAction in tarvik_editor.actions.other. A reference is returned
    // because tests put its address into CreateEventData.
    return *find_block_type({std::string("tarvik_editor.actions.") + module, name});
}

// Clicks in the test's window, and waits for nothing.
BlockPtr click(int x, int y)
{
    // The area reaches one pixel to each side, so that its middle is the point asked for:
    // click(100, 150) gives x from 99 to 101 and y from 149 to 151.
    ParameterValue area(values::search_object("Area"));
    for (const auto& [side, place] : {std::pair("x_min", x - 1), std::pair("x_max", x + 1),
                                      std::pair("y_min", y - 1), std::pair("y_max", y + 1)})
        area.fields().set(side, wrap_value(place));
    ParameterValues set;
    set.set("search_object", area);
    set.set("wait", wrap_value(false));
    return Block::create(type("mouse_actions", "ClickAction"), std::move(set));
}

// Everything that the window says: texts, titles, tool tips, entries, headers.
std::set<std::string> texts_of(const QWidget& window)
{
    std::set<std::string> texts;
    for (const QObject* part : window.findChildren<QObject*>()) {
        // A property that an object lacks yields an invalid variant and so an empty text, which
        // lets the loop ask any object without knowing its type. Entries, tabs and headers are no
        // properties and are fetched below.
        for (const char* property : {"text", "title", "toolTip", "placeholderText", "windowTitle"})
            texts.insert(part->property(property).toString().toStdString());
        if (const auto* box = qobject_cast<const QComboBox*>(part))
            for (int i = 0; i < box->count(); ++i)
                texts.insert(box->itemText(i).toStdString());
        if (const auto* tabs = qobject_cast<const QTabWidget*>(part))
            for (int i = 0; i < tabs->count(); ++i)
                texts.insert(tabs->tabText(i).toStdString());
        if (const auto* model = qobject_cast<const QAbstractItemModel*>(part))
            for (int i = 0; i < model->columnCount(); ++i)
                for (int role : {Qt::DisplayRole, Qt::ToolTipRole})
                    texts.insert(model->headerData(i, Qt::Horizontal, role).toString().toStdString());
    }
    return texts;
}

TEST_F(MainWindowTest, ChangesItsLanguageWhileItIsOpen)
{
    languages->set_language("de");
    window->left_tabs_upper->setCurrentIndex(1); // what it holds is made when it is shown
    QCoreApplication::processEvents();
    // Replaced widgets wait for their deferred deletion, which processEvents leaves undone here.
    // Without this line texts_of would still find them with their English texts.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    const std::set<std::string> changed = texts_of(*window);
    EXPECT_TRUE(changed.contains("Hinzufügen"));
    start();
    QCoreApplication::processEvents();
    const std::set<std::string> german = texts_of(*window);
    // The new window was built in German from the start, so a text of the switched one must occur
    // in it too; one that was left untranslated would not. Texts that begin with a slash are
    // paths, and those may differ.
    for (const std::string& text : changed)
        EXPECT_TRUE(german.contains(text) || text.starts_with("/")) << text << " is no German";
    languages->set_language("en");
    EXPECT_TRUE(shows([&] { return window->commands_widget->add_button->text() == "Add"; }));
}

// Icons are drawn in black, which must not stay.
bool is_visible_in_the_dark(const QPixmap& picture)
{
    const QImage image = picture.toImage();
    // One pixel is enough if it is more than half opaque and bright: opaque black has a value of 0
    // and fails, white has 255 and passes.
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (const QColor color = image.pixelColor(x, y); color.alpha() > 128 && color.value() > 100)
                return true;
    // No icon at all counts as visible, since there is nothing black to see.
    return image.isNull();
}

TEST_F(MainWindowTest, HasNoBlackIconsInTheDark)
{
    apply_color_scheme(StyleTheme::DARK);
    QCoreApplication::processEvents();
    constexpr QSize SIZE(24, 24);
    for (const QAction* action : window->findChildren<QAction*>())
        EXPECT_TRUE(is_visible_in_the_dark(action->icon().pixmap(SIZE)))
            << action->objectName().toStdString();
    for (const auto* button : window->findChildren<QAbstractButton*>())
        EXPECT_TRUE(is_visible_in_the_dark(button->icon().pixmap(SIZE))) << button->toolTip().toStdString();
    for (const auto* label : window->findChildren<QLabel*>())
        EXPECT_TRUE(is_visible_in_the_dark(label->pixmap())) << label->objectName().toStdString();
    // The scheme belongs to the application and not to this window, so it is set back for the
    // tests that follow.
    apply_color_scheme(StyleTheme::SYSTEM);
}

TEST_F(MainWindowTest, ChangesItsThemeAtOnce)
{
    dialog<CreateRobotDialog>()->reject();
    for (StyleTheme theme : {StyleTheme::DARK, StyleTheme::LIGHT, StyleTheme::SYSTEM})
        EXPECT_LT(cost_of([&] { apply_color_scheme(theme); }), 150) // 20 on an idle machine
            << enum_text(theme);
}

TEST_F(MainWindowTest, FitsASmallScreen)
{
    // height() leaves out the window's frame, and a panel of the desktop takes room too. With 64
    // pixels set aside, a screen of 768 leaves 704 for the window.
    constexpr int FRAME_AND_PANEL = 64;
    EXPECT_LE(window->height() + FRAME_AND_PANEL, window->screen()->size().height());

    dialog<CreateRobotDialog>()->reject();
    window->setGeometry(100, 100, 2000, 1500); // on the screen of that day
    EXPECT_TRUE(ends());
    start();
    EXPECT_LE(window->height() + FRAME_AND_PANEL, window->screen()->size().height());
}

TEST_F(MainWindowTest, ShowsTheArrowsBesideTabsWithTextsAlone)
{
    ConfigModel settings = AppConfig().data();
    settings.general.toolbar_icon_visibility = ToolbarIconTextVisibility::TEXT_ONLY;
    AppConfig().update(settings);
    start();
    // The arrows that scroll a tab bar are tool buttons without a text, which would be blank if
    // they followed the setting. The search button below shows that the setting has reached the
    // window at all.
    for (const QTabBar* tabs : window->findChildren<QTabBar*>())
        for (const auto* arrow : tabs->findChildren<QToolButton*>())
            EXPECT_NE(arrow->toolButtonStyle(), Qt::ToolButtonTextOnly);
    EXPECT_EQ(window->commands_widget->search_button->toolButtonStyle(), Qt::ToolButtonTextOnly);
}

TEST_F(MainWindowTest, LosesNoWork)
{
    ASSERT_TRUE(dialog<CreateRobotDialog>()) << "a scenario is built with a robot";
    dialog<CreateRobotDialog>()->reject();

    add_block();
    add_block();
    EXPECT_EQ(window->windowTitle(), "Tarvik * | Project: Untitled");
    window->action_undo->trigger();
    EXPECT_EQ(blocks(), 1);

    take_picture(*window, "main_window");
    // Cancel answers the first close. Save answers the second, but no file name is queued, so the
    // save dialog yields none and the window stays open again; that makes three questions in
    // asked.
    answers.buttons = {QMessageBox::Cancel, QMessageBox::Save};
    EXPECT_FALSE(window->close());
    EXPECT_FALSE(window->close()) << "nobody told where to save it";
    EXPECT_THAT(answers.asked, ElementsAre("Closing application", "Closing application", "Save File"));

    // It ends without warning, and the next start brings back what was there.
    answers.asked.clear();
    answers.buttons = {QMessageBox::Yes};
    start();
    EXPECT_EQ(blocks(), 1);
    EXPECT_THAT(answers.asked, ElementsAre("Restore previous session"));

    const std::filesystem::path file = folder.path() / "invoices.json";
    answers.texts = {QString::fromStdString(file.string())};
    window->action_save->trigger();
    EXPECT_EQ(window->windowTitle(), "Tarvik | Project: invoices");
    EXPECT_TRUE(ends());
    start();
    EXPECT_TRUE(shows([&] { return window->project().file == file; }));
    EXPECT_EQ(blocks(), 1);
}

TEST_F(MainWindowTest, BringsBackWhatWasNeverSavedBesideTheLastProject)
{
    const std::filesystem::path file = folder.path() / "saved.json";
    answers.texts = {QString::fromStdString(file.string())};
    window->action_save->trigger();
    window->action_new_project->trigger();
    // This block belongs to the new, untitled project and is in no file, while saved.json remains
    // the last project.
    add_block();

    crash();
    EXPECT_THAT(answers.asked, ElementsAre("Restore previous session"));
    EXPECT_EQ(window->project().file, file) << "nobody has answered";
    add_block();
    // Two backups exist by now, that of the untitled project and that of saved.json with the block
    // just added. Neither answer restores one, hence 0 blocks. Refusing does not delete at once,
    // so the Yes after the next crash still brings back the block of saved.json.
    answers.buttons = {QMessageBox::Cancel, QMessageBox::No};
    crash();
    EXPECT_THAT(answers.asked, ElementsAre("Restore previous session", "Restore previous session"))
        << "of both projects";
    EXPECT_EQ(blocks(), 0);
    EXPECT_TRUE(ends());
    answers.buttons = {QMessageBox::Yes};
    crash();
    EXPECT_EQ(window->project().file, file) << "no change has removed it yet";
    EXPECT_EQ(blocks(), 1);
    // Discard at a regular end gives up the backup of saved.json. The Yes that follows is
    // therefore an answer about the untitled project.
    answers.buttons = {QMessageBox::Discard};
    EXPECT_TRUE(ends());

    answers.buttons = {QMessageBox::Yes};
    crash();
    EXPECT_FALSE(window->project().file);
    EXPECT_EQ(blocks(), 1);
    EXPECT_TRUE(window->project().unsaved_changes);
    EXPECT_EQ(load_scenario(file).root->children().size(), 0);
    answers.buttons = {QMessageBox::No};
    crash();
    // A change in saved.json, made after a No, must remove at most that project's backup; the
    // untitled one is restored once more below.
    add_block();
    answers.buttons = {QMessageBox::Discard};
    EXPECT_TRUE(ends());
    answers.buttons = {QMessageBox::Yes};
    crash();
    EXPECT_FALSE(window->project().file) << "the change was one of another project";
    // Here the untitled project itself is discarded while open, which ends its backup, so the last
    // start has no question.
    answers.buttons = {QMessageBox::Discard};
    EXPECT_TRUE(ends());
    crash();
    EXPECT_THAT(answers.asked, IsEmpty());
}

TEST_F(MainWindowTest, BringsNoBackupIntoACopyOfItsProject)
{
    const std::filesystem::path january = folder.path() / "January.json",
                                february = folder.path() / "February.json";
    save_scenario(january, {});
    // A plain copy carries the same scenario id as January, so the id alone cannot tell the two
    // apart.
    copy(january, february);
    open(january);
    ASSERT_TRUE(shows([&] { return window->project().file == january; }));
    add_block();
    // The path that the backup was made for is empty now, and February with the same id is what
    // the user opens next. The block is offered there, but without a file, so that a save cannot
    // replace February unasked.
    rename(january, folder.path() / "moved.json");
    crash();

    answers.buttons = {QMessageBox::Yes};
    open(february);
    ASSERT_TRUE(shows([&] { return blocks() == 1; }));
    EXPECT_EQ(answers.asked.back(), "Backup File Found");
    EXPECT_FALSE(window->project().file) << "saving has to ask for one";

    const std::string id = window->project().scenario.id;
    const std::filesystem::path march = folder.path() / "March.json";
    // The queue follows the order of the file dialogs: first the project to open, then the place
    // for the unsaved work, which the Save below asks to keep.
    answers.texts = {QString::fromStdString(february.string()), QString::fromStdString(march.string())};
    answers.buttons = {QMessageBox::Save};
    window->action_open->trigger();
    ASSERT_TRUE(shows([&] { return window->project().file == february; }));
    EXPECT_EQ(load_scenario(march).root->children().size(), 1u);
    EXPECT_NE(load_scenario(march).id, id) << "which leads to the secrets of January";
}

TEST_F(MainWindowTest, KeepsTheBackupWhileItsProjectStaysOpen)
{
    const std::filesystem::path file = folder.path() / "mine.json", damaged = folder.path() / "damaged.json";
    save_scenario(file, {});
    write_file(damaged, "{");
    open(file);
    ASSERT_TRUE(shows([&] { return window->project().file == file; }));
    add_block();
    // The user gives up the block, but the project to replace it turns out to be unreadable. So
    // the old project stays open, and its backup must outlast the Discard.
    answers.buttons = {QMessageBox::Discard};
    open(damaged);
    ASSERT_TRUE(dialog<ExceptionDialog>());
    EXPECT_EQ(blocks(), 1);

    answers.buttons = {QMessageBox::Yes};
    crash();
    EXPECT_EQ(blocks(), 1);
    EXPECT_TRUE(answers.last_text.contains(QString::fromStdString(file.string())));
    answers.buttons = {QMessageBox::Discard};
    window->action_new_project->trigger();
    crash();
    EXPECT_THAT(answers.asked, IsEmpty());
}

TEST_F(MainWindowTest, OffersEachProjectItsOwnBackup)
{
    const std::filesystem::path first = folder.path() / "first.json", last = folder.path() / "last.json";
    // The file called first is opened last, so the block added below goes into it. Waiting for the
    // robot dialog makes sure that one opening is through before the next begins.
    for (const auto& file : {last, first}) {
        save_scenario(file, {});
        open(file);
        ASSERT_TRUE(shows([&] { return window->project().file == file; }));
        ASSERT_TRUE(dialog<CreateRobotDialog>());
    }
    add_block();
    // Makes the next start reopen last.json, though the backup belongs to first.json. No button is
    // queued, so the offer is left open and must come again when first.json is opened.
    settings->setValue("last_project_path", QString::fromStdString(last.string()));
    crash(); // of another editor, which had the first one open
    ASSERT_THAT(answers.asked, ElementsAre("Restore previous session"));

    dialog<CreateRobotDialog>()->reject();
    answers.buttons = {QMessageBox::Yes};
    open(first);
    ASSERT_TRUE(shows([&] { return blocks() == 1; }));
    EXPECT_EQ(answers.asked.back(), "Backup File Found");
    // Unlike in the case of January and February, the file is still the one that the backup was
    // made for, so the project keeps it.
    EXPECT_EQ(window->project().file, first);

    answers.buttons = {QMessageBox::Yes};
    settings->setValue("last_project_path", QString::fromStdString(last.string()));
    crash();
    EXPECT_EQ(window->project().file, first);
    EXPECT_EQ(blocks(), 1);
    // The restored project must still notice that its file has changed meanwhile. The question
    // stays without an answer, and the file has to keep its bytes.
    save_scenario(first, {}); // by somebody else
    const std::string theirs = read_file(first);
    answers.asked.clear();
    window->action_save->trigger();
    EXPECT_THAT(answers.asked, ElementsAre("File changed"));
    EXPECT_EQ(read_file(first), theirs);
}

TEST_F(MainWindowTest, AsksBeforeItClosesWithADialogInWhichSomethingWasTyped)
{
    dialog<CreateRobotDialog>()->reject();
    const auto edit = [&] {
        Q_EMIT window->commands_widget->action_event_signal(
            CreateEventData{.action_class = &type("markup", "CommentAction")});
        return dialog<ActionEditWizard>();
    };
    QTextEdit* text = edit()->findChild<QTextEdit*>();
    ASSERT_TRUE(text);
    // The text exists in the wizard alone and not yet in the project, so a look at unsaved_changes
    // would miss it.
    text->setPlainText("Why this is so");
    EXPECT_FALSE(window->close());
    EXPECT_THAT(answers.asked, ElementsAre("Close without saving?"));
    EXPECT_EQ(dialog<ActionEditWizard>()->findChild<QTextEdit*>()->toPlainText(), "Why this is so");
    answers.buttons = {QMessageBox::Discard};
    EXPECT_TRUE(ends());
}

TEST_F(MainWindowTest, AsksBeforeItReplacesWhatAnotherEditorHasSaved)
{
    const std::filesystem::path file = folder.path() / "shared.json", copy = folder.path() / "mine.json";
    answers.texts = {QString::fromStdString(file.string())};
    window->action_save->trigger();
    const auto change_elsewhere = [&] {
        Scenario scenario = load_scenario(file);
        scenario.root->add_child(Block::create(type("other", "SleepAction")));
        save_scenario(file, scenario);
        return read_file(file);
    };
    const std::string theirs = change_elsewhere();
    answers.asked.clear();
    window->action_save->trigger();
    EXPECT_THAT(answers.asked, ElementsAre("File changed"));
    EXPECT_EQ(read_file(file), theirs) << "nobody has agreed";

    answers.buttons = {QMessageBox::Save};
    window->action_save->trigger();
    EXPECT_EQ(load_scenario(file).root->children().size(), 0);
    // Asks nothing, as the file is now the one this window wrote. The count of 2 is one question
    // from the save without an answer and one from the save that was agreed to.
    window->action_save->trigger();
    EXPECT_EQ(answers.asked.size(), 2) << "there is nothing to ask";

    change_elsewhere();
    // SaveAll is the answer for saving elsewhere: the window goes on with the copy, and
    // shared.json keeps the block of the other editor.
    answers.buttons = {QMessageBox::SaveAll};
    answers.texts = {QString::fromStdString(copy.string())};
    window->action_save->trigger();
    EXPECT_TRUE(shows([&] { return window->project().file == copy; }));
    EXPECT_EQ(load_scenario(file).root->children().size(), 1);
}

TEST_F(MainWindowTest, UndoesEditsOfBlocksOnly)
{
    dialog<CreateRobotDialog>()->reject();
    const auto save_dialog = [&] {
        dialog<ActionEditWizard>()->accept();
        shows([&] { return !window->findChild<ActionEditWizard*>(); });
    };
    const auto add = [&](const BlockType& type) {
        Q_EMIT window->commands_widget->action_event_signal(
            CreateEventData{.action_class = &type, .preconfigure = [](Block& block) {
                                if (block.is(while_block()))
                                    block.set("condition", wrap_value("True"));
                            }});
        save_dialog();
    };
    const auto blocks_in_loop = [&] {
        return std::ranges::count_if(window->project().scenario.root->children().front()->children(),
                                     [](const BlockPtr& block) { return !is_cursor(*block); });
    };
    const QAbstractItemModel& variables = *window->variables_widget->variable_list_view->model();
    const auto has_variable = [&](const char* name) {
        return !variables.match(variables.index(0, 0), KEY, name, 1, Qt::MatchExactly).isEmpty();
    };
    add(while_block());
    add(type("other", "SleepAction"));
    add(type("other", "SleepAction"));
    ASSERT_EQ(blocks_in_loop(), 2);
    Q_EMIT window->variables_widget->set_variable_signal("amount", Value(5));
    ASSERT_TRUE(shows([&] { return has_variable("amount"); }));

    // Takes back the second sleep and not the variable, which was set later: 2 blocks become 1.
    window->action_undo->trigger();
    EXPECT_EQ(blocks_in_loop(), 1);
    // Accepts the block without a change. That must not count as a new step, because a new step
    // would clear what can be redone.
    Q_EMIT window->commands_widget->action_event_signal(
        EditEventData{window->project().scenario.root->children().front()->children().front()});
    save_dialog();
    EXPECT_TRUE(window->action_redo->isEnabled()) << "the block is as it was";
    add(type("other", "SleepAction"));
    EXPECT_EQ(blocks_in_loop(), 2) << "the cursor is still there";
    Q_EMIT window->variables_widget->set_variable_signal("later", Value(5));
    ASSERT_TRUE(shows([&] { return has_variable("later"); }));
    EXPECT_TRUE(has_variable("amount")) << "variables belong to the run";
}

TEST_F(MainWindowTest, ExportsForTheRobotThatTheScenarioWasMadeWith)
{
    ProfileStore(storage().profiles, credentials)
        .save(RDPProfile{.name = "office", .address = "10.0.0.9"}, false);
    dialog<CreateRobotDialog>()->reject();
    Scenario scenario; // that any robot can run
    // With no robot open, the profile named in the schedule decides, here an RDP one.
    scenario.schedule = ScheduleSettings{.run_profile = "office"};
    const std::filesystem::path file = folder.path() / "office.json";
    save_scenario(file, scenario);
    open(file);
    ASSERT_TRUE(shows([&] { return window->project().file == file; }));
    // The clipboard keeps its text until the export arrives, so the two calls look for different
    // words.
    const auto exports = [&](const char* robot) {
        window->action_generate_python_to_clipboard->trigger();
        return shows([&] { return QApplication::clipboard()->text().contains(robot); });
    };
    EXPECT_TRUE(exports("create_rdp_robot_v2(server="));
    // /dev/null cannot be started as a driver. The export needs just the profile, and the robot
    // that was chosen goes before the one in the schedule.
    Q_EMIT dialog<CreateRobotDialog>()->create_robot(
        WebProfile{.name = "none", .chromedriver_path = "/dev/null"});
    EXPECT_TRUE(exports("main(tarvik.create_web_robot("));
}

TEST_F(MainWindowTest, WaitsForNoScript)
{
    dialog<CreateRobotDialog>()->reject();
    const std::filesystem::path other = folder.path() / "other.json";
    Scenario scenario;
    scenario.schedule = ScheduleSettings{
        .config = CronSchedule{.cron = "0 9 L * *"}, .auto_schedule = true, .run_profile = "here"};
    save_scenario(other, scenario);
    open(other);
    ASSERT_TRUE(shows([&] { return window->project().file == other; }));
    ASSERT_TRUE(dialog<CreateRobotDialog>());
    dialog<CreateRobotDialog>()->reject();
    const auto edit = [&](const BlockType& type) {
        Q_EMIT window->commands_widget->action_event_signal(CreateEventData{.action_class = &type});
    };
    edit(type("other", "SleepAction"));
    dialog<ActionEditWizard>()->accept();
    ASSERT_TRUE(shows([&] { return !window->findChild<ActionEditWizard*>(); }));

    // The order matters, as gestures rest on earlier ones: a wizard opened by one is closed by the
    // next, redo needs the undo before it, and the new project comes last because it leaves the
    // file.
    const std::vector<std::pair<const char*, std::function<void()>>> gestures{
        {"the test switch", [&] { window->action_environment_toggle->trigger(); }},
        {"a variable is set", [&] { Q_EMIT window->variables_widget->set_variable_signal("a", Value(1)); }},
        {"a variable is removed", [&] { Q_EMIT window->variables_widget->clear_triggered("a"); }},
        {"all are removed", [&] { Q_EMIT window->variables_widget->clear_variables(); }},
        {"undo", [&] { window->action_undo->trigger(); }},
        {"redo", [&] { window->action_redo->trigger(); }},
        {"a new block", [&] { edit(type("mouse_actions", "ClickAction")); }},
        {"it is saved", [&] { dialog<ActionEditWizard>()->accept(); }},
        {"a block with expressions", [&] { edit(for_each_block()); }},
        {"it is left", [&] { dialog<ActionEditWizard>()->reject(); }},
        {"a block with a list of drivers", [&] { edit(type("other", "ExecuteSQLAction")); }},
        {"it is left too", [&] { dialog<ActionEditWizard>()->reject(); }},
        {"the project is saved", [&] { window->action_save->trigger(); }},
        {"Auto Mode", [&] { window->action_schedule_enable_toggle->trigger(); }},
        {"no Auto Mode", [&] { window->action_schedule_enable_toggle->trigger(); }},
        {"the settings of the scenario", [&] { window->commands_widget->settings_button->click(); }},
        {"they are saved", [&] { dialog<ScenarioSettingsDialog>()->accept(); }},
        {"a new project", [&] { window->action_new_project->trigger(); }},
    };
    answers.buttons = {QMessageBox::Discard};
    // Made after the preparations, so the script is busy during the gestures but not while the
    // project is loaded.
    BusyPython script;
    for (const auto& [name, gesture] : gestures) {
        script.doing(name);
        gesture();
        // Work that a gesture has merely queued is done in these rounds, while the script still
        // runs; a wait hidden in it would otherwise go unnoticed.
        for (int i = 0; i < 20; ++i) {
            QCoreApplication::processEvents();
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        }
    }
    EXPECT_FALSE(window->project().file);
}

TEST_F(MainWindowTest, GoesOnWithoutALastProjectThatItCannotRead)
{
    const std::filesystem::path file = folder.path() / "broken.json";
    write_file(file, "{");
    settings->setValue("last_project_path", QString::fromStdString(file.string()));
    start();
    ASSERT_TRUE(dialog<ExceptionDialog>());
    EXPECT_FALSE(window->findChild<CreateRobotDialog*>()) << "one thing after the other";
    dialog<ExceptionDialog>()->accept();
    EXPECT_TRUE(dialog<CreateRobotDialog>());
}

TEST_F(MainWindowTest, GoesOnWithoutABackupThatItCannotRead)
{
    add_block();
    for (const auto& entry : std::filesystem::directory_iterator(storage().cache))
        if (entry.path().extension() == ".bak")
            write_file(entry.path(), "");
    answers.buttons = {QMessageBox::Yes};
    // Not crash(), which waits for the robot dialog; that one comes after the error message has
    // been closed.
    start();
    EXPECT_TRUE(dialog<ExceptionDialog>());
    EXPECT_FALSE(window->project().unsaved_changes);
}

TEST_F(MainWindowTest, SavesElsewhereWithoutTheFolderForProjects)
{
    // /dev/null is no folder, so nothing can be created below it. The setting is written before
    // start(), for the new window to find it.
    write_file(storage().editor / "config.yaml",
               "version: 10\ngeneral: {default_projects_location: /dev/null/projects}\n");
    start();
    const std::filesystem::path file = folder.path() / "rescued.json";
    answers.texts = {QString::fromStdString(file.string())};
    window->action_save->trigger();
    EXPECT_TRUE(exists(file));
}

TEST_F(MainWindowTest, ShowsTheSameInTreeAndDiagram)
{
    dialog<CreateRobotDialog>()->reject();
    CommandsTreeView& tree = *window->commands_widget->treeView;
    DiagramViewWidget& diagram = *window->findChild<DiagramViewWidget*>();
    window->main_tab->setCurrentWidget(&diagram);
    auto& scene = static_cast<DiagramScene&>(*diagram.view->scene());
    const auto shown = [&] {
        QCoreApplication::processEvents();
        return scene.layout().nodes().size();
    };
    Q_EMIT window->commands_widget->action_event_signal(
        CreateEventData{.action_class = &type("condition", "ConditionAction")});
    dialog<ActionEditWizard>()->accept();
    shows([&] { return !window->findChild<ActionEditWizard*>(); });
    const BlockPtr condition = window->project().scenario.root->children().front();
    EXPECT_EQ(shown(), 3) << "with its branches, which the tree has opened";

    Q_EMIT scene.node_collapse_toggled(condition);
    EXPECT_FALSE(tree.is_open(*condition));
    EXPECT_EQ(shown(), 1);
    diagram.action_expand_all->trigger();
    EXPECT_EQ(shown(), 3);

    // Selection has to travel both ways: a click in the diagram moves the tree's current row, and
    // a selection in the tree marks the node.
    Q_EMIT scene.node_clicked(condition->children()[1]);
    EXPECT_EQ(block_at(tree.currentIndex()), condition->children()[1].get());
    tree.select(*condition);
    EXPECT_EQ(scene.selected(), condition);
}

TEST_F(MainWindowTest, PutsANewBlockIntoTheEmptyOneThatIsSelected)
{
    dialog<CreateRobotDialog>()->reject();
    const auto add = [&](const BlockType& type) {
        Q_EMIT window->commands_widget->action_event_signal(CreateEventData{.action_class = &type});
        dialog<ActionEditWizard>()->accept();
        shows([&] { return !window->findChild<ActionEditWizard*>(); });
    };
    add(type("condition", "ConditionAction"));
    const BlockPtr otherwise = window->project().scenario.root->children().front()->children().back();
    window->commands_widget->treeView->select(*otherwise);
    add(type("other", "SleepAction"));
    add(type("other", "SleepAction"));
    const auto count_in_it = [&] {
        return std::ranges::count_if(otherwise->children(),
                                     [](const BlockPtr& block) { return !is_cursor(*block); });
    };
    EXPECT_EQ(count_in_it(), 2);

    // This branch is empty and selected as well, but the cursor already stands in the other one
    // since the blocks were added there, and the cursor goes before the selection.
    const BlockPtr first = window->project().scenario.root->children().front()->children().front();
    window->commands_widget->treeView->select(*first);
    add(type("other", "SleepAction"));
    EXPECT_TRUE(first->children().empty());
    EXPECT_EQ(count_in_it(), 3) << "where the cursor stands";
}

TEST_F(MainWindowTest, ShowsANewBlockDuringASearch)
{
    dialog<CreateRobotDialog>()->reject();
    const auto add = [&](const BlockType& type) {
        Q_EMIT window->commands_widget->action_event_signal(CreateEventData{.action_class = &type});
        dialog<ActionEditWizard>()->accept();
        shows([&] { return !window->findChild<ActionEditWizard*>(); });
    };
    add(type("other", "SleepAction"));
    add(type("condition", "ConditionAction"));
    window->commands_widget->search_button->click();
    window->commands_widget->command_search_box->setText("sleep");
    const QAbstractItemModel& shown = *window->commands_widget->treeView->model();
    EXPECT_EQ(shown.rowCount(), 1);
    // Does not match "sleep" but is shown all the same, so that the user sees what was just added.
    // The next change of the search text filters it out again.
    add(type("condition", "ConditionAction"));
    ASSERT_EQ(shown.rowCount(), 2);
    EXPECT_EQ(shown.rowCount(shown.index(1, 0)), 2) << "with its branches";
    window->commands_widget->command_search_box->setText("slee");
    EXPECT_EQ(shown.rowCount(), 1);
}

TEST_F(MainWindowTest, ShowsTheBranchesOfANewCondition)
{
    dialog<CreateRobotDialog>()->reject();
    const auto add = [&](const BlockType& type, const char* name, const char* value) {
        Q_EMIT window->commands_widget->action_event_signal(
            CreateEventData{.action_class = &type,
                            .preconfigure = [=](Block& block) { block.set(name, wrap_value(value)); }});
        dialog<ActionEditWizard>()->accept();
        shows([&] { return !window->findChild<ActionEditWizard*>(); });
    };
    CommandsTreeView& tree = *window->commands_widget->treeView;
    // Each round replaces its condition by a typing block, so the list grows by one row: the
    // condition is at row 0 in the first round and at row 8 in the last, and the tree may have to
    // scroll for its branches.
    for (int blocks = 0; blocks < 9; ++blocks) {
        add(type("condition", "ConditionAction"), "condition", "True");
        const QModelIndex condition = tree.model()->index(blocks, 0);
        // A branch that is hidden because its condition is closed has an empty rectangle, which
        // contains() refuses; so this checks that it is open as well as in view.
        const QRect place = tree.visualRect(tree.model()->index(0, 0, condition));
        EXPECT_TRUE(tree.viewport()->rect().contains(place)) << blocks;
        window->action_undo->trigger();
        add(type("keyboard_actions", "TypeText"), "text", "Ann");
    }
}

TEST_F(MainWindowTest, ChangesVariablesFromTheirPanel)
{
    VariableWidget& panel = *window->variables_widget;
    const QAbstractItemModel& rows = *panel.variable_list_view->model();
    auto text_of = [&](const char* name) {
        const QModelIndexList found = rows.match(rows.index(0, 0), KEY, name, 1, Qt::MatchExactly);
        return found.isEmpty() ? "" : found.front().data(TEXT).toString().toStdString();
    };
    Q_EMIT panel.set_variable_signal("items", Value(ValueList{1, 2}));
    // Sent without a wait after the list was set, so the two must take effect in order. An index
    // works as a target, [1, 2] becoming [5, 2], while 7 is out of range and brings up the
    // message.
    Q_EMIT panel.set_variable_signal("items[0]", Value(5));
    EXPECT_TRUE(shows([&] { return text_of("items") == "[5, 2]"; }));
    Q_EMIT panel.set_variable_signal("items[7]", Value(5));
    EXPECT_TRUE(shows([&] { return panel.variable_assign_input->isVisible(); })) << "says what went wrong";
    Q_EMIT panel.clear_triggered("items");
    EXPECT_TRUE(shows([&] { return text_of("items").empty(); }));

    Q_EMIT panel.loop_over_requested("orders['open']");
    dialog<ActionEditWizard>()->accept();
    ASSERT_TRUE(shows([&] { return !window->project().scenario.root->children().empty(); }));
    const Block& loop = *window->project().scenario.root->children()[0];
    EXPECT_EQ(loop["iterable"].text(), "orders['open']");
}

TEST_F(MainWindowTest, OffersTheSecretsOfTheOpenProjectOnly)
{
    const auto shows_variable = [&](bool is_there) {
        const QAbstractItemModel& variables = *window->variables_widget->variable_list_view->model();
        return shows([&] {
            // True when presence and wish agree: with is_there true the list of matches must not
            // be empty (true != false), with false it must be (false != true).
            return is_there !=
                   variables.match(variables.index(0, 0), KEY, "door", 1, Qt::MatchRecursive).isEmpty();
        });
    };
    const std::filesystem::path file = folder.path() / "door.json";
    Scenario scenario;
    save_scenario(file, scenario);
    VaultManager(credentials, GLOBAL_VAULT + ":" + scenario.id).set_secret("door", "1234");
    open(file);
    EXPECT_TRUE(shows_variable(true));
    window->action_new_project->trigger();
    EXPECT_TRUE(shows_variable(false));
}

TEST_F(MainWindowTest, SavesACopyWithItsSecretsBeforeItCloses)
{
    const std::filesystem::path file = folder.path() / "copy.json";
    VaultManager(credentials, GLOBAL_VAULT + ":" + window->project().scenario.id).set_secret("door", "1234");
    answers.texts = {QString::fromStdString(file.string())};
    window->action_save_as->trigger();
    // The secrets are still being copied, so this close is refused but remembered, and the window
    // ends once they are stored.
    EXPECT_FALSE(window->close()) << "it does by itself, soon";
    ASSERT_TRUE(shows([&] { return window->has_ended(); }));
    const VaultManager vault(credentials, GLOBAL_VAULT + ":" + load_scenario(file).id);
    EXPECT_EQ(vault.get_secret("door"), Secret("1234"));
}

TEST_F(MainWindowTest, AsksForTheSecretsOfAProjectFromElsewhere)
{
    ASSERT_TRUE(dialog<CreateRobotDialog>());
    dialog<CreateRobotDialog>()->reject();
    const std::filesystem::path file = folder.path() / "door.json";
    Scenario scenario;
    scenario.root->insert_children(0, {Block::create(type("keyboard_actions", "TypeText"))});
    scenario.root->children()[0]->set("text", ParameterValue(values::vault_entry(), "door"));
    save_scenario(file, scenario);
    open(file);
    ASSERT_TRUE(dialog<MissingVaultKeysDialog>());
    EXPECT_FALSE(window->findChild<CreateRobotDialog*>()) << "one question after the other";
    // The second button makes the entry and opens the vault dialog. The entry exists afterwards
    // even though that dialog is rejected.
    dialog<MissingVaultKeysDialog>()->findChildren<QPushButton*>().at(1)->click();
    ASSERT_TRUE(dialog<VaultDialog>());
    dialog<VaultDialog>()->reject();
    EXPECT_TRUE(dialog<CreateRobotDialog>());
    EXPECT_TRUE(VaultManager(credentials, GLOBAL_VAULT + ":" + scenario.id).exists("door"));
}

TEST_F(MainWindowTest, TakesHiddenTextsOfAnOlderFileIntoItsVault)
{
    const std::filesystem::path file = folder.path() / "old.json";
    Scenario scenario;
    scenario.root->insert_children(0, {Block::create(type("keyboard_actions", "TypeText"))});
    scenario.root->children()[0]->set("text", values::hidden_text(Secret("of the last year")));
    // Turns the key that is written today into a plain value, as it stands in such a file:
    // "vault_key": "__hidden..." becomes "value": "of the last year".
    write_file(file, std::regex_replace(to_text(scenario), std::regex(R"("vault_key": ?"__hidden[^"]*")"),
                                        R"("value": "of the last year")"));
    open(file);
    ASSERT_TRUE(shows([&] { return !window->project().scenario.root->children().empty(); }));
    const ParameterValue text = (*window->project().scenario.root->children()[0])["text"];
    const VaultManager vault(credentials, GLOBAL_VAULT + ":" + scenario.id);
    // The text is put into the vault after loading, so the key is awaited before the result of
    // get_secret is dereferenced. new_secrets is emptied once that is done.
    EXPECT_TRUE(shows([&] { return vault.exists(text["vault_key"].value().as_text()); }));
    EXPECT_EQ(vault.get_secret(text["vault_key"].value().as_text())->plain_text(), "of the last year");
    EXPECT_TRUE(shows([&] { return window->project().new_secrets.empty(); }));
}

TEST_F(MainWindowTest, KeepsTheSettingsOfAScenario)
{
    window->commands_widget->settings_button->click();
    dialog<ScenarioSettingsDialog>()->findTimeoutComboBox->setCurrentText("45");
    dialog<ScenarioSettingsDialog>()->accept();
    EXPECT_EQ(window->project().scenario.settings.implicit_wait_timeout, 45);
    EXPECT_TRUE(window->project().unsaved_changes);
    answers.texts = {QString::fromStdString((folder.path() / "night.json").string())};
    window->action_save->trigger();
    const ScenarioOptions saved = load_scenario(folder.path() / "night.json").settings;
    EXPECT_EQ(saved.implicit_wait_timeout, 45);
    EXPECT_EQ(saved.locale_name, "") << "so that it changes with the system";
}

TEST_F(MainWindowTest, RunsAScenarioOnARobotAndEndsWithBoth)
{
    VirtualDesktop desktop;
    DesktopWindow target;
    init_logging(folder.path() / "run");
    const std::filesystem::path file = folder.path() / "clicks.json";
    Scenario scenario;
    scenario.root->insert_children(0, {click(100, 150), Block::create(type("other", "SleepAction"))});
    // Keeps the run going until the window is closed, so that there is something to stop.
    scenario.root->children()[1]->set("timeout", wrap_value(300));
    save_scenario(file, scenario);
    open(file);
    ASSERT_TRUE(shows([&] { return window->project().file == file; }));

    Q_EMIT dialog<CreateRobotDialog>()->create_robot(DesktopProfile{.name = "here"});
    dialog<CreateRobotDialog>()->reject();
    EXPECT_FALSE(window->commands_widget->run_button->isEnabled());
    ASSERT_TRUE(shows([&] { return window->commands_widget->run_button->isEnabled(); }));
    EXPECT_EQ(window->main_tab->tabText(window->main_tab->indexOf(window->robot_tab)), "Desktop: here");

    // Still used after ends(): the window has ended then but not been destroyed, and its project
    // lives on with it.
    const auto& blocks = window->project().scenario.root->children();
    window->commands_widget->run_button->click();
    ASSERT_TRUE(shows([&] { return blocks[1]->state() == ExecuteState::RUNNING; }));
    EXPECT_TRUE(target.gets("up 1 100 150"));
    EXPECT_FALSE(window->action_open->isEnabled());

    EXPECT_TRUE(ends());
    EXPECT_EQ(blocks[1]->state(), ExecuteState::STOPPED);
    // The archive of the run is written by background threads, so they have to finish before the
    // folder is read.
    background_threads().waitForDone();
    QCoreApplication::processEvents();
    const std::filesystem::directory_iterator archives(storage().runs);
    ASSERT_NE(archives, end(archives));
    const auto kept = ScenarioRunStorage::load_from_zip(archives->path());
    EXPECT_EQ(kept.properties.scenario_name, "clicks");
    EXPECT_EQ(kept.properties.status, ScenarioEndStatus::FORCE_CANCELLED);
    EXPECT_EQ(kept.actions_state.back().second, ExecuteState::STOPPED);
    // The brackets keep pgrep from finding a shell that runs this very command: the pattern
    // matches tarvik_runner, but not its own spelling with [t]. The empty output means that no
    // runner outlived the window.
    EXPECT_EQ(output_of("pgrep -f -P " + std::to_string(getpid()) + " [t]arvik_runner"), "");
    // The context is global to the process and would reach into the next test.
    GlobalContext::clear();
}

TEST_F(MainWindowTest, AsksForHiddenTextsBeforeARun)
{
    VirtualDesktop desktop;
    DesktopWindow target;
    init_logging(folder.path() / "run");
    const std::filesystem::path file = folder.path() / "from_elsewhere.json";
    Scenario scenario;
    const BlockPtr typing = Block::create(type("keyboard_actions", "TypeText"));
    typing->set("text", values::hidden_text(Secret("ab")));
    typing->set("wait", wrap_value(false));
    scenario.root->insert_children(0, {click(100, 50), typing});
    save_scenario(file, scenario);
    // Without the stored texts, the key in the file leads nowhere, as on another computer.
    credentials->texts.clear();
    open(file);
    ASSERT_TRUE(shows([&] { return window->project().file == file; }));
    Q_EMIT dialog<CreateRobotDialog>()->create_robot(DesktopProfile{.name = "here"});
    dialog<CreateRobotDialog>()->reject();
    ASSERT_TRUE(shows([&] { return window->commands_widget->run_button->isEnabled(); }));

    // With earlier events dropped, the empty list below proves that the click did not happen
    // either: secrets are asked for before the first block.
    target.forget();
    window->commands_widget->run_button->click();
    ASSERT_TRUE(dialog<SecretsOfRunDialog>());
    dialog<SecretsOfRunDialog>()->reject();
    ASSERT_TRUE(dialog<ExceptionDialog>()) << "it is no success";
    dialog<ExceptionDialog>()->reject();
    EXPECT_EQ(window->project().scenario.root->children()[1]->state(), ExecuteState::ERROR);
    EXPECT_THAT(target.events(), testing::IsEmpty());
    ASSERT_TRUE(shows([&] { return !window->findChild<SecretsOfRunDialog*>(); }));

    window->commands_widget->run_button->click();
    ASSERT_TRUE(dialog<SecretsOfRunDialog>());
    take_picture(*dialog<SecretsOfRunDialog>(), "secrets_of_run");
    // Differs from the "ab" of the scenario, so what arrives on the desktop must be the answer
    // given here.
    dialog<SecretsOfRunDialog>()->findChild<QLineEdit*>()->setText("xy");
    dialog<SecretsOfRunDialog>()->findChild<QDialogButtonBox*>()->buttons().front()->click();
    ASSERT_TRUE(shows(
        [&] { return window->project().scenario.root->children()[1]->state() == ExecuteState::SUCCESS; }));
    EXPECT_TRUE(target.gets("text xy"));
    EXPECT_TRUE(ends());
    GlobalContext::clear();
}

TEST_F(MainWindowTest, LetsScenariosRunByThemselves)
{
    const VirtualDesktop desktop;
    init_logging(folder.path() / "run");
    dialog<CreateRobotDialog>()->reject();
    for (const char* name : {"here", "far"})
        ProfileStore(storage().profiles, credentials).save(DesktopProfile{.name = name}, false);
    // The robot called far cannot be reached, while here opens on the virtual desktop. A third
    // profile, gone, is named by lost.json but was not saved.
    connect = [](const RunProfile& profile) {
        if (profile_name(profile) == "far")
            throw ConnectionError("The host does not answer");
        return TarvikService::open(profile);
    };
    const auto add_project = [&](const char* name, const char* profile, std::vector<BlockPtr> blocks) {
        Scenario scenario;
        scenario.root->insert_children(0, std::move(blocks));
        scenario.schedule = ScheduleSettings{
            .config = CronSchedule{.cron = "0 9,21 * * *"}, .auto_schedule = true, .run_profile = profile};
        const std::filesystem::path file = folder.path() / name;
        save_scenario(file, scenario);
        // The recent files are where Auto Mode finds its projects, so they are listed before
        // start() builds the window.
        AppConfig().add_recent_file(file.string());
        return file;
    };
    const BlockPtr failing = Block::create(type("other", "SleepAction"));
    failing->set("timeout", wrap_value("long"));
    const auto empty = add_project("empty.json", "here", {}),
               orders = add_project("orders.json", "here", {failing}),
               lost = add_project("lost.json", "gone", {}), distant = add_project("distant.json", "far", {});
    start();
    shows([&] { return window->findChild<CreateRobotDialog*>() != nullptr; });
    dialog<CreateRobotDialog>()->reject();
    shows([&] { return !window->findChild<CreateRobotDialog*>(); });

    window->action_schedule_enable_toggle->trigger();
    auto* scheduler = window->findChild<SchedulerTask*>();
    ASSERT_TRUE(scheduler);
    ASSERT_TRUE(shows([&] { return !scheduler->runs().empty(); }));
    // Found by the stem, orders for orders.json. If there is none, the empty run has an empty id,
    // which hand_over reports.
    const auto run_of = [&](const std::filesystem::path& file) {
        for (const ScenarioRun& run : scheduler->runs())
            if (run.project_name == file.stem())
                return run;
        return ScenarioRun();
    };
    const auto hand_over = [&](const std::filesystem::path& file) {
        const std::string id = run_of(file).id;
        EXPECT_NE(id, "");
        // Does what the scheduler does when the time has come, so the test need not wait for the
        // hour. The id is returned because a run that is done leaves the schedule, and has_ended
        // looks for just that.
        Q_EMIT scheduler->progress(QString::fromStdString(file.string()), QString::fromStdString(id));
        return id;
    };
    const auto is_idle = [&] {
        return !window->action_close_robot->isEnabled() && window->action_create_robot->isEnabled();
    };
    const auto has_ended = [&](const std::string& id) {
        return shows([&] {
            return std::ranges::none_of(scheduler->runs(), [&](auto& run) { return run.id == id; }) &&
                   is_idle();
        });
    };

    // A profile that does not exist will not appear by trying again, so the run is skipped. A host
    // that does not answer may do so later, so that run stays scheduled.
    hand_over(lost);
    EXPECT_TRUE(shows([&] { return run_of(lost).status == ScenarioRunStatus::SKIPPED; }));
    hand_over(distant);
    EXPECT_TRUE(shows([&] { return window->project().file == distant && is_idle(); }));
    EXPECT_EQ(run_of(distant).status, ScenarioRunStatus::SCHEDULED) << "is tried again";
    EXPECT_TRUE(has_ended(hand_over(empty))) << "nothing to do, which is done";
    // The run fails at its block and yet leaves the schedule, for it was carried out. The failure
    // shows in the status and not in a dialog.
    EXPECT_TRUE(has_ended(hand_over(orders)));
    EXPECT_EQ(window->execution_status_widget->status_text_label->text(), "Failed");
    EXPECT_FALSE(window->findChild<ExceptionDialog*>()) << "nobody is there to close it";
    report_failure(std::make_exception_ptr(OSError("The disk is full")));
    EXPECT_TRUE(dialog<ExceptionDialog>());
    EXPECT_TRUE(has_ended(hand_over(orders))) << "the message does not hold it up";
    EXPECT_FALSE(window->findChild<ExceptionDialog*>()) << "nor hides it a part of the desktop";

    // What the user does meanwhile is not lost.
    Q_EMIT window->commands_widget->action_event_signal(
        CreateEventData{.action_class = &type("other", "SleepAction")});
    // An open wizard keeps the run away. Accepting it leaves an unsaved change, which keeps the
    // next offer away too, so orders.json, opened by the last run, is still the project.
    hand_over(empty);
    EXPECT_TRUE(window->findChild<ActionEditWizard*>());
    dialog<ActionEditWizard>()->accept();
    ASSERT_TRUE(shows([&] { return window->action_open->isEnabled(); }));
    hand_over(empty);
    EXPECT_TRUE(window->action_open->isEnabled()) << "reads no other project";
    EXPECT_EQ(window->project().file, orders);
    GlobalContext::clear();
}

}
}
