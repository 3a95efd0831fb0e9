#pragma once

#include "ui_variables_widget.h"

#include <QWidget>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/variables/variable_model.h"
#endif

// The variables of a run, with a line that sets one.
class VariableWidget : public QWidget, public Ui_VariableWidget
{
    Q_OBJECT

public:
    explicit VariableWidget(QWidget* parent = nullptr);

    void set_model(tarvik::editor::VariableModel* model);
    void set_read_only(bool is_read_only);

Q_SIGNALS:
    void clear_variables();
    void clear_triggered(const QString& name);
    void loop_over_requested(const QString& path); // a block that does so shall be added
    void set_variable_signal(const QString& path, const tarvik::editor::PyRef& value);
};
