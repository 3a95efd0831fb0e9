from tarvik._core import UserConfig, get_user_config
