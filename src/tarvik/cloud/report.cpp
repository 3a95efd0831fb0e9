/*
 * Describes to the record library how a report request and its answer are read and checked. The
 * names, the title, the run id and both times are required, the times must carry a time zone, and
 * each recipient has to look like an e-mail address.
 */
#include "tarvik/cloud/report.h"

#include "tarvik/run/localization.h"
#include "tarvik/text/email_address.h"

namespace tarvik::cloud {

namespace {

void check_addresses(const std::vector<std::string>& addresses, Problems& problems)
{
    for (std::size_t i = 0; i < addresses.size(); ++i) {
        // Ties a problem to its place in the list: a bad second address is reported at index 1. An
        // empty list passes.
        Problems::Inside element(problems, i);
        if (!is_email_address(addresses[i]))
            problems.expected("an e-mail address", addresses[i]);
    }
}

}

// A locale such as "en_GB" gives "en".
ReportRequest::ReportRequest() : language(locale_value().substr(0, 2)) {}

// clang-format off
const RecordType& ReportRequest::record_type()
{
    static const RecordType type = RecordBuilder<ReportRequest>("ReportRequest")
        .field("language", &ReportRequest::language)
        .field("recipients", &ReportRequest::recipients).check(check_addresses)
        .fields(TARVIK_MEMBERS(ReportRequest, scenario_name, report_title, scenario_run_id)).required()
        .fields(TARVIK_MEMBERS(ReportRequest, start_time, end_time)).required()
            .check(record_rules::has_time_zone)
        .fields(TARVIK_MEMBERS(ReportRequest, sections, performance_metrics));
    return type;
}
// clang-format on

TARVIK_PLAIN_RECORD(ReportResponse, html_report, email_dispatched, message_id)

}
