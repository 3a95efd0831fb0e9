#pragma once

#include "tarvik/image/screen.h"
#include "tarvik/record/codec.h"

namespace tarvik {

Value value_of(const Screen& screen);
const Screen* screen_in(const Value& value); // null where the value is no picture

// Pictures as members of records. They have no JSON form.
template <>
struct CodecOf<Screen> final : ContainerCodec<Screen>
{
    void read(const Value& input, Screen& member, Problems& problems) const override;
    Value write(const Screen& member, const WriteStyle& style) const override;
    bool equal(const Screen& a, const Screen& b) const override;
    std::string type_text() const override { return "picture"; }
};

}
