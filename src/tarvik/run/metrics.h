#pragma once

#include "tarvik/run/step_metric.h"

#include <atomic>
#include <cstdint>
#include <mutex>
#include <vector>

namespace tarvik {

// A number that some threads count up while others read it.
class Counter
{
public:
    Counter(std::int64_t value = 0) : value_(value) {}
    Counter(const Counter& other) : value_(other.value()) {}
    Counter& operator=(const Counter& other)
    {
        value_.store(other.value(), std::memory_order_relaxed);
        return *this;
    }

    std::int64_t value() const { return value_.load(std::memory_order_relaxed); }
    operator std::int64_t() const { return value(); }
    Counter& operator+=(std::int64_t more)
    {
        value_.fetch_add(more, std::memory_order_relaxed);
        return *this;
    }
    Counter& operator++() { return *this += 1; }

private:
    std::atomic<std::int64_t> value_;
};

// The custom metrics of a run by name; safe to read while steps are counted.
class NamedMetrics
{
public:
    using All = Mapping<AdditionalMetrics>;

    NamedMetrics() = default;
    NamedMetrics(All all) : all_(std::move(all)) {}
    NamedMetrics(const NamedMetrics& other) : all_(other.all()) {}
    NamedMetrics& operator=(const NamedMetrics& other);

    All all() const;
    void count(const StepMetric& metric, bool success);
    void add(const All& more); // all of them or, when one does not fit, none
    bool operator==(const NamedMetrics& other) const { return all() == other.all(); }

private:
    mutable std::mutex mutex_;
    All all_;
};

// What a run consumes.
struct MetricsStorage
{
    Counter cache_save, cache_miss, cache_found; // results of searches: stored, not found, found again
    Counter api_ocr_calls, api_ouir_calls;       // recognition calls that asked for texts, for elements
    Counter api_reader_documents, api_reader_pages;
    Counter api_llm_usage; // tokens
    Counter api_reports_sent, api_reports_generated;
    Counter email_extracted, email_sent;
    Counter pdf_digital, pdf_ocr; // documents read from their own text, read by recognition
    NamedMetrics additional_metrics;

    double cache_usage() const; // the share of recognitions that the cache saved
    std::int64_t pdf_processed() const { return pdf_digital + pdf_ocr; }
    std::int64_t actions_used() const { return api_ocr_calls + 10 * api_reader_pages; } // roughly, as billed
    ValueMap output_additional_metrics() const;

    void increment_additional_metric(const StepMetric& metric, bool success)
    {
        additional_metrics.count(metric, success);
    }

    MetricsStorage& operator+=(const MetricsStorage& other);
    MetricsStorage operator+(const MetricsStorage& other) const { return MetricsStorage(*this) += other; }

    struct NamedCounter
    {
        const char* name;
        Counter MetricsStorage::*counter;
    };
    static const std::vector<NamedCounter>& counters(); // in the order of the files

    static const RecordType& record_type();
};

TARVIK_SIMPLE_CODEC(Counter);
TARVIK_SIMPLE_CODEC(NamedMetrics);

}
