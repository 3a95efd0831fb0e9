/*
 * Lets records and scripts carry pictures as opaque values, which share the pixels instead of
 * copying them.
 */
#include "tarvik/image/screen_codec.h"

namespace tarvik {

Value value_of(const Screen& screen)
{
    return Opaque{std::make_shared<const Screen>(screen), &typeid(Screen)};
}

const Screen* screen_in(const Value& value)
{
    // The type stored beside the object is all that tells a picture from other opaque objects, so
    // it is compared before the cast.
    auto* opaque = value.get_if<Opaque>();
    return opaque && *opaque->type == typeid(Screen) ? static_cast<const Screen*>(opaque->object.get())
                                                     : nullptr;
}

void CodecOf<Screen>::read(const Value& input, Screen& member, Problems& problems) const
{
    if (const Screen* screen = screen_in(input))
        member = *screen;
    else
        problems.expected("a picture", input);
}
Value CodecOf<Screen>::write(const Screen& member, const WriteStyle&) const
{
    return value_of(member);
}
bool CodecOf<Screen>::equal(const Screen& a, const Screen& b) const
{
    return a == b;
}

}
