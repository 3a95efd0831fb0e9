#include "tarvik/actions/arguments.h"

#include "tarvik/base/printed.h"
#include "tarvik/record/transfer.h"

namespace tarvik {

std::string MaybeSecret::text_form() const
{
    return is_secret_ ? Secret(text_).masked() : printed(text_);
}

void CodecOf<MaybeSecret>::read(const Value& input, MaybeSecret& member, Problems& problems) const
{
    if (input.is_text())
        member = input.as_text();
    else if (input.is(Value::Kind::secret))
        member = input.as_secret();
    else
        problems.add("must be a text or a Secret, not " + input.type_name()); // quotes nothing
}

Value CodecOf<MaybeSecret>::write(const MaybeSecret& member, const WriteStyle&) const
{
    return member.is_secret() ? Value(Secret(member.plain_text())) : Value(member.plain_text());
}

void CodecOf<KeyChain>::read(const Value& input, KeyChain& member, Problems& problems) const
{
    if (auto* keys = object_in<KeyChain>(input))
        member = *keys;
    else if (auto* key = input.get_if<AnyMember>(); key && key->type == &enum_type(BaseKey{}))
        member = static_cast<BaseKey>(key->position);
    else
        try {
            member = problems.whole ? KeyChain::from_names(received<std::vector<std::string>>(input))
                                    : KeyChain::from_value(input);
        } catch (const ValueError&) {
            problems.expected(type_text(), input);
        }
}

Value CodecOf<KeyChain>::write(const KeyChain& member, const WriteStyle& style) const
{
    return style.whole ? sent(member.names()) : value_of_object(member);
}

void CodecOf<Color>::read(const Value& input, Color& member, Problems& problems) const
{
    if (auto* color = object_in<Color>(input))
        member = *color;
    else if (problems.whole) {
        auto parts = received<std::array<double, 4>>(input);
        member = Color(static_cast<int>(parts[0]), static_cast<int>(parts[1]), static_cast<int>(parts[2]),
                       parts[3]);
    } else
        problems.expected(type_text(), input);
}

Value CodecOf<Color>::write(const Color& member, const WriteStyle& style) const
{
    auto [red, green, blue, alpha] = member.rgba();
    return style.whole ? ValueList{red, green, blue, alpha} : value_of_object(member);
}

}
