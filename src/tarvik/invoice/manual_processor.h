#pragma once

#include "tarvik/invoice/processor.h"

namespace tarvik {

// Searches the pages for the fields that no earlier step found.
class ManualProcessor : public BaseProcessor
{
public:
    explicit ManualProcessor(ReaderConfig config = {});

    InvoiceData process(PDFRobot* robot, const ReaderResults& results) override;
};

}
