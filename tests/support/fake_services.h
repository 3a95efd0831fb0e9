#pragma once

#include "support/fake_runner_manager.h"
#include "support/fake_time.h"
#include "support/scene.h"
#include "support/temporary_folder.h"
#include "tarvik/cache/cache_service.h"
#include "tarvik/cloud/cloud_client.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/lookup/lookup_service.h"
#include "tarvik/recognition/recognition_service.h"
#include "tarvik/robot/service_factory.h"

namespace tarvik {

inline std::shared_ptr<const TarvikConfig> offline_config()
{
    auto config = std::make_shared<TarvikConfig>();
    config->cache.enabled = false;
    config->vision_server.max_cache = 100; // screens that a test lays ready
    return config;
}

// The services of a robot over a fake device. What an action sends is in `device().calls`; sleeps take no
// time.
//
//   FakeServices services;
//   Screen screen = services.show(Scene().button(100, 50, "Save"));
//   services.search_object_service()->process_search_object(screen, Button("Save"));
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
                         GlobalContext::create(offline_config(), {.register_at_exit_close = false}), options)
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

    std::shared_ptr<CloudClient> cloud_client() override { return cloud; }
    std::shared_ptr<BaseCacheService> cache_service() override { return cache; }

    FakeRunnerManager& manager() { return static_cast<FakeRunnerManager&>(*runner_manager()); }
    FakeDevice& device() { return manager().device; }

    FakeTime time;
    UserConfig options;
    TemporaryFolder folder;
    // There is no cloud. A test may put in others before the first search.
    std::shared_ptr<CloudClient> cloud = std::make_shared<CloudClient>(
        CloudClientOptions{"http://127.0.0.1:1", "nobody", "nothing", folder.path()});
    std::shared_ptr<BaseCacheService> cache = std::make_shared<NullCacheService>("fake-1");
};

}
