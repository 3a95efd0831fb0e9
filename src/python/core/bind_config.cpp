#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/config/load.h"
#include "tarvik/config/paths.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/config/user_config.h"

namespace tarvik::python {

namespace {

// What a script set, as the script gave it.
struct ScriptNormalization
{
    Kept function;

    std::string operator()(const std::string& text) const
    {
        return in_script([&] {
            py::object normalized = function.get()(text);
            if (!py::isinstance<py::str>(normalized))
                throw TypeError("Return type of text_normalization method is not '<str>'");
            return py::cast<std::string>(normalized);
        });
    }
};

py::object text_normalization(const UserConfig& config)
{
    NORMALIZATION_CALL_TYPE normalization = config.text_normalization();
    auto* script = normalization.target<ScriptNormalization>();
    return script ? script->function.get() : py::cast(normalization);
}

void set_text_normalization(UserConfig& config, py::object function)
{
    if (!function.is_none() && !PyCallable_Check(function.ptr()))
        throw TypeError("Input value of text_normalization variable is not callable");
    NORMALIZATION_CALL_TYPE normalization;
    if (!function.is_none())
        normalization = ScriptNormalization{Kept(function)};
    without_lock([&] { config.set_text_normalization(std::move(normalization)); });
}

void set_text_similarity_threshold(UserConfig& config, py::object threshold)
{
    if (!threshold.is_none() && !PyNumber_Check(threshold.ptr()))
        throw TypeError("Input value of text_similarity_threshold variable is not <float>");
    config.set_text_similarity_threshold(py::cast<std::optional<double>>(threshold));
}

void set_implicit_wait(UserConfig& config, py::object seconds)
{
    if (!seconds.is_none() && !py::isinstance<py::int_>(seconds))
        throw TypeError("Input value of implicit_wait variable is not <int>");
    config.set_implicit_wait(seconds.is_none() ? 0 : py::cast<int>(seconds));
}

// A script may append to the list that it reads.
py::object text_find_strategy(py::object config)
{
    py::object methods = py::cast(py::cast<const UserConfig&>(config).text_find_strategy());
    return py::module_::import("tarvik._containers").attr("owned")(methods, config, "text_find_strategy");
}

void set_text_find_strategy(UserConfig& config, py::object methods)
{
    if (!py::isinstance<py::list>(methods))
        throw TypeError("Input value of text_find_strategy variable is not <list>");
    for (py::handle method : methods)
        if (!flags_in(flag_type(FindMethod{}), method))
            throw TypeError("Input method=" + py::cast<std::string>(py::repr(method)) +
                            " of text_find_strategy variable is not list of <FindMethod>");
    config.set_text_find_strategy(py::cast<std::vector<FindMethod>>(methods));
}

}

void bind_config(py::module_& module)
{
    bind_enumerations<RecognitionModel>(module);
    bind_records<LoggingBufferConfig, LoggingGenerateImageConfig, LoggingStatsConfig,
                 LoggingUploadServerConfig, LoggingConfig, VisionServerConfig, CacheConfig, StreamingConfig,
                 NotificationServerConfig, DatabaseConfig>(module);
    RecordClass<CredentialsConfig>(module).def("validate_credentials",
                                               &CredentialsConfig::validate_credentials,
                                               "Raises ValueError for what cannot be an account.");
    RecordClass<TarvikConfig>(module).property("webdriver_path",
                                               [](TarvikConfig& config) { return config.webdriver_path(); });

    module.def("load_config_yaml", &load_config_yaml, py::arg("path"),
               "The content of one file; None when it is empty.");
    module.def("save_config_yaml", &save_config_yaml, py::arg("path"), py::arg("data"),
               "Writes a file that only its owner can read.");
    module.def("recursive_dict_merge", &recursive_dict_merge, py::arg("dict_1"), py::arg("dict_2"),
               "The second over the first, key by key at any depth.");
    module.def("load_config", &load_config, py::arg("path"), py::arg("backend_config") = py::none(),
               py::arg("user_config") = py::none(),
               "The configuration of three files: the user's over the machine's over the first.");
    module.def("load_default_config", &load_default_config, py::arg("backend_config") = py::none(),
               py::arg("user_config") = py::none(), "The configuration that a run gets by itself.");
    module.attr("HOME_DIR") = config_paths().home_dir;
    module.attr("DEFAULT_CONFIG") = config_paths().default_config;
    module.attr("BACKEND_CONFIG") = config_paths().backend_config;
    module.attr("USER_CONFIG") = config_paths().user_config;
    module.attr("CONFIG_ENV_NAME") = CONFIG_ENV_NAME;

    py::class_<UserConfig, std::unique_ptr<UserConfig, py::nodelete>>(
        module, "UserConfig",
        "What a scenario sets for all searches of its process; each counts from the next search on.")
        .def_property("text_similarity_threshold", &UserConfig::text_similarity_threshold,
                      &set_text_similarity_threshold,
                      "From how alike two texts are similar, between 0 and 1; None = the built-in threshold.")
        .def_property("implicit_wait", &UserConfig::implicit_wait, &set_implicit_wait,
                      "Seconds that actions and checks wait for their objects. get() and see() look at once.")
        .def_property("text_find_strategy", &text_find_strategy, &set_text_find_strategy,
                      "The find methods that AUTO tries in turn; an empty list = the built-in ones.")
        .def_property("text_normalization", &text_normalization, &set_text_normalization,
                      "A function from text to text for find_method.USER_NORMALIZATION, or None.");
    module.def("get_user_config", &get_user_config, py::return_value_policy::reference,
               "What this process sets for all its searches.");
}

}
