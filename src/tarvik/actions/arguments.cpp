#include "tarvik/actions/arguments.h"

#include "tarvik/base/printed.h"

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

}
