/*
 * Carries lines and counted bytes over a socket, in plain text until `start_tls` puts a TLS layer
 * in between. `receive` hands out raw or decrypted bytes. `read_line` may take in more than its
 * line; the surplus waits in `buffer_` from `next_` on, where the following `read_line` or `read`
 * takes it first. Reading, writing and starting TLS run inside `watched`, so an exception leaves
 * the connection marked as broken.
 */
#include "tarvik/mail/wire/connection.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr std::size_t PIECE = 64 * 1024;
constexpr std::size_t LONGEST_LINE = 64 * 1024 * 1024; // numbers of ten million mails

}

template <class Action>
auto MailConnection::watched(Action action)
{
    try {
        return action();
    } catch (...) {
        is_broken_ = true;
        throw;
    }
}

void MailConnection::exchange()
{
    // Goes out before the wait below, as the server may be waiting for just these bytes.
    if (std::string data = tls_->take_outgoing(); !data.empty())
        socket_.send(data);
    char data[16 * 1024 + 512]; // one record
    tls_->receive({data, socket_.receive(data, sizeof data)});
}

std::size_t MailConnection::receive(char* data, std::size_t size)
{
    if (!tls_)
        return socket_.receive(data, size);
    for (;;) {
        if (std::size_t count = tls_->read(data, size))
            return count;
        exchange();
    }
}

void MailConnection::start_tls(const TlsSettings& settings)
{
    watched([&] {
        if (next_ < buffer_.size()) // it would count as said under encryption
            throw MailTlsError(
                fmt::format("'{}' sent more than its answer before the encryption began.", server().host));
        tls_.emplace(settings, server().host);
        while (!tls_->handshake())
            exchange();
        // The last step of the handshake can leave bytes that no `exchange` has sent.
        socket_.send(tls_->take_outgoing());
    });
}

std::string MailConnection::read_line()
{
    return watched([&] {
        for (std::size_t searched = next_;;) {
            auto end = buffer_.find('\n', searched);
            if (end != buffer_.npos) {
                std::string line = buffer_.substr(next_, end - next_);
                next_ = end + 1;
                if (line.ends_with('\r'))
                    line.pop_back();
                return line;
            }
            // Drops what was already handed out; the rest holds no line end, so the search goes on
            // behind it.
            buffer_.erase(0, next_);
            next_ = 0;
            searched = buffer_.size();
            if (searched > LONGEST_LINE)
                throw MailConnectionError(fmt::format("'{}' sends a line without an end.", server().host));
            buffer_.resize(searched + PIECE);
            buffer_.resize(searched + receive(buffer_.data() + searched, PIECE));
        }
    });
}

void MailConnection::read(std::uint64_t count, std::string& to)
{
    watched([&] {
        auto ready = std::min<std::uint64_t>(count, buffer_.size() - next_);
        to.append(buffer_, next_, ready);
        next_ += ready;
        // Memory grows with what comes, not with what was announced.
        for (count -= ready; count > 0;) {
            // At most doubles the text: 300 KiB into an empty string, with nothing buffered, come
            // as 64, 64, 128 and 44 KiB.
            std::size_t at = to.size(), piece = std::min<std::uint64_t>(count, std::max(PIECE, at));
            to.resize(at + piece);
            count -= piece;
            while (at < to.size())
                at += receive(to.data() + at, to.size() - at);
        }
    });
}

void MailConnection::write(std::string_view data)
{
    watched([&] {
        if (!tls_)
            return socket_.send(data);
        // Each piece is sent before the next is encrypted, so the encrypted form of a large mail
        // never piles up whole.
        for (; !data.empty(); data.remove_prefix(std::min(data.size(), PIECE))) {
            tls_->write(data.substr(0, PIECE));
            socket_.send(tls_->take_outgoing());
        }
    });
}

}
