#include "support/fake_services.h"
#include "tarvik/record/transfer.h"
#include "tarvik/search/objects.h"
#include "tarvik/text/normalize.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Property;
using testing::SizeIs;

auto has_text(const std::string& text)
{
    return testing::Field(&BoundBox::text, text);
}

// Keeps results as files do: boxes come back with new identifiers.
class MemoryCache : public BaseCacheService
{
public:
    MemoryCache() : BaseCacheService("fake-1") {}

    std::map<std::string, std::vector<std::string>> entries;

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
                auto& texts = cache.entries[key];
                for (const BoundBox& box : boxes)
                    texts.push_back(to_json(sent(box)));
            }
        };
        return std::make_unique<Context>(*this,
                                         to_json(ValueList{source_image.sha1(), printed(element_type),
                                                           working_area ? working_area->sha1_hash() : "None",
                                                           data_group, additional_information}));
    }
};

struct SearchCache : testing::Test
{
    SearchCache() { services.cache = cache; }

    std::vector<BoundBox> find(const SearchTarget& object)
    {
        return services.search_object_service()->process_search_object(screen, object, true);
    }

    // The number of searches that the cache could not answer.
    std::size_t new_searches(const SearchTarget& object)
    {
        std::size_t before = cache->entries.size();
        find(object);
        return cache->entries.size() - before;
    }

    std::shared_ptr<MemoryCache> cache = std::make_shared<MemoryCache>();
    FakeServices services;
    Screen screen = services.know(Scene().text(40, 40, "Name :").text(200, 40, "Ann").text(40, 200, "Print"));
};

TEST_F(SearchCache, AnswersWithoutRecognition)
{
    SearchTarget input = Input("Name"), missing = Text("Nowhere");
    SearchTarget image = Image(Screen(screen.image()(cv::Rect(195, 35, 40, 25)).clone()));
    auto image_boxes = find(image);
    find(input);
    find(missing);

    services.recognition_service()->state()->clear(); // the cloud cannot be reached
    EXPECT_THAT(find(missing), IsEmpty());
    EXPECT_THAT(find(input), IsEmpty());
    EXPECT_EQ(find(image), image_boxes);
    EXPECT_ANY_THROW(find(Text("Elsewhere")));
    EXPECT_ANY_THROW(find(Text("Elsewhere")))
        << "a screen that was not recognised is not remembered as empty";
}

TEST_F(SearchCache, KnowsTheReferenceOfASearchAgain)
{
    for (int from_cache : {false, true}) {
        SCOPED_TRACE(from_cache);
        EXPECT_THAT(find(Text("Name")), SizeIs(1));
        EXPECT_THAT(find(ClosestElement(Text(), Text("Name"))), ElementsAre(has_text(":")));
        EXPECT_THAT(find(OnTheRight(Text(), Text("Name :"))), ElementsAre(has_text("Ann")));
        EXPECT_THAT(find(ClosestElement(Text(), Text("Ann"))), ElementsAre(has_text("Name :")))
            << "another reference, another result";
    }
}

TEST_F(SearchCache, KnowsWhatWasOnlyAPartOfATextAgain)
{
    screen = services.know(Scene().button(40, 200, "Don't Save").button(360, 200, "Save"));
    for (int from_cache : {false, true}) {
        SCOPED_TRACE(from_cache);
        EXPECT_THAT(find(Button("Save")), ElementsAre(Area(360, 200, 460, 230), Area(40, 200, 140, 230)));
    }
}

TEST_F(SearchCache, SearchesAgainWhenLoneSignsAreAdded)
{
    screen = services.know(Scene().text(40, 40, "™"));
    EXPECT_THAT(find(Text("™")), IsEmpty());
    add_whitelist_unidecode_symbol("TM");
    EXPECT_THAT(find(Text("™")), SizeIs(1));
}

TEST_F(SearchCache, DoesNotMixUpSearches)
{
    EXPECT_EQ(new_searches(Text("Prind", FindMethod::SIMILAR)), 1u);
    EXPECT_EQ(new_searches(Text("Prind", FindMethod::SIMILAR)), 0u);
    services.options.set_text_similarity_threshold(0.99);
    EXPECT_EQ(new_searches(Text("Prind", FindMethod::SIMILAR)), 1u);
    EXPECT_THAT(find(Text("Prind", FindMethod::SIMILAR)), IsEmpty());

    EXPECT_THAT(find(Text("Prin")), IsEmpty());
    services.options.set_text_find_strategy({FindMethod::SUBSTRING});
    EXPECT_THAT(find(Text("Prin")), SizeIs(1));

    EXPECT_THAT(find(RegexText("Pri.t")), SizeIs(1));
    EXPECT_THAT(find(RegexText("Pri . t")), IsEmpty());

    SearchTarget normalized = Text("Drucken", FindMethod::EQUAL | FindMethod::USER_NORMALIZATION);
    EXPECT_THAT(find(normalized), IsEmpty());
    services.options.set_text_normalization(
        [](const std::string& text) { return text == "Print" ? "Drucken" : text; });
    EXPECT_THAT(find(normalized), SizeIs(1));
    services.options.set_text_normalization([](const std::string& text) { return text; });
    EXPECT_THAT(find(normalized), IsEmpty());

    EXPECT_EQ(new_searches(Text("Ann")), 1u);
    services.search_object_service()->set_cache_data_group("pdf");
    EXPECT_EQ(new_searches(Text("Ann")), 1u);
    SettingScope scope(services.working_area_service()->set_working_area(BoundBox(0, 100, 1000, 600)));
    EXPECT_THAT(find(Text("Ann")), IsEmpty());
}

}
}
