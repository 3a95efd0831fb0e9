/*
 * Measures how well the values of a reader agree with a table of true values. Comparison joins the
 * rows of both tables by a key column and finds the columns they share; its constructor does this
 * and throws where the tables do not fit together. From the joined pairs metrics works out shares
 * for columns and for whole documents, and differences builds a table of what deviates.
 * calculate_metrics returns both, and save_differences writes the table as CSV with three header
 * lines.
 */
#include "cli/reader/accuracy.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/record/enumeration.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <functional>

namespace tarvik::cli {

namespace {

using Names = std::vector<std::string>;

// The blank in front matters: save_differences splits the name of a column at its last blank to
// get the side back.
constexpr const char *TRUTH = " truth", *READER = " reader"; // behind the name of a column

// Points at rows of the two tables, which must therefore outlive the pair.
struct Pair // of the same document
{
    const ValueList *truth, *read;
};

// The same column may stand at different places in the two tables, so both positions are kept.
struct Column // that both tables have
{
    std::string name;
    std::size_t in_truth, in_read;

    const Value& truth(const Pair& pair) const { return (*pair.truth)[in_truth]; }
    const Value& read(const Pair& pair) const { return (*pair.read)[in_read]; }
    // Numbers are also compared by their value, so that a whole number and a decimal of the same
    // size count as equal.
    bool is_equal(const Pair& pair) const
    {
        const Value &truth = this->truth(pair), &read = this->read(pair);
        return truth == read ||
               (truth.is_number() && read.is_number() && truth.as_number() == read.as_number());
    }
};

struct Share
{
    std::size_t valid = 0, total = 0;

    // Rounded to two decimals: 2 of 3 gives 6666.67, rounded to 6667 and divided to 66.67. An
    // empty group gives 0 and avoids a division by zero.
    double percentage() const
    {
        return total == 0 ? 0 : std::round(double(valid) / double(total) * 10'000) / 100;
    }
    ValueMap map() const { return {{"valid", valid}, {"total", total}, {"percentage", percentage()}}; }
};

class Comparison
{
public:
    Comparison(const DataTable& read, const DataTable& truth, const ComparisonOptions& options)
        : options_(options), log_(get_simple_logger())
    {
        // Both tables must have the key column before rows can be matched, so a missing one throws
        // here.
        const std::size_t key_of_read = key_position(read, "Reader"),
                          key_of_truth = key_position(truth, "Ground Truth");
        log_.info(fmt::format("Loaded {:4} rows from Tarvik Reader csv-file", read.rows.size()));
        log_.info(fmt::format("Loaded {:4} rows from Ground Truth csv-file", truth.rows.size()));
        match(read, key_of_read, truth, key_of_truth);
        // Takes the columns of the truth that the reader has too. The key is left out, since it
        // agrees in each pair and would only add a perfect score.
        for (std::size_t column = 0; column < truth.columns.size(); ++column)
            if (const auto other = read.position(truth.columns[column]);
                other && truth.columns[column] != options.key_column)
                columns_.push_back({truth.columns[column], column, *other});
        std::ranges::sort(columns_, {}, &Column::name);
        // show_documents uses its lookup of the required columns without a check, so a table that
        // lacks one is refused here.
        require_columns(read, "Tarvik Reader");
        require_columns(truth, "Ground Truth");
    }

    ValueMap metrics()
    {
        Names names;
        std::ranges::transform(columns_, std::back_inserter(names), &Column::name);
        log_.info("Performing metrics calculation for common columns:\n" + join(names, "\n    "));
        ValueMap metrics;
        log_.info("=====================================");
        log_.info("========== COLUMN ACCURACY ==========");
        // The function runs once for each group and overwrites the same entry, so the figures that
        // stay are those of the last group, all documents. The earlier groups are only logged.
        in_groups({"---------- [OCR DOCUMENTS] ----------", "-------- [DIGITAL DOCUMENTS] --------",
                   "---------- [ALL DOCUMENTS] ----------"},
                  [&](const std::vector<Pair>& pairs) { metrics["accuracy_column"] = show_columns(pairs); });
        // Figures for whole documents need required columns to judge by and the is_digital column
        // in both tables. Without these the result has accuracy_column alone.
        if (required().empty() || !is_digital())
            return metrics;
        log_.info("=====================================");
        log_.info("=========== PDF ACCURACY ===========");
        in_groups({"--------- [OCR DOCUMENTS] ----------", "------- [DIGITAL DOCUMENTS] --------",
                   "--------- [ALL DOCUMENTS] ----------"},
                  [&](const std::vector<Pair>& pairs) {
                      metrics["accuracy_pdf"] = show_documents(pairs, true, "valid pdf-files");
                      metrics["accuracy_pdf_contain"] =
                          show_documents(pairs, false, "valid pdf-files (excluding NaN values)");
                  });
        return metrics;
    }

