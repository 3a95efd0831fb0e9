#include "editor/ui/window/scenario_variables.h"

#include "editor/core/python/background_threads.h"
#include "editor/core/values/secret_store.h"
#include "editor/ui/support/guarded.h"
#include "tarvik/base/date_time.h"
#include "tarvik/base/sleep.h"

#include <QTimer>

#include <deque>
#include <mutex>

namespace tarvik::editor {

namespace {

constexpr int SHORTEST_PAUSE = 100; // ms between two looks at the variables

void add_secrets(const PyRef& variables, const std::vector<std::string>& keys)
{
    for (const std::string& key : keys)
        variables.set_item(Value(key), vault_variable(key, [key] { return needed_secret(key); }));
}

}

// One thread works them off, as long as there are any.
struct ScenarioVariables::Changes
{
    std::mutex mutex;
    std::deque<std::function<void()>> waiting; // the first one is being made

    bool are_made()
    {
        std::lock_guard lock(mutex);
        return waiting.empty();
    }
    void make_all()
    {
        std::unique_lock lock(mutex);
        while (!waiting.empty()) {
            const std::function<void()> change = waiting.front();
            lock.unlock();
            change();
            lock.lock();
            waiting.pop_front();
        }
    }
};

ScenarioVariables::ScenarioVariables() : changes_(std::make_shared<Changes>())
{
    // A run may change thousands of them in a second, each on its own thread.
    on(&all_, &VariableDict::data_changed, this, &ScenarioVariables::announce, Qt::DirectConnection);
}

void ScenarioVariables::later(std::function<void(const PyRef& variables)> change)
{
    const auto refuse = changing_.telling<QString>([this](const QString& why) { Q_EMIT refused(why); });
    std::lock_guard lock(changes_->mutex);
    changes_->waiting.push_back([change = std::move(change), variables = mapping(), refuse] {
        try {
            change(variables);
        } catch (const std::exception& error) {
            refuse(QString::fromUtf8(error.what()));
        }
    });
    if (changes_->waiting.size() == 1)
        background_threads().start([changes = changes_] { changes->make_all(); });
}

std::function<void()> ScenarioVariables::settling() const
{
    return [changes = changes_] {
        while (!changes->are_made())
            tarvik_sleep(0.01);
    };
}

void ScenarioVariables::reset()
{
    later([secrets = secrets_, is_test = is_test_](const PyRef& variables) {
        variables.attribute("clear").call();
        variables.attribute("update").call(
            {PyRef::imported("tarvik_editor.support", "generate_default_variables").call()});
        variables.set_item(Value("TARVIK_DEBUG"), Value(is_test));
        add_secrets(variables, secrets);
    });
}

void ScenarioVariables::set_secrets(std::vector<std::string> keys)
{
    for (const std::string& key : std::exchange(secrets_, std::move(keys)))
        if (std::ranges::find(secrets_, key) == secrets_.end())
            remove(key);
    // Alone: a run may be under way.
    later([secrets = secrets_](const PyRef& variables) { add_secrets(variables, secrets); });
}

void ScenarioVariables::set_test(bool is_test)
{
    is_test_ = is_test;
    set("TARVIK_DEBUG", Value(is_test));
}

void ScenarioVariables::clear_notifications()
{
    set("TARVIK_NOTIFICATIONS", Value(ValueList()));
    set("TARVIK_REPORT_START_TIME", Value(DateTime::now_local()));
}

void ScenarioVariables::set(const std::string& path, const PyRef& value)
{
    later([path, value](const PyRef& variables) {
        set_by_path(variables, path, value);
        variables.attribute("changed").call(); // what is inside a value changes without a word
    });
}

void ScenarioVariables::remove(const std::string& name)
{
    later([name](const PyRef& variables) { variables.attribute("pop").call({Value(name), PyRef()}); });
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
