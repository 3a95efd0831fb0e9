/*
 * Turns a template into a tree of nodes once, and renders that tree with any values later.
 * TemplateParser cuts the source at its tags and gives what stands inside them to
 * ExpressionParser, which builds nested closures. Rendering walks the nodes; they append to one
 * string and look names up in a stack of scopes, to which a loop adds its own. Mistakes in the
 * notation throw ValueError with a line number while the template is built, but an unknown filter
 * shows only when its expression is evaluated.
 */
#include "tarvik/text/template.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/record/enumeration.h"
#include "tarvik/record/json.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

using Scopes = std::vector<ValueMap>; // the innermost last

// The state of one render call. Nodes and expressions are const while they run, so whatever
// changes belongs here. The tools are only referred to and must live until the call ends.
struct Rendering
{
    const TemplateTools& tools;
    Scopes scopes;
    std::string out;
};

struct Expression
{
    virtual ~Expression() = default;
    virtual Value evaluate(const Rendering& rendering) const = 0;
};
using ExpressionPtr = std::unique_ptr<Expression>;

// Holds the closure by its own type, since std::function wants copyable functions and these
// closures own their operands through unique_ptr.
template <class Function>
struct Computed final : Expression
{
    explicit Computed(Function function) : function(std::move(function)) {}
    Value evaluate(const Rendering& rendering) const override { return function(rendering); }
    Function function;
};

template <class Function>
ExpressionPtr computed(Function function)
{
    return std::make_unique<Computed<Function>>(std::move(function));
}

// `entry.title` of a mapping, `status.name` of an enumeration's member.
const Value* part_of(const Value& value, const std::string& name, Value& made)
{
    auto* member = value.get_if<AnyMember>();
    if (!member)
        return &value[name];
    // The result needs a place to live, which the caller gives as made. The value may be that very
    // object from the step before: the right side is complete before it is overwritten. Each name
    // but "name" gives the member's value.
    made = name == "name" ? Value(member_at(*member->type, member->position).name) : member->value();
    return &made;
}

Value look_up(const Rendering& rendering, const std::vector<std::string>& path)
{
    // The innermost scope that knows the first name decides; outer ones are not asked for the rest
    // of the path.
    for (auto scope = rendering.scopes.rbegin(); scope != rendering.scopes.rend(); ++scope) {
        const Value* value = scope->find(path.front());
        Value made;
        for (std::size_t i = 1; value && i < path.size(); ++i)
            value = part_of(*value, path[i], made);
        // Returns a copy, because the pointer may lead to made, which ends with this turn.
        if (value)
            return *value;
    }
    // An unknown name is no error, it gives a default Value.
    return {};
}

// Reads  not a.b | filter == "text" and c  from the inside of a tag.
class ExpressionParser
{
public:
    // The function fail must throw: the code behind each call relies on it, for instance on a word
    // that is not empty.
    ExpressionParser(std::string_view text, std::function<void(const std::string&)> fail)
        : left_(text), fail_(std::move(fail))
    {
    }

