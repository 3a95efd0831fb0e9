/*
 * Keeps one flag for each warning; the atomic exchange lets just one of several threads see false.
 */
#include "tarvik/base/warning_called_once.h"

#include <atomic>

namespace tarvik {

bool WarningCalledOnce::metadata_core_version()
{
    static std::atomic<bool> called = false;
    return called.exchange(true);
}

bool WarningCalledOnce::skip_waiting_argument()
{
    static std::atomic<bool> called = false;
    return called.exchange(true);
}

}
