/*
 * Plays a whole session with real mouse and key input on the screen, and then runs the exported
 * script in a separate Python process. Small helpers find widgets by text or type, wait until they
 * are visible and send input to their place on the screen. The steps build on each other: the page
 * opened by the first block supplies the element for the second, and running the second changes
 * the page so that repeating it fails. The project and script are written from these two blocks,
 * and the script must bring the page to the same end.
 */
#include "editor/core/python/interpreter.h"
#include "editor/core/settings/storage.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/dialogs/create_robot_dialog.h"
#include "editor/ui/dialogs/exception_dialog.h"
#include "editor/ui/expression/line_edit_plain_text.h"
#include "editor/ui/screen/screen_element_view.h"
#include "editor/ui/support/watched_application.h"
#include "editor/ui/window/main_window.h"
#include "support/local_cloud.h"
#include "support/memory_credentials.h"
#include "support/processes.h"
#include "support/real_mouse.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/record/yaml.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/init_logging.h"

#include <QTest>

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

// Setting the paragraph's text replaces everything in it, the button included. After one click
// there is no "Order" to be found until the page is loaded again.
constexpr const char* SHOP = R"(<body style="font: 24px sans-serif; margin: 60px"><h1>Lamp shop</h1>
<p>Desk lamp <button style="font: 24px sans-serif" onclick="document.querySelector('p').textContent = 'In the basket'">
Order</button></p>)";

// `then` follows at once. A menu needs that, since it keeps the program until it closes.
void click(const QWidget* widget, const QStringList& then = {})
{
    // Also catches a null widget, as button() returns for an unknown text. The assertion leaves
    // this helper, not the test that called it.
    ASSERT_TRUE(widget && shows([&] { return widget->isVisible(); }));
    QTest::qWait(300); // the window may still be on its way to its place
    const QPoint place = widget->mapToGlobal(widget->rect().center());
    with_mouse(
        QStringList{"mousemove", QString::number(place.x()), QString::number(place.y()), "click", "1"} +
        then);
}

void press(const char* keys)
{
    // Keys go to whatever has the focus, which may still be moving after the last click.
    QTest::qWait(200);
    with_mouse({"key", keys});
}

void type(const QString& text)
{
    QTest::qWait(200);
    with_mouse({"type", text});
}

// As people find it: by its text.
QAbstractButton* button(const QWidget* inside, const QString& text)
{
    // Qt marks shortcut letters with '&', so "&Save" is found as "Save". The whole text has to
    // match, which keeps "Save" apart from "Save and Execute".
    for (QAbstractButton* found : inside->findChildren<QAbstractButton*>())
        if (found->isVisible() && found->text().remove('&') == text)
            return found;
    return nullptr;
}

template <class Dialog>
Dialog* dialog_of(const QWidget& window)
{
    // Waits for the dialog to be visible too, since it can exist as a child of the window before
    // it is shown.
    Dialog* found = nullptr;
    shows([&] { return (found = window.findChild<Dialog*>()) && found->isVisible(); });
    return found;
}

