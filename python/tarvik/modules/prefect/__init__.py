"""Runs scenarios as flows of the orchestrator Prefect 1."""

from .flow import TarvikNotifyTask, create_tarvik_flow, run_python_script, run_shell_command, run_tarvik_script

__all__ = ["run_tarvik_script", "run_python_script", "run_shell_command", "create_tarvik_flow", "TarvikNotifyTask"]
