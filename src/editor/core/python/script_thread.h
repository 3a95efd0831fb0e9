#pragma once

#include <atomic>
#include <memory>

namespace tarvik::editor {

// The thread that made it, as long as it exists. Another thread can end the user's code that runs there, even
// one that never waits.
class ScriptThread
{
public:
    ScriptThread();
    ~ScriptThread() { *id_ = 0; }
    ScriptThread(const ScriptThread&) = delete;
    ScriptThread& operator=(const ScriptThread&) = delete;

    // The code gets a KeyboardInterrupt, which arrives in C++ as an Interruption. Waits for nothing.
    void interrupt() const;

private:
    const std::shared_ptr<std::atomic<unsigned long>> id_;
};

}
