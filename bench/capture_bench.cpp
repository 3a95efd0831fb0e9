/*
 * Compares a plain copy of a four-channel screen with the full way of a frame: conversion to three
 * channels, then ScreenFeed, which gets it with the current time. A third benchmark reads the last
 * image through a second store on the same memory, as another process would. Process CPU time is
 * measured beside real time, so work on other threads counts too.
 */
#include "tarvik/base/sleep.h"
#include "tarvik/runner/screen_feed.h"

#include <benchmark/benchmark.h>
#include <opencv2/imgproc.hpp>
#include <unistd.h>

// What a frame costs in the capture process at 1920 x 1080, beside the bare copy out of shared memory that
// every capture makes.
namespace tarvik {
namespace {

constexpr int HEIGHT = 1080, WIDTH = 1920;

struct Target // two screens, as a display server gives them
{
    cv::Mat screens[2];

    Target()
    {
        for (cv::Mat& screen : screens) {
            screen.create(HEIGHT, WIDTH, CV_8UC4);
            cv::randu(screen, 0, 255);
        }
    }
};

Screen capture(const cv::Mat& target)
{
    // cvtColor writes into a matrix that already has the right size and type, so the pixels land
    // in the buffer from new_frame() without another allocation.
    cv::Mat pixels = new_frame(HEIGHT, WIDTH);
    cv::cvtColor(target, pixels, cv::COLOR_BGRA2BGR);
    return Screen(pixels);
}

void bare_copy(benchmark::State& state)
{
    Target target;
    cv::Mat copy(HEIGHT, WIDTH, CV_8UC4);
    for (int i = 0; auto _ : state)
        target.screens[i++ % 2].copyTo(copy);
}
BENCHMARK(bare_copy)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMicrosecond);

void frame(benchmark::State& state, bool changes)
{
    Target target;
    cv::setNumThreads(1); // as the capture process does
    RunnerEvents events;
    auto frames = std::make_shared<FrameStore>();
    // Set before the first capture and cleared at the end, so that later benchmarks in this
    // process do not run with this store.
    set_capture_store(frames);
    ScreenFeed feed("bench", frames, events, false);
    // With changes the two random pictures take turns (0, 1, 0, 1), so each frame differs from the
    // one before. Without them picture 0 comes again and again.
    for (int i = 0; auto _ : state)
        feed.show(capture(target.screens[changes ? i++ % 2 : 0]), monotonic_time());
    set_capture_store(nullptr);
}
BENCHMARK_CAPTURE(frame, changed, true)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(frame, unchanged, false)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMicrosecond);

void read_current_screen(benchmark::State& state)
{
    FrameStore store;
    // A duplicated descriptor refers to the same memory, but each store has a number of its own.
    FrameStore reader{FileDescriptor(dup(store.descriptor()))};
    for (auto _ : state) {
        // Publishing is kept out of the time, yet done in each round, so that the reader meets a
        // new image every time.
        state.PauseTiming();
        store.publish(FramePlace::last_image, {Screen(store.new_frame(HEIGHT, WIDTH)), 1});
        state.ResumeTiming();
        benchmark::DoNotOptimize(reader.latest(FramePlace::last_image));
    }
}
BENCHMARK(read_current_screen)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMicrosecond);

}
}
