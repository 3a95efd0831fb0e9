#pragma once

#include "tarvik/record/record.h"

#include <optional>
#include <string>
#include <vector>

namespace tarvik {

struct Style
{
    bool bold = false;
    bool italic = false;

    std::string apply_html(const std::string& text) const;
    std::string apply_markdown(const std::string& text) const;

    static const RecordType& record_type();
};

// One line of a report, put together from pieces:
//
//   Item("order", "A-1").text("is late")     Order 'A-1' is late
//
// Free texts may hold markup. The value of an item may come from anywhere, so HTML shows it as it is.
class Msg
{
public:
    explicit Msg(const std::string& text = {}, const std::optional<Style>& style = {});

    // Both add a separator when something stands before them, and nothing for an empty text or value.
    Msg& text(const std::string& text, const std::optional<Style>& style = {});
    Msg& item(const std::string& name, const std::string& value, const std::optional<Style>& style = {});

    Msg& modify_style(const std::optional<Style>& style); // of the names of items that have none

    bool is_empty() const { return pieces_.empty(); }
    std::string message() const;
    std::string message_html() const;
    std::string message_markdown() const;

    bool operator==(const Msg& other) const { return message() == other.message(); }

private:
    struct Piece
    {
        enum Kind
        {
            free_text,
            name,
            value,
        };
        std::string text;
        Kind kind = free_text;
        std::optional<Style> style = {};

        std::string html() const;
        std::string markdown() const;
    };

    std::string joined(std::string (*form)(const Piece& piece)) const;

    std::vector<Piece> pieces_;
};

class Item : public Msg
{
public:
    Item(const std::string& name, const std::string& value, const std::optional<Style>& style = {})
    {
        item(name, value, style);
    }
};

}
