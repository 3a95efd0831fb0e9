#pragma once

#include "editor/core/screen/screen_models.h"
#include "editor/core/session/tarvik_service.h"
#include "tarvik/services/image_collector.h"

#include <QObject>
#include <QRunnable>

namespace tarvik::editor {

// Brings the robot's screen into a model. It lives on a thread of its own, because a new screen may be two
// minutes in coming.
class ScreenshotUpdater final : public QObject
{
    Q_OBJECT

public:
    ScreenshotUpdater(std::shared_ptr<BaseImageCollector> image_collector,
                      std::shared_ptr<ScreenshotModel> model);

public Q_SLOTS:
    // False when there is no new one, and the model keeps the former. Throws ChildProcessRunnerError when
    // there will be none any more.
    bool update_image();

Q_SIGNALS:
    void update_finished(); // in any case

private:
    const std::shared_ptr<BaseImageCollector> image_collector_;
    const std::shared_ptr<ScreenshotModel> model_;
};

// The lines of text on a picture, then the elements with the texts that label them.
std::vector<ScreenElementListModel::Element> detect_elements(ServiceFactory& services, const Screen& picture);

// Fills a list with what is on a picture; for a thread pool.
class DetectionTask final : public QObject, public QRunnable
{
    Q_OBJECT

public:
    DetectionTask(Screen picture, std::shared_ptr<TarvikService> session,
                  std::shared_ptr<ScreenElementListModel> elements);

    void run() override;

Q_SIGNALS:
    void exception(const QString& kind, const QString& message, const QString& trace); // the list stays empty
    void finished();                                                                   // last, in any case

private:
    const Screen picture_;
    const std::shared_ptr<TarvikService> session_;
    const std::shared_ptr<ScreenElementListModel> elements_;
};

}
