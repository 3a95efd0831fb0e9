/*
 * Exposes three calculations on boxes that scripts use to narrow the area of a search.
 */
#include "bind.h"

#include "tarvik/runner/working_area.h"

namespace tarvik::python {

void bind_runner(py::module_& module)
{
    module.def("get_min_enclosing_area", &get_min_enclosing_area, py::arg("boxes"), py::arg("extent_x") = 0,
               py::arg("extent_y") = 0, "The box around all boxes, widened on all sides.");
    module.def("get_min_area_from_reference", &get_min_area_from_reference, py::arg("boxes"),
               py::arg("reference"), py::arg("radius"), py::arg("extent_x") = 0, py::arg("extent_y") = 0,
               "The box around those whose centre lies near the reference's; None without any.");
    module.def(
        "expand_area_to_border",
        [](const BoundBox& area, std::pair<int, int> display) {
            // The display comes as a Python tuple such as (1920, 1080), which pybind11 reads as a
            // pair; the braces turn it into the size type of the C++ function.
            return expand_area_to_border(area, {display.first, display.second});
        },
        py::arg("area"), py::arg("display") = std::pair(1920, 1080),
        "Grows the area on all sides alike until it meets the nearest border of the display.");
}

}
