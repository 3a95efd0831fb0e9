#pragma once

#include "tarvik/pdf/font/font.h"

#include <map>

namespace tarvik {

// What to take for a character whose meaning the file does not tell.
class CharFallbackStrategy
{
public:
    virtual ~CharFallbackStrategy() = default;
    virtual std::string handle_undefined_character(const PDFFont& font, int cid) const = 0;
};

// Gives the text layer up: recognition may read the pages better. The default.
class HaltCharFallbackStrategy : public CharFallbackStrategy
{
public:
    std::string handle_undefined_character(const PDFFont& font, int cid) const override;
};

// One text for all, with the code in place of its braces.
class SinkCharFallbackStrategy : public CharFallbackStrategy
{
public:
    explicit SinkCharFallbackStrategy(std::string char_format = "(cid=[])")
        : char_format_(std::move(char_format))
    {
    }
    std::string handle_undefined_character(const PDFFont& font, int cid) const override;

private:
    const std::string char_format_;
};

// Texts that somebody knows of the document's fonts; gives up for a code that is not among them.
class CharmapFallbackStrategy : public HaltCharFallbackStrategy
{
public:
    explicit CharmapFallbackStrategy(std::map<int, std::string> charmap = {}) : charmap_(std::move(charmap))
    {
    }
    std::string handle_undefined_character(const PDFFont& font, int cid) const override;

private:
    const std::map<int, std::string> charmap_;
};

}
