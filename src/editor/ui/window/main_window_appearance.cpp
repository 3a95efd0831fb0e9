#include "editor/core/log/editor_log.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/values/secret_store.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/environment_toggle.h"
#include "editor/ui/window/main_window.h"

#include <QToolButton>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

constexpr int SHORTEST_REFRESH = 100; // ms between two looks at the variables
constexpr const char* OWN_STYLE = "static_toolbutton_style";

Qt::ToolButtonStyle button_style(ToolbarIconTextVisibility visibility, Qt::Orientation orientation)
{
    switch (visibility) {
    case ToolbarIconTextVisibility::ICON_ONLY:
        return Qt::ToolButtonIconOnly;
    case ToolbarIconTextVisibility::TEXT_ONLY:
        return Qt::ToolButtonTextOnly;
    default:
        return orientation == Qt::Horizontal ? Qt::ToolButtonTextBesideIcon : Qt::ToolButtonTextUnderIcon;
    }
}

}

void MainWindow::on_config_change(int changed)
{
    if (changed & changes::THEME)
        apply_theme();
}

// Icons and style sheets follow the palette by themselves.
void MainWindow::apply_theme()
{
    const StyleTheme theme = config_.data().general.style_theme;
    apply_color_scheme(theme);
    for (QAction* action : {action_system, action_light, action_dark})
        action->setChecked(action->property("theme").toString().toStdString() == enum_text(theme));
    reload_toolbar_icon_visibility();
}

void MainWindow::reload_toolbar_icon_visibility()
{
    const ToolbarIconTextVisibility visibility = config_.data().general.toolbar_icon_visibility;
    for (QToolBar* bar : findChildren<QToolBar*>())
        if (!bar->property(OWN_STYLE).toBool())
            bar->setToolButtonStyle(button_style(visibility, bar->orientation()));
    for (QToolButton* button : findChildren<QToolButton*>())
        if (!qobject_cast<QToolBar*>(button->parent()) && !button->property(OWN_STYLE).toBool())
            button->setToolButtonStyle(button_style(visibility, Qt::Horizontal));
}

void MainWindow::set_up_icons()
{
    apply_themed_icons({{action_create_robot, Rc_IconsPaths::ROBOT_START},
                        {action_close_robot, Rc_IconsPaths::ROBOT_STOP},
                        {action_open_vault, Rc_IconsPaths::LOCK}});
    const std::tuple<QTabWidget*, QWidget*, QLatin1StringView> TABS[] = {
        {main_tab, projects_tab, Rc_IconsPaths::FILE_ZIPPER},
        {main_tab, robot_tab, Rc_IconsPaths::ROBOT_TAB},
        {left_tabs_upper, commands_widget, Rc_IconsPaths::CODE_BLOCK},
        {left_tabs_upper, all_runs_tab, Rc_IconsPaths::HISTORY2},
        {left_tabs_lower, variables_widget, Rc_IconsPaths::DATA},
        {left_tabs_lower, files_widget, Rc_IconsPaths::FILE},
        {left_tabs_lower, notification_list, Rc_IconsPaths::MESSAGE_SQUARE_LINES_ALT},
    };
    for (const auto& [tabs, page, icon] : TABS)
        tabs->setTabIcon(tabs->indexOf(page), get_themed_icon(icon));
}

void MainWindow::update_default_variables(bool clear)
{
    const PyRef& variables = variable_data_.mapping();
    if (clear)
        variables.attribute("clear").call();
    variables.attribute("update").call(
        {PyRef::imported("tarvik_editor.support", "generate_default_variables").call()});
    variables.set_item(Value("TARVIK_DEBUG"), Value(!environment_toggle_widget_->is_prod()));
    for (const std::string& key : vault_keys_)
        variables.set_item(Value(key),
                           vault_variable(key, [key] { return find_secret(key).value_or(Secret("")); }));
}

// Called by any thread, thousands of times in a second when a run does nothing else.
void MainWindow::announce_variables()
{
    if (!variables_changed_.exchange(true))
        QMetaObject::invokeMethod(
            this, [this] { QTimer::singleShot(SHORTEST_REFRESH, this, [this] { show_variables(); }); },
            Qt::QueuedConnection);
}

void MainWindow::show_variables()
{
    variables_changed_ = false;
    guarded([this] {
        variable_model_.update_data();
        if (command_tree_view_model_)
            command_tree_view_model_->forget_info();
    });
}

void MainWindow::process_exception(std::exception_ptr failure)
{
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        get_editor_logger("main").exception("Exception occurred", error);
        questions().ask(this, {.title = "Tarvik",
                               .text = error.what(),
                               .buttons = QMessageBox::Ok,
                               .icon = QMessageBox::Critical});
    }
}
