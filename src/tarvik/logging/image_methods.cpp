/*
 * Describes the drawings on a log screenshot as records that can be stored, read back and carried
 * out later. For reading, the steps given to before() and convert() bring older entries into the
 * current form, and the check of method_name tells which kind an entry is. draw() runs the
 * descriptions on one image in list order, so later drawings cover earlier ones.
 */
#include "tarvik/logging/image_methods.h"

#include "tarvik/base/text.h"
#include "tarvik/image/draw_boxes.h"

#include <opencv2/imgproc.hpp>

namespace tarvik::logging {

namespace {

cv::Point point(const Pixel& pixel)
{
    return {pixel[0], pixel[1]};
}

cv::Scalar scalar(const BgrColor& color)
{
    return cv::Scalar(color[0], color[1], color[2]);
}

// The name tells the kinds apart, also while a reader tries one after the other.
template <class Method>
void only_this_method(const std::string& name, Problems& problems)
{
    if (name != Method::NAME)
        problems.add(std::string("must be '") + Method::NAME + "'");
}

// Older logs: {"name": "_process_draw_point", "args": [[10, 20], [0, 0, 255]]}. The names are those of the
// arguments, in their order.
auto read_former_form(std::vector<std::string> argument_names)
{
    // The names move into the returned function, since it outlives this call.
    return [names = std::move(argument_names)](Value& input, Problems&) {
        if (!input.is_map())
            return;
        ValueMap& fields = input.as_map();
        // "_process_draw_point" becomes "draw_point", the name that only_this_method compares.
        if (const Value* name = fields.find("name"); name && name->is_text())
            fields["method_name"] = replace_all(name->as_text(), "_process_", "");
        const Value* arguments = fields.find("args");
        if (!arguments || !arguments->is_list())
            return;
        // Copied because the list lies in the same map to which the loop adds fields.
        const ValueList values = arguments->as_list();
        // Stops at the end of the shorter list: with the names "point" and "color" but a single
        // value, only "point" is set.
        for (std::size_t i = 0; i < std::min(names.size(), values.size()); ++i)
            fields[names[i]] = values[i];
    };
}

void read_options(Value& input, Problems&) // of older "draw_boxes" entries
{
    // Also a copy, as the loop writes to the map that holds it. An entry "draw_text": false in
    // kwargs becomes the field draw_text of the record itself.
    const Value options = input["kwargs"];
    if (options.is_map())
        for (const auto& [name, value] : options.as_map())
            input.as_map().set(name, value);
}

void read_boxes(Value& boxes, Problems&)
{
    // Null counts as no boxes; a value that is neither null nor a list stays as it is.
    if (boxes.is_null())
        boxes = ValueList{};
    else if (boxes.is_list())
        boxes = convert_old_boxes_format(boxes.as_list());
}

}

void MethodDrawPoint::execute(cv::Mat& image) const
{
    cv::drawMarker(image, logging::point(point), scalar(color), cv::MARKER_CROSS, 15, 2);
}

void MethodDrawBoxes::execute(cv::Mat& image) const
{
    // draw_boxes returns the picture with the boxes; it replaces the one passed in, so that the
    // methods after this one draw on it.
    image = tarvik::draw_boxes(image, boxes, {draw_text, no_text, normalized_text});
}

void MethodArrowedLine::execute(cv::Mat& image) const
{
    auto option = [&](const char* name, double otherwise) {
        const Value* value = kwargs.find(name);
        // An option that is missing or not a number falls back to the value given, which is
        // OpenCV's own default. Whole-number options are cut, not rounded: a thickness of 2.7
        // becomes 2.
        return value && value->is_number() ? value->as_number() : otherwise;
    };
    // The tip is a fraction of the arrow's length: 0.1 gives 20 pixels for an arrow of 200.
    cv::arrowedLine(image, logging::point(start_point), logging::point(end_point), scalar(color),
                    static_cast<int>(option("thickness", 1)),
                    static_cast<int>(option("line_type", cv::LINE_8)), static_cast<int>(option("shift", 0)),
                    option("tipLength", 0.1));
}

// clang-format off
const RecordType& MethodDrawPoint::record_type()
{
    static const RecordType type = RecordBuilder<MethodDrawPoint>("MethodDrawPoint")
        .field("method_name", &MethodDrawPoint::method_name).required().check(only_this_method<MethodDrawPoint>)
        .field("point", &MethodDrawPoint::point).required()
        .field("color", &MethodDrawPoint::color).required()
        .before(read_former_form({"point", "color"}));
    return type;
}

const RecordType& MethodDrawBoxes::record_type()
{
    static const RecordType type = RecordBuilder<MethodDrawBoxes>("MethodDrawBoxes")
        .field("method_name", &MethodDrawBoxes::method_name).required().check(only_this_method<MethodDrawBoxes>)
        .field("boxes", &MethodDrawBoxes::boxes).required().convert(read_boxes)
        .field("draw_text", &MethodDrawBoxes::draw_text)
        .field("no_text", &MethodDrawBoxes::no_text)
        .field("normalized_text", &MethodDrawBoxes::normalized_text)
        .before(read_former_form({"boxes"}))
        .before(read_options);
    return type;
}

const RecordType& MethodArrowedLine::record_type()
{
    // Here kwargs stays a field of its own and is not spread over the record as for boxes, since
    // execute() looks up its options there.
    static const RecordType type = RecordBuilder<MethodArrowedLine>("MethodArrowedLine")
        .field("method_name", &MethodArrowedLine::method_name).required().check(only_this_method<MethodArrowedLine>)
        .field("start_point", &MethodArrowedLine::start_point).required()
        .field("end_point", &MethodArrowedLine::end_point).required()
        .field("color", &MethodArrowedLine::color).required()
        .field("kwargs", &MethodArrowedLine::kwargs)
        .before(read_former_form({"start_point", "end_point", "color"}));
    return type;
}
// clang-format on

void draw(cv::Mat& image, const std::vector<ImageMethod>& methods)
{
    for (const ImageMethod& method : methods)
        std::visit([&](const auto& drawing) { drawing.execute(image); }, method);
}

}
