/*
 * Exposes what belongs to a whole run: the global context with its services, scenario, temporary
 * folder and log, the functions that open, close and trim logs, and a pacer for loops that make
 * frames. Where a script hands over a service or a scenario, the Python object is wrapped while
 * the lock is held, and the context is then called without it. What the context returns takes the
 * opposite way. ScriptPacer stands between scripts and FPSWaitingHelper and translates the unit of
 * time.
 */
#include "bind.h"
#include "script_run.h"

#include "tarvik/config/tarvik_config.h"
#include "tarvik/logging/context.h"
#include "tarvik/logging/run_logs.h"
#include "tarvik/run/init_logging.h"
#include "tarvik/run/steps_run_handler.h"
#include "tarvik/runner/fps_waiting_helper.h"

#include <cmath>

namespace tarvik::python {

namespace {

// Takes a scenario out of the context by its Python object. If that object belongs to the running
// scenario, the context gets exactly the RunningScenario that it holds; any other object goes
// through scenario_of, as in register_scenario.
void unregister_scenario(GlobalContext& context, py::object object)
{
    auto running = without_lock([&] { return context.scenario(); });
    // Compares identity and not equality, so a script's own __eq__ has no say. Without a running
    // scenario the test stops at the null pointer.
    bool is_running = running && scenario_object(running).is(object);
    std::shared_ptr<RunningScenario> given = is_running ? running : scenario_of(object);
    // The context gets a plain reference; `given` keeps the scenario alive until the call is over,
    // even if the context drops its own share.
    without_lock([&] { context.unregister_scenario(*given); });
}

void bind_global_context(py::module_& module)
{
    py::class_<TemporaryFileStorage>(module, "TemporaryFileStorage",
                                     "A temporary folder of this user, removed with the global context.")
        .def(py::init())
        .def_property_readonly("root_path", &TemporaryFileStorage::root_path)
        .def_property_readonly("unique_folder", &TemporaryFileStorage::unique_folder,
                               "A new folder at every use.")
        .def("close", &TemporaryFileStorage::close, unlocked(), "Removes the folder with everything in it.");

    // Comes before GlobalContext, whose `new` names the settings in its signature.
    bind_records<GlobalContextSettings>(module);
    py::class_<RunningScenario, std::shared_ptr<RunningScenario>>(module, "RunningScenario")
        .def_property_readonly("steps_run_handler", &RunningScenario::steps_run_handler)
        .def("close", &RunningScenario::close, unlocked())
        .def("__repr__", &RunningScenario::text_form);

    // None for the configuration or the metrics arrives as a null pointer and is passed on as
    // such, while None for the settings is replaced by default settings here.
    auto make = [](std::shared_ptr<TarvikConfig> tarvik_config,
                   const std::optional<GlobalContextSettings>& settings,
                   std::shared_ptr<MetricsStorage> metrics_storage) {
        return without_lock([&] {
            return GlobalContext::instance(tarvik_config, settings.value_or(GlobalContextSettings()),
                                           metrics_storage);
        });
    };
    // __enter__ hands back the same Python object. __exit__ closes the context and returns None,
    // so an exception that ended the with block goes on to the caller.
    py::class_<GlobalContext, std::shared_ptr<GlobalContext>>(
        module, "GlobalContext", R"(What outlives every robot of the process and is cleaned up last.

It holds the configuration, the counters, a temporary folder, the running scenario, the log and the services to
close. `GlobalContext.new()` gives the one of this process; it closes itself when the process ends.)")
        .def_static(
            "new", make, py::arg("tarvik_config") = py::none(), py::arg("settings") = py::none(),
            py::arg("metrics_storage") = py::none(),
            "The context of this process. Makes it on the first call; later the arguments count nothing.")
        .def_static("clear", &GlobalContext::clear, unlocked(),
                    "Closes and forgets the context of this process.")
        .def("close", &GlobalContext::close, unlocked(),
             "Closes the scenario, the services, the log and the temporary folder. Later calls do nothing.")
        .def("__enter__", [](py::object self) { return self; })
        .def("__exit__", [](GlobalContext& context, py::args) { without_lock([&] { context.close(); }); })
        .def(
            "register_service",
            [](GlobalContext& context, py::object service, int priority) {
                // Wrapping handles a Python object and needs the lock; registering does not and
                // gives it up, so that other threads of the script can go on meanwhile.
                auto closable = service_of(std::move(service));
                without_lock([&] { context.register_service(closable, priority); });
            },
            py::arg("service"), py::arg("priority") = 0,
            "Has the service's close() called with the context. Higher priorities close first.")
        .def(
            "unregister_service",
            [](GlobalContext& context, py::object service) {
                // The service is wrapped anew, so the context must be able to recognise this
                // wrapper as the one that was registered.
                auto closable = service_of(std::move(service));
                without_lock([&] { context.unregister_service(closable); });
            },
            py::arg("service"))
        .def(
            "register_scenario",
            [](GlobalContext& context, py::object scenario) {
                auto running = scenario_of(std::move(scenario));
                without_lock([&] { context.register_scenario(running); });
            },
            py::arg("scenario"))
        .def("unregister_scenario", &unregister_scenario, py::arg("scenario"))
        .def("register_logging_context", &GlobalContext::register_logging_context, py::arg("logging_context"),
             unlocked())
        .def("close_logging", &GlobalContext::close_logging, unlocked(), "Closes and forgets the log.")
        .def_property_readonly("tarvik_config",
                               [](const GlobalContext& context) { return shared(context.tarvik_config()); })
        .def_property_readonly("metrics_storage", &GlobalContext::metrics_storage)
        .def_property_readonly("tmp_folders", &GlobalContext::tmp_folders)
        .def_property_readonly(
            "scenario",
            [](const GlobalContext& context) {
                // Two steps, because asking the context runs without the lock but scenario_object
                // yields a Python object and needs it. A null pointer becomes None.
                auto running = without_lock([&] { return context.scenario(); });
                return running ? scenario_object(running) : py::none();
            },
            "None when no scenario runs.")
        .def_property_readonly(
            "logging_context",
            [](const GlobalContext& context) {
                // Only the C++ value is fetched without the lock; pybind11 converts it after the
                // lambda has returned and the lock is held again.
                return without_lock([&] { return context.logging_context(); });
            },
            "None before init_logging.")
        .def_property_readonly("script_run_log_folder", [](const GlobalContext& context) {
            return without_lock([&] { return context.script_run_log_folder(); });
        });

    module.def("get_global_context", &get_global_context, unlocked(),
               "The context of this process, or None.");
    module.def("create_global_context", &create_global_context, py::arg("global_context") = py::none(),
               unlocked(), "The given context or, with a warning, the one of this process.");
    module.def("is_main_process", &is_main_process, unlocked(),
               "False in the processes that the runtime starts.");
    module.def("generate_unique_robot_id", &generate_unique_robot_id, py::arg("name_prefix"));
    module.def("get_date_from_run_folder_name", &get_date_from_run_folder_name, py::arg("run_folder"),
               unlocked());
    module.def(
        "trim_run_logs",
        [](const std::vector<std::filesystem::path>& log_folders, std::int64_t max_disk_size,
           int max_number_of_logs, int max_days_old) {
            // The braces fill the limits by position, as size, number and age, so this order must
            // agree with the type that trim_run_logs takes. For example, the limits 0, 10, 0
            // restrict the number of folders alone.
            trim_run_logs(log_folders, {max_disk_size, max_number_of_logs, max_days_old});
        },
        py::arg("log_folders"), py::arg("max_disk_size"), py::arg("max_number_of_logs"),
        py::arg("max_days_old"), unlocked(),
        "Deletes the oldest run folders beyond the limits; 0 is no limit.");
    module.def("init_logging", &init_logging, py::arg("log_folder") = py::none(),
               py::arg("global_context") = py::none(), unlocked(),
               R"(Opens the log of this run and returns its LoggingContext.

The log prints on the console and writes texts and pictures into a new run folder, unless `log_folder` names
one. A context that has a log already keeps it.)");
    module.def("stop_logging", &stop_logging, unlocked(), "Closes the log of this run.");
}

// Scripts give and get times in nanoseconds or, if they wish, in seconds.
class ScriptPacer
{
public:
    // The unit is chosen once, when the pacer is made, and then holds for every time that goes in
    // or out.
    ScriptPacer(int target_fps, bool use_nanoseconds, std::size_t max_time_samples)
        : pacer(target_fps, max_time_samples), in_nanoseconds_(use_nanoseconds)
    {
    }

