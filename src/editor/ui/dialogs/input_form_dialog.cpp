#include "editor/ui/dialogs/input_form_dialog.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/fields/variable_type_box.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"

#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>

namespace tarvik::editor {

namespace {

constexpr QRgb WHITE = qRgb(255, 255, 255);
constexpr QRgb BLACK = qRgb(0, 0, 0);
constexpr QRgb GREY = qRgb(127, 127, 127);

struct Colour
{
    QPalette::ColorRole role;
    QRgb enabled;
    QRgb disabled;
};

constexpr Colour COLOURS[] = {
    {QPalette::WindowText, BLACK, GREY},
    {QPalette::Button, WHITE, WHITE},
    {QPalette::Light, WHITE, WHITE},
    {QPalette::Midlight, WHITE, WHITE},
    {QPalette::Dark, GREY, GREY},
    {QPalette::Mid, qRgb(170, 170, 170), qRgb(170, 170, 170)},
    {QPalette::Text, BLACK, GREY},
    {QPalette::BrightText, WHITE, WHITE},
    {QPalette::ButtonText, BLACK, GREY},
    {QPalette::Base, WHITE, WHITE},
    {QPalette::Window, WHITE, WHITE},
    {QPalette::Shadow, BLACK, BLACK},
    {QPalette::AlternateBase, WHITE, WHITE},
    {QPalette::ToolTipBase, qRgb(255, 255, 220), qRgb(255, 255, 220)},
    {QPalette::ToolTipText, BLACK, BLACK},
    {QPalette::PlaceholderText, qRgba(0, 0, 0, 127), qRgba(127, 127, 127, 127)},
#if QT_VERSION >= QT_VERSION_CHECK(6, 6, 0)
    {QPalette::Accent, WHITE, WHITE},
#endif
};

QPalette paper()
{
    QPalette palette;
    for (const Colour& colour : COLOURS) {
        palette.setColor(colour.role, QColor::fromRgba(colour.enabled));
        palette.setColor(QPalette::Disabled, colour.role, QColor::fromRgba(colour.disabled));
    }
    return palette;
}

// A button in the field looks for a file or a folder.
void offer_paths(QLineEdit* field)
{
    auto* look = field->addAction(get_colorized_icon(Rc_IconsPaths::FILE, QColor(BLACK)),
                                  QLineEdit::TrailingPosition); // the field is white in each theme
    on(look, &QAction::triggered, field, [field] {
        QMenu menu;
        const QAction* file = menu.addAction(T("InputFormDialog", "Select File"));
        const QAction* folder = menu.addAction(T("InputFormDialog", "Select Directory"));
        const QAction* chosen = menu.exec(QCursor::pos());
        const auto path = chosen == file     ? questions().file_to_open(field, {.title = file->text()})
                          : chosen == folder ? questions().folder(field, {.title = folder->text()})
                                             : std::nullopt;
        if (path)
            field->setText(QString::fromStdString(path->string()));
    });
}

QLabel* plain_label(const QString& text)
{
    auto* label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    return label;
}

}

InputFormDialog::InputFormDialog(const Value& rows, QWidget* parent) : QDialog(parent)
{
    setupUi(this);
    setPalette(paper());
    auto* grid = new QGridLayout;
    grid->setHorizontalSpacing(16);
    grid->setColumnStretch(1, 1);
    for (const char* header : {"Name", "Value", "Type"})
        grid->addWidget(new QLabel("<b>" + T("InputFormDialog", header) + "</b>"), 0, grid->count());
    for (const auto& [number, row] : rows.as_map()) {
        const ValueList& cells = row.as_list();
        if (cells.size() < 2)
            throw ValueError("Invalid data format for InputFormDialog");
        auto* value =
            new QLineEdit(cells.size() > 2 ? QString::fromStdString(cells[1].as_text()) : QString());
        const std::string type = cells[cells.size() > 2 ? 2 : 1].as_text();
        if (ascii_lower(type).starts_with("path"))
            offer_paths(value);
        const int line = grid->rowCount();
        grid->addWidget(plain_label(QString::fromStdString(cells[0].as_text())), line, 0);
        grid->addWidget(value, line, 1);
        grid->addWidget(plain_label(VarTypeWidget::type_text(type)), line, 2);
        rows_.push_back({cells[0].as_text(), type, value});
    }
    auto* submit = new QPushButton(T("InputFormDialog", "Submit"));
    submit->setDefault(true);
    on(submit, &QPushButton::clicked, this, &QDialog::accept);
    verticalLayout->addLayout(grid);
    verticalLayout->addStretch();
    verticalLayout->addWidget(submit, 0, Qt::AlignRight);
}

Value InputFormDialog::answers() const
{
    ValueMap answers;
    for (const Row& row : rows_)
        answers.set(row.name, ValueList{row.value->text().toStdString(), row.type});
    return answers;
}

}

#include "moc_input_form_dialog.cpp"
