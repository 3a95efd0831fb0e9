#pragma once

#include "editor/core/values/parameter.h"

#include <QWidget>

class QToolButton;
class QVBoxLayout;

namespace tarvik::editor {

// A row of a form with more below it, which can be folded away. A line in the colour of its level shows how
// far it reaches.
class FoldingSection : public QWidget
{
public:
    // The field may be null.
    FoldingSection(const Parameter& parameter, int level, QWidget* field);

    void set_body(QWidget* body); // ends the one before; null for none

private:
    QWidget* const field_;
    QToolButton* folding_button_;
    QWidget* below_;
    QWidget* body_ = nullptr;
};

}
