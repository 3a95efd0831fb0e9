#include "tarvik/device/paste.h"

#include "tarvik/base/sleep.h"

namespace tarvik {

namespace {

constexpr double BETWEEN_LOOKS = 0.01;         // seconds
constexpr double SHORT_PAUSE = 0.03;           // seconds to notice a new clipboard, or to look again
constexpr double PATIENCE_WITH_OWN_COPY = 0.3; // for one that took it before, as other systems' windows do

}

bool paste(const Pasting& pasting)
{
    const int before = pasting.readings();
    pasting.copy();
    tarvik_sleep(SHORT_PAUSE);
    int readings = pasting.readings();
    pasting.press_keys();
    const double patience = readings == before ? pasting.patience : PATIENCE_WITH_OWN_COPY;
    for (double end = monotonic_time() + patience; monotonic_time() < end;) {
        tarvik_sleep(BETWEEN_LOOKS);
        if (pasting.readings() != readings)
            break;
    }
    for (int now = pasting.readings(); now != readings; now = pasting.readings()) {
        readings = now;
        tarvik_sleep(SHORT_PAUSE);
    }
    return readings != before;
}

}
