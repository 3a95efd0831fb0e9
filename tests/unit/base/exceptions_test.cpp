/*
 * Checks both directions between error types and their names: raise_error throws the type that a
 * name stands for, and error_type_of finds the name and category for an error. CustomException is
 * tested as the holder of either a type that still needs a message or an error that is ready to be
 * thrown.
 */
#include "tarvik/base/error_registry.h"
#include "tarvik/base/exceptions.h"

#include <gmock/gmock.h>
#include <stdexcept>

namespace tarvik {
namespace {

// Tells whether the error raised under this name can be caught as Category. A different message
// counts as a failure too, so a lost text is noticed.
template <class Category>
bool is_caught_as(const std::string& name)
{
    try {
        raise_error(name, "broken");
    } catch (const Category& error) {
        return std::string(error.what()) == "broken";
    } catch (...) {
        return false;
    }
}

TEST(ErrorRegistry, NamesTravelAndBecomeTheSameTypeAgain)
{
    EXPECT_TRUE(is_caught_as<PDFIndexPageError>("PDFIndexPageError"));
    EXPECT_TRUE(is_caught_as<IndexError>("PDFIndexPageError"));
    EXPECT_TRUE(is_caught_as<TimeoutError>("PDFTimeoutError"));
    EXPECT_TRUE(is_caught_as<TypeError>("PDFSyntaxError"));
    for (const char* name :
         {"ChildProcessNotAliveError", "ChildProcessConnectionError", "ChildProcessRunnerError"})
        EXPECT_TRUE(is_caught_as<ChildProcessError>(name) && is_caught_as<TarvikException>(name)) << name;
    EXPECT_TRUE(is_caught_as<std::exception>("PDFTimeoutError"));
    EXPECT_THROW(raise_error("NoSuchError", "x"), RuntimeError);
    // A lookup by name must lead back to the same entry; if two entries shared a name, one of them
    // would fail here.
    for (const ErrorType* type : error_types())
        EXPECT_EQ(error_type_named(type->name), type) << type->name << " stands there twice";
}

TEST(ErrorRegistry, FindsTheClosestKnownType)
{
    // This type is not among the known names, so the lookup below has to settle for its base
    // PDFError.
    TARVIK_ERROR(PrivateError, public virtual PDFError, public virtual IndexError);
    EXPECT_EQ(error_type_of(PDFTimeoutError("x")).name, "PDFTimeoutError");
    EXPECT_EQ(error_type_of(PDFTimeoutError("x")).category, "TimeoutError");
    EXPECT_EQ(error_type_of(PrivateError("x")).name, "PDFError");
    EXPECT_EQ(error_type_of(TarvikException("x")).category, "Exception");
    EXPECT_EQ(error_type_of(std::logic_error("x")).name, "RuntimeError");
}

TEST(CustomException, BuildsATypeWithTheMessageAndThrowsAReadyErrorUnchanged)
{
    EXPECT_FALSE(CustomException());
    try {
        CustomException::of_type<KeyError>().raise("no button");
        FAIL();
    } catch (const KeyError& error) {
        EXPECT_EQ(error.message(), "no button");
    }
    // The ready error is thrown instead of one with the text given to raise.
    EXPECT_THROW(CustomException(std::make_exception_ptr(std::out_of_range("mine"))).raise("theirs"),
                 std::out_of_range);
}

}
}
