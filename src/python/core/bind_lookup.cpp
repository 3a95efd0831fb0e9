/*
 * Gives Python a `layout` submodule of yes-or-no questions about one area, a pair of areas or a
 * list of them. Nearly all functions are bound directly, and the work is done in the lookup
 * library. The argument objects made at the top are shared between the bindings, so a changed name
 * or default there changes every function that uses it.
 */
#include "bind.h"

#include "tarvik/lookup/layout.h"

namespace pybind11::detail {

// Lets Areas be filled from a Python sequence, element by element, into a new container. The
// specialisation has to stand above the bindings, because a template cannot be specialised after
// it has been used for that type.
template <>
struct type_caster<tarvik::Areas> : list_caster<tarvik::Areas, tarvik::Area>
{
};

}

namespace tarvik::python {

void bind_lookup(py::module_& parent)
{
    py::module_ module = parent.def_submodule("layout", "Yes-or-no questions about where elements stand.");
    const py::arg element("element"), elements("elements"), other("other");
    const py::arg_v strict = py::arg("strict") = false;
    // pybind11 converts a default to a Python object right here, not when the function is called.
    // The enumeration must therefore be known to Python before bind_lookup runs.
    const py::arg_v whole = py::arg("comparison_mode") = LayoutComparisonMode::WHOLE;

    module.def("is_inside", &is_inside, element, py::arg("container"), strict);
    module.def("are_inside", &are_inside, elements, py::arg("container"), strict);
    // Python callers pass four separate margins, which are packed by position as top, bottom,
    // left, right. All are ints, so the compiler would not notice a swapped pair; the lambda's
    // parameters and the py::arg list must keep the same order.
    module.def(
        "is_inside_with_margins",
        [](const Area& element, const Area& container, int top, int bottom, int left, int right,
           int tolerance, bool strict) {
            return is_inside_with_margins(element, container, {top, bottom, left, right}, tolerance, strict);
        },
        element, py::arg("container"), py::arg("top_margin") = 0, py::arg("bottom_margin") = 0,
        py::arg("left_margin") = 0, py::arg("right_margin") = 0, py::arg("tolerance") = 4, strict);
    module.def("is_similar_size", &is_similar_size, element, py::arg("h"), py::arg("w"),
               py::arg("tolerance") = 4);
    module.def("are_similar_size", &are_similar_size, elements, py::arg("dx") = 4, py::arg("dy") = 4);
    module.def("has_aspect_ratio", &has_aspect_ratio, element, py::arg("expected_ratio"),
               py::arg("tolerance") = 0.05, "Width to height.");
    module.def("are_aligned_in_column", &are_aligned_in_column, elements,
               py::arg("anchor") = LayoutAnchor::BOTH, py::arg("tolerance") = 1);
    module.def("are_aligned_in_row", &are_aligned_in_row, elements, py::arg("anchor") = LayoutAnchor::BOTH,
               py::arg("tolerance") = 1);
    // Rows and columns make the caller state a tolerance, while the grid below falls back to 0.
    module.def("are_spaced_in_rows", &are_spaced_in_rows, elements, py::arg("num_rows"), py::arg("dy"),
               py::arg("tolerance"));
    module.def("are_spaced_in_columns", &are_spaced_in_columns, elements, py::arg("num_columns"),
               py::arg("dx"), py::arg("tolerance"));
    module.def("are_spaced_in_grid", &are_spaced_in_grid, elements, py::arg("number_of_rows"),
               py::arg("number_of_columns"), py::arg("dx"), py::arg("dy"), py::arg("tolerance") = 0);
    module.def("is_lefter", &is_lefter, element, other, whole);
    module.def("is_righter", &is_righter, element, other, whole);
    module.def("is_above", &is_above, element, other, whole);
    module.def("is_below", &is_below, element, other, whole);
    // The default here is EXTREME, so the shared `whole` argument must not be used.
    module.def("are_within_distance", &are_within_distance, py::arg("first"), py::arg("second"),
               py::arg("dx"), py::arg("dy"), py::arg("comparison_mode") = LayoutComparisonMode::EXTREME);
    // `strict` has no default here, unlike the shared argument of that name, so each caller has to
    // decide whether touching counts.
    module.def("are_intersecting", &are_intersecting, elements, py::arg("strict"),
               "Any two of them; touching counts unless strict.");
}

}
