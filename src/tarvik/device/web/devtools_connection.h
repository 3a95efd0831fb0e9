#pragma once

#include "tarvik/record/value.h"

#include <memory>
#include <optional>
#include <string>

namespace tarvik {

// A connection to one page of Chromium, beside that of its driver: it serves while the driver waits for the
// page (https://chromedevtools.github.io/devtools-protocol/).
class DevtoolsConnection
{
public:
    // The browser's "host:port", and the page's id, which is also that of its window. ConnectionError when
    // nobody answers there.
    DevtoolsConnection(const std::string& address, const std::string& page);
    ~DevtoolsConnection();

    // Gives the id of the answer. A session is that of a frame with a process of its own.
    int send(const std::string& command, const ValueMap& parameters = {}, const std::string& session = {});
    std::optional<Value> receive(double seconds); // the next answer or event, if one comes in time

private:
    class Socket;
    std::unique_ptr<Socket> socket_;
    int last_id_ = 0;
};

}
