#pragma once

#include "editor/core/values/parameter_value.h"

#include <QWidget>

namespace tarvik::editor {

// Edits the value of one parameter.
class IValueWidget : public QWidget
{
public:
    using QWidget::QWidget;

    virtual void set_value(const ParameterValue& value) = 0;
    // What was set comes back as it was unless the user changes something: it may hold more than can be
    // shown. Throws where a secret can't be kept.
    virtual ParameterValue get_value() const = 0;

    // Whether it brings its label and takes a whole row. The others stand behind a label.
    virtual bool has_label() const { return false; }
};

inline bool grows(const QWidget& widget) // with the page, as a large text does
{
    return widget.sizePolicy().verticalPolicy() & QSizePolicy::ExpandFlag;
}

}
