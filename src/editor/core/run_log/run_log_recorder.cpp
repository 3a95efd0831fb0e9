/*
 * Attaches one handler to two loggers and files their records in the tree of a run. push and pop
 * keep a stack of the nodes that are open, and emit appends to the topmost one, all under one
 * mutex. The caller has to match each push with a pop, or later messages end up below the wrong
 * node.
 */
#include "editor/core/run_log/run_log_recorder.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/logging/image.h"

namespace tarvik::editor {

class RunLogRecorder::Handler : public LogHandler
{
public:
    explicit Handler(std::shared_ptr<RunLog> data) : data_(std::move(data)) { set_level(log_level::DEBUG); }

    void push(LogNodeType type, Value idx)
    {
        std::lock_guard lock(mutex_);
        // The new node goes below the innermost open one, or below the root when none is open.
        open_.push_back(&current().add_child(type, std::move(idx)));
    }
    void pop()
    {
        std::lock_guard lock(mutex_);
        if (!open_.empty())
            open_.pop_back();
    }

protected:
    void emit(const LogRecord& record) override
    {
        // Held while a picture is encoded as well, so push, pop and messages from other threads
        // wait for that.
        std::lock_guard lock(mutex_);
        if (open_.empty())
            return;
        LogMsg message{.logger_name = record.name,
                       .msg = record.message,
                       .level = level_name(record.level),
                       .time = record.created.in_local_zone()};
        if (record.image && !record.image->screen().empty()) {
            message.image = data_->images.add(record.image->screen());
            message.annotation = record.image->metadata();
        }
        current().children.emplace_back(std::move(message));
    }

private:
    // Call it with mutex_ locked, as it reads open_.
    LogRecordNode& current() { return open_.empty() ? data_->root : *open_.back(); }

    const std::shared_ptr<RunLog> data_;
    std::mutex mutex_; // blocks begin and end on the thread of the run, messages come from others too
    std::vector<LogRecordNode*> open_;
};

RunLogRecorder::RunLogRecorder(std::shared_ptr<RunLog> data)
    : handler_(std::make_shared<Handler>(std::move(data)))
{
    get_logger().add_handler(handler_);
    get_editor_logger().add_handler(handler_);
}

RunLogRecorder::~RunLogRecorder()
{
    // Closed last, because a logger that still has the handler can pass records to it.
    get_logger().remove_handler(handler_.get());
    get_editor_logger().remove_handler(handler_.get());
    handler_->close();
}

void RunLogRecorder::push(LogNodeType type, Value idx)
{
    handler_->push(type, std::move(idx));
}

void RunLogRecorder::pop()
{
    handler_->pop();
}

}
