#pragma once

#include "tarvik/invoice/reader_config.h"
#include "tarvik/invoice/utils.h"
#include "tarvik/logging/logger.h"

#include <string>

namespace tarvik {

class PDFRobot;

// What the steps of the reader found so far, under their names.
using ReaderResults = Mapping<InvoiceData>;

// One step of the invoice reader.
class BaseProcessor
{
public:
    virtual ~BaseProcessor() = default;

    const std::string& name() const { return enum_text(name_); }
    // What this step found, and nothing else: earlier steps win where several found something.
    virtual InvoiceData process(PDFRobot* robot, const ReaderResults& results) = 0;

    static InvoiceData merge_data(const ReaderResults& results);

protected:
    BaseProcessor(ProcessorNames name, ReaderConfig config, const std::string& class_name);

    // The language of these results, or Czech with a warning.
    Language language_or_default(const InvoiceData* results) const;

    const ReaderConfig config_;
    Logger& logger_;

private:
    const ProcessorNames name_;
};

}
