"""All that the runtime uses of Prefect 1. Nobody else imports it."""

try:
    from prefect import Flow, Task, context
    from prefect.agent.local import LocalAgent
    from prefect.artifacts import create_markdown
    from prefect.engine.signals import FAIL
    from prefect.engine.state import Failed, Success
    from prefect.run_configs import LocalRun
    from prefect.serialization.storage import StorageSchema
    from prefect.storage import Docker, Local
    from prefect.triggers import all_successful
except ImportError as error:
    raise ImportError(f"Flows need the package prefect in a version below 2 ({error}).") from error
