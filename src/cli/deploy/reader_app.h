#pragma once

#include "cli/deploy/text_app.h"

// The invoice reader as a web application.
namespace tarvik::cli {

Tab reader_example_tab();
Tab many_documents_tab();
Tab convert_csv_tab();
Tab accuracy_tab();
Tab invoice_tab(); // of the cloud's own reader, in the user's language

}
