import importlib.util
from pathlib import Path

from tarvik._scenario import collect_notification_metrics, post_scenario_metrics, save_scenario_stats

__all__ = ["collect_notification_metrics", "load_module_from_path", "post_scenario_metrics", "save_scenario_stats"]


def load_module_from_path(path):
    """Runs a script and returns it as a module, a new one at every call."""
    spec = importlib.util.spec_from_file_location(Path(path).stem, path)
    if spec is None:
        raise ImportError(f"Cannot create module spec for '{path}'")
    module = importlib.util.module_from_spec(spec)
    spec.loader.exec_module(module)
    return module
