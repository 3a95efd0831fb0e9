#pragma once

#include "editor/core/expression/catalogue.h"

#include <QRegularExpression>

// Expressions have two faces. Users see and type "Hello $name": plain words need no quotes, a variable has a
// dollar sign. Blocks keep what scripts say, 'Hello ' + name.
namespace tarvik::editor {

// Every text has a script, but not every script is valid: that shows when it is evaluated.
QString to_python(const QString& text);
QString to_display(const QString& script);

// The colours of what users see; the later rule counts where two match.
struct HighlightRule
{
    QRegularExpression pattern;
    HighlightColors color;
};
const std::vector<HighlightRule>& get_highlight_rules();

}
