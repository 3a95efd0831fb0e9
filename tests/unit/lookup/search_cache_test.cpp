/*
 * Checks that a repeated search is answered from the cache and that searches which differ in any
 * tested respect never share an entry. A search goes through the search object service, which asks
 * the cache for a context; the context looks its key up in a map and stores the boxes after a
 * miss. The tests watch this from outside, by the boxes returned, by the growth of the map, or by
 * taking the recognised screens away. Much of what matters to a result is set on the services and
 * not on the search object, so these settings must reach the key too.
 */
#include "support/fake_services.h"
#include "tarvik/record/transfer.h"
#include "tarvik/search/options.h"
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
        // Belongs to one search and refers to the cache that made it, so it must not outlive that
        // cache.
        struct Context : BaseCacheServiceSearchContext
        {
            Context(MemoryCache& cache, std::string key) : cache(cache), key(std::move(key)) {}
            MemoryCache& cache;
            std::string key;

            std::optional<std::vector<BoundBox>> find() override
            {
                // A missing key gives nullopt, meaning "search now", while a known key without
                // boxes gives an empty list, meaning "searched and not found". The two must stay
                // distinct, or fruitless searches would be repeated each time.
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
                // The lookup creates the entry even if there are no boxes, which is how an empty
                // result is remembered. Boxes are appended, so saving twice under one key would
                // double them.
                auto& texts = cache.entries[key];
                for (const BoundBox& box : boxes)
                    texts.push_back(to_json(sent(box)));
            }
        };
        // The key is a JSON list and not joined text, so the borders between its parts stay clear.
        // A search without a working area gets the word "None" in that place.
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
        // Counts by the growth of the map, so it relies on entries never being removed. A search
        // that finds nothing counts as well, since it leaves an empty entry.
        std::size_t before = cache->entries.size();
        find(object);
        return cache->entries.size() - before;
    }

    // Members are initialised in this order, and the screen needs the services to be there
    // already. The cache is put into the services afterwards, in the constructor's body, before
    // any test searches.
    std::shared_ptr<MemoryCache> cache = std::make_shared<MemoryCache>();
    FakeServices services;
    Screen screen = services.know(Scene().text(40, 40, "Name :").text(200, 40, "Ann").text(40, 200, "Print"));
};

TEST_F(SearchCache, AnswersWithoutRecognition)
{
    SearchTarget input = Input("Name"), missing = Text("Nowhere");
    // Cuts out 40 by 25 px around "Ann", which stands at 200, 40. The clone gives the picture
    // pixels of its own.
    SearchTarget image = Image(Screen(screen.image()(cv::Rect(195, 35, 40, 25)).clone()));
    auto image_boxes = find(image);
    find(input);
    find(missing);

    // From here on a correct answer can come from the cache alone, so the three searches above
    // have to run before this.
    services.recognition_service()->state()->clear(); // the cloud cannot be reached
    EXPECT_THAT(find(missing), IsEmpty());
    EXPECT_THAT(find(input), IsEmpty());
    EXPECT_EQ(find(image), image_boxes);
    // Asked twice on purpose: if the failed first search had been saved as empty, the second would
    // return no boxes instead of throwing.
    EXPECT_ANY_THROW(find(Text("Elsewhere")));
    EXPECT_ANY_THROW(find(Text("Elsewhere")))
        << "a screen that was not recognised is not remembered as empty";
}

TEST_F(SearchCache, KnowsTheReferenceOfASearchAgain)
{
    // The first pass fills the cache and the second repeats the same searches against it, so both
    // must agree.
    for (int from_cache : {false, true}) {
        SCOPED_TRACE(from_cache);
        EXPECT_THAT(find(Text("Name")), SizeIs(1));
        // With "Name" as the reference, the rest of the text "Name :" counts as a neighbour of its
        // own. With "Ann" as the reference the same text comes back whole, so the split must not
        // leak from one search into the other.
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
        // The exact label comes first although its button stands further right. The cache has to
        // keep this order, as sorting by position would turn it round.
        EXPECT_THAT(find(Button("Save")), ElementsAre(Area(360, 200, 460, 230), Area(40, 200, 140, 230)));
    }
}

TEST_F(SearchCache, SearchesAgainWhenLoneSignsAreAdded)
{
    screen = services.know(Scene().text(40, 40, "™"));
    EXPECT_THAT(find(Text("™")), IsEmpty());
    // The search before this left an empty entry. The same search now has to miss it, so the added
    // symbol must change the key.
    add_whitelist_unidecode_symbol("TM");
    EXPECT_THAT(find(Text("™")), SizeIs(1));
}

