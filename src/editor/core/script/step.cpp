/*
 * Builds the steps of a script: each function packs its parts into one alternative of Kinds, which
 * the constructor stores as a shared constant, so copies of a step share it.
 */
#include "editor/core/script/step.h"

namespace tarvik::editor {

Step::Step(Term done) : Step(Kinds(steps::Do{std::move(done)})) {}
Step::Step(Kinds kind) : kind_(std::make_shared<const Kinds>(std::move(kind))) {}

Step assign(std::string variable, Term value)
{
    return Step(Step::Kinds(steps::Assign{std::move(variable), std::move(value)}));
}

Step let(std::string name, Term value)
{
    return Step(Step::Kinds(steps::Let{std::move(name), std::move(value)}));
}

Step with(Term scope, Steps inside)
{
    return Step(Step::Kinds(steps::With{std::move(scope), std::move(inside)}));
}

Step children()
{
    return Step(Step::Kinds(steps::Children{}));
}

}
