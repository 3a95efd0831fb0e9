/*
 * Builds the search services of one robot around a fake runner manager, with the answers of
 * recognition laid ready. A scene is drawn to a screen, and its boxes go into the recognition
 * state under the hash of that picture, so a search has to be given the very screen that know()
 * returned. By default nothing is cached; MemoryCache can be passed in to test how results are
 * kept and found again.
 */
#pragma once

#include "support/fake_runner_manager.h"
#include "support/temporary_folder.h"
#include "tarvik/lookup/lookup_service.h"
#include "tarvik/record/json.h"
#include "tarvik/runner/image_collector_proxy.h"

#include <map>
#include <opencv2/imgproc.hpp>

namespace tarvik {

// What recognition finds on a screen, and a picture that looks like it.
struct Scene
{
    using enum TarvikCoreElementLabels;

    // A button's caption is found among the words only; its element carries no text.
    std::vector<BoundBox> words, elements;
    UiSize size{1000, 600};

    // Words of 8 x 16 pixels a letter, in one line with ordinary gaps.
    Scene& text(int x, int y, const std::string& line)
    {
        for (const std::string& content : split(line, " ")) {
            // In "Log in" at 0, "Log" reaches from 0 to 24 and "in" from 30 to 46.
            int end = x + 8 * static_cast<int>(content.size());
            BoundBox word(x, y, end, y + 16, TEXT_ELEMENT, 0.9);
            word.text = content;
            word.text_type = "word";
            words.push_back(word);
            x = end + 6;
        }
        return *this;
    }
    Scene& element(TarvikCoreElementLabels label, int x, int y, int width = 200, int height = 30)
    {
        elements.emplace_back(x, y, x + width, y + height, label, 0.9);
        return *this;
    }
    Scene& check_box(int x, int y, bool is_checked)
    {
        element(CHECK_BOX_ELEMENT, x, y, 16, 16);
        // The icon goes to the box that element() has just appended, so the order matters.
        elements.back().icon_info = IconInfo{is_checked ? IconCategory::CHECK : IconCategory::SQUARE, 0.9};
        return *this;
    }
    Scene& button(int x, int y, const std::string& caption)
    {
        // The caption has 7 pixels above and below it: 7 + 16 + 7 = 30. One word of up to 11
        // letters fits in the width, as 10 + 88 = 98.
        return element(BUTTON_ELEMENT, x, y, 100, 30).text(x + 10, y + 7, caption);
    }

    // Only outlines and words are drawn. Labels and icons leave no trace, so a checked and an
    // unchecked box at the same place give the same pixels.
    Screen screen() const
    {
        cv::Mat image(size.height, size.width, CV_8UC3, cv::Scalar(250, 250, 250));
        // The far corner belongs to the drawn outline, while x_max and y_max lie just outside the
        // box.
        for (const BoundBox& box : elements)
            cv::rectangle(image, {box.x_min, box.y_min}, {box.x_max - 1, box.y_max - 1}, {120, 90, 60});
        // The point given to putText is the left end of the baseline, so 3 pixels remain below it
        // for letters such as "g".
        for (const BoundBox& box : words)
            cv::putText(image, box.text, {box.x_min, box.y_max - 3}, cv::FONT_HERSHEY_PLAIN, 0.9,
                        {30, 20, 10});
        return Screen(image);
    }
};

// Keeps results as files do: boxes come back with new identifiers.
class MemoryCache : public BaseCacheService
{
public:
    MemoryCache() : BaseCacheService("fake-1") {}

    // Boxes as JSON by search key. A key with an empty list means that a search found nothing,
    // which differs from a key that is missing.
    std::map<std::string, std::vector<std::string>> entries;

