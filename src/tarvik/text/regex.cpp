/*
 * Compiles patterns with Oniguruma and searches UTF-8 texts with them. The constructor of Compiled
 * translates the pattern into the engine's dialect, compiles it and collects the group names;
 * after that nothing here changes it, and copies of a Regex share it. Regex::find and
 * Regex::search both go through Compiled::search with a region of their own and turn its byte
 * offsets into spans. A RegexMatch answers from those spans and the text it owns, without asking
 * the engine again. Faults of the engine become RegexError, unknown groups IndexError.
 */
#include "tarvik/text/regex.h"

#include "tarvik/text/regex_dialect.h"

#include <algorithm>
#include <fmt/format.h>
#include <oniguruma.h>

namespace tarvik {

namespace {

const OnigUChar* bytes(std::string_view text)
{
    return reinterpret_cast<const OnigUChar*>(text.data());
}

std::string error_text(int code, OnigErrorInfo* info = nullptr)
{
    if (code > 0) // what the engine returns for some look-behinds made of optional parts only
        return "this look-behind is not supported";
    OnigUChar text[ONIG_MAX_ERROR_MESSAGE_LEN];
    int length = info ? onig_error_code_to_str(text, code, info) : onig_error_code_to_str(text, code);
    return {reinterpret_cast<const char*>(text), static_cast<std::size_t>(length)};
}

// The static is set up once, on the first call, even with several threads. As onig_new takes
// syntax() as an argument, the library is initialised before the first pattern is compiled. The
// changes go into a copy, so the library's own Python syntax stays as it is.
OnigSyntaxType* syntax()
{
    static OnigSyntaxType type = [] {
        OnigEncoding encodings[] = {ONIG_ENCODING_UTF8};
        onig_initialize(encodings, 1);
        OnigSyntaxType python = OnigSyntaxPython;
        python.behavior |= ONIG_SYN_VARIABLE_LEN_LOOK_BEHIND;
        python.op2 |= ONIG_SYN_OP2_PLUS_POSSESSIVE_REPEAT | ONIG_SYN_OP2_PLUS_POSSESSIVE_INTERVAL;
        return python;
    }();
    return &type;
}

struct FreeRegion
{
    // The 1 frees the region itself too, not only its arrays of offsets.
    void operator()(OnigRegion* region) const { onig_region_free(region, 1); }
};
using Region = std::unique_ptr<OnigRegion, FreeRegion>;

}

struct Regex::Compiled
{
    explicit Compiled(std::string_view pattern);
    ~Compiled() { onig_free(program); }
    // Each object owns its program; a copy would free the same one twice.
    Compiled(const Compiled&) = delete;
    Compiled& operator=(const Compiled&) = delete;

    bool search(std::string_view text, std::size_t from, OnigRegion* region) const;

    // As the caller wrote it, not as translated, so that messages quote what the caller knows.
    std::string pattern;
    regex_t* program = nullptr;
    std::vector<std::pair<std::string, std::size_t>> names;
};

Regex::Compiled::Compiled(std::string_view pattern) : pattern(pattern)
{
    std::string source = in_engine_dialect(pattern);
    OnigErrorInfo info;
    // The option keeps plain groups capturing beside named ones: in (a)(?P<x>b) the group x has
    // number 2.
    int code = onig_new(&program, bytes(source), bytes(source) + source.size(), ONIG_OPTION_CAPTURE_GROUP,
                        ONIG_ENCODING_UTF8, syntax(), &info);
    if (code != ONIG_NORMAL)
        throw RegexError(
            fmt::format("The regular expression '{}' is not valid: {}.", pattern, error_text(code, &info)));

    // The engine takes a plain function pointer, so the lambda captures nothing and gets the
    // vector through its last argument. Returning 0 goes on to the next name.
    auto remember = [](const OnigUChar* name, const OnigUChar* end, int, int* groups, regex_t*, void* names) {
        static_cast<decltype(this->names)*>(names)->emplace_back(std::string(name, end), groups[0]);
        return 0;
    };
    onig_foreach_name(program, remember, &names);
    // The engine promises no order of names, so they are put in the order of their groups.
    std::ranges::sort(names, {}, &std::pair<std::string, std::size_t>::second);
}

bool Regex::Compiled::search(std::string_view text, std::size_t from, OnigRegion* region) const
{
    // A start at the very end is allowed, since an empty match may be there; beyond it the pointer
    // would leave the text.
    if (from > text.size())
        return false;
    const OnigUChar* start = bytes(text);
    const OnigUChar* end = start + text.size();
    // The text still begins at its real start, so a look-behind sees what stands before the
    // starting place: (?<=a)b is found in "ab" from 1.
    int code = onig_search(program, start, end, start + from, end, region, ONIG_OPTION_NONE);
    if (code < 0 && code != ONIG_MISMATCH)
        throw RegexError(
            fmt::format("Searching with the regular expression '{}' failed: {}.", pattern, error_text(code)));
    return code >= 0;
}

Regex::Regex(std::string_view pattern) : compiled_(std::make_shared<Compiled>(pattern)) {}

const std::string& Regex::pattern() const
{
    return compiled_->pattern;
}

std::optional<Regex::Span> Regex::find(std::string_view text, std::size_t from) const
{
    Region region(onig_region_new());
    if (!compiled_->search(text, from, region.get()))
        return std::nullopt;
    return Span{static_cast<std::size_t>(region->beg[0]), static_cast<std::size_t>(region->end[0])};
}

std::optional<RegexMatch> Regex::search(std::string text, std::size_t from) const
{
    Region region(onig_region_new());
    if (!compiled_->search(text, from, region.get()))
        return std::nullopt;
    std::vector<std::optional<Span>> spans(static_cast<std::size_t>(region->num_regs));
    // A group that took no part keeps an empty optional: (a)|(b) on "b" gives nothing for group 1
    // and 0 to 1 for group 2.
    for (std::size_t i = 0; i < spans.size(); ++i)
        if (region->beg[i] != ONIG_REGION_NOTPOS)
            spans[i] =
                Span{static_cast<std::size_t>(region->beg[i]), static_cast<std::size_t>(region->end[i])};
    // Spans are offsets and not pointers, so they stay right when the text moves into the match.
    return RegexMatch(*this, std::move(text), std::move(spans));
}

std::optional<Regex::Span> RegexMatch::span(std::size_t group) const
{
    if (group >= spans_.size())
        throw IndexError(fmt::format("The regular expression '{}' has no group {}.", pattern(), group));
    return spans_[group];
}

// The view points into the text of this match and must not outlive it.
std::optional<std::string_view> RegexMatch::group(std::size_t group) const
{
    auto found = span(group);
    return found ? std::optional(std::string_view(text_).substr(found->start, found->size())) : std::nullopt;
}

std::optional<std::string_view> RegexMatch::group(std::string_view name) const
{
    for (const auto& [known, number] : group_names())
        if (known == name)
            return group(number);
    throw IndexError(fmt::format("The regular expression '{}' has no group '{}'.", pattern(), name));
}

const std::vector<std::pair<std::string, std::size_t>>& RegexMatch::group_names() const
{
    return regex_.compiled_->names;
}

}
