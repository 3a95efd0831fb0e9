/*
 * Gives a driver its behaviour for what it does not override. The operations named in
 * TARVIK_DEVICE_OPERATIONS throw, while the others fall back on a simpler operation, do nothing or
 * return a neutral answer, so a driver overrides just what its target can do better. The table at
 * the end pairs operations with their names and takes in both kinds. start_again,
 * check_replacement and has_dealt_with_input are not in it.
 */
#include "tarvik/device/device.h"

#include "tarvik/base/printed.h"
#include "tarvik/base/type_name.h"
#include "tarvik/device/knows_controls.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// Since it never returns, the refusing bodies below need no return statement, whatever their
// result type is.
[[noreturn]] void not_offered(const BaseDevice& device, const char* operation)
{
    // typeid looks at the object behind the reference, so the message names the driver in use and
    // not BaseDevice.
    throw NotImplementedError(fmt::format("{} does not offer `{}`.", type_name(typeid(device)), operation));
}

// None where the target does not tell.
Value get_shown_controls(BaseService& device, const ValueList&)
{
    // The cast is decided at run time and gives null for a driver that is no KnowsControls. So a
    // driver joins in by inheriting from that class, without a virtual method in BaseDevice.
    auto* target = dynamic_cast<KnowsControls*>(&device);
    return sent(target ? target->get_shown_controls() : std::vector<BoundBox>());
}

}

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"
// #name turns the operation's name into the text of the message. The parameters keep their names
// from the list but go unused, hence the silenced warning.
#define TARVIK_REFUSE(result, name, parameters, arguments)                                                   \
    result BaseDevice::name parameters                                                                       \
    {                                                                                                        \
        not_offered(*this, #name);                                                                           \
    }
// The header declares its methods from this same list and the table below is filled from it, so a
// new entry there gets all three at once.
TARVIK_DEVICE_OPERATIONS(TARVIK_REFUSE)
#pragma GCC diagnostic pop

void BaseDevice::start_again()
{
    start();
}

void BaseDevice::reset_modifier_keys()
{
    logger().debug("Resetting modifier keys");
    // Nothing here records which keys are down, so each one is released, even if it is already up.
    for (BaseKey key : supported_modifier_keys())
        key_up(key);
}

void BaseDevice::go_to_end(const AddedText&) {}

void BaseDevice::check_letters(const std::string&, bool) {}

void BaseDevice::type_keys(const std::optional<BoundBox>& element, const std::string& text, bool secret)
{
    // A driver whose type_text pastes has to override this, or its keys would be pasted too.
    type_text(element, text, secret);
}

bool BaseDevice::is_typing_into_list()
{
    return false;
}

bool BaseDevice::replaces_former(const std::string&)
{
    return false;
}

void BaseDevice::type_line(const std::string& text, bool secret)
{
    // Without an element, the text goes to what has the focus.
    type_text({}, text, secret);
}

std::string BaseDevice::end_line(bool, bool)
{
    // Neither flag is looked at: Enter is pressed even where a form may not be sent. A driver that
    // can tell the difference has to override this.
    press_key(BaseKey::ENTER);
    return "";
}

void BaseDevice::check_kept_text() {}

std::string BaseDevice::copy_line()
{
    return "";
}

std::vector<Standing> BaseDevice::get_standing(const std::vector<Area>& places)
{
    // One default entry for each place, in step with the input: three places give three entries,
    // and none give an empty list.
    return std::vector<Standing>(places.size());
}

bool BaseDevice::close_menus_before(const BoundBox&, int, int)
{
    return false;
}

void BaseDevice::close_menus() {}

bool BaseDevice::bring_to_front(const BoundBox&)
{
    return false;
}

std::optional<int> BaseDevice::count_windows()
{
    // Nothing means unknown here, which differs from a count of 0.
    return {};
}

std::vector<Area> BaseDevice::get_tooltips()
{
    return {};
}

std::optional<ControlState> BaseDevice::control_at(const BoundBox&, bool)
{
    return {};
}

bool BaseDevice::has_control_reacted()
{
    // False would claim that the control stayed idle, which nobody knows here.
    return true;
}

bool BaseDevice::has_dealt_with_input(const VisibleEffect& effect)
{
    constexpr double TIME_TO_REACT = 5; // seconds, also of a target that lags
    return effect.is_settled(USUAL_REST, TIME_TO_REACT);
}

// Ctrl+A may belong to the program, or lead to the start of the line. Dates are marked only backwards, and
// numbers between two units only forwards.
void BaseDevice::mark_line()
{
    // Marks the line twice, first backwards from its end and then forwards from its start. With
    // "abc" in a plain field, both passes cover the same three letters.
    hot_key(BaseKey::END);
    hot_key({BaseKey::LEFT_SHIFT, BaseKey::HOME});
    // Without Shift, this drops the first marking and puts the cursor at the start, from where the
    // last step marks.
    hot_key(BaseKey::HOME);
    hot_key({BaseKey::LEFT_SHIFT, BaseKey::END});
}

std::vector<BaseKey> BaseDevice::supported_modifier_keys() const
{
    // An override that leaves keys out also keeps reset_modifier_keys from releasing them.
    return {MODIFIER_KEYS.begin(), MODIFIER_KEYS.end()};
}

void BaseDevice::log_mouse_event(std::string_view action, const std::optional<Point>& position,
                                 const BoundBox& box, int offset_x, int offset_y) const
{
    logger().debug(fmt::format("{} event on {}, box={}, offset={}", action, printed(position),
                               box.text_form(), Point{offset_x, offset_y}.text_form()));
}

void BaseDevice::log_element_event(std::string_view action, const std::optional<BoundBox>& element) const
{
    logger().debug(fmt::format("{} on {}", action, printed(element)));
}

const std::vector<Operation>& device_operations()
{
// Each expansion brings its own comma, so the generated entries run straight into those written by
// hand.
#define TARVIK_LIST(result, name, parameters, arguments) TARVIK_OPERATION(BaseDevice, name),
    // Built once, at the first call, so the returned reference stays valid. The last entry names a
    // free function, as get_shown_controls is no method of BaseDevice.
    static const std::vector<Operation> operations{TARVIK_DEVICE_OPERATIONS(TARVIK_LIST)
                                                       TARVIK_OPERATION(BaseDevice, close),
                                                   TARVIK_OPERATION(BaseDevice, reset_modifier_keys),
                                                   TARVIK_OPERATION(BaseDevice, go_to_end),
                                                   TARVIK_OPERATION(BaseDevice, check_letters),
                                                   TARVIK_OPERATION(BaseDevice, type_keys),
                                                   TARVIK_OPERATION(BaseDevice, is_typing_into_list),
                                                   TARVIK_OPERATION(BaseDevice, replaces_former),
                                                   TARVIK_OPERATION(BaseDevice, type_line),
                                                   TARVIK_OPERATION(BaseDevice, end_line),
                                                   TARVIK_OPERATION(BaseDevice, check_kept_text),
                                                   TARVIK_OPERATION(BaseDevice, copy_line),
                                                   TARVIK_OPERATION(BaseDevice, get_standing),
                                                   TARVIK_OPERATION(BaseDevice, close_menus_before),
                                                   TARVIK_OPERATION(BaseDevice, close_menus),
                                                   TARVIK_OPERATION(BaseDevice, bring_to_front),
                                                   TARVIK_OPERATION(BaseDevice, count_windows),
                                                   TARVIK_OPERATION(BaseDevice, get_tooltips),
                                                   TARVIK_OPERATION(BaseDevice, control_at),
                                                   TARVIK_OPERATION(BaseDevice, has_control_reacted),
                                                   {"get_shown_controls", &get_shown_controls}};
    return operations;
}

// AddedText goes into go_to_end and ControlState comes out of control_at, both of which are in the
// table above.
TARVIK_PLAIN_RECORD(AddedText, is_number, is_first, is_whole, fills_area)
TARVIK_PLAIN_RECORD(ControlState, is_switch, is_chosen, is_disabled, is_heading)

}
