#include "editor/ui/window/main_window.h"

#include "editor/core/settings/storage.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/dialogs/about_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/tree/expansion.h"
#include "editor/ui/window/environment_toggle.h"

#include <QActionGroup>
#include <QDesktopServices>
#include <QShortcut>
#include <QTabBar>
#include <QUrl>

using namespace tarvik;
using namespace tarvik::editor;

MainWindow::MainWindow(LanguageManager& languages, QSettings& settings,
                       std::shared_ptr<CredentialStore> credentials)
    : languages_(languages), settings_(settings), credentials_(std::move(credentials)),
      variable_model_(variable_data_.mapping()), loading_vault_(this),
      project_manager_(storage().cache, [this] { return expanded_blocks(*commands_widget->treeView); }),
      reading_project_(this), exporting_(this)
{
    setupUi(this);
    set_failure_reporter([this](std::exception_ptr failure) { process_exception(failure); });
    statusbar->addWidget(execution_status_widget, 1);
    environment_toggle_widget_ = new EnvironmentToggleAction(toolBar_main, action_environment_toggle);

    set_up_tabs();
    connect_panels();
    connect_actions();
    set_up_icons();
    apply_theme();
    on_project_update_scenario();
    restore_window_state();
    update_window_title();
    update_controls();
}

MainWindow::~MainWindow()
{
    // What still happens to the widgets is no longer for a window that has ended.
    for (QObject* part : findChildren<QObject*>())
        part->disconnect(this);
    set_current_secrets(nullptr);
    set_failure_reporter({});
}

void MainWindow::show_main_window()
{
    show();
    raise();
    activateWindow();
    load_default_scenario();
}

void MainWindow::set_up_tabs()
{
    left_dock_widget->setTitleBarWidget(new QWidget(left_dock_widget));
    splitter->setStretchFactor(0, 4);
    splitter->setStretchFactor(1, 1);
    splitter->setSizes({720, 200});

    const auto side = static_cast<QTabBar::ButtonPosition>(
        style()->styleHint(QStyle::SH_TabBar_CloseButtonPosition, nullptr, main_tab->tabBar()));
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
    auto does = [this](QAction* action, auto handler) { on(action, &QAction::triggered, this, handler); };
    does(action_new_project, &MainWindow::create_empty_project);
    does(action_open, &MainWindow::open_file_dialog);
    does(action_save, &MainWindow::save_file);
    does(action_save_as, &MainWindow::save_as_file);
    does(action_generate_python_to_file, &MainWindow::save_python_generated_code_to_file);
    does(action_generate_python_to_clipboard, &MainWindow::save_python_generated_code_to_clipboard);
    does(action_undo, [this] { project_manager_.history_back(); });
    does(action_redo, [this] { project_manager_.history_forward(); });
    does(actionAbout, [this] { AboutDialog(this).exec(); });
    does(action_open_config_folder, [this] {
        QDesktopServices::openUrl(QUrl::fromLocalFile(QString::fromStdString(config_.folder().string())));
    });

    auto* themes = new QActionGroup(this);
    for (QAction* theme : {action_system, action_light, action_dark})
        themes->addAction(theme);
    on(themes, &QActionGroup::triggered, this, [this](QAction* chosen) {
        ConfigModel data = config_.data();
        data.general.style_theme =
            tarvik::enum_from<StyleTheme>(chosen->property("theme").toString().toStdString());
        config_.update(std::move(data));
    });

    on(main_tab, &QTabWidget::tabCloseRequested, this, &MainWindow::close_main_tab);
    on(new QShortcut(QKeySequence::Close, this), &QShortcut::activated, this,
       [this] { close_main_tab(main_tab->currentIndex()); });
}

void MainWindow::connect_panels()
{
    on(&project_manager_, &ProjectManager::update_state, this, [this] {
        update_window_title();
        update_controls();
    });
    on(&project_manager_, &ProjectManager::scenario_changed, this, &MainWindow::on_project_update_scenario);
    on(&project_manager_, &ProjectManager::expand_requested, this,
       [this](const std::vector<std::string>& ids) { expand_blocks(*commands_widget->treeView, ids); });
    on(&config_, &AppConfig::config_data_changed, this, &MainWindow::on_config_change);

    variables_widget->set_model(&variable_model_);
    on(variables_widget, &VariableWidget::clear_variables, this, [this] { update_default_variables(true); });
    on(projects_tab->new_project_button, &QAbstractButton::clicked, this, &MainWindow::create_empty_project);
    on(projects_tab->open_project_button, &QAbstractButton::clicked, this, &MainWindow::open_file_dialog);

    // A run may change thousands of them in a second, each on its own thread.
    on(
        &variable_data_, &VariableDict::data_changed, this, [this] { announce_variables(); },
        Qt::DirectConnection);
    on(environment_toggle_widget_, &EnvironmentToggleAction::env_toggled, this,
       [this](bool is_test) { variable_data_.mapping().set_item(Value("TARVIK_DEBUG"), Value(is_test)); });
}

#include "moc_main_window.cpp"
