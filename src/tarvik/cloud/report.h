/*
 * Carries the facts of a run to the cloud for a report, and brings back the HTML text and whether
 * it was mailed. The RecordType of each type, built in report.cpp, names the fields.
 */
#pragma once

#include "tarvik/cloud/record.h"
#include "tarvik/report/records.h"

namespace tarvik::cloud {

struct ReportRequest
{
    std::string language; // two letters
    std::vector<std::string> recipients;
    std::string scenario_name, report_title, scenario_run_id;
    DateTime start_time, end_time;
    std::vector<ReportSection> sections;
    std::optional<PerformanceMetrics> performance_metrics;

    ReportRequest(); // in the language of this process

    static const RecordType& record_type();
};

struct ReportResponse
{
    std::string html_report;
    bool email_dispatched = false;
    std::optional<std::string> message_id;

    static const RecordType& record_type();
};

}
