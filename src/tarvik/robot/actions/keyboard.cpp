#include "tarvik/robot/actions/keyboard.h"

#include "tarvik/base/host.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

void check_single(const KeyChain& key)
{
    if (key.size() != 1)
        throw ValueError(fmt::format("Input 'key={}' contains too many or no key", key.text()));
}

template <class Action>
void send_key(const Action& action, const char* name, void (BaseDevice::*send)(const KeyChain&),
              const TarvikLoggerAdapter& logger, ServiceFactory& services)
{
    auto image_collector = services.image_collector_service();
    DynamicWaitContext waiting(image_collector, action.skip_waiting, action.wait);
    const KeyChain& key = action.key;
    logger.info(fmt::format("-> {} '{}' {}", name, key.text(), waiting.text_form()));
    logger.info(fmt::format("{} '{}'", name, key.text()), {.image = image_collector->get_current_screen()});
    waiting.after([&] { ((*services.device_service()).*send)(key); });
}

}

void KeyboardKeyPress::check() const
{
    check_single(key);
}
void KeyboardKeyDown::check() const
{
    check_single(key);
}
void KeyboardKeyUp::check() const
{
    check_single(key);
}

void KeyboardKeyPress::execute(ServiceFactory& services) const
{
    send_key(*this, "key_press", &BaseDevice::press_key, logger(), services);
}

void KeyboardKeyDown::execute(ServiceFactory& services) const
{
    send_key(*this, "key_down", &BaseDevice::key_down, logger(), services);
}

void KeyboardKeyUp::execute(ServiceFactory& services) const
{
    send_key(*this, "key_up", &BaseDevice::key_up, logger(), services);
}

TARVIK_PLAIN_RECORD(KeyboardKeyPress, key, skip_waiting, wait)
TARVIK_PLAIN_RECORD(KeyboardKeyDown, key, skip_waiting, wait)
TARVIK_PLAIN_RECORD(KeyboardKeyUp, key, skip_waiting, wait)

void KeyboardKeyShortcut::check() const
{
    if (std::ranges::all_of(keys, [](const KeyChain& key) { return key.size() == 0; }))
        throw RuntimeError("Input shortcut-keys are empty. At least one key must be set");
}

void KeyboardKeyShortcut::execute(ServiceFactory& services) const
{
    if (keys.size() > 1)
        warn_deprecated("Passing several keys into key_shortcut is deprecated and will be removed in future "
                        "version. Please call instead key in a chained way e.g. "
                        "'tarvik.key.LEFT_CONTROL.F4'");
    KeyChain shortcut;
    for (const KeyChain& key : keys)
        shortcut += key;

    auto device = services.device_service();
    logger().info("-> Reset modifier keys");
    device->reset_modifier_keys();

    auto image_collector = services.image_collector_service();
    DynamicWaitContext waiting(image_collector, skip_waiting, wait);
    logger().info(fmt::format("-> key_shortcut '{}' {}", shortcut.text(), waiting.text_form()));
    logger().info(fmt::format("key_shortcut '{}'", shortcut.text()),
                  {.image = image_collector->get_current_screen()});
    waiting.after([&] { device->hot_key(shortcut); });
}

TARVIK_PLAIN_RECORD(KeyboardKeyShortcut, keys, skip_waiting, wait)

}
