/*
 * Builds a line of a report from pieces and writes it as plain text, HTML or Markdown. `text` and
 * `item` append pieces, each with its own kind and style, and separators are pieces too. The three
 * forms go over the same pieces and differ in how a piece is written, so they cannot differ in
 * content or order.
 */
#include "tarvik/notifier/message.h"

#include "tarvik/base/text.h"
#include "tarvik/text/capital.h"

namespace tarvik {

std::string Style::apply_html(const std::string& text) const
{
    // Bold goes inside italic: "late" with both becomes "<i><b>late</b></i>".
    std::string styled = bold ? "<b>" + text + "</b>" : text;
    return italic ? "<i>" + styled + "</i>" : styled;
}

std::string Style::apply_markdown(const std::string& text) const
{
    std::string styled = bold ? "**" + text + "**" : text;
    return italic ? "*" + styled + "*" : styled;
}

const RecordType& Style::record_type()
{
    static const RecordType type = RecordBuilder<Style>("Style", "How a piece of a message looks.")
                                       .fields(TARVIK_MEMBERS(Style, bold, italic))
                                       .immutable();
    return type;
}

std::string Msg::Piece::html() const
{
    std::string shown = text;
    // Names and free texts keep their markup. The ampersand must be replaced first, or the "&lt;"
    // made from "<" would turn into "&amp;lt;".
    if (kind == value)
        for (auto [sign, escape] : {std::pair("&", "&amp;"), std::pair("<", "&lt;"), std::pair(">", "&gt;")})
            shown = replace_all(std::move(shown), sign, escape);
    return style ? style->apply_html(shown) : shown;
}

std::string Msg::Piece::markdown() const
{
    return style ? style->apply_markdown(text) : text;
}

Msg::Msg(const std::string& text, const std::optional<Style>& style)
{
    // The parameter hides the method of the same name, hence this->. An empty text leaves the
    // message without pieces.
    this->text(text, style);
}

Msg& Msg::text(const std::string& text, const std::optional<Style>& style)
{
    if (text.empty())
        return *this;
    // The separator is a piece without a style, so the markup does not enclose it.
    if (!is_empty())
        pieces_.push_back({" "});
    pieces_.push_back({text, Piece::free_text, style});
    return *this;
}

Msg& Msg::item(const std::string& name, const std::string& value, const std::optional<Style>& style)
{
    if (name.empty() || value.empty())
        return *this;
    if (!is_empty())
        pieces_.push_back({", "});
    // The style applies to the name alone; the value carries its own space and quotes. An item
    // "day" with "Monday" after the order "A-1" gives "Order 'A-1', Day 'Monday'".
    pieces_.push_back({capitalized(name), Piece::name, style});
    pieces_.push_back({" '" + value + "'", Piece::value});
    return *this;
}

// Reaches the names present now, not items added later. A name that has a style keeps it, so a
// second call does not replace the style set by the first.
Msg& Msg::modify_style(const std::optional<Style>& style)
{
    for (Piece& piece : pieces_)
        if (piece.kind == Piece::name && !piece.style)
            piece.style = style;
    return *this;
}

std::string Msg::joined(std::string (*form)(const Piece& piece)) const
{
    std::string all;
    for (const Piece& piece : pieces_)
        all += form(piece);
    return all;
}

std::string Msg::message() const
{
    // The raw text without styles or escapes. Comparing two messages uses it, so messages that
    // differ just in style are equal.
    return joined([](const Piece& piece) { return piece.text; });
}

std::string Msg::message_html() const
{
    return joined([](const Piece& piece) { return piece.html(); });
}

std::string Msg::message_markdown() const
{
    return joined([](const Piece& piece) { return piece.markdown(); });
}

}
