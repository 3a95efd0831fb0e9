from tarvik._core import AdditionalMetrics, MetricsStorage, PlatformInfo, ScenarioInfo, StepMetric
