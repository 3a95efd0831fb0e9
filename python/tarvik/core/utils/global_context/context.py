from tarvik._core import (
    GlobalContext, GlobalContextSettings, create_global_context, get_global_context, get_run_context,
    is_main_process,
)
