/*
 * Measures searches on a screen: for objects described by text and position, for the hash that
 * identifies a screen, and for a picture within it. Object searches run on a drawn form whose
 * words and controls are handed to fake services as already recognised, so recognition itself is
 * not timed. The hash and picture benchmarks go through compare(), which also runs the bare
 * library call and reports the ratio. Each benchmark sets its own iteration time.
 */
#include "support/fake_services.h"
#include "tarvik/search/objects.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <openssl/sha.h>

namespace tarvik {
namespace {

// 300 words and 60 controls on a full screen.
Scene dense_form()
{
    Scene scene{.size = {1920, 1080}};
    for (int row = 0; row < 30; ++row)
        for (int column = 0; column < 2; ++column) {
            // Number 27 is row 13, column 1: its label is at (970, 462) and its input begins at
            // (1270, 457). The last row starts at 20 + 34 * 29 = 1006, still within the screen.
            int x = 20 + 950 * column, y = 20 + 34 * row;
            std::string number = std::to_string(2 * row + column);
            // Each label has five words, so 60 of them make the 300.
            scene.text(x, y, "Field " + number + " of the form")
                .element(Scene::INPUT_ELEMENT, x + 300, y - 5, 300, 26);
        }
    return scene;
}

double seconds_of(const auto& action)
{
    auto start = std::chrono::steady_clock::now();
    action();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Times an action and counts how many times as long it takes as the bare library call.
void compare(benchmark::State& state, const auto& action, const auto& bare)
{
    double own = 0, library = 0;
    for (auto _ : state) {
        // Both are run in the same round, so a change in the load of the machine touches both.
        // Only the action counts as the time of the round; 12 ms beside 10 ms for the bare call
        // gives 1.2.
        double seconds = seconds_of(action);
        state.SetIterationTime(seconds);
        own += seconds;
        library += seconds_of(bare);
    }
    state.counters["times_bare"] = own / library;
}

// On a recognised screen: the first search of all, which groups what was recognised, and every later one.
void find_object(benchmark::State& state, const SearchTarget& object)
{
    FakeServices services;
    Scene scene = dense_form();
    Screen screen = services.know(scene);
    bool is_first = state.range(0) != 0;
    for (auto _ : state) {
        // Storing the result again under the hash of the screen makes the next search start from
        // ungrouped words. It is done before the clock starts, so only the grouping and the search
        // are timed.
        if (is_first)
            services.recognition_service()->state()->store(screen.sha1(),
                                                           {true, true, scene.words, scene.elements});
        state.SetIterationTime(seconds_of([&] {
            benchmark::DoNotOptimize(
                services.search_object_service()->process_search_object(screen, object, true));
        }));
    }
}

// Each use registers two benchmarks for the same object, first:1 and first:0, which find_object
// reads from state.range(0).
#define TARVIK_FIND(name, ...)                                                                               \
    BENCHMARK_CAPTURE(find_object, name, __VA_ARGS__)                                                        \
        ->ArgName("first")                                                                                   \
        ->Arg(1)                                                                                             \
        ->Arg(0)                                                                                             \
        ->UseManualTime()                                                                                    \
        ->Unit(benchmark::kMicrosecond)
TARVIK_FIND(text, Text("Field 27 of the form"));
// The letters are swapped on purpose, so that no label is equal to the text and the search has to
// accept a near one.
TARVIK_FIND(similar_text, Text("Feild 27 of the from"));
TARVIK_FIND(absent_text, Text("Nowhere"));
// At least one digit must stand before the 7, so fields 17, 27, 37, 47 and 57 match and field 7
// does not.
TARVIK_FIND(pattern, RegexText("Field \\d+7"));
TARVIK_FIND(labelled_input, Input("Field 27 of the form"));
TARVIK_FIND(inputs_of_thirty_labels, Input("Field"));
TARVIK_FIND(input_right_of_text, OnTheRight(Input(), Text("Field 27 of the form")));
TARVIK_FIND(nested, OnTheRight(Input(), Below(Text(), Text("Field 7 of the form"), TableAnchor::LEFT, 0)));
// The form has nothing for the first three, so the search has to go on to the last one.
TARVIK_FIND(alternatives, Text("Nowhere") | Text("Neither here") | Button("Save") | Text("Field 27"));
TARVIK_FIND(between, BoundaryArea(Text("Field 7 of the form"), Text("Field 27 of the form")));
TARVIK_FIND(largest, LargestSize::Area(Input()));

void hash_screen(benchmark::State& state)
{
    cv::Mat image(1080, 1920, CV_8UC3);
    cv::randu(image, 0, 255);
    // A new Screen is made in each round, so that no hash kept from an earlier round can be
    // returned. The bare call hashes the same 1920 * 1080 * 3 = 6220800 bytes.
    compare(
        state, [&] { benchmark::DoNotOptimize(Screen(image).sha1()); },
        [&] {
            unsigned char hash[SHA_DIGEST_LENGTH];
            benchmark::DoNotOptimize(SHA1(image.data, image.total() * image.elemSize(), hash));
        });
}
BENCHMARK(hash_screen)->UseManualTime()->Unit(benchmark::kMillisecond);

// A picture that is there needs one template matching, an absent one is tried at other scales too.
void find_picture(benchmark::State& state, bool is_there)
{
    Screen screen = dense_form().screen();
    // Cut from the screen itself, around the first label, so an exact match exists. Without
    // clone() the picture would share its pixels with the screen, and the flip below would change
    // both.
    cv::Mat picture = screen.image()(cv::Rect(15, 15, 150, 30)).clone();
    if (!is_there)
        cv::flip(picture, picture, 0);
    SubImageSearchService service("bench");
    compare(
        state,
        [&] {
            benchmark::DoNotOptimize(service.find_k_best_matches_of_subimage(screen, Screen(picture), 0.99));
        },
        [&] {
            // One matching at one scale is the measure in both cases, so the ratio for the absent
            // picture shows what the further scales cost.
            cv::Mat scores;
            cv::matchTemplate(screen.image(), picture, scores, cv::TM_CCOEFF_NORMED);
        });
}
BENCHMARK_CAPTURE(find_picture, there, true)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(find_picture, absent, false)->UseManualTime()->Unit(benchmark::kMillisecond);

}
}
