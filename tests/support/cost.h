#pragma once

#include <QCoreApplication>

#include <ctime>

namespace tarvik::editor {

// What the work costs, with all that follows from it in the window, in milliseconds of processor time: other
// programs don't count.
template <class Work>
long cost_of(Work work)
{
    const std::clock_t start = std::clock();
    work();
    QCoreApplication::processEvents();
    return (std::clock() - start) * 1000 / CLOCKS_PER_SEC;
}

}
