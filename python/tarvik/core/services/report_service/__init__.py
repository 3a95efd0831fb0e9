"""The report of a run."""

from .builder import ReportBuilder, ReportSectionManager
from .utils import create_performance_metrics, generate_html_report, load_html_template
