from pathlib import Path

from tarvik import _scenario, _termination
from tarvik._abstract import abstract
from tarvik.core.utils.logging import get_logger_advanced

from .service_builder import ServiceBuilder
from .utils import load_module_from_path

__all__ = ["BaseScenario"]


class BaseScenario(_scenario.BaseScenario):
    """A scenario that needs no more than its work and its configuration.

        class Invoices(BaseScenario):
            def _run(self):
                robot = self.robot("shop")
                robot.click(Button("Invoices"))
                self.report_builder().successful("The invoices are booked.")

        with Invoices(YAMLConfig("invoices.yaml", "configs")) as scenario:
            scenario.start()

    Robots and reports are made from the configuration when they are first asked for, and closed at the end. A run
    that fails or is interrupted leaves a folder below "errors" in its log, with the last lines and pictures.
    """

    def __init__(self, config, logging_enabled=True, global_context=None, scenario_name=None):
        name = type(self).__name__
        super().__init__(name, logging_enabled, global_context, scenario_name)
        self.__config = config
        self.__email_action_configs = {}
        self.__logger = get_logger_advanced("template." + name, name)

    @property
    def config(self):
        return self.__config

    @property
    def logger(self):
        return self.__logger

    def email_action_config(self, protocol="imap"):
        """The account of the configuration for the actions of `tarvik.actions.email`; for sending it is "smtp"."""
        if protocol not in self.__email_action_configs:
            self.__email_action_configs[protocol] = ServiceBuilder.email_action_config(self.config.raw_data, protocol)
        return self.__email_action_configs[protocol]

    def _before_run(self):
        """Comes before `_run`. When it fails, nothing else runs."""

    def _after_run(self):
        """Comes after `_run`, however that ended."""

    def _on_error(self, exception=None):
        """Called when `_run` fails. Writes the error folder."""
        try:
            self.error_handler.collect(exception)
        except Exception:
            self.logger.exception("The error folder could not be written")

    def _run_app_script(self, script_path, robot, input_variables=None):
        """Runs a script that the editor has exported."""
        path = Path(script_path)
        if not path.is_file():
            raise FileNotFoundError(f"App-script not found: {path}")
        main = getattr(load_module_from_path(path), "main", None)
        if not callable(main):
            raise AttributeError(f"App-script '{path}' does not define a callable 'main' function")
        self.logger.debug("Running app-script '%s'", path.name)
        main(robot, input_variables)

    def _enter_context(self):
        self.global_context.register_scenario(self)
        _termination.end_by_exception()

    def _leave_context(self):
        _termination.end_at_once()
        self.global_context.unregister_scenario(self)

    def __enter__(self):
        return self

    def __exit__(self, kind, error, trace):
        try:
            self.close()
        except Exception:
            if error is None:
                raise
            self.logger.exception("The scenario could not be closed")  # which must not hide the error before it


abstract(BaseScenario, "_run", "The work of the scenario.")
