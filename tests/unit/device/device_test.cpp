/*
 * Checks how a device answers when asked for an action its class does not implement, and how the
 * factory finds a maker for given specs. Both parts use the same small device. Registrations
 * outlast the call that makes them, so the order of registering and building matters.
 */
#include "tarvik/device/factory.h"

#include "tarvik/device/keyboard.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

class HalfADevice : public BaseDevice
{
public:
    using BaseDevice::BaseDevice;

    KeyChain released;
    // Gathers the released keys in one chain, so that they can be counted afterwards.
    void key_up(const KeyChain& key) override { released += key; }

protected:
    std::vector<BaseKey> supported_modifier_keys() const override
    {
        return WebKeyboard().supported_modifier_keys();
    }
};

// Only Error and what derives from it is caught; another exception escapes and fails the test.
std::string message_of(const auto& attempt)
{
    try {
        attempt();
    } catch (const Error& error) {
        return error_name(error) + ": " + error.what();
    }
    return "no error";
}

TEST(Device, RefusesWhatItsDriverDoesNotOffer)
{
    HalfADevice device("r");
    EXPECT_EQ(message_of([&] { device.switch_tab(1); }),
              "NotImplementedError: HalfADevice does not offer `switch_tab`.");
    device.close();
    device.reset_modifier_keys();
    // Six is the number of modifier keys of WebKeyboard, which the device passes on as its own.
    EXPECT_EQ(device.released.size(), 6u);
}

TEST(DeviceFactory, BuildsWhatTheSpecsName)
{
    EXPECT_EQ(message_of([] { get_device("r", StaticSpecs{}); }),
              "ValueError: Device with name 'DeviceConstants.STATIC' was not found!");

    register_device(DeviceConstants::REMOTE_WEB,
                    [](const std::string& robot_id, const DeviceSpecs&, const RunFolder&) {
                        return std::make_unique<HalfADevice>(robot_id);
                    });
    EXPECT_EQ(get_device("web-7", RemoteWebDeviceSpecs{})->robot_id(), "web-7");
    // A second registration under the same constant takes the place of the first, so the device
    // built above can no longer be had.
    register_device(DeviceConstants::REMOTE_WEB, get_null_device("[RemoteWeb Robot] nothing there"));
    EXPECT_EQ(message_of([] { get_device("r", RemoteWebDeviceSpecs{}); }),
              "ImportError: [RemoteWeb Robot] nothing there");
}

}
}
