from tarvik._core import NotificationMetrics
from tarvik._core.cloud import MetricsRequest
