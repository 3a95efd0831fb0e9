/*
 * Applies and undoes switchable settings through two hooks, with a debug line at the start and end
 * of a scope. SettingScope calls enter and leave, leave ends in clean, and clean runs the undo
 * hook until it has succeeded once.
 */
#include "tarvik/logging/scoped_setting.h"

#include "tarvik/base/type_name.h"
#include "tarvik/logging/logger.h"

#include <fmt/format.h>

namespace tarvik {

void BaseContextSetter::clean()
{
    if (cleaned_)
        return;
    _cleanup();
    // Set only after _cleanup has returned, so when that throws, a later call tries again.
    cleaned_ = true;
}

void BaseContextSetter::enter()
{
    logger().debug(fmt::format("Entering {} {}", class_name(), fmt::ptr(this)));
    _setup();
}

void BaseContextSetter::leave()
{
    logger().debug(fmt::format("Leaving {} {}", class_name(), fmt::ptr(this)));
    clean();
}

std::string BaseContextSetter::class_name() const
{
    return type_name(typeid(*this));
}

Logger& BaseContextSetter::logger() const
{
    return get_logger("common." + class_name());
}

namespace {

class FunctionSetting final : public BaseContextSetter
{
public:
    FunctionSetting(std::string name, std::function<void()> apply, std::function<void()> undo)
        : name_(std::move(name)), apply_(std::move(apply)), undo_(std::move(undo))
    {
    }

protected:
    void _setup() override { apply_(); }
    void _cleanup() override { undo_(); }
    std::string class_name() const override { return name_; }

private:
    const std::string name_;
    const std::function<void()> apply_, undo_;
};

}

std::shared_ptr<BaseContextSetter> make_setting(std::string name, std::function<void()> apply,
                                                std::function<void()> undo)
{
    // The explicit type selects the template, which runs apply at once; a plain call would come
    // back to this function.
    return make_setting<FunctionSetting>(std::move(name), std::move(apply), std::move(undo));
}

SettingScope::SettingScope(std::shared_ptr<BaseContextSetter> setting) : setting_(std::move(setting))
{
    setting_->enter();
}

SettingScope::~SettingScope()
{
    // An exception that leaves this destructor would end the process.
    try {
        setting_->leave();
    } catch (const std::exception& error) {
        get_logger("common").exception("A setting could not be undone", error);
    }
}

}
