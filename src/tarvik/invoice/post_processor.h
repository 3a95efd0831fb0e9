#pragma once

#include "tarvik/invoice/processor.h"

namespace tarvik {

// The last step of the reader: drops lines that do not belong to the total, completes accounts and amounts,
// puts the parties in their places and gives them the names under which they are registered.
class PostProcessor : public BaseProcessor
{
public:
    explicit PostProcessor(ReaderConfig config = {});

    // Takes one invoice under the name "merged" and no robot. Throws ValueError for anything else.
    InvoiceData process(PDFRobot* robot, const ReaderResults& results) override;

private:
    bool change_parties(InvoiceData& invoice) const;
    bool take_registered_name(InvoiceEntity& party, const char* kind) const;
};

}
