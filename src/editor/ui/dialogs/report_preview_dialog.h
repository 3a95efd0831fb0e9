#pragma once

#include "editor/core/run/notifications.h"
#include "editor/ui/support/background.h"

#include <QDialog>

class QPushButton;
class QTextBrowser;
class QHBoxLayout;

namespace tarvik::editor {

// The report of a run before anybody gets it: as a mail, and as plain text.
class ReportPreviewDialog : public QDialog
{
    Q_OBJECT

public:
    // Renders what the variables hold, and how the run has failed, which takes a moment.
    ReportPreviewDialog(const PyRef& variables, const QString& report_title, QWidget* parent = nullptr,
                        const QString& failure = {});

private:
    void show_counts(const std::vector<Notification>& notifications);
    void show_report(const RenderedReport& report);
    void show_text(const QString& text, const char* color);
    void open_in_browser();

    QHBoxLayout* counts_;
    QTextBrowser *page_, // roughly as a mail program shows it; the browser shows it as it is
        *plain_text_;
    QPushButton* open_;
    QByteArray html_; // of the report; empty where there is none
    Background rendering_;
};

}
