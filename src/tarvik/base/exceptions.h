#pragma once

#include "tarvik/base/errors.h"

#include <exception>
#include <functional>
#include <memory>
#include <string>

namespace tarvik {

// The screen did not settle; an animation is likely running.
TARVIK_ERROR(ScreenNotStableError, public virtual TarvikException);
TARVIK_ERROR(ImageError, public virtual TarvikException);
TARVIK_ERROR(ReconnectingError, public virtual TarvikException); // the remote-desktop session comes back soon
TARVIK_ERROR(ClipboardException, public virtual TarvikException);

// Scenario code throws it to end a step with a warning: the step becomes FAILED, not CRASHED.
TARVIK_ERROR(StepWarningException, public virtual TarvikException);

class ImageNotSetError : public virtual TarvikException
{
public:
    explicit ImageNotSetError(std::string message = {});
};

TARVIK_ERROR(PDFError, public virtual TarvikException);
TARVIK_ERROR(PDFSyntaxError, public virtual PDFError, public virtual TypeError);
TARVIK_ERROR(PDFTextExtractionError, public virtual PDFError);
TARVIK_ERROR(PDFIndexPageError, public virtual PDFError, public virtual IndexError); // no such page
TARVIK_ERROR(PDFTimeoutError, public virtual PDFError, public virtual TimeoutError);
TARVIK_ERROR(PDFEncryptionError, public virtual PDFError);

// The capture process does not run, the pipe to it is lost, or it reported a failure of its own.
TARVIK_ERROR(ChildProcessNotAliveError, public virtual TarvikException, public virtual ChildProcessError);
TARVIK_ERROR(ChildProcessConnectionError, public virtual TarvikException, public virtual ChildProcessError);
TARVIK_ERROR(ChildProcessRunnerError, public virtual TarvikException, public virtual ChildProcessError);

// What an action throws in place of its own failure: an error type, built with the action's message, or a
// ready error, thrown unchanged.
class CustomException
{
public:
    // `cause` is the failure that it replaces, or null. Scripts see it behind their own exception.
    using Make = std::function<std::exception_ptr(std::string message, std::exception_ptr cause)>;

    CustomException() = default;
    explicit CustomException(std::exception_ptr ready);
    explicit CustomException(Make make) : make_(std::move(make)) {}

    template <class T>
    static CustomException of_type()
    {
        return CustomException([](std::string message, std::exception_ptr) {
            return std::make_exception_ptr(T(std::move(message)));
        });
    }

    explicit operator bool() const { return static_cast<bool>(make_); }
    [[noreturn]] void raise(std::string message = {}, std::exception_ptr cause = {}) const
    {
        std::rethrow_exception(make_(std::move(message), std::move(cause)));
    }

private:
    Make make_;
};

}
