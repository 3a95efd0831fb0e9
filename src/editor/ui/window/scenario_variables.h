#pragma once

#include "editor/core/python/variables.h"

#include <QObject>

#include <atomic>
#include <string>
#include <vector>

namespace tarvik::editor {

// The variables that runs work with and the window shows. A scenario finds some at its start: those that
// every script has, and one for each secret of the open project.
class ScenarioVariables final : public QObject
{
    Q_OBJECT

public:
    ScenarioVariables();

    VariableDict& all() { return all_; }
    const PyRef& mapping() const { return all_.mapping(); }

    void reset(); // to those of a start
    void set_secrets(std::vector<std::string> keys);
    void set_test(bool is_test); // whether runs may do what has consequences
    void clear_notifications();

    void set(const std::string& path, const PyRef& value); // throws when there is no such place
    void remove(const std::string& name);

Q_SIGNALS:
    void changed(); // a moment ago, however often

private:
    void add_secrets();
    void announce();

    VariableDict all_;
    std::vector<std::string> secrets_;
    bool is_test_ = true;
    std::atomic<bool> is_announced_ = false; // and not told yet
};

}
