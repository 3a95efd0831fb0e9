#include "editor/ui/support/background.h"

#include <QCoreApplication>

namespace tarvik::editor {

void Background::post(std::function<void()> handler)
{
    if (QObject* application = QCoreApplication::instance())
        QMetaObject::invokeMethod(application, std::move(handler), Qt::QueuedConnection);
}

}
