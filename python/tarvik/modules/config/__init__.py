"""The configuration files of scenarios."""

from .csv_config import CSVConfig
from .yaml_config import YAMLConfig
