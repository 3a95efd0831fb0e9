/*
 * Keeps the numbers of a run and turns them into records and back. Plain counters are atomic,
 * while the custom metrics share one mutex and are handed out only as copies, so readers and
 * codecs work without holding the lock. The table from counters() drives both the adding of two
 * storages and the fields of the record.
 */
#include "tarvik/run/metrics.h"

namespace tarvik {

NamedMetrics& NamedMetrics::operator=(const NamedMetrics& other)
{
    // The copy is taken under the other's lock before this one is locked, so the two are never
    // held together. Otherwise two threads that assign to each other could block forever, and
    // assigning an object to itself would lock its mutex twice.
    All all = other.all();
    std::lock_guard lock(mutex_);
    all_ = std::move(all);
    return *this;
}

NamedMetrics::All NamedMetrics::all() const
{
    std::lock_guard lock(mutex_);
    return all_;
}

void NamedMetrics::count(const StepMetric& metric, bool success)
{
    std::lock_guard lock(mutex_);
    // The description comes from the first count under a name; later ones with the same name only
    // raise the numbers. A failure raises just the total.
    if (!all_.contains(metric.name))
        all_[metric.name].step_metric = metric;
    AdditionalMetrics& counts = all_[metric.name];
    if (success)
        counts.increase_success();
    counts.increase_total();
}

void NamedMetrics::add(const All& more)
{
    std::lock_guard lock(mutex_);
    // The sum is built in a copy and put in place at the end. If an addition throws halfway, all_
    // still holds the old numbers.
    All sum = all_;
    for (const auto& [name, counts] : more) {
        if (AdditionalMetrics* mine = sum.find(name))
            *mine += counts;
        else
            sum[name] = counts;
    }
    all_ = std::move(sum);
}

double MetricsStorage::cache_usage() const
{
    double found = static_cast<double>(cache_found), asked = static_cast<double>(api_ocr_calls);
    // With 3 found in the cache and 1 call made the usage is 3 / 4 = 0.75. With neither, the
    // division would be 0 / 0, so 0 is given.
    return found + asked == 0 ? 0.0 : found / (found + asked);
}

ValueMap MetricsStorage::output_additional_metrics() const
{
    ValueMap outputs;
    for (const auto& [name, counts] : additional_metrics.all())
        outputs[name] = counts.metric_output();
    return outputs;
}

MetricsStorage& MetricsStorage::operator+=(const MetricsStorage& other)
{
    // This goes first because it can throw, and then no counter has been changed yet. It gets a
    // copy from all(), whose lock is already released, so a storage can be added to itself.
    additional_metrics.add(other.additional_metrics.all());
    for (auto [name, counter] : counters())
        this->*counter += (other.*counter).value();
    return *this;
}

const std::vector<MetricsStorage::NamedCounter>& MetricsStorage::counters()
{
    using M = MetricsStorage;
    // A counter that is left out of this table is neither summed by += nor written to the record.
    static const std::vector<NamedCounter> counters = {
        {"cache_save", &M::cache_save},
        {"cache_miss", &M::cache_miss},
        {"cache_found", &M::cache_found},
        {"api_ocr_calls", &M::api_ocr_calls},
        {"api_ouir_calls", &M::api_ouir_calls},
        {"api_reader_documents", &M::api_reader_documents},
        {"api_reader_pages", &M::api_reader_pages},
        {"api_llm_usage", &M::api_llm_usage},
        {"api_reports_sent", &M::api_reports_sent},
        {"api_reports_generated", &M::api_reports_generated},
        {"email_extracted", &M::email_extracted},
        {"email_sent", &M::email_sent},
        {"pdf_digital", &M::pdf_digital},
        {"pdf_ocr", &M::pdf_ocr},
    };
    return counters;
}

namespace {

// Older files hold a plain number in place of a custom metric's record.
void counts_to_records(Value& input, Problems&)
{
    if (!input.is_map())
        return;
    // Under the name "doors" a plain 5 becomes {"step_metric": {"name": "doors"}, "total_count":
    // 5}. Values of other kinds are left for the codec to judge.
    for (auto& [name, metric] : input.as_map())
        if (metric.is(Value::Kind::integer))
            metric = ValueMap{{"step_metric", ValueMap{{"name", name}}}, {"total_count", metric}};
}

}

const RecordType& MetricsStorage::record_type()
{
    static const RecordType type = [] {
        RecordBuilder<MetricsStorage> builder("MetricsStorage");
        for (auto [name, counter] : counters())
            builder.field(name, counter);
        return RecordType(
            builder.field("additional_metrics", &MetricsStorage::additional_metrics)
                .convert(counts_to_records)
                .computed("cache_usage", [](const auto& metrics) { return Value(metrics.cache_usage()); })
                .computed("pdf_processed", [](const auto& metrics) { return Value(metrics.pdf_processed()); })
                .computed("actions_used", [](const auto& metrics) { return Value(metrics.actions_used()); }));
    }();
    return type;
}

void CodecOf<Counter>::read(const Value& input, Counter& member, Problems& problems) const
{
    // Starts from the present count, so that the counter keeps it if the codec reports a problem
    // without setting a value.
    std::int64_t value = member;
    codec<std::int64_t>().read(input, static_cast<void*>(&value), problems);
    member = value;
}

Value CodecOf<Counter>::write(const Counter& member, const WriteStyle&) const
{
    return member.value();
}

std::string CodecOf<Counter>::type_text() const
{
    return codec<std::int64_t>().type_text();
}

void CodecOf<NamedMetrics>::read(const Value& input, NamedMetrics& member, Problems& problems) const
{
    // The codec fills a copy, as it knows nothing of the mutex; the assignment below then takes
    // the lock and replaces all metrics at once.
    NamedMetrics::All all = member.all();
    codec<NamedMetrics::All>().read(input, static_cast<void*>(&all), problems);
    member = NamedMetrics(std::move(all));
}

Value CodecOf<NamedMetrics>::write(const NamedMetrics& member, const WriteStyle& style) const
{
    NamedMetrics::All all = member.all();
    return codec<NamedMetrics::All>().write(static_cast<const void*>(&all), style);
}

std::string CodecOf<NamedMetrics>::type_text() const
{
    return codec<NamedMetrics::All>().type_text();
}

}
