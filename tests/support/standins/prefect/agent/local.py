import logging
import os


class LocalAgent:
    def __init__(self, name, labels, show_flow_logs=False, hostname_label=True):
        self.name, self.labels, self.show_flow_logs, self.hostname_label = name, labels, show_flow_logs, hostname_label
        self.logger = logging.getLogger("prefect.agent")
        self.submitting_flow_runs = set()
        self.server = []  # the flow runs that wait there; a test fills it
        self.failed = {}  # those that could not be deployed, with the reason

    def start(self):  # the real one asks the server again and again
        print("Started", self.name)

    def _get_ready_flow_runs(self):
        return {flow_run.id for flow_run in self.server} - self.submitting_flow_runs

    def _get_flow_run_metadata(self, flow_run_ids):
        return [flow_run for flow_run in self.server if flow_run.id in flow_run_ids]

    def _get_run_config(self, flow_run, run_config_class):
        assert isinstance(flow_run.run_config, run_config_class)
        return flow_run.run_config

    def populate_env_vars(self, flow_run, run_config):
        return {**os.environ, "PREFECT__CONTEXT__FLOW_RUN_ID": flow_run.id, **run_config.env}

    def _deploy_flow_run(self, flow_run):
        try:
            self.deploy_flow(flow_run)
            self.server.remove(flow_run)
        except Exception as error:
            self.failed[flow_run.id] = error

    def _deploy_flow_run_completed_callback(self, future, flow_run_id):
        self.submitting_flow_runs.remove(flow_run_id)

    def heartbeat(self):
        pass
