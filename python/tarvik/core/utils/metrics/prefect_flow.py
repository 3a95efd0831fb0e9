from tarvik._core import (
    PrefectFlow, PrefectFlowRun, PrefectMarkdownReport, calculate_flows_duration, calculate_flows_success_rate,
)
