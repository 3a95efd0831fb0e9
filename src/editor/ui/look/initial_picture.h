#pragma once

#include <QPixmap>

namespace tarvik::editor {

// The initial of a file's name on a colour of its own, so that users find a project again at a glance.
QPixmap generate_image_with_initial_core(const QString& file, int size = 64);

}
