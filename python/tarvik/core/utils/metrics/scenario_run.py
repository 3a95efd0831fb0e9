from tarvik._core import (
    ScenarioRun, ScenarioRunStats, calculate_monthly_metrics, calculate_scenario_duration,
    calculate_scenario_metrics, calculate_steps_success_rate, cumulate_scenario_metrics,
)
