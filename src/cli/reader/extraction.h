#pragma once

#include "cli/reader/data_table.h"
#include "tarvik/invoice/invoice_data.h"

#include <set>

namespace tarvik::cli {

struct Extraction
{
    DataTable table;                             // a row for each document that could be read
    std::map<std::string, InvoiceData> invoices; // by the name of the file
};

// Reads invoices one after the other. An answer of the cloud that lies beside invoice.pdf as invoice_v2.json
// spares asking it. Documents that cannot be read are logged and left out; Ctrl-C keeps what was read so far.
Extraction extract_data(const std::vector<std::filesystem::path>& documents,
                        const std::set<DataColumnNames>& export_columns = {});

}
