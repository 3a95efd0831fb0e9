/*
 * Gives Python the constants of the runtime, from enumerations and keys to facts about the
 * environment and the folders of runs. bind_constants is the entry: it first makes Python classes
 * of the C++ enumerations, then hangs extra methods on two of them, and ends with the helpers for
 * the environment and the run folders. That order matters, because add_method looks its class up
 * on the module and fails if the class has not been bound yet.
 */
#include "bind.h"
#include "scripts.h"

#include "tarvik/constants/environment.h"
#include "tarvik/constants/icon_category.h"
#include "tarvik/constants/keys.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/constants/run_identity.h"
#include "tarvik/constants/services.h"
#include "tarvik/constants/ui.h"
#include "tarvik/constants/utils.h"

namespace tarvik::python {

namespace {

void bind_environment(py::module_& module)
{
    // The attributes below are filled once, while the module is bound. What changes in the
    // environment afterwards does not reach scripts through them.
    const RuntimeEnvironment& environment = runtime_environment();
    module.attr("TARVIK_DEBUG_KEY") = TARVIK_DEBUG_KEY;
    module.attr("TARVIK_DEBUG_VALUE") = environment.debug;
    module.attr("IS_RUNNING_IN_PREFECT") = environment.in_prefect;
    module.attr("SCENARIO_CONFIG_FOLDER_KEY") = SCENARIO_CONFIG_FOLDER_KEY;
    module.attr("SCENARIO_CONFIG_FOLDER_PATH") = environment.scenario_config_folder;
    module.attr("TARVIK_ENV") = environment.tarvik_env;

    // From here on these are functions, so their answers are worked out when a script asks and not
    // at import.
    module.def("tarvik_run_id", &tarvik_run_id, unlocked(),
               "The id of this run. It stays the same in one process.");
    module.def("prefect_flow_run_id", &prefect_flow_run_id, unlocked(), "Empty outside an orchestrated run.");
    module.def("prefect_flow_run_name", &prefect_flow_run_name, unlocked(),
               "Empty outside an orchestrated run.");
    module.def("get_prefect_major_version", &get_prefect_major_version, unlocked(),
               "None when it is not installed.");
    module.def(
        "get_running_script_name", &get_running_script_name, unlocked(),
        "The main script's file name without its extension; \"console\" where somebody types the lines.");
}

void bind_run_folders(py::module_& module)
{
    RecordClass<LogRunFolder>(module).def_static("from_path", &LogRunFolder::from_path, py::arg("path"),
                                                 "Reads the name of a run's folder, which need not exist.");
    module.def("filter_run_folders", &filter_run_folders, py::arg("s_date"), py::arg("e_date"),
               py::arg("script_name"), py::arg("run_folders"), "The run folders of a script and a time.");
}

}

void bind_constants(py::module_& module)
{
    bind_enumerations<TarvikCoreElementLabels, UIElementType, SearchObjectType, ActiveElementType,
                      LayoutAnchor, LayoutComparisonMode, ScrollOption, WorkingAreaLimit, IconCategory,
                      DeviceConstants>(module);
    // The false keeps this a plain Enum even where the values are integers, so a member does not
    // equal its number as an IntEnum member would.
    bind_enumeration(module, enum_type(LayoutPositions{}), false);
    bind_flags(module, flag_type(FindMethod{}));
    bind_flags(module, flag_type(BoundaryType{}));
    bind_chain(module, enum_type(BaseKey{}));
    add_method(
        module.attr("FindMethod"), "is_valid", [](FindMethod method) { return is_valid(method); },
        "Whether the options go together.");
    add_method(
        module.attr("BoundaryType"), "is_valid",
        [](BoundaryType type, bool raise) { return is_valid(type, raise); },
        "Whether the options go together.", py::arg("raise_exception") = false);
    // The copy into a vector reaches Python as a list. A script that alters the list leaves the
    // C++ constant as it is.
    module.attr("modifier_keys") = std::vector(MODIFIER_KEYS.begin(), MODIFIER_KEYS.end());
    module.def("deprecated_working_area_method", &deprecated_working_area_method);
    module.attr("MSG_PREFIX") = LoggingConstants::MSG_PREFIX;
    module.attr("MSG_SUFFIX") = LoggingConstants::MSG_SUFFIX;
    bind_environment(module);
    bind_run_folders(module);
}

}
