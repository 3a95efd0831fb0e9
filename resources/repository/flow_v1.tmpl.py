"""Runs a scenario as a flow of Prefect 1. `python` with this file registers it."""

from prefect import task

from tarvik.modules.prefect import create_tarvik_flow, run_shell_command, run_tarvik_script
from tarvik.modules.prefect.utils import get_docker_repo_folder

BRANCH = {{ checkout_branch | python | safe }}


@task
def update_repository():
    folder = get_docker_repo_folder()
    for command in "git fetch", f"git checkout {BRANCH}", "git pull":
        run_shell_command(command, cwd=folder)


@task
def run_scenario():
    run_tarvik_script({{ tarvik_config_path | python | safe }}, {{ story_path | python | safe }},
                      env={"TARVIK_DEBUG": {{ tarvik_debug_value | python | safe }}})


with create_tarvik_flow({{ prefect_flow | python | safe }}, {{ prefect_env | python | safe }}) as flow:
    run_scenario(upstream_tasks=[update_repository()])

if __name__ == "__main__":
    flow.register(project_name={{ prefect_project | python | safe }})
