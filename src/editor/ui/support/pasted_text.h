#pragma once

#include <QString>

class QLineEdit;

// A cell that was copied in a spreadsheet ends with a line break. In a text to type that would be the key
// Enter, which nobody sees and nobody wants.
namespace tarvik::editor {

QString without_last_breaks(QString text);

// In a field that shows no lines, a blank stands for the other breaks of a pasted text too.
void keep_pasted_text_in_one_line(QLineEdit* line);

}
