#pragma once

#include "http_server/limited_server.h"
#include "tarvik/ipc/frame_store.h"
#include "tarvik/ipc/helper_program.h"

#include <condition_variable>
#include <future>

namespace tarvik {

// The web server that shows one robot's screen to any number of viewers, as a picture that never ends.
class StreamingProcess
{
public:
    explicit StreamingProcess(ParentProcess& parent);
    ~StreamingProcess();

    void run(); // until the parent process wants it to end

private:
    static constexpr std::size_t MAX_VIEWERS = 64;

    void serve();
    void accept(const httplib::Request& request, httplib::Response& response);
    bool send_next(std::uint64_t& round, httplib::DataSink& viewer);
    void execute(Command& command);
    void publish();

    ParentProcess& parent_;
    const SharedEvent started_, viewer_came_to_parent_;
    const SharedEvent viewer_came_;
    const std::string access_token_;
    const Screen black_;
    std::unique_ptr<FrameStore> source_;
    Screen shown_;
    LimitedServer server_{{.requests = MAX_VIEWERS}};

    std::mutex mutex_; // guards the rest
    std::condition_variable new_round_;
    std::shared_ptr<const std::string> part_; // what viewers get in each round
    std::uint64_t round_ = 0;
    int viewers_ = 0;
    bool is_ending_ = false;

    std::future<void> serving_;
};

void run_streaming(ParentProcess& parent);

}