    // Turns a time of the pacer into what the script wants: 16666667 nanoseconds are shown as the
    // int 16666667 or as the float 0.016666667. It makes a Python object, so it may only be called
    // with the interpreter's lock; that is why `diff` and `average_time_per_frame` are bound
    // without unlocked().
    py::object shown(FPSWaitingHelper::Time time) const
    {
        if (in_nanoseconds_)
            return py::int_(time.count());
        return py::float_(std::chrono::duration<double>(time).count());
    }
    // The opposite of shown. With seconds, 0.005 becomes 5000000 nanoseconds; with nanoseconds,
    // 5000000 stays as it is. Both come as a double, which is exact for whole numbers up to 2^53,
    // about 104 days in nanoseconds. Rounding to the nearest keeps a product that lies just below
    // a whole number from losing one.
    FPSWaitingHelper::Time read(double time) const
    {
        return FPSWaitingHelper::Time(std::llround(in_nanoseconds_ ? time : time * 1e9));
    }

    // Public because the bindings call it directly. Times must not be taken from it or given to it
    // without shown and read, or the unit would be wrong for scripts that use seconds.
    FPSWaitingHelper pacer;

private:
    bool in_nanoseconds_;
};

void bind_pacer(py::module_& module)
{
    // Under the name FPSWaitingHelper scripts get the ScriptPacer, not the C++ class of that name.
    // Nanoseconds are the default, so a script that wants to be five milliseconds early passes
    // frame_offset=5000000, or 0.005 after use_nanoseconds=False.
    py::class_<ScriptPacer>(module, "FPSWaitingHelper", R"(Paces a loop that makes frames.

    while running:
        if pacer.check():
            show(next_frame())
            pacer.update())")
        .def(py::init<int, bool, std::size_t>(), py::arg("target_fps") = 30,
             py::arg("use_nanoseconds") = true, py::arg("max_time_samples") = 60)
        .def(
            "set_target_fps", [](ScriptPacer& self, int fps) { self.pacer.set_target_fps(fps); },
            py::arg("target_fps"))
        .def(
            "check",
            [](ScriptPacer& self, double frame_offset, bool wait) {
                // May sleep, hence without the lock, so that other Python threads run in the
                // meantime. read is allowed here because it works on plain numbers.
                return self.pacer.check(self.read(frame_offset), wait);
            },
            py::arg("frame_offset") = 0, py::arg("wait") = true, unlocked(),
            "Whether the next frame is due, this much early. Otherwise sleeps until it is, unless told not "
            "to wait.")
        .def(
            "update", [](ScriptPacer& self) { self.pacer.update(); }, unlocked(),
            "Tells that a frame is ready.")
        .def_property_readonly(
            "fps", [](const ScriptPacer& self) { return self.pacer.fps(); },
            "The rate that the loop could reach without waiting.")
        .def_property_readonly("target_fps", [](const ScriptPacer& self) { return self.pacer.target_fps(); })
        .def_property_readonly("diff", [](const ScriptPacer& self) { return self.shown(self.pacer.diff()); })
        .def_property_readonly("average_time_per_frame", [](const ScriptPacer& self) {
            return self.shown(self.pacer.average_time_per_frame());
        });
}

}

void bind_run(py::module_& module)
{
    bind_global_context(module);
    bind_pacer(module);
}

}