TEST_F(SearchCache, DoesNotMixUpSearches)
{
    EXPECT_EQ(new_searches(Text("Prind", FindMethod::SIMILAR)), 1u);
    EXPECT_EQ(new_searches(Text("Prind", FindMethod::SIMILAR)), 0u);
    // "Prind" differs from "Print" in one letter of five, which the threshold set here no longer
    // allows. The search object is unchanged, so the new entry can come only from the setting.
    services.options.set_text_similarity_threshold(0.99);
    EXPECT_EQ(new_searches(Text("Prind", FindMethod::SIMILAR)), 1u);
    EXPECT_THAT(find(Text("Prind", FindMethod::SIMILAR)), IsEmpty());

    EXPECT_THAT(find(Text("Prin")), IsEmpty());
    services.options.set_text_find_strategy({FindMethod::SUBSTRING});
    EXPECT_THAT(find(Text("Prin")), SizeIs(1));

    // Spaces count in a pattern: "Pri . t" asks for two of them and does not match "Print". A key
    // that dropped spaces would return the box of the first pattern.
    EXPECT_THAT(find(RegexText("Pri.t")), SizeIs(1));
    EXPECT_THAT(find(RegexText("Pri . t")), IsEmpty());

    SearchTarget normalized = Text("Drucken", FindMethod::EQUAL | FindMethod::USER_NORMALIZATION);
    EXPECT_THAT(find(normalized), IsEmpty());
    // Functions cannot be compared by what they do, yet replacing one must lead to a new search.
    // The order shows it: nothing is found, then "Print" read as "Drucken", then nothing again
    // under the last function.
    services.options.set_text_normalization(
        [](const std::string& text) { return text == "Print" ? "Drucken" : text; });
    EXPECT_THAT(find(normalized), SizeIs(1));
    services.options.set_text_normalization([](const std::string& text) { return text; });
    EXPECT_THAT(find(normalized), IsEmpty());

    EXPECT_EQ(new_searches(Text("Ann")), 1u);
    services.search_object_service()->set_cache_data_group("pdf");
    EXPECT_EQ(new_searches(Text("Ann")), 1u);
    // "Ann" stands at y = 40, above this area, so the boxes cached for the whole screen would be
    // wrong here. The named variable keeps the returned scope alive to the end of the test.
    SettingScope scope(services.working_area_service()->set_working_area(BoundBox(0, 100, 1000, 600)));
    EXPECT_THAT(find(Text("Ann")), IsEmpty());
}

// An option without a case does nothing yet, or the cache takes the boxes of one search for the other.
TEST_F(SearchCache, TellsSearchesApartThatDifferInOneOption)
{
    using enum FindMethod;
    Scene scene;
    // "Name" and "Print" each occur twice, so that an index, a row or a column can change what is
    // found.
    scene.text(40, 40, "Name").text(200, 40, "Ann").text(60, 100, "Print").text(200, 160, "Name");
    scene.check_box(400, 40, true)
        .check_box(400, 100, false)
        .button(600, 40, "Yes")
        .button(600, 100, "Print");
    for (auto [category, y] : {std::pair(IconCategory::HOME, 40), {IconCategory::KEY, 100}}) {
        scene.element(Scene::ICON_ELEMENT, 800, y, 16, 16);
        scene.elements.back().icon_info = IconInfo{category, 0.9};
    }
    screen = services.know(scene);
    cv::Mat picture = screen.image()(cv::Rect(195, 35, 40, 25)).clone();
    // Alters a few pixels in the top row so that the picture is close to the screen but not equal
    // to it, and the two matching thresholds can disagree.
    cv::line(picture, {0, 0}, {10, 0}, {30, 20, 10});
    // The index 0 makes "Name" and "Print" unique, as a reference must be a single box. An empty
    // Text stands for any text.
    const Text any, name("Name", AUTO, 0), ann("Ann"), print("Print", AUTO, 0);
    // Each key must be the exact name under which for_each_option reports the option. Both
    // searches of a pair are of the same kind, and their boxes must differ on this scene.
    const std::map<std::string, std::pair<SearchTarget, SearchTarget>> CASES{
        {"label", {ann, print}},
        {"regex", {RegexText("A.n"), RegexText("P.*")}},
        {"find_method", {Text("Prin", EQUAL), Text("Prin", SUBSTRING)}},
        {"strict", {Button("Ann"), Button("Ann", AUTO, true)}},
        {"element_index", {Text("Name", AUTO, 0), Text("Name", AUTO, 1)}},
        {"is_checked", {CheckBox("", AUTO, false, {}, true), CheckBox("", AUTO, false, {}, false)}},
        {"category", {Icon("", AUTO, false, {}, "home"), Icon("", AUTO, false, {}, "key")}},
        {"matching_threshold", {Image(Screen(picture), 0.99), Image(Screen(picture), 0.6)}},
        {"object_to_find", {OnTheRight(ann, name), OnTheRight(print, name, false)}},
        {"reference", {OnTheRight(any, name), OnTheRight(any, print)}},
        {"same_row", {OnTheRight(any, name), OnTheRight(any, name, false)}},
        {"column_alignment", {Below(any, name), Below(any, name, TableAnchor::NONE)}},
        {"element", {CustomBox(ann), CustomBox(print)}},
        {"x_min_offset", {CustomBox(ann), CustomBox(ann, -1)}},
        {"y_min_offset", {CustomBox(ann), CustomBox(ann, {}, -1)}},
        {"x_max_offset", {CustomBox(ann), CustomBox(ann, {}, {}, 1)}},
        {"y_max_offset", {CustomBox(ann), CustomBox(ann, {}, {}, {}, 1)}},
        {"tolerance", {LargestSize::Width(any), LargestSize::Width(any, 1000)}},
    };
    for (const auto& [option, searches] : CASES) {
        // The second search runs with the first already cached. If the key left the option out, it
        // would get the same boxes and fail here.
        EXPECT_NE(find(searches.first), find(searches.second)) << option;
        // Goes through the options of the kinds used in the table, so a new option on one of them
        // fails until it has a case. A new kind of search object has to be added to the table by
        // hand.
        for_each_option(*searches.first.object(), [&](const auto& other, const auto&) {
            EXPECT_TRUE(CASES.contains(other.name)) << "no case shows what the option does: " << other.name;
        });
    }
}

}
}
