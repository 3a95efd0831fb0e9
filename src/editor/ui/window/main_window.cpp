/*
 * Puts the editor's main window together and wires project, panels, diagram, robot screen and
 * actions to one another, mostly by signals. The constructor first creates the widgets of the
 * form, then runs the set-up methods that use them, and ends by showing an initial state. Changes
 * of the project go from project_manager_ to the panels, while keys for the robot go through an
 * event filter to remote_input_. The destructor cuts the connections from child objects to the
 * window before its members are gone.
 */
#include "editor/ui/window/main_window.h"

#include "editor/core/blocks/shortcuts.h"
#include "editor/core/settings/storage.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/diagram/diagram_view_widget.h"
#include "editor/ui/dialogs/about_dialog.h"
#include "editor/ui/dialogs/manual_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/open_path.h"
#include "editor/ui/window/environment_toggle.h"

#include <QActionGroup>
#include <QShortcut>
#include <QTabBar>

namespace tarvik::editor {

// Members are initialised in the order the header declares them, and several take earlier ones:
// secrets_ needs project_manager_, auto_mode_ needs those two with session_ and run_, and
// variable_model_ needs variables_. Moving a declaration could hand over an object that isn't
// built yet. The parameter credentials is moved from at the start, so what follows uses
// credentials_.
MainWindow::MainWindow(LanguageManager& languages, QSettings& settings,
                       std::shared_ptr<CredentialStore> credentials, RobotSession::Opener connect)
    : languages_(languages), settings_(settings), credentials_(std::move(credentials)),
      project_manager_(storage().cache, [this] { return look_of_tree(); }),
      secrets_(project_manager_, credentials_), screenshot_model_(std::make_shared<ScreenshotModel>()),
      session_(screenshot_model_, std::move(connect)), run_(storage().runs),
      auto_mode_(project_manager_, secrets_, session_, run_, ProfileStore(storage().profiles, credentials_),
                 {.is_left_alone = [this] { return is_left_alone(); },
                  .run_scenario = [this] { return run_scenario(true); }},
                 this),
      variable_model_(variables_.mapping()), element_list_model_(std::make_shared<ScreenElementListModel>()),
      key_filter_(new KeyPressFilter(this)), mouse_filter_(new MousePressFilter(&screen_frame_scene_))
{
    // Creates the widgets and actions of the form; the set-up methods below rely on them.
    setupUi(this);
    set_failure_reporter([this](std::exception_ptr failure) { process_exception(failure); });
    statusbar->addWidget(execution_status_widget, 1);
    environment_toggle_widget_ = new EnvironmentToggleAction(toolBar_main, action_environment_toggle);

    set_up_tabs();
    connect_panels();
    connect_variables();
    connect_diagram();
    connect_prompt();
    connect_screen();
    connect_run();
    connect_auto_mode();
    set_up_runs();
    connect_actions();
    load_shortcuts();
    set_up_icons();
    apply_theme();
    // These two are slots as well. Called directly, they show the present project and session
    // without waiting for a first signal.
    on_project_update_scenario();
    on_session_changed();
    execution_status_widget->set_loaded_project({});
    main_tab->setCurrentWidget(projects_tab);
    restore_window_state();
}

// The child widgets are deleted by the base class, after the members of this class. A signal sent
// in between would run a handler that uses members already destroyed. findChildren() also finds
// children of children, and disconnecting from this covers lambdas that have the window as their
// context.
MainWindow::~MainWindow()
{
    // What still happens to the widgets is no longer for a window that has ended.
    for (QObject* part : findChildren<QObject*>())
        part->disconnect(this);
    // The reporter holds a pointer to this window, so it must not outlast it.
    set_failure_reporter({});
}

void MainWindow::show_main_window()
{
    show();
    raise();
    activateWindow();
    guarded([this] { load_default_scenario(); });
}

void MainWindow::set_up_tabs()
{
    diagram_view_ = new DiagramViewWidget(main_tab);
    main_tab->addTab(diagram_view_, T("MainWindow", "Diagram"));
    prompt_tab_ = new ScenarioPromptWidget(left_tabs_upper);
    left_tabs_upper->insertTab(1, prompt_tab_, T("MainWindow", "AI text"));
    // An empty widget replaces the dock's title bar, and with it the buttons and the handle for
    // dragging.
    left_dock_widget->setTitleBarWidget(new QWidget(left_dock_widget));
    splitter->setStretchFactor(0, 4);
    splitter->setStretchFactor(1, 1);
    // These act as proportions when the splitter has another size: 1200 pixels would be shared as
    // about 800 and 400.
    splitter->setSizes({600, 300});

    // The style decides on which side a tab has its close button, and tabButton() returns null for
    // the other side.
    const auto side = static_cast<QTabBar::ButtonPosition>(
        style()->styleHint(QStyle::SH_TabBar_CloseButtonPosition, nullptr, main_tab->tabBar()));
    // Tabs without the property give an invalid value, which toBool() turns into false, so they
    // keep their button. setTabButton() only hides the button it replaces; that is why it is
    // fetched first and deleted afterwards. Deleting null does nothing.
    for (int page = 0; page < main_tab->count(); ++page)
        if (main_tab->widget(page)->property("static_tab").toBool()) {
            QWidget* button = main_tab->tabBar()->tabButton(page, side);
            main_tab->tabBar()->setTabButton(page, side, nullptr);
            delete button;
        }

    // Neither the tool bar nor the panels can be hidden.
    toolBar_main->toggleViewAction()->setVisible(false);
    left_dock_widget->toggleViewAction()->setVisible(false);
    // macOS would take them for entries of its own menu.
    for (QMenu* menu : {menu_export_as_python, menu_open_external_log})
        menu->menuAction()->setMenuRole(QAction::NoRole);
}

void MainWindow::connect_actions()
{
    // Takes member functions and lambdas alike, each with the window as its context.
    auto does = [this](QAction* action, auto handler) { on(action, &QAction::triggered, this, handler); };
    does(action_new_project, &MainWindow::create_empty_project);
    does(action_open, &MainWindow::open_file_dialog);
    does(action_save, &MainWindow::save_file);
    does(action_save_as, &MainWindow::save_as_file);
    does(action_generate_python_to_file, &MainWindow::save_python_generated_code_to_file);
    does(action_generate_python_to_clipboard, &MainWindow::save_python_generated_code_to_clipboard);
    does(action_undo, [this] { project_manager_.history_back(); });
    does(action_redo, [this] { project_manager_.history_forward(); });
    does(action_create_robot, &MainWindow::open_create_robot_dialog);
    does(action_close_robot, &MainWindow::disconnect_robot);
    does(action_detect_elements, &MainWindow::detect_elements);
    does(action_cancel_detection, &MainWindow::clear_detection);
    does(action_run, &MainWindow::start_execution);
    // The checked state that triggered carries arrives here as is_on.
    does(action_schedule_enable_toggle, &MainWindow::switch_schedule_mode);
    does(action_open_vault, &MainWindow::open_vault);
    does(action_edit_configuration, &MainWindow::show_edit_configuration_dialog);
    does(actionAbout, [this] { AboutDialog(this).exec(); });
    does(actionManual, [this] { ManualDialog(this).exec(); });
    does(action_open_config_folder, [this] { open_path(config_.folder()); });

    auto* themes = new QActionGroup(this);
    for (QAction* theme : {action_system, action_light, action_dark})
        themes->addAction(theme);
    // Only stores the choice, by changing a copy of the whole configuration and handing it back.
    // The look isn't touched here; on_config_change() is what listens to config_data_changed.
    on(themes, &QActionGroup::triggered, this, [this](QAction* chosen) {
        ConfigModel data = config_.data();
        data.general.style_theme = enum_from<StyleTheme>(chosen->property("theme").toString().toStdString());
        config_.update(std::move(data));
    });

    on(main_tab, &QTabWidget::tabCloseRequested, this, &MainWindow::close_main_tab);
    // Takes the tab that is current when the keys are pressed. close_main_tab() can therefore also
    // get the index of a tab whose close button set_up_tabs() has removed.
    on(new QShortcut(QKeySequence::Close, this), &QShortcut::activated, this,
       [this] { close_main_tab(main_tab->currentIndex()); });
}

// Runs after setupUi(), as it needs projects_tab, commands_widget and files_widget.
void MainWindow::connect_panels()
{
    on(&project_manager_, &ProjectManager::update_state, this, [this] {
        update_window_title();
        update_controls();
        execution_status_widget->set_loaded_project(project().file);
    });
    on(&project_manager_, &ProjectManager::scenario_changed, this, &MainWindow::on_project_update_scenario);
    on(&project_manager_, &ProjectManager::look_requested, this, &MainWindow::show_tree_as);
    on(&project_manager_, &ProjectManager::opened, this, [this] { variables_.reset(); });
    on(&config_, &AppConfig::config_data_changed, this, &MainWindow::on_config_change);

    projects_tab->set_config(config_);
    on(projects_tab, &ProjectView::load_file, this,
       [this](const QString& path) { open_scenario(path.toStdString()); });
    on(projects_tab, &ProjectView::create_project, this, &MainWindow::create_empty_project);
    on(projects_tab, &ProjectView::open_project, this, &MainWindow::open_file_dialog);

    on(commands_widget, &CommandsWidget::action_event_signal, this, &MainWindow::on_action_event);
    on(commands_widget, &CommandsWidget::exception_occurred, this, &MainWindow::process_exception);
    on(commands_widget, &CommandsWidget::open_settings, this, &MainWindow::open_scenario_settings);
    on(commands_widget, &CommandsWidget::run, this, &MainWindow::start_execution);
    // Both ways of stopping go straight to run_, with no step of the window in between, while a
    // start goes through start_execution().
    on(commands_widget, &CommandsWidget::stopped, &run_, &RunSession::stop);
    on(commands_widget, &CommandsWidget::force_stopped, &run_, &RunSession::stop_by_force);

    // QTemporaryDir by default deletes its folder when it is destroyed, so these files last no
    // longer than the window object.
    files_widget->set_temp_dir(temporary_directory_.path().toStdString());
}

// The diagram and the tree of blocks show the same: what is open and what is selected in one is so in the
// other.
void MainWindow::connect_diagram()
{
    CommandsTreeView* tree = commands_widget->treeView;
    tree->set_vault_callback([this] { return script_vault(); });
    // The diagram asks the tree which blocks are open. A click on a node therefore changes the
    // tree first; its expanded or collapsed signal then rebuilds the diagram, which asks again.
    // Without those two connections the diagram would keep showing the former state.
    diagram_view_->is_expanded_callback = [tree](const Block& block) { return tree->is_open(block); };
    diagram_view_->project_name_callback = [this] { return project().name; };
    on(tree, &QTreeView::expanded, diagram_view_, &DiagramViewWidget::rebuild_diagram);
    on(tree, &QTreeView::collapsed, diagram_view_, &DiagramViewWidget::rebuild_diagram);
    on(diagram_view_, &DiagramViewWidget::node_collapse_toggled, this,
       [tree](const BlockPtr& block) { tree->toggle(*block); });
    on(diagram_view_, &DiagramViewWidget::expand_all_requested, tree, &QTreeView::expandAll);
    on(diagram_view_, &DiagramViewWidget::collapse_all_requested, tree, &QTreeView::collapseAll);
    on(diagram_view_, &DiagramViewWidget::action_selected, this, [this, tree](const BlockPtr& block) {
        tree->select(*block);
        // The tab with the blocks shares its place with the AI text, which could otherwise cover
        // the selected block.
        left_tabs_upper->setCurrentWidget(commands_widget);
    });
}

void MainWindow::connect_screen()
{
    // The scene gets the same screenshot model that session_ was built with, so both work on one
    // object.
    screen_frame_scene_.set_model({screenshot_model_, element_list_model_});
    screen_frame->set_scene(&screen_frame_scene_);
    on(&screen_frame_scene_, &ScreenViewScene::action_event_signal, this, &MainWindow::on_action_event);
    on(screen_frame, &ScreenFrame::detect_elements, this, &MainWindow::detect_elements);
    on(screen_frame, &ScreenFrame::clear_elements, this, &MainWindow::clear_detection);
    on(screen_frame, &ScreenFrame::remote_control_toggled, this, &MainWindow::set_input_capture);

    // remote_input_ is null unless the user controls the robot, and keys pressed at other times
    // are dropped. The key is captured by value, so the function handed to send() doesn't depend
    // on this handler still running.
    on(key_filter_, &KeyPressFilter::key_press_event, this, [this](BaseKey key) {
        if (remote_input_)
            remote_input_->send([key](BaseDevice& device) { device.key_down(key); });
    });
    on(key_filter_, &KeyPressFilter::key_release_event, this, [this](BaseKey key) {
        if (remote_input_)
            remote_input_->send([key](BaseDevice& device) { device.key_up(key); });
    });
    // Typed text takes its own way beside single keys. It is converted to UTF-8 here, and the
    // function owns the resulting string.
    on(key_filter_, &KeyPressFilter::text_event, this, [this](const QString& text) {
        if (remote_input_)
            remote_input_->send(
                [text = text.toStdString()](BaseDevice& device) { device.type_keys({}, text, false); });
    });
    on(mouse_filter_, &MousePressFilter::mouse_click_event, this, &MainWindow::on_mouse_press);
    on(mouse_filter_, &MousePressFilter::mouse_move_event, this, &MainWindow::on_mouse_move);

    on(&session_, &RobotSession::state_changed, this, &MainWindow::on_session_changed);
    on(&session_, &RobotSession::not_opened, this, &MainWindow::on_session_not_opened);
    on(&session_, &RobotSession::failed, this, &MainWindow::on_session_failed);
}

// Two keys with one meaning each would both be dead. So the one that adds a block and saves a copy of the
// project belongs to neither: over the robot's screen it adds the block, elsewhere it saves.
void MainWindow::load_shortcuts()
{
    // Limits the key to the moments when a widget holding the action has the focus, so that it
    // doesn't compete with the window's QShortcut for the same keys. The menu still shows it.
    action_save_as->setShortcutContext(Qt::WidgetShortcut); // only shown
    for (const BlockShortcut& shortcut : ALL_ACTION_SHORTCUTS()) {
        const QKeySequence keys(shortcut.keys);
        // Compared once, while loading: a shortcut given to action_save_as later would not be
        // noticed. It is true only for a block whose keys equal those of that action; the other
        // blocks are added wherever the mouse is.
        const bool saves_elsewhere = keys == action_save_as->shortcut();
        // shortcut is copied into the handler, because the loop's reference is gone by the time
        // the keys are pressed.
        on(new QShortcut(keys, this), &QShortcut::activated, this, [this, shortcut, saves_elsewhere] {
            // The position of the mouse at that moment decides, not the focus. With the shared
            // keys, a mouse over the robot's screen adds the block, and one over the tree saves a
            // copy.
            if (saves_elsewhere && !screen_frame->screen_view->underMouse())
                action_save_as->trigger();
            else
                screen_frame_scene_.shortcut_create_action(*shortcut.action_class);
        });
    }
}

}

#include "moc_main_window.cpp"
