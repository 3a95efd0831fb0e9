/*
 * Places each text of a screen, from top to bottom, with the controls that it labels. Matching
 * needs all texts in its constructor, because it works out there how labels stand on this screen
 * before any text is placed. After add_text has seen every text, empty buttons become inputs, then
 * texts are handed on between icons, inputs, buttons and boxes, and finish_groups tidies the
 * result. These steps share controls_; a control gets its UIGroup with its first text, and
 * matched_ points to the same groups, so later additions show there too.
 */
#include "tarvik/recognition/text_matching.h"

#include "tarvik/constants/switches.h"
#include "tarvik/geometry/distance.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/recognition/field_labels.h"
#include "tarvik/recognition/pictured_buttons.h"
#include "tarvik/recognition/switch_labels.h"
#include "tarvik/recognition/told_controls.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <span>

namespace tarvik {

namespace {

using enum UIElementType;
using Anchor = Point (Area::*)() const;

bool is_field(UIElementType type)
{
    return type == INPUT_ELEMENT || type == TEXT_AREA_ELEMENT;
}

struct AnchorPair
{
    Anchor control, text;
};

// Where the label of a control stands: the closest of these pairs of points counts.
std::span<const AnchorPair> label_anchors(UIElementType control, bool is_right_to_left)
{
    // The label stands to the left: the middle of the control's left edge is measured against the
    // middle of the text's right edge. If a field begins at x = 100 and a label level with it ends
    // at x = 90, the gap of 10 counts, however long the label is.
    static constexpr AnchorPair LEFT = {&Area::center_left_point, &Area::center_right_point};
    static constexpr AnchorPair RIGHT = {&Area::center_right_point, &Area::center_left_point};
    static constexpr AnchorPair ABOVE_OR_LEFT[] = {{&Area::upper_left_point, &Area::bottom_left_point}, LEFT};
    static constexpr AnchorPair ABOVE_OR_RIGHT[] = {{&Area::upper_right_point, &Area::bottom_right_point},
                                                    RIGHT};
    static constexpr AnchorPair INSIDE[] = {{&Area::center_point, &Area::center_point}};
    static constexpr AnchorPair BESIDE[] = {LEFT, RIGHT};
    static constexpr AnchorPair AT_THE_TOP[] = {{&Area::upper_left_point, &Area::upper_left_point}};
    static constexpr AnchorPair RIGHT_OR_BELOW[] = {{&Area::upper_right_point, &Area::upper_left_point},
                                                    RIGHT,
                                                    {&Area::bottom_right_point, &Area::bottom_left_point},
                                                    {&Area::bottom_middle_point, &Area::upper_middle_point}};
    switch (control) {
    case INPUT_ELEMENT:
        if (is_right_to_left)
            return ABOVE_OR_RIGHT;
        return ABOVE_OR_LEFT;
    case BUTTON_ELEMENT:
        return INSIDE;
    case CHECK_BOX_ELEMENT:
    case RADIO_BUTTON_ELEMENT:
    case TOGGLE_ELEMENT:
        return BESIDE;
    case TEXT_AREA_ELEMENT:
        return AT_THE_TOP;
    case ICON_ELEMENT:
        return RIGHT_OR_BELOW;
    default:
        // Predicted texts never get here, since the constructor sets them apart. Any other kind
        // without anchors makes closest_to throw as soon as it is compared with a text.
        throw ValueError("Unknown element type: '" + printed(control) + "'");
    }
}

double label_distance(const UIElement& control, const Area& text, const UiSize& screen, bool is_right_to_left)
{
    double closest = std::numeric_limits<double>::infinity();
    for (auto [control_anchor, text_anchor] : label_anchors(control.type, is_right_to_left))
        closest = std::min(closest, calculate_normalized_distance((control.bound_box.*control_anchor)(),
                                                                  (text.*text_anchor)(), screen));
    return closest;
}

// A control while it collects its texts.
struct Control
{
    UIElement element;
    UIGroupPtr group;                           // once it has a text
    std::vector<const Control*> enclosing = {}; // of an icon: the controls it lies in
    std::vector<BoundBox> labels = {};          // their places, where the target tells

    bool is_icon() const { return element.type == ICON_ELEMENT; }
    bool is_inner_icon() const { return !enclosing.empty(); }
    bool tells_caption() const { return element.type == BUTTON_ELEMENT && !element.bound_box.text.empty(); }
};

class Matching
{
public:
    Matching(const std::vector<BoundBox>& predictions, const std::vector<const BoundBox*>& texts,
             const UiSize& screen, double threshold);

