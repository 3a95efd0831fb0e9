#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <optional>
#include <pybind11/numpy.h>
#include <vector>

namespace py = pybind11;

namespace tarvik::python {

// A screen is a read-only array over the same pixels: nothing is copied, and a screen that comes back from a
// script keeps its fingerprint. Scripts that draw take a copy() first.
py::array screen_array(const Screen& screen);
Screen screen_from(py::handle array);       // throws ValueError for what is no 8-bit picture
bool is_picture(py::handle object);         // an array, whatever it holds
void check_picture(const py::array& array); // throws as `screen_from` does

// Scripts draw the results of their searches, None among them.
std::vector<BoundBox> boxes_to_draw(const std::vector<std::optional<BoundBox>>& boxes);

}

namespace pybind11::detail {

template <>
struct type_caster<tarvik::Screen>
{
    PYBIND11_TYPE_CASTER(tarvik::Screen, const_name("numpy.ndarray"));

    bool load(handle source, bool)
    {
        if (!source.is_none() && !tarvik::python::is_picture(source))
            return false;
        value = source.is_none() ? tarvik::Screen() : tarvik::python::screen_from(source);
        return true;
    }
    static handle cast(const tarvik::Screen& screen, return_value_policy, handle)
    {
        return screen.empty() ? none().release() : tarvik::python::screen_array(screen).release();
    }
};

template <>
struct type_caster<cv::Mat>
{
    PYBIND11_TYPE_CASTER(cv::Mat, const_name("numpy.ndarray"));

    bool load(handle source, bool)
    {
        if (!tarvik::python::is_picture(source))
            return false;
        value = tarvik::python::screen_from(source).image();
        return true;
    }
    static handle cast(const cv::Mat& image, return_value_policy policy, handle parent)
    {
        return type_caster<tarvik::Screen>::cast(tarvik::Screen(image), policy, parent);
    }
};

}
