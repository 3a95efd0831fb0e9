#pragma once

#include "editor/core/script/term.h"

#include <string>
#include <variant>
#include <vector>

namespace tarvik::editor {

// A statement that a block tells once, as it does with terms: a run carries it out, a script contains it.
//
//   return {assign("total", support("convert_to_decimal").call({text}))};
//   return {with(robot("set_working_area").call({area}), {children()})};
//
class Step
{
public:
    struct Kinds;
    Step(Term done); // for what it does, not for its value
    explicit Step(Kinds kind);

    const Kinds& kind() const { return *kind_; }

private:
    std::shared_ptr<const Kinds> kind_;
};

using Steps = std::vector<Step>;

// What a step can be. Runs and exports visit it.
namespace steps {

struct Do
{
    Term term;
};
struct Assign
{
    std::string variable;
    Term value;
};
struct Let // a name for a value that only the following steps use
{
    std::string name;
    Term value;
};
struct With
{
    Term scope;
    Steps inside;
};
struct Children // the blocks inside this one
{
};

}

struct Step::Kinds : std::variant<steps::Do, steps::Assign, steps::Let, steps::With, steps::Children>
{
    using variant::variant;
};

Step assign(std::string variable, Term value);
Step let(std::string name, Term value); // `local(name)` reads it
Step with(Term scope, Steps inside);
Step children();

}
