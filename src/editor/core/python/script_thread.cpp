#include "editor/core/python/script_thread.h"

#include "editor/core/python/object.h"

#include <QThreadPool>

namespace tarvik::editor {

ScriptThread::ScriptThread() : id_(std::make_shared<std::atomic<unsigned long>>(PyThread_get_thread_ident()))
{
}

// A script may keep the interpreter's lock for long.
void ScriptThread::interrupt() const
{
    QThreadPool::globalInstance()->start([id = id_] {
        python::LockTaken lock;
        if (lock && *id != 0)
            PyThreadState_SetAsyncExc(*id, PyExc_KeyboardInterrupt);
    });
}

}
