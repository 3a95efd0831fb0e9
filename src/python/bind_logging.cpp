/*
 * Puts the runtime's log into the Python submodule `logging`: loggers, handlers, pictures with
 * drawings, rendering after a run, scoped settings and the context of one run. Records and
 * handlers cross in both directions: a script's handler is wrapped in a ScriptHandler so that a
 * C++ logger can call it, and a Python record is copied into a LogRecord before a C++ handler sees
 * it. Longer work runs without the interpreter lock, so Python objects are converted before the
 * lock is given up and results after it is back. Code that the runtime calls and that needs Python
 * goes through in_script.
 */
#include "bind.h"
#include "script_logs.h"

#include "tarvik/config/load.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/logging/console_protocol.h"
#include "tarvik/logging/constants.h"
#include "tarvik/logging/context.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/image_handler.h"
#include "tarvik/logging/image_metadata.h"
#include "tarvik/logging/image_render.h"
#include "tarvik/logging/scoped_setting.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/run/init_logging.h"
#include "tarvik/run/steps_run_handler.h"

namespace tarvik::python {

using namespace logging;

namespace {

using logging::Image; // not the search object

// The holder is a shared_ptr because loggers and Python objects own a handler together. LogHandler
// as the base has to be registered before a class made with this alias.
template <class T>
using Handler = py::class_<T, LogHandler, std::shared_ptr<T>>;

// The loggers of scripts stand on these; see loggers.py.
void bind_loggers(py::module_& module)
{
    // A handler of the runtime is added as it is, under shared ownership. Anything else counts as
    // a script's own handler and gets a new wrapper.
    auto add = [](Logger& logger, py::object handler) {
        if (py::isinstance<LogHandler>(handler))
            logger.add_handler(py::cast<std::shared_ptr<LogHandler>>(handler));
        else
            logger.add_handler(
                std::make_shared<ScriptHandler>(handler, ScriptHandler::Takes::runtime_records));
    };
    // A script's handler sits inside a wrapper, so it is found by asking the wrapper what it
    // holds. A runtime handler is found by identity: pybind11 gives back the existing Python
    // object for a C++ object it already knows.
    auto remove = [](Logger& logger, py::object handler) {
        for (const auto& mine : logger.handlers())
            if (auto* script = dynamic_cast<ScriptHandler*>(mine.get());
                script ? script->holds(handler) : py::cast(mine).is(handler))
                logger.remove_handler(mine.get());
    };
    // With the nodelete holder, the end of a Python object never destroys the logger behind it.
    // The two flags go through lambdas because they are read with load() and cannot be bound as
    // plain fields.
    py::class_<Logger, std::unique_ptr<Logger, py::nodelete>>(module, "RuntimeLogger")
        .def_property("level", &Logger::level, &Logger::set_level)
        .def_property(
            "disabled", [](const Logger& logger) { return logger.disabled.load(); },
            [](Logger& logger, bool disabled) { logger.disabled = disabled; })
        .def_property(
            "propagate", [](const Logger& logger) { return logger.propagate.load(); },
            [](Logger& logger, bool propagate) { logger.propagate = propagate; })
        .def("chosen_level", &Logger::chosen_level)
        .def("has_handlers", &Logger::has_handlers)
        .def("handle", &forward_record)
        .def("add_handler", add)
        .def("remove_handler", remove);
    module.def("is_picture",
               [](py::handle image) { return is_picture(image) || py::isinstance<Image>(image); });
    // The reference policy fits the nodelete holder: Python gets the logger itself, neither copied
    // nor owned.
    module.def("runtime_logger", &logger_named, py::return_value_policy::reference);
    // The lambda drops the logger that comes back, so pybind11 has nothing to convert.
    module.def("start_simple_logger", [] { get_simple_logger(); });
}

// Reduces a Python time zone to one fixed offset. None gives an offset of zero.
UtcOffset offset_of(py::object zone)
{
    if (zone.is_none())
        return {};
    // The offset is the one in force at this moment. A zone with summer time that stands at +02:00
    // now gives two hours, and a handler made with it is not told when the clocks change.
    py::object now = py::module_::import("datetime").attr("datetime").attr("now")(zone);
    return std::chrono::duration_cast<UtcOffset>(py::cast<Duration>(now.attr("utcoffset")()));
}

// The two overloads of `shown` decide what a buffer's entry looks like in Python, and bind_buffer
// picks one by the entry type. Text goes out unchanged.
std::string shown(const std::string& line)
{
    return line;
}

std::pair<std::string, std::shared_ptr<Image>> shown(const NamedImage& named)
{
    // Image is bound with a shared_ptr to a non-const Image as its holder, hence the cast. The
    // Python object shares the picture with the entry, so drawing on it changes that same picture.
    return {named.name, std::const_pointer_cast<Image>(named.image)};
}

// What readers of a buffer do with it: count, iterate, index from either end, clear.
template <class T>
void bind_buffer(py::module_& module, const char* name)
{
    using Buffer = LogBuffer<T>;
    // Builds a new list on each call. A script thus iterates over the state at the time of the
    // call, whatever the log adds meanwhile.
    auto entries = [](const Buffer& buffer) {
        py::list list;
        for (const T& entry : buffer.entries())
            list.append(py::cast(shown(entry)));
        return list;
    };
    // There is no constructor here, so scripts cannot make a buffer themselves and get one from a
    // handler's `buffer`.
    py::class_<Buffer>(module, name, "The newest entries of a log, oldest first.")
        .def_property_readonly("maxlen", &Buffer::capacity, "How many entries it keeps.")
        .def("__len__", [](const Buffer& buffer) { return buffer.entries().size(); })
        .def("__iter__", [entries](const Buffer& buffer) { return py::iter(entries(buffer)); })
        .def("__getitem__",
             [entries](const Buffer& buffer, py::object index) {
                 // The list's own indexing supplies negative indexes, slices and IndexError. The
                 // price is that `buffer[-1]` on 500 entries converts all 500 first.
                 return entries(buffer).attr("__getitem__")(index);
             })
        .def("clear", &Buffer::clear, "Drops all entries.");
}

void bind_handlers(py::module_& module)
{
    // Has to come before the handlers below, which name it as their base: pybind11 refuses a class
    // whose base is not registered.
    py::class_<LogHandler, std::shared_ptr<LogHandler>>(
        module, "LogHandler", "A handler of the runtime. Loggers take it like one of the standard library.")
        .def_property("level", &LogHandler::level, &LogHandler::set_level)
        .def("setLevel", &LogHandler::set_level, py::arg("level"))
        .def(
            "handle",
            [](LogHandler& handler, py::object record) {
                // The copy needs the interpreter, so it is made first. The handler then works on
                // C++ data alone and other Python threads can go on.
                LogRecord copy = runtime_record(record);
                without_lock([&] { handler.handle(copy); });
            },
            py::arg("record"))
        .def("close", &LogHandler::close, unlocked());

    bind_buffer<std::string>(module, "TextBuffer");
    bind_buffer<NamedImage>(module, "ImageBuffer");
    // Takes a signed int so that a negative size can still be seen. Cast straight to size_t, -1
    // would become the largest size there is. Both 0 and -1 end in a ValueError, while 1 is the
    // smallest size that passes.
    auto checked = [](int size) {
        if (size <= 0)
            throw ValueError("buffer size must be > 0, current=" + std::to_string(size));
        return static_cast<std::size_t>(size);
    };
    // `buffer` is bound as a reference into the handler, and pybind11 keeps the handler alive as
    // long as a script holds its buffer.
    Handler<TextBufferHandler>(module, "TextBufferHandler", "Keeps the newest lines of the log in `buffer`.")
        .def(py::init([checked](int size, py::object zone) {
                 return std::make_shared<TextBufferHandler>(checked(size), debug_formatter(offset_of(zone)));
             }),
             py::arg("size"), py::arg("timestamp_tz") = py::none())
        .def_readonly("buffer", &TextBufferHandler::buffer);
    Handler<ImageBufferHandler>(
        module, "ImageBufferHandler",
        "Keeps the newest pictures of the log in `buffer`, each as (file name, picture).")
        .def(py::init([checked](int size, py::object zone) {
                 return std::make_shared<ImageBufferHandler>(checked(size), offset_of(zone));
             }),
             py::arg("size"), py::arg("timestamp_tz") = py::none())
        .def_readonly("buffer", &ImageBufferHandler::buffer);
    Handler<ImageHandler>(module, "ImageHandler", "Writes the pictures of the log into a run folder.")
        .def(py::init([](const std::filesystem::path& output_dir, py::object zone) {
                 return std::make_shared<ImageHandler>(output_dir, offset_of(zone));
             }),
             py::arg("output_dir"), py::arg("timestamp_tz") = py::none())
        .def_readonly("image_dir", &ImageHandler::image_dir)
        .def_readonly("metadata_dir", &ImageHandler::metadata_dir);
}

void bind_image_class(py::module_& module)
{
    // Drops the None entries and keeps the order of the rest, so [a, None, b] is drawn as a, b.
    auto draw_boxes = [](Image& image, const std::vector<std::optional<BoundBox>>& boxes, bool draw_text,
                         bool no_text, bool normalized_text) -> Image& {
        std::vector<BoundBox> found;
        for (const auto& box : boxes)
            if (box)
                found.push_back(*box);
        return image.draw_boxes(std::move(found), draw_text, no_text, normalized_text);
    };
    // Gathers the four optional settings into one argument. What the script leaves out stays
    // empty, and the C++ side chooses the value.
    auto arrow = [](Image& image, const Point& start_point, const Point& end_point, const BgrColor& color,
                    std::optional<int> thickness, std::optional<int> line_type, std::optional<int> shift,
                    std::optional<double> tip_length) -> Image& {
        return image.arrowed_line(start_point, end_point, color, {thickness, line_type, shift, tip_length});
    };
    // In blue-green-red order, pure red is (0, 0, 255).
    const BgrColor RED{0, 0, 255}, BLACK{0, 0, 0};
    // The drawing methods give back the image they were called on, not a copy, so calls can be
    // chained on one object.
    auto same = py::return_value_policy::reference;
    // The hash rests on the SHA-1 of the screenshot alone, so adding a drawing does not move an
    // image that is already in a set or a dict. Images that share a screenshot but differ in their
    // drawings get the same hash, which a dict allows. The shift by one bit keeps the number
    // within the positive range of a signed integer of that width.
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

// Turns a script's bound into one of three forms: empty for None, a moment for a datetime, or the
// time since midnight for a time of day.
TimeBound time_bound(py::object time)
{
    if (time.is_none())
        return {};
    py::module_ datetime = py::module_::import("datetime");
    if (py::isinstance(time, datetime.attr("datetime")))
        return py::cast<DateTime>(time);
    // A plain `datetime.date` ends here as well, since it is neither of the two.
    if (!py::isinstance(time, datetime.attr("time")))
        throw TypeError("A bound is a datetime or a time of day.");
    // The day serves only as a midnight to subtract, so any day would do. 14:30 is put on it,
    // midnight is taken away, and 14 hours 30 minutes remain. The time zone has to go first,
    // because Python refuses to subtract a datetime without a zone from one that has it.
    py::object day = datetime.attr("datetime").attr("min");
    return py::cast<Duration>(
        datetime.attr("datetime").attr("combine")(day, time.attr("replace")(py::arg("tzinfo") = py::none())) -
        day);
}

void bind_rendering(py::module_& module)
{
    // Collects all pictures before it returns, so an error shows at the call and not halfway
    // through the iteration, and the pictures are all in memory together.
    auto render = [](const std::filesystem::path& metadata_json, const std::filesystem::path& image_path) {
        std::vector<std::pair<std::string, cv::Mat>> images;
        without_lock([&] {
            generate_metadata_image(metadata_json, image_path,
                                    [&](const std::string& name, const cv::Mat& image) {
                                        // Copies of a cv::Mat share their pixels. The clone gives
                                        // each collected picture its own, whatever happens to the
                                        // argument after the callback returns.
                                        images.emplace_back(name, image.clone());
                                    });
        });
        // Converting to Python needs the lock, so it waits until the block above is done.
        return py::iter(py::cast(images));
    };
    auto render_all = [](const std::filesystem::path& input_folder,
                         const std::optional<std::filesystem::path>& output_folder,
                         std::optional<std::size_t> last_n_images, py::object since, py::object before,
                         std::optional<std::size_t> num_processes) {
        // The two bounds are Python objects and have to be converted before the lock is released.
        // For the counts, None and 0 arrive as the same value.
        RenderOptions options{output_folder, last_n_images.value_or(0), time_bound(since), time_bound(before),
                              num_processes.value_or(0)};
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
        [](const std::filesystem::path& json_file, const std::optional<TimeZone>& timezone_info) {
            return get_datetime_from_metadata_file(json_file, timezone_info.value_or(TimeZone()));
        },
        py::arg("json_file"), py::arg("timezone_info") = py::none(),
        "When the screenshot of a metadata file was taken.");
    module.def("construct_image_name", &construct_image_name, py::arg("timestamp"), py::arg("logger_name"),
               py::arg("logger_level"));
    module.def("compress_folder", &compress_folder, py::arg("log_folder"), unlocked(),
               "Writes <folder>.zip beside the folder.");
}

// A setting that a script defines.
class ScriptSetting final : public BaseContextSetter
{
protected:
    void _setup() override { call("_setup"); }
    void _cleanup() override { call("_cleanup"); }
    // Gives the name of the script's subclass: casting `this` finds the Python object that already
    // stands for it, and its type is the subclass.
    std::string class_name() const override
    {
        return in_script([&] {
            return py::cast<std::string>(
                py::type::of(py::cast(static_cast<const BaseContextSetter*>(this))).attr("__name__"));
        });
    }

private:
    // Runs the method that the script's class defines. It enters the interpreter itself, because
    // `clean`, `__enter__` and `__exit__` are bound to run without the lock.
    void call(const char* name) const
    {
        in_script([&] {
            py::function own = py::get_override(static_cast<const BaseContextSetter*>(this), name);
            // get_override gives an empty function when the subclass has no such method. A
            // subclass Quiet without `_cleanup` raises "Quiet does not define _cleanup".
            if (!own)
                throw NotImplementedError(class_name() + " does not define " + name);
            own();
        });
    }
};

void bind_scoped_setting(py::module_& module)
{
    py::class_<BaseContextSetter, ScriptSetting, std::shared_ptr<BaseContextSetter>> type(
        module, "BaseContextSetter",
        R"(A setting that is in force as soon as the object exists, until `clean` or the end of its `with` block.

Subclasses define `_setup`, which may run twice, and `_cleanup`.)");
    // `__exit__` ignores the exception details and returns None, so an exception from the `with`
    // block goes on to the caller.
    type.def(py::init())
        .def("clean", &BaseContextSetter::clean, unlocked(), "Undoes the setting, once.")
        .def("__enter__", &BaseContextSetter::enter, unlocked())
        .def("__exit__",
             [](BaseContextSetter& setting, py::args) { without_lock([&] { setting.leave(); }); });
    // Taken only after `py::init` has been defined, since this is the constructor that the wrapper
    // below calls.
    py::object construct = type.attr("__init__");
    type.attr("__init__") = py::cpp_function(
        [construct](py::object self) {
            // The C++ object has to exist before `_setup` runs. Because `_setup` runs inside
            // `__init__`, a subclass with its own constructor must set the fields that `_setup`
            // reads before it calls `super().__init__()`.
            construct(self);
            self.attr("_setup")();
        },
        py::name("__init__"), py::is_method(type));
}

void bind_context(py::module_& module)
{
    // A config of None arrives as a null pointer, and the default config is loaded in its place.
    // Only the logger part of either is used.
    auto open = [](const std::optional<std::filesystem::path>& log_folder,
                   std::shared_ptr<TarvikConfig> config) {
        return without_lock(
            [&] { return open_log(config ? config->logger : load_default_config().logger, log_folder); });
    };
    // Despite its name, `config_file` takes a TarvikConfig object and not a path.
    py::class_<LoggingContext, std::shared_ptr<LoggingContext>>(
        module, "LoggingContext",
        "The log of one run: its folder, files, pictures and buffers. See init_logging.")
        .def(py::init(open), py::arg("log_folder") = py::none(), py::arg("config_file") = py::none())
        .def("close", &LoggingContext::close, py::arg("generate_images") = false, unlocked(),
             "Ends the log. With `generate_images` its pictures are drawn first.")
        .def_property_readonly("script_run_log_folder", &LoggingContext::script_run_log_folder,
                               "The folder of this run's log.")
        .def_property_readonly("text_buffer_handler", &LoggingContext::text_buffer_handler,
                               "None when it is switched off.")
        .def_property_readonly("image_buffer_handler", &LoggingContext::image_buffer_handler,
                               "None when it is switched off.")
        .def_property_readonly("image_handler", &LoggingContext::image_handler,
                               "None when it is switched off.");
}

}

void bind_logging(py::module_& parent)
{
    py::module_ module = parent.def_submodule("logging", "The runtime's log.");
    bind_loggers(module);
    bind_handlers(module);
    bind_records<MethodDrawPoint, MethodDrawBoxes, MethodArrowedLine, ImageLogRecord, ImageMetadataLog>(
        module);
    bind_image_class(module);
    bind_rendering(module);
    bind_scoped_setting(module);
    bind_context(module);
    // The Python record becomes a runtime record first, so it is serialized from the same fields
    // that the handlers see.
    module.def("serialize_record", [](py::object record) {
        return JSONSerializedStreamHandler::serialize_record(runtime_record(record));
    });
    module.def("log_prefect_markdown_text", &log_prefect_markdown_text, py::arg("markdown_text"), unlocked(),
               "Adds Markdown to the page that the orchestrator shows for this run.");
    // A fresh record is filled in only to read the step from it. The tuple holds name, id and run
    // id, in that order.
    module.def("current_step", [] {
        LogRecord record;
        fill_in_step(record);
        return std::tuple(record.step_name, record.step_id, record.step_run_id);
    });
    // The first pair is spelled out because the element type is deduced from it. The other
    // constants have to convert to that same type.
    for (auto [name, value] : {std::pair("IMAGE_KEY", IMAGE_KEY),
                               {"DATA_KEY", DATA_KEY},
                               {"MSG_TO_ADD_IF_IMAGE", MSG_TO_ADD_IF_IMAGE},
                               {"TIMESTAMP_FORMAT", TIMESTAMP_FORMAT},
                               {"FORMATTER_SEPARATOR", FORMATTER_SEPARATOR}})
        module.attr(name) = value;
    // Made into tuples so that scripts cannot change the formats in place.
    module.attr("INFO_FORMATTER_FORMATS") = py::tuple(py::cast(INFO_FORMATTER_FORMATS));
    module.attr("ERROR_FORMATTER_FORMATS") = py::tuple(py::cast(ERROR_FORMATTER_FORMATS));
    module.attr("DEBUG_FORMATTER_FORMATS") = py::tuple(py::cast(DEBUG_FORMATTER_FORMATS));
    // Stores a callback and runs nothing yet: `tarvik._host` is imported when the runtime asks for
    // the handlers. These wrappers take everything, unlike those of `add_handler`, which take
    // runtime records.
    set_orchestrator_handlers([] {
        return in_script([] {
            std::vector<std::shared_ptr<LogHandler>> handlers;
            // The loop variable is only a borrowed handle. The object made from it adds a
            // reference, so the handler lives on in its wrapper after the list is gone.
            for (py::handle handler : py::module_::import("tarvik._host").attr("orchestrator_handlers")())
                handlers.push_back(std::make_shared<ScriptHandler>(
                    py::reinterpret_borrow<py::object>(handler), ScriptHandler::Takes::everything));
            return handlers;
        });
    });
}

}
