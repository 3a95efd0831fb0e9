#pragma once

#include "editor/ui/look/fonts.h"
#include "editor/ui/support/watched_application.h"

#include <QApplication>
#include <QStyleFactory>

#include <benchmark/benchmark.h>

#include <functional>

// What users feel of a window is not how long something takes, but how long its thread is busy without a
// break.
namespace tarvik::editor {

inline void need_application()
{
    static const bool IS_READY = [] {
        qputenv("QT_QPA_PLATFORM", "offscreen");
        static int count = 1;
        static char name[] = "bench", *arguments[] = {name, nullptr};
        new QApplication(count, arguments); // ends with the process
        QApplication::setStyle(QStyleFactory::create("Fusion"));
        register_fonts();
        return true;
    }();
    benchmark::DoNotOptimize(IS_READY);
}

class LongestTurn
{
public:
    // Does something and everything that follows from it.
    void turn(const std::function<void()>& action)
    {
        const double start = worked_ms();
        action();
        QApplication::processEvents();
        longest_ = std::max(longest_, worked_ms() - start);
    }
    void report(benchmark::State& state) const { state.counters["longest_turn_ms"] = longest_; }

private:
    double longest_ = 0;
};

}
