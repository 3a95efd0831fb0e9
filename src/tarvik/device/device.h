#pragma once

#include "tarvik/constants/keys.h"
#include "tarvik/device/added_text.h"
#include "tarvik/device/control_state.h"
#include "tarvik/device/device_ops.h"
#include "tarvik/device/operation.h"
#include "tarvik/device/standing.h"
#include "tarvik/device/visible_effect.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// The driver of a robot's target. It lives in the capture process and is used by one thread only. An
// operation that a driver does not override raises NotImplementedError.
class BaseDevice : public BaseService
{
public:
    explicit BaseDevice(std::string robot_id) : BaseService("device", std::move(robot_id)) {}

#define TARVIK_DECLARE(result, name, parameters, arguments) virtual result name parameters;
    TARVIK_DEVICE_OPERATIONS(TARVIK_DECLARE)
#undef TARVIK_DECLARE

    void close() override {} // also for a device that never started
    // As `start`, in place of a device whose target was lost.
    virtual void start_again();
    virtual void reset_modifier_keys();
    // Behind `click_into`, where the field keeps its text: puts the text cursor behind that, if there is one.
    virtual void go_to_end(const AddedText& text);
    // When the target is gone, and before a new device takes the place of this one: throws where that would
    // harm, as another sign-in of a user whom the target has refused.
    virtual void check_replacement() {}
    // Before a text, and before what it shall replace goes: throws where the target could not take its
    // letters.
    virtual void check_letters(const std::string& letters, bool secret);
    // As `type_text`, but with the keys of the text, also by a device that pastes.
    virtual void type_keys(const std::optional<BoundBox>& element, const std::string& text, bool secret);
    // Whether a text has to come as a whole, because each letter alone would choose another entry of a list.
    virtual bool is_typing_into_list();
    // Whether the next text takes the place of what the field holds by itself, as the entry of a list does.
    // Otherwise that has to be cleared.
    virtual bool replaces_former(const std::string& text);
    // As `type_text` into what has the focus, with a text that an Enter follows.
    virtual void type_line(const std::string& text, bool secret);
    // Enter within a text. What a field begins the next line with by itself, nobody has typed. Where the text
    // goes on, tells why the rest can't be typed: what the line break has done, see `line_break`; empty where
    // it can. The rest would go to whatever takes the keys now. Only where `may_send`, a page's form may be
    // sent.
    virtual std::string end_line(bool goes_on, bool may_send);
    // Behind the last key of a text. Many fields of pages show only then what they have taken of it when they
    // are left: throws a RuntimeError where that is something else.
    virtual void check_kept_text();
    // All that the field of one line with the text cursor holds, which stands behind it afterwards. Empty
    // where nobody can tell, as of a password.
    virtual std::string copy_line();
    virtual std::vector<Standing> get_standing(const std::vector<Area>& places); // changes nothing
    // Closes the menus and lists that would take the next click as the wish to close them. Tells whether
    // there were any: the place may have looked different under them.
    virtual bool close_menus_before(const BoundBox& target, int offset_x, int offset_y);
    // All that are open, as far as somebody knows of them: what a step has opened in vain, the next one would
    // meet.
    virtual void close_menus();
    // What a click on the middle of a box would hit, and whether that has reacted since; nothing, and true,
    // where nobody tells. Where a switch is wanted, its label stands for it.
    virtual std::optional<ControlState> control_at(const BoundBox& box, bool wants_switch);
    virtual bool has_control_reacted();

    // Whether the target has dealt with the last input, so that the last picture shows all that comes of it.
    // Each driver answers with what it knows of its target; here the pictures alone tell.
    virtual bool has_dealt_with_input(const VisibleEffect& effect);

    // Brings the window there to the front, as a click does, so that the pictures around that click show its
    // effect alone. Tells whether it was behind.
    virtual bool bring_to_front(const BoundBox& target);
    virtual std::optional<int> count_windows(); // with menus and lists; nothing where nobody tells
    virtual std::vector<Area> get_tooltips();   // and notifications: they come and go by themselves

protected:
    // Seconds within a double click. Chromium takes clicks of the same millisecond for one.
    static constexpr double BETWEEN_CLICKS = 0.05;
    // Seconds for which a click holds its button down. Some programs take the mouse for themselves when they
    // look at the press, and keep it from the next click if the button is up by then.
    static constexpr double TIME_OF_CLICK = 0.03;
    // Seconds in which a program that begins to drag something does not follow the pointer.
    static constexpr double TIME_TO_DRAG = 0.1;
    // Seconds without a change after which a screen has settled, where nobody knows more.
    static constexpr double USUAL_REST = 0.5;

    virtual std::vector<BaseKey> supported_modifier_keys() const;
    void mark_line(); // all that a field of one line holds
    void log_mouse_event(std::string_view action, const std::optional<Point>& position, const BoundBox& box,
                         int offset_x, int offset_y) const;
    void log_element_event(std::string_view action, const std::optional<BoundBox>& element) const;
};

const std::vector<Operation>& device_operations();

}
