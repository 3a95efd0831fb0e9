#pragma once

#include "tarvik/logging/adapter.h"
#include "tarvik/run/metrics.h"

#include <memory>
#include <optional>
#include <string>
#include <type_traits>

namespace tarvik {

// What reading and sending mail share: the way to a server and back. A client belongs to one thread at a
// time.
class MailClient
{
public:
    virtual ~MailClient() = default;
    MailClient(const MailClient&) = delete;
    MailClient& operator=(const MailClient&) = delete;

    // Connects and signs in. When the network fails on the way it tries again, 8 times in two minutes.
    void open();
    void set_retry_enabled(bool enabled) { retry_enabled_ = enabled; }
    virtual void close() = 0; // no error when the connection is lost

protected:
    MailClient(std::string logger_path, std::shared_ptr<MetricsStorage> metrics);

    virtual void open_connection() = 0;

    template <class Action>
    auto while_open(Action action) // which may fail
    {
        struct CloseAfterFailure
        {
            MailClient* client;
            ~CloseAfterFailure()
            {
                if (client)
                    client->close_quietly();
            }
        };
        open();
        CloseAfterFailure failure{this};
        if constexpr (std::is_void_v<decltype(action())>) {
            action();
            std::exchange(failure.client, nullptr)->close();
        } else {
            auto result = action();
            std::exchange(failure.client, nullptr)->close();
            return result;
        }
    }

    const TarvikLoggerAdapter& logger() const;
    MetricsStorage& metrics() const { return *metrics_; }

private:
    void close_quietly() noexcept;

    const std::string logger_path_;
    const std::shared_ptr<MetricsStorage> metrics_;
    bool retry_enabled_ = true;
    mutable std::optional<TarvikLoggerAdapter> logger_; // made on first use, when the concrete class is known
};

}
