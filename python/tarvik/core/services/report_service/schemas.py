"""What a run tells people about itself."""

from tarvik._core import (
    LogEntry, LogStatus, NotificationMetrics, PerformanceMetrics, PerformanceSubMetric, ReportSection, ReportStatus,
    RunReport,
)
