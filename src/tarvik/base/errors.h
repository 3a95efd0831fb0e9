#pragma once

#include <exception>
#include <string>

namespace tarvik {

// The root of everything the runtime throws. All bases are virtual, so that an error can belong to
// several categories and is still caught once, by any of them or as a std::exception.
class Error : public virtual std::exception
{
public:
    Error() = default;
    explicit Error(std::string message) : message_(std::move(message)) {}

    const char* what() const noexcept override { return message_.c_str(); }
    const std::string& message() const { return message_; }
    void set_message(std::string message) { message_ = std::move(message); }

private:
    std::string message_;
};

// Declares an error type that adds nothing to its bases but its name.
#define TARVIK_ERROR(Name, ...)                                                                              \
    class Name : __VA_ARGS__                                                                                 \
    {                                                                                                        \
    public:                                                                                                  \
        Name() = default;                                                                                    \
        explicit Name(std::string message) { set_message(std::move(message)); }                              \
    }

// Categories: what kind of mistake it was. Python sees each as its standard exception.
TARVIK_ERROR(ValueError, public virtual Error);
TARVIK_ERROR(UnicodeError, public virtual ValueError);
TARVIK_ERROR(NameError, public virtual Error);
TARVIK_ERROR(TypeError, public virtual Error);
TARVIK_ERROR(KeyError, public virtual Error);
TARVIK_ERROR(IndexError, public virtual Error);
TARVIK_ERROR(AttributeError, public virtual Error);
TARVIK_ERROR(AssertionError, public virtual Error);
TARVIK_ERROR(OverflowError, public virtual Error);
TARVIK_ERROR(ImportError, public virtual Error);
TARVIK_ERROR(RuntimeError, public virtual Error);
TARVIK_ERROR(NotImplementedError, public virtual RuntimeError);
TARVIK_ERROR(OSError, public virtual Error);
TARVIK_ERROR(TimeoutError, public virtual OSError);
TARVIK_ERROR(FileNotFoundError, public virtual OSError);
TARVIK_ERROR(FileExistsError, public virtual OSError);
TARVIK_ERROR(NotADirectoryError, public virtual OSError);
TARVIK_ERROR(IsADirectoryError, public virtual OSError);
TARVIK_ERROR(ConnectionError, public virtual OSError);
TARVIK_ERROR(ChildProcessError, public virtual OSError);

// The runtime's own failures (a search that found nothing, a lost capture process...) descend from this.
TARVIK_ERROR(TarvikException, public virtual Error);

// What a script raised, on its way through the runtime and back to the script.
class ScriptError : public virtual Error
{
public:
    virtual std::string type_name() const = 0; // as the script knows it
    virtual std::string trace() const = 0;     // with the script's lines
};

// The name of an error's type without its namespaces, as scripts and logs show it.
std::string error_name(const std::exception& error);

}
