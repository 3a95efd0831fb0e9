"""Files and pictures."""

from os import PathLike
from pathlib import Path
from typing import Union

from tarvik._core import calculate_size, generate_file_name, load_image, remove_path, save_image
from tarvik.core.constants.environment_constants import PROJECT_ROOT_DIR

PATHLIKE_TYPE = Union[str, PathLike]

__all__ = [
    "PATHLIKE_TYPE", "calculate_size", "generate_file_name", "load_image", "project_path", "remove_path", "save_image",
]


def project_path(*parts):
    """A path inside the installed package."""
    return Path(PROJECT_ROOT_DIR, *parts)
