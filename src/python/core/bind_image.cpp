#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/image/animation.h"
#include "tarvik/image/color.h"
#include "tarvik/image/draw_boxes.h"
#include "tarvik/image/image_file.h"
#include "tarvik/image/lines.h"
#include "tarvik/image/pixels.h"
#include "tarvik/image/regions.h"
#include "tarvik/image/screen_codec.h"

namespace tarvik::python {

namespace {

void bind_looks(py::module_& module)
{
    module.def("sha1_hash_img", &Screen::sha1, py::arg("image"), "Equal for equal pictures only.");
    module.def("crop_image", &crop_image, py::arg("image"), py::arg("box"), "The part inside the box.");
    module.def("resize_image", &resize_image, py::arg("image"), py::arg("width"), py::arg("height"),
               "Exactly this size: scaled as a whole and centred on black.");
    module.def("get_dominant_color", &get_dominant_color, py::arg("image"), "The most frequent colour.");
    module.def("get_color_in_image_likelihood", &get_color_in_image_likelihood, py::arg("image"),
               py::arg("expected"), "1.0 when the picture holds the colour, 0.0 when it holds none like it.");
    module.def(
        "differences_as_bound_box",
        [](const cv::Mat& image_1, const cv::Mat& image_2, double area_threshold, double length_threshold) {
            auto found = differences_as_bound_box(image_1, image_2, area_threshold, length_threshold);
            return std::pair(found.by_structure, found.by_pixels);
        },
        py::arg("image_1"), py::arg("image_2"), py::arg("area_threshold") = 0.01,
        py::arg("length_threshold") = 0.05, "The regions that have changed, found in two ways.");
    module.def("find_by_floodfill", &find_by_floodfill, py::arg("image"), py::arg("area"),
               "The region of even colour around the area's bottom-right point.");

    bind_enumerations<ImageLineType>(module);
    py::class_<ImageLine>(module, "ImageLine", "A straight line in a picture.")
        .def(py::init([](int x1, int y1, int x2, int y2) {
                 return ImageLine{x1, y1, x2, y2};
             }),
             py::arg("x1"), py::arg("y1"), py::arg("x2"), py::arg("y2"))
        .def_readonly("x1", &ImageLine::x1)
        .def_readonly("y1", &ImageLine::y1)
        .def_readonly("x2", &ImageLine::x2)
        .def_readonly("y2", &ImageLine::y2)
        .def_property_readonly("l_type", &ImageLine::l_type)
        .def_property_readonly("angle", &ImageLine::angle)
        .def("to_bbox", &ImageLine::to_bbox);
    module.def("detect_lines", &detect_lines, py::arg("image"), py::arg("threshold") = 200,
               py::arg("min_line_length") = 100, py::arg("max_line_gap") = 10);
}

}

void bind_image(py::module_& module)
{
    register_object_form(typeid(Screen),
                         {[](const Opaque& opaque) -> py::object {
                              return screen_array(*static_cast<const Screen*>(opaque.object.get()));
                          },
                          [](py::handle object, Value& value) {
                              if (!is_picture(object))
                                  return false;
                              value = value_of(screen_from(object));
                              return true;
                          }});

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
    copy_as_itself(module.attr("Color"));
    bind_looks(module);

    module.def(
        "draw_boxes",
        [](py::array image, const std::vector<std::optional<BoundBox>>& boxes, bool draw_text, bool no_text,
           bool normalized_text) {
            std::vector<BoundBox> found = boxes_to_draw(boxes);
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
    module.def("create_and_save_gif", &create_and_save_gif, py::arg("path"), py::arg("frames"),
               py::arg("seconds_per_frame"), py::arg("optimize") = true, unlocked());
    module.def(
        "create_and_save_mp4",
        [](const std::filesystem::path& path, const std::vector<cv::Mat>& frames,
           std::pair<int, int> resolution, std::optional<double> frames_per_second) {
            create_and_save_mp4(path, frames, {resolution.first, resolution.second},
                                frames_per_second.value_or(VIDEO_FRAMES_PER_SECOND));
        },
        py::arg("path"), py::arg("frames"), py::arg("resolution") = std::pair(1920, 1080),
        py::arg("frames_per_second") = py::none(), unlocked());
}

}
