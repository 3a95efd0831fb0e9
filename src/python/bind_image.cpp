/*
 * Lets scripts draw on, load, save and animate pictures, and gives them the Color class. It first
 * registers how a Screen inside a generic value turns into an array and back, so code that handles
 * values of any type can carry pictures too. The functions then take Python arrays, have the C++
 * library do the work on its own picture types, and convert the result on the way out.
 */
#include "bind.h"
#include "scripts.h"

#include "tarvik/image/animation.h"
#include "tarvik/image/color.h"
#include "tarvik/image/draw_boxes.h"
#include "tarvik/image/image_file.h"
#include "tarvik/image/pixels.h"
#include "tarvik/image/screen_codec.h"

namespace tarvik::python {

void bind_image(py::module_& module)
{
    // The first function turns a held Screen into an array, the second tries the way back from a
    // Python object.
    register_object_form(typeid(Screen),
                         {[](const Opaque& opaque) -> py::object {
                              return screen_array(*static_cast<const Screen*>(opaque.object.get()));
                          },
                          [](py::handle object, Value& value) {
                              // False means that the object is no picture. The value is then left
                              // untouched.
                              if (!is_picture(object))
                                  return false;
                              value = value_of(screen_from(object));
                              return true;
                          }});

    // `is_operator` makes a comparison with some other type give NotImplemented, so `color == 3`
    // is False and raises no TypeError. Defining `__eq__` alone would make the class unhashable,
    // hence the `__hash__` beside it.
    py::class_<Color>(module, "Color", "A colour of 0 to 255 a channel with an alpha of 0 to 1.")
        .def(py::init<int, int, int, double>(), py::arg("r"), py::arg("g"), py::arg("b"), py::arg("a") = 1.0)
        .def_property_readonly("r", &Color::r)
        .def_property_readonly("g", &Color::g)
        .def_property_readonly("b", &Color::b)
        .def_property_readonly("a", &Color::a)
        .def_property_readonly("rgba", &Color::rgba)
        .def_property_readonly("rgb", [](const Color& color) { return py::tuple(py::cast(color.rgb())); })
        .def_property_readonly("bgr", [](const Color& color) { return py::tuple(py::cast(color.bgr())); })
        .def(
            "__eq__", [](const Color& a, const Color& b) { return a == b; }, py::is_operator())
        .def("__hash__", [](const Color& color) { return std::hash<Color>()(color); })
        .def("__repr__", &Color::text_form);
    // The properties of Color are read-only, so copy and deepcopy may share one object.
    copy_as_itself(module.attr("Color"));

    module.def(
        "draw_boxes",
        [](py::array image, const std::vector<std::optional<BoundBox>>& boxes, bool draw_text, bool no_text,
           bool normalized_text) {
            std::vector<BoundBox> found = boxes_to_draw(boxes);
            // Without a box to draw, the array comes back as it is and the conversion to a Screen
            // and back is spared.
            if (found.empty())
                return image;
            return screen_array(
                Screen(draw_boxes(screen_from(image).image(), found, {draw_text, no_text, normalized_text})));
        },
        py::arg("image"), py::arg("boxes"), py::arg("draw_text") = true, py::arg("no_text") = false,
        py::arg("normalized_text") = true,
        "A copy of the picture with the boxes outlined and captioned. None among them counts nothing.");
    module.def("load_image", &load_image, py::arg("filepath"), unlocked(),
               "None when the file holds no picture.");
    module.def("save_image", &save_image, py::arg("file_path"), py::arg("image"),
               py::arg("create_dir") = true, unlocked(),
               "Writes a picture in the format of the extension. Warns and gives False when it cannot.");
    module.def("clamp_image_to_max_size", &clamp_image_to_max_size, py::arg("image"),
               py::arg("max_elements") = MAX_IMAGE_ELEMENTS);
    // The guard covers only the call itself: pybind11 converts the arguments before it releases
    // the lock. Other Python threads can run while the file is written.
    module.def("create_and_save_gif", &create_and_save_gif, py::arg("path"), py::arg("frames"),
               py::arg("seconds_per_frame"), py::arg("optimize") = true,
               py::call_guard<py::gil_scoped_release>());
    module.def(
        "create_and_save_mp4",
        [](const std::filesystem::path& path, const std::vector<cv::Mat>& frames,
           std::pair<int, int> resolution, std::optional<double> frames_per_second) {
            // The body runs without the interpreter lock and so may touch C++ values only. A rate
            // of None becomes VIDEO_FRAMES_PER_SECOND here.
            create_and_save_mp4(path, frames, {resolution.first, resolution.second},
                                frames_per_second.value_or(VIDEO_FRAMES_PER_SECOND));
        },
        py::arg("path"), py::arg("frames"), py::arg("resolution") = std::pair(1920, 1080),
        py::arg("frames_per_second") = py::none(), py::call_guard<py::gil_scoped_release>());
}

}
