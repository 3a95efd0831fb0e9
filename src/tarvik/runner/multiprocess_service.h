#pragma once

#include "tarvik/runner/streaming_manager.h"

namespace tarvik {

// What all robots of this process share: the live stream.
class MultiProcessService
{
public:
    // The one of this process. Only the first call's configuration counts.
    static std::shared_ptr<MultiProcessService> instance(const TarvikConfig& config);
    static void clear(); // closes and forgets it

    explicit MultiProcessService(const TarvikConfig& config);

    const std::shared_ptr<StreamingManager>& streaming_manager() const { return streaming_manager_; }
    void close() { streaming_manager_->close(); }

private:
    const std::shared_ptr<StreamingManager> streaming_manager_;
};

std::shared_ptr<MultiProcessService> get_multiprocess_service(); // null when there is none

}
