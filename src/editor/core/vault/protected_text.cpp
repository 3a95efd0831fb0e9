/*
 * Encrypts a text with a passphrase and opens it again, by means of libsodium. protect draws a
 * random salt and nonce, makes the key and returns a map with all that opening needs except the
 * passphrase, the cost of the key included. open_protected checks these fields first, makes the
 * same key from them and decrypts. Both wipe the key right after its use.
 */
#include "editor/core/vault/protected_text.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"

#include <sodium.h>

#include <array>

namespace tarvik::editor {

namespace {

using Bytes = std::vector<std::uint8_t>;
using Key = std::array<std::uint8_t, crypto_aead_xchacha20poly1305_ietf_KEYBYTES>;

// What a file may ask for, so that a foreign one can't take all memory or hours.
constexpr std::int64_t MOST_OPERATIONS = crypto_pwhash_OPSLIMIT_SENSITIVE * 4,
                       MOST_MEMORY = static_cast<std::int64_t>(crypto_pwhash_MEMLIMIT_SENSITIVE);

// The same four inputs give the same key, which is why protect has to store the salt and both
// costs. The costs must be positive and in range, because the casts would turn a negative one into
// a huge number.
Key key_from(const std::string& passphrase, const Bytes& salt, std::int64_t operations, std::int64_t memory)
{
    Key key;
    if (crypto_pwhash(key.data(), key.size(), passphrase.data(), passphrase.size(), salt.data(),
                      static_cast<unsigned long long>(operations), static_cast<std::size_t>(memory),
                      crypto_pwhash_ALG_ARGON2ID13) != 0)
        throw RuntimeError("There is not enough memory to make a key of the passphrase.");
    return key;
}

// A size of 0 accepts any length, as the encrypted text needs. The salt and the nonce must match
// exactly, since libsodium reads a fixed number of bytes from them and would run past the end of a
// shorter one.
Bytes bytes_in(const Value& fields, std::string_view name, std::size_t size)
{
    Bytes bytes = from_base64(fields[name].as_text());
    if (size != 0 && bytes.size() != size)
        throw ValueError("The protected part of the file is damaged.");
    return bytes;
}

}

ValueMap protect(const std::string& text, const std::string& passphrase)
{
    // A repeated call returns 1 and does no harm, so only a negative result is an error.
    if (sodium_init() < 0)
        throw RuntimeError("The library for encryption doesn't start.");
    // Both are new for each call, so the same text and passphrase give another result every time.
    // A nonce must not be used twice with one key.
    Bytes salt = random_bytes(crypto_pwhash_SALTBYTES),
          nonce = random_bytes(crypto_aead_xchacha20poly1305_ietf_NPUBBYTES);
    const std::int64_t operations = crypto_pwhash_OPSLIMIT_MODERATE, memory = crypto_pwhash_MEMLIMIT_MODERATE;
    Key key = key_from(passphrase, salt, operations, memory);
    // The tag that proves the text unchanged takes 16 bytes, so 100 bytes of text become 116.
    Bytes encrypted(text.size() + crypto_aead_xchacha20poly1305_ietf_ABYTES);
    crypto_aead_xchacha20poly1305_ietf_encrypt(encrypted.data(), nullptr, as_bytes(text).data(), text.size(),
                                               nullptr, 0, nullptr, nonce.data(), key.data());
    sodium_memzero(key.data(), key.size());
    return {{"key", "argon2id"},           {"operations", operations},       {"memory", memory},
            {"salt", to_base64(salt)},     {"cipher", "xchacha20-poly1305"}, {"nonce", to_base64(nonce)},
            {"text", to_base64(encrypted)}};
}

std::string open_protected(const Value& fields, const std::string& passphrase)
{
    if (sodium_init() < 0)
        throw RuntimeError("The library for encryption doesn't start.");
    if (fields["key"] != Value("argon2id") || fields["cipher"] != Value("xchacha20-poly1305"))
        throw ValueError("The file is protected in a way that this version doesn't know.");
    const std::int64_t operations = fields["operations"].as_integer(), memory = fields["memory"].as_integer();
    // Checked before the key is made, because the file itself names the costs. A memory of 8192
    // still passes, 8191 doesn't.
    if (operations < 1 || operations > MOST_OPERATIONS || memory < 8192 || memory > MOST_MEMORY)
        throw ValueError("The protected part of the file is damaged.");
    Bytes salt = bytes_in(fields, "salt", crypto_pwhash_SALTBYTES),
          nonce = bytes_in(fields, "nonce", crypto_aead_xchacha20poly1305_ietf_NPUBBYTES),
          encrypted = bytes_in(fields, "text", 0);
    Key key = key_from(passphrase, salt, operations, memory);
    std::string text(encrypted.size(), '\0');
    unsigned long long size = 0;
    // The length is tested first, as anything shorter than the tag can't be decrypted. A failure
    // is only noted here, so that the key is wiped before the exception leaves. A wrong passphrase
    // and altered bytes fail alike in the check of the tag, so the message has to name both.
    int failed = encrypted.size() < crypto_aead_xchacha20poly1305_ietf_ABYTES ||
                 crypto_aead_xchacha20poly1305_ietf_decrypt(
                     reinterpret_cast<unsigned char*>(text.data()), &size, nullptr, encrypted.data(),
                     encrypted.size(), nullptr, 0, nonce.data(), key.data()) != 0;
    sodium_memzero(key.data(), key.size());
    if (failed)
        throw WrongPassphraseError("The passphrase is wrong, or the file is damaged. Nothing was imported.");
    // The buffer was as long as the encrypted text, tag included, and is now cut to the real
    // length.
    text.resize(size);
    return text;
}

}
