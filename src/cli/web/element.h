#pragma once

#include "tarvik/record/value.h"

#include <string>
#include <vector>

// What a page of a web application is made of. The browser builds it from this (resources/web/page.html).
namespace tarvik::cli::web {

struct Element
{
    std::string kind;
    std::string id; // by which actions read and fill it; empty = nobody does
    ValueMap properties = {};
    std::vector<Element> inside = {};

    Value value() const;
};
using Elements = std::vector<Element>;

// Places:
Element tab(const std::string& title, Elements inside);
Element row(Elements inside);
Element column(int width, Elements inside); // its share of the row
Element panel(int width, Elements inside);  // the same with a frame

// What the user fills in:
Element text_box(const std::string& id, const std::string& label, const std::string& placeholder = {},
                 int lines = 1);
Element code_editor(const std::string& id, const std::string& label, const std::string& content, int lines);
Element check_box(const std::string& id, const std::string& label, bool is_on = false,
                  const std::string& hint = {});
Element drop_down(const std::string& id, const std::string& label, const std::vector<std::string>& choices,
                  bool is_visible = true);
Element upload(const std::string& id, const std::string& label, const std::string& types,
               bool takes_several = false);
Element editable_table(const std::string& id, const std::string& label,
                       const std::vector<std::string>& columns);

// Runs an action with what stands in the elements of these ids.
Element button(const std::string& action, const std::string& label, const std::vector<std::string>& inputs,
               bool is_primary = true);

// What actions fill:
Element markdown(const std::string& id, const std::string& text = {}, bool can_be_copied = false);
Element result_text(const std::string& id, const std::string& label, int lines = 1);
Element result_table(const std::string& id, const std::string& label);
Element result_json(const std::string& id, const std::string& label);
Element result_shares(const std::string& id, const std::string& label); // of names, from 0 to 1
Element result_files(const std::string& id, const std::string& label);
Element result_pictures(const std::string& id);

}
