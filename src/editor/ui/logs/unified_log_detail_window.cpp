/*
 * Shows one run on a page of its own and names its tab. run_.is_scheduled decides once, in the
 * constructor, between the page of a planned run and the log details, which start loading at once.
 */
#include "editor/ui/logs/unified_log_detail_window.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/texts/dates.h"
#include "editor/core/texts/translation.h"

#include <QEvent>

namespace tarvik::editor {

namespace {

constexpr std::size_t LONGEST_NAME = 32;

}

UnifiedLogDetailWindow::UnifiedLogDetailWindow(RunDataStorage run, bool at_error, QWidget* parent)
    : QWidget(parent), run_(std::move(run))
{
    setupUi(this);
    show_time();
    stack->setCurrentWidget(run_.is_scheduled ? scheduled_page : details_page);
    // For a past run project_file holds what is to be loaded; value() throws if it is not set.
    if (!run_.is_scheduled)
        details_page->load(run_.project_file.value(), at_error);
}

void UnifiedLogDetailWindow::show_time()
{
    timestamp_label->setText(format_datetime(run_.start_time, {.format = "short"}));
}

QString UnifiedLogDetailWindow::name(std::size_t longest_file_name) const
{
    if (!run_.is_external)
        return T("UnifiedLogDetailWindow", "Log:") + " " + format_datetime(run_.start_time);
    // Only external logs carry the scenario name. The tab cuts it to 32, the tooltip passes npos
    // and so sets no limit.
    return T("UnifiedLogDetailWindow", "External log:") + " " +
           QString::fromStdString(shortened(run_.scenario_name, longest_file_name));
}

QString UnifiedLogDetailWindow::get_name() const
{
    return name(LONGEST_NAME);
}

QString UnifiedLogDetailWindow::get_tooltip() const
{
    return name(std::string::npos);
}

void UnifiedLogDetailWindow::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        retranslateUi(this);
        // Dates are formatted here and not by the form, so they are set anew after it.
        show_time();
    }
    QWidget::changeEvent(event);
}

}

#include "moc_unified_log_detail_window.cpp"
