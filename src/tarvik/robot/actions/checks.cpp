#include "tarvik/robot/actions/checks.h"

#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/image/pixels.h"
#include "tarvik/logging/image.h"
#include "tarvik/lookup/layout.h"
#include "tarvik/robot/find_boxes.h"
#include "tarvik/search/errors.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

using Boxes = std::vector<BoundBox>;

struct Judged
{
    std::vector<SearchTarget> elements; // that the message names
    FoundTargets found;
    bool holds;
    std::string pronoun, text; // "are", "in row"
};

template <class Check>
void judge(const Check& check, const Judged& judged, const TarvikLoggerAdapter& logger)
{
    logger.info(fmt::format("[result] {} check_result={}", type_name(typeid(Check)), printed(judged.holds)),
                {.image = logging::Image(judged.found.screen).draw_boxes(judged.found.boxes)});
    if (judged.holds != check.assert_not)
        return;
    std::vector<std::string> names;
    for (const SearchTarget& element : judged.elements)
        names.push_back(element.text_form());
    throw CheckCommandError(fmt::format("{} {}{} {}",
                                        names.empty() ? "Element" : "Element(s) " + join(names, ", "),
                                        judged.pronoun, check.assert_not ? "" : " not", judged.text),
                            judged.elements, judged.found.screen);
}

template <class Check>
void log_start(const Check& check, const std::vector<SearchTarget>& elements,
               const TarvikLoggerAdapter& logger)
{
    std::string text = "-> " + type_name(typeid(Check));
    const RecordType& arguments = Check::record_type();
    for (const Field& field : arguments.fields()) {
        Value value = arguments.get(&check, field);
        if (target_in(value) || field.codec->takes_any_number())
            continue;
        auto* option = value.get_if<AnyMember>();
        text += fmt::format(" {}={}", field.name,
                            option ? member_at(*option->type, option->position).name : printed(value));
    }
    if (!elements.empty())
        text += ": " + joined_forms(elements, " && ");
    logger.info(text);
}

// `holds` takes the boxes in the order of the elements.
template <class Check, class Holds>
Boxes check_boxes(const Check& check, ServiceFactory& services, const TarvikLoggerAdapter& logger,
                  const std::vector<SearchTarget>& elements, Holds holds, std::string pronoun,
                  std::string text)
{
    log_start(check, elements, logger);
    FoundTargets found = find_boxes(services, elements);
    bool result = holds(found.boxes);
    judge(check, {elements, found, result, std::move(pronoun), std::move(text)}, logger);
    return found.boxes;
}

bool is_positioned(const Area& box, const Area& reference, LayoutPositions position,
                   LayoutComparisonMode mode)
{
    switch (position) {
    case LayoutPositions::IS_LEFT_OF:
        return is_lefter(box, reference, mode);
    case LayoutPositions::IS_RIGHT_OF:
        return is_righter(box, reference, mode);
    case LayoutPositions::IS_ABOVE:
        return is_above(box, reference, mode);
    case LayoutPositions::IS_BELOW:
        break;
    }
    return is_below(box, reference, mode);
}

bool is_like(const Color& color, const Color& expected, const std::optional<Color>& threshold)
{
    if (!threshold)
        return color.rgba() == expected.rgba();
    return std::abs(color.r() - expected.r()) <= threshold->r() &&
           std::abs(color.g() - expected.g()) <= threshold->g() &&
           std::abs(color.b() - expected.b()) <= threshold->b() &&
           std::abs(color.a() - expected.a()) <= threshold->a();
}

}

Boxes CheckAreInside::execute(ServiceFactory& services) const
{
    std::vector<SearchTarget> searched{container};
    searched.insert(searched.end(), elements.begin(), elements.end());
    log_start(*this, searched, logger());
    FoundTargets found = find_boxes(services, searched);
    std::ranges::rotate(found.boxes, found.boxes.begin() + 1);
    Boxes inner(found.boxes.begin(), found.boxes.end() - 1);
    const BoundBox& outer = found.boxes.back();
    judge(*this, {elements, found, are_inside(inner, outer, strict), "are", "inside of " + outer.text_form()},
          logger());
    return found.boxes;
}

Boxes CheckAreSimilarSize::execute(ServiceFactory& services) const
{
    return check_boxes(
        *this, services, logger(), elements,
        [&](const Boxes& boxes) { return are_similar_size(boxes, max_delta_x, max_delta_y); }, "do",
        "have similar size");
}

Boxes CheckHaveSize::execute(ServiceFactory& services) const
{
    auto has_size = [&](const BoundBox& box) { return is_similar_size(box, height, width, tolerance); };
    return check_boxes(
        *this, services, logger(), elements,
        [&](const Boxes& boxes) { return std::ranges::all_of(boxes, has_size); }, "do", "have expected size");
}

Boxes CheckHaveAspectRatio::execute(ServiceFactory& services) const
{
    auto has_ratio = [&](const BoundBox& box) { return has_aspect_ratio(box, expected_ratio, tolerance); };
    return check_boxes(
        *this, services, logger(), elements,
        [&](const Boxes& boxes) { return std::ranges::all_of(boxes, has_ratio); }, "do",
        "have expected ratio");
}

Boxes CheckAreInColumn::execute(ServiceFactory& services) const
{
    return check_boxes(
        *this, services, logger(), elements,
        [&](const Boxes& boxes) { return are_aligned_in_column(boxes, anchor, tolerance); }, "are",
        "in column");
}

