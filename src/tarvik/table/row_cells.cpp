/*
 * Keeps the cells of a row without its empty end, as a size and the values up to the last filled
 * cell. for_many puts a long text behind a shared pointer, and content takes it out again when
 * operator[], used or all hand cells on. A part copies the wrapped values, so long texts stay
 * shared there too.
 */
#include "tarvik/table/row_cells.h"

#include <algorithm>

namespace tarvik {

namespace {

constexpr std::size_t LONG_TEXT = 100; // bytes

const Value& content(const Value& cell)
{
    const Opaque* shared = cell.get_if<Opaque>();
    return shared && *shared->type == typeid(RowCells) ? *static_cast<const Value*>(shared->object.get())
                                                       : cell;
}

}

Value RowCells::for_many(Value value)
{
    if (!value.is_text() || value.as_text().size() < LONG_TEXT)
        return value;
    return Opaque{.object = std::make_shared<const Value>(std::move(value)), .type = &typeid(RowCells)};
}

RowCells::RowCells(ValueList first, std::size_t size) : size_(size), used_(std::move(first))
{
    // Cells beyond the given size are cut off; the list cannot grow here.
    used_.resize(std::min(used_.size(), size_));
    leave_out_empty_end();
}

void RowCells::leave_out_empty_end()
{
    while (!used_.empty() && used_.back().is_null())
        used_.pop_back();
}

const Value& RowCells::operator[](std::size_t index) const
{
    // Static, so that the returned reference outlives the call.
    static const Value empty;
    return index < used_.size() ? content(used_[index]) : empty;
}

RowCells RowCells::part(std::size_t begin, std::size_t end) const
{
    end = std::min(end, size_);
    begin = std::min(begin, end);
    // In a row of 10 cells with 3 kept, part(2, 6) copies one value and has size 4.
    auto at = [&](std::size_t place) {
        return used_.begin() + static_cast<std::ptrdiff_t>(std::min(place, used_.size()));
    };
    return RowCells(ValueList(at(begin), at(end)), end - begin);
}

ValueList RowCells::used() const
{
    ValueList cells(used_.size());
    std::ranges::transform(used_, cells.begin(), content);
    return cells;
}

ValueList RowCells::all() const
{
    ValueList cells = used();
    cells.resize(size_);
    return cells;
}

void CodecOf<RowCells>::read(const Value& input, RowCells& member, Problems& problems) const
{
    ValueList cells;
    codec<ValueList>().read(input, static_cast<void*>(&cells), problems);
    member = std::move(cells);
}

Value CodecOf<RowCells>::write(const RowCells& member, const WriteStyle&) const
{
    return member.all();
}

std::string CodecOf<RowCells>::type_text() const
{
    return codec<ValueList>().type_text();
}

}
