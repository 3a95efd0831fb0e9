#pragma once

#include "tarvik/record/record.h"

#include <cstdint>
#include <optional>
#include <string>

namespace tarvik {

#define TARVIK_METRIC_TYPES(X)                                                                               \
    X(COUNTER, "counter")                                                                                    \
    X(SUCCESS_RATE, "success_rate")
TARVIK_ENUMERATION(MetricType, TARVIK_METRIC_TYPES)

// What the runs of a step are counted as. Counts of the same name add up.
struct StepMetric
{
    std::string name;
    std::optional<std::string> display_name; // for reports
    MetricType type = MetricType::COUNTER;

    static const RecordType& record_type();
};

struct AdditionalMetrics
{
    StepMetric step_metric;
    std::int64_t success_count = 0;
    std::int64_t total_count = 0;

    void increase_total() { ++total_count; }
    void increase_success() { ++success_count; }

    double success_rate() const; // from 0 to 1, two decimals; 0 without a count
    double failure_rate() const;
    Value metric_output() const; // the success rate or the total count, as the metric's type says

    // Throws ValueError when the metrics differ in name or type.
    AdditionalMetrics& operator+=(const AdditionalMetrics& other);
    AdditionalMetrics operator+(const AdditionalMetrics& other) const
    {
        return AdditionalMetrics(*this) += other;
    }

    static const RecordType& record_type();
};

}
