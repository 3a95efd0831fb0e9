/*
 * Checks that what a search found on one run is found again by a later run through the cache
 * folder alone. The first services object gets its recognition from a hand-filled state, the later
 * ones start with nothing but the folder, and a search the cache can't answer throws because no
 * cloud answers.
 */
#include "support/fake_robot.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/recognition/recognition_service.h"

#include <gtest/gtest.h>

namespace tarvik {

namespace {

// A robot with a cache, whose cloud cannot be reached.
class CachedServices : public ServiceFactory
{
public:
    // The config helper is static because it runs for the base class, before folder_ exists.
    CachedServices(const Screen& screen, const std::filesystem::path& folder,
                   RecognitionModel model = RecognitionModel::STABLE)
        : ServiceFactory(std::make_shared<FakeRunnerManager>(std::vector{screen}),
                         GlobalContext::create(config(folder, model), {.register_at_exit_close = false})),
          folder_(folder)
    {
    }
    ~CachedServices() override
    {
        // The services close before the context they were built on. With register_at_exit_close
        // off, closing the context is left to this destructor.
        close();
        global_context()->close();
    }

    std::shared_ptr<CloudClient> cloud_client() override
    {
        return std::make_shared<CloudClient>(
            CloudClientOptions{"http://127.0.0.1:1", "nobody", "nothing", folder_});
    }

private:
    static std::shared_ptr<const TarvikConfig> config(const std::filesystem::path& folder,
                                                      RecognitionModel model)
    {
        auto config = std::make_shared<TarvikConfig>();
        config->vision_server.ocr_model = model;
        config->cache.folder = folder;
        return config;
    }

    const std::filesystem::path folder_;
};

TEST(RobotCache, spares_the_next_run_the_recognition)
{
    FakeTime time;
    TemporaryFolder folder;
    Scene scene;
    scene.button(100, 50, "Save").text(300, 200, "Name");
    Screen screen = scene.screen();
    auto find = [&](ServiceFactory& services, const SearchTarget& target) {
        return services.search_object_service()->process_search_object(screen, target);
    };

    std::vector<BoundBox> found;
    {
        // The block ends the first run, so its services are closed before the next ones open the
        // same folder.
        CachedServices services(screen, folder.path());
        // Stored under the hash of the screen, so the first search needs no cloud.
        services.recognition_service()->state()->store(screen.sha1(),
                                                       {true, true, scene.words, scene.elements});
        found = find(services, Button("Save"));
        ASSERT_EQ(found.size(), 1);
    }
    CachedServices later(screen, folder.path());
    EXPECT_EQ(find(later, Button("Save")), found);
    EXPECT_EQ(later.metrics_storage()->cache_found, 1);
    // The scene has no such button, so no earlier result can help and the search fails at the
    // cloud.
    EXPECT_ANY_THROW(find(later, Button("Open")));
    // Screen, folder and target are the same as before. Only the model differs, so a result must
    // not be shared between models.
    CachedServices with_other_model(screen, folder.path(), RecognitionModel::LATEST);
    EXPECT_ANY_THROW(find(with_other_model, Button("Save")));
}

}

}
