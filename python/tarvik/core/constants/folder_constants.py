from tarvik._core import LogRunFolder, filter_run_folders
