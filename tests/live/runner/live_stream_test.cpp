#include "support/waiting.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/resources.h"
#include "tarvik/http/http_client.h"
#include "tarvik/ipc/frame_store.h"
#include "tarvik/runner/multiprocess_service.h"
#include "tarvik/runner/video_stream_connector.h"

#include <future>
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <opencv2/core.hpp>
#include <sys/socket.h>
#include <unistd.h>

namespace tarvik {

namespace {

std::shared_ptr<FrameStore> shows(const cv::Mat& picture)
{
    auto frames = std::make_shared<FrameStore>();
    frames->publish(FramePlace::streaming_image, {Screen(picture), 1});
    return frames;
}
std::shared_ptr<FrameStore> shows(int value)
{
    return shows(cv::Mat(20, 30, CV_8UC3, cv::Scalar::all(value)));
}

// Remembers what came last.
class Viewer
{
public:
    explicit Viewer(const std::string& url) : connector_(url)
    {
        connector_.set_image_receive_callback([this](const Screen& screen) {
            value_ = screen.image().at<cv::Vec3b>(0, 0)[0];
            ++count_;
        });
        connector_.start();
    }

    bool sees(int value) const
    {
        return comes_true([&] { return std::abs(value_ - value) <= 2; });
    }
    int count() const { return count_; }
    bool has_ended() const { return connector_.is_end_reached(); }

private:
    std::atomic<int> value_ = -1, count_ = 0;
    VideoStreamConnector connector_;
};

FileDescriptor ask_and_never_read(const std::string& url)
{
    auto colon = url.rfind(':'), slash = url.find('/', colon);
    FileDescriptor viewer(socket(AF_INET, SOCK_STREAM, 0));
    int size = 4096;
    setsockopt(viewer.number(), SOL_SOCKET, SO_RCVBUF, &size, sizeof size);
    sockaddr_in address{.sin_family = AF_INET,
                        .sin_port = htons(static_cast<std::uint16_t>(std::stoi(url.substr(colon + 1))))};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    checked(connect(viewer.number(), reinterpret_cast<sockaddr*>(&address), sizeof address), "connect");
    std::string request = "GET " + url.substr(slash) + " HTTP/1.1\r\nHost: localhost\r\n\r\n";
    checked(static_cast<int>(write(viewer.number(), request.data(), request.size())), "write");
    return viewer;
}

class LiveStream : public testing::Test
{
protected:
    LiveStream() { set_helper_program({}); }

    StreamingConfig config{.ip_address = "127.0.0.1", .access_token = "a&b+c#d"};
    std::shared_ptr<StreamingManager> manager = std::make_shared<StreamingManager>(config, LoggingConfig());
};

}

TEST_F(LiveStream, ShowsTheRobotThatWasChosen)
{
    manager->activate_robot("a", shows(100), {});
    Viewer viewer(manager->url());
    EXPECT_TRUE(viewer.sees(100));
    auto frames = shows(150);
    manager->activate_robot("b", frames, {});
    EXPECT_TRUE(viewer.sees(150));
    frames->publish(FramePlace::streaming_image, {Screen(cv::Mat(40, 40, CV_8UC3, cv::Scalar::all(200))), 2});
    EXPECT_TRUE(viewer.sees(200));
    manager->switch_streaming_source("a");
    EXPECT_TRUE(viewer.sees(100));
    manager->deactivate_robot("a");
    EXPECT_TRUE(viewer.sees(200));
    manager->deactivate_robot("b");
    EXPECT_TRUE(viewer.sees(0));
    manager->close();
    EXPECT_TRUE(comes_true([&] { return viewer.has_ended(); }));
}

TEST_F(LiveStream, OpensOnlyWithItsToken)
{
    manager->activate_robot("a", shows(100), {});
    std::string address = manager->url().substr(0, manager->url().find('?'));
    HttpClient client;
    EXPECT_EQ(client.send({.url = address}).status, 400);
    EXPECT_EQ(client.send({.url = address + "?access_token=a"}).status, 403);

    std::string start;
    std::stop_source stop;
    auto receive = [&](std::string_view bytes) {
        start += bytes;
        stop.request_stop();
    };
    EXPECT_ANY_THROW(client.send({.url = manager->url(), .stop = stop.get_token(), .receive = receive}));
    EXPECT_TRUE(start.starts_with("--frame\r\nContent-Type: image/jpeg\r\n\r\n\xFF\xD8"));
}

TEST_F(LiveStream, ServesManyViewersAlsoWhenOneStopsReading)
{
    cv::Mat large(400, 400, CV_8UC3); // soon nothing more fits into the connection of who reads nothing
    cv::randu(large, 0, 255);
    manager->activate_robot("a", shows(large), {});
    FileDescriptor idle = ask_and_never_read(manager->url());
    std::vector<std::unique_ptr<Viewer>> viewers;
    for (int i = 0; i < 10; ++i)
        viewers.push_back(std::make_unique<Viewer>(manager->url()));
    for (auto& viewer : viewers)
        EXPECT_TRUE(comes_true([&] { return viewer->count() > 60; })) << viewer->count();
}

TEST_F(LiveStream, WaitsForAViewerWhereItIsToldTo)
{
    config.pause_until_client = true;
    config.pause_timeout = 1;
    EXPECT_THROW(StreamingManager(config, {}).activate_robot("a", shows(100), {}), TimeoutError);

    config.pause_timeout = 60;
    StreamingManager waiting(config, {});
    auto activated = std::async(std::launch::async, [&] { waiting.activate_robot("a", shows(100), {}); });
    while (activated.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
        Viewer viewer(waiting.url());
        tarvik_sleep(0.1);
    }
    activated.get();
}

TEST_F(LiveStream, DoesNothingWhenSwitchedOff)
{
    StreamingManager disabled({.enabled = false}, {});
    disabled.activate_robot("a", shows(100), {});
    disabled.switch_streaming_source("a");
    EXPECT_EQ(disabled.url(), "");
    EXPECT_EQ(disabled.streaming_source(), "");
}

TEST_F(LiveStream, BelongsToTheWholeProcess)
{
    TarvikConfig first, second;
    first.streaming.port = 4000;
    auto service = MultiProcessService::instance(first);
    EXPECT_EQ(MultiProcessService::instance(second), service);
    EXPECT_THAT(service->streaming_manager()->url(), testing::HasSubstr(":4000/"));
    EXPECT_EQ(get_multiprocess_service(), service);
    MultiProcessService::clear();
    EXPECT_EQ(get_multiprocess_service(), nullptr);
}

}
