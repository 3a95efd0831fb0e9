#pragma once

#include "tarvik/invoice/processor.h"

namespace tarvik {

// Finds out in which language a document is written, by the texts of its first page.
class LanguageProcessor : public BaseProcessor
{
public:
    explicit LanguageProcessor(ReaderConfig config = {});

    // Throws UnknownLanguage for one that the reader does not know.
    InvoiceData process(PDFRobot* robot, const ReaderResults& results) override;
};

// Throws UnknownLanguage with what the text was compared with.
Language language_of(const std::string& text);

}
