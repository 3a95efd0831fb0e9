#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>

namespace tarvik {

class Logger;

// A setting of the runtime that was switched and can be switched back: a mask, a working area, a display...
// Dropping the object changes nothing. Only `clean`, or the end of a SettingScope, undoes the change, once.
// Make one with make_setting.
class BaseContextSetter
{
public:
    virtual ~BaseContextSetter() = default;

    void clean();

    // The start and end of a scope. Entering applies the setting again, leaving cleans.
    void enter();
    void leave();

protected:
    virtual void _setup() = 0; // may run again on a setting that is in force, and then changes nothing
    virtual void _cleanup() = 0;
    virtual std::string class_name() const;
    Logger& logger() const; // tarvik.common.<class name>

private:
    template <class T, class... Arguments>
    friend std::shared_ptr<T> make_setting(Arguments&&... arguments);

    bool cleaned_ = false;
};

// Constructs the setting and puts it in force.
template <class T, class... Arguments>
std::shared_ptr<T> make_setting(Arguments&&... arguments)
{
    auto setting = std::make_shared<T>(std::forward<Arguments>(arguments)...);
    static_cast<BaseContextSetter&>(*setting)._setup();
    return setting;
}

// A setting out of what puts it in force and what undoes it. Its logger has the name.
std::shared_ptr<BaseContextSetter> make_setting(std::string name, std::function<void()> apply,
                                                std::function<void()> undo);

// Undoes a setting at the end of a block:  SettingScope masked(robot.set_mask(mask));
// A failure to undo it is logged there; call `clean` before to have it thrown.
class [[nodiscard]] SettingScope
{
public:
    explicit SettingScope(std::shared_ptr<BaseContextSetter> setting);
    ~SettingScope();
    SettingScope(const SettingScope&) = delete;
    SettingScope& operator=(const SettingScope&) = delete;

private:
    std::shared_ptr<BaseContextSetter> setting_;
};

}
