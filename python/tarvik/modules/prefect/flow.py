import contextlib
import os
import subprocess
import sys
import tempfile
import time
import warnings
from pathlib import Path

from tarvik import _termination, _workflow

from . import _platform
from .utils import ProcessStreamHandler, get_docker_repo_folder

__all__ = ["TarvikNotifyTask", "create_tarvik_flow", "run_python_script", "run_shell_command", "run_tarvik_script"]

_SECONDS_BETWEEN_READS = 0.03
_SECONDS_TO_CLEAN_UP = 60  # that a stopped scenario has for its robots, its error folder and its statistics


def _config_environment(tarvik_config_path):
    if not tarvik_config_path:
        return {}
    warnings.warn(
        "Using 'tarvik_config_path' is deprecated, and it'll be removed in future versions. Setup new "
        "prefect-deployment, follow https://docs.tarvik.invalid/deployment, where configuration is loaded "
        "automatically.", stacklevel=3)
    return {"TARVIK_CONFIG": str(get_docker_repo_folder() / tarvik_config_path)}


def run_tarvik_script(tarvik_config_path, script_path, script_args="", env=None):
    """Runs a scenario of the repository as part of a flow. The task fails when the scenario does."""
    config = _config_environment(tarvik_config_path)
    with contextlib.suppress(OSError):
        Path("/proc/self/comm").write_text("FlowStarter")  # how lists of processes call it
    run_python_script(script_path, script_args, {**(env or {}), **config})


def run_python_script(script_path, script_args="", env=None):
    """Runs a Python script of the repository as part of a flow."""
    folder = get_docker_repo_folder()
    script = folder / script_path
    if not script.exists():
        raise ValueError(f"Invalid path to script '{script}'")
    if script.suffix != ".py":
        raise ValueError("The script to run is not a python-script.")
    _run([sys.executable, str(script), *script_args.split()],
         {**(env or {}), "PYTHONPATH": str(folder), "PYTHONIOENCODING": "utf_8"})


def run_shell_command(command, env=None, cwd=None):
    """Runs a program as part of a flow, with what it prints in the log of the task.

    Blanks separate the arguments, and quotes mean nothing: no shell reads the command.
    """
    _run(command.split(), env, cwd)


def _run(arguments, env=None, cwd=None):
    logger = _platform.context.get("logger")
    environment = {**os.environ, **(env or {})}
    with tempfile.TemporaryDirectory(prefix="tarvik-prefect-") as folder, _termination.ending_by_exception():
        with ProcessStreamHandler(logger, folder) as (errors, output, streams):
            process = subprocess.Popen(arguments, stdout=output, stderr=errors, env=environment, cwd=cwd)
            try:
                while process.poll() is None:
                    streams.handle_streams()
                    time.sleep(_SECONDS_BETWEEN_READS)
            except KeyboardInterrupt:
                logger.info("Stopping script execution")
                _stop(process)
                logger.info("Script stopped")
            finally:
                _stop(process)  # whatever happened here
                streams.handle_streams()
    if process.returncode != 0:
        message = f"Command failed with exit code {process.returncode}"
        logger.error(message)
        raise _platform.FAIL(message) from None


def _stop(process):
    """Lets the process clean up, and ends it where that takes too long."""
    process.terminate()
    try:
        process.wait(_SECONDS_TO_CLEAN_UP)
    except subprocess.TimeoutExpired:
        pass
    finally:
        process.kill()
        process.wait()


def create_tarvik_flow(name, robot_env):
    """A flow that only agents of this robot environment run."""
    return _platform.Flow(name, storage=_platform.Local(add_default_labels=False),
                          run_config=_platform.LocalRun(labels=[robot_env]))


def _tarvik_notification_handler(task, old_state, new_state):
    if not isinstance(task, TarvikNotifyTask):
        _platform.context.get("logger").warning("This state handler can be only used with certain Tasks")
    elif isinstance(new_state, (_platform.Failed, _platform.Success)):
        task.send_notification(isinstance(new_state, _platform.Success), new_state)
    return new_state


class TarvikNotifyTask(_platform.Task):
    """The last task of a flow. Tells the orchestration side, in a signed message, whether the flow succeeded."""

    def __init__(self, tarvik_config_path=None, url_path="", secret_key="", **keywords):
        if not url_path or not secret_key:
            raise ValueError("Both url_path and secret_key must be set.")
        super().__init__(**{**keywords, "trigger": _platform.all_successful,
                            "state_handlers": [_tarvik_notification_handler]})
        self.url_path = url_path.lstrip("/")
        self.secret_key = secret_key
        self.tarvik_config_path = Path(tarvik_config_path) if tarvik_config_path else None

    def run(self):
        """Does nothing: its state tells how the flow ended."""

    def send_notification(self, is_successful, flow_state):
        os.environ.update(_config_environment(self.tarvik_config_path))
        flow_run_id = _platform.context.get("flow_run_id")
        if not flow_run_id:
            raise ValueError("Couldn't get value of flow_run_id")
        _workflow.send_run_notification(self.url_path, self.secret_key, flow_run_id, is_successful)
        self.logger.info("\U0001F7E2 Successfully notified with state %s", flow_state)

    @staticmethod
    def generate_hmac(message, secret_key):
        return _workflow.generate_hmac(message, secret_key)
