"""The layered configuration: built-in defaults, the machine's file, the user's file."""

from typing import Callable

from tarvik._core import (
    TarvikConfig, UserConfig, get_user_config, load_config, load_config_yaml, load_default_config,
    recursive_dict_merge, save_config_yaml,
)

from .constants import BACKEND_CONFIG, CONFIG_ENV_NAME, DEFAULT_CONFIG, HOME_DIR, USER_CONFIG

NORMALIZATION_CALL_TYPE = Callable[[str], str]
