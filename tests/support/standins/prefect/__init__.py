"""Stands in for Prefect 1, which no test machine has. Only what the runtime uses, as far as tests need it."""

import logging
import os

__version__ = "1.4.1"

logger = logging.getLogger("prefect")
context = {"logger": logging.getLogger("prefect.task"), "flow_run_id": os.environ.get("PREFECT__CONTEXT__FLOW_RUN_ID")}


class Task:
    def __init__(self, name=None, trigger=None, state_handlers=None):
        from .triggers import all_successful

        self.name = name or type(self).__name__
        self.trigger = trigger or all_successful
        self.state_handlers = state_handlers or []
        self.logger = logging.getLogger("prefect." + self.name)


class Flow:
    """Runs its tasks in the order in which they were added."""

    def __init__(self, name, storage=None, run_config=None):
        self.name, self.storage, self.run_config = name, storage, run_config
        self.upstream = {}

    def set_dependencies(self, task, upstream_tasks=()):
        for other in upstream_tasks:
            self.upstream.setdefault(other, ())
        self.upstream[task] = upstream_tasks

    def run(self):
        states = {}
        for task, upstream in self.upstream.items():
            states[task] = self._run(task, [states[other] for other in upstream])
        return states

    @staticmethod
    def _run(task, upstream_states):
        from .engine.signals import FAIL
        from .engine.state import Failed, Running, Success, TriggerFailed

        def enter(state, old=None):
            for handler in task.state_handlers:
                state = handler(task, old, state)
            return state

        if not task.trigger(upstream_states):
            return enter(TriggerFailed("A task before it failed"))
        running = enter(Running())
        try:
            task.run()
        except FAIL as signal:
            return enter(Failed(str(signal)), running)
        return enter(Success(), running)
