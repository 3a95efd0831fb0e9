#pragma once

#include <QApplication>

namespace tarvik::editor {

// What this thread has worked so far. The clock would also count what other programs do meanwhile.
double worked_ms();

// An application that notices when one of its events keeps the windows from answering, and logs it.
class WatchedApplication : public QApplication
{
public:
    using QApplication::QApplication;

    bool notify(QObject* receiver, QEvent* event) override;

    // The most that one event has worked, in ms. Neither other programs count nor the dialogs that it opened.
    double longest_work() const { return longest_work_; }

private:
    int level_ = -1; // of the event loop whose event is measured
    bool has_opened_loop_ = false;
    double longest_work_ = 0;
};

}
