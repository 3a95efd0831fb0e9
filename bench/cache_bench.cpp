/*
 * Measures an HDF5 search cache in a temporary folder as it grows: finding a stored search, saving
 * a new one and closing the service. Each benchmark first fills a cache with as many screens as
 * its argument says, and only the loop after that is timed. The find benchmark also reports the
 * size of the cache file.
 */
#include "support/screens.h"
#include "support/temporary_folder.h"
#include "tarvik/cache/hdf5_cache.h"

#include <benchmark/benchmark.h>

namespace tarvik {

namespace {

Screen screen(int number)
{
    // The number is spread over two channels, as one holds only 256 values: 300 becomes (44, 1,
    // 7). Up to 65535 no two numbers share a colour.
    return plain_screen(20, 10, cv::Scalar(number % 256, number / 256, 7));
}

// A file with as many screens, each with three searches that found ten texts.
struct FilledCache
{
    explicit FilledCache(int screens) : service("bench", folder.path())
    {
        std::vector<BoundBox> boxes;
        for (int i = 0; i < 10; ++i) {
            boxes.emplace_back(i, 0, i + 100, 20);
            boxes.back().text = "A line of text";
        }
        for (int i = 0; i < screens; ++i)
            for (const char* label : {"Save", "Open", "Close"})
                search(i, label)->save(boxes);
    }
    CacheContextPtr search(int number, const std::string& label)
    {
        return service.create_text_search_context(screen(number), Text(label), {}, "");
    }

    // Must stay above the service, which is built with the path of this folder and has to be gone
    // before the folder is.
    TemporaryFolder folder;
    HDF5CacheService service;
};

void find_in_cache(benchmark::State& state)
{
    FilledCache cache(static_cast<int>(state.range(0)));
    // Screen 5 exists even with the smallest argument, 10, and "Open" is among the stored labels,
    // so this looks up an entry that was saved.
    for (auto _ : state)
        benchmark::DoNotOptimize(cache.search(5, "Open")->find());
    state.counters["file"] =
        static_cast<double>(std::filesystem::file_size(cache.service.storage()->cache_path()));
}
BENCHMARK(find_in_cache)->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);

void save_in_cache(benchmark::State& state)
{
    FilledCache cache(static_cast<int>(state.range(0)));
    int number = 0;
    // The growing number makes each label new ("Open 1", "Open 2"), so no round saves a search
    // that an earlier one has saved.
    for (auto _ : state)
        cache.search(5, "Open " + std::to_string(++number))->save({BoundBox(1, 2, 3, 4)});
}
BENCHMARK(save_in_cache)->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);

void close_cache(benchmark::State& state)
{
    FilledCache cache(static_cast<int>(state.range(0)));
    for (auto _ : state)
        cache.service.close();
}
BENCHMARK(close_cache)->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);

}

}