    // Reads the entire text, so in "a b" the left over b is a mistake. With a place for safe, the
    // filter of that name is noted there; without one it is looked up like other filters.
    ExpressionPtr whole(bool* safe = nullptr)
    {
        safe_ = safe;
        ExpressionPtr expression = either();
        if (!trim(left_).empty())
            fail_("'" + trim(left_) + "' is not understood");
        return expression;
    }

private:
    // When only blanks are left, find_first_not_of gives npos, and the minimum takes them all.
    void skip_space() { left_.remove_prefix(std::min(left_.find_first_not_of(" \t\n\r"), left_.size())); }
    bool take(std::string_view sign)
    {
        skip_space();
        if (!left_.starts_with(sign))
            return false;
        left_.remove_prefix(sign.size());
        return true;
    }
    std::string word()
    {
        skip_space();
        auto end =
            std::ranges::find_if_not(left_, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
        std::string word(left_.begin(), end);
        left_.remove_prefix(word.size());
        return word;
    }
    // Compares a whole word and puts it back when it is another one, so "order" is not read as
    // "or" and a rest.
    bool take_word(std::string_view wanted)
    {
        auto before = left_;
        if (word() == wanted)
            return true;
        left_ = before;
        return false;
    }

    // The weakest binding, from here down to single, the strongest. The result is one of the
    // operands and not a truth value, so title or "none" gives a text. The right side is evaluated
    // only when the left one is not true.
    ExpressionPtr either()
    {
        ExpressionPtr a = both();
        while (take_word("or"))
            a = computed([a = std::move(a), b = both()](const Rendering& r) {
                Value value = a->evaluate(r);
                return value.truth() ? value : b->evaluate(r);
            });
        return a;
    }
    ExpressionPtr both()
    {
        ExpressionPtr a = compared();
        while (take_word("and"))
            a = computed([a = std::move(a), b = compared()](const Rendering& r) {
                Value value = a->evaluate(r);
                // Gives the first operand that is not true, or else the last one.
                return value.truth() ? b->evaluate(r) : value;
            });
        return a;
    }
    ExpressionPtr compared()
    {
        // The operand is a whole comparison: not a == b means not (a == b).
        if (take_word("not"))
            return computed([a = compared()](const Rendering& r) { return Value(!a->evaluate(r).truth()); });
        ExpressionPtr a = filtered();
        // Takes one comparison at most; in a == b == c the second sign is left over and refused by
        // the caller.
        for (bool equal : {true, false})
            if (take(equal ? "==" : "!="))
                return computed([a = std::move(a), b = filtered(), equal](const Rendering& r) {
                    return Value((a->evaluate(r) == b->evaluate(r)) == equal);
                });
        return a;
    }
    ExpressionPtr filtered()
    {
        ExpressionPtr value = single();
        while (take("|")) {
            std::string name = word();
            if (name.empty())
                fail_("a filter is missing");
            // Adds no step to the expression but sets the flag while parsing. It therefore counts
            // for the whole output tag, wherever in the expression it stands.
            if (name == "safe" && safe_) {
                *safe_ = true;
                continue;
            }
            value = computed([value = std::move(value), name](const Rendering& r) {
                // The filters are known only at rendering, so the name is looked up then. A wrong
                // name in a branch that is not taken goes unnoticed.
                auto filter = r.tools.filters.find(name);
                if (filter == r.tools.filters.end())
                    throw ValueError("The template uses the filter '" + name + "', which does not exist.");
                return filter->second(value->evaluate(r));
            });
        }
        return value;
    }
    ExpressionPtr single()
    {
        skip_space();
        if (take("(")) {
            ExpressionPtr inner = either();
            if (!take(")"))
                fail_("a ')' is missing");
            return inner;
        }
        if (left_.starts_with('"') || left_.starts_with('\''))
            return computed([text = quoted()](const Rendering&) { return Value(text); });
        // Must come before names are read, because word() accepts an underscore and would take it
        // for a name.
        if (take("_(")) {
            // quoted() looks at the very next character, so blanks are skipped first.
            std::string id = (skip_space(), quoted());
            if (!take(")"))
                fail_("a ')' is missing");
            // Without a translator the text itself is shown.
            return computed(
                [id](const Rendering& r) { return Value(r.tools.translate ? r.tools.translate(id) : id); });
        }
        std::vector<std::string> path;
        do {
            path.push_back(word());
            if (path.back().empty())
                fail_("a value is missing");
        } while (take("."));
        // A number comes in as a path too: 1.5 is read as "1" and "5", joined again and parsed
        // once, while the template is built. So no name can start with a digit.
        if (std::isdigit(static_cast<unsigned char>(path.front().front())))
            return computed([number = parse_json(join(path, "."))](const Rendering&) { return number; });
        return computed([path](const Rendering& r) { return look_up(r, path); });
    }
    // The text ends at the next quote of the same kind. A backslash has no special meaning, but
    // the other kind of quote may stand inside.
    std::string quoted()
    {
        char quote = left_.empty() ? ' ' : left_.front();
        auto end = left_.find(quote, 1);
        if ((quote != '"' && quote != '\'') || end == left_.npos)
            fail_("a text has no end");
        std::string text(left_.substr(1, end - 1));
        left_.remove_prefix(end + 1);
        return text;
    }

    std::string_view left_;
    std::function<void(const std::string&)> fail_;
    bool* safe_ = nullptr;
};

std::string text_of(const Value& value)
{
    // Null prints as nothing, and a text without the quotes or changes that printed() might bring.
    return value.is_null() ? "" : value.is_text() ? value.as_text() : printed(value);
}

}

