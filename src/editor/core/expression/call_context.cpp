/*
 * Finds the call around the cursor from the text before it: the last parenthesis still open, the
 * name in front of it and the commas behind it.
 */
#include "editor/core/expression/call_context.h"

#include <QRegularExpression>

namespace tarvik::editor {

namespace {

qsizetype innermost_open_parenthesis(const QString& text)
{
    // Parentheses closed further right, each of which cancels one that opens: in "f(g(1), " the
    // one of g is passed over.
    int closed = 0;
    for (qsizetype i = text.size() - 1; i >= 0; --i)
        if (text[i] == ')')
            ++closed;
        else if (text[i] == '(' && closed-- == 0)
            return i;
    return -1;
}

int commas_outside_of_brackets(QStringView text)
{
    // Commas in nested brackets don't count: "[1, 2], 3" has one. A stray closing bracket can't
    // push the depth below 0.
    int commas = 0, depth = 0;
    for (QChar letter : text)
        if (QStringView(u"([{").contains(letter))
            ++depth;
        else if (QStringView(u")]}").contains(letter))
            depth = std::max(0, depth - 1);
        else if (letter == ',' && depth == 0)
            ++commas;
    return commas;
}

}

std::optional<CallContext> current_call(const QString& before)
{
    const qsizetype open = innermost_open_parenthesis(before);
    if (open < 0)
        return {};
    static const QRegularExpression name("(\\w*)\\s*$", QRegularExpression::UseUnicodePropertiesOption);
    return CallContext{.function = name.match(before.left(open)).captured(1),
                       .argument = commas_outside_of_brackets(QStringView(before).sliced(open + 1))};
}

}
