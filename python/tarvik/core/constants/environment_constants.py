"""What the environment says about this run. Read once, when the package is loaded."""

from pathlib import Path

import tarvik
from tarvik._core import read_environment

read_environment()  # before the names below exist

from tarvik._core import (
    IS_RUNNING_IN_PREFECT, SCENARIO_CONFIG_FOLDER_KEY, SCENARIO_CONFIG_FOLDER_PATH, TARVIK_DEBUG_KEY,
    TARVIK_DEBUG_VALUE, RobotEnv, TarvikEnv, get_prefect_major_version, get_running_script_name,
    prefect_flow_run_id, prefect_flow_run_name, tarvik_run_id,
)

PROJECT_ROOT_DIR = Path(tarvik.__file__).parent
