#include "editor/ui/dialogs/report_preview_dialog.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/support/open_path.h"
#include "tarvik/base/errors.h"

#include <QDialogButtonBox>
#include <QDir>
#include <QLabel>
#include <QPushButton>
#include <QScreen>
#include <QTabWidget>
#include <QTemporaryFile>
#include <QTextBrowser>
#include <QVBoxLayout>

#include <algorithm>
#include <set>

namespace tarvik::editor {

namespace {

constexpr const char* CONTEXT = "ReportPreviewDialog";

struct Badge
{
    const char *type, *label, *color;
};
constexpr Badge BADGES[]{{"inactive", "Inactive", "#808080"},
                         {"success", "Success", "#3d8b3d"},
                         {"info", "Info", "#2f7f9a"},
                         {"warning", "Warning", "#a86a10"},
                         {"error", "Error", "#c9302c"}};

QWidget* badge(const Badge& look, std::ptrdiff_t count)
{
    auto* label = new QLabel(QString("  %1: %2  ").arg(look.label).arg(count));
    label->setStyleSheet(
        QString("color: white; font-weight: bold; background: %1; border-radius: 3px; padding: 2px 8px;")
            .arg(look.color));
    return label;
}

}

ReportPreviewDialog::ReportPreviewDialog(const PyRef& variables, const QString& report_title, QWidget* parent,
                                         const QString& failure)
    : QDialog(parent), counts_(new QHBoxLayout), page_(new QTextBrowser), plain_text_(new QTextBrowser),
      open_(new QPushButton(T(CONTEXT, "Open in browser"))), rendering_(this)
{
    setWindowTitle(T(CONTEXT, "Report Preview"));
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    setMinimumSize(QSize(1000, 800).boundedTo(screen()->availableSize() * 0.9));
    page_->setOpenExternalLinks(true);
    plain_text_->setStyleSheet("font-family: Consolas, 'Courier New', monospace;");
    open_->setToolTip(T(CONTEXT, "Save the HTML report to a temp file and open it in your default browser "
                                 "(useful for copying / printing)."));
    open_->setEnabled(false);

    auto* tabs = new QTabWidget;
    tabs->addTab(page_, T(CONTEXT, "HTML preview"));
    tabs->addTab(plain_text_, T(CONTEXT, "Plain text"));
    auto* close = new QDialogButtonBox(QDialogButtonBox::Close);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(open_);
    buttons->addStretch();
    buttons->addWidget(close);
    auto* all = new QVBoxLayout(this);
    all->addLayout(counts_);
    all->addWidget(tabs, 1);
    all->addLayout(buttons);
    on(close, &QDialogButtonBox::rejected, this, &QDialog::reject);
    on(open_, &QPushButton::clicked, this, &ReportPreviewDialog::open_in_browser);

    const std::vector<Notification> notifications = notifications_in(variables);
    show_counts(notifications);
    if (notifications.empty()) {
        show_text(T(CONTEXT, "No notifications yet. Run the scenario or add 'Add Message' actions to see the "
                             "report here."),
                  "#666");
        return;
    }
    rendering_.run([variables, title = report_title.toStdString(),
                    failure = failure.toStdString()] { return render_report(title, variables, failure); },
                   [this](const RenderedReport& report) { show_report(report); },
                   [this](std::exception_ptr failure) {
                       try {
                           std::rethrow_exception(failure);
                       } catch (const std::exception& error) {
                           get_editor_logger("notifier.preview").exception("Failed to render preview", error);
                           show_text(fill(T(CONTEXT, "Failed to render report preview: {0}"), {error.what()}),
                                     "#d9534f");
                       }
                   });
}

void ReportPreviewDialog::show_counts(const std::vector<Notification>& notifications)
{
    for (const Badge& look : BADGES)
        if (const auto count = std::ranges::count(notifications, look.type, &Notification::type))
            counts_->addWidget(badge(look, count));
    counts_->addStretch();
    std::set<std::string> sections;
    for (const Notification& one : notifications)
        if (!one.block_id.empty())
            sections.insert(one.block_id);
    counts_->addWidget(new QLabel(fill(T(CONTEXT, "{total} messages in {sections} sections"),
                                       {{"total", notifications.size()}, {"sections", sections.size()}})));
}

void ReportPreviewDialog::show_report(const RenderedReport& report)
{
    html_ = QByteArray::fromStdString(report.html);
    // Without the frames and paddings that only browsers draw, all stands better on one ground.
    page_->setHtml(QString::fromUtf8(html_).replace(
        "</style>",
        "body { background: white; } h2 { margin-top: 24px; } .foot { margin-top: 24px; }</style>"));
    plain_text_->setPlainText(QString::fromStdString(report.plain_text));
    open_->setEnabled(true);
}

void ReportPreviewDialog::show_text(const QString& text, const char* color)
{
    page_->setHtml(
        QString("<body style=\"font-family: sans-serif; padding: 40px; color: %1; background: #f5f7fa\">"
                "<p>%2</p></body>")
            .arg(color, text.toHtmlEscaped()));
    plain_text_->setPlainText(text);
}

void ReportPreviewDialog::open_in_browser()
{
    QTemporaryFile file(QDir::temp().filePath("tarvik-report-preview-XXXXXX.html"));
    file.setAutoRemove(false); // the browser reads it later
    if (!file.open() || file.write(html_) != html_.size() || !file.flush())
        throw OSError("The report cannot be saved for the browser: " + file.errorString().toStdString());
    open_path(file.fileName().toStdString());
}

}

#include "moc_report_preview_dialog.cpp"
