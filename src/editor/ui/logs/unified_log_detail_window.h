/*
 * Declares the page for one run, which turns a run's data into a widget together with the name and
 * tooltip of its tab.
 */
#pragma once

#include "ui_run_data_detail.h"

#include "editor/core/archive/runs_table.h"

#include <QWidget>

namespace tarvik::editor {

// The page of one run, past or planned.
class UnifiedLogDetailWindow : public QWidget, public Ui_RunDetailWidget
{
    Q_OBJECT

public:
    explicit UnifiedLogDetailWindow(RunDataStorage run, bool at_error = false, QWidget* parent = nullptr);

    QString get_name() const; // for its tab
    QString get_tooltip() const;

protected:
    void changeEvent(QEvent* event) override;

private:
    QString name(std::size_t longest_file_name) const;
    void show_time();

    // Fixed for the life of the page; another run needs another page.
    const RunDataStorage run_;
};

}
