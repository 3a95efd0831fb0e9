/*
 * Opens the settings dialog and carries changed settings over to the window's look.
 * on_config_change reads a bit mask and calls apply_theme when the theme bit is set; apply_theme
 * sets the color scheme, marks the matching menu action and ends with the button styles, so a
 * theme change refreshes those too. The icons of actions, tabs and the empty robot view are given
 * separately, by set_up_icons.
 */
#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/assistant/scenario_prompt_widget.h"
#include "editor/ui/diagram/diagram_view_widget.h"
#include "editor/ui/dialogs/settings_window.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/widgets/button_style.h"
#include "editor/ui/window/main_window.h"

#include <QToolButton>

namespace tarvik::editor {

namespace {

// A widget with this dynamic property set to true keeps its own button style. Where the property
// was not set, toBool() on the empty variant gives false, so the widget follows the settings.
constexpr const char* OWN_STYLE = "static_toolbutton_style";

}

// The runtime reads its settings when the editor starts, and only then.
void MainWindow::show_edit_configuration_dialog()
{
    SettingsWindow settings(config_, languages_, this);
    settings.exec();
    // A bit test, since status() may carry other changes as well. Without the restart bit there is
    // nothing to tell and the window stays open.
    if (!(settings.status() & changes::RESTART_REQUIRED))
        return;
    tell(this, T("MainWindow", "Restart required"),
         T("MainWindow", "Application needs to restart to apply new configuration. "
                         "Please restart the application"),
         QMessageBox::Information);
    close(); // which asks for unsaved changes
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
    // The theme is compared as text, because that is what the actions carry in their property.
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
    // Buttons directly on a toolbar are left out: they follow their bar, whose style depends on
    // its orientation and would be overwritten here.
    for (QToolButton* button : findChildren<QToolButton*>())
        if (!qobject_cast<QToolBar*>(button->parent()) && !button->property(OWN_STYLE).toBool() &&
            !button->text().isEmpty()) // such as the arrows beside tabs
            button->setToolButtonStyle(button_style(visibility));
}

void MainWindow::set_up_icons()
{
    apply_themed_icons({{action_create_robot, Rc_IconsPaths::ROBOT_START},
                        {action_close_robot, Rc_IconsPaths::ROBOT_STOP},
                        {action_open_vault, Rc_IconsPaths::LOCK},
                        {action_detect_elements, Rc_IconsPaths::SEARCH},
                        {action_cancel_detection, Rc_IconsPaths::RUBBER},
                        {action_edit_configuration, Rc_IconsPaths::GEAR}});
    if (!QIcon::hasThemeIcon("edit-undo")) // else the desktop's own icons stay
        apply_themed_icons({{action_undo, Rc_IconsPaths::UNDO}, {action_redo, Rc_IconsPaths::REDO}});
    show_icon_of_no_robot();
    action_schedule_enable_toggle->setIcon(
        get_themed_icon(Rc_IconsPaths::TOGGLE_OFF_SOLID, Rc_IconsPaths::TOGGLE_ON_SOLID));
    const std::tuple<QTabWidget*, QWidget*, QLatin1StringView> TABS[] = {
        {main_tab, projects_tab, Rc_IconsPaths::FILE_ZIPPER},
        {main_tab, robot_tab, Rc_IconsPaths::ROBOT_TAB},
        {main_tab, diagram_view_, Rc_IconsPaths::CODE_BLOCK},
        {left_tabs_upper, commands_widget, Rc_IconsPaths::CODE_BLOCK},
        {left_tabs_upper, prompt_tab_, Rc_IconsPaths::AI},
        {left_tabs_upper, all_runs_tab, Rc_IconsPaths::HISTORY2},
        {left_tabs_lower, variables_widget, Rc_IconsPaths::DATA},
        {left_tabs_lower, files_widget, Rc_IconsPaths::FILE},
        {left_tabs_lower, notification_list, Rc_IconsPaths::MESSAGE_SQUARE_LINES_ALT},
    };
    // Pages are looked up by widget, so moving a tab needs no change in the table.
    for (const auto& [tabs, page, icon] : TABS)
        tabs->setTabIcon(tabs->indexOf(page), get_themed_icon(icon));
}

void MainWindow::show_icon_of_no_robot()
{
    // The size is in logical pixels and the ratio makes the picture sharp: a maximum of 64 x 64 at
    // ratio 2 asks for up to 128 x 128 device pixels.
    no_robot_icon->setPixmap(
        get_state_icon(Rc_IconsPaths::ROBOT_START).pixmap(no_robot_icon->maximumSize(), devicePixelRatio()));
}

}
