/*
 * Gives Python the screenshot class of the log, the functions that draw logged pictures after a
 * run, and a few helpers for names, times and zipping. Drawing calls change one shared Image and
 * hand it back, so they can be chained. The rendering functions turn Python arguments into C++
 * values first, do the slow work inside without_lock, and build Python objects only once that is
 * over. Any new code here has to keep that order, because nothing inside without_lock may touch a
 * Python object.
 */
#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/image_metadata.h"
#include "tarvik/logging/image_render.h"
#include "tarvik/logging/zip_archive.h"

namespace tarvik::python {

using namespace logging;

namespace {

using logging::Image; // not the search object

void bind_image_class(py::module_& module)
{
    // The list may hold None, which arrives as an empty optional, so boxes_to_draw prepares it
    // before the Image sees it. The result is the same Image and not a copy.
    auto draw_boxes = [](Image& image, const std::vector<std::optional<BoundBox>>& boxes, bool draw_text,
                         bool no_text, bool normalized_text) -> Image& {
        return image.draw_boxes(boxes_to_draw(boxes), draw_text, no_text, normalized_text);
    };
    // Python passes four loose settings, which are packed here by position: thickness, line type,
    // shift, tip length. A None stays an empty optional, so the choice of a default is left to
    // arrowed_line.
    auto arrow = [](Image& image, const Point& start_point, const Point& end_point, const BgrColor& color,
                    std::optional<int> thickness, std::optional<int> line_type, std::optional<int> shift,
                    std::optional<double> tip_length) -> Image& {
        return image.arrowed_line(start_point, end_point, color, {thickness, line_type, shift, tip_length});
    };
    // Blue comes first, so red is {0, 0, 255}; {255, 0, 0} would draw in blue.
    const BgrColor RED{0, 0, 255}, BLACK{0, 0, 0};
    // By default pybind11 copies an object that is returned by lvalue reference. A chained call
    // would then draw on a copy and the first Image would miss the drawing.
    auto same = py::return_value_policy::reference;
    // The hash uses only the checksum of the screenshot, so drawing on an Image does not change
    // it, and two Images of one screenshot share a hash whatever is drawn on them. The shift by
    // one clears the top bit, which keeps the number within the signed range that Python uses for
    // hashes.
    py::class_<Image, std::shared_ptr<Image>>(module, "Image",
                                              R"(A screenshot for the log, with what is to be drawn on it.

    logger.info("Found the form", image=Image(screen).draw_boxes(boxes))

The drawings are made after the run. Colours are in blue-green-red order.)")
        .def(py::init<Screen>(), py::arg("image"))
        .def("draw_point", &Image::draw_point, py::arg("point"), py::arg("color") = RED, same,
             "Marks a point with a cross.")
        .def("draw_boxes", draw_boxes, py::arg("boxes"), py::arg("draw_text") = true,
             py::arg("no_text") = false, py::arg("normalized_text") = true, same,
             "Outlines boxes; None among them counts nothing.")
        .def("arrowed_line", arrow, py::arg("start_point"), py::arg("end_point"), py::arg("color") = BLACK,
             py::arg("thickness") = py::none(), py::arg("line_type") = py::none(),
             py::arg("shift") = py::none(), py::arg("tip_length") = py::none(), same, "Draws an arrow.")
        .def_property_readonly("image", &Image::screen, "The screenshot as it was.")
        .def_property_readonly("metadata", &Image::metadata, "The drawings.")
        .def_property_readonly(
            "processed_image", &Image::processed_image,
            "The screenshot with its drawings. What is added after the first use is not on it.")
        .def(
            "__eq__", [](const Image& a, const Image& b) { return a == b; }, py::is_operator())
        .def("__hash__",
             [](const Image& image) { return std::hash<std::string>()(image.screen().sha1()) >> 1; });
}

// Turns a Python bound into one of three forms: None gives an empty bound, a datetime gives a
// moment, and a time of day gives the duration since midnight. Anything else raises a TypeError.
TimeBound time_bound(py::object time)
{
    if (time.is_none())
        return {};
    py::module_ datetime = py::module_::import("datetime");
    if (py::isinstance(time, datetime.attr("datetime")))
        return py::cast<DateTime>(time);
    if (!py::isinstance(time, datetime.attr("time")))
        throw TypeError("A bound is a datetime or a time of day.");
    // Python cannot subtract two times of day, so the time is placed on the first day that
    // datetime knows and midnight of that day is taken off: 08:30 becomes 8 h 30 min, or 30600
    // seconds. The time zone is dropped first, because `day` has none and Python refuses to
    // subtract datetimes when only one has a zone.
    py::object day = datetime.attr("datetime").attr("min");
    return py::cast<Duration>(
        datetime.attr("datetime").attr("combine")(day, time.attr("replace")(py::arg("tzinfo") = py::none())) -
        day);
}

void bind_rendering(py::module_& module)
{
    auto render = [](const std::filesystem::path& metadata_json, const std::filesystem::path& image_path) {
        // All pictures are gathered before Python sees the first, so a long metadata file needs
        // memory for every one of them at once.
        std::vector<std::pair<std::string, cv::Mat>> images;
        without_lock([&] {
            generate_metadata_image(metadata_json, image_path,
                                    [&](const std::string& name, const cv::Mat& image) {
                                        // Copying a cv::Mat shares its pixels. The clone owns its
                                        // own, so the picture stays as it is even if the buffer
                                        // behind `image` is used again.
                                        images.emplace_back(name, image.clone());
                                    });
        });
        // The caller gets an iterator and not a list, so it can be walked through only once.
        return py::iter(py::cast(images));
    };
    auto render_all = [](const std::filesystem::path& input_folder,
                         const std::optional<std::filesystem::path>& output_folder,
                         std::optional<std::size_t> last_n_images, py::object since, py::object before,
                         std::optional<std::size_t> num_processes) {
        // A None count becomes 0, so passing 0 and passing nothing mean the same. The bounds are
        // converted here, before without_lock, because time_bound works on Python objects.
        RenderOptions options{.output_folder = output_folder,
                              .last_n_images = last_n_images.value_or(0),
                              .since = time_bound(since),
                              .before = time_bound(before),
                              .num_processes = num_processes.value_or(0)};
        without_lock([&] { generate_image_logs_from_metadata(input_folder, options); });
    };
    module.def("generate_metadata_image", render, py::arg("metadata_json"), py::arg("image_path"),
               "Gives (file name, picture) for every line of a metadata file, with that line's drawings.");
    module.def("generate_image_logs_from_metadata", render_all, py::arg("input_folder"),
               py::arg("output_folder") = py::none(), py::arg("last_n_images") = py::none(),
               py::arg("since") = py::none(), py::arg("before") = py::none(),
               py::arg("num_processes") = py::none(),
               "Draws the pictures of a run that is over. `since` and `before` are moments or times of day.");
    module.def(
        "get_datetime_from_metadata_file",
        [](const std::filesystem::path& json_file, py::object timezone_info) {
            py::object time = py::cast(get_datetime_from_metadata_file(json_file));
            // Replacing tzinfo relabels the time without moving the clock: 14:00 with a zone of
            // +02:00 becomes 14:00+02:00, not 16:00.
            return timezone_info.is_none() ? time : time.attr("replace")(py::arg("tzinfo") = timezone_info);
        },
        py::arg("json_file"), py::arg("timezone_info") = py::none(),
        "When the screenshot of a metadata file was taken.");
    module.def("construct_image_name", &construct_image_name, py::arg("timestamp"), py::arg("logger_name"),
               py::arg("logger_level"));
    module.def("compress_folder", &compress_folder, py::arg("log_folder"), unlocked(),
               "Writes <folder>.zip beside the folder.");
}

}

void bind_log_images(py::module_& module)
{
    bind_records<MethodDrawPoint, MethodDrawBoxes, MethodArrowedLine, ImageLogRecord, ImageMetadataLog>(
        module);
    bind_image_class(module);
    bind_rendering(module);
}

}
