/*
 * Turns script values into search targets and back, singly or in lists. Reading goes through
 * target_in, and what that can't place is reported to Problems; writing goes through value_of,
 * which uses the codec of whatever the target holds.
 */
#include "tarvik/robot/arguments.h"

namespace tarvik {

std::optional<SearchTarget> target_in(const Value& value)
{
    // Types are compared by address, so a record has to be exactly a BoundBox or an Area.
    if (auto* record = value.get_if<AnyRecord>()) {
        if (record->type == &BoundBox::record_type())
            return *static_cast<const BoundBox*>(record->object.get());
        if (record->type == &Area::record_type())
            return *static_cast<const Area*>(record->object.get());
    }
    if (auto* object = object_in<SearchObjectPtr>(value))
        return *object;
    return {};
}

namespace {

Value value_of(const SearchTarget& target)
{
    return std::visit(
        [&]<class T>(const T& content) {
            return codec<T>().write(static_cast<const void*>(&content), {.objects = true});
        },
        target.content());
}

}

void CodecOf<std::optional<SearchTarget>>::read(const Value& input, std::optional<SearchTarget>& member,
                                                Problems& problems) const
{
    // Null leaves the member empty without a problem; other values without a target are reported.
    member = target_in(input);
    if (!member && !input.is_null())
        problems.expected(type_text(), input);
}

Value CodecOf<std::optional<SearchTarget>>::write(const std::optional<SearchTarget>& member,
                                                  const WriteStyle&) const
{
    return member ? value_of(*member) : Value();
}

void CodecOf<std::vector<SearchTarget>>::read(const Value& input, std::vector<SearchTarget>& member,
                                              Problems& problems) const
{
    if (!input.is_list())
        return problems.expected(type_text(), input);
    member.clear();
    for (std::size_t i = 0; i < input.as_list().size(); ++i) {
        // Ties a problem to its index. The loop goes on after a bad element, so one pass reports
        // them all.
        Problems::Inside element(problems, i);
        if (auto target = target_in(input.as_list()[i]))
            member.push_back(*std::move(target));
        else
            problems.expected(codec<std::optional<SearchTarget>>().type_text(), input.as_list()[i]);
    }
}

Value CodecOf<std::vector<SearchTarget>>::write(const std::vector<SearchTarget>& member,
                                                const WriteStyle&) const
{
    ValueList list;
    for (const SearchTarget& target : member)
        list.push_back(value_of(target));
    return list;
}

}
