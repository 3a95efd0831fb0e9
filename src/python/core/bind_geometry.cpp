#include "bind.h"

#include "tarvik/geometry/bound_box.h"
#include "tarvik/geometry/distance.h"
#include "tarvik/geometry/plain_text.h"
#include "tarvik/geometry/reading_order.h"
#include "tarvik/geometry/results.h"
#include "tarvik/text/regex.h"

namespace tarvik::python {

namespace {

bool is_box(py::handle object)
{
    const AnyRecord* record = record_in(object);
    return record && record->type == &BoundBox::record_type();
}

const Area* area_in(py::handle object)
{
    const AnyRecord* record = record_in(object);
    if (!record || (record->type != &Area::record_type() && record->type != &BoundBox::record_type()))
        return nullptr;
    return static_cast<const Area*>(record->object.get());
}

// The former way to change a box or an area; None leaves a field as it is.
template <class T>
T copied(T& self, std::optional<int> x_min, std::optional<int> y_min, std::optional<int> x_max,
         std::optional<int> y_max, ValueMap changes = {})
{
    for (auto [name, value] :
         {std::pair("x_min", x_min), {"y_min", y_min}, {"x_max", x_max}, {"y_max", y_max}})
        if (value)
            changes.set(name, *value);
    return self.copy(changes);
}

void bind_areas(py::module_& module)
{
    RecordClass<Point>(module)
        .positional({"x", "y"})
        .property("xy", &Point::xy)
        .property("length", &Point::length)
        .def("distance_to", &Point::distance_to, py::arg("other"))
        .def("move", &Point::move, py::arg("offset_x"), py::arg("offset_y"))
        .def("scale", &Point::scale, py::arg("scale_x"), py::arg("scale_y"))
        .def("__add__", &Point::operator+, py::is_operator())
        .def(
            "__sub__", [](Point& a, const Point& b) { return a - b; }, py::is_operator())
        .def("__mul__", &Point::operator*, py::is_operator())
        .def("__rmul__", &Point::operator*, py::is_operator())
        .def("__str__", &Point::text_form)
        .def("__repr__", &Point::debug_form);
    RecordClass<UiSize>(module).positional({"width", "height"}).property("area", &UiSize::area);

    RecordClass<Area> area(module);
    area.positional({"x_min", "y_min", "x_max", "y_max"})
        .def_static("from_points", &Area::from_points, py::arg("p1"), py::arg("p2"))
        .property("width", &Area::width)
        .property("height", &Area::height)
        .property("area", &Area::area)
        .property("upper_left_point", &Area::upper_left_point)
        .property("upper_middle_point", &Area::upper_middle_point)
        .property("upper_right_point", &Area::upper_right_point)
        .property("center_left_point", &Area::center_left_point)
        .property("center_point", &Area::center_point)
        .property("center_right_point", &Area::center_right_point)
        .property("bottom_left_point", &Area::bottom_left_point)
        .property("bottom_middle_point", &Area::bottom_middle_point)
        .property("bottom_right_point", &Area::bottom_right_point)
        .def("is_intersecting", &Area::is_intersecting, py::arg("other"), py::arg("strict") = false,
             "Touching edges count, unless strict.")
        .def("is_inside", &Area::is_inside, py::arg("other"), py::arg("strict") = false)
        .def(
            "intersection",
            [](Area& self, py::args others) {
                Area common = self;
                for (py::handle other : others) {
                    const Area* area = area_in(other);
                    if (!area)
                        throw TypeError(std::string("An area has no intersection with a ") +
                                        Py_TYPE(other.ptr())->tp_name);
                    common = common.intersection(*area);
                }
                return common;
            },
            "The rectangle common to all; ValueError when there is none.")
        .def("iou", &Area::iou, py::arg("other"), "Intersection over union, 0 to 1.")
        .def("area_inside_to_full_ratio", &Area::area_inside_to_full_ratio, py::arg("other"))
        .def("axes_inside_to_reference_ratio", &Area::axes_inside_to_reference_ratio, py::arg("other"))
        .def(
            "translate", [](Area& self, int dx, int dy) { return self.translate(dx, dy); }, py::arg("dx"),
            py::arg("dy"))
        .def(
            "copy",
            [](Area& self, std::optional<int> x_min, std::optional<int> y_min, std::optional<int> x_max,
               std::optional<int> y_max) { return copied(self, x_min, y_min, x_max, y_max); },
            "Deprecated: use model_copy(update=...).", py::arg("x_min") = py::none(),
            py::arg("y_min") = py::none(), py::arg("x_max") = py::none(), py::arg("y_max") = py::none())
        .def("__str__", &Area::text_form)
        .def("__repr__", &Area::text_form)
        .def(
            "__lt__", [](Area& self, const Area& other) { return reads_before(self, other); },
            py::is_operator())
        .def("__hash__", [](Area& self) { return std::hash<Area>()(self) >> 1; });
    // An area and a box are equal when their rectangles are; two boxes must agree in more.
    py::object equal_records = area.object().attr("__eq__");
    add_method(area.object(), "__eq__", [equal_records](py::handle self, py::handle other) -> py::object {
        const Area* a = area_in(self);
        const Area* b = area_in(other);
        if (!a || !b)
            return equal_records(self, other);
        if (is_box(self) && is_box(other))
            return py::bool_(static_cast<const BoundBox&>(*a) == static_cast<const BoundBox&>(*b));
        return py::bool_(*a == *b);
    });
    // The opposite of it, in place of the records' own.
    area.object().attr("__ne__") = py::module_::import("builtins").attr("object").attr("__ne__");
}

}

void bind_geometry(py::module_& module)
{
    bind_areas(module);
    bind_records<IconInfo>(module);
    RecordClass<BoundBox> box(module);
    box.positional({"x_min", "y_min", "x_max", "y_max", "label", "score", "extra"})
        .def_static("from_points", &BoundBox::from_points, py::arg("p1"), py::arg("p2"),
                    py::arg("label") = TarvikCoreElementLabels::DEFAULT)
        .def_static("from_area", &BoundBox::from_area, py::arg("area"),
                    py::arg("label") = TarvikCoreElementLabels::AREA_TYPE_BOX)
        .property("identifier", [](BoundBox& box) { return box.identifier.text(); })
        .property("checkbox_state", &BoundBox::checkbox_state)
        .property("plain_text", [](BoundBox& box) { return plain_text(box); })
        .property("sha1_hash", &BoundBox::sha1_hash)
        .def("model_dump_comparable", &BoundBox::model_dump_comparable)
        .def("model_dump_json_comparable", &BoundBox::model_dump_json_comparable)
        .def(
            "translate", [](BoundBox& self, int dx, int dy) { return self.translate(dx, dy); }, py::arg("dx"),
            py::arg("dy"))
        .def(
            "copy",
            [](BoundBox& self, std::optional<int> x_min, std::optional<int> y_min, std::optional<int> x_max,
               std::optional<int> y_max, const Value& label, const Value& score, const Value& extra) {
                return copied(self, x_min, y_min, x_max, y_max,
                              {{"label", label}, {"score", score}, {"extra", extra}});
            },
            "Deprecated: use model_copy(update=...).", py::arg("x_min") = py::none(),
            py::arg("y_min") = py::none(), py::arg("x_max") = py::none(), py::arg("y_max") = py::none(),
            py::arg("label") = py::none(), py::arg("score") = py::none(), py::arg("extra") = py::none())
        .def("__format__", &BoundBox::format, py::arg("specification"))
        .def("__str__", &BoundBox::text_form)
        .def("__repr__", &BoundBox::debug_form)
        .def("__hash__", [](BoundBox& self) { return std::hash<BoundBox>()(self) >> 1; });

    module.def(
        "merge_bboxes",
        [](const std::vector<BoundBox>& boxes, bool text_boxes, const std::vector<BoundBox>& additional,
           std::optional<TarvikCoreElementLabels> label) {
            return merge_bboxes(boxes, {text_boxes, additional, label});
        },
        py::arg("boxes"), py::arg("text_boxes") = true,
        py::arg("additional_text_boxes") = std::vector<BoundBox>(), py::arg("label") = py::none());
    module.def("calculate_distance", &calculate_distance, py::arg("a"), py::arg("b"), "In pixels.");
    module.def("calculate_normalized_distance", &calculate_normalized_distance, py::arg("a"), py::arg("b"),
               py::arg("ui_size"), "As part of the screen's width and height.");
    module.def("align_y_coordinates", &align_y_coordinates, py::arg("boxes"),
               py::arg("ignore_threshold") = 25);
    module.def("convert_get_result_to_list", &convert_get_result_to_list, py::arg("result"),
               "The boxes of a robot's search in one list, whatever it gave.");
    module.def("convert_get_result_to_box", &convert_get_result_to_box, py::arg("result"),
               "The one box of a robot's search, or None; ValueError when there are several.");
    module.def("convert_to_word_boxes", &convert_to_word_boxes, py::arg("lines"),
               "The words of lines of text.");
}

}
