#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/constants/environment.h"
#include "tarvik/constants/icon_category.h"
#include "tarvik/constants/keys.h"
#include "tarvik/constants/reader.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/constants/run_identity.h"
#include "tarvik/constants/services.h"
#include "tarvik/constants/ui.h"
#include "tarvik/constants/utils.h"

namespace tarvik::python {

namespace {

// A class that only gives names to fixed values.
using Names = std::initializer_list<std::pair<const char*, std::variant<std::string_view, int, double>>>;

py::object class_of_names(const char* name, Names values)
{
    py::dict members;
    for (const auto& [member, value] : values)
        members[member] = value;
    return py::module_::import("builtins").attr("type")(name, py::tuple(), members);
}

void bind_names(py::module_& module, const char* name, Names values)
{
    module.attr(name) = class_of_names(name, values);
}

// Called by the package and not by this module's start, whose errors would all become import errors.
void read_environment(py::module_& module)
{
    const RuntimeEnvironment& environment = runtime_environment();
    module.attr("TARVIK_DEBUG_KEY") = TARVIK_DEBUG_KEY;
    module.attr("TARVIK_DEBUG_VALUE") = environment.debug;
    module.attr("IS_RUNNING_IN_PREFECT") = environment.in_prefect;
    module.attr("SCENARIO_CONFIG_FOLDER_KEY") = SCENARIO_CONFIG_FOLDER_KEY;
    module.attr("SCENARIO_CONFIG_FOLDER_PATH") = environment.scenario_config_folder;
    bind_names(module, "TarvikEnv",
               {{"TARVIK_ENV", environment.tarvik_env},
                {"ENV_DOCKER", TarvikEnv::ENV_DOCKER},
                {"ENV_DESKTOP", TarvikEnv::ENV_DESKTOP}});
}

void bind_environment(py::module_& module)
{
    module.def("read_environment", [module]() mutable { read_environment(module); });
    bind_names(
        module, "RobotEnv",
        {{"ENV_VARIABLE_NAME", RobotEnv::ENV_VARIABLE_NAME}, {"ROBOT_TYPE_KEY", RobotEnv::ROBOT_TYPE_KEY}});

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

void bind_box_constants(py::module_& module)
{
    using Extra = BBoxExtraConstants;
    bind_names(module, "BBoxExtraConstants",
               {{"TEXT_VALUE_KEY", Extra::TEXT_VALUE_KEY},
                {"TEXT_NORMALIZED_VALUE_KEY", Extra::TEXT_NORMALIZED_VALUE_KEY},
                {"TEXT_REGEX_NORMALIZED_VALUE_KEY", Extra::TEXT_REGEX_NORMALIZED_VALUE_KEY},
                {"TEXT_REGEX_NORMALIZED_UNICODE_VALUE_KEY", Extra::TEXT_REGEX_NORMALIZED_UNICODE_VALUE_KEY},
                {"TEXT_TYPE_KEY", Extra::TEXT_TYPE_KEY},
                {"TEXT_BOXES_KEY", Extra::TEXT_BOXES_KEY},
                {"TEXT_TYPE_CHAR", Extra::TEXT_TYPE_CHAR},
                {"TEXT_TYPE_WORD", Extra::TEXT_TYPE_WORD},
                {"TEXT_TYPE_LINE", Extra::TEXT_TYPE_LINE},
                {"NON_COMPARABLE_KEY", Extra::NON_COMPARABLE_KEY},
                {"REGEX_MATCH_KEY", Extra::REGEX_MATCH_KEY},
                {"OR_INDEX_KEY", Extra::OR_INDEX_KEY},
                {"EDGE_ORIENTATION_KEY", Extra::EDGE_ORIENTATION_KEY},
                {"EDGE_ORIENTATION_HORIZONTAL", Extra::EDGE_ORIENTATION_HORIZONTAL},
                {"EDGE_ORIENTATION_VERTICAL", Extra::EDGE_ORIENTATION_VERTICAL},
                {"DOCUMENT_ITEM_COLUMN", Extra::DOCUMENT_ITEM_COLUMN},
                {"PAGE_LINE_TYPE", Extra::PAGE_LINE_TYPE}});
    module.attr("BBoxExtraNonComparableKeys") =
        std::vector(std::begin(BBoxExtraNonComparableKeys), std::end(BBoxExtraNonComparableKeys));
}

void bind_service_constants(py::module_& module)
{
    using Cache = HDF5CacheServiceConstants;
    bind_names(module, "HDF5CacheServiceConstants",
               {{"CACHE_VERSION_KEY", Cache::CACHE_VERSION_KEY},
                {"CACHE_VERSION_VALUE", Cache::CACHE_VERSION_VALUE},
                {"GROUP_LIFETIME_KEY", Cache::GROUP_LIFETIME_KEY},
                {"GROUP_LIFETIME_MAX", Cache::GROUP_LIFETIME_MAX},
                {"REPACK_LIFETIME_KEY", Cache::REPACK_LIFETIME_KEY},
                {"REPACK_LIFETIME_MAX", Cache::REPACK_LIFETIME_MAX},
                {"DATASET_BOX_DATA", Cache::DATASET_BOX_DATA},
                {"SEPARATOR", Cache::SEPARATOR},
                {"IMAGE_BOX_SEPARATOR", Cache::IMAGE_BOX_SEPARATOR}});
    bind_names(module, "DesktopDeviceConstants",
               {{"DEFAULT_MONITOR", DesktopDeviceConstants::DEFAULT_MONITOR},
                {"DEFAULT_MOUSE_SPEED", DesktopDeviceConstants::DEFAULT_MOUSE_SPEED},
                {"DEFAULT_TYPING_SPEED", DesktopDeviceConstants::DEFAULT_TYPING_SPEED}});
    bind_names(module, "RDPDeviceConstants",
               {{"DEFAULT_WIDTH", RDPDeviceConstants::DEFAULT_WIDTH},
                {"DEFAULT_HEIGHT", RDPDeviceConstants::DEFAULT_HEIGHT},
                {"DEFAULT_BITRATE", RDPDeviceConstants::DEFAULT_BITRATE},
                {"TIME_TO_FOCUS_CHANGE", RDPDeviceConstants::TIME_TO_FOCUS_CHANGE}});
    bind_names(module, "RunnerServiceConstants",
               {{"FLAGS", "flags"},
                {"WORKING_AREA_CHANGED_FLAG", 1},
                {"TIMEOUT_CHANGED_FLAG", 2},
                {"ANIMATION_FLAG_CHANGED_FLAG", 4},
                {"TIMEOUT_FOR_SUBPROCESS", RunnerServiceConstants::TIMEOUT_FOR_SUBPROCESS},
                {"TIMEOUT_FOR_SUBPROCESS_INIT", RunnerServiceConstants::TIMEOUT_FOR_SUBPROCESS_INIT},
                {"MAX_CALL_TRIES", RunnerServiceConstants::MAX_CALL_TRIES}});
    bind_names(module, "ImageCollectorConstants",
               {{"LAST_IMAGE", "last_image"}, {"STREAMING_IMAGE", "streaming_image"}});
    bind_names(
        module, "MappingServiceConstants",
        {{"MAPPING_DISTANCE_THRESHOLD", MappingServiceConstants::MAPPING_DISTANCE_THRESHOLD},
         {"ALTERNATIVE_INPUT_DIST_THRESHOLD", MappingServiceConstants::ALTERNATIVE_INPUT_DIST_THRESHOLD}});
}

void bind_utility_constants(py::module_& module)
{
    bind_names(module, "LoggingConstants",
               {{"MSG_PREFIX", LoggingConstants::MSG_PREFIX},
                {"MSG_SUFFIX", LoggingConstants::MSG_SUFFIX},
                {"LOG_KEY", LoggingConstants::LOG_KEY},
                {"MARKDOWN_KEY", LoggingConstants::MARKDOWN_KEY}});
    bind_names(module, "SemanticDistanceJaroWinklerConstants",
               {{"ACCEPT_THRESHOLD", SemanticDistanceJaroWinklerConstants::ACCEPT_THRESHOLD},
                {"SCALING_FACTOR", SemanticDistanceJaroWinklerConstants::SCALING_FACTOR}});
    using Box = SerializationConstants::BBox;
    bind_names(module, "SerializationConstants", {});
    module.attr("SerializationConstants").attr("BBox") =
        class_of_names("BBox", {{"identifier", Box::identifier},
                                {"group", Box::group},
                                {"xmin", Box::xmin},
                                {"xmax", Box::xmax},
                                {"ymin", Box::ymin},
                                {"ymax", Box::ymax},
                                {"label", Box::label},
                                {"score", Box::score},
                                {"extra", Box::extra}});
    module.attr("REGEX_FORCE_UNICODE_FLAG") = REGEX_FORCE_UNICODE_FLAG;
}

void bind_run_folders(py::module_& module)
{
    RecordClass<LogRunFolder>(module).def_static("from_path", &LogRunFolder::from_path, py::arg("path"),
                                                 "Reads the name of a run's folder, which need not exist.");
    module.def("filter_run_folders", &filter_run_folders, py::arg("s_date"), py::arg("e_date"),
               py::arg("script_name"), py::arg("run_folders"), "The run folders of a script and a time.");
    module.def("get_runs_folder", &get_runs_folder, py::arg("log_folder"), "Where the logs of all runs are.");
    module.def("get_stats_folder", &get_stats_folder, py::arg("log_folder"),
               "Where the numbers of all runs are.");
    module.def("get_stats_run_folder", &get_stats_run_folder, py::arg("log_folder"),
               py::arg("run_folder_name"), "Where the numbers of one run are.");
    module.def("get_stats_run_metrics_file", &get_stats_run_metrics_file, py::arg("stats_run_folder"));
    module.def("get_stats_run_steps_file", &get_stats_run_steps_file, py::arg("stats_run_folder"));

    using Folders = ScriptRunFolderHierarchy;
    py::class_<Folders>(module, "ScriptRunFolderHierarchy", "The places inside one run folder.")
        .def(py::init<std::filesystem::path>(), py::arg("root_folder"))
        .def_static("generate_new", &Folders::generate_new, py::arg("log_folder"), unlocked(),
                    "For a folder of this run that does not exist yet. The caller creates it.")
        .def_property_readonly("root_folder", &Folders::root_folder)
        .def_property_readonly("name", &Folders::name)
        .def("text_logs_file", &Folders::text_logs_file, py::arg("file_name"))
        .def("image_folder", &Folders::image_folder)
        .def("image_metadata_folder", &Folders::image_metadata_folder)
        .def("video_folder", &Folders::video_folder)
        .def("error_analysis_folder", &Folders::error_analysis_folder);
    bind_names(module, "RunFolderConstants",
               {{"FOLDER_PREFIX", RunFolderConstants::FOLDER_PREFIX},
                {"NAME_DELIMITER", RunFolderConstants::NAME_DELIMITER},
                {"DATETIME_FORMAT_WITH_TIMEZONE", RunFolderConstants::DATETIME_FORMAT_WITH_TIMEZONE},
                {"DATETIME_FORMAT", RunFolderConstants::DATETIME_FORMAT},
                {"OLD_NAME_DELIMITER", RunFolderConstants::OLD_NAME_DELIMITER},
                {"OLD_DATETIME_FORMAT", RunFolderConstants::OLD_DATETIME_FORMAT},
                {"GLOB_WILDCARD", RunFolderConstants::GLOB_WILDCARD}});
    for (auto [name, value] : {std::pair("DEFAULT_LOGS_FOLDER", DEFAULT_LOGS_FOLDER),
                               {"RUNS_FOLDER", RUNS_FOLDER},
                               {"STATS_FOLDER", STATS_FOLDER},
                               {"IMAGES_FOLDER", IMAGES_FOLDER},
                               {"IMAGES_METADATA_FOLDER", IMAGES_METADATA_FOLDER},
                               {"VIDEO_FOLDER", VIDEO_FOLDER},
                               {"ERROR_ANALYSIS_FOLDER", ERROR_ANALYSIS_FOLDER},
                               {"METRICS_JSON_FILE", METRICS_JSON_FILE},
                               {"STEPS_JSON_FILE", STEPS_JSON_FILE},
                               {"TEXT_LOG_FILE_FORMAT", TEXT_LOG_FILE_FORMAT}})
        module.attr(name) = value;
}

const char* pandas_type(ColumnType type)
{
    switch (type) {
    case ColumnType::real:
        return "float64";
    case ColumnType::flag:
        return "bool";
    case ColumnType::optional_flag:
        return "boolean";
    default:
        return "str";
    }
}

void bind_invoice_columns(py::module_& module)
{
    bind_enumerations<DataColumnNames>(module);
    py::dict types;
    for (py::handle column : module.attr("DataColumnNames"))
        types[column.attr("value")] = pandas_type(column_type(py::cast<DataColumnNames>(column)));
    module.attr("DF_DTYPES") = types;
    module.attr("DATE_FORMAT") = DATE_FORMAT;
    for (auto [name, value] : {std::pair("PRIMARY_KEY", PRIMARY_KEY),
                               {"SECONDARY_KEY", SECONDARY_KEY},
                               {"TOTAL_AMOUNT", TOTAL_AMOUNT},
                               {"TOTAL_AMOUNT_WITHOUT_VAT", TOTAL_AMOUNT_WITHOUT_VAT},
                               {"TOTAL_AMOUNT_VAT", TOTAL_AMOUNT_VAT},
                               {"AMOUNT_DUE", AMOUNT_DUE},
                               {"CURRENCY", CURRENCY}})
        module.attr(name) = value;
}

}

void bind_constants(py::module_& module)
{
    bind_enumerations<TarvikCoreElementLabels, UIElementType, SearchObjectType, ActiveElementType,
                      LayoutAnchor, LayoutComparisonMode, ScrollOption, WorkingAreaLimit, IconCategory,
                      DeviceConstants>(module);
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
    module.attr("modifier_keys") = std::vector(MODIFIER_KEYS.begin(), MODIFIER_KEYS.end());
    module.def("deprecated_working_area_method", &deprecated_working_area_method);
    bind_service_constants(module);
    bind_utility_constants(module);
    bind_box_constants(module);
    bind_environment(module);
    bind_run_folders(module);
    bind_invoice_columns(module);
}

}
