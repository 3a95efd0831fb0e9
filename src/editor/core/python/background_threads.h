#pragma once

#include <QThreadPool>

namespace tarvik::editor {

// For whatever may wait for long: for a script, a robot, a server. Qt draws pictures with the threads of its
// global pool, so the window would wait when these were among them.
QThreadPool& background_threads();

}
