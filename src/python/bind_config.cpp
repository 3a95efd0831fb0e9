/*
 * Shows the configuration to Python: its records, the functions that load, merge and save it, the
 * standard paths, and the settings that all searches of the process share. The last are one C++
 * object that Python only refers to. A Python function stored there is wrapped so that C++ code
 * can call and drop it from any thread.
 */
#include "bind.h"

#include "tarvik/config/load.h"
#include "tarvik/config/paths.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/config/user_config.h"


namespace tarvik::python {

namespace {

// A script's function outlives the interpreter's last use of it and needs the interpreter's lock.
NORMALIZATION_CALL_TYPE locked(py::object function)
{
    // None becomes an empty function, which can be tested for and must not be called.
    if (function.is_none())
        return {};
    // Copies of the returned function share this one object, so copying them does not touch
    // Python's reference count and needs no lock. The last copy to go deletes it, on whatever
    // thread that happens, and so takes the lock first.
    std::shared_ptr<py::object> kept(new py::object(std::move(function)), [](py::object* object) {
        py::gil_scoped_acquire lock;
        delete object;
    });
    return [kept](const std::string& text) {
        // Taking the lock again is fine for a thread that already holds it. It must cover the
        // conversion of the result, too, which throws if the function returned something that is
        // no string.
        py::gil_scoped_acquire lock;
        return py::cast<std::string>((*kept)(text));
    };
}

}

void bind_config(py::module_& module)
{
    bind_enumerations<RecognitionModel>(module);
    bind_records<LoggingBufferConfig, LoggingGenerateImageConfig, LoggingStatsConfig, LoggingUploadServerConfig,
                 LoggingConfig, VisionServerConfig, CacheConfig, StreamingConfig, NotificationServerConfig,
                 DatabaseConfig>(module);
    RecordClass<CredentialsConfig>(module).def("validate_credentials", &CredentialsConfig::validate_credentials,
                                               "Raises ValueError for what cannot be an account.");
    RecordClass<TarvikConfig>(module).property("webdriver_path",
                                               [](TarvikConfig& config) { return config.webdriver_path(); });

    module.def("load_config_yaml", &load_config_yaml, py::arg("path"));
    module.def("save_config_yaml", &save_config_yaml, py::arg("path"), py::arg("data"),
               "Writes a file that only its owner can read.");
    module.def("recursive_dict_merge", &recursive_dict_merge, py::arg("dict_1"), py::arg("dict_2"));
    module.def("load_config", &load_config, py::arg("path"), py::arg("backend_config") = py::none(),
               py::arg("user_config") = py::none());
    module.def("load_default_config", &load_default_config, py::arg("backend_config") = py::none(),
               py::arg("user_config") = py::none());
    // The paths are read once, when the module is loaded; a later change of config_paths() does
    // not reach these attributes.
    module.attr("HOME_DIR") = config_paths().home_dir;
    module.attr("DEFAULT_CONFIG") = config_paths().default_config;
    module.attr("BACKEND_CONFIG") = config_paths().backend_config;
    module.attr("USER_CONFIG") = config_paths().user_config;
    module.attr("CONFIG_ENV_NAME") = CONFIG_ENV_NAME;

    // Python must never delete the object, as it belongs to C++. There is no constructor either,
    // so scripts get it from get_user_config.
    py::class_<UserConfig, std::unique_ptr<UserConfig, py::nodelete>>(
        module, "UserConfig", "What a scenario sets for all searches of its process.")
        .def_property("text_similarity_threshold", &UserConfig::text_similarity_threshold,
                      &UserConfig::set_text_similarity_threshold)
        .def_property("implicit_wait", &UserConfig::implicit_wait, &UserConfig::set_implicit_wait,
                      "Seconds that every search waits for its object.")
        .def_property("text_find_strategy", &UserConfig::text_find_strategy, &UserConfig::set_text_find_strategy)
        .def_property("text_normalization", &UserConfig::text_normalization,
                      [](UserConfig& config, py::object function) {
                          config.set_text_normalization(locked(std::move(function)));
                      });
    // A reference, so that what a script sets reaches the object itself and not a copy.
    module.def("get_user_config", &get_user_config, py::return_value_policy::reference);
}

}
