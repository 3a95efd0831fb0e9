#pragma once

#include "tarvik/record/value.h"

#include <concepts>
#include <memory>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace tarvik::editor {

// An expression that a block tells once: a run evaluates it, an exported script contains it. So a script does
// what the run did.
//
//   robot("click").call({search_object, {"offset_x", offset_x}})
//   runtime("Text").call({expression("customer.name")})
//
class Term
{
public:
    struct Argument;
    struct Kinds;

    Term(Value literal); // a number, a text, a picture, a member of an enumeration
    template <std::convertible_to<Value> T>
    Term(T literal) : Term(Value(std::move(literal)))
    {
    }
    explicit Term(Kinds kind);

    Term member(std::string name) const;
    Term call(std::vector<Argument> arguments = {}) const;

    const Kinds& kind() const { return *kind_; }

private:
    std::shared_ptr<const Kinds> kind_;
};

// By position, or with a name.
struct Term::Argument
{
    Argument(Term term) : term(std::move(term)) {}
    template <std::convertible_to<Value> T>
    Argument(T literal) : term(std::move(literal))
    {
    }
    Argument(std::string name, Term term) : name(std::move(name)), term(std::move(term)) {}

    std::string name;
    Term term;
};

// What a term can be. Runs and exports visit it.
namespace terms {

struct Literal
{
    Value value;
};
struct Expression // written by the user; its names are the scenario's variables
{
    std::string code;
};
struct Typed // a text in which the user may have written an expression; its value as a text, or the text
             // itself
{
    std::string text;
};
struct Source // written by us in Python, where calls do not suffice; its names are support functions
{
    std::string code;
};
struct Robot
{
};
struct Variables // all of them, as one map
{
};
struct Runtime // a name below `tarvik`, as "Text" or "key.LEFT_CONTROL.KEY_C"
{
    std::string path;
};
struct Support // one of the functions that scripts carry with them
{
    std::string name;
};
struct Imported
{
    std::string module, name;
};
struct CodeModule // written by the user, under a name of its own
{
    std::string name, code;
};
struct Local // see `let`
{
    std::string name;
};
// Of the scenario: "locale_name", "locale_formats", "temp_dir"; "failures" so far; in a run "log_folder" too.
struct Setting
{
    std::string name;
};
struct VaultSecret // a run reads it from the vault; a script holds a placeholder, which its host fills
{
    std::string key;
    bool is_plain = false; // for who takes no Secret
};
struct Member
{
    Term object;
    std::string name;
};
struct Call // a script leaves out the arguments that a robot takes by itself
{
    Term function;
    std::vector<Term::Argument> arguments;
};
struct List
{
    std::vector<Term> items;
};
struct Map
{
    std::vector<std::pair<Term, Term>> entries;
};

}

struct Term::Kinds : std::variant<terms::Literal, terms::Expression, terms::Typed, terms::Source,
                                  terms::Robot, terms::Variables, terms::Runtime, terms::Support,
                                  terms::Imported, terms::CodeModule, terms::Local, terms::Setting,
                                  terms::VaultSecret, terms::Member, terms::Call, terms::List, terms::Map>
{
    using variant::variant;
};

Term expression(std::string code);
Term typed(std::string text);
Term source(std::string code);
Term the_robot();
Term robot(std::string method);
Term the_variables();
Term runtime(std::string path);
Term support(std::string function);
Term imported(std::string module, std::string name);
Term code_module(std::string name, std::string code);
Term local(std::string name);
Term setting(std::string name);
Term vault_secret(std::string key);
Term plain_vault_secret(std::string key);
Term list(std::vector<Term> items);

}
