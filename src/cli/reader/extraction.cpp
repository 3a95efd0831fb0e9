/*
 * Runs the invoice reader over a list of documents and collects a table row and the full invoice
 * for each. One PDF robot and one reader serve the whole run: a document is opened in the robot,
 * then the reader parses what is open there. A failure costs just its own document, while Ctrl-C
 * ends the loop with the results so far.
 */
#include "cli/reader/extraction.h"

#include "cli/kit/console.h"
#include "cli/kit/interruption.h"
#include "cli/reader/open_pdf.h"
#include "tarvik/base/files.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/invoice/invoice_reader.h"
#include "tarvik/invoice/manual/keywords.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/record/enumeration.h"

#include <fmt/format.h>

namespace tarvik::cli {

namespace {

using std::filesystem::path;

// For scan.pdf this looks for scan_v2.json in the same folder and returns nothing if there is
// none. It is called within the try block of the loop, so an unreadable answer counts as a failure
// of that document.
std::optional<cloud::DocumentInvoiceV2> stored_answer(const path& document)
{
    const path file = document.parent_path() / (document.stem().string() + "_v2.json");
    if (!std::filesystem::exists(file))
        return {};
    return from_json<cloud::DocumentInvoiceV2>(read_file(file), "'" + file.string() + "'");
}

// No std::exception, so that nobody takes it for a failure and tries again.
struct Stop
{
};

// Also the wait for a silent server ends with the first Ctrl-C.
void sleep_or_stop(double seconds)
{
    try {
        pause(seconds);
    } catch (const Aborted&) {
        throw Stop();
    }
}

ValueMap row_of(const path& document, bool is_digital, const InvoiceData& invoice,
                const std::set<DataColumnNames>& export_columns)
{
    // These two cells are there whatever the export columns say. The file name is the key by which
    // stats matches rows with the true values.
    ValueMap row{{"file_name", document.filename().string()}, {"is_digital", is_digital}};
    std::set<std::string> wanted;
    for (DataColumnNames column : export_columns)
        wanted.insert(enum_text(column));
    for (const auto& [name, value] : invoice.to_dict())
        if (wanted.empty() || wanted.contains(name.as_text()))
            row.set(name, value);
    return row;
}

}

Extraction extract_data(const std::vector<path>& documents, const std::set<DataColumnNames>& export_columns)
{
    Extraction extraction;
    // Returns before the robot and the reader are built, which no document would need.
    if (documents.empty())
        return extraction;
    Logger& log = get_simple_logger();
    const OpenPdf robot;
    InvoiceReader reader(robot, {.order_number_formats = order_number_formats::PREDEFINED_REGEX,
                                 .order_number_ignore_keywords = true});
    // Both guards must live as long as the loop: one lets Ctrl-C be noticed through
    // is_interrupted, the other routes waits through sleep_or_stop.
    const Interruptible interruptible;
    const ScopedSleep sleep(sleep_or_stop);
    for (std::size_t number = 1; number <= documents.size(); ++number) {
        const path& document = documents[number - 1];
        const std::string name = document.filename().string();
        log.info(fmt::format("Processing... [{:3}/{}] {}", number, documents.size(), name));
        try {
            // Has to come before reader.parse and is_digital, which both refer to the document now
            // open in the robot.
            robot->parse(document);
            const InvoiceData invoice = reader.parse(stored_answer(document));
            extraction.table.add(row_of(document, robot->is_digital(), invoice, export_columns));
            // The filter on columns applies to the table alone; the invoice is kept whole. emplace
            // would keep the first of two equal names, so callers pass names that are unique.
            extraction.invoices.emplace(name, invoice);
        } catch (const std::exception& error) {
            log.error("Error parsing file '" + name + "': " + error.what());
        } catch (const Stop&) { // which the check below tells
        }
        // Checked after each document, read or not. If Ctrl-C came outside a wait, the current
        // document is finished and kept before the loop ends.
        if (is_interrupted()) {
            log.warning("Extraction error: it was stopped by the user. The documents read so far are kept.");
            break;
        }
    }
    return extraction;
}

}
