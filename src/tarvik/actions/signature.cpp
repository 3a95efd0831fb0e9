#include "tarvik/actions/signature.h"

#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

Signature::Signature(std::string function, const RecordType& arguments, Style style)
    : function_(std::move(function)), record_(arguments)
{
    std::shared_ptr<void> defaults = arguments.create();
    auto kind = style.all_by_name ? Argument::Kind::by_name : Argument::Kind::ordinary;
    for (const Field& field : arguments.fields()) {
        bool any_number = field.codec->takes_any_number();
        Argument argument{field.name, any_number ? Argument::Kind::any_number : kind, {}, field.doc};
        if (argument.doc.empty() && style.shared_doc)
            argument.doc = style.shared_doc(field.name);
        if (!any_number && !field.required && !field.codec->must_be_given())
            argument.default_value = arguments.get(defaults.get(), field);
        arguments_.push_back(std::move(argument));
        if (any_number)
            kind = Argument::Kind::by_name;
    }
}

std::shared_ptr<void> Signature::bind(const ValueList& positional, const ValueMap& named) const
{
    auto fail = [&](const std::string& what) { throw TypeError(function_ + "() " + what); };
    ValueMap given;
    std::size_t used = 0;
    for (const Argument& argument : arguments_) {
        if (argument.kind == Argument::Kind::any_number) {
            given[argument.name] = ValueList(positional.begin() + std::ptrdiff_t(used), positional.end());
            used = positional.size();
        } else if (argument.kind == Argument::Kind::ordinary && used < positional.size()) {
            given[argument.name] = positional[used++];
        }
    }
    if (used < positional.size())
        fail(fmt::format("takes {} arguments by position, not {}", used, positional.size()));

    for (const auto& [name, value] : named) {
        auto argument = std::ranges::find(arguments_, name.as_text(), &Argument::name);
        if (argument == arguments_.end())
            fail(fmt::format("has no argument '{}'", name.as_text()));
        if (argument->kind == Argument::Kind::any_number)
            fail(fmt::format("takes the {} without their name", name.as_text()));
        if (given.contains(name.as_text()))
            fail(fmt::format("got the argument '{}' twice", name.as_text()));
        given.set(name, value);
    }
    for (const Argument& argument : arguments_)
        if (argument.kind != Argument::Kind::any_number && !argument.default_value &&
            !given.contains(argument.name))
            fail(fmt::format("needs the argument '{}'", argument.name));

    std::shared_ptr<void> record = record_.create();
    Problems problems;
    problems.secret = true; // a text in the wrong place may be a password
    record_.read(given, record.get(), problems);
    std::vector<std::string> texts;
    for (const Problem& problem : problems.take())
        texts.push_back(fmt::format("argument '{}': {}", problem.path, problem.message));
    if (!texts.empty())
        fail(join(texts, "; "));
    return record;
}

}