struct Template::Node
{
    virtual ~Node() = default;
    virtual void render(Rendering& rendering) const = 0;
};

namespace {

using NodePtr = std::unique_ptr<Template::Node>;

struct Sequence final : Template::Node
{
    std::vector<NodePtr> nodes;
    void render(Rendering& rendering) const override
    {
        for (const NodePtr& node : nodes)
            node->render(rendering);
    }
};

struct Plain final : Template::Node
{
    // Copies its piece, so the finished tree does not need the source any more.
    explicit Plain(std::string_view text) : text(text) {}
    std::string text;
    void render(Rendering& rendering) const override { rendering.out += text; }
};

struct Output final : Template::Node
{
    ExpressionPtr value;
    bool safe = false;
    void render(Rendering& rendering) const override
    {
        std::string text = text_of(value->evaluate(rendering));
        // Escaping is the rule, and the safe flag the exception.
        rendering.out += safe ? text : escape_html(text);
    }
};

struct Branches final : Template::Node
{
    std::vector<std::pair<ExpressionPtr, NodePtr>> branches; // without a condition: else
    void render(Rendering& rendering) const override
    {
        // Only the first branch that applies is rendered; when none does, nothing is written.
        for (const auto& [condition, body] : branches)
            if (!condition || condition->evaluate(rendering).truth())
                return body->render(rendering);
    }
};

struct Loop final : Template::Node
{
    std::string name;
    ExpressionPtr items;
    NodePtr body;
    void render(Rendering& rendering) const override
    {
        // Evaluated before the loop has its scope, so in {% for x in x %} the list is the outer x.
        Value list = items->evaluate(rendering);
        if (list.is_null())
            return;
        // One scope serves all turns and is removed at the end, which brings back an outer value
        // of the same name.
        rendering.scopes.emplace_back();
        for (const Value& item : list.as_list()) {
            // The scope is fetched anew in each turn, since a nested loop may make the vector move
            // its elements.
            rendering.scopes.back()[name] = item;
            body->render(rendering);
        }
        rendering.scopes.pop_back();
    }
};

// A recursive descent that hands over through tag_: sequence() stops at an ending tag and leaves
// it there, and branches() or loop(), which asked for the body, go on from it.
class TemplateParser
{
public:
    explicit TemplateParser(std::string_view source) : source_(source) {}

    NodePtr whole()
    {
        NodePtr root = sequence({});
        if (!tag_.empty())
            fail("{% " + tag_ + " %} stands alone");
        return root;
    }

private:
    [[noreturn]] void fail(const std::string& what) const
    {
        // Counts the line breaks before the tag opened last. When an ending tag is missing, that
        // is the last tag of the source and not the one left open.
        auto line = std::ranges::count(source_.substr(0, start_), '\n') + 1;
        throw ValueError(fmt::format("The template has a mistake in line {}: {}.", line, what));
    }

    // Up to one of these tags, which stays in `tag_`, or up to the end.
    NodePtr sequence(const std::vector<std::string_view>& ends)
    {
        auto nodes = std::make_unique<Sequence>();
        for (;;) {
            // npos is the largest number, so the minimum is the nearest tag, or npos when none is
            // left.
            auto open = std::min({source_.find("{{", at_), source_.find("{%", at_), source_.find("{#", at_)});
            // Without another tag the length is far too large, and substr cuts it to the rest of
            // the source.
            nodes->nodes.push_back(std::make_unique<Plain>(source_.substr(at_, open - at_)));
            if (open == source_.npos) {
                // The last of the ends is the one that closes the block, so the message asks for
                // endif and not for elif.
                if (!ends.empty())
                    fail("{% " + std::string(ends.back()) + " %} is missing");
                tag_.clear();
                return nodes;
            }
            // Set before the tag is read, because fail() takes the line from it.
            start_ = open;
            char kind = source_[open + 1];
            std::string inside = content(kind == '{' ? "}}" : kind == '%' ? "%}" : "#}");
            if (kind == '{')
                nodes->nodes.push_back(output(inside));
            if (kind != '%')
                continue;
            // A line that holds only a tag leaves no empty line.
            if (at_ < source_.size() && source_[at_] == '\n')
                ++at_;
            tag_ = trim(inside);
            // A tag of one word has no blank; npos then takes all of it.
            std::string word = tag_.substr(0, tag_.find(' '));
            if (word == "if")
                nodes->nodes.push_back(branches());
            else if (word == "for")
                nodes->nodes.push_back(loop());
            else if (std::ranges::find(ends, word) != ends.end())
                return nodes;
            else
                fail("{% " + tag_ + " %} does not belong here");
        }
    }

