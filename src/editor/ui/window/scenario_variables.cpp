#include "editor/ui/window/scenario_variables.h"

#include "editor/core/values/secret_store.h"
#include "editor/ui/support/guarded.h"
#include "tarvik/base/date_time.h"

#include <QTimer>

namespace tarvik::editor {

namespace {

constexpr int SHORTEST_PAUSE = 100; // ms between two looks at the variables

}

ScenarioVariables::ScenarioVariables()
{
    // A run may change thousands of them in a second, each on its own thread.
    on(&all_, &VariableDict::data_changed, this, &ScenarioVariables::announce, Qt::DirectConnection);
}

void ScenarioVariables::reset()
{
    mapping().attribute("clear").call();
    mapping().attribute("update").call(
        {PyRef::imported("tarvik_editor.support", "generate_default_variables").call()});
    set_test(is_test_);
    add_secrets();
}

void ScenarioVariables::add_secrets()
{
    for (const std::string& key : secrets_)
        mapping().set_item(Value(key), vault_variable(key, [key] { return needed_secret(key); }));
}

void ScenarioVariables::set_secrets(std::vector<std::string> keys)
{
    for (const std::string& key : std::exchange(secrets_, std::move(keys)))
        if (std::ranges::find(secrets_, key) == secrets_.end())
            remove(key);
    add_secrets(); // alone: a run may be under way
}

void ScenarioVariables::set_test(bool is_test)
{
    is_test_ = is_test;
    mapping().set_item(Value("TARVIK_DEBUG"), Value(is_test));
}

void ScenarioVariables::clear_notifications()
{
    mapping().set_item(Value("TARVIK_NOTIFICATIONS"), Value(ValueList()));
    mapping().set_item(Value("TARVIK_REPORT_START_TIME"), Value(DateTime::now_local()));
}

void ScenarioVariables::set(const std::string& path, const PyRef& value)
{
    set_by_path(mapping(), path, value);
    announce(); // what is inside a value changes without a word
}

void ScenarioVariables::remove(const std::string& name)
{
    mapping().attribute("pop").call({Value(name), PyRef()});
}

// Called by any thread.
void ScenarioVariables::announce()
{
    if (is_announced_.exchange(true))
        return;
    const auto tell = [this] {
        is_announced_ = false;
        Q_EMIT changed();
    };
    QMetaObject::invokeMethod(
        this, [this, tell] { QTimer::singleShot(SHORTEST_PAUSE, this, tell); }, Qt::QueuedConnection);
}

}

#include "moc_scenario_variables.cpp"