    void add_text(const BoundBox& text);
    bool is_joined_to_input(const Control& control) const;
    std::vector<BoundBox>
    turn_empty_buttons_into_inputs(const std::function<bool(const Area& control)>& shows_picture);
    void label_inner_icons();
    void label_inputs_by_icons();
    void label_boxes_by_buttons();
    void finish_groups();

    std::vector<UIGroupPtr> matched() const { return matched_; }
    std::vector<UIGroupPtr> unmatched() const;

private:
    struct Closest
    {
        Control* control = nullptr;
        double distance = std::numeric_limits<double>::infinity();
    };

    Closest closest_to(const Area& text, bool inputs_only = false);
    Closest named_by(const Area& text);
    bool shows_only_an_icon(const Control& control) const;
    bool is_label(const BoundBox& text, const Closest& closest) const;
    UIGroup& group_of(Control& control);
    void find_labels(const std::vector<const BoundBox*>& texts);
    Control& control_at(const Area& place);
    bool name_switches(const BoundBox& text);

    // Must not grow or be reordered once the constructor has filled it: enclosing and Closest hold
    // pointers into it, and control_of_prediction_ holds indexes.
    std::vector<Control> controls_;
    std::vector<std::size_t> control_of_prediction_; // equal predictions share a control
    std::vector<UIGroupPtr> matched_;                // in the order in which they got their first text
    UiSize screen_;
    double threshold_;
    // Can be built only when the controls are known. The constructor fills it through find_labels,
    // so the other methods use it without a check.
    std::optional<FieldLabels> labels_;
    std::vector<SwitchLabel> switch_labels_;
    std::vector<BoundBox> labels_of_hidden_; // fields, as the target tells
};

Matching::Matching(const std::vector<BoundBox>& predictions, const std::vector<const BoundBox*>& texts,
                   const UiSize& screen, double threshold)
    : screen_(screen), threshold_(threshold)
{
    for (const BoundBox& box : predictions) {
        if (box.label == TarvikCoreElementLabels::TEXT_ELEMENT) {
            labels_of_hidden_.push_back(box);
            continue;
        }
        UIElement element(box);
        // Taken out before the search below, so predictions that differ just in their inner boxes
        // count as one control. The labels of the first are kept, those of a later equal one are
        // dropped.
        std::vector<BoundBox> labels = std::exchange(element.bound_box.text_boxes, {});
        auto same = std::ranges::find(controls_, element, &Control::element);
        // For a new element the search stops at end(), whose offset is the index that push_back is
        // about to fill. Predictions A, B, A give the indexes 0, 1, 0 and two controls.
        control_of_prediction_.push_back(same - controls_.begin());
        if (same == controls_.end())
            controls_.push_back({std::move(element), nullptr, {}, std::move(labels)});
    }
    // Needs a loop of its own after the first: adding more controls could move the vector's
    // elements and leave these pointers dangling.
    for (Control& icon : controls_)
        for (const Control& control : controls_)
            if (icon.is_icon() && !control.is_icon() &&
                icon.element.bound_box.is_inside(control.element.bound_box))
                icon.enclosing.push_back(&control);
    find_labels(texts);
}

void Matching::find_labels(const std::vector<const BoundBox*>& texts)
{
    // Fields are among the others too, which are all controls but switches and icons. So a text
    // inside a button does not count as outside, while one that lies just in an icon does.
    std::vector<Area> fields, others;
    std::vector<BoundBox> switches, outside, outside_of_fields;
    for (const Control& control : controls_) {
        const BoundBox& place = control.element.bound_box;
        if (is_switch(control.element.type))
            switches.push_back(place);
        else if (!control.is_icon())
            others.push_back(place);
        if (is_field(control.element.type))
            fields.push_back(place);
    }
    for (const BoundBox* text : texts) {
        auto holds_text = [&](const Area& control) { return text->is_inside(control); };
        if (std::ranges::any_of(fields, holds_text))
            continue;
        outside_of_fields.push_back(*text);
        if (std::ranges::none_of(others, holds_text) && std::ranges::none_of(switches, holds_text))
            outside.push_back(*text);
    }
    for (const Control& control : controls_) // perhaps the sign in front of a field
        if (!is_field(control.element.type) && !is_switch(control.element.type) &&
            std::ranges::none_of(
                fields, [&](const Area& field) { return control.element.bound_box.is_inside(field); }))
            outside.push_back(control.element.bound_box);
    // The order matters, as labels_of_switches asks the finished labels_. The fields are moved
    // away here, so nothing below may read them.
    labels_.emplace(std::move(fields), outside);
    switch_labels_ = labels_of_switches(std::move(switches), others, outside_of_fields, *labels_);
}

Control& Matching::control_at(const Area& place)
{
    // The place must be the box of a control in the list, because the result is used without a
    // check; callers rely on FieldLabels and labels_of_switches to return places that they were
    // given. Icons are skipped, as one could cover the same area as a field.
    return *std::ranges::find_if(
        controls_, [&](const Control& one) { return !one.is_icon() && one.element.bound_box == place; });
}

UIGroup& Matching::group_of(Control& control)
{
    // The element is copied into the group, so a later change to the control's element does not
    // reach it. This moment also fixes the place in matched_.
    if (!control.group) {
        control.group = std::make_shared<UIGroup>(control.element);
        matched_.push_back(control.group);
    }
    return *control.group;
}

// As the entries of a side bar do, whose icons stand closer to the text of the next one than fields to
// theirs.
bool Matching::shows_only_an_icon(const Control& control) const
{
    // An icon counts when it takes more than half of the control's width: one 30 wide does so in a
    // control of 50, as 60 > 50, but not in one of 200.
    return std::ranges::any_of(controls_, [&](const Control& icon) {
        return std::ranges::count(icon.enclosing, &control) > 0 &&
               2 * icon.element.bound_box.width() > control.element.bound_box.width();
    });
}

Matching::Closest Matching::closest_to(const Area& text, bool inputs_only)
{
    Closest closest;
    for (Control& control : controls_) {
        if (control.is_inner_icon() || control.tells_caption() ||
            (inputs_only && (control.element.type != INPUT_ELEMENT || shows_only_an_icon(control))))
            continue;
        double distance = label_distance(control.element, text, screen_, labels_->is_right_to_left());
        // Of two controls at the same distance the earlier one in controls_ wins, because only a
        // smaller distance replaces it.
        if (distance < closest.distance)
            closest = {&control, distance};
    }
    return closest;
}

// A field without a name may begin closer below a label than the one beside it.
Matching::Closest Matching::named_by(const Area& text)
{
    Closest closest = closest_to(text);
    // As y grows downwards, this keeps the closest control unless it is a field and the centre of
    // the text is no lower than its upper edge. Only then is a field beside the text worth asking
    // for.
    if (!closest.control || !is_field(closest.control->element.type) ||
        text.center_point().y > closest.control->element.bound_box.y_min)
        return closest;
    const Area* beside = labels_->field_clearly_beside(text);
    // The field beside the text wins even when it is farther away. Its own distance goes with it,
    // so is_label still applies its limits.
    for (Control& control : controls_)
        if (beside && control.element.bound_box == *beside && is_field(control.element.type))
            return {&control, label_distance(control.element, text, screen_, labels_->is_right_to_left())};
    return closest;
}

// The label of an input may stand far to the side of it, but only on its row, and when no other comes first.
bool Matching::is_label(const BoundBox& text, const Closest& closest) const
{
    if (!closest.control)
        return false;
    const UIElement& control = closest.control->element;
    // Switches get their names from name_switches, so a text that is merely close must not join
    // one.
    if (is_switch(control.type))
        return false;
    const bool is_above = text.y_max <= control.bound_box.center_point().y;
    if (labels_->is_over_name(text, control.bound_box) ||
        (control.type == INPUT_ELEMENT && is_above && labels_->is_cell(text)))
        return false;
    if (closest.distance <= threshold_)
        return true;
    // Beyond the threshold an input has a second chance, with a limit of its own, if the text is
    // known to name just this field. Boxes are compared by value, since the returned pointer does
    // not lead into controls_.
    const Area* field = labels_->field_named_by(text);
    return control.type == INPUT_ELEMENT && field && *field == control.bound_box &&
           closest.distance <= MappingServiceConstants::ALTERNATIVE_INPUT_DIST_THRESHOLD;
}

// A line above or below a row of them may hold several names.
bool Matching::name_switches(const BoundBox& text)
{
    // Each switch gets just its own name, not the whole line, so a line with two names labels two
    // switches.
    bool is_name = false;
    for (const auto& [name, place] : switch_labels_)
        if (name.is_inside(text)) {
            group_of(control_at(place)).append_text_element(UIElement(name));
            is_name = true;
        }
    return is_name;
}

// Tries the strongest evidence first and stops at the first that holds: a control around the text,
// a label that the target tells, the name of a switch, a field in front of it, and at last the
// distance. A text for which none holds ends up in no group.
void Matching::add_text(const BoundBox& text)
{
    UIElement element(text);
    bool is_inside_a_control = false;
    for (Control& control : controls_) {
        // Nested controls each get the text, but an inner icon waits for label_inner_icons.
        if (control.is_inner_icon() || !text.is_inside(control.element.bound_box))
            continue;
        group_of(control).append_text_element(element);
        is_inside_a_control = true;
    }
    if (is_inside_a_control) {
        name_switches(text);
        return;
    }
    auto holds_text = [&](const Area& label) { return holds_most_of(label, text); };
    // The fields of these labels are out of view, so the text is dropped before it could be taken
    // for the label of a visible neighbour.
    if (std::ranges::any_of(labels_of_hidden_, holds_text))
        return;
    auto told = std::ranges::find_if(
        controls_, [&](const Control& control) { return std::ranges::any_of(control.labels, holds_text); });
    if (told != controls_.end())
        return group_of(*told).append_text_element(element);
    if (name_switches(text))
        return;
    if (const Area* field = labels_->field_before(text)) // in a row of such whose names stand behind them
        return group_of(control_at(*field)).append_text_element(element);
    if (Closest closest = named_by(text); is_label(text, closest))
        group_of(*closest.control).append_text_element(element);
}

// The sign in front of a field, or the button at its end.
bool Matching::is_joined_to_input(const Control& control) const
{
    // Slack for each edge that has to meet. A field at x 100 to 400 and y 50 to 80 is joined by a
    // button at x 398 to 430 and y 52 to 79: tops differ by 2, bottoms by 1, the touching sides by
    // 2, and the button is less than half as wide.
    constexpr int BORDER = 4;
    const Area& part = control.element.bound_box;
    return std::ranges::any_of(controls_, [&](const Control& other) {
        const Area& field = other.element.bound_box;
        return other.element.type == INPUT_ELEMENT && 2 * part.width() < field.width() &&
               std::abs(part.y_min - field.y_min) <= BORDER && std::abs(part.y_max - field.y_max) <= BORDER &&
               (std::abs(part.x_max - field.x_min) <= BORDER || std::abs(part.x_min - field.x_max) <= BORDER);
    });
}

std::vector<BoundBox>
Matching::turn_empty_buttons_into_inputs(const std::function<bool(const Area& control)>& shows_picture)
{
    // Collected first and changed afterwards, because is_joined_to_input looks for inputs in
    // controls_: a button turned during the search could change the answer for those after it.
    std::vector<Control*> empty;
    // A missing group means a button without text only once add_text has seen all texts. Without a
    // shows_picture function, no button is taken to show one.
    for (Control& control : controls_)
        if (control.element.type == BUTTON_ELEMENT && !control.group && !is_joined_to_input(control) &&
            !shows_only_an_icon(control) && !(shows_picture && shows_picture(control.element.bound_box)))
            empty.push_back(&control);
    std::vector<BoundBox> turned;
    for (Control* button : empty) {
        Control& control = *button;
        // Type and label must change together, as the group is created from this element later.
        // Only controls without a group are changed, so no group keeps the old type. labels_ is
        // not rebuilt and does not know the new input.
        control.element.type = INPUT_ELEMENT;
        control.element.bound_box.label = TarvikCoreElementLabels::INPUT_ELEMENT;
        turned.push_back(control.element.bound_box);
    }
    return turned;
}

void Matching::label_inner_icons()
{
    for (Control& icon : controls_)
        for (const Control* control : icon.enclosing)
            if (control->group)
                group_of(icon).append_texts_of(*control->group);
}

void Matching::label_inputs_by_icons()
{
    // Comes after label_inner_icons, so what a field takes from an icon beside it is not handed on
    // to the icons inside that field.
    for (const Control& icon : controls_) {
        if (!icon.is_icon() || icon.is_inner_icon() || !icon.group)
            continue;
        Closest input = closest_to(icon.element.bound_box, true);
        if (input.control && input.distance <= threshold_)
            group_of(*input.control).append_texts_of(*icon.group);
    }
}

// What a box is for may stand on a button directly behind it.
void Matching::label_boxes_by_buttons()
{
    for (Control& box : controls_) {
        if (box.group || (box.element.type != CHECK_BOX_ELEMENT && box.element.type != RADIO_BUTTON_ELEMENT))
            continue;
        const Area& place = box.element.bound_box;
        for (const Control& button : controls_) {
            const Area& other = button.element.bound_box;
            // For a box at x 10 to 30 and a button from x = 35 the gap is 5, less than the box's
            // width of 20, so the button is near enough. A negative gap means that the button
            // overlaps the box or stands in front of it.
            const int gap = other.x_min - place.x_max, middle = place.center_point().y;
            if (button.element.type == BUTTON_ELEMENT && button.group && gap >= 0 && gap < place.width() &&
                other.y_min < middle && middle < other.y_max)
                group_of(box).append_texts_of(*button.group);
        }
    }
}

void Matching::finish_groups()
{
    for (const UIGroupPtr& group : matched_) {
        // Writing the boxes back drops the duplicates that append_text_element lets in.
        group->rewrite_text_boxes(group->text_boxes());
        std::vector<BoundBox> words;
        for (const BoundBox& box : group->text_boxes())
            if (box.text_type == BBoxExtraConstants::TEXT_TYPE_WORD)
                words.push_back(box);
        // The merged box joins the single words, so that a search can find the phrase as well.
        // This has to wait until no pass can bring more words.
        if (words.size() > 1)
            group->append_unique_text_boxes({merge_bboxes(in_reading_order(std::move(words)))});
    }
}

std::vector<UIGroupPtr> Matching::unmatched() const
{
    std::vector<UIGroupPtr> groups;
    // Goes by predictions, not controls: an element predicted twice yields two groups here if it
    // got no text, but a single one in matched_ if it did.
    for (std::size_t control : control_of_prediction_)
        if (!controls_[control].group)
            groups.push_back(std::make_shared<UIGroup>(controls_[control].element));
    return groups;
}

}

std::vector<UIGroupPtr>
ObjectTextMatchingService::convert_ocr_data_to_ui_groups(const std::vector<BoundBox>& ocr_data)
{
    std::vector<UIGroupPtr> groups;
    // The text is both the element and its own label, so a box of another kind makes the
    // constructor throw.
    for (const BoundBox& box : ocr_data)
        groups.push_back(std::make_shared<UIGroup>(UIElement(box), UIElement(box)));
    return groups;
}

std::vector<UIGroupPtr>
ObjectTextMatchingService::convert_prediction_data_to_ui_groups(const std::vector<BoundBox>& predictions)
{
    std::vector<UIGroupPtr> groups;
    for (const BoundBox& box : predictions)
        groups.push_back(std::make_shared<UIGroup>(UIElement(box)));
    return groups;
}

std::vector<UIGroupPtr> ObjectTextMatchingService::merge_ocr_data_with_prediction_data(
    const std::vector<BoundBox>& ocr_data, const std::vector<BoundBox>& prediction_data, const UiSize& screen,
    double dist_threshold, bool return_matches, bool return_non_matches,
    const std::function<bool(const Area& control)>& shows_picture) const
{
    std::vector<const BoundBox*> texts;
    for (const BoundBox& text : ocr_data)
        texts.push_back(&text);
    // This order decides which group comes first and how the texts follow each other in it. Texts
    // with the same upper edge keep the order of ocr_data.
    std::ranges::stable_sort(texts, {}, [](const BoundBox* text) { return text->y_min; });

    Matching matching(prediction_data, texts, screen, dist_threshold);
    for (const BoundBox* text : texts)
        matching.add_text(*text);
    for (const BoundBox& box : matching.turn_empty_buttons_into_inputs(shows_picture))
        logger().debug("Switched BUTTON without text to INPUT, " + box.text_form());
    matching.label_inner_icons();
    matching.label_inputs_by_icons();
    matching.label_boxes_by_buttons();
    matching.finish_groups();

    std::vector<UIGroupPtr> groups;
    if (return_matches)
        groups = matching.matched();
    if (return_non_matches)
        std::ranges::copy(matching.unmatched(), std::back_inserter(groups));
    return groups;
}

std::vector<UIGroupPtr>
ObjectTextMatchingService::merge_ocr_data_with_prediction_data(const std::vector<BoundBox>& ocr_data,
                                                               const std::vector<BoundBox>& prediction_data,
                                                               const Screen& screen) const
{
    return merge_ocr_data_with_prediction_data(
        ocr_data, prediction_data, UiSize(screen.width(), screen.height()),
        MappingServiceConstants::MAPPING_DISTANCE_THRESHOLD, true, true,
        [&](const Area& control) { return shows_picture(control, screen); });
}

}
