/*
 * Names the metrics that a report can show, as an enumeration, and offers their texts for users
 * through MetricsNamesTranslation. The translation covers more than the enumeration: api_ocr_calls
 * and api_ouir_calls have texts but are not values of MetricsNames.
 */
#pragma once

#include "tarvik/record/enumeration.h"
#include "tarvik/record/mapping.h"

#include <string>

namespace tarvik {

// The metrics that a report can show.
#define TARVIK_METRICS_NAMES(X)                                                                              \
    X(cache_usage)                                                                                           \
    X(api_reader_documents)                                                                                  \
    X(api_reader_pages)                                                                                      \
    X(api_llm_usage)                                                                                         \
    X(email_extracted)                                                                                       \
    X(email_sent)                                                                                            \
    X(pdf_processed)                                                                                         \
    X(actions_used)
// The values come from the list above, so a metric is added or removed there. A new one also needs
// its name in items(), or it will have no text.
TARVIK_TEXT_ENUMERATION(MetricsNames, TARVIK_METRICS_NAMES)

struct MetricsNamesTranslation
{
    // Names to texts in the user's language, in alphabetical order of the names.
    static Mapping<std::string> items();
};

}
