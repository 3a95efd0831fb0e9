from tarvik._scenario import parse_scenario_config

from .base import BaseConfig, NormalizedBox

__all__ = ["YAMLConfig"]


class YAMLConfig(BaseConfig[NormalizedBox]):
    """The settings of a scenario, from a YAML file.

        config = YAMLConfig("main.yaml", "configs") | YAMLConfig("invoices.yaml", "configs")
        config.shop.address, config["shop"]["address"]

    The environment variable TARVIK__CONFIG_FOLDER names the folder before `file_dir` does.
    """

    def load_config(self, path):
        if path is None:
            return NormalizedBox()
        return NormalizedBox(parse_scenario_config(path.read_text(self._encoding), path))

    def merge(self, other):
        """A new configuration: the other one over this one, key by key at any depth."""
        merged = YAMLConfig()
        merged.raw_data = NormalizedBox.merge(self._loaded(), other._loaded())
        return merged

    def __or__(self, other):
        return self.merge(other) if isinstance(other, YAMLConfig) else NotImplemented

    def __getitem__(self, key):
        return self._loaded()[key]

    def __contains__(self, key):
        return key in self._loaded()

    def __iter__(self):
        return iter(self._loaded())

    def __getattr__(self, name):
        if name.startswith("_"):
            raise AttributeError(name)
        return getattr(self._loaded(), name)

    def _loaded(self):
        if self.raw_data is None:
            raise AttributeError("Configuration is not loaded")
        return self.raw_data