// What a user does on the first day, with mouse and keys: a robot, a web page, a block out of an element on
// it, a run, a block that fails, a project file and a script that does the same without the editor.
TEST(FirstDay, EndsWithAScriptThatWorks)
{
    const TemporaryFolder folder;
    testing_support::LocalCloud cloud(std::vector<std::string>{});
    TarvikConfig config;
    config.vision_server.hostname = cloud.url();
    config.credentials = {
        .client_id = cloud.CLIENT_ID, .api_key = cloud.API_KEY, .token_folder = folder.path()};
    config.cache.enabled = config.streaming.enabled = config.logger.generate_images.enabled = false;
    const auto context = GlobalContext::instance(std::make_shared<const TarvikConfig>(config));
    init_logging(folder.path() / "log", context);
    qputenv("XDG_CONFIG_HOME", folder.path().c_str());
    for (const auto& made : {storage().cache, storage().profiles})
        create_directories(made);
    // Short timeouts, because one block is going to fail on purpose and the test waits for that.
    write_file(storage().editor / "config.yaml",
               "version: 10\ngeneral: {find_timeout: 2, animation_timeout: 5}\n");
    write_file(folder.path() / "shop.html", SHOP);
    const WindowManager window_manager;

    const Interpreter python;
    QSettings settings(QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat);
    LanguageManager languages(settings);
    Answers answers;
    // On the heap, so that the test can destroy it before it clears the global context.
    auto window = std::make_unique<MainWindow>(languages, settings, std::make_shared<MemoryCredentials>());
    window->show_main_window();

    auto* robots = dialog_of<CreateRobotDialog>(*window);
    // The click opens the list, and the two keys choose the entry below the current one.
    click(robots->robot_type_combo_box);
    press("Down");
    press("Return");
    click(button(robots, "Connect"));
    ASSERT_TRUE(shows([&] { return window->commands_widget->run_button->isEnabled(); }));

    // A reference to the live list: blocks that are added later show up in it. It must not be used
    // once the window is gone.
    const auto& blocks = window->project().scenario.root->children();
    // Compares the size first, since the block may not exist yet. The state alone is not enough:
    // the run is over when another one can be started.
    const auto ends_as = [&](std::size_t block, ExecuteState state) {
        return shows([&] {
            return blocks.size() > block && blocks[block]->state() == state &&
                   window->action_run->isEnabled();
        });
    };
    click(window->commands_widget->add_button, {"sleep", "0.5", "key", "u", "r", "l", "Return"});
    auto* wizard = dialog_of<ActionEditWizard>(*window);
    click(wizard->findChild<LineEditPlainText*>());
    // Selects what the field holds, so that the address replaces it.
    press("ctrl+a");
    type("file://" + QString::fromStdString((folder.path() / "shop.html").string()));
    click(button(wizard, "Save and Execute"));
    ASSERT_TRUE(ends_as(0, ExecuteState::SUCCESS));

    press("ctrl+e");
    QGraphicsView& screen = *window->screen_frame->screen_view;
    // Searches the scene on each call instead of keeping an item, since the view may exchange its
    // items. Items of other kinds give null and are passed over.
    const auto order = [&]() -> AreaElementView* {
        for (QGraphicsItem* item : screen.scene()->items())
            if (auto* element = AreaElementView::of(item); element && element->model()->address() == "Order")
                return element;
        return nullptr;
    };
    ASSERT_TRUE(shows([&] { return order() != nullptr; })) << "the robot did not learn the button";
    const BoundBox& box = order()->model()->bound_box();
    // The middle of the box goes from scene to viewport to screen coordinates. With x_min 100 and
    // width 40, the scene x is 120.
    const QPoint place = screen.viewport()->mapToGlobal(
        screen.mapFromScene(box.x_min + box.width() / 2, box.y_min + box.height() / 2));
    // Stops 3 pixels to the left first, so that the last move is a real one and the view notices
    // the pointer over the element.
    with_mouse({"mousemove", QString::number(place.x() - 3), QString::number(place.y()), "sleep", "0.2",
                "mousemove", QString::number(place.x()), QString::number(place.y())});
    // Acts on the element under the pointer and opens the dialog for a second block.
    press("ctrl+shift+x");
    click(button(dialog_of<ActionEditWizard>(*window), "Save"));
    ASSERT_TRUE(shows([&] { return blocks.size() == 2; }));

    // Runs both blocks, so the page is loaded and its button is clicked, which removes it.
    click(window->commands_widget->run_button);
    ASSERT_TRUE(ends_as(1, ExecuteState::SUCCESS));
    take_picture(*window, "first-day");

    // The button has gone with the click, so another one fails.
    const QTreeView& tree = *window->commands_widget->treeView;
    // The second row at the top level. visualRect counts from the viewport, so the viewport and
    // not the tree has to map it to the screen.
    const QPoint row = tree.viewport()->mapToGlobal(tree.visualRect(tree.model()->index(1, 0)).center());
    // Both clicks go out in one command, 50 ms apart. Two separate calls might come too late to
    // count as a double click.
    with_mouse({"mousemove", QString::number(row.x()), QString::number(row.y()), "click", "--repeat", "2",
                "--delay", "50", "1"});
    // Executes this block without the first one, so the page is not loaded again and the button
    // stays missing.
    click(button(dialog_of<ActionEditWizard>(*window), "Save and Execute"));
    ASSERT_TRUE(ends_as(1, ExecuteState::ERROR));
    auto* failure = dialog_of<ExceptionDialog>(*window);
    // Leaves out the end of the message, where the time that passed may vary.
    EXPECT_THAT(failure->error_text->text().toStdString(),
                testing::StartsWith("Click: no button 'Order' on the screen after "));
    click(button(failure, "OK"));

    const std::filesystem::path project = folder.path() / "lamps.json", script = folder.path() / "lamps.py";
    // In the order in which the names are asked for: the project when saving, then the script when
    // generating.
    answers.texts = {QString::fromStdString(project.string()), QString::fromStdString(script.string())};
    press("ctrl+s");
    ASSERT_TRUE(shows([&] { return exists(project); }));
    window->action_generate_python_to_file->trigger();
    ASSERT_TRUE(shows([&] { return exists(script); }));
    ASSERT_TRUE(window->close());
    ASSERT_TRUE(shows([&] { return window->has_ended(); }));

    // Lies next to the script, which is started from this folder, and carries the same server and
    // credentials as the editor had.
    write_file(folder.path() / "config.yaml", to_yaml(to_value(config, {.json = true})));
    // With -c, Python also imports from the current folder, which is how it finds lamps.py. Errors
    // are joined to the output and the last three lines kept, so a failing script shows its
    // message in the check below.
    const std::string outcome =
        output_of("cd " + folder.path().string() + " && PYTHONPATH=" + TARVIK_BUILT_PACKAGE +
                  " /usr/bin/python3 -c 'import tarvik, lamps; r = tarvik.create_web_robot(headless=True); "
                  "lamps.main(r); "
                  "print(r.see(tarvik.Text(\"In the basket\")).text)' 2>&1 | tail -3");
    EXPECT_THAT(outcome, testing::HasSubstr("In the basket"));
    // The cast needs the test program to run with a WatchedApplication as its application object.
    EXPECT_LT(static_cast<WatchedApplication*>(qApp)->longest_work(), 200)
        << "ms in which the window stood still";
    // The window goes before the context that was set up for it.
    window.reset();
    GlobalContext::clear();
}

}
}
