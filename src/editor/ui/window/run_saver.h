#pragma once

#include "editor/ui/support/background.h"

#include <QObject>
#include <QTimer>

#include <deque>
#include <functional>

namespace tarvik::editor {

// Writes the archives of runs in the background, one after the other. What can't be written now, as on a full
// disk, waits and is tried again.
class RunSaver final : public QObject
{
    Q_OBJECT

public:
    explicit RunSaver(std::chrono::milliseconds pause = std::chrono::minutes(1));

    void save(std::function<void()> write);

Q_SIGNALS:
    void saved();

private:
    void save_next();
    void on_failure(std::exception_ptr failure);

    std::deque<std::function<void()>> waiting_;
    bool has_failed_ = false; // the first one that waits
    QTimer next_attempt_;
    Background saving_{this};
};

}
