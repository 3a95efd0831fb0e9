#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"
#include "tarvik/robot/waiting.h"

namespace tarvik {

struct ClearAndType : BaseRobotAction<ClearAndType, "core.device">
{
    Required<std::optional<SearchTarget>> element; // nothing = what has the focus
    Required<MaybeSecret> text_to_type;
    std::optional<bool> skip_waiting;
    Wait wait;
    bool sensitive_data = false;
    int sleep_time = 0;
    double per_char_sleep_time = 0;
    bool clear = true;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// The same without clearing. Scripts may leave the element out: type_text("text").
struct TypeText
{
    std::optional<SearchTarget> element;
    Required<MaybeSecret> text_to_type;
    std::optional<bool> skip_waiting;
    Wait wait;
    bool sensitive_data = false;
    int sleep_time = 0;
    double per_char_sleep_time = 0;

    void execute(ServiceFactory& services) const;
    void operator()(ServiceFactory& services) const { execute(services); }
    static void complete(ValueList& positional, const ValueMap& named);
    static const RecordType& record_type();
};

struct ClearText
{
    Required<std::optional<SearchTarget>> element; // nothing = what has the focus
    std::optional<bool> skip_waiting;
    Wait wait;

    void execute(ServiceFactory& services) const;
    void operator()(ServiceFactory& services) const { execute(services); }
    static const RecordType& record_type();
};

// How a text is typed into what has the focus: line breaks, tabs and backspaces press their keys.
struct TypingSpeed
{
    double after_piece = 0; // seconds to sleep after each key and each text between two of them
    double between_characters = 0;
};
// Behind a line break the rest is typed only where it gets to the same place: a RuntimeError tells it else.
void type_text_with_key_press(BaseDevice& device, const MaybeSecret& text, const TypingSpeed& speed = {},
                              const std::function<void()>& before_first_key = {});

}
