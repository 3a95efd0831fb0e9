#include "tarvik/workflow/secret_variable.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <cstdlib>
#include <fmt/format.h>
#include <memory>
#include <openssl/evp.h>
#include <optional>

namespace tarvik {

namespace {

const EVP_CIPHER* cipher_for(std::size_t key_length)
{
    switch (key_length) {
    case 16:
        return EVP_aes_128_ecb();
    case 24:
        return EVP_aes_192_ecb();
    case 32:
        return EVP_aes_256_ecb();
    default:
        throw ValueError(
            fmt::format("The key in {} must have 16, 24 or 32 characters, not {}. It is that of the "
                        "server that the agent serves.",
                        SECRET_KEY_VARIABLE, key_length));
    }
}

// Nothing when the key does not fit.
std::optional<std::string> decrypted(const std::vector<std::uint8_t>& bytes, const std::string& key)
{
    const EVP_CIPHER* cipher = cipher_for(key.size());
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                            &EVP_CIPHER_CTX_free);
    std::string text(bytes.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    auto* out = reinterpret_cast<std::uint8_t*>(text.data());
    int begin = 0, end = 0;
    bool fits =
        EVP_DecryptInit_ex(context.get(), cipher, nullptr, as_bytes(key).data(), nullptr) == 1 &&
        EVP_DecryptUpdate(context.get(), out, &begin, bytes.data(), static_cast<int>(bytes.size())) == 1 &&
        EVP_DecryptFinal_ex(context.get(), out + begin, &end) == 1;
    text.resize(static_cast<std::size_t>(begin + end));
    return fits && valid_utf8(text) == text ? std::optional(text) : std::nullopt;
}

}

std::string decrypt_variable(const std::string& name, const std::string& value)
{
    const char* key = std::getenv(SECRET_KEY_VARIABLE);
    auto text = decrypted(from_base64(trim(value)), key ? key : "");
    if (!text)
        throw RuntimeError("Error while decrypting variable '" + name + "', check validity of secret-key");
    return *text;
}

}
