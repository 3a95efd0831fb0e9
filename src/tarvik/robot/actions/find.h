#pragma once

#include "tarvik/image/screen_codec.h"
#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"
#include "tarvik/robot/find_boxes.h"

#include <array>

namespace tarvik {

struct SetImage : BaseRobotAction<SetImage, "core.find">
{
    Required<Screen> screen;

    void execute(ServiceFactory& services) const; // throws TypeError on a live robot
    static const RecordType& record_type();
};

struct GetElements : BaseRobotAction<GetElements, "core.find">
{
    AnyNumber<SearchTarget> elements;
    std::optional<Screen> screen; // becomes the screen of a robot of still images
    bool ignore_exception = false;
    CustomException exception_to_raise;

    ManyBoxes execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// The texts and the elements of a screen as they were recognised, without regard to the working area.
struct GetRawElements : BaseRobotAction<GetRawElements, "core.find">
{
    bool text_elements = false;
    bool ui_elements = false;
    std::optional<Screen> screen;

    std::array<std::vector<BoundBox>, 2> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SeeElements : BaseRobotAction<SeeElements, "core.find">
{
    AnyNumber<SearchTarget> elements;
    bool assert_not = false;

    ManyBoxes execute(ServiceFactory& services) const; // throws CheckCommandError
    static const RecordType& record_type();
};

struct SeeAnyElement : BaseRobotAction<SeeAnyElement, "core.find">
{
    OneOrMany<UIElementType> types; // none = any
    std::optional<std::vector<std::string>> exclude_texts;

    bool execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct DisableCrossValidation : BaseRobotAction<DisableCrossValidation, "core.find">
{
    bool enable = false;

    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
