#pragma once

#include "tarvik/image/screen.h"
#include "tarvik/logging/scoped_setting.h"
#include "tarvik/services/service.h"

#include <memory>
#include <optional>

namespace tarvik {

struct CapturedScreen
{
    Screen screen;
    double time = 0; // of the capture, by monotonic_time(); 0 = outdated
};

// The source of one robot's screenshots. It knows when a screen has settled.
class BaseImageCollector : public BaseService
{
public:
    using BaseService::BaseService;

    // The next current screen will be one that is captured after this call. For whoever changed the screen.
    virtual void force_wait_for_screen() = 0;
    // Waits until the screen has changed and settled again since the last reset; TimeoutError when it does
    // not.
    virtual void wait_scene_stability_transition() = 0;
    virtual void reset_scene_stability_transition() = 0;

    // Around an input: the second waits until the target has dealt with it, which need not change the screen.
    // But where a change may come as late as in so many seconds, it is waited for.
    virtual void begin_input() = 0;
    virtual void finish_input(double time_to_appear) = 0;

    virtual Screen get_stable_screen() = 0;
    virtual Screen get_current_screen() = 0;

    // Seconds to wait for a screen to settle; nothing = without limit. The setting restores the former one.
    virtual std::shared_ptr<BaseContextSetter> set_animation_timeout(std::optional<int> seconds) = 0;
    virtual std::optional<int> get_animation_timeout() = 0;
    // Seconds without a change after which a screen counts as settled. Still images have none.
    virtual void set_time_to_stability(double seconds) = 0;
    virtual std::optional<double> get_time_to_stability() = 0;
    virtual void set_target_fps(int fps_limit) = 0;
    virtual std::optional<int> get_target_fps() = 0;

protected:
    virtual CapturedScreen _get_latest_screen() = 0;
};

}
