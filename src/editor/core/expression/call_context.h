#pragma once

#include <QString>

#include <optional>

namespace tarvik::editor {

// The call inside of whose brackets the cursor stands. Quotes are not looked at.
struct CallContext
{
    QString function; // without its module; empty for "(1 + 2)"
    int argument = 0; // the one being typed
};
std::optional<CallContext> current_call(const QString& before);

}
