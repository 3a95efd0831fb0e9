"""Reports that a scenario collects line by line. New scenarios use `tarvik.ReportBuilder` instead."""

from .base import BaseNotifier, NotifierLog
from .constants import NotificationTitle, NotificationType, load_html_template
from .email_notifier import EmailNotifier
from .event import BaseEvent, SendMessageEvent
from .message import Item, Msg, Style
from .metrics import EmailMetricsConfig, HTMLReportMetrics, merge_and_translate_sub_metrics
from .notification import MSG_TYPE, Notification, NotificationBlock
