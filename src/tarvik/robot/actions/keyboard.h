#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"
#include "tarvik/robot/waiting.h"

namespace tarvik {

// One key each; a shortcut is refused with a ValueError.
struct KeyboardKeyPress : BaseRobotAction<KeyboardKeyPress, "core.device">
{
    Required<KeyChain> key;
    std::optional<bool> skip_waiting;
    Wait wait;

    void check() const;
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct KeyboardKeyDown : BaseRobotAction<KeyboardKeyDown, "core.device">
{
    Required<KeyChain> key;
    std::optional<bool> skip_waiting;
    Wait wait;

    void check() const;
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct KeyboardKeyUp : BaseRobotAction<KeyboardKeyUp, "core.device">
{
    Required<KeyChain> key;
    std::optional<bool> skip_waiting;
    Wait wait;

    void check() const;
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct KeyboardKeyShortcut : BaseRobotAction<KeyboardKeyShortcut, "core.device">
{
    AnyNumber<KeyChain> keys; // one chain; several are deprecated and count as one
    std::optional<bool> skip_waiting;
    Wait wait;

    void check() const;
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
