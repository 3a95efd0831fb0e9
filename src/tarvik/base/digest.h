#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

// SHA-1 over data that comes in pieces. A fingerprint for caches, not a protection.
class Sha1
{
public:
    Sha1();
    ~Sha1();

    void add(std::span<const std::uint8_t> bytes);
    std::string hex();

private:
    struct State;
    std::unique_ptr<State> state_;
};

std::string sha1_hex(std::string_view text);
std::string hash_blake2s(std::string_view key, std::size_t digest_size = 4); // lower-case hexadecimal
std::vector<std::uint8_t> hmac_sha256(std::span<const std::uint8_t> key, std::string_view text);

}
