#pragma once

#include "tarvik/mail/wire/socket.h"
#include "tarvik/mail/wire/tls.h"

#include <optional>

namespace tarvik {

enum class Encryption
{
    none,
    starttls, // begins in plain text
    from_start,
    as_peer_speaks, // from the start or, when the server speaks first in plain text, with STARTTLS; never
                    // none
};

// Lines, and counted bytes between them, to and from a mail server.
class MailConnection
{
public:
    explicit MailConnection(const ServerAddress& server) : socket_(server) {}

    void start_tls(const TlsSettings& settings); // encrypts everything from here on

    std::string read_line();                         // without its end
    void read(std::uint64_t count, std::string& to); // appends
    void write(std::string_view data);

    const ServerAddress& server() const { return socket_.server(); }
    void give_up() { is_broken_ = true; }
    bool is_broken() const { return is_broken_; } // nothing more will come or go

private:
    std::size_t receive(char* data, std::size_t size); // at least one byte
    void exchange();                                   // the encrypted bytes that both sides wait for
    template <class Action>
    auto watched(Action action);

    ClientSocket socket_;
    std::optional<TlsLayer> tls_;
    std::string buffer_; // received, from `next_` on not yet read
    std::size_t next_ = 0;
    bool is_broken_ = false;
};

}
