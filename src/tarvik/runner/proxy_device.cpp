#include "tarvik/runner/proxy_device.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

template <class Result>
struct Remote
{
    BaseRunnerManager& manager;
    std::string_view operation;

    Result operator()(const auto&... arguments) const
    {
        return call_remote<Result>(manager, operation, arguments...);
    }
};

}

BaseRunnerManager& ProxyDevice::manager_for(std::string_view operation) const
{
    logger().debug(fmt::format("Require result from method '{}' from runner process.", operation));
    return *runner_manager_;
}

#define TARVIK_FORWARD(result, name, parameters, arguments)                                                  \
    result ProxyDevice::name parameters                                                                      \
    {                                                                                                        \
        return Remote<result>{manager_for(#name), #name} arguments;                                          \
    }
TARVIK_DEVICE_OPERATIONS(TARVIK_FORWARD)
TARVIK_FORWARD(void, close, (), ())
TARVIK_FORWARD(void, reset_modifier_keys, (), ())
TARVIK_FORWARD(void, go_to_end, (const AddedText& text), (text))
TARVIK_FORWARD(void, check_letters, (const std::string& letters, bool secret), (letters, secret))
TARVIK_FORWARD(void, type_keys,
               (const std::optional<BoundBox>& element, const std::string& text, bool secret),
               (element, text, secret))
TARVIK_FORWARD(bool, is_typing_into_list, (), ())
TARVIK_FORWARD(bool, replaces_former, (const std::string& text), (text))
TARVIK_FORWARD(void, type_line, (const std::string& text, bool secret), (text, secret))
TARVIK_FORWARD(std::string, end_line, (bool goes_on, bool may_send), (goes_on, may_send))
TARVIK_FORWARD(void, check_kept_text, (), ())
TARVIK_FORWARD(std::string, copy_line, (), ())
TARVIK_FORWARD(std::vector<Standing>, get_standing, (const std::vector<Area>& places), (places))
TARVIK_FORWARD(bool, close_menus_before, (const BoundBox& target, int offset_x, int offset_y),
               (target, offset_x, offset_y))
TARVIK_FORWARD(void, close_menus, (), ())
TARVIK_FORWARD(bool, bring_to_front, (const BoundBox& target), (target))
TARVIK_FORWARD(std::optional<int>, count_windows, (), ())
TARVIK_FORWARD(std::vector<Area>, get_tooltips, (), ())
TARVIK_FORWARD(std::optional<ControlState>, control_at, (const BoundBox& box, bool wants_switch),
               (box, wants_switch))
TARVIK_FORWARD(bool, has_control_reacted, (), ())

}
