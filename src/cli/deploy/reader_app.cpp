/*
 * Builds four tabs of the web application together with the handlers behind them. A tab function
 * returns a layout and a map from action names to handlers; a handler reads its inputs from the
 * request by element id and stores its results under the ids of result elements. An id or action
 * name therefore has to be changed in the layout and in the handler or map at once. Required files
 * that were not chosen end a handler with a UserError before it sets results.
 */
#include "cli/deploy/reader_app.h"

#include "cli/deploy/invoice_pages.h"
#include "cli/reader/accuracy.h"
#include "cli/reader/extraction.h"
#include "cli/reader/open_pdf.h"
#include "tarvik/base/text.h"
#include "tarvik/image/image_file.h"
#include "tarvik/invoice/invoice_reader.h"
#include "tarvik/logging/zip_archive.h"
#include "tarvik/record/enumeration.h"

#include <fmt/format.h>
#include <set>

namespace tarvik::cli {

namespace {

using std::filesystem::path;
using web::Request;
using web::UserError;

// Offered in both drop-downs as the column by which records are identified, for conversion and for
// merging.
const std::vector<std::string> KEY_COLUMNS{"file_name", "invoice_number"};
constexpr const char *PDF_FILES = ".pdf,.PDF", *CSV_FILES = ".csv,.CSV";

// Gives the chosen file or stops the handler. The text in what completes the sentence: "a PDF
// file" yields "Choose a PDF file first".
path needed(const Request& request, const std::string& id, const std::string& what)
{
    if (const auto file = request.file(id))
        return *file;
    throw UserError("Choose " + what + " first");
}

void process_file(Request& request)
{
    // Kept open for the whole handler, because the pages drawn below come from the same document
    // that the reader parsed.
    const OpenPdf robot(needed(request, "document", "a PDF file"));
    const InvoiceData invoice = InvoiceReader(robot).parse();
    request.set_pictures("pages", render_invoice_images(invoice, robot->pages()));
    ValueList header;
    // Values of items are left out here, as set_items shows them in a table of their own:
    // "item_tax" is skipped, "invoice_number" stays.
    for (const auto& [name, value] : invoice.to_dict())
        if (!name.as_text().starts_with("item_"))
            header.push_back(ValueList{name, value});
    request.set_table("header", {"Name", "Value"}, std::move(header));
    set_items(request, "items", invoice);
}

// Renders the PDF again, since the extraction hands over data but no page pictures. Files are
// numbered from 0: two pages of "bill.pdf" become "bill_0.png" and "bill_1.png".
void save_pages(const path& document, const InvoiceData& invoice, const path& folder)
{
    int page = 0;
    for (const cv::Mat& picture : render_invoice_images(invoice, convert_pdf_to_images(document).images))
        save_image(folder / (document.stem().string() + "_" + std::to_string(page++) + ".png"), picture);
}

void process_files(Request& request)
{
    const std::vector<path> documents = request.files("documents");
    if (documents.empty())
        throw UserError("Choose PDF files first");
    const Extraction extraction = extract_data(documents);
    // Fewer rows than documents counts as skipped files, which is a notice and no error: 5
    // documents with 3 rows report 5 and 3, and the rest of the results still follow.
    const std::size_t count = extraction.table.rows.size();
    if (count < documents.size())
        request.notice(
            fmt::format("Some files were skipped due to errors. Total files: {}, processed files: {}",
                        documents.size(), count));
    // The run folder must exist before the next step, because create_directory makes a single
    // level and no parents.
    const path folder = create_run_log_folder(request.results(), "reader_app"), pictures = folder / "images";
    std::filesystem::create_directory(pictures);
    // Invoices are looked up by file name with extension but without folder. A document that has
    // no entry gets no pictures.
    for (const path& document : documents)
        if (const auto found = extraction.invoices.find(document.filename().string());
            found != extraction.invoices.end())
            save_pages(document, found->second, pictures);
    // Has to follow the loop, so that the archive contains the pictures. It is offered below as
    // images.zip, beside the images folder.
    logging::compress_folder(pictures);
    save_csv(folder / "reader_export.csv", extraction.table);
    request.set_files("export", {folder / "reader_export.csv"});
    request.set_files("pictures", {folder / "images.zip"});
    request.set_table("rows", extraction.table.columns,
                      {extraction.table.rows.begin(), extraction.table.rows.end()});
}

// Fills the mapping table with one row for each column of the chosen file, leaving the output name
// blank for the user. Without a file the table becomes empty and no error is raised.
void read_header(Request& request)
{
    ValueList rows;
    if (const auto file = request.file("foreign"))
        for (const std::string& column : csv_header(*file))
            rows.push_back(ValueList{column, ""});
    request.set("mapping", ValueMap{{"rows", std::move(rows)}});
}

void convert_csv(Request& request)
{
    // Maps from output name to original name, the reverse of the order in the table. A row with
    // "Nr" and " invoice_number " is looked up under the trimmed, validated name and stores "Nr".
    // If two rows give the same output name, the later one wins.
    ColumnHeaders headers;
    for (const Value& row : request.rows("mapping")) {
        const std::string original = row.as_list()[0].as_text(), output = trim(row.as_list()[1].as_text());
        // Rows whose output name is blank are columns the user does not want to map, so they are
        // passed over before validation.
        if (!original.empty() && !output.empty())
            headers[column_name_validation({output}, "'Output Name' column").front()] = original;
    }
    const std::string key = request.text("key");
    const DataTable table = load_csv(needed(request, "foreign", "a CSV file"), key, headers);
    const path file = request.results() / "converted.csv";
    save_csv_by_key(file, table, key);
    request.set_files("converted", {file});
}

void compare(Request& request)
{
    const std::string key = request.text("merge_on");
    // Both tables are loaded with the same key, on which they are then merged. The reader's output
    // is checked first, so its message comes first when both files are absent.
    const DataTable read = load_csv(needed(request, "read", "the reader's output"), key),
                    truth = load_csv(needed(request, "truth", "the ground truth"), key);
    const Accuracy accuracy =
        calculate_metrics(read, truth, {.key_column = key, .keeps_equal = request.flag("empty_rows")});
    ValueMap shares;
    // Relies on calculate_metrics to supply a map under "accuracy_column". Item columns take part
    // only if the user ticked "Include invoice items".
    for (const auto& [column, result] : accuracy.metrics.find("accuracy_column")->as_map())
        if (request.flag("with_items") || !column.as_text().starts_with("item_"))
            shares.set(column, result["percentage"].as_number() / 100);
    // The shares are fractions, as a percentage of 87.5 was stored as 0.875. The same map feeds
    // the chart and the JSON view.
    request.set("shares", shares);
    request.set("shares_json", shares);
    request.set("counts", fmt::format("Reader Records: {}\nGround Truth Records: {}\nMerged Records: {}\n\n",
                                      read.rows.size(), truth.rows.size(), accuracy.differences.rows.size()));
    request.set_table("differences", accuracy.differences.columns,
                      {accuracy.differences.rows.begin(), accuracy.differences.rows.end()});
}

// The set sorts the names and drops repeats. FILE_NAME serves merely to reach the description of
// its enumeration, whose members are then walked by position.
std::string all_columns()
{
    std::set<std::string> names;
    const EnumType& type = enum_type(DataColumnNames::FILE_NAME);
    for (int position = 0; position < int(type.members.size()); ++position)
        names.insert(member_at(type, position).value.as_text());
    return join({names.begin(), names.end()}, "\n");
}

}

Tab reader_example_tab()
{
    using namespace web;
    return {tab("Reader Example",
                {row({upload("document", "PDF file", PDF_FILES),
                      button("process_file", "Process file", {"document"})}),
                 row({panel(2, {result_table("header", "")}), column(3, {result_pictures("pages")})}),
                 result_table("items", "Items")}),
            {{"process_file", process_file}}};
}

Tab many_documents_tab()
{
    using namespace web;
    return {tab("Multiple Documents", {panel(1, {upload("documents", "PDF files", PDF_FILES, true),
                                                 button("process_files", "Process files", {"documents"})}),
                                       result_table("rows", "Output dataframe"),
                                       row({result_files("export", "Output CSV file"),
                                            result_files("pictures", "Invoice images ZIP file")})}),
            {{"process_files", process_files}}};
}

// The two actions depend on each other: read_header fills "mapping" when a file is chosen, and
// convert_csv later reads the rows the user has completed.
Tab convert_csv_tab()
{
    using namespace web;
    // A named element, because its action property must be set before it is placed in the layout.
    Element file = upload("foreign", "CSV file", CSV_FILES);
    file.properties["action"] = "read_header"; // as soon as it is chosen
    return {tab("Convert CSV",
                {row({panel(1, {file, editable_table("mapping", "Column mapping",
                                                     {"Original Name", "Output Name"})}),
                      panel(1, {code_editor("known", "Valid output column names", all_columns(), 12),
                                drop_down("key", "Main Index column", KEY_COLUMNS),
                                button("convert_csv", "Convert", {"foreign", "mapping", "key"}, false)})}),
                 result_files("converted", "Converted CSV file")}),
            {{"read_header", read_header}, {"convert_csv", convert_csv}}};
}

// The ids listed for the button are the five inputs that compare reads; a new option needs an
// entry there as well as its element.
Tab accuracy_tab()
{
    using namespace web;
    return {tab("Reader's Accuracy",
                {row({panel(1, {upload("read", "Reader output", CSV_FILES)}),
                      panel(1, {upload("truth", "Ground truth", CSV_FILES)}),
                      panel(1, {drop_down("merge_on", "Merge on column", KEY_COLUMNS),
                                check_box("empty_rows", "Show empty rows"),
                                check_box("with_items", "Include invoice items"),
                                button("compare", "Calculate accuracy",
                                       {"read", "truth", "merge_on", "empty_rows", "with_items"}, false)})}),
                 row({result_shares("shares", "Item accuracy"),
                      result_json("shares_json", "Item accuracy (JSON)"),
                      result_text("counts", "Dataframe metrics", 3)}),
                 result_table("differences", "Differences")}),
            {{"compare", compare}}};
}

}
