#pragma once

#include "ui_variables_widget.h"

#include "editor/ui/variables/variable_model.h"

#include <QWidget>

namespace tarvik::editor {

// The variables of a run, with a line that sets one.
class VariableWidget : public QWidget, public Ui_VariableWidget
{
    Q_OBJECT

public:
    explicit VariableWidget(QWidget* parent = nullptr);

    void set_model(VariableModel* model);
    void set_read_only(bool is_read_only);
    void set_variables(const PyRef& variables); // for the expressions of the line
    void set_status_error(const QString& text); // why a variable could not be set

Q_SIGNALS:
    void clear_variables();
    void clear_triggered(const QString& name);
    void loop_over_requested(const QString& path); // a block that does so shall be added
    void set_variable_signal(const QString& path, const PyRef& value);

protected:
    void changeEvent(QEvent* event) override;

private:
    void refresh_line();

    std::optional<PyRef> variables_;
};

}
