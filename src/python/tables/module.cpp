#include "python/border/bind.h"
#include "python/border/direct_action.h"
#include "python/border/sequence.h"
#include "tarvik/table/readers.h"

namespace tarvik::python {

namespace {

void bind_tables(py::module_& module)
{
    RecordClass<TableHeader>(module)
        .def("__len__", [](TableHeader& header) { return header.keys.size(); })
        .def(
            "__getitem__", [](TableHeader& header, const Value& column) { return header.position(column); },
            "The place of the column of this name or number.")
        .def_static("create_from_row", &TableHeader::create_from_row, py::arg("row"),
                    py::arg("custom_keys") = std::vector<std::string>(),
                    "Of the cells from the first filled one to the next empty one.");
    RecordClass<TableRow>(module)
        .def("__len__", [](TableRow& row) { return row.values.size(); })
        .def(
            "__getitem__", [](TableRow& row, const Value& column) { return row[column]; },
            "The value in the column of this name or number.");
    RecordClass<Table> table(module);
    table
        .property("rows",
                  [](Table& table) {
                      py::dict rows;
                      for (const auto& [key, row] : table.rows())
                          rows[py::cast(key)] = row;
                      return rows;
                  })
        .def(
            "add_row_raw",
            [](Table& table, int index, ValueList values, bool skip_duplicates) {
                return table.add_row_raw(index, std::move(values), skip_duplicates);
            },
            py::arg("index"), py::arg("values"), py::arg("skip_duplicates") = false,
            "Adds a row below the others. Gives its key.")
        .def("__len__", [](Table& table) { return table.rows().size(); })
        .def("__iter__", [](Table& table) { return py::iter(py::cast(table.rows())); })
        .def(
            "__getitem__", [](Table& table, const Value& key) { return table[key]; },
            "The row with this key, or with these texts in its mapping columns.")
        .def("get_column", &Table::get_column, py::arg("column"), "The values of one column.")
        .def("dump_by_rows", &Table::dump_by_rows, py::arg("use_normalized_keys") = true,
             "A dict for each row, by the names of the columns.")
        .def("dump_by_columns", &Table::dump_by_columns, py::arg("use_normalized_keys") = true,
             "A list for each column, by its name.");
    // For pickle: the rows are no field. pybind11 takes what it calls __setstate__ for one of its own
    // classes.
    table.object().attr("__setstate__") = py::cpp_function(
        [](const std::shared_ptr<Table>& table, std::vector<std::pair<int, ValueList>> rows) {
            for (auto& [index, values] : rows)
                table->add_row_raw(index, std::move(values));
        },
        py::name("add_rows"), py::is_method(table.object()));
    table.def("__getstate__", [](Table& table) {
        std::vector<std::pair<int, ValueList>> rows;
        for (const auto& [key, row] : table.rows())
            rows.emplace_back(row->index, row->values.all());
        return rows;
    });
}

void bind_readers(py::module_& module)
{
    bind_sequence<TableRow>(module, "TableRows");
    bind_plain_action<ExcelAutoReader>(module,
                                       "Reads every table of a sheet that begins with the expected header.");
    bind_plain_action<ExcelTableReader>(module, "Reads the table below one row of a sheet.");
    bind_plain_action<ExcelLineReader>(module,
                                       "Reads the rows of a sheet, or of a part of it, one after the other.");
    bind_plain_action<ExcelGetSheetNames>(module, "Tells the names of the sheets of an Excel file.");
    bind_plain_action<CSVTableReader>(module, "Reads a CSV file whose first line is the expected header.");
    bind_plain_action<CSVLineReader>(module, "Reads the lines of a CSV file one after the other.");
    bind_plain_action<StringTableReader>(module,
                                         "Reads a table out of a text, such as one from the clipboard.");
}

}

}

PYBIND11_MODULE(_tables, module)
{
    using namespace tarvik::python;

    module.doc() =
        "The compiled half of tables. Scripts import its names from tarvik.actions.documents.tables.";
    py::module_::import("tarvik._core");
    bind_tables(module);
    bind_readers(module);
    document(module);
}
