/*
 * Times how long CSVLineReader takes to go through the whole file named by the environment
 * variable CSV_FILE, using the value at index 1 of each row, so the file needs two columns.
 */
#include "tarvik/table/readers.h"

#include <benchmark/benchmark.h>

namespace tarvik {

namespace {

// The file is that of tables.py, which compares the time.
void read_csv(benchmark::State& state)
{
    const char* file = std::getenv("CSV_FILE");
    if (!file)
        return state.SkipWithError("CSV_FILE must name a file.");
    CSVLineReader reader;
    reader.file_path = file;
    for (auto _ : state)
        for (const TableRow& row : reader())
            benchmark::DoNotOptimize(row.values[1]);
}
BENCHMARK(read_csv)->Unit(benchmark::kMillisecond)->UseRealTime();

}

}
