#pragma once

#include "tarvik/cloud/record.h"
#include "tarvik/report/records.h"

namespace tarvik::cloud {

struct UserProfile
{
    std::string username, email;
    std::optional<std::string> role;
    std::vector<std::string> scopes; // what the account may do
    int connection_limit = 1;

    static const RecordType& record_type();
};

// What a run consumed. Reads the JSON form of a MetricsStorage too, and leaves out what it has more.
struct MetricsRequest
{
    std::int64_t cache_save = 0, cache_miss = 0, cache_found = 0;
    std::int64_t api_ocr_calls = 0, api_ouir_calls = 0;
    std::int64_t email_extracted = 0, email_sent = 0;
    std::int64_t pdf_digital = 0, pdf_ocr = 0;
    std::string run_time = "0d_0s"; // reading takes a duration too
    NotificationMetrics notifications;

    bool is_empty() const;

    static const RecordType& record_type();
};

}