    DataTable differences() const
    {
        std::vector<Column> columns = columns_;
        // Unless equal values are kept, a column that agrees in each pair is dropped whole.
        if (!options_.keeps_equal)
            std::erase_if(columns, [&](const Column& column) {
                return std::ranges::all_of(pairs_, [&](const Pair& pair) { return column.is_equal(pair); });
            });
        DataTable table{.columns = {options_.key_column}};
        // Each column becomes two, truth before reader; the cells below are added in the same
        // order.
        for (const Column& column : columns)
            table.columns.insert(table.columns.end(), {column.name + TRUTH, column.name + READER});
        for (std::size_t row = 0; row < pairs_.size(); ++row) {
            ValueList cells{keys_[row]};
            bool is_equal = true;
            for (const Column& column : columns) {
                const bool is_same = column.is_equal(pairs_[row]);
                is_equal &= is_same;
                // Equal values are left blank on both sides, even in rows that are kept for
                // completeness. A truth of 10 read as 12 shows 10 and 12, while 10 read as 10
                // shows two empty cells.
                cells.push_back(is_same ? Value() : column.truth(pairs_[row]));
                cells.push_back(is_same ? Value() : column.read(pairs_[row]));
            }
            // Without keeps_equal, a row in which nothing deviates is left out.
            if (options_.keeps_equal || !is_equal)
                table.rows.push_back(std::move(cells));
        }
        return table;
    }

private:
    const std::vector<DataColumnNames>& required() const { return options_.config.required_columns; }

    std::size_t key_position(const DataTable& table, const std::string& title) const
    {
        if (const auto position = table.position(options_.key_column))
            return *position;
        throw RuntimeError(title + " csv-file is missing required index column '" + options_.key_column +
                           "'");
    }

    // In the order of their keys.
    void match(const DataTable& read, std::size_t key_of_read, const DataTable& truth,
               std::size_t key_of_truth)
    {
        std::map<std::string, Pair> by_key;
        // The key is turned into CSV text so that cells of any kind can be compared. A new entry
        // starts with both pointers null, and of several rows with the same key the last one wins.
        // The map sorts by this text, so 10.pdf comes before 2.pdf.
        for (const ValueList& row : truth.rows)
            by_key[csv_line({row[key_of_truth]})].truth = &row;
        for (const ValueList& row : read.rows)
            by_key[csv_line({row[key_of_read]})].read = &row;
        Names only_in_truth, only_in_read;
        for (const auto& [key, pair] : by_key) {
            // A key with both pointers set is a common document; the others are only named in the
            // log.
            if (pair.truth && pair.read) {
                pairs_.push_back(pair);
                // Added in step with pairs_, as differences uses one index for both. The value
                // comes from the truth and keeps its own type.
                keys_.push_back((*pair.truth)[key_of_truth]);
            } else {
                (pair.truth ? only_in_truth : only_in_read).push_back(trim(key));
            }
        }
        if (pairs_.empty())
            throw RuntimeError("No common pdf file-names in reader & ground-truth files, for column '" +
                               options_.key_column + "'");
        if (!only_in_truth.empty())
            log_.info("Unmerged files from ground-truth: " + join(only_in_truth, ", "));
        if (!only_in_read.empty())
            log_.info("Unmerged files from reader-export: " + join(only_in_read, ", "));
        log_.info(fmt::format("After merging both CSV files, there are {} common {} records", pairs_.size(),
                              options_.key_column));
    }

    void require_columns(const DataTable& table, const std::string& title) const
    {
        Names missing;
        // Gathers the missing columns first, so that one error names them all.
        for (DataColumnNames column : required())
            if (!table.position(enum_text(column)))
                missing.push_back(enum_text(column));
        if (!missing.empty())
            throw RuntimeError(title + " csv-file is missing required columns - " + join(missing, ", "));
    }

