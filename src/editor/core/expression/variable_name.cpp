/*
 * Checks a name against Python's keywords and a pattern of plain ASCII letters, digits and
 * underscores.
 */
#include "editor/core/expression/variable_name.h"

#include <QRegularExpression>
#include <QSet>

namespace tarvik::editor {

bool is_variable_name(const QString& name)
{
    // clang-format off
    static const QSet<QString> keywords = {
        "False", "None", "True", "and", "as", "assert", "async", "await", "break", "class", "continue", "def", "del",
        "elif", "else", "except", "finally", "for", "from", "global", "if", "import", "in", "is", "lambda", "nonlocal",
        "not", "or", "pass", "raise", "return", "try", "while", "with", "yield",
    };
    // clang-format on
    static const QRegularExpression pattern("\\A[A-Za-z_][A-Za-z0-9_]*\\z");
    // The pattern ends in \z because $ would also accept a line break at the end. Words that
    // Python reserves only in places, such as "match", pass.
    return pattern.match(name).hasMatch() && !keywords.contains(name);
}

}
