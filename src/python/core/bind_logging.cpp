/*
 * Builds the `logging` submodule, which joins the runtime's log to the logging of Python scripts.
 * Records from Python are turned into runtime records by runtime_record before a handler or the
 * serializer gets them. In the other direction, a Python handler is wrapped in a ScriptHandler
 * when it is added to a runtime logger, while a handler of the runtime is added as it is. Buffers,
 * handlers and the context of a run are exposed as live objects, but the entries of a buffer are
 * read as a fresh list each time.
 */
#include "bind.h"
#include "script_logs.h"
#include "script_run.h"

#include "tarvik/config/load.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/logging/console_protocol.h"
#include "tarvik/logging/constants.h"
#include "tarvik/logging/context.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/image_handler.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/run/init_logging.h"
#include "tarvik/run/steps_run_handler.h"

namespace tarvik::python {

using namespace logging;

namespace {

using logging::Image; // not the search object

// Names LogHandler as the base and a shared pointer as the holder. pybind11 needs the base to be
// registered before a class that derives from it, with the same kind of holder, so bind_handlers
// binds LogHandler before it uses this alias.
template <class T>
using Handler = py::class_<T, LogHandler, std::shared_ptr<T>>;

// The loggers of scripts stand on these; see loggers.py.
void bind_loggers(py::module_& module)
{
    // A handler of the runtime is shared between the logger and Python. Any other object is taken
    // to be a Python handler and gets a ScriptHandler around it; its type is not checked here.
    auto add = [](Logger& logger, py::object handler) {
        if (py::isinstance<LogHandler>(handler))
            logger.add_handler(py::cast<std::shared_ptr<LogHandler>>(handler));
        else
            logger.add_handler(
                std::make_shared<ScriptHandler>(handler, ScriptHandler::Takes::runtime_records));
    };
    // Finds the handler by identity, not by equality. A Python handler sits inside a
    // ScriptHandler, so the wrapper is asked whether it holds this object. For a runtime handler
    // the cast gives back the Python object that already stands for it, which makes the `is` test
    // work. A handler that was not added is passed over without an error.
    auto remove = [](Logger& logger, py::object handler) {
        for (const auto& mine : logger.handlers())
            if (auto* script = dynamic_cast<ScriptHandler*>(mine.get());
                script ? script->holds(handler) : py::cast(mine).is(handler))
                logger.remove_handler(mine.get());
    };
    // The nodelete holder means that Python never destroys a Logger: when the last Python
    // reference goes, only the wrapper goes with it. The flags `disabled` and `propagate` are
    // written straight to the Logger, so C++ code sees a change made by a script.
    py::class_<Logger, std::unique_ptr<Logger, py::nodelete>>(module, "RuntimeLogger")
        .def_property("level", &Logger::level, &Logger::set_level)
        .def_property("disabled", &Logger::is_disabled,
                      [](Logger& logger, bool disabled) { logger.disabled = disabled; })
        .def_property(
            "propagate", [](const Logger& logger) { return logger.propagate.load(); },
            [](Logger& logger, bool propagate) { logger.propagate = propagate; })
        .def("chosen_level", &Logger::chosen_level)
        .def("has_handlers", &Logger::has_handlers)
        .def("handle", &forward_record)
        .def("add_handler", add)
        .def("remove_handler", remove);
    py::class_<DisabledLogger>(module, "DisabledLogger").def(py::init<Logger&>());
    module.def("is_picture", &is_log_picture);
    module.def("runtime_logger", &logger_named, py::return_value_policy::reference);
    // The lambda drops the logger that get_simple_logger returns, so Python gets None and no
    // conversion of that type is needed.
    module.def("start_simple_logger", [] { get_simple_logger(); });
    module.def("serialize_record", [](py::object record) {
        return JSONSerializedStreamHandler::serialize_record(runtime_record(record));
    });
    // Reads the current step by letting fill_in_step complete an otherwise empty record, then
    // gives (name, id, run id) in that order.
    module.def("current_step", [] {
        LogRecord record;
        fill_in_step(record);
        return std::tuple(record.step_name, record.step_id, record.step_run_id);
    });
}

// Reduces a time zone to the one offset that holds at the moment of the call; None gives an offset
// of zero. A handler built with this offset does not follow a later clock change: a zone that is
// at +01:00 in winter and +02:00 in summer stays at +01:00 if the handler was made in winter.
UtcOffset offset_of(py::object zone)
{
    if (zone.is_none())
        return {};
    py::object now = py::module_::import("datetime").attr("datetime").attr("now")(zone);
    return std::chrono::duration_cast<UtcOffset>(py::cast<Duration>(now.attr("utcoffset")()));
}

// The two overloads of `shown` give the Python form of a buffer entry, and bind_buffer picks one
// by the entry type. A new kind of buffer needs an overload of its own, declared above
// bind_buffer.
std::string shown(const std::string& line)
{
    return line;
}

// Image is bound with a holder for a non-const Image, so the const has to be cast away. The
// picture is not copied: drawing on it from Python changes the one in the buffer.
std::pair<std::string, std::shared_ptr<Image>> shown(const NamedImage& named)
{
    return {named.name, std::const_pointer_cast<Image>(named.image)};
}

// What readers of a buffer do with it: count, iterate, index from either end, clear.
template <class T>
void bind_buffer(py::module_& module, const char* name)
{
    using Buffer = LogBuffer<T>;
    // Makes a new Python list on each call, so a loop over a buffer is not disturbed when entries
    // are added or cleared meanwhile.
    auto entries = [](const Buffer& buffer) {
        py::list list;
        for (const T& entry : buffer.entries())
            list.append(py::cast(shown(entry)));
        return list;
    };
    // Indexing is passed on to a Python list, which brings negative indexes, slices and IndexError
    // with it. The price is that one index converts the whole buffer: reading 100 entries by index
    // makes 100 lists of 100. Iterate when all entries are wanted.
    py::class_<Buffer>(module, name, "The newest entries of a log, oldest first.")
        .def_property_readonly("maxlen", &Buffer::capacity, "How many entries it keeps.")
        .def("__len__", [](const Buffer& buffer) { return buffer.entries().size(); })
        .def("__iter__", [entries](const Buffer& buffer) { return py::iter(entries(buffer)); })
        .def("__getitem__",
             [entries](const Buffer& buffer, py::object index) {
                 return entries(buffer).attr("__getitem__")(index);
             })
        .def("clear", &Buffer::clear, "Drops all entries.");
}

void bind_handlers(py::module_& module)
{
    // The level can be set both as a property and through setLevel, the name that Python's own
    // handlers use. Both end in the same set_level.
    py::class_<LogHandler, std::shared_ptr<LogHandler>>(
        module, "LogHandler", "A handler of the runtime. Loggers take it like one of the standard library.")
        .def_property("level", &LogHandler::level, &LogHandler::set_level)
        .def("setLevel", &LogHandler::set_level, py::arg("level"))
        .def(
            "handle",
            [](LogHandler& handler, py::object record) {
                // The record is converted while Python objects may still be read. The handler then
                // works on the C++ copy alone, so slow output need not hold up other Python
                // threads.
                LogRecord copy = runtime_record(record);
                without_lock([&] { handler.handle(copy); });
            },
            py::arg("record"))
        .def("close", &LogHandler::close, unlocked());

    bind_buffer<std::string>(module, "TextBuffer");
    bind_buffer<NamedImage>(module, "ImageBuffer");
    // The size is taken as a signed int so that a negative number reaches this check and gets its
    // message; as a size_t it would be refused earlier as a wrong type. 0 and -1 raise a
    // ValueError, and 1 is the smallest size accepted.
    auto checked = [](int size) {
        if (size <= 0)
            throw ValueError("buffer size must be > 0, current=" + std::to_string(size));
        return static_cast<std::size_t>(size);
    };
    // The zone is turned into an offset once, when the handler is made. `buffer` gives a reference
    // into the handler and keeps the handler alive, so a script may hold on to the buffer alone.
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

void bind_context(py::module_& module)
{
    // Without a configuration the default one is loaded anew for each context. The work runs in
    // without_lock, which is possible because both arguments are already C++ values.
    auto open = [](const std::optional<std::filesystem::path>& log_folder,
                   std::shared_ptr<TarvikConfig> config) {
        return without_lock([&] {
            return open_log(config ? config : std::make_shared<TarvikConfig>(load_default_config()),
                            log_folder);
        });
    };
    py::class_<LoggingContext, std::shared_ptr<LoggingContext>>(
        module, "LoggingContext",
        "The log of one run: its folder, files, pictures and buffers. See init_logging.")
        .def(py::init(open), py::arg("log_folder") = py::none(), py::arg("config_file") = py::none())
        .def("close", &LoggingContext::close, py::arg("generate_images") = false, unlocked(),
             "Ends the log. With `generate_images` its pictures are drawn first.")
        .def_property_readonly(
            "main_logger",
            [](const LoggingContext&) {
                // The import happens when the property is read, not when this module is set up, so
                // the Python module need not be loadable at that point.
                return py::module_::import("tarvik.core.utils.logging").attr("get_logger")();
            },
            "The logger \"tarvik\".")
        .def_property_readonly(
            "tarvik_config", [](const LoggingContext& log) { return shared(log.tarvik_config()); },
            "The configuration that it was opened with.")
        .def_property_readonly("script_run_log_folder", &LoggingContext::script_run_log_folder,
                               "The folder of this run's log.")
        .def_property_readonly("text_buffer_handler", &LoggingContext::text_buffer_handler,
                               "None when it is switched off.")
        .def_property_readonly("image_buffer_handler", &LoggingContext::image_buffer_handler,
                               "None when it is switched off.")
        .def_property_readonly("image_handler", &LoggingContext::image_handler,
                               "None when it is switched off.");
}

void bind_constants_of_logs(py::module_& module)
{
    module.attr("IMAGE_KEY") = IMAGE_KEY;
    module.attr("DATA_KEY") = DATA_KEY;
    module.attr("MSG_TO_ADD_IF_IMAGE") = MSG_TO_ADD_IF_IMAGE;
    module.attr("TIMESTAMP_FORMAT") = TIMESTAMP_FORMAT;
    module.attr("FORMATTER_SEPARATOR") = FORMATTER_SEPARATOR;
    // The formats become tuples so that scripts cannot change them in place, as they could with a
    // list.
    module.attr("INFO_FORMATTER_FORMATS") = py::tuple(py::cast(INFO_FORMATTER_FORMATS));
    module.attr("ERROR_FORMATTER_FORMATS") = py::tuple(py::cast(ERROR_FORMATTER_FORMATS));
    module.attr("DEBUG_FORMATTER_FORMATS") = py::tuple(py::cast(DEBUG_FORMATTER_FORMATS));
}

}

void bind_logging(py::module_& parent)
{
    py::module_ module = parent.def_submodule("logging", "The runtime's log.");
    bind_constants_of_logs(module);
    // Adding a handler asks whether it is a LogHandler, a class that is bound only in the next
    // call. That works because the question is asked when a script adds a handler, not here.
    bind_loggers(module);
    bind_handlers(module);
    bind_log_images(module);
    bind_scoped_setting(module);
    bind_context(module);
    module.def("log_prefect_markdown_text", &log_prefect_markdown_text, py::arg("markdown_text"), unlocked(),
               "Adds Markdown to the page that the orchestrator shows for this run.");
    // The function itself is passed, not its result.
    set_orchestrator_handlers(&orchestrator_handlers);
}

}
