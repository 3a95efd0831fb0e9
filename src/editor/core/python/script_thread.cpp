/*
 * Remembers Python's identifier of the thread that made the object and raises KeyboardInterrupt
 * there on request.
 */
#include "editor/core/python/script_thread.h"

#include "editor/core/python/background_threads.h"
#include "editor/core/python/object.h"

namespace tarvik::editor {

ScriptThread::ScriptThread() : id_(std::make_shared<std::atomic<unsigned long>>(PyThread_get_thread_ident()))
{
}

// A script may keep the interpreter's lock for long.
void ScriptThread::interrupt() const
{
    // The task shares the identifier, so it may outlive the ScriptThread; it then finds 0 and does
    // nothing.
    background_threads().start([id = id_] {
        python::LockTaken lock;
        if (lock && *id != 0)
            PyThreadState_SetAsyncExc(*id, PyExc_KeyboardInterrupt);
    });
}

}
