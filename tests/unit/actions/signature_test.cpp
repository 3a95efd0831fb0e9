/*
 * Defines an enumeration, a record and an action as a foreign library would, and checks that a
 * signature made from the action's record type can describe and call it. The signature lists the
 * arguments, and bind turns plain values into a filled action, which is then run.
 */
#include "tarvik/actions/signature.h"

#include "tarvik/actions/action.h"
#include "tarvik/actions/arguments.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

#define TEST_INKS(X) X(BLACK, "black") X(BLUE, "blue")
TARVIK_ENUMERATION(Ink, TEST_INKS)

struct Pen
{
    int width = 1;
    static const RecordType& record_type();
};
TARVIK_PLAIN_RECORD(Pen, width)

// An action as another library or program defines it, with types that the runtime does not know.
struct Write : BaseAction<Write, "actions.tests">
{
    AnyNumber<std::string> lines;
    Required<Ink> ink;
    Required<Pen> pen;
    OneOrMany<Ink> also;

    std::size_t execute() const { return lines.size(); }
    static const RecordType& record_type()
    {
        static const RecordType type =
            RecordBuilder<Write>("Write").fields(TARVIK_MEMBERS(Write, lines, ink, pen, also));
        return type;
    }
};

TEST(Signature, OfAnActionDefinedElsewhere)
{
    const Signature signature("write", Write::record_type());
    // The marks show how an argument may be given: "..." for a number of values, "?" for one with
    // a default, nothing for a required one.
    std::string kinds;
    for (const Argument& argument : signature.arguments())
        kinds += argument.name + (argument.kind == Argument::Kind::any_number ? "... "
                                  : argument.default_value                    ? "? "
                                                                              : " ");
    EXPECT_EQ(kinds, "lines... ink pen also? ");

    // Both positional texts go to lines, so the call below gives 2; ink comes as text and is
    // turned into the enumeration.
    auto bound = signature.bind({"a", "b"}, {{"ink", "blue"}, {"pen", any_record(std::make_shared<Pen>(3))}});
    const Write& write = *static_cast<const Write*>(bound.get());
    EXPECT_EQ(write(), 2u);
    EXPECT_EQ(write.ink.get(), Ink::BLUE);
    EXPECT_EQ(write.pen.get().width, 3);
    // The required ink is missing here.
    EXPECT_THROW(signature.bind({"a"}, {{"pen", ValueMap()}}), TypeError);
}

}
}
