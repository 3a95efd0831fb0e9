#pragma once

#include "tarvik/mail/errors.h"

#include <memory>
#include <openssl/ssl.h>
#include <string>
#include <string_view>

namespace tarvik {

// How one client checks whom it talks to: by the certificates that the machine trusts, or not at all.
class TlsSettings
{
public:
    explicit TlsSettings(bool no_verify);

private:
    friend class TlsLayer;
    std::shared_ptr<SSL_CTX> context_;
    bool no_verify_;
};

TARVIK_ERROR(MailPlainTextError, public virtual MailTlsError); // the other side knows no TLS at this point

// Encrypts and decrypts. It never touches the network: what came from the server goes into `receive`, and
// what `take_outgoing` gives must go there.
class TlsLayer
{
public:
    TlsLayer(const TlsSettings& settings, std::string host);

    void receive(std::string_view encrypted);
    std::string take_outgoing();

    bool handshake(); // false while it needs more from the server
    void write(std::string_view data);
    // Zero while it needs more from the server; MailDisconnectedError when there will be no more.
    std::size_t read(char* data, std::size_t size);

private:
    [[noreturn]] void fail() const;

    const std::string host_;
    std::unique_ptr<SSL, void (*)(SSL*)> ssl_;
    BIO* const incoming_; // the SSL object frees both
    BIO* const outgoing_;
};

}
