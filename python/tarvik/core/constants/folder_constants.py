"""Where a run leaves its log and its numbers."""

from tarvik._core import (
    DEFAULT_LOGS_FOLDER, ERROR_ANALYSIS_FOLDER, IMAGES_FOLDER, IMAGES_METADATA_FOLDER, METRICS_JSON_FILE,
    RUNS_FOLDER, STATS_FOLDER, STEPS_JSON_FILE, TEXT_LOG_FILE_FORMAT, VIDEO_FOLDER, LogRunFolder, RunFolderConstants,
    ScriptRunFolderHierarchy, filter_run_folders, get_runs_folder, get_stats_folder, get_stats_run_folder,
    get_stats_run_metrics_file, get_stats_run_steps_file,
)
