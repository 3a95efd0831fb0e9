#include "tarvik/device/web/devtools_connection.h"

#include "tarvik/base/errors.h"
#include "tarvik/record/json.h"

#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <fmt/format.h>

namespace tarvik {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using Failure = beast::error_code;

constexpr double MAX_START = 10;                 // seconds
constexpr std::size_t MAX_MESSAGE = 512'000'000; // bytes; pictures of large screens come in one

[[noreturn]] void lost(const Failure& failure)
{
    throw ConnectionError("The connection to a page of the browser is lost: " + failure.message());
}

}

// One operation at a time, each with a limit. A read that takes longer goes on with the next call.
class DevtoolsConnection::Socket
{
public:
    Socket(const std::string& host, const std::string& port, const std::string& path)
    {
        Failure failure = asio::error::timed_out;
        auto addresses = asio::ip::tcp::resolver(context_).resolve(host, port);
        beast::get_lowest_layer(stream_).async_connect(addresses, [&](Failure result, const auto&) {
            failure = result;
            if (!result)
                stream_.async_handshake(host + ":" + port, path, [&](Failure shaken) { failure = shaken; });
        });
        run(MAX_START);
        if (failure)
            throw ConnectionError(
                fmt::format("The browser cannot be reached at {}:{}: {}", host, port, failure.message()));
        stream_.read_message_max(MAX_MESSAGE);
    }

    void write(const std::string& text)
    {
        Failure failure;
        stream_.write(asio::buffer(text), failure);
        if (failure)
            lost(failure);
    }

    std::optional<std::string> read(double seconds)
    {
        if (!reading_) {
            reading_ = true;
            received_.reset();
            stream_.async_read(buffer_, [this](Failure result, std::size_t) { received_ = result; });
        }
        run(seconds);
        if (!received_)
            return {};
        reading_ = false;
        if (*received_)
            lost(*received_);
        std::string text = beast::buffers_to_string(buffer_.data());
        buffer_.clear();
        return text;
    }

private:
    void run(double seconds)
    {
        context_.restart();
        context_.poll(); // which the next line leaves out when there is no time
        context_.run_for(
            std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(seconds)));
    }

    asio::io_context context_;
    beast::websocket::stream<beast::tcp_stream> stream_{context_};
    beast::flat_buffer buffer_;
    bool reading_ = false;
    std::optional<Failure> received_; // how the read ended
};

DevtoolsConnection::DevtoolsConnection(const std::string& address, const std::string& page)
{
    std::size_t colon = address.rfind(':');
    try {
        socket_ = std::make_unique<Socket>(address.substr(0, colon), address.substr(colon + 1),
                                           "/devtools/page/" + page);
    } catch (const boost::system::system_error& error) {
        throw ConnectionError(fmt::format("The browser cannot be reached at {}: {}", address, error.what()));
    }
}

DevtoolsConnection::~DevtoolsConnection() = default;

int DevtoolsConnection::send(const std::string& command, const ValueMap& parameters,
                             const std::string& session)
{
    ValueMap message{{"id", ++last_id_}, {"method", command}, {"params", parameters}};
    if (!session.empty())
        message.set("sessionId", session);
    socket_->write(to_json(message, {.compact = true}));
    return last_id_;
}

std::optional<Value> DevtoolsConnection::receive(double seconds)
{
    auto text = socket_->read(seconds);
    return text ? std::optional(parse_json(*text)) : std::nullopt;
}

}
