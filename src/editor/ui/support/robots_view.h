#pragma once

#include <QGuiApplication>

namespace tarvik::editor {

// From now on this program's windows are no part of the screen of the robots that it starts: those on this
// desktop neither see them nor click or type there.
void hide_windows_from_robots(QGuiApplication& application);

}
