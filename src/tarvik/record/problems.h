#pragma once

#include "tarvik/base/errors.h"
#include "tarvik/record/value.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace tarvik {

struct Problem
{
    std::string path; // "logger.buffer.image_limit", "sections[2].title"
    std::string message;
};

// Every mistake of one input at once.
class ValidationError : public virtual ValueError
{
public:
    ValidationError(std::string subject, std::vector<Problem> problems);

    const std::string& subject() const { return subject_; } // the record, or the file it came from
    const std::vector<Problem>& problems() const { return problems_; }

private:
    std::string subject_;
    std::vector<Problem> problems_;
};

// What goes wrong while a record is read, and where the reading stands.
class Problems
{
public:
    void add(std::string message);
    void expected(std::string_view what, const Value& got); // "must be an integer, not 'x'"
    bool empty() const { return list_.empty(); }
    std::size_t count() const { return list_.size(); }
    void drop_since(std::size_t count) { list_.resize(count); }
    std::vector<Problem> take() { return std::move(list_); }

    // Strict reading converts nothing: a union tries its alternatives so first, and "5" stays a text.
    bool strict = false;
    // The input comes from another process of the run and was written whole.
    bool whole = false;
    // Set below a secret field: no message may quote the input.
    bool secret = false;

    using Step = std::variant<std::string_view, std::size_t>;

    class Inside // the reading is inside this field or element while the object lives
    {
    public:
        Inside(Problems& problems, Step step) : problems_(problems) { problems_.path_.push_back(step); }
        ~Inside() { problems_.path_.pop_back(); }
        Inside(const Inside&) = delete;
        Inside& operator=(const Inside&) = delete;

    private:
        Problems& problems_;
    };

private:
    std::vector<Problem> list_;
    std::vector<Step> path_;
};

}
