"""Works a screen as a person does: looks, finds, clicks, types and reads.

Everything that scripts need stands here:

    import tarvik

    robot = tarvik.create_desktop_robot()
    robot.type_text(tarvik.Input("Name"), "Ada")
    robot.click(tarvik.Button("Save"))
"""

# Robots
from tarvik.core.robots import BaseRobot, DesktopRobot, DynamicRobot, RDPRobot, StaticRobot, WebRobot
from tarvik.core.robots.robot_factory import (
    connect_to_webdriver, create_desktop_robot, create_env_robot, create_rdp_robot, create_rdp_robot_v2,
    create_static_robot, create_web_robot,
)

# What to look for, and where
from tarvik.core.utils.active_elements import (
    ActiveElement, BaseMaskElement, BaseWorkingAreaElement, Mask, MaskByDisplay, MaskWindowsTaskbar, WorkingArea,
    WorkingAreaAsIntersection, WorkingAreaByGrid,
)
from tarvik.core.utils.bound_box import Area, BoundBox
from tarvik.core.utils.convertors import (
    convert_get_result_to_box, convert_get_result_to_list, convert_to_datetime, convert_to_decimal,
    convert_to_word_boxes,
)
from tarvik.core.services.device.rdp.specs import RDPDeviceSpecsV2
from tarvik.core.utils.search_objects import (
    Above, And, Below, BoundaryArea, Button, CheckBox, Color, CustomBox, CustomSearchObject, Icon, Image, Input,
    LargestSize, Number, OnTheLeft, OnTheRight, Or, RadioButton, RegexText, Text, TextArea, Toggle,
)
from tarvik.core.utils.text_utils import add_whitelist_unidecode_symbol

# The words for how to look; each name stands for the enumeration itself
from tarvik.core.constants.ui_constants import BoundaryType as boundary_type
from tarvik.core.constants.ui_constants import FindMethod as find_method
from tarvik.core.constants.ui_constants import IconCategory as icon_category
from tarvik.core.constants.ui_constants import LayoutAnchor as layout_anchor
from tarvik.core.constants.ui_constants import LayoutComparisonMode as layout_comparison_mode
from tarvik.core.constants.ui_constants import LayoutPositions as layout_positions
from tarvik.core.constants.ui_constants import ScrollOption as scroll_option
from tarvik.core.constants.ui_constants import WorkingAreaLimit as working_area_limit
from tarvik.core.constants.ui_constants import deprecated_working_area_method as working_area_method
from tarvik.core.services.device.keyboard import BaseKey as key
from tarvik.core.utils.search_objects import TableAnchor as table_anchor

# What can go wrong
from tarvik.core.utils.exceptions import (
    AndElementError, BoundaryElementError, CheckCommandError, ChildProcessConnectionError,
    ChildProcessNotAliveError, ChildProcessRunnerError, ElementIndexError, ImageNotSetError, ReferenceElementError,
    ScreenNotStableError, ScrollEndException, SearchObjectError, StepWarningException, TarvikException,
    TooManyElementsError, WorkingAreaError,
)

# The run: log, steps, counts, options
from tarvik.core.constants.environment_constants import (
    IS_RUNNING_IN_PREFECT, SCENARIO_CONFIG_FOLDER_KEY, SCENARIO_CONFIG_FOLDER_PATH, TARVIK_DEBUG_KEY,
    TARVIK_DEBUG_VALUE,
)
from tarvik.core.services.report_service import ReportBuilder
from tarvik.core.services.report_service.schemas import LogStatus
from tarvik.core.utils.common import get_simple_logger
from tarvik.core.utils.configuration import get_user_config
from tarvik.core.utils.global_context import get_run_context
from tarvik.core.utils.logging import (
    disable_logger, get_logger, get_logger_advanced, init_logging, log_prefect_markdown_text, stop_logging,
)
from tarvik.core.utils.metrics import MetricsNames, StepMetric
from tarvik.core.utils.secret import Secret
from tarvik.core.utils.steps import step
from tarvik.metadata import __status__, __version__

user_config = get_user_config()


def __getattr__(name):
    if name != "BaseScenario":
        raise AttributeError(f"module 'tarvik' has no attribute '{name}'")
    from tarvik.modules.template import BaseScenario  # the scripts of robots alone do without its libraries

    globals()[name] = BaseScenario
    return BaseScenario
