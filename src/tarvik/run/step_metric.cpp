/*
 * Describes the metric of a step, adds up its success and total counts and derives rates from
 * them. The counts are the stored state; failure_rate and metric_output build on success_rate,
 * which is computed at each call.
 */
#include "tarvik/run/step_metric.h"

#include "tarvik/base/host.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

double in_two_decimals(double share)
{
    // Rounds by way of text: 2 / 3 is printed as 0.67 and read back as that number.
    return std::stod(fmt::format("{:.2f}", share));
}

}

const RecordType& StepMetric::record_type()
{
    static const RecordType type =
        RecordBuilder<StepMetric>("StepMetric")
            .field("name", &StepMetric::name)
            .required()
            .field("display_name", &StepMetric::display_name)
            .check([](const std::optional<std::string>& name, Problems&) {
                // An empty display name is accepted with a warning, while a missing one passes
                // silently.
                if (name && name->empty())
                    warn("Display name of the metric is not set, please set it as will be required in future "
                         "Tarvik versions.");
            })
            .field("type", &StepMetric::type);
    return type;
}

const RecordType& AdditionalMetrics::record_type()
{
    static const RecordType type = RecordBuilder<AdditionalMetrics>("AdditionalMetrics")
                                       .field("step_metric", &AdditionalMetrics::step_metric)
                                       .required()
                                       .fields(TARVIK_MEMBERS(AdditionalMetrics, success_count, total_count))
                                       .min(0);
    return type;
}

double AdditionalMetrics::success_rate() const
{
    if (total_count == 0)
        return 0;
    return in_two_decimals(static_cast<double>(success_count) / static_cast<double>(total_count));
}

double AdditionalMetrics::failure_rate() const
{
    // Starts from the rounded success rate, so 2 of 3 gives 0.67 and 0.33. Rounding again removes
    // the floating-point remainder of the subtraction.
    return in_two_decimals(1 - success_rate());
}

Value AdditionalMetrics::metric_output() const
{
    return step_metric.type == MetricType::SUCCESS_RATE ? Value(success_rate()) : Value(total_count);
}

AdditionalMetrics& AdditionalMetrics::operator+=(const AdditionalMetrics& other)
{
    const StepMetric &mine = step_metric, &theirs = other.step_metric;
    // Checked before a count changes, so a refused addition leaves this object as it was. The
    // display names may differ; the left one is kept.
    if (mine.name != theirs.name || mine.type != theirs.type)
        throw ValueError(
            fmt::format("Cannot combine metrics with different types or names: '{}, {}' with '{}, {}'",
                        mine.name, enum_text(mine.type), theirs.name, enum_text(theirs.type)));
    success_count += other.success_count;
    total_count += other.total_count;
    return *this;
}

}
