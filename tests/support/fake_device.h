/*
 * Stands in for a device in tests. A macro generates the overrides of the device operations, and
 * they go through Note: those that return a screen take it from a queue, the others are recorded,
 * shown to a hook of the test and answered from a table of results. A few operations are written
 * by hand and answer from public fields instead, without being recorded. Tests set these fields
 * before the code under test runs and read the recorded calls afterwards.
 */
#pragma once

#include "tarvik/base/exceptions.h"
#include "tarvik/device/device.h"

#include <algorithm>
#include <functional>
#include <map>

namespace tarvik {

struct DeviceCall
{
    std::string name;
    ValueList arguments;

    // Converts the recorded value back to the type the operation took. An index past the last
    // argument throws std::out_of_range.
    template <class T>
    T argument(std::size_t index) const
    {
        return received<T>(arguments.at(index));
    }
};

// A device without a target: plays screens, notes every other operation, and answers as it was told.
class FakeDevice : public BaseDevice
{
public:
    explicit FakeDevice(std::vector<Screen> screens = {}, std::string robot_id = "fake-1")
        : BaseDevice(std::move(robot_id)), screens(std::move(screens))
    {
    }

    std::vector<Screen> screens; // each capture takes the next one; the last one stays
    std::vector<DeviceCall> calls;
    // An operation without an entry here answers with a default value, such as 0, false or an
    // empty text.
    std::map<std::string, Value> results{{"is_running", true}}; // by operation
    std::function<void(const DeviceCall&)> on_call; // may change the screens, or throw as a device would
    std::optional<std::string> missing_letter;      // which no text may have
    std::string line_fault;                         // why a text can't go on behind a line break
    std::function<Standing(const Area&)> standing = [](const Area&) { return Standing(); };

    std::vector<std::string> called() const
    {
        std::vector<std::string> names;
        for (const DeviceCall& call : calls)
            names.push_back(call.name);
        return names;
    }

// Defines one override that passes its arguments to a Note. With (void, close, (), ()) it becomes:
// void close() override { return Note<void>{*this, "close"} (); }
#define TARVIK_NOTE(result, name, parameters, arguments)                                                     \
    result name parameters override                                                                          \
    {                                                                                                        \
        return Note<result>{*this, #name} arguments;                                                         \
    }
    TARVIK_DEVICE_OPERATIONS(TARVIK_NOTE)
    TARVIK_NOTE(void, close, (), ())
    TARVIK_NOTE(void, reset_modifier_keys, (), ())
    TARVIK_NOTE(void, type_keys,
                (const std::optional<BoundBox>& element, const std::string& text, bool secret),
                (element, text, secret))
#undef TARVIK_NOTE
    void go_to_end(const AddedText& text) override
    {
        added = text;
    }
    void check_letters(const std::string& letters, bool) override
    {
        if (missing_letter && letters.find(*missing_letter) != letters.npos)
            throw ClipboardException("There is no way to type " + *missing_letter);
    }
    std::string end_line(bool goes_on, bool may_send) override
    {
        // The base class still does its part, but its answer is dropped: only line_fault counts,
        // and only when the text goes on.
        BaseDevice::end_line(goes_on, may_send);
        return goes_on ? line_fault : "";
    }
    std::vector<Standing> get_standing(const std::vector<Area>& places) override
    {
        std::vector<Standing> all;
        std::ranges::transform(places, std::back_inserter(all), standing);
        return all;
    }
    bool bring_to_front(const BoundBox&) override
    {
        // Without a hook the answer is false.
        return on_bring_to_front && on_bring_to_front();
    }
    std::optional<int> count_windows() override
    {
        return windows;
    }
    std::vector<Area> get_tooltips() override
    {
        return tooltips;
    }
    std::optional<ControlState> control_at(const BoundBox&, bool) override
    {
        return control;
    }
    bool has_control_reacted() override
    {
        return has_reacted;
    }

    std::optional<AddedText> added;          // to the text of a field, the last time
    std::function<bool()> on_bring_to_front; // as a desktop would do it
    std::optional<int> windows;
    std::vector<Area> tooltips;
    std::optional<ControlState> control; // as a page would tell
    bool has_reacted = true;

private:
    // The result type is a parameter of the struct, as a call could not deduce it; the argument
    // types are deduced.
    template <class Result>
    struct Note
    {
        FakeDevice& device;
        const char* name;

        template <class... Arguments>
        Result operator()(const Arguments&... arguments) const
        {
            // Captures leave no trace in calls and don't reach on_call.
            if constexpr (std::is_same_v<Result, Screen>) {
                return device.next_screen();
            } else {
                // Recorded before the hook runs, so a call is noted even if the hook throws.
                device.calls.push_back({name, {sent(arguments)...}});
                // The hook gets a copy, because it may cause further operations, and a growing
                // vector would invalidate a reference to its last element. The result is looked up
                // only afterwards, so the hook can still set the answer to this very call.
                if (device.on_call)
                    device.on_call(DeviceCall(device.calls.back()));
                if constexpr (!std::is_void_v<Result>)
                    return device.results.contains(name) ? received<Result>(device.results[name]) : Result{};
            }
        }
    };

    Screen next_screen()
    {
        // With no screens the capture is a default Screen. With A and B in the list, captures give
        // A, B, B and so on, as the last one is not erased.
        if (screens.empty())
            return {};
        Screen next = screens.front();
        if (screens.size() > 1)
            screens.erase(screens.begin());
        return next;
    }
};

}
