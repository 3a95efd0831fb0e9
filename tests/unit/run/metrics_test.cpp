#include "tarvik/run/metrics.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::HasSubstr;

const StepMetric INVOICES{"invoices", {}, MetricType::SUCCESS_RATE};

TEST(MetricsStorage, AddsUpWithoutTouchingTheOperands)
{
    MetricsStorage a, b;
    a.cache_found += 3;
    ++a.api_ocr_calls;
    a.increment_additional_metric(INVOICES, true);
    b.api_ocr_calls += 1;
    b.api_reader_pages += 3;
    b.increment_additional_metric(INVOICES, false);
    b.increment_additional_metric({"orders"}, false);
    EXPECT_EQ(a.cache_usage(), 0.75);
    EXPECT_EQ(MetricsStorage().cache_usage(), 0.0);

    MetricsStorage sum = a + b;
    EXPECT_EQ(a + b, sum);
    EXPECT_EQ(sum.actions_used(), 32);
    EXPECT_EQ(sum.output_additional_metrics(), (ValueMap{{"invoices", 0.5}, {"orders", 1}}));
    EXPECT_EQ(a.api_ocr_calls, 1);
    EXPECT_EQ(a.additional_metrics.all().size(), 1u);
}

TEST(MetricsStorage, MetricsThatDoNotFitChangeNothing)
{
    MetricsStorage a, b;
    a.increment_additional_metric(INVOICES, true);
    b.email_sent += 2;
    b.increment_additional_metric({"other"}, true);
    b.increment_additional_metric({"invoices"}, true);
    MetricsStorage before = a;
    try {
        a += b;
        FAIL();
    } catch (const ValueError& error) {
        EXPECT_EQ(error.message(), "Cannot combine metrics with different types or names: "
                                   "'invoices, success_rate' with 'invoices, counter'");
    }
    EXPECT_EQ(a, before);
}

TEST(MetricsStorage, JsonHoldsCountersThenCustomThenComputedValues)
{
    MetricsStorage metrics;
    metrics.cache_save += 7;
    metrics.pdf_ocr += 2;
    metrics.increment_additional_metric({"orders"}, true);
    EXPECT_EQ(
        to_json(metrics),
        R"({"cache_save": 7, "cache_miss": 0, "cache_found": 0, "api_ocr_calls": 0, "api_ouir_calls": 0, )"
        R"("api_reader_documents": 0, "api_reader_pages": 0, "api_llm_usage": 0, "api_reports_sent": 0, )"
        R"("api_reports_generated": 0, "email_extracted": 0, "email_sent": 0, "pdf_digital": 0, "pdf_ocr": 2, )"
        R"("additional_metrics": {"orders": {"step_metric": {"name": "orders", "display_name": null, )"
        R"("type": "counter"}, "success_count": 1, "total_count": 1}}, )"
        R"("cache_usage": 0.0, "pdf_processed": 2, "actions_used": 0})");
    EXPECT_EQ(from_json<MetricsStorage>(to_json(metrics)), metrics);
}

TEST(MetricsStorage, ReadsPlainNumbersOfOlderFiles)
{
    auto metrics = from_json<MetricsStorage>(R"({"additional_metrics": {"orders": 4}, "forgotten": 1})");
    auto orders = metrics.additional_metrics.all()["orders"];
    EXPECT_EQ(orders.step_metric, StepMetric{"orders"});
    EXPECT_EQ(orders.total_count, 4);
}

TEST(AdditionalMetrics, RatesHaveTwoDecimals)
{
    AdditionalMetrics counts{INVOICES, 2, 3};
    EXPECT_EQ(counts.success_rate(), 0.67);
    EXPECT_EQ(counts.failure_rate(), 0.33);
    EXPECT_EQ(AdditionalMetrics{INVOICES}.metric_output(), Value(0.0));
}

}
}