    // The context refers to this cache and must not outlive it.
    CacheContextPtr create_search_context(const Screen& source_image, UIElementType element_type,
                                          const std::optional<BoundBox>& working_area,
                                          const std::string& data_group,
                                          const ValueList& additional_information) override
    {
        struct Context : BaseCacheServiceSearchContext
        {
            Context(MemoryCache& cache, std::string key) : cache(cache), key(std::move(key)) {}
            MemoryCache& cache;
            std::string key;

            std::optional<std::vector<BoundBox>> find() override
            {
                // Looking up with [] would create an empty entry, and the next search would take
                // that for a known result without boxes.
                auto entry = cache.entries.find(key);
                if (entry == cache.entries.end())
                    return {};
                std::vector<BoundBox> boxes;
                for (const std::string& box : entry->second)
                    boxes.push_back(from_json<BoundBox>(box));
                return boxes;
            }
            void save(const std::vector<BoundBox>& boxes) override
            {
                // Creates the entry even for no boxes, so that an empty result is remembered too.
                // Saving again under the same key adds to the list instead of replacing it.
                auto& texts = cache.entries[key];
                for (const BoundBox& box : boxes)
                    texts.push_back(to_json(to_transfer(box)));
            }
        };
        // A difference in any of these parts makes another entry. The JSON list keeps them apart:
        // simply joined, "a" and "bc" would give the same key as "ab" and "c".
        return std::make_unique<Context>(*this,
                                         to_json(ValueList{source_image.sha1(), printed(element_type),
                                                           working_area ? working_area->sha1_hash() : "None",
                                                           data_group, additional_information}));
    }
};

// The search services of a robot whose screens are known without a cloud.
//
//   SearchWorld world;
//   Screen screen = world.know(Scene().button(100, 50, "Save"));
//   world.search->process_search_object(screen, Button("Save"));
//
struct SearchWorld
{
    // Within the initialisers, cloud and cache mean the parameters, whereas the services declared
    // further down take the finished members. The default client points at this machine, so its
    // requests don't go out to a real cloud.
    explicit SearchWorld(
        std::shared_ptr<BaseCacheService> cache = std::make_shared<NullCacheService>("fake-1"),
        std::shared_ptr<CloudClient> cloud = {})
        : cloud(cloud ? std::move(cloud)
                      : std::make_shared<CloudClient>(
                            CloudClientOptions{"http://127.0.0.1:1", "nobody", "nothing", folder.path()})),
          cache(std::move(cache))
    {
        recognition->set_state(std::make_shared<RecognitionState>()); // forgets nothing
    }

    // Lays the answer of recognition ready.
    Screen know(const Scene& scene)
    {
        Screen screen = scene.screen();
        // Scenes that draw the same pixels share this key, even when their boxes differ in label
        // or icon.
        recognition->state()->store(screen.sha1(), {true, true, scene.words, scene.elements});
        return screen;
    }

    // Members are built from top to bottom, and the services take pointers to those above them, so
    // their order must stay. The folder comes first because the default cloud client needs its
    // path.
    TemporaryFolder folder;
    std::shared_ptr<CloudClient> cloud;
    std::shared_ptr<BaseCacheService> cache;
    UserConfig user_config;

    // Both proxies below share this manager, so a test can steer or watch them in one place.
    std::shared_ptr<FakeRunnerManager> manager = std::make_shared<FakeRunnerManager>();
    std::shared_ptr<WorkingAreaServiceProxy> working_area =
        std::make_shared<WorkingAreaServiceProxy>("fake-1", manager);
    std::shared_ptr<ImageCollectorProxy> collector = std::make_shared<ImageCollectorProxy>("fake-1", manager);

    std::shared_ptr<RecognitionService> recognition =
        std::make_shared<RecognitionService>("fake-1", VisionServerConfig(), cloud, working_area,
                                             std::make_shared<ObjectTextMatchingService>("fake-1"));
    // The names must keep the order in which SearchServices declares them; C++ rejects designated
    // initialisers in another order.
    std::shared_ptr<SearchObjectService> search = std::make_shared<SearchObjectService>(
        "fake-1",
        SearchServices{.recognition = recognition,
                       .working_area = working_area,
                       .cache = cache,
                       .text_search = std::make_shared<SearchTextService>("fake-1", user_config),
                       .sub_image_search = std::make_shared<SubImageSearchService>("fake-1"),
                       .positional = std::make_shared<PositionalSearchObjectService>("fake-1")},
        user_config);
    std::shared_ptr<CrossValidationService> cross_validation =
        std::make_shared<CrossValidationService>("fake-1", 3, collector, search);
    std::shared_ptr<LookUpService> lookup =
        std::make_shared<LookUpService>("fake-1", collector, cross_validation, user_config);
};

}
