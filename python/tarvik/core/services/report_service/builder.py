from tarvik._core import ReportBuilder, ReportSectionManager
