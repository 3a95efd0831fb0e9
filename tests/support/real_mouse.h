#pragma once

#include "support/temporary_folder.h"
#include "support/widgets.h"

#include <QProcess>

#include <gtest/gtest.h>

namespace tarvik::editor {

// What xdotool does with the mouse of the display, while the windows go on.
inline void with_mouse(const QStringList& steps)
{
    QCoreApplication::processEvents();
    QProcess mouse;
    mouse.start("xdotool", steps);
    EXPECT_TRUE(shows([&] { return mouse.state() == QProcess::NotRunning; }));
    EXPECT_EQ(mouse.exitCode(), 0) << mouse.readAllStandardError().toStdString();
    for (int i = 0; i < 20; ++i)
        QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
}

// Beside a test whose windows shall become active, as on a desktop.
class WindowManager
{
public:
    WindowManager()
    {
        const std::filesystem::path is_ready = folder_.path() / "ready";
        program_.start("openbox", {"--startup", QString::fromStdString("touch " + is_ready.string())});
        EXPECT_TRUE(shows([&] { return exists(is_ready); }));
    }
    ~WindowManager()
    {
        program_.kill();
        program_.waitForFinished();
    }

private:
    const TemporaryFolder folder_;
    QProcess program_;
};

// Slowly, as a hand does it.
inline void drag(QPoint from, QPoint to)
{
    auto place = [](QPoint point) {
        return QStringList{QString::number(point.x()), QString::number(point.y())};
    };
    with_mouse(
        QStringList{"mousemove"} + place(from) + QStringList{"mousedown", "1"} +
        QString("mousemove_relative 15 3 sleep 0.1 mousemove_relative 15 3 sleep 0.1 mousemove").split(' ') +
        place(to) + QString("sleep 0.1 mousemove_relative 1 0 sleep 0.1 mouseup 1").split(' '));
}

}
