/*
 * Carries out the reader commands declared in reader/commands.cpp. extract saves what it reads as
 * CSV, read logs the values of a single document, and stats compares an export, or documents read
 * on the spot, with a file of true values. They share extract_data for the reading; extract and
 * stats also share the configuration, the run folder and the name of the export.
 */
#include "cli/kit/module.h"
#include "cli/reader/accuracy.h"
#include "cli/reader/documents.h"
#include "cli/reader/extraction.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/record/json.h"
#include "tarvik/run/temporary_file_storage.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik::cli {

namespace {

using std::filesystem::path;

constexpr const char* EXPORT_FILE = "reader_export.csv";

std::string list_of(const std::vector<std::string>& paths)
{
    return join(paths, ", ");
}

// The configuration is loaded before the folder is made, so a faulty one leaves no empty run
// folder behind.
void extract(const Arguments& arguments)
{
    const StatsConfig config = load_config(arguments.path("config"));
    const path folder = create_run_log_folder(arguments.path("output"), "reader_export");
    // Must outlive the call of extract_data, since documents from archives lie below its root.
    const TemporaryFileStorage temporary;
    const std::vector<path> documents =
        check_pdf_files_duplication(arguments.paths("input"), temporary.root_path());
    get_simple_logger().info(
        fmt::format("Found {} pdf-files in '{}'", documents.size(), list_of(arguments.texts("input"))));
    save_csv(folder / EXPORT_FILE, extract_data(documents, config.export_columns).table);
    get_simple_logger().info("Saved '" + (folder / EXPORT_FILE).string() + "'");
}

// extract_data logs a failure instead of throwing it, so a table without rows is the sign that the
// one document failed.
void read(const Arguments& arguments)
{
    const DataTable table = extract_data({arguments.path("input")}).table;
    if (table.rows.empty())
        throw RuntimeError("The document could not be read.");
    Logger& log = get_simple_logger();
    const std::string line(18, '-');
    log.info("\n" + line + " ↓↓ Extracted data ↓↓ " + line);
    // A row holds at least file_name and is_digital, so there is a longest name to take. Names are
    // aligned to the right: with just these two the width is 10, and file_name gets one space
    // before it.
    const std::size_t width = std::ranges::max_element(table.columns, {}, &std::string::size)->size();
    for (std::size_t column = 0; column < table.columns.size(); ++column) {
        const Value& value = table.rows.front()[column];
        log.info(fmt::format("{:>{}}: {}", table.columns[column], width,
                             value.is_text() ? value.as_text() : printed(value)));
    }
}

// Tells the two kinds of input apart: one single file that is no ZIP is taken as a CSV export,
// while a folder, an archive or several inputs are searched for documents.
bool is_earlier_export(const std::vector<path>& inputs)
{
    return inputs.size() == 1 && std::filesystem::is_regular_file(inputs.front()) &&
           ascii_lower(inputs.front().extension().string()) != ".zip";
}

// Only the documents whose true values are known, so that no others cost a call of the cloud.
DataTable read_known_documents(const std::vector<path>& inputs, const DataTable& truth,
                               const StatsConfig& config)
{
    Logger& log = get_simple_logger();
    const TemporaryFileStorage temporary;
    const std::vector<path> all = check_pdf_files_duplication(inputs, temporary.root_path());
    std::vector<std::string> given;
    std::ranges::transform(inputs, std::back_inserter(given),
                           [](const path& input) { return input.string(); });
    log.info(fmt::format("In total {} pdf-files were loaded from '{}'", all.size(), list_of(given)));

    std::vector<path> documents;
    std::vector<std::string> unknown;
    // Relies on truth having come from load_csv with this key, which throws if the column is
    // missing.
    const std::size_t key = *truth.position("file_name");
    for (const path& document : all) {
        const Value name = document.filename().string();
        // Names must match exactly, including case. Documents left out here are named in the
        // warning below and do not enter the figures.
        if (std::ranges::any_of(truth.rows, [&](const ValueList& row) { return row[key] == name; }))
            documents.push_back(document);
        else
            unknown.push_back(document.string());
    }
    if (!unknown.empty()) {
        log.warning(fmt::format("From {} pdf-files, {} were found in ground-truth export.", all.size(),
                                documents.size()));
        log.warning("Files not found in ground-truth export: " + list_of(unknown));
    }
    return extract_data(documents, config.export_columns).table;
}

// The true values are loaded before any document is read, so that a mistake in them shows up
// before the long part. If the comparison throws, the run folder holds the export but no reports.
void stats(const Arguments& arguments)
{
    const StatsConfig config = load_config(arguments.path("config"));
    const path folder = create_run_log_folder(arguments.path("output"), "reader_stats");
    const DataTable truth = load_csv(arguments.path("ground-truth"), "file_name", config.mapping_columns);
    const std::vector<path> inputs = arguments.paths("input");
    // An earlier export is saved again too, so that the run folder holds the data its figures were
    // made from.
    save_csv(folder / EXPORT_FILE, is_earlier_export(inputs) ? load_csv(inputs.front(), "file_name")
                                                             : read_known_documents(inputs, truth, config));
    // Going through the file gives both sources the same types, as fresh values would otherwise
    // skip the conversion. If no document could be read, the file has no key column and this load
    // throws.
    const DataTable read = load_csv(folder / EXPORT_FILE, "file_name"); // as typed as the truth
    const Accuracy accuracy = calculate_metrics(read, truth, {.config = config});
    get_simple_logger().info("Saving reports into '" + folder.string() + "'");
    write_file(folder / "metrics.json", to_json(accuracy.metrics, {.indent = 4}));
    save_differences(folder / "data_diff.csv", accuracy.differences);
}

}

}

using namespace tarvik::cli;

// The texts must match the group and command names in reader/commands.cpp. read is qualified
// because POSIX declares a global function of that name, which the using directive would put
// beside it.
TARVIK_COMMANDS({"reader extract", extract}, {"reader read", tarvik::cli::read}, {"reader stats", stats})
