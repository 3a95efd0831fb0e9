#pragma once

#include "editor/core/run_log/log_tree.h"
#include "tarvik/logging/logger.h"

#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace tarvik::editor {

// While it lives, whatever the runtime and the editor log goes into the tree, below the block that runs. What
// is logged outside every block is dropped. Messages may come from any thread.
class RunLogRecorder
{
public:
    explicit RunLogRecorder(std::shared_ptr<RunLog> data);
    ~RunLogRecorder();
    RunLogRecorder(const RunLogRecorder&) = delete;
    RunLogRecorder& operator=(const RunLogRecorder&) = delete;

    void push(LogNodeType type, Value idx); // a block begins, or a pass of a loop
    void pop();                             // the innermost of them ends

private:
    class Handler;
    const std::shared_ptr<Handler> handler_;
};

}
