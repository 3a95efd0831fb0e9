#pragma once

#include <chrono>
#include <functional>
#include <memory>

namespace tarvik::editor {

// The interpreter inside the editor. Made once, before any PyRef; it ends with the object. A thread of its
// own starts and ends it, and waits in between for what `in_time` gives it.
class Interpreter
{
public:
    Interpreter();
    ~Interpreter();
    Interpreter(const Interpreter&) = delete;
    Interpreter& operator=(const Interpreter&) = delete;

    class OwnThread;

private:
    std::unique_ptr<OwnThread> thread_;
};

// Asks Python for something that may take for ever, such as a search for a pattern, which keeps the
// interpreter's lock all the while. After the limit it is ended by a TimeoutError of Python. That reaches
// into Python's own functions only on the thread that started the interpreter, so the work is done there.
// Returns when it is done; throws what it throws. Not for the thread of the widgets, nor for one that holds
// the interpreter's lock.
void in_time(std::chrono::milliseconds limit, const std::function<void()>& work);

}
