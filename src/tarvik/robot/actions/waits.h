#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/actions/find.h"

namespace tarvik {

struct WaitForElements : BaseRobotAction<WaitForElements, "core.wait">
{
    AnyNumber<SearchTarget> elements;
    int timeout = 60; // seconds; 0 = looks once, or as long as the user's implicit wait
    bool ignore_timeout_exception = false;
    CustomException exception_to_raise;

    void check() const;
    ManyBoxes execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct WaitUntilDisappear : BaseRobotAction<WaitUntilDisappear, "core.wait">
{
    AnyNumber<SearchTarget> elements; // no areas: they never disappear
    int timeout = 30;                 // seconds; 0 = looks once
    bool ignore_timeout_exception = false;
    CustomException exception_to_raise;

    void check() const;
    ManyBoxes execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
