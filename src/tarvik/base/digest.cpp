/*
 * Computes digests with OpenSSL and the BLAKE2 library, as hexadecimal text or, for the HMAC, as
 * raw bytes. A Sha1 takes its data through add() and is read once with hex(), which finishes the
 * context.
 */
#include "tarvik/base/digest.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <array>
#include <blake2.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

namespace tarvik {

struct Sha1::State
{
    EVP_MD_CTX* context = EVP_MD_CTX_new();
    ~State() { EVP_MD_CTX_free(context); }
};

Sha1::Sha1() : state_(std::make_unique<State>())
{
    EVP_DigestInit_ex(state_->context, EVP_sha1(), nullptr);
}

// Stands here because unique_ptr needs the complete State to delete it.
Sha1::~Sha1() = default;

void Sha1::add(std::span<const std::uint8_t> bytes)
{
    EVP_DigestUpdate(state_->context, bytes.data(), bytes.size());
}

std::string Sha1::hex()
{
    std::array<std::uint8_t, 20> digest;
    EVP_DigestFinal_ex(state_->context, digest.data(), nullptr);
    return to_hex(digest);
}

std::string sha1_hex(std::string_view text)
{
    Sha1 sha1;
    sha1.add(as_bytes(text));
    return sha1.hex();
}

std::string hash_blake2s(std::string_view key, std::size_t digest_size)
{
    if (digest_size < 1 || digest_size > BLAKE2S_OUTBYTES)
        throw ValueError("A BLAKE2s digest has 1 to 32 bytes, not " + std::to_string(digest_size) + ".");
    std::array<std::uint8_t, BLAKE2S_OUTBYTES> digest;
    // The argument called key is the data to hash; the BLAKE2 key itself stays unused. The size
    // enters the hash, so a short digest is not the start of a longer one.
    blake2s(digest.data(), key.data(), nullptr, digest_size, key.size(), 0);
    return to_hex({digest.data(), digest_size});
}

std::vector<std::uint8_t> hmac_sha256(std::span<const std::uint8_t> key, std::string_view text)
{
    std::vector<std::uint8_t> digest(32);
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), as_bytes(text).data(), text.size(),
         digest.data(), nullptr);
    return digest;
}

}
