/*
 * Carries log records between Python's logging and the runtime's loggers. forward_record copies a
 * script's record into a LogRecord and hands it to a Logger; ScriptHandler goes the other way and
 * gives records to a Python handler. While a script's record is on its way, the thread-local
 * forwarded points to the original, so Python handlers receive that one and not a rebuilt copy.
 * Records that began in the runtime are built anew by script_record.
 */
#include "script_logs.h"

#include "bind.h"
#include "tarvik/logging/image.h"

namespace tarvik::python {

namespace {

// Null when the record began in the runtime. It owns nothing: it is valid only while a Forwarding
// is alive on this thread, and another thread does not see it.
thread_local const py::object* forwarded = nullptr; // the script's record that the handlers see now

// Sets forwarded for one scope and then puts back the former value. If a handler logs B while A is
// being forwarded, the pointer goes null, A, B, A, null. The record passed in must outlive the
// object.
class Forwarding
{
public:
    explicit Forwarding(const py::object& record) : outer_(std::exchange(forwarded, &record)) {}
    ~Forwarding() { forwarded = outer_; }

private:
    const py::object* outer_; // a handler may log, too
};

py::object bridge()
{
    return py::module_::import("tarvik.core.utils.logging.bridge");
}

// Gives null when there is no image or the log cannot take it; the message then goes on without
// one. An array is converted to a new Image, while an existing Image is shared.
std::shared_ptr<const logging::Image> image_in(py::handle record)
{
    py::object image = py::getattr(record, "image", py::none());
    if (!is_log_picture(image))
        return nullptr;
    return is_picture(image) ? std::make_shared<const logging::Image>(screen_from(image))
                             : py::cast<std::shared_ptr<logging::Image>>(image);
}

py::object script_record(const LogRecord& record)
{
    // The extras go in first, so the fields set below win if an extra has the same name, such as
    // "msg".
    py::dict attributes = to_python(record.extra);
    attributes["name"] = record.name;
    attributes["levelno"] = record.level;
    attributes["levelname"] = level_name(record.level);
    attributes["msg"] = record.message;
    attributes["pathname"] = record.where.file;
    attributes["funcName"] = record.where.function;
    attributes["lineno"] = record.where.number;
    attributes["created"] = std::chrono::duration<double>(record.created.unix_time()).count();
    attributes["msecs"] = record.created.fields().microsecond / 1000;
    attributes["step_name"] = record.step_name;
    attributes["step_id"] = record.step_id;
    attributes["step_run_id"] = record.step_run_id;
    // This and the next two are set only when there is something to tell. runtime_record asks
    // hasattr for robot_id, so a missing one must stay missing and not become None.
    if (!record.exception_text.empty())
        attributes["exc_text"] = record.exception_text;
    if (record.robot_id)
        attributes["robot_id"] = *record.robot_id;
    if (record.image)
        attributes["image"] = std::const_pointer_cast<logging::Image>(record.image);
    return py::module_::import("logging").attr("makeLogRecord")(attributes);
}

}

bool is_log_picture(py::handle image)
{
    if (!is_picture(image))
        return py::isinstance<logging::Image>(image);
    // Only a ValueError from the check means "leave it out"; other errors go on to the caller.
    try {
        check_picture(py::reinterpret_borrow<py::array>(image));
        return true;
    } catch (const ValueError& error) {
        // One flag for the whole process. exchange returns the former value, so of several threads
        // just the first gets false and writes the warning.
        static std::atomic<bool> is_told = false;
        if (!is_told.exchange(true))
            without_lock(
                [&] { get_logger().warning("A picture for the log was left out. " + error.message()); });
        return false;
    }
}

LogRecord runtime_record(py::handle record)
{
    // As a value, a text may also hold what is no Unicode, such as the name of a file.
    auto plain = [](const py::object& text) { return from_python(text).as_text(); };
    auto text = [&](const char* name) { return plain(py::str(record.attr(name))); };
    std::chrono::duration<double> created(py::cast<double>(record.attr("created")));
    LogRecord copy;
    copy.name = text("name");
    copy.level = py::cast<int>(record.attr("levelno"));
    // getMessage merges the message with its arguments, so "%d rows" with 3 is stored as "3 rows".
    copy.message = plain(record.attr("getMessage")());
    // Python gives seconds as a float. Rounding rather than cutting takes 1.2345678 s to 1234568
    // microseconds, not 1234567.
    copy.created = DateTime::from_unix(std::chrono::round<std::chrono::microseconds>(created));
    copy.where.file = text("pathname");
    copy.where.function = text("funcName");
    copy.where.number = py::cast<int>(record.attr("lineno"));
    copy.exception_text = plain(bridge().attr("trace_of")(record));
    copy.extra = py::cast<ValueMap>(bridge().attr("extra_of")(record));
    if (py::hasattr(record, "robot_id"))
        copy.robot_id = text("robot_id");
    copy.image = image_in(record);
    return copy;
}

// The order matters: the copy reads Python attributes and so must be done before without_lock, and
// scope must last until handle returns, or ScriptHandler::emit would take the record for one of
// the runtime's. The parameter is held by value, which keeps the original alive for that time.
void forward_record(Logger& logger, py::object record)
{
    Forwarding scope(record);
    LogRecord copy = runtime_record(record);
    without_lock([&] { logger.handle(std::move(copy)); });
}

void ScriptHandler::emit(const LogRecord& record)
{
    // Once the interpreter has ended, no Python handler can be called. The second test prevents
    // doubles: a handler that takes only runtime records already got this one from its script
    // logger.
    if (interpreter_ended() || (forwarded && takes_ == Takes::runtime_records))
        return;
    in_script([&] {
        py::object handler = handler_.get();
        // Python checks a handler's level in the logger, not in handle(), so it has to be checked
        // here: a handler at 30 skips a record of 20. The level is read for each record, so a
        // change counts from the next one on.
        if (record.level >= py::cast<int>(handler.attr("level")))
            handler.attr("handle")(forwarded ? *forwarded : script_record(record));
    });
}

void ScriptHandler::release()
{
    in_script([&] { bridge().attr("close_handler")(handler_.get()); });
}

// These handlers take everything, so emit also gives them the records that scripts log.
std::vector<std::shared_ptr<LogHandler>> orchestrator_handlers()
{
    return in_script([] {
        std::vector<std::shared_ptr<LogHandler>> handlers;
        for (py::handle handler : py::module_::import("tarvik._host").attr("orchestrator_handlers")())
            handlers.push_back(std::make_shared<ScriptHandler>(py::reinterpret_borrow<py::object>(handler),
                                                               ScriptHandler::Takes::everything));
        return handlers;
    });
}

}
