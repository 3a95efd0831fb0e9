"""Runs a scenario as a flow of Prefect 3. `python` with this file, in the project's folder, deploys it."""

import importlib
import os
import subprocess

from prefect import flow

BRANCH = {{ git_branch | python | safe }}


@flow(name={{ prefect_flow_name | python | safe }}, log_prints=True)
def main():
    subprocess.run(["git", "checkout", BRANCH, "--"], check=True)
    os.environ["TARVIK_DEBUG"] = {{ tarvik_debug_value | python | safe }}  # before the runtime reads it
    importlib.import_module({{ scenario_import | python | safe }}).main()


if __name__ == "__main__":
    main.from_source(
        source={{ prefect_source_dir | python | safe }},
        entrypoint={{ prefect_flow_entrypoint | python | safe }},
    ).deploy(
        name={{ prefect_deployment_name | python | safe }},
        work_pool_name={{ prefect_deployment_work_pool_name | python | safe }},
        work_queue_name={{ prefect_deployment_work_queue_name | python | safe }},
        cron={{ prefect_deployment_cron | python | safe }},
    )