    std::string content(std::string_view close)
    {
        // The first closing sign ends the tag, even one inside a quoted text.
        auto end = source_.find(close, start_);
        if (end == source_.npos)
            fail("'" + std::string(close) + "' is missing");
        at_ = end + 2;
        return std::string(source_.substr(start_ + 2, end - start_ - 2));
    }

    ExpressionPtr expression(std::string_view text, bool* safe = nullptr)
    {
        // Mistakes inside an expression go through fail() here and so get the line of their tag.
        return ExpressionParser(text, [this](const std::string& what) { fail(what); }).whole(safe);
    }

    NodePtr output(const std::string& text)
    {
        auto node = std::make_unique<Output>();
        node->value = expression(text, &node->safe);
        return node;
    }

    // The view points into tag_ and is good only until the next tag is read.
    std::string_view behind_word() const // "if", "elif"
    {
        return std::string_view(tag_).substr(std::min(tag_.find(' '), tag_.size()));
    }

    NodePtr branches()
    {
        auto node = std::make_unique<Branches>();
        // Each turn begins with the tag that opens a branch, and sequence() leaves the next one:
        // "if a", "else", "endif" make two branches.
        while (tag_ != "endif") {
            bool last = tag_ == "else";
            // The condition is parsed before the body, whose tags overwrite tag_.
            ExpressionPtr condition = last ? nullptr : expression(behind_word());
            // After else only endif is accepted, so a later elif is a mistake.
            NodePtr body = last ? sequence({"endif"}) : sequence({"elif", "else", "endif"});
            node->branches.emplace_back(std::move(condition), std::move(body));
        }
        return node;
    }

    NodePtr loop()
    {
        auto in = tag_.find(" in ");
        if (in == tag_.npos)
            fail("a loop reads {% for name in list %}");
        auto node = std::make_unique<Loop>();
        // In "for x in list" the sign " in " is at 5: the name comes from the 2 characters at 3,
        // and the list begins at 9.
        node->name = trim(std::string_view(tag_).substr(3, in - 3));
        node->items = expression(std::string_view(tag_).substr(in + 4));
        node->body = sequence({"endfor"});
        return node;
    }

    std::string_view source_;
    // at_ is the first character not read yet, start_ the beginning of the tag opened last.
    std::size_t at_ = 0, start_ = 0;
    // The inside of the last {% %} tag without blanks around it; empty once the source has ended.
    std::string tag_;
};

}

Template::Template(std::string_view source) : root_(TemplateParser(source).whole()) {}

std::string Template::render(const ValueMap& values, const TemplateTools& tools) const
{
    // The values are copied into the outermost scope, so the caller's map stays unchanged.
    Rendering rendering{tools, {values}, {}};
    root_->render(rendering);
    return std::move(rendering.out);
}

// Looks at each character once, so the & of an entity just written is not escaped again. A text
// that is already escaped is escaped once more: "&lt;" becomes "&amp;lt;". Both kinds of quotes
// are replaced, so the result also fits into a quoted attribute.
std::string escape_html(std::string_view text)
{
    std::string escaped;
    escaped.reserve(text.size());
    for (char c : text) {
        switch (c) {
        case '&':
            escaped += "&amp;";
            break;
        case '<':
            escaped += "&lt;";
            break;
        case '>':
            escaped += "&gt;";
            break;
        case '"':
            escaped += "&#34;";
            break;
        case '\'':
            escaped += "&#39;";
            break;
        default:
            escaped += c;
        }
    }
    return escaped;
}

}
