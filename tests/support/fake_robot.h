#pragma once

#include "support/fake_runner_manager.h"
#include "support/fake_time.h"
#include "support/search_world.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/robot/robots.h"

namespace tarvik {

inline std::shared_ptr<const TarvikConfig> offline_config()
{
    auto config = std::make_shared<TarvikConfig>();
    config->cache.enabled = false;
    return config;
}

// The services of a robot over a fake device. What an action sends is in `device().calls`; sleeps take no
// time.
//
//   FakeServices services;
//   MouseRelease{.wait = 2}(services);
//
class FakeServices : public ServiceFactory
{
public:
    explicit FakeServices(std::vector<Screen> screens = {Scene().screen()},
                          DeviceSpecs specs = DesktopDeviceSpecs{},
                          std::shared_ptr<BaseStreamingManager> streaming_manager = {})
        : ServiceFactory(std::make_shared<FakeRunnerManager>(std::move(screens), std::move(specs), "fake-1",
                                                             std::move(streaming_manager)),
                         GlobalContext::create(offline_config(), {.register_at_exit_close = false}))
    {
    }
    ~FakeServices() override { global_context()->close(); }

    // Makes the scene the robot's screen and lays the answer of recognition ready.
    Screen show(const Scene& scene)
    {
        Screen screen = know(scene);
        device().screens = {screen};
        return screen;
    }
    Screen know(const Scene& scene) // for a screen that comes later
    {
        return know(scene, scene.screen());
    }
    Screen know(const Scene& scene, const Screen& screen) // for one that looks different, with a mask
    {
        recognition_service()->state()->store(screen.sha1(), {true, true, scene.words, scene.elements});
        return screen;
    }

    std::shared_ptr<CloudClient> cloud_client() override // there is none
    {
        return std::make_shared<CloudClient>(
            CloudClientOptions{"http://127.0.0.1:1", "nobody", "nothing", folder_.path()});
    }

    FakeRunnerManager& manager() { return static_cast<FakeRunnerManager&>(*runner_manager()); }
    FakeDevice& device() { return manager().device; }

    FakeTime time;

private:
    TemporaryFolder folder_;
};

template <class Robot = DesktopRobot>
struct FakeRobot
{
    std::shared_ptr<FakeServices> services = std::make_shared<FakeServices>();
    std::shared_ptr<Robot> robot = std::make_shared<Robot>(services);

    Robot* operator->() const { return robot.get(); }
    Robot& operator*() const { return *robot; }
    FakeDevice& device() const { return services->device(); }

    // As a script does it:  robot.call("scroll_up", {3}, {{"wait", false}})
    Value call(std::string_view method, const ValueList& positional = {}, const ValueMap& named = {}) const
    {
        return (*robot_class(type_name(typeid(Robot))).method(method))(*robot, positional, named);
    }
};

}
