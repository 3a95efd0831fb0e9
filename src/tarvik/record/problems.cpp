/*
 * Turns the steps of the current reading position into a path for each problem, and joins the
 * problems into one exception message.
 */
#include "tarvik/record/problems.h"

namespace tarvik {

namespace {

constexpr std::size_t LONGEST_QUOTE = 80;

std::string all(const std::string& subject, const std::vector<Problem>& problems)
{
    std::string text = subject + " is not valid: ";
    for (std::size_t i = 0; i < problems.size(); ++i) {
        text += i > 0 ? "; " : "";
        text += problems[i].path + (problems[i].path.empty() ? "" : ": ") + problems[i].message;
    }
    return text;
}

}

ValidationError::ValidationError(std::string subject, std::vector<Problem> problems)
    : subject_(std::move(subject)), problems_(std::move(problems))
{
    // Uses the members, since the parameters have been moved from.
    set_message(all(subject_, problems_));
}

void Problems::add(std::string message)
{
    // The steps "sections", 2, "title" become sections[2].title. The path is rendered now because
    // the steps are popped as the reading goes on.
    std::string path;
    for (const Step& step : path_) {
        if (auto* index = std::get_if<std::size_t>(&step))
            path += "[" + std::to_string(*index) + "]";
        else
            path += (path.empty() ? "" : ".") + std::string(std::get<std::string_view>(step));
    }
    list_.push_back({std::move(path), std::move(message)});
}

void Problems::expected(std::string_view what, const Value& got)
{
    std::string quote =
        secret || got.is_list() || got.is_map() ? "a value of type " + got.type_name() : printed(got);
    // A value whose printed form exceeds 80 bytes is named by its type.
    if (quote.size() > LONGEST_QUOTE)
        quote = "a value of type " + got.type_name();
    add("must be " + std::string(what) + ", not " + quote);
}

}
