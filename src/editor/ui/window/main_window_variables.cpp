#include "editor/core/blocks/families.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/secret_store.h"
#include "editor/ui/dialogs/report_preview_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/environment_toggle.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

namespace {

constexpr int SHORTEST_REFRESH = 100; // ms between two looks at the variables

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

void MainWindow::clear_notifications()
{
    variable_data_.mapping().set_item(Value("TARVIK_NOTIFICATIONS"), Value(ValueList()));
    variable_data_.mapping().set_item(Value("TARVIK_REPORT_START_TIME"), Value(DateTime::now_local()));
}

void MainWindow::preview_report()
{
    ReportPreviewDialog(variable_data_.mapping(), T("MainWindow", "Tarvik Editor Report"), this).exec();
}

void MainWindow::set_variable(const QString& path, const PyRef& value)
{
    try {
        set_by_path(variable_data_.mapping(), path.toStdString(), value);
        announce_variables(); // what is inside a value changes without a word
    } catch (const std::exception& error) {
        variables_widget->set_status_error(QString::fromUtf8(error.what()));
    }
}

void MainWindow::delete_variable(const QString& name)
{
    variable_data_.mapping().attribute("pop").call({Value(name.toStdString()), PyRef()});
}

// Opens a new block that does so.
void MainWindow::loop_over(const QString& path)
{
    on_action_event(CreateEventData{.action_class = &for_each_block(), .preconfigure = [path](Block& block) {
                                        block.set("iterable", wrap_value(path.toStdString()));
                                    }});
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
    guarded([this] { variable_model_.update_data(); });
    reading_notifications_.run([variables = variable_data_.mapping()] { return notifications_in(variables); },
                               [this](std::vector<Notification> found) {
                                   notification_list->update_notifications(std::move(found));
                               });
}

}
