import os
import subprocess
import sys
import threading
from dataclasses import dataclass, field

from tarvik._workflow import SECRET_VARIABLE_PREFIX, decrypt_variable

from . import _platform

__all__ = ["FlowEnvironment", "TarvikAgent"]


@dataclass(repr=False)
class FlowEnvironment:
    """The runs of one robot environment, which has room for so many at once. Any thread may use it."""

    env_name: str
    max_flows: int
    _future_runs: list = field(default_factory=list, init=False)  # handed over, but not started yet
    _processes: set = field(default_factory=set, init=False)
    _lock: threading.Lock = field(default_factory=threading.Lock, init=False, compare=False)

    @property
    def future_runs(self):
        return len(self._future_runs)

    @property
    def deployed_processes(self):
        """Those of this moment, as others may start and end meanwhile."""
        with self._lock:
            return list(self._processes)

    @property
    def total_deployments(self):
        with self._lock:
            return len(self._future_runs) + len(self._processes)

    @property
    def is_full(self):
        return self.total_deployments >= self.max_flows

    def add_future_run(self, flow_run_id):
        with self._lock:
            self._future_runs.append(flow_run_id)

    def remove_future_run(self, flow_run_id):
        with self._lock:
            self._future_runs.remove(flow_run_id)

    def add_deploy(self, process):
        with self._lock:
            self._processes.add(process)

    def remove_deploy(self, process):
        with self._lock:
            self._processes.remove(process)

    def __repr__(self):
        return (f"[{self.env_name}] future={self.future_runs} processes={len(self.deployed_processes)} "
                f"max_flows={self.max_flows}")


class TarvikAgent(_platform.LocalAgent):
    """Starts flow runs on this machine, for each robot environment no more at once than it has room for."""

    def __init__(self, max_flows, labels, show_flow_logs=False):
        if len(max_flows) != len(labels):
            raise ValueError(f"Number of max_flows ({max_flows}) must match number of labels ({labels})")
        self.environments = {label: FlowEnvironment(label, limit) for label, limit in zip(labels, max_flows)}
        super().__init__(name="_".join(labels) + "_agent", labels=labels, show_flow_logs=show_flow_logs,
                         hostname_label=False)
        self.logger.info("Label Environments: " + " || ".join(map(str, self.environments.values())))

    decrypt_msg = staticmethod(decrypt_variable)

    def _submit_deploy_flow_run_jobs(self, executor):
        """Called at every poll. Gives the runs that it has handed over."""
        try:
            flow_run_ids = self._get_ready_flow_runs()
        except Exception:
            self.logger.exception("Failed to query for ready flow runs")
            return []
        try:
            flow_runs = self._get_flow_run_metadata(flow_run_ids)
        except Exception:
            self.logger.exception("Failed to query for flow run metadata")
            return []
        return [flow_run for flow_run in flow_runs if self._submit(flow_run, executor)]

    def _submit(self, flow_run, executor):
        labels = {label for label in flow_run.run_config.labels if label in self.environments}
        if not labels:
            self.logger.debug(f"Flow run {flow_run.id} has no valid labels {flow_run.run_config.labels}, skipping...")
            return False
        environments = [self.environments[label] for label in labels]
        if any(environment.is_full for environment in environments):
            self.logger.info(f"Maximum number of flows exceeded for {flow_run.id} in environment {labels}, skipping..."
                             "\n\tOccupancy: " + " || ".join(map(str, environments)))
            return False
        self.logger.debug(f"Submitting flow run {flow_run.id} in environment {labels} for deployment...")
        for environment in environments:
            environment.add_future_run(flow_run.id)
        self.submitting_flow_runs.add(flow_run.id)
        future = executor.submit(self._deploy_flow_run, flow_run)
        future.add_done_callback(lambda done: self._deploy_flow_run_completed_callback(done, flow_run.id))
        future.add_done_callback(lambda done: self._future_flow_run_callback(done, flow_run.id, labels))
        return True

    def _future_flow_run_callback(self, future, flow_run_id, labels):
        for label in labels:
            self.environments[label].remove_future_run(flow_run_id)
        self.logger.debug(f"Future flow run callback {flow_run_id} completed")

    def deploy_flow(self, flow_run):
        """Starts the process of a flow run."""
        storage = _platform.StorageSchema().load(flow_run.flow.storage)
        if isinstance(storage, _platform.Docker):
            kind = type(storage).__name__
            self.logger.error("Flow run %s has an unsupported storage type: `%s`", flow_run.id, kind)
            raise TypeError(f"Unsupported Storage type: {kind}")
        run_config = self._get_run_config(flow_run, _platform.LocalRun)
        run_config.env = {name: self.decrypt_msg(name, value) if name.startswith(SECRET_VARIABLE_PREFIX) else value
                          for name, value in (run_config.env or {}).items()}
        environment = self.populate_env_vars(flow_run, run_config=run_config)
        if run_config.working_dir and not os.path.exists(run_config.working_dir):
            message = f"Flow run {flow_run.id} has a nonexistent `working_dir` configured: {run_config.working_dir}"
            self.logger.error(message)
            raise ValueError(message)

        output = None if self.show_flow_logs else subprocess.DEVNULL  # None is the agent's own
        process = subprocess.Popen([sys.executable, "-m", "prefect", "execute", "flow-run"], stdout=output,
                                   stderr=subprocess.STDOUT, env=environment, cwd=run_config.working_dir)
        for label in run_config.labels:
            if label in self.environments:
                self.environments[label].add_deploy(process)
            else:
                self.logger.error(f"Flow run {flow_run.id} has invalid label {label}, already deployed !!")
        self.logger.debug(f"Submitted flow run {flow_run.id} to process PID {process.pid}")
        return f"PID: {process.pid}"

    def heartbeat(self):
        """Called at every poll. Makes room where a process has ended."""
        for environment in self.environments.values():
            for process in environment.deployed_processes:
                if process.poll() is None:
                    continue
                environment.remove_deploy(process)
                if process.returncode != 0:
                    self.logger.info(f"Process PID {process.pid} returned non-zero exit code {process.returncode}!")
            self.logger.info(f"[heartbeat] Environment {environment}")
        super().heartbeat()
