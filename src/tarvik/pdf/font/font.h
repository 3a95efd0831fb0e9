#pragma once

#include "tarvik/pdf/file.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace tarvik {

// The font of a character whose meaning a PDF file does not tell, as strategies for such characters see it.
class PDFFont
{
public:
    virtual ~PDFFont() = default;

    const std::string& name() const { return name_; }
    std::string text_form() const { return "<" + kind_ + ": basefont='" + name_ + "'>"; }

protected:
    PDFFont(std::string kind, std::string name) : kind_(std::move(kind)), name_(std::move(name)) {}

private:
    const std::string kind_, name_;
};

}

namespace tarvik::pdf {

// What a code shows.
struct Glyph
{
    enum Kind : char
    {
        unknown, // until somebody gives it a text
        blank,
        letter, // or number, or underscore: what words are made of
        mark,   // an accent that belongs to the letter before it
        sign,
    };

    std::uint32_t code = 0;
    double width = 0; // in font sizes
    std::string text;
    Kind kind = unknown;
    bool is_word_space = false; // widened by the word spacing

    void set_text(std::string text);
};

class Font : public PDFFont
{
public:
    // From a font dictionary, which may be broken in any way.
    static std::unique_ptr<Font> load(QPDFObjectHandle dictionary);

    // The glyph of the first code, which is taken off the string. It may be changed, and stays as long as the
    // font.
    virtual Glyph& next_glyph(std::string_view& bytes) = 0;

    // How far letters reach above and below the line, in font sizes.
    double ascent() const { return ascent_; }
    double descent() const { return descent_; }
    virtual bool is_vertical() const { return false; }

protected:
    using PDFFont::PDFFont;
    void set_heights(double ascent, double descent);
    void read_heights(QPDFObjectHandle descriptor);

private:
    double ascent_ = 0.95, descent_ = -0.35;
};

}
