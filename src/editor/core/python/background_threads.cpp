/*
 * Keeps one pool apart from Qt's global one, made with the first call and shared afterwards.
 */
#include "editor/core/python/background_threads.h"

namespace tarvik::editor {

namespace {

constexpr int MOST_THREADS = 64; // most of them only wait

struct Threads : QThreadPool
{
    Threads() { setMaxThreadCount(MOST_THREADS); }
};

}

QThreadPool& background_threads()
{
    static Threads threads;
    return threads;
}

}