    // Gives null for a column that the tables do not share. The pointer leads into columns_, which
    // must not change while it is in use.
    const Column* column(std::string_view name) const
    {
        auto found = std::ranges::find(columns_, name, &Column::name);
        return found == columns_.end() ? nullptr : &*found;
    }
    // Serves both as the column and, by being null or not, as the answer whether documents can be
    // split into scans and digital ones.
    const Column* is_digital() const { return column("is_digital"); }

    // Scans, files with texts of their own, and then all, whose figures count.
    void in_groups(const std::array<const char*, 3>& titles,
                   const std::function<void(const std::vector<Pair>&)>& show) const
    {
        // The truth decides on the group, not the reader. False picks the first title and true the
        // second. A document whose truth is neither appears only among all documents.
        if (const Column* digital = is_digital())
            for (bool wanted : {false, true}) {
                std::vector<Pair> group;
                std::ranges::copy_if(pairs_, std::back_inserter(group),
                                     [&](const Pair& pair) { return digital->truth(pair) == Value(wanted); });
                log_.info(titles[wanted]);
                show(group);
            }
        log_.info(titles[2]);
        // Has to come last, because metrics keeps what the final call stores.
        show(pairs_);
    }

    ValueMap show_columns(const std::vector<Pair>& pairs) const
    {
        ValueMap result;
        for (const Column& column : columns_) {
            // The share of documents in which this column agrees: 3 of 4 gives 75.00%. Missing on
            // both sides counts as agreement.
            const Share share{std::size_t(std::ranges::count_if(
                                  pairs, [&](const Pair& pair) { return column.is_equal(pair); })),
                              pairs.size()};
            result[column.name] = share.map();
            // Required columns are marked with [R] in the log; the mark has no effect on the
            // figures.
            const bool is_required = std::ranges::any_of(
                required(), [&](DataColumnNames name) { return enum_text(name) == column.name; });
            log_.info(fmt::format("{:6.2f}% - {} {}", share.percentage(), is_required ? "[R]" : "   ",
                                  ascii_upper(column.name)));
        }
        return result;
    }

    // Documents whose required values are all right. What is missing on both sides may count as right.
    ValueMap show_documents(const std::vector<Pair>& pairs, bool may_be_missing,
                            const std::string& title) const
    {
        // One wrong required value makes the whole document wrong. Where a value is missing on
        // both sides, the document can still be right for accuracy_pdf but not for
        // accuracy_pdf_contain, which passes false for may_be_missing.
        auto is_right = [&](const Pair& pair) {
            return std::ranges::all_of(required(), [&](DataColumnNames name) {
                const Column& column = *this->column(enum_text(name));
                return column.is_equal(pair) && (may_be_missing || !column.truth(pair).is_null());
            });
        };
        const Share share{std::size_t(std::ranges::count_if(pairs, is_right)), pairs.size()};
        log_.info(
            fmt::format("{:6.2f}% - [{:3}/{:3}] {}", share.percentage(), share.valid, share.total, title));
        return share.map();
    }

    // Held by reference like the rows in pairs_, so a Comparison must not outlive the options and
    // tables it was made from.
    const ComparisonOptions& options_;
    Logger& log_;
    std::vector<Pair> pairs_;
    ValueList keys_; // of the pairs
    std::vector<Column> columns_;
};

}

Accuracy calculate_metrics(const DataTable& read, const DataTable& truth, const ComparisonOptions& options)
{
    // The object lives only within this call, in which the tables and options exist anyway; the
    // returned values do not point into them.
    Comparison comparison(read, truth, options);
    return {comparison.metrics(), comparison.differences()};
}

// The names and sides of the columns stand above each other, then the name of the key.
void save_differences(const std::filesystem::path& file, const DataTable& differences)
{
    // The first cell of the upper two lines stays empty, and the third line has only the name of
    // the key. The table needs at least that one column.
    ValueList names{""}, sides{""}, key{differences.columns.front()};
    for (std::size_t i = 1; i < differences.columns.size(); ++i) {
        const std::string& column = differences.columns[i];
        // The last blank is the right one, because a name may contain blanks itself: "total amount
        // truth" splits into "total amount" and "truth".
        const std::size_t blank = column.rfind(' ');
        names.push_back(column.substr(0, blank));
        sides.push_back(column.substr(blank + 1));
        key.push_back(Value());
    }
    std::string csv = csv_line(names) + csv_line(sides) + csv_line(key);
    for (const ValueList& row : differences.rows)
        csv += csv_line(row);
    write_file(file, csv);
}

}
