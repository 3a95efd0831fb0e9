#pragma once

#include "editor/core/values/parameter.h"

#include <QWidget>

class QToolButton;

namespace tarvik::editor {

// The label in front of a field. All of a page end in one column, however deep their forms are nested, so
// that the fields stand below each other.
class FieldLabel : public QWidget
{
public:
    static constexpr int INDENTATION = 20; // of each level; a button that folds the row fits in

    // Without a text it only keeps the place.
    FieldLabel(const QString& text, const QString& tool_tip, int level,
               QToolButton* folding_button = nullptr);
    FieldLabel(const Parameter& parameter, int level, QToolButton* folding_button = nullptr);
};

int field_height(); // of one line, with which the label stands level
// Wraps long lines, and shows as text what is no markup of ours.
QString tool_tip_text(const std::string& text);

}
