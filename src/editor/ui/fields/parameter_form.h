#pragma once

#include "editor/core/values/parameter_value.h"
#include "editor/ui/fields/parameter_widget_context.h"
#include "editor/ui/fields/value_widget.h"

#include <QBoxLayout>

namespace tarvik::editor {

// One field for each parameter, with its label. Those of a group are shown while the context says so.
class ParameterForm : public QWidget
{
public:
    ParameterForm(const ParameterTable& parameters, ParameterWidgetContext& context, int level = 0,
                  QBoxLayout::Direction direction = QBoxLayout::TopToBottom);

    // One that is not set leaves its field alone.
    void set_values(const ParameterValues& values);
    // The same values with what the user changed.
    ParameterValues get_values(ParameterValues values) const;

    IValueWidget* field(std::string_view name) const; // null when there is none
    void focus_first();                               // of those that the user can reach

private:
    struct Row
    {
        std::string name, group;
        QWidget* whole;
        IValueWidget* field;
    };
    std::vector<Row> rows_;
};

}
