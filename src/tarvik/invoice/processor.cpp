/*
 * Holds what the steps of the reader share: their configuration, a logger under the class's name,
 * a fallback language and the merging of results.
 */
#include "tarvik/invoice/processor.h"

namespace tarvik {

BaseProcessor::BaseProcessor(ProcessorNames name, ReaderConfig config, const std::string& class_name)
    : config_(std::move(config)), logger_(get_logger("modules.reader.processor." + class_name)), name_(name)
{
}

Language BaseProcessor::language_or_default(const InvoiceData* results) const
{
    if (results && results->language)
        return *results->language;
    logger_.warning("Document language not found, using default Language.CZ).");
    return Language::CZ;
}

// Folds the results in their stored order, with the earlier ones on the left of `|`.
InvoiceData BaseProcessor::merge_data(const ReaderResults& results)
{
    InvoiceData merged;
    for (const auto& [name, data] : results)
        merged = merged | data;
    return merged;
}

}
