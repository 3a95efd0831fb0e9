/*
 * Shows the state of the run, the actions consumed and the project's path, and keeps the counts
 * behind them. States come in through set_run_status(), which filters them and runs the reset
 * timer, while show_status() just stores and displays one. Counts live in two places: the storage
 * shared with the current run, and the session's sum, into which reset_execution_storage() moves
 * them when the run is over.
 */
#include "editor/ui/window/execution_status_widget.h"

#include "editor/core/project/scheduler.h"
#include "editor/ui/support/guarded.h"

#include <QDir>
#include <QEvent>

namespace tarvik::editor {

namespace {

constexpr std::chrono::seconds COMPLETED_RESET_DELAY{10};

bool is_final(ScenarioRunStatus status)
{
    return status == ScenarioRunStatus::COMPLETED || status == ScenarioRunStatus::FAILED ||
           status == ScenarioRunStatus::SKIPPED || status == ScenarioRunStatus::STOPPED;
}

}

ExecutionStatusWidget::ExecutionStatusWidget(QWidget* parent) : QWidget(parent)
{
    setupUi(this);
    // A path is shown letter by letter, even if it looks like markup.
    project_path_label->setTextFormat(Qt::PlainText);
    completed_reset_timer_.setSingleShot(true);
    completed_reset_timer_.setInterval(COMPLETED_RESET_DELAY);
    on(&completed_reset_timer_, &QTimer::timeout, this, [this] { show_status(ScenarioRunStatus::PENDING); });
}

void ExecutionStatusWidget::set_run_status(ScenarioRunStatus status)
{
    // A run that was stopped, or has failed, still reports that it has ended.
    if (is_final(current_status_) && is_final(status) && status != current_status_)
        return;
    show_status(status);
    if (status == ScenarioRunStatus::COMPLETED)
        completed_reset_timer_.start();
    else
        completed_reset_timer_.stop();
}

void ExecutionStatusWidget::show_status(ScenarioRunStatus status)
{
    current_status_ = status;
    status_text_label->setText(get_status_text(status));
    status_icon_label->setPixmap(QIcon(get_status_icon(status)).pixmap(QSize(16, 16), devicePixelRatio()));
}

void ExecutionStatusWidget::set_loaded_project(const std::optional<std::filesystem::path>& file)
{
    set_run_status(ScenarioRunStatus::PENDING);
    project_path_ = file ? QDir::toNativeSeparators(QString::fromStdString(file->string())) : QString();
    update_content();
}

// The storage must not be null, as the totals dereference it. The one it replaces is not added to
// the session, so reset_execution_storage() has to come first if its counts matter.
void ExecutionStatusWidget::assign_execution_storage(Storage storage)
{
    execution_storage_ = std::move(storage);
}

ExecutionStatusWidget::Storage ExecutionStatusWidget::reset_execution_storage()
{
    // Added and then replaced by an empty one, so nothing counts twice: with 5 in the session and
    // 3 in the run, the total is 8 before and after. What is counted later in the returned storage
    // no longer reaches the total.
    session_storage_ += *execution_storage_;
    return std::exchange(execution_storage_, std::make_shared<MetricsStorage>());
}

MetricsStorage ExecutionStatusWidget::total_storage() const
{
    return session_storage_ + *execution_storage_;
}

void ExecutionStatusWidget::update_actions_count()
{
    actions_count_label->setText(QString::number(total_storage().actions_used()));
}

void ExecutionStatusWidget::update_content()
{
    // Uses show_status(), so a change of language leaves the reset timer as it is.
    show_status(current_status_);
    update_actions_count();
    project_path_label->setText(project_path_);
}

void ExecutionStatusWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        // This puts the form's own texts back into the labels, so the current values have to be
        // written again afterwards.
        retranslateUi(this);
        update_content();
    }
    QWidget::changeEvent(event);
}

}

#include "moc_execution_status_widget.cpp"
