/*
 * Looks up ids such as "metrics.cache_usage" anew on each call, so the texts follow the language
 * that the calling thread speaks at that moment.
 */
#include "tarvik/run/metrics_names.h"

#include "tarvik/run/localization.h"

namespace tarvik {

Mapping<std::string> MetricsNamesTranslation::items()
{
    Mapping<std::string> texts;
    for (const char* name :
         {"actions_used", "api_llm_usage", "api_ocr_calls", "api_ouir_calls", "api_reader_documents",
          "api_reader_pages", "cache_usage", "email_extracted", "email_sent", "pdf_processed"})
        texts[name] = gettext(std::string("metrics.") + name);
    return texts;
}

}
