#include "tarvik/runner/multiprocess_service.h"

namespace tarvik {

namespace {

struct Slot
{
    std::mutex mutex;
    std::shared_ptr<MultiProcessService> service;
};

Slot& slot()
{
    static auto* slot = new Slot; // the stream's process ends with this one
    return *slot;
}

}

std::shared_ptr<MultiProcessService> MultiProcessService::instance(const TarvikConfig& config)
{
    std::lock_guard lock(slot().mutex);
    if (!slot().service)
        slot().service = std::make_shared<MultiProcessService>(config);
    return slot().service;
}

void MultiProcessService::clear()
{
    std::shared_ptr<MultiProcessService> service;
    {
        std::lock_guard lock(slot().mutex);
        std::swap(service, slot().service);
    }
    if (service)
        service->close();
}

MultiProcessService::MultiProcessService(const TarvikConfig& config)
    : streaming_manager_(std::make_shared<StreamingManager>(config.streaming, config.logger))
{
}

std::shared_ptr<MultiProcessService> get_multiprocess_service()
{
    std::lock_guard lock(slot().mutex);
    return slot().service;
}

}
