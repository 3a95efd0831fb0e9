/*
 * Lets a random user loose on the main window and requires that the editor survives and can still
 * be closed. A step gathers what the modal dialog or else the window offers at that moment, does
 * one of these things and lets events run for a while. A timer works beside the steps, because a
 * step that opens a menu or a modal dialog may not return before that has closed. Questions and
 * file choices come to the same object, which answers them at random.
 */
#include "editor/core/python/interpreter.h"
#include "editor/core/settings/storage.h"
#include "editor/ui/dialogs/create_robot_dialog.h"
#include "editor/ui/window/main_window.h"
#include "support/memory_credentials.h"
#include "support/temporary_folder.h"
#include "support/virtual_desktop.h"
#include "support/widgets.h"
#include "tarvik/base/files.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/init_logging.h"

#include <QAbstractItemView>
#include <QLineEdit>
#include <QMenu>
#include <QTest>

#include <gmock/gmock.h>
#include <random>

namespace tarvik::editor {
namespace {

// Does whatever the windows offer, in no order, and answers questions without reading them.
class CarelessUser final : public Questions
{
public:
    CarelessUser(MainWindow& window, std::filesystem::path folder, unsigned seed)
        : window_(window), folder_(std::move(folder)), random_(seed)
    {
        set_questions(this);
        // Menus and some dialogs keep the program until they close.
        QObject::connect(&impatience_, &QTimer::timeout, [this] { use_menu(); });
        // Fires also in the event loop of an open menu or dialog, while do_something is still
        // waiting for its click to return.
        impatience_.start(100);
    }
    // Questions must not reach a user that no longer exists.
    ~CarelessUser() override { set_questions(nullptr); }

    void do_something()
    {
        // Gathered anew for each step, since the last one may have destroyed widgets that the
        // ideas point to.
        std::vector<std::function<void()>> ideas = offered_by(window_);
        if (QWidget* dialog = QApplication::activeModalWidget())
            ideas = offered_by(*dialog);
        else
            for (QAction* action : window_.findChildren<QAction*>())
                if (action->isEnabled() && !action->menu() && action != window_.action_open_config_folder)
                    ideas.push_back([action] { action->trigger(); });
        // Replaces all other ideas: as long as this dialog exists, the one thing to do is to
        // connect to the desktop and close it.
        if (auto* robots = window_.findChild<CreateRobotDialog*>())
            ideas.assign(1, [robots] {
                Q_EMIT robots->create_robot(DesktopProfile{.name = "here"});
                robots->reject();
            });
        if (!ideas.empty())
            one_of(ideas)();
        QTest::qWait(below(30));
    }

private:
    // The result runs from 0 to limit - 1, so below(30) gives 0 to 29. The limit must not be 0.
    int below(std::size_t limit) { return static_cast<int>(random_() % limit); }
    template <class T>
    T& one_of(std::vector<T>& items)
    {
        return items[random_() % items.size()];
    }

    std::vector<std::function<void()>> offered_by(QWidget& place)
    {
        std::vector<std::function<void()>> ideas;
        for (QWidget* part : place.findChildren<QWidget*>()) {
            // Widgets on hidden pages or switched off are out of a real user's reach too.
            if (!part->isVisible() || !part->isEnabled())
                continue;
            if (qobject_cast<QAbstractButton*>(part))
                ideas.push_back([part] { QTest::mouseClick(part, Qt::LeftButton); });
            if (qobject_cast<QLineEdit*>(part))
                ideas.push_back([part] { QTest::keyClicks(part, "1"); });
            if (auto* view = qobject_cast<QAbstractItemView*>(part))
                ideas.push_back([this, view] {
                    // A point 50 pixels from the left and up to 149 from the top, which may hit a
                    // row or the empty space below the rows.
                    const QPoint row(50, below(150));
                    QTest::mouseClick(view->viewport(), Qt::LeftButton, {}, row);
                    QTest::mouseDClick(view->viewport(), Qt::LeftButton, {}, row);
                    QTest::keyClick(view, Qt::Key_Delete);
                });
        }
        return ideas;
    }

    void use_menu()
    {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        // Closes a dialog in about one of five calls, which at 100 ms each is twice a second, so
        // that the steps have time to use it first. An open menu is dealt with before any dialog.
        if (QWidget* dialog = QApplication::activeModalWidget(); dialog && !menu && below(5) == 0)
            dialog->close();
        if (!menu)
            return;
        // The actions are fetched while the menu is open, and it is closed before one is
        // triggered, so that a dialog opened by the action does not have to compete with a popup
        // for the input.
        QList<QAction*> actions = menu->actions();
        menu->close();
        if (QAction* picked = actions[below(actions.size())]; picked->isEnabled() && !picked->menu())
            picked->trigger();
    }

    QMessageBox::StandardButton ask(QWidget*, const Question& question) override
    {
        std::vector<QMessageBox::StandardButton> buttons;
        // Standard buttons are single bits, so doubling visits them one by one. Yes and No
        // together, 0x4000 and 0x10000, give two candidates.
        for (int button = QMessageBox::FirstButton; button <= QMessageBox::LastButton; button <<= 1)
            if (question.buttons & button)
                buttons.push_back(static_cast<QMessageBox::StandardButton>(button));
        return one_of(buttons);
    }
    std::optional<std::filesystem::path> file_to_save(QWidget*, const FileQuestion&) override
    {
        // Three names, 0.json to 2.json, so that files are soon overwritten and opened again.
        return folder_ / (std::to_string(below(3)) + ".json");
    }
    std::optional<std::filesystem::path> file_to_open(QWidget* parent, const FileQuestion& question) override
    {
        return file_to_save(parent, question); // which may not be there
    }

    MainWindow& window_;
    const std::filesystem::path folder_;
    // Steps, timer and answers draw from the same sequence. The moment at which the timer fires
    // therefore shifts later choices, and a seed does not fix the whole course.
    std::mt19937 random_;
    QTimer impatience_;
};

// Each user closes the window in the middle of something.
TEST(RandomUse, NeverEndsTheEditor)
{
    const TemporaryFolder folder;
    qputenv("XDG_CONFIG_HOME", folder.path().c_str());
    const Interpreter python;
    VirtualDesktop desktop;
    init_logging(folder.path() / "log");
    for (const auto& made : {storage().cache, storage().profiles})
        create_directories(made);
    write_file(storage().editor / "config.yaml",
               "version: 10\ngeneral: {find_timeout: 1, animation_timeout: 1}\n");
    QSettings settings(QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat);
    LanguageManager languages(settings);

    for (unsigned seed = 1; seed <= 3; ++seed) {
        SCOPED_TRACE(seed);
        // Declared before the user, who is thus destroyed first and never holds a window that has
        // gone.
        MainWindow window(languages, settings, std::make_shared<MemoryCredentials>());
        CarelessUser user(window, folder.path(), seed);
        window.show_main_window();
        // Ends early if the user has closed the window by one of the steps.
        for (int i = 0; i < 150 && window.isVisible(); ++i)
            user.do_something();
        // Each look closes one modal dialog and then tries the window. The user still answers at
        // random and may refuse the closing, so it is tried again.
        ASSERT_TRUE(shows([&] {
            if (QWidget* dialog = QApplication::activeModalWidget())
                dialog->close();
            return !window.isVisible() || window.close();
        }));
        // A closed window may still have work to finish, and it is destroyed at the end of this
        // round.
        ASSERT_TRUE(shows([&] { return window.has_ended(); }));
    }
    GlobalContext::clear();
}

}
}
