#include "cli/web/element.h"

namespace tarvik::cli::web {

namespace {

ValueList list_of(const std::vector<std::string>& texts)
{
    return {texts.begin(), texts.end()};
}

}

Value Element::value() const
{
    ValueList elements;
    for (const Element& element : inside)
        elements.push_back(element.value());
    ValueMap whole = properties;
    whole["kind"] = kind;
    whole["id"] = id;
    whole["inside"] = std::move(elements);
    return whole;
}

Element tab(const std::string& title, Elements inside)
{
    return {"tab", {}, {{"label", title}}, std::move(inside)};
}

Element row(Elements inside)
{
    return {"row", {}, {}, std::move(inside)};
}

Element column(int width, Elements inside)
{
    return {"column", {}, {{"width", width}}, std::move(inside)};
}

Element panel(int width, Elements inside)
{
    return {"panel", {}, {{"width", width}}, std::move(inside)};
}

Element text_box(const std::string& id, const std::string& label, const std::string& placeholder, int lines)
{
    return {"text", id, {{"label", label}, {"placeholder", placeholder}, {"lines", lines}}};
}

Element code_editor(const std::string& id, const std::string& label, const std::string& content, int lines)
{
    return {"code", id, {{"label", label}, {"content", content}, {"lines", lines}}};
}

Element check_box(const std::string& id, const std::string& label, bool is_on, const std::string& hint)
{
    return {"check", id, {{"label", label}, {"is_on", is_on}, {"hint", hint}}};
}

Element drop_down(const std::string& id, const std::string& label, const std::vector<std::string>& choices,
                  bool is_visible)
{
    return {"choice", id, {{"label", label}, {"choices", list_of(choices)}, {"is_visible", is_visible}}};
}

Element upload(const std::string& id, const std::string& label, const std::string& types, bool takes_several)
{
    return {"upload", id, {{"label", label}, {"types", types}, {"takes_several", takes_several}}};
}

Element editable_table(const std::string& id, const std::string& label,
                       const std::vector<std::string>& columns)
{
    return {"edit_table", id, {{"label", label}, {"columns", list_of(columns)}}};
}

Element button(const std::string& action, const std::string& label, const std::vector<std::string>& inputs,
               bool is_primary)
{
    return {"button",
            {},
            {{"label", label}, {"action", action}, {"inputs", list_of(inputs)}, {"is_primary", is_primary}}};
}

Element markdown(const std::string& id, const std::string& text, bool can_be_copied)
{
    return {"markdown", id, {{"content", text}, {"can_be_copied", can_be_copied}}};
}

Element result_text(const std::string& id, const std::string& label, int lines)
{
    return {"result_text", id, {{"label", label}, {"lines", lines}}};
}

Element result_table(const std::string& id, const std::string& label)
{
    return {"result_table", id, {{"label", label}}};
}

Element result_json(const std::string& id, const std::string& label)
{
    return {"result_json", id, {{"label", label}}};
}

Element result_shares(const std::string& id, const std::string& label)
{
    return {"result_shares", id, {{"label", label}}};
}

Element result_files(const std::string& id, const std::string& label)
{
    return {"result_files", id, {{"label", label}}};
}

Element result_pictures(const std::string& id)
{
    return {"result_pictures", id};
}

}
