#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"

// Each finds its elements and gives their boxes when they are as expected. Otherwise, and with `assert_not`
// when they are, it throws a CheckCommandError.
namespace tarvik {

struct CheckAreInside : BaseRobotAction<CheckAreInside, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<SearchTarget> container;
    bool strict = false;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const; // the container comes last
    static const RecordType& record_type();
};

struct CheckAreSimilarSize : BaseRobotAction<CheckAreSimilarSize, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<int> max_delta_x;
    Required<int> max_delta_y;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckHaveSize : BaseRobotAction<CheckHaveSize, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<int> height;
    Required<int> width;
    int tolerance = 0;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckHaveAspectRatio : BaseRobotAction<CheckHaveAspectRatio, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<double> expected_ratio; // width / height
    double tolerance = 0;            // as part of the ratio
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckAreInColumn : BaseRobotAction<CheckAreInColumn, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<LayoutAnchor> anchor;
    int tolerance = 0;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckAreInRow : BaseRobotAction<CheckAreInRow, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<LayoutAnchor> anchor;
    int tolerance = 0;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckAreInColumns : BaseRobotAction<CheckAreInColumns, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<int> number_of_columns;
    Required<int> max_delta_x;
    int tolerance = 0;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckAreInRows : BaseRobotAction<CheckAreInRows, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<int> number_of_rows;
    Required<int> max_delta_y;
    int tolerance = 0;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckAreInGrid : BaseRobotAction<CheckAreInGrid, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<int> number_of_rows;
    Required<int> number_of_columns;
    Required<int> max_delta_x;
    Required<int> max_delta_y;
    int tolerance = 0;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckIsPositioned : BaseRobotAction<CheckIsPositioned, "core.layout">
{
    Required<SearchTarget> element;
    Required<SearchTarget> reference;
    Required<LayoutPositions> direction_type;
    LayoutComparisonMode comparison_mode = LayoutComparisonMode::WHOLE;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckAreWithinDistance : BaseRobotAction<CheckAreWithinDistance, "core.layout">
{
    Required<SearchTarget> first_element;
    Required<SearchTarget> second_element;
    Required<int> max_delta_x;
    Required<int> max_delta_y;
    LayoutComparisonMode comparison_mode = LayoutComparisonMode::EXTREME;
    bool assert_not = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CheckAreIntersecting : BaseRobotAction<CheckAreIntersecting, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    bool assert_not = false;
    bool strict = false;

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Compares the most frequent colour of each element.
struct CheckElementsColor : BaseRobotAction<CheckElementsColor, "core.layout">
{
    AnyNumber<SearchTarget> elements;
    Required<Color> expected_color;
    bool assert_not = false;
    std::optional<Color> threshold; // how far each channel may be off; nothing = not at all

    std::vector<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Whether the working area holds a colour anywhere.
struct CheckColor : BaseRobotAction<CheckColor, "core.layout">
{
    Required<Color> expected_color;
    bool assert_not = false;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
