#pragma once

#include "tarvik/base/errors.h"
#include "tarvik/base/type_name.h"

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace tarvik {

// What is known of an error type at run time. Python finds its class here, and a child process sends the
// name over the pipe so that the other side throws the same type.
struct ErrorType
{
    std::string name;
    std::string category; // the standard error it also is: "IndexError"; "Exception" when it is none
    bool (*matches)(const std::exception& error) = nullptr;
    void (*raise)(const std::string& message) = nullptr;
};

// The closest known type: its own, else the most special base. An error of another library is a RuntimeError.
const ErrorType& error_type_of(const std::exception& error);
const ErrorType* error_type_named(std::string_view name);
std::vector<const ErrorType*> error_types(); // bases first

// Throws the named type; a RuntimeError that tells the name when it is unknown.
[[noreturn]] void raise_error(std::string_view name, const std::string& message);

// Adds a topic's error types, bases first. Call it while the library loads:
//   const bool REGISTERED = register_errors<HTTPResponseError, RequestFailedException>();
template <class... Errors>
bool register_errors();

// The standard errors, bases first.
#define TARVIK_STANDARD_ERRORS(X)                                                                            \
    X(ValueError)                                                                                            \
    X(UnicodeError)                                                                                          \
    X(NameError)                                                                                             \
    X(TypeError)                                                                                             \
    X(KeyError)                                                                                              \
    X(IndexError)                                                                                            \
    X(AttributeError)                                                                                        \
    X(AssertionError)                                                                                        \
    X(OverflowError)                                                                                         \
    X(ImportError)                                                                                           \
    X(RuntimeError)                                                                                          \
    X(NotImplementedError)                                                                                   \
    X(OSError)                                                                                               \
    X(TimeoutError)                                                                                          \
    X(FileNotFoundError)                                                                                     \
    X(FileExistsError)                                                                                       \
    X(NotADirectoryError)                                                                                    \
    X(IsADirectoryError)                                                                                     \
    X(ConnectionError)                                                                                       \
    X(ChildProcessError)

namespace error_registry {

void add(std::vector<ErrorType> types);

template <class T>
std::string category()
{
    std::string name = "Exception";
#define TARVIK_CATEGORY(Base)                                                                                \
    if constexpr (std::is_base_of_v<Base, T>)                                                                \
        name = #Base;
    TARVIK_STANDARD_ERRORS(TARVIK_CATEGORY)
#undef TARVIK_CATEGORY
    return name;
}

template <class T>
void raise(const std::string& message)
{
    if constexpr (std::is_constructible_v<T, std::string>)
        throw T(message);
    else
        throw TarvikException(message);
}

template <class... Errors>
std::vector<ErrorType> entries()
{
    return {{type_name(typeid(Errors)), category<Errors>(),
             [](const std::exception& error) { return dynamic_cast<const Errors*>(&error) != nullptr; },
             &raise<Errors>}...};
}

}

template <class... Errors>
bool register_errors()
{
    error_registry::add(error_registry::entries<Errors...>());
    return true;
}

}
