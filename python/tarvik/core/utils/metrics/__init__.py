"""What runs use and how they end."""

from .constants import MetricsNames, MetricsNamesTranslation
from .prefect_flow import (
    PrefectFlow, PrefectFlowRun, PrefectMarkdownReport, calculate_flows_duration, calculate_flows_success_rate,
)
from .scenario_run import (
    ScenarioRun, ScenarioRunStats, calculate_monthly_metrics, calculate_scenario_duration,
    calculate_scenario_metrics, calculate_steps_success_rate, cumulate_scenario_metrics,
)
from .schema import AdditionalMetrics, MetricsStorage, PlatformInfo, ScenarioInfo, StepMetric
