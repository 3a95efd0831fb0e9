#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/color.h"
#include "tarvik/image/screen.h"
#include "tarvik/services/service.h"

#include <string>
#include <vector>

namespace tarvik {

// A rectangle painted over every captured screen before anything looks at it.
struct ScreenMask
{
    BoundBox box;
    Color color;
    std::string group_name; // empty = the default group

    bool operator==(const ScreenMask&) const = default; // colours that differ in alpha alone count as equal
};

TARVIK_ARGUMENT_CODEC(ScreenMask, "a mask");

// The masks of one robot. One implementation lives beside the device, one in the scenario's process forwards
// to it.
class BaseMaskService : public BaseService
{
public:
    using BaseService::BaseService;

    // Skips what its group already has.
    virtual void add_screen_mask(const std::vector<ScreenMask>& masks) = 0;
    virtual void remove_screen_mask(const std::vector<ScreenMask>& masks) = 0;
    // None named = the default group.
    virtual void clear_screen_masks(const std::vector<std::string>& groups) = 0;
    virtual std::vector<ScreenMask> iter_masks() = 0;
    virtual Mapping<std::vector<ScreenMask>> get_masks(const std::vector<std::string>& groups,
                                                       bool include_all = false) = 0;
    virtual Screen apply_masks(const Screen& screen) = 0; // a copy, or the screen itself without masks
};

}
