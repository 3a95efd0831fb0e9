/*
 * Builds terms, the expressions of a script, as small trees: each function fills one alternative
 * of Kinds, and nothing is evaluated here. The constructor stores it as a shared constant, so
 * copies of a term share it and none can change another.
 */
#include "editor/core/script/term.h"

namespace tarvik::editor {

Term::Term(Value literal) : Term(Kinds(terms::Literal{std::move(literal)})) {}
Term::Term(Kinds kind) : kind_(std::make_shared<const Kinds>(std::move(kind))) {}

// Holds this term inside the new one and leaves it as it was. So robot("click").call({x}) becomes
// a Call whose function is the Member "click" of the Robot term.
Term Term::member(std::string name) const
{
    return Term(Kinds(terms::Member{*this, std::move(name)}));
}

Term Term::call(std::vector<Argument> arguments) const
{
    return Term(Kinds(terms::Call{*this, std::move(arguments)}));
}

Term expression(std::string code)
{
    return Term(Term::Kinds(terms::Expression{std::move(code)}));
}

Term typed(std::string text)
{
    return Term(Term::Kinds(terms::Typed{std::move(text)}));
}

Term source(std::string code)
{
    return Term(Term::Kinds(terms::Source{std::move(code)}));
}

Term the_robot()
{
    return Term(Term::Kinds(terms::Robot{}));
}

Term robot(std::string method)
{
    return the_robot().member(std::move(method));
}

Term the_variables()
{
    return Term(Term::Kinds(terms::Variables{}));
}

Term runtime(std::string path)
{
    return Term(Term::Kinds(terms::Runtime{std::move(path)}));
}

Term support(std::string function)
{
    return Term(Term::Kinds(terms::Support{std::move(function)}));
}

Term imported(std::string module, std::string name)
{
    return Term(Term::Kinds(terms::Imported{std::move(module), std::move(name)}));
}

Term code_module(std::string name, std::string code)
{
    return Term(Term::Kinds(terms::CodeModule{std::move(name), std::move(code)}));
}

Term local(std::string name)
{
    return Term(Term::Kinds(terms::Local{std::move(name)}));
}

Term setting(std::string name)
{
    return Term(Term::Kinds(terms::Setting{std::move(name)}));
}

Term vault_secret(std::string key)
{
    return Term(Term::Kinds(terms::VaultSecret{std::move(key)}));
}

Term plain_vault_secret(std::string key)
{
    // The same kind as vault_secret() makes; only the is_plain flag differs.
    return Term(Term::Kinds(terms::VaultSecret{std::move(key), true}));
}

Term list(std::vector<Term> items)
{
    return Term(Term::Kinds(terms::List{std::move(items)}));
}

}
