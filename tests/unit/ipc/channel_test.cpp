/*
 * Checks the wire format by itself and then a channel that carries it between two connected stream
 * sockets. Values pass through to_wire and from_wire and must come back equal, while unknown types
 * and cut bytes must raise an error. The channel tests give one socket to each side, send texts,
 * numbers and an open descriptor, and look at what receive returns before and after the other side
 * has ended.
 */
#include "tarvik/base/errors.h"
#include "tarvik/image/screen_codec.h"
#include "tarvik/ipc/channel.h"
#include "tarvik/ipc/shared_event.h"
#include "tarvik/ipc/wire.h"

#include <gtest/gtest.h>
#include <opencv2/core.hpp>
#include <sys/socket.h>
#include <thread>

namespace tarvik {

TEST(Wire, CarriesPlainDataSecretsAndPictures)
{
    Value value = ValueMap{{"nothing", Value()},
                           {"list", ValueList{true, -5, 2.5, "příliš", "", Bytes{0, 255}}},
                           {3, ValueMap{{"password", Secret("s3cret")}}}};
    EXPECT_EQ(from_wire(to_wire(value)), value);
    EXPECT_EQ(from_wire(to_wire(Secret("s3cret"))).as_secret().plain_text(), "s3cret");

    Screen screen(cv::Mat(3, 5, CV_8UC3, cv::Scalar(1, 2, 3)));
    Value received = from_wire(to_wire(ValueList{value_of(screen), "after"}));
    EXPECT_EQ(screen_in(received.as_list()[0])->sha1(), screen.sha1());
    EXPECT_EQ(received.as_list()[1].as_text(), "after");
}

TEST(Wire, RefusesWhatItDoesNotKnow)
{
    EXPECT_THROW(to_wire(Date{}), TypeError);
    std::string bytes = to_wire(ValueList{"text", 5});
    // Tries each shorter beginning, from no bytes at all up to one byte less than the message, so
    // a cut at whatever place must be noticed.
    for (std::size_t size = 0; size < bytes.size(); ++size)
        EXPECT_THROW(from_wire(std::string_view(bytes).substr(0, size)), ValueError) << size;
    EXPECT_THROW(from_wire("nonsense"), ValueError);
}

TEST(Channel, CarriesLargeMessagesAndOpenFiles)
{
    auto [here, there] = connected_sockets(SOCK_STREAM);
    Channel sender(std::move(here)), receiver(std::move(there));
    SharedEvent event;
    std::string large(5'000'000, 'x');
    // The sender has its own thread, because a stream socket may not buffer five million
    // characters: send could then wait for a receive that this thread would not have reached.
    std::thread sending([&] {
        sender.send(large, {event.descriptor()});
        sender.send(2);
        sender.end();
    });
    auto message = receiver.receive();
    ASSERT_TRUE(message && message->descriptors.size() == 1);
    EXPECT_EQ(message->content.as_text(), large);
    // Setting the event through the received descriptor must show in the original, which proves
    // that both refer to one shared object.
    SharedEvent(std::move(message->descriptors[0])).set();
    EXPECT_TRUE(event.is_set());
    EXPECT_EQ(receiver.receive()->content, 2);
    // After end() has been called, receive gives an empty result instead of waiting.
    EXPECT_FALSE(receiver.receive());
    sending.join();
}

TEST(Channel, ReportsAnOtherSideThatIsGone)
{
    auto [here, there] = connected_sockets(SOCK_STREAM);
    Channel channel(std::move(here));
    EXPECT_FALSE(channel.is_ended());
    there.close();
    EXPECT_TRUE(channel.is_ended());
    EXPECT_THROW(channel.send(1), ConnectionError);
    EXPECT_FALSE(channel.receive());
}

}
