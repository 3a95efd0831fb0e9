/*
 * Runs the client side of TLS on two memory buffers, so that the caller does all the network
 * traffic. Bytes from the server go in through `receive`, and `handshake` or `read` then works on
 * them; what these and `write` produce waits until `take_outgoing` fetches it. The caller repeats
 * this exchange until `handshake` gives true, and then reads and writes. Failures of OpenSSL end
 * in `fail`, which picks the error from OpenSSL's error queue and the result of the certificate
 * check.
 */
#include "tarvik/mail/wire/tls.h"

#include <fmt/format.h>
#include <openssl/err.h>
#include <openssl/x509_vfy.h>

namespace tarvik {

namespace {

std::string reason_of_last_error()
{
    // Peeking leaves the error in the queue. The queue is empty when the failure is not one of
    // OpenSSL's own, and some errors have no text.
    unsigned long error = ERR_peek_last_error();
    const char* reason = error ? ERR_reason_error_string(error) : nullptr;
    return reason ? reason : "the server ended the negotiation";
}

}

TlsSettings::TlsSettings(bool no_verify)
    : context_(SSL_CTX_new(TLS_client_method()), SSL_CTX_free), no_verify_(no_verify)
{
    SSL_CTX_set_default_verify_paths(context_.get());
    // On the client side SSL_VERIFY_PEER ends the handshake when the check fails. With
    // SSL_VERIFY_NONE a failed check is still recorded, so `fail` asks for the mode too.
    SSL_CTX_set_verify(context_.get(), no_verify ? SSL_VERIFY_NONE : SSL_VERIFY_PEER, nullptr);
}

TlsLayer::TlsLayer(const TlsSettings& settings, std::string host)
    : host_(std::move(host)), ssl_(SSL_new(settings.context_.get()), SSL_free),
      incoming_(BIO_new(BIO_s_mem())), outgoing_(BIO_new(BIO_s_mem()))
{
    BIO_set_mem_eof_return(incoming_, -1); // empty means: not yet
    SSL_set_bio(ssl_.get(), incoming_, outgoing_);
    SSL_set_connect_state(ssl_.get());
    // Succeeds just for the text of an IP address, which the certificate must then contain. A name
    // is instead sent along in the handshake, which allows no addresses there, and compared with
    // the names in the certificate.
    bool is_number = X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(ssl_.get()), host_.c_str()) == 1;
    if (!is_number) {
        SSL_set_tlsext_host_name(ssl_.get(), host_.c_str());
        SSL_set1_host(ssl_.get(), host_.c_str());
    }
    // The attempt to read a name as an address may leave an error behind, which must not look like
    // the cause of a later failure.
    ERR_clear_error();
}

void TlsLayer::receive(std::string_view encrypted)
{
    BIO_write(incoming_, encrypted.data(), static_cast<int>(encrypted.size()));
}

std::string TlsLayer::take_outgoing()
{
    std::string data(BIO_ctrl_pending(outgoing_), '\0');
    if (!data.empty())
        BIO_read(outgoing_, data.data(), static_cast<int>(data.size()));
    return data;
}

// Bytes may wait in the outgoing buffer whether this gives true or false, so they must be sent
// after each call, or both sides wait for each other.
bool TlsLayer::handshake()
{
    // SSL_get_error also looks at the error queue of the thread, so a leftover of an earlier call
    // would falsify its answer.
    ERR_clear_error();
    int result = SSL_do_handshake(ssl_.get());
    if (result == 1)
        return true;
    if (SSL_get_error(ssl_.get(), result) != SSL_ERROR_WANT_READ)
        fail();
    return false;
}

// Needs a finished handshake. The encrypted data stays in memory until `take_outgoing` is called.
void TlsLayer::write(std::string_view data)
{
    ERR_clear_error();
    while (!data.empty()) {
        std::size_t written = 0;
        if (SSL_write_ex(ssl_.get(), data.data(), data.size(), &written) != 1)
            fail();
        data.remove_prefix(written);
    }
}

std::size_t TlsLayer::read(char* data, std::size_t size)
{
    ERR_clear_error();
    std::size_t count = 0;
    // One call may give less than has arrived, so the caller should read until it gets zero before
    // it waits for the network again.
    if (SSL_read_ex(ssl_.get(), data, size, &count) == 1)
        return count;
    int error = SSL_get_error(ssl_.get(), 0);
    if (error == SSL_ERROR_ZERO_RETURN)
        throw MailDisconnectedError(fmt::format("'{}' closed the connection.", host_));
    if (error != SSL_ERROR_WANT_READ)
        fail();
    return 0;
}

void TlsLayer::fail() const
{
    // Comes first, since an answer that is not TLS fails before there is a certificate to judge.
    // Without a certificate the verify result is X509_V_OK, and the failure goes on to the general
    // error below.
    if (ERR_GET_REASON(ERR_peek_last_error()) == SSL_R_WRONG_VERSION_NUMBER)
        throw MailPlainTextError(
            fmt::format("'{}' speaks no TLS at this port, or only after STARTTLS.", host_));
    long trust = SSL_get_verify_result(ssl_.get());
    if (trust != X509_V_OK && SSL_get_verify_mode(ssl_.get()) != SSL_VERIFY_NONE)
        throw MailCertificateError(
            fmt::format("The certificate of '{}' is not trusted: {}. Let the machine trust the authority "
                        "that issued it, or switch the check off with no_verify.",
                        host_, X509_verify_cert_error_string(trust)));
    throw MailTlsError(fmt::format("No encrypted connection to '{}': {}.", host_, reason_of_last_error()));
}

}
