#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace tarvik {

// The texts of one compiled gettext catalogue.
class MessageCatalogue
{
public:
    MessageCatalogue() = default;
    explicit MessageCatalogue(std::string_view mo_file); // its content; throws ValueError when it is damaged

    std::string translation(std::string_view message) const; // the message itself when there is none

private:
    std::unordered_map<std::string, std::string> texts_;
};

inline constexpr std::string_view LOCALE_KEY = "TARVIK__LOCALE";

std::filesystem::path locale_root(); // holds <locale>/LC_MESSAGES/messages.mo
std::vector<std::string> available_locales();
// The catalogue of a locale or, where there is none, of its language: "de_DE.UTF-8", "de_DE", "de".
MessageCatalogue load_catalogue(const std::filesystem::path& root, const std::string& locale);

const std::string& locale_value(); // read once; "cs_CZ" when the variable is not set

// The text that users of this process's locale read for a message id.
std::string gettext(std::string_view message);

// From now on `gettext` answers this thread in the language, such as "de". An empty one, or one without a
// catalogue, is that of the process. Gives the language before.
std::string speak(const std::string& language);

}
