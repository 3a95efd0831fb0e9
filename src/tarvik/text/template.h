#pragma once

#include "tarvik/record/value.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace tarvik {

// What a template may call besides the values it is given.
struct TemplateTools
{
    std::map<std::string, std::function<Value(const Value&)>, std::less<>> filters;
    std::function<std::string(const std::string& message_id)> translate; // for {{ _("message.id") }}
};

// An HTML page with places to fill in:
//
//   {{ title }}  {{ duration | format_duration }}  {{ entry.html_message | safe }}
//   {% for entry in entries %} ... {% endfor %}
//   {% if errors and status != "ok" %} ... {% elif not entries %} ... {% else %} ... {% endif %}
//   {# a note #}
//
// Every value is escaped, unless it goes through `safe`. A name that is not there is nothing: it prints as
// "", and is false.
class Template
{
public:
    explicit Template(std::string_view source); // throws ValueError with the line of a mistake

    std::string render(const ValueMap& values, const TemplateTools& tools = {}) const;

    struct Node;

private:
    std::shared_ptr<const Node> root_;
};

std::string escape_html(std::string_view text);

}
