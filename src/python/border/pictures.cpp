#include "python/border/pictures.h"

#include "tarvik/base/errors.h"

#include <opencv2/imgproc.hpp>

namespace tarvik::python {

namespace {

constexpr const char* OWNER = "tarvik.Screen";

// The screen behind an array that the runtime gave out, unless a script cut or changed its shape.
const Screen* owner_of(const py::array& array)
{
    PyObject* base = py::detail::array_proxy(array.ptr())->base;
    if (!base || !PyCapsule_IsValid(base, OWNER))
        return nullptr;
    auto* screen = static_cast<const Screen*>(PyCapsule_GetPointer(base, OWNER));
    bool whole = array.ndim() == 3 && array.shape(0) == screen->height() &&
                 array.shape(1) == screen->width() && array.data() == screen->image().data;
    return whole ? screen : nullptr;
}

}

py::array screen_array(const Screen& screen)
{
    // The binding library imports it too, but under a lock that two threads can block each other with.
    py::module_::import("numpy");
    const cv::Mat& image = screen.image();
    py::capsule owner(new Screen(screen), OWNER, [](PyObject* capsule) {
        delete static_cast<Screen*>(PyCapsule_GetPointer(capsule, OWNER));
    });
    py::array array(
        py::dtype::of<std::uint8_t>(), {image.rows, image.cols, image.channels()},
        {static_cast<py::ssize_t>(image.step[0]), static_cast<py::ssize_t>(image.elemSize()), py::ssize_t(1)},
        image.data, owner);
    py::detail::array_proxy(array.ptr())->flags &= ~py::detail::npy_api::NPY_ARRAY_WRITEABLE_;
    return array;
}

// By name, because asking numpy would import it for scripts that have no pictures.
bool is_picture(py::handle object)
{
    for (PyTypeObject* type = Py_TYPE(object.ptr()); type; type = type->tp_base)
        if (type->tp_name == std::string_view("numpy.ndarray"))
            return true;
    return false;
}

void check_picture(const py::array& array)
{
    bool has_pixels =
        array.ndim() == 2 || (array.ndim() == 3 && (array.shape(2) == 3 || array.shape(2) == 4));
    if (!has_pixels || array.size() == 0 || !py::isinstance<py::array_t<std::uint8_t>>(array))
        throw ValueError("A picture must be an 8-bit array of height x width x 3 in blue-green-red order.");
}

Screen screen_from(py::handle object)
{
    auto array = py::reinterpret_borrow<py::array>(object);
    if (const Screen* owner = owner_of(array))
        return *owner;
    check_picture(array);
    bool grey = array.ndim() == 2;
    auto pixels = py::array_t<std::uint8_t, py::array::c_style | py::array::forcecast>::ensure(array);
    int channels = grey ? 1 : static_cast<int>(array.shape(2));
    cv::Mat shared(static_cast<int>(array.shape(0)), static_cast<int>(array.shape(1)), CV_8UC(channels),
                   const_cast<std::uint8_t*>(pixels.data()));
    cv::Mat image;
    if (channels == 3)
        image = shared.clone();
    else
        cv::cvtColor(shared, image, grey ? cv::COLOR_GRAY2BGR : cv::COLOR_BGRA2BGR);
    return Screen(std::move(image));
}

std::vector<BoundBox> boxes_to_draw(const std::vector<std::optional<BoundBox>>& boxes)
{
    std::vector<BoundBox> found;
    for (const std::optional<BoundBox>& box : boxes)
        if (box)
            found.push_back(*box);
    return found;
}

}
