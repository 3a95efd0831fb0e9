#pragma once

#include "editor/core/python/variables.h"
#include "editor/ui/support/background.h"

#include <QObject>

#include <atomic>
#include <string>
#include <vector>

namespace tarvik::editor {

// The variables that runs work with and the window shows. A scenario finds some at its start: those that
// every script has, and one for each secret of the open project. They are changed in the background, in the
// order of the calls, since a script may keep the interpreter's lock for long.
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

    void set(const std::string& path, const PyRef& value);
    void remove(const std::string& name);

    // Waits until what was called so far is done. For the thread of a run.
    std::function<void()> settling() const;

Q_SIGNALS:
    void changed();                   // a moment ago, however often
    void refused(const QString& why); // a change, as there is no such place

private:
    struct Changes;

    void later(std::function<void(const PyRef& variables)> change);
    void announce();

    VariableDict all_;
    std::vector<std::string> secrets_;
    bool is_test_ = true;
    const std::shared_ptr<Changes> changes_;
    Background changing_{this};
    std::atomic<bool> is_announced_ = false; // and not told yet
};

}
