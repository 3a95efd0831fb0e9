#pragma once

namespace tarvik::editor {

// The interpreter inside the editor. Made once, by the thread that shall run its last code, before any PyRef;
// its lock is free afterwards. It ends with the object.
class Interpreter
{
public:
    Interpreter();
    ~Interpreter();
    Interpreter(const Interpreter&) = delete;
    Interpreter& operator=(const Interpreter&) = delete;

private:
    void* main_thread_ = nullptr;
};

}
