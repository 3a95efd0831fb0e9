from tarvik._core.cloud import ReportRequest, ReportResponse
