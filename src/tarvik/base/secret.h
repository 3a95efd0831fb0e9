#pragma once

#include <functional>
#include <string>

namespace tarvik {

// Text that must show up in no log, message or file. Only `plain_text` gives it out; call that at the
// last moment.
class Secret
{
public:
    static constexpr const char* SERIALIZER_PLACEHOLDER = "__SERIALIZER_PLACEHOLDER";

    Secret() = default;
    explicit Secret(std::string text) : text_(std::move(text)) {}
    virtual ~Secret() = default;
    Secret(const Secret&) = default;
    Secret& operator=(const Secret&) = default;

    const std::string& plain_text() const { return text_; }
    std::string masked() const { return type_name() + "('********')"; }
    virtual std::string type_name() const { return "Secret"; }

    explicit operator bool() const { return !text_.empty(); }
    bool operator==(const Secret& other) const { return text_ == other.text_; }

private:
    std::string text_;
};

}

template <>
struct std::hash<tarvik::Secret>
{
    std::size_t operator()(const tarvik::Secret& secret) const noexcept
    {
        return std::hash<std::string>()(secret.plain_text()) ^ 0x5EC2E7;
    }
};
