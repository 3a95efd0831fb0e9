/*
 * Builds controls whose value is a table, one with cells of text and one that pairs names with
 * search objects. Columns are given as functions that make a cell widget, so the table can add
 * rows by itself. Writing first brings the number of rows in line with the value and then fills
 * the cells; reading walks the rows and asks the cell widgets for their contents.
 */
#include "editor/core/texts/translation.h"
#include "editor/core/values/search_object.h"
#include "editor/core/values/tables.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/fields/make_value_widget.h"
#include "editor/ui/fields/variable_type_box.h"
#include "editor/ui/widgets/interactive_table_widget.h"

#include <QLineEdit>

namespace tarvik::editor {

namespace {

QWidget* line()
{
    return new QLineEdit;
}

// Takes rows off the end, so those that stay keep their widgets. With 5 rows and a count of 3, row
// 4 goes and then row 3. The size is asked anew on each pass, as both calls change it.
void set_row_count(InteractiveTableWidget& table, std::size_t count)
{
    while (table.rows().size() > count)
        table.remove_row(table.rows().size() - 1);
    while (table.rows().size() < count)
        table.add_row();
}

// A type box without a text as its content gives an empty text. Whatever isn't a type box is cast
// to QLineEdit unchecked, so a column with another kind of cell needs its own branch here and in
// set_text.
std::string text_in(const QWidget* cell)
{
    if (auto* type = dynamic_cast<const VarTypeWidget*>(cell))
        return type->content().is_text() ? type->content().as_text() : "";
    return static_cast<const QLineEdit*>(cell)->text().toStdString();
}

void set_text(QWidget* cell, const std::string& text)
{
    if (auto* type = dynamic_cast<VarTypeWidget*>(cell))
        type->select(text);
    else
        static_cast<QLineEdit*>(cell)->setText(QString::fromStdString(text));
}

// The columns that the hint "widget" asks for.
InteractiveTableWidget* text_table(const Parameter& parameter)
{
    // Form values may be paths but not lists, processed text may be lists but not paths, and the
    // three-column default offers neither.
    const Value& kind = hint(parameter, "widget");
    if (kind == Value("process-text"))
        return new InteractiveTableWidget(
            {line, [] { return new VarTypeWidget(true); }},
            {T("InteractiveTableWidget", "Field Name"), T("InteractiveTableWidget", "Type")});
    if (kind == Value("input-form-values"))
        return new InteractiveTableWidget(
            {make_variable_name_input, [] { return new VarTypeWidget(false, true); }},
            {T("InteractiveTableWidget", "Variable Name"), T("InteractiveTableWidget", "Type")});
    return new InteractiveTableWidget({line, line, [] { return new VarTypeWidget; }},
                                      {T("InteractiveTableWidget", "Key"),
                                       T("InteractiveTableWidget", "Default Value"),
                                       T("InteractiveTableWidget", "Type")});
}

}

Control text_table_control(const Parameter& parameter, ParameterWidgetContext&)
{
    auto* table = text_table(parameter);
    return {.widget = table,
            .read =
                [=] {
                    // The value is a list of rows, each a list of texts in column order, such as
                    // [["age", "integer"], ["name", "string"]].
                    ValueList rows;
                    for (const auto& cells : table->rows()) {
                        ValueList row;
                        for (const QWidget* cell : cells)
                            row.push_back(text_in(cell));
                        rows.push_back(std::move(row));
                    }
                    return rows;
                },
            .write =
                [=](const Value& value) {
                    const ValueList& rows = value.as_list();
                    set_row_count(*table, rows.size());
                    // Stored rows may be shorter or longer than the table is wide. Of 4 texts for
                    // 3 columns the last is passed over; with 2 texts the third cell stays as it
                    // is.
                    for (std::size_t i = 0; i < rows.size(); ++i)
                        for (std::size_t j = 0;
                             j < std::min(rows[i].as_list().size(), table->rows()[i].size()); ++j)
                            set_text(table->rows()[i][j], rows[i].as_list()[j].as_text());
                },
            .is_large = true};
}

// Names, each with what to look for.
Control search_table_control(const Parameter&, ParameterWidgetContext& context)
{
    // The context is held by reference and used again for rows added later, so it must outlive the
    // table.
    auto search_object = [&context] {
        return make_value_widget(search_object_parameter("", "", {.limited = true}), context, 1);
    };
    auto* table = new InteractiveTableWidget(
        {line, search_object}, {T("InteractiveTableWidget", "Key"), T("InteractiveTableWidget", "Element")});
    table->set_column_stretch(1, 3);
    return {.widget = table,
            .read =
                [=] {
                    SearchObjectKeyword rows;
                    // The second column holds what make_value_widget returned, which is what makes
                    // the cast valid. Its get_value throws where a secret can't be kept, and then
                    // the whole read fails.
                    for (const auto& cells : table->rows())
                        rows.rows.emplace_back(text_in(cells[0]),
                                               static_cast<IValueWidget*>(cells[1])->get_value());
                    return search_table(rows);
                },
            .write =
                [=](const Value& value) {
                    const auto& rows = search_table_in(value)->rows;
                    set_row_count(*table, rows.size());
                    for (std::size_t i = 0; i < rows.size(); ++i) {
                        set_text(table->rows()[i][0], rows[i].first);
                        static_cast<IValueWidget*>(table->rows()[i][1])->set_value(rows[i].second);
                    }
                },
            .is_large = true};
}

}
