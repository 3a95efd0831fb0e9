/*
 * Translates message ids with compiled gettext catalogues. The bytes of a catalogue go through
 * MoFile, which checks each access, into the map of a MessageCatalogue. The process's catalogue is
 * loaded once, at the first gettext that needs it, while speak sets another for the calling thread
 * alone, which gettext then prefers. A text without a translation comes back as it was given.
 */
#include "tarvik/run/localization.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/resources.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <optional>
#include <utility>

namespace tarvik {

namespace {

constexpr const char* DEFAULT_LOCALE = "cs_CZ";

// The numbers and texts of a catalogue file, in the byte order of the machine that wrote it.
class MoFile
{
public:
    explicit MoFile(std::string_view bytes) : bytes_(bytes)
    {
        // swapped_ is still false here, so the first number is read as little-endian. A file
        // written big-endian shows the magic number with its bytes reversed, and from then on
        // number_at reads from the other end.
        if (number_at(0) == 0xde120495)
            swapped_ = true;
        else if (number_at(0) != 0x950412de)
            fail();
    }

    std::uint32_t number_at(std::size_t place) const
    {
        std::uint32_t number = 0;
        for (std::size_t i = 0; i < 4; ++i) {
            // The bytes 01 00 00 00 give 1 when read straight and 0x01000000 when swapped.
            auto byte = static_cast<unsigned char>(piece(place, 4)[swapped_ ? 3 - i : i]);
            number |= std::uint32_t(byte) << (8 * i);
        }
        return number;
    }

    // A text is described by its length and its place. Behind a zero byte follow its plural forms.
    std::string_view text_at(std::size_t description) const
    {
        auto text = piece(number_at(description + 4), number_at(description));
        return text.substr(0, text.find('\0'));
    }

private:
    std::string_view piece(std::size_t start, std::size_t size) const
    {
        // The start is tested first, so the subtraction cannot go below zero. Adding start and
        // size instead could wrap around and let a damaged file pass.
        if (start > bytes_.size() || size > bytes_.size() - start)
            fail();
        return bytes_.substr(start, size);
    }
    [[noreturn]] static void fail() { throw ValueError("The message catalogue is damaged"); }

    std::string_view bytes_;
    bool swapped_ = false;
};

thread_local std::string spoken_language;
// Empty means that this thread uses the process's catalogue.
thread_local std::optional<MessageCatalogue> spoken;

std::string without(std::string locale, std::string_view first_characters)
{
    // Without such a character the position is npos and the whole locale stays. "de_DE.UTF-8"
    // becomes "de_DE" with ".@" and "de" with "_.@".
    return locale.substr(0, locale.find_first_of(first_characters));
}

}

MessageCatalogue::MessageCatalogue(std::string_view mo_file)
{
    MoFile file(mo_file);
    std::size_t count = file.number_at(8), messages = file.number_at(12), translations = file.number_at(16);
    // Both tables have entries of 8 bytes, a length and a place, and entry i of one belongs to
    // entry i of the other. With a repeated message the first translation stays.
    for (std::size_t i = 0; i < count; ++i)
        texts_.emplace(file.text_at(messages + 8 * i), file.text_at(translations + 8 * i));
    texts_.erase(""); // the header
}

std::string MessageCatalogue::translation(std::string_view message) const
{
    auto found = texts_.find(std::string(message));
    return found == texts_.end() ? std::string(message) : found->second;
}

std::filesystem::path locale_root()
{
    auto installed = resource_folder() / "locale"; // in the source tree it holds no compiled ones
    std::error_code ignored;
    bool compiled =
        std::filesystem::exists(installed / DEFAULT_LOCALE / "LC_MESSAGES" / "messages.mo", ignored);
    return compiled ? installed : TARVIK_BUILT_CATALOGUES;
}

std::vector<std::string> available_locales()
{
    std::vector<std::string> locales;
    std::error_code ignored;
    // With an error code a root that cannot be opened gives an empty list, not an exception.
    for (const auto& entry : std::filesystem::directory_iterator(locale_root(), ignored))
        if (entry.is_directory(ignored))
            locales.push_back(entry.path().filename().string());
    // Folders come in no fixed order, and speak depends on this one when a language has several
    // locales.
    std::ranges::sort(locales);
    return locales;
}

MessageCatalogue load_catalogue(const std::filesystem::path& root, const std::string& locale)
{
    // From the most exact name to the bare language; the first file found wins. An empty name is
    // passed over, because it would look for LC_MESSAGES directly under the root.
    for (const std::string& name : {locale, without(locale, ".@"), without(locale, "_.@")}) {
        auto file = root / name / "LC_MESSAGES" / "messages.mo";
        std::error_code ignored;
        if (!name.empty() && std::filesystem::is_regular_file(file, ignored))
            return MessageCatalogue(read_file(file));
    }
    return {};
}

const std::string& locale_value()
{
    static const std::string value = [] {
        const char* value = std::getenv(LOCALE_KEY.data());
        return value ? value : DEFAULT_LOCALE;
    }();
    return value;
}

std::string gettext(std::string_view message)
{
    static const MessageCatalogue catalogue = load_catalogue(locale_root(), locale_value());
    return (spoken ? *spoken : catalogue).translation(message);
}

std::string speak(const std::string& language)
{
    spoken.reset();
    for (const std::string& locale : available_locales())
        if (!language.empty() && locale.starts_with(language + "_"))
            spoken = load_catalogue(locale_root(), locale);
    // The language is remembered even when no catalogue was found for it. A caller can hand the
    // returned one to speak again to restore what was there.
    return std::exchange(spoken_language, language);
}

}
