#pragma once

#include "editor/core/expression/catalogue.h"

#include <QRegularExpression>

// Expressions have two faces. Users see and type "Hello $name" or "$total * 2": plain words need no quotes, a
// variable has a dollar sign. Blocks keep what scripts say, sentence('Hello ', name) and total * 2.
namespace tarvik::editor {

// Every text has a script, which turns back into the same text, letter for letter; only blanks around code
// are lost. Not every script is valid: that shows when it is evaluated.
QString to_python(const QString& text);
QString to_display(const QString& script);

// Whether what is typed is a text, with values in it or not, and no code.
bool is_text(const QString& text);

// The colours of what users see; the later rule counts where two match.
struct HighlightRule
{
    QRegularExpression pattern;
    HighlightColors color;
};
const std::vector<HighlightRule>& get_highlight_rules();

}
