/*
 * Writes the editor's log records as lines of text to a file, and to the standard error stream if
 * asked. setup_logging moves the files of earlier starts out of the way, then attaches the
 * handlers to the editor's logger; both handlers format their records with line(). The file is
 * opened by a record and not by the setup, so the renaming is over by then.
 */
#include "editor/core/log/log_file.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/private_folder.h"

#include <QCoreApplication>
#include <QThread>

#include <fmt/format.h>
#include <fstream>
#include <iostream>

namespace tarvik::editor {

namespace {

std::string thread_text()
{
    const QThread* thread = QThread::currentThread();
    const QCoreApplication* application = QCoreApplication::instance();
    const std::string name =
        application && thread == application->thread() ? "MainThread" : thread->objectName().toStdString();
    return fmt::format("{}({})", name, reinterpret_cast<std::uintptr_t>(QThread::currentThreadId()));
}

std::string line(const LogRecord& record)
{
    const DateTime time = record.created.in_local_zone();
    // Cut to milliseconds, not rounded: 45678 microseconds become ",045".
    return fmt::format("{},{:03} - [{}] - {} - {} - {}{}{}\n", format_time(time, "%Y-%m-%d %H:%M:%S"),
                       time.fields().microsecond / 1000, thread_text(), record.name, level_name(record.level),
                       record.message, record.exception_text.empty() ? "" : "\n", record.exception_text);
}

class EditorLogFile : public LogHandler
{
public:
    explicit EditorLogFile(std::filesystem::path path) : path_(std::move(path)) {}

protected:
    void emit(const LogRecord& record) override
    {
        // Appends, for with max_logs_kept 0 the file of the last start is still there.
        if (!file_.is_open())
            file_.open(path_, std::ios::app);
        // Flushed at once, so that a failed write shows in the state checked next, and a crash of
        // the editor doesn't take the last lines along.
        file_ << line(record) << std::flush;
        if (!file_) {
            file_.clear(); // the next record may fit again
            throw OSError("Cannot write to the log file '" + path_.string() + "'");
        }
    }
    void release() override { file_.close(); }

private:
    const std::filesystem::path path_;
    std::ofstream file_; // opened with the first record
};

class EditorLogConsole : public LogHandler
{
protected:
    void emit(const LogRecord& record) override { std::cerr << line(record) << std::flush; }
};

std::filesystem::path backup(const std::filesystem::path& file, int number)
{
    return file.parent_path() /
           fmt::format("{}.{}{}", file.stem().string(), number, file.extension().string());
}

void make_room(const std::filesystem::path& file, int most)
{
    if (most == 0 || !std::filesystem::exists(file))
        return;
    // From the highest number down, so that no file lands on one that has yet to move. With 4,
    // number 3 becomes 4 and replaces the old one, 2 becomes 3, 1 becomes 2, and the file itself
    // 1.
    for (int number = most - 1; number > 0; --number)
        if (std::filesystem::exists(backup(file, number)))
            std::filesystem::rename(backup(file, number), backup(file, number + 1));
    std::filesystem::rename(file, backup(file, 1));
}

}

void setup_logging(const std::filesystem::path& file, const LogFileOptions& options)
{
    create_private_folder(file.parent_path());
    make_room(file, options.max_logs_kept);
    Logger& logger = get_editor_logger();
    auto attach = [&](const std::shared_ptr<LogHandler>& handler) {
        handler->set_level(options.level);
        logger.add_handler(handler);
    };
    attach(std::make_shared<EditorLogFile>(file));
    if (options.log_to_console)
        attach(std::make_shared<EditorLogConsole>());
    logger.set_level(options.level);
}

}
