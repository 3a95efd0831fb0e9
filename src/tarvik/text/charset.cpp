#include "tarvik/text/charset.h"

#include "tarvik/base/text.h"

#include <memory>
#include <unicode/ucnv.h>

namespace tarvik {

std::optional<std::string> decode_charset(std::string_view bytes, const std::string& charset)
{
    std::string name = ascii_lower(charset);
    if (name == "utf-8" || name == "utf8" || name == "us-ascii")
        return valid_utf8(bytes);
    if (name.empty()) // ICU would take the system's own
        return {};

    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<UConverter, void (*)(UConverter*)> converter(ucnv_open(name.c_str(), &status),
                                                                 ucnv_close);
    if (U_FAILURE(status))
        return {};
    std::string text(bytes.size() + bytes.size() / 8 + 16, '\0');
    for (;;) {
        status = U_ZERO_ERROR;
        int size = ucnv_toAlgorithmic(UCNV_UTF8, converter.get(), text.data(), static_cast<int>(text.size()),
                                      bytes.data(), static_cast<int>(bytes.size()), &status);
        bool fits = status != U_BUFFER_OVERFLOW_ERROR;
        if (fits && U_FAILURE(status))
            return {};
        text.resize(static_cast<std::size_t>(size));
        if (fits)
            return text;
    }
}

}