Boxes CheckAreInRow::execute(ServiceFactory& services) const
{
    return check_boxes(
        *this, services, logger(), elements,
        [&](const Boxes& boxes) { return are_aligned_in_row(boxes, anchor, tolerance); }, "are", "in row");
}

Boxes CheckAreInColumns::execute(ServiceFactory& services) const
{
    return check_boxes(
        *this, services, logger(), elements,
        [&](const Boxes& boxes) {
            return are_spaced_in_columns(boxes, number_of_columns, max_delta_x, tolerance);
        },
        "are", fmt::format("in {} columns", number_of_columns.get()));
}

Boxes CheckAreInRows::execute(ServiceFactory& services) const
{
    return check_boxes(
        *this, services, logger(), elements,
        [&](const Boxes& boxes) { return are_spaced_in_rows(boxes, number_of_rows, max_delta_y, tolerance); },
        "are", fmt::format("in {} rows", number_of_rows.get()));
}

Boxes CheckAreInGrid::execute(ServiceFactory& services) const
{
    return check_boxes(
        *this, services, logger(), elements,
        [&](const Boxes& boxes) {
            return are_spaced_in_grid(boxes, number_of_rows, number_of_columns, max_delta_x, max_delta_y,
                                      tolerance);
        },
        "are", fmt::format("in {}x{} grid", number_of_rows.get(), number_of_columns.get()));
}

Boxes CheckIsPositioned::execute(ServiceFactory& services) const
{
    return check_boxes(
        *this, services, logger(), {element, reference},
        [&](const Boxes& boxes) {
            return is_positioned(boxes[0], boxes[1], direction_type, comparison_mode);
        },
        "are", "in specified position");
}

Boxes CheckAreWithinDistance::execute(ServiceFactory& services) const
{
    return check_boxes(
        *this, services, logger(), {first_element, second_element},
        [&](const Boxes& boxes) {
            return are_within_distance(boxes[0], boxes[1], max_delta_x, max_delta_y, comparison_mode);
        },
        "are", "within distance");
}

Boxes CheckAreIntersecting::execute(ServiceFactory& services) const
{
    return check_boxes(
        *this, services, logger(), elements,
        [&](const Boxes& boxes) { return are_intersecting(boxes, strict); }, "are", "intersecting");
}

Boxes CheckElementsColor::execute(ServiceFactory& services) const
{
    log_start(*this, elements, logger());
    FoundTargets found = find_boxes(services, elements);
    bool holds = std::ranges::all_of(found.boxes, [&](const BoundBox& box) {
        return is_like(get_dominant_color(crop_image(found.screen.image(), box)), expected_color, threshold);
    });
    judge(*this, {elements, found, holds, "do", "have expected color"}, logger());
    return found.boxes;
}

void CheckColor::execute(ServiceFactory& services) const
{
    constexpr double ENOUGH = 0.75;
    log_start(*this, {}, logger());
    Screen screen = services.image_collector_service()->get_stable_screen();
    auto working_area_service = services.working_area_service();
    Boxes drawn;
    if (auto area = working_area_service->working_area())
        drawn.push_back(*area);
    logger().debug(fmt::format("Looking for {} in {}", expected_color.get().text_form(),
                               drawn.empty() ? "the whole screen" : drawn[0].text_form()),
                   {.image = logging::Image(screen).draw_boxes(drawn)});
    Screen searched = working_area_service->crop_image(screen);
    bool holds = get_color_in_image_likelihood(searched.image(), expected_color) > ENOUGH;
    judge(*this, {{}, {screen, {}}, holds, "is", "color present"}, logger());
}

TARVIK_PLAIN_RECORD(CheckAreInside, elements, container, strict, assert_not)
TARVIK_PLAIN_RECORD(CheckAreSimilarSize, elements, max_delta_x, max_delta_y, assert_not)
TARVIK_PLAIN_RECORD(CheckHaveSize, elements, height, width, tolerance, assert_not)
TARVIK_PLAIN_RECORD(CheckHaveAspectRatio, elements, expected_ratio, tolerance, assert_not)
TARVIK_PLAIN_RECORD(CheckAreInColumn, elements, anchor, tolerance, assert_not)
TARVIK_PLAIN_RECORD(CheckAreInRow, elements, anchor, tolerance, assert_not)
TARVIK_PLAIN_RECORD(CheckAreInColumns, elements, number_of_columns, max_delta_x, tolerance, assert_not)
TARVIK_PLAIN_RECORD(CheckAreInRows, elements, number_of_rows, max_delta_y, tolerance, assert_not)
TARVIK_PLAIN_RECORD(CheckAreInGrid, elements, number_of_rows, number_of_columns, max_delta_x, max_delta_y,
                    tolerance, assert_not)
TARVIK_PLAIN_RECORD(CheckIsPositioned, element, reference, direction_type, comparison_mode, assert_not)
TARVIK_PLAIN_RECORD(CheckAreWithinDistance, first_element, second_element, max_delta_x, max_delta_y,
                    comparison_mode, assert_not)
TARVIK_PLAIN_RECORD(CheckAreIntersecting, elements, assert_not, strict)
TARVIK_PLAIN_RECORD(CheckElementsColor, elements, expected_color, assert_not, threshold)
TARVIK_PLAIN_RECORD(CheckColor, expected_color, assert_not)

}
