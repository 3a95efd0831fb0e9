#pragma once

#include <QWidget>

#include <functional>
#include <vector>

class QGridLayout;
class QPushButton;

namespace tarvik::editor {

// Rows of widgets that the user adds and deletes.
class InteractiveTableWidget : public QWidget
{
    Q_OBJECT

public:
    using MakeCell = std::function<QWidget*()>;
    using Row = std::vector<QWidget*>;

    // One for each column. The headers are shown as they are.
    InteractiveTableWidget(std::vector<MakeCell> cols, const QStringList& headers, QWidget* parent = nullptr);

    const std::vector<Row>& rows() const { return rows_; }
    void set_column_stretch(int column, int stretch); // 1 at first
    void add_row();
    void remove_row(std::size_t index);

Q_SIGNALS:
    void changed(); // a row more or less

private:
    const std::vector<MakeCell> cols_;
    std::vector<Row> rows_;
    std::vector<QWidget*> delete_buttons_;
    QGridLayout* grid_;
    QPushButton* add_button_;
};

}
