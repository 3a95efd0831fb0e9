#pragma once

#include "editor/core/python/reference.h"

#include <QString>

#include <functional>
#include <optional>

namespace tarvik::editor {

// What the text of an expression input is worth.
struct ExpressionResult
{
    bool success = false;
    std::optional<PyRef> value; // nothing where finding out could change something
    QString error;
    bool is_secret = false; // a secret was read for it, so neither value nor error may be shown
};

// Makes out of the value what users see of it, such as a date in their own format. Called in the background.
using OutputWrapper = std::function<PyRef(const PyRef& value)>;

// A result with what the status line tells of it.
struct ExpressionCheck
{
    ExpressionResult result;
    QString type, text; // of the value as users see it
    QString wrapper_error;
};

// Waits for Python, so it is for the background. The script is that of the text; without variables there are
// none.
ExpressionCheck check_expression(const QString& text, const QString& script,
                                 const std::optional<PyRef>& variables, const OutputWrapper& wrapper);

}
