/*
 * Reads a finished run in the background and spreads it over the tabs: blocks, diagram, log table,
 * screenshots and properties. load() hands read_run() to loading_, whose callback passes the
 * result to show_run(), which keeps it in run_ and fills the tabs from there. show_log() moves the
 * records out of run_ into records_, so later code has to look for them in the table model. The
 * table shows a filtered and sorted view of that model, so a row number means something only
 * together with the model it belongs to. regenerate_images() reads the same folder a second time
 * and replaces run_ when the answer still fits.
 */
#include "editor/ui/logs/log_detail_view.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/texts/dates.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/pictures.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "editor/ui/widgets/loading_widgets.h"

#include <QMenu>
#include <QPlainTextEdit>
#include <QRegularExpression>

namespace tarvik::editor {

namespace {

constexpr int WIDEST_LOGGER = 130; // px
constexpr const char* STYLE_MESSAGE =
    "QPlainTextEdit { background: palette(alternate-base); color: palette(text); padding: 4px; }";
constexpr const char* STYLE_LINK =
    "QPushButton { color: palette(link); border: none; text-decoration: underline; }";

// The window may be too narrow for it.
void show_long_text(QLabel& label, const std::string& text)
{
    label.setText(QString::fromStdString(text));
    // A tooltip breaks long lines only as rich text, hence the paragraph. The escaping keeps a
    // name like "a<b>" as it is written.
    label.setToolTip(text.empty() ? "" : "<p>" + label.text().toHtmlEscaped() + "</p>");
}

// Nothing for one that is damaged or gone: the others are still to be seen.
QImage read_screenshot(const LogContext::GetImage& get_image, const ShownScreenshot& shown)
{
    try {
        cv::Mat image = get_image(shown.id);
        // An empty matrix ends as a null QImage, just as an exception does below, so the caller
        // has one case to handle.
        if (image.empty())
            return {};
        apply_overlays(image, shown.annotation);
        return to_qimage(Screen(image));
    } catch (const std::exception& error) {
        get_editor_logger("logs").warning("A screenshot can't be shown: " + std::string(error.what()));
        return {};
    }
}

// The innermost block that failed, which the others around it failed with.
Block* failed_block(Block& root)
{
    // Stays null when no block has failed. The first failed block met is taken, and after that
    // only a failed direct child of the one held replaces it, so visit() has to reach parents
    // before their children. With root, A in root and B in A all failed, it goes root, A, B; a
    // failed sibling of A that comes later is passed over, because its parent is no longer the one
    // held.
    Block* failed = nullptr;
    root.visit([&](Block& block) {
        if (block.state() == ExecuteState::ERROR && (!failed || block.parent() == failed))
            failed = &block;
    });
    return failed;
}

}

LogDetailView::LogDetailView(QWidget* parent)
    : QWidget(parent), header_(new FilterHeader(LogColumn::LEVEL, this)), message_(new QPlainTextEdit),
      loading_banner_(new LoadingBanner({}, this)), warning_banner_(new WarningBanner(this)),
      in_logs_(new QAction(this)), in_screenshots_(new QAction(this)), loading_(this), regenerating_(this)
{
    setupUi(this);
    // The form's own layout moves down by two: loading banner on top, warning below it, then the
    // tabs.
    rootLayout->insertWidget(0, loading_banner_);
    rootLayout->insertWidget(1, warning_banner_);
    tabWidget->setCurrentWidget(details_tab);
    // A QLabel guesses whether its text is rich text. These show names and paths from the run,
    // which shall appear letter by letter even if they look like markup.
    for (QLabel* value : details_tab->findChildren<QLabel*>(QRegularExpression("_value$")))
        value->setTextFormat(Qt::PlainText);
    for (QLabel* text : {scenario_name_value, project_path_value, file_path_value})
        text->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // a long one widens no window
    commands_view->set_read_only(true);
    on(commands_view, &CommandsTreeView::exception_occurred, this, report_failure);
    // Looks into run_ at the time of the call, so the name follows each run that is loaded later.
    diagram_view->project_name_callback = [this] { return run_.log.properties.scenario_name; };
    set_up_log_table();
    set_up_error_menu();
    set_own_texts();
    on(screenshots_tab, &CarouselWidget::request_images_signal, this, &LogDetailView::regenerate_images);
    // run_ is still empty, so this hides the project and diagram tabs until a run with a block
    // tree arrives.
    show_blocks();
}

void LogDetailView::set_up_log_table()
{
    // Rows go from records_ through shown_records_ to the view. Indexes from the view belong to
    // the proxy and need mapToSource() before they can be used on records_.
    shown_records_.setSourceModel(&records_);
    logs_view->setModel(&shown_records_);
    logs_view->setHorizontalHeader(header_);
    logs_view->verticalHeader()->hide();
    header_->setSectionResizeMode(QHeaderView::Interactive);
    header_->setStretchLastSection(true);
    // DEBUG is hidden at first. Three of four levels are shown, so the header starts with its dot.
    show_levels({"INFO", "WARNING", "ERROR"});
    on(header_, &FilterHeader::filter_requested, this, &LogDetailView::open_level_menu);
    // setModel() gives the view a new selection model, so this connection has to come after it;
    // made earlier, it would listen to the old one.
    on(logs_view->selectionModel(), &QItemSelectionModel::currentRowChanged, this,
       &LogDetailView::show_record);

    message_->setReadOnly(true);
    message_->setFrameShape(QFrame::NoFrame);
    message_->setStyleSheet(STYLE_MESSAGE);
    verticalLayout->addWidget(message_);
    // With a message open the table gets three quarters of the height and the message one; without
    // a selected row the message is hidden and the table has it all.
    verticalLayout->setStretchFactor(logs_view, 3);
    verticalLayout->setStretchFactor(message_, 1);
}

void LogDetailView::set_up_error_menu()
{
    auto* menu = new QMenu(btn_go_to_error);
    // The menu doesn't own the actions, this view does. That lets show_properties() enable them
    // one by one and set_own_texts() rename them.
    menu->addActions({in_logs_, in_screenshots_});
    btn_go_to_error->setMenu(menu);
    btn_go_to_error->setCursor(Qt::PointingHandCursor);
    btn_go_to_error->setStyleSheet(STYLE_LINK);
    // Hidden until show_properties() knows whether the run has an error to go to.
    btn_go_to_error->hide();
    on(in_logs_, &QAction::triggered, this, &LogDetailView::go_to_error_log);
    on(in_screenshots_, &QAction::triggered, this, [this] {
        tabWidget->setCurrentWidget(screenshots_tab);
        screenshots_tab->go_to_error();
    });
}

void LogDetailView::set_own_texts()
{
    // The form doesn't know these texts, so retranslateUi() leaves them alone. Both the
    // constructor and changeEvent() call this.
    in_logs_->setText(T("LogDetailView", "In logs"));
    in_screenshots_->setText(T("LogDetailView", "In screenshots"));
    records_.retranslate();
}

void LogDetailView::load(const std::filesystem::path& path, bool at_error)
{
    set_loading(true);
    // progress_of_load() runs here, while the capture is made, and not in the task. The task holds
    // copies of the path and the progress functions but not the view, so reading doesn't touch any
    // widget.
    loading_.run([path, progress = progress_of_load()] { return read_run(path, progress, {}); },
                 [this, at_error](Run run) {
                     // Going to the error comes last: it needs the rows in the table and the
                     // enabled state of in_logs_, and show_run() sets both.
                     show_run(std::move(run));
                     set_loading(false);
                     if (at_error)
                         go_to_error_log();
                 },
                 [this, path](std::exception_ptr failure) {
                     // run_ is left as it was, so the tabs show the former run again after the
                     // message.
                     set_loading(false);
                     show_failure(path, failure);
                 });
}

LogDetailView::Run LogDetailView::read_run(const std::filesystem::path& path, const LoadProgress& progress,
                                           const FolderOptions& options)
{
    Run run{.path = path, .log = load_log_source(path, progress, options)};
    // Has to be built here, while the records are still in the log; show_log() moves them away
    // later.
    run.screenshots = build_presentation(run.log.records, run.log.ordered_images);
    return run;
}

// Shows how far the reading thread is, until another run is read.
LoadProgress LogDetailView::progress_of_load()
{
    // Each load gets the next number, and its reports carry it. If reports of load 3 are still
    // queued when load 4 begins, newest_load_ is 4 and they are dropped, so the banner doesn't
    // jump back to an older run.
    auto tell = [view = QPointer(this), number = ++newest_load_](auto show) {
        // Posted to the application object, which outlives the view. Whether the view still exists
        // is asked only when the queued call runs, as it may be closed in between.
        QMetaObject::invokeMethod(
            QCoreApplication::instance(),
            [view, number, show] {
                if (view && view->newest_load_ == number)
                    show(*view->loading_banner_);
            },
            Qt::QueuedConnection);
    };
    return {
        .phase =
            [tell](const std::string& phase) {
                // The phase is itself the source text for the translation. It is copied, because
                // the queued call runs after the reference may have gone.
                tell([phase](LoadingBanner& banner) { banner.set_text(T("LogDetailView", phase.c_str())); });
            },
        .pictures =
            [tell](std::size_t done, std::size_t total) {
                tell([done, total](LoadingBanner& banner) { banner.set_progress(done, total); });
            }};
}

void LogDetailView::set_loading(bool loading)
{
    tabWidget->setEnabled(!loading);
    // Replaces the last phase that a former load left in the banner.
    loading_banner_->set_text(T("LogDetailView", "Loading log…"));
    loading ? loading_banner_->start() : loading_banner_->stop();
}

void LogDetailView::show_failure(const std::filesystem::path& path, std::exception_ptr failure)
{
    Question message{.buttons = QMessageBox::Ok, .icon = QMessageBox::Critical};
    try {
        // Thrown again to reach its message. Both the log entry and the first version of the text
        // come from the handler below.
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        get_editor_logger("logs").exception("Failed to load '" + path.string() + "'", error);
        message.title = T("LogDetailView", "Failed to load log");
        message.text = fill(T("MainWindow", "{file} is not a valid log directory/file or is corrupted"),
                            {{"file", path.string()}});
    }
    // Overrides the title and text set in the handler: a path that is missing or is a folder gets
    // the hint about run folders instead. The log entry is written in either case.
    if (!exists(path) || is_directory(path)) { // a folder without a log
        message.title = T("LogViewer", "Log file not found");
        message.text = fill(T("LogViewer", "Failed to load logs from the selected directory:\n\n{}\n\nPlease "
                                           "make sure you selected a valid run folder — typically named like "
                                           "'run_**'."),
                            {path.string()});
    }
    questions().ask(this, message);
}

void LogDetailView::show_run(Run run)
{
    run_ = std::move(run);
    show_version_warning();
    // The order of the next three matters in one place: show_properties() searches records_ for
    // errors, which show_log() has to fill first.
    show_blocks();
    show_log();
    show_properties();
}

void LogDetailView::show_version_warning()
{
    // Also takes away the warning that belonged to the run shown before.
    if (!run_.log.contains_unrecognized_data)
        return warning_banner_->dismiss();
    const std::string& version = run_.log.properties.editor_version;
    warning_banner_->show_warning(
        fill(T("LogDetailView", "This log was created by a newer editor version ({version}) and may not "
                                "display correctly."),
             {{"version", version.empty() ? "unknown" : version}}));
}

void LogDetailView::show_blocks()
{
    const BlockPtr& root = run_.log.root_action;
    // The former model is held in a local until the method ends, so it is destroyed only after
    // both views have been given the new one. Without a root block the new model is null.
    auto former = std::exchange(blocks_, root ? std::make_unique<CommandTreeViewModel>(root) : nullptr);
    commands_view->setModel(blocks_.get());
    diagram_view->set_model(blocks_.get());
    for (QWidget* tab : {project_tab, diagram_tab})
        tabWidget->setTabVisible(tabWidget->indexOf(tab), root != nullptr);
    if (Block* failed = root ? failed_block(*root) : nullptr) {
        commands_view->setCurrentIndex(blocks_->index_of(*failed));
        commands_view->reveal(*failed);
    }
}

void LogDetailView::show_log()
{
    // Leaves run_.log.records empty; calling this again without a fresh run_ would show an empty
    // table.
    records_.set_records(std::move(run_.log.records));
    // An invalid index hides the message of a row that the reset has just removed.
    show_record({});
    // Measured on the new rows, so it has to follow set_records(). The message column takes the
    // rest as the last section.
    for (LogColumn column : {LogColumn::TIME, LogColumn::LEVEL, LogColumn::LOGGER})
        logs_view->resizeColumnToContents(static_cast<int>(column));
    const int logger = static_cast<int>(LogColumn::LOGGER); // whose names are long, and of little interest
    // Only ever narrows: a fitted width of 300 becomes 130, one of 80 stays.
    header_->resizeSection(logger, std::min(header_->sectionSize(logger), WIDEST_LOGGER));
    // Captures a copy of get_image and not the view, since the carousel may call this on any
    // thread and after run_ has been replaced.
    screenshots_tab->show_run(run_.screenshots, [get = run_.log.get_image](const ShownScreenshot& shown) {
        return read_screenshot(get, shown);
    });
    // The button is there for runs with a block tree too; regenerate_images() answers those with a
    // message.
    screenshots_tab->set_visibility(true);
}

void LogDetailView::show_properties()
{
    const ScenarioRunProperties& run = run_.log.properties;
    show_long_text(*scenario_name_value, run.scenario_name);
    show_long_text(*project_path_value, run.project_file.value_or("").string());
    show_long_text(*file_path_value, run_.path.string());
    // All three fields stay empty unless both times are known, as a duration needs the pair.
    const bool has_times = run.start_time && run.end_time;
    created_time_value->setText(has_times ? format_datetime(run.start_time) : "");
    end_time_value->setText(has_times ? format_datetime(run.end_time) : "");
    duration_value->setText(
        has_times ? format_timedelta_enhanced(*run.end_time - *run.start_time, DateUnit::day) : "");
    execution_mode_value->setText(get_execution_mode_text(run.execution_mode));
    consumed_actions_value->setText(QString::number(run.metrics_storage.actions_used()));

    const bool is_known = run_.log.root_action != nullptr; // how it ended; folders don't tell
    status_value->setText(is_known ? get_status_text(run.status) : "");
    status_icon->setVisible(is_known);
    // Four fifths of the text height: a line of 20 px gives an icon of 16 px.
    const int side = status_value->fontMetrics().height() * 8 / 10;
    status_icon->setFixedSize(side, side);
    status_icon->setPixmap(QIcon(get_status_icon(run.status)).pixmap({side, side}, devicePixelRatio()));

    const bool has_failed =
        run.status == ScenarioEndStatus::FAILURE || run.status == ScenarioEndStatus::SUCCESS_EXCEPTION;
    // The form canonical_level() gives is compared, so " error " counts as well. show_log() has
    // already put the records into records_.
    in_logs_->setEnabled(std::ranges::any_of(
        records_.records(), [](const LogRow& record) { return canonical_level(record.level) == "ERROR"; }));
    in_screenshots_->setEnabled(run_.screenshots.error_position.has_value());
    // A run may have ended well and still hold an error line or an error screenshot; the link is
    // shown for it too.
    btn_go_to_error->setVisible(has_failed || in_logs_->isEnabled() || in_screenshots_->isEnabled());
}

void LogDetailView::show_levels(std::set<std::string> levels)
{
    // Counted before the set is moved away on the next line. All four levels chosen means nothing
    // is filtered and no dot.
    header_->set_filtered(levels.size() < std::size(LOG_LEVELS));
    shown_records_.set_levels(std::move(levels));
}

void LogDetailView::open_level_menu(QPoint place)
{
    auto* menu = new QMenu(this);
    // popup() returns at once, so the menu has to live on the heap and delete itself when it
    // closes.
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (const char* level : LOG_LEVELS) {
        QAction* entry = menu->addAction(level);
        entry->setCheckable(true);
        entry->setChecked(shown_records_.levels().contains(level));
        on(entry, &QAction::toggled, this, [this, level](bool is_shown) {
            // Starts from the levels as they are at this moment, not as they were when the menu
            // opened, so one choice doesn't undo another.
            std::set<std::string> levels = shown_records_.levels();
            is_shown ? void(levels.insert(level)) : void(levels.erase(level));
            show_levels(std::move(levels));
        });
    }
    menu->popup(place);
}

// To the one that ended the run: what the failed block said last. Others may have been overcome, or came when
// the run tidied up.
void LogDetailView::go_to_error_log()
{
    tabWidget->setCurrentWidget(logs_tab);
    if (!in_logs_->isEnabled()) // the runtime only tells what it did until then
        return logs_view->scrollToBottom();
    // An error row passes this filter, so mapFromSource() below finds it. If it were hidden, the
    // mapped index would be invalid and nothing would be selected.
    show_levels({"ERROR"});
    const Block* failed = run_.log.root_action ? failed_block(*run_.log.root_action) : nullptr;
    // Source rows, with -1 for none. With errors in row 4, from the failed block, and row 9, from
    // tidying up, the jump goes to 4. If no error belongs to the failed block, it goes to 9. At
    // least one error exists here, or in_logs_ would be disabled.
    int last = -1, last_of_failed = -1;
    for (int row = 0; const LogRow& record : records_.records()) {
        if (canonical_level(record.level) == "ERROR") {
            last = row;
            if (failed && record.block_id == failed->unique_id())
                last_of_failed = row;
        }
        ++row;
    }
    const QModelIndex error =
        shown_records_.mapFromSource(records_.index(last_of_failed < 0 ? last : last_of_failed, 0));
    // Changing the current row also calls show_record(), which opens the message and moves the
    // screenshots along.
    logs_view->setCurrentIndex(error);
    logs_view->scrollTo(error);
    logs_view->setFocus();
}

void LogDetailView::show_record(const QModelIndex& row)
{
    message_->setVisible(row.isValid());
    if (!row.isValid())
        return;
    // The row comes from the filtered and sorted table, so it is mapped back before it picks a
    // record.
    const LogRow& record = records_.records()[shown_records_.mapToSource(row).row()];
    message_->setPlainText(QString::fromStdString(record.msg));
    if (record.has_traceback()) // its last line tells what went wrong
        message_->moveCursor(QTextCursor::End);
    // Moves the slider to the picture of this record without switching tabs; a record without a
    // position leaves it where it is.
    if (const auto position = run_.screenshots.position_of(record.image))
        screenshots_tab->img_slider->setValue(*position);
}

// The screenshots of a script are kept as they were taken; what it did there is drawn on demand.
void LogDetailView::regenerate_images()
{
    // A block tree means an archive, and an empty path means that nothing has been loaded yet;
    // only a folder run goes on.
    if (run_.log.root_action || run_.path.empty()) {
        tell(this, T("LogDetailView", "Generate Images"),
             T("LogDetailView", "Screenshots in this run's archive are already finalized. Regeneration "
                                "from raw metadata is only available for Tarvik raw log directories."),
             QMessageBox::Information);
        return;
    }
    screenshots_tab->set_loading(true);
    regenerating_.run([path = run_.path] { return read_run(path, {}, {.generate_images = true}); },
                      [this](Run run) {
                          screenshots_tab->set_loading(false);
                          // Another run may have been loaded meanwhile, and a reading without
                          // pictures has nothing better to offer. In both cases what is shown
                          // stays.
                          if (run.path != run_.path || run.screenshots.screenshots.empty())
                              return;
                          // Only the log and the screenshots are filled anew; the properties on
                          // screen are those of the same folder.
                          run_ = std::move(run);
                          show_log();
                      },
                      [this](std::exception_ptr failure) {
                          screenshots_tab->set_loading(false);
                          report_failure(failure);
                      });
}

void LogDetailView::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        retranslateUi(this);
        // retranslateUi() knows just the texts of the form. The own ones and the values made from
        // the run, such as its status, have to be set after it.
        set_own_texts();
        show_properties();
    }
    QWidget::changeEvent(event);
}

}

#include "moc_log_detail_view.cpp"
