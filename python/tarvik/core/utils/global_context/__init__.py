"""What outlives every robot of a process, and what its steps can ask about the run."""

from .context import (
    GlobalContext, GlobalContextSettings, create_global_context, get_global_context, get_run_context,
    is_main_process,
)
from .storage import RunContext, TemporaryFileStorage, UniquePriorityQueue
from .utils import generate_unique_robot_id, get_date_from_run_folder_name, trim_run_logs
