#pragma once

#include "tarvik/record/codec.h"

namespace tarvik {

// The cells of a row. Small files can have very many: a single one at the far end of a sheet gives it a
// million rows of 16,384 cells. So those behind the last filled one take no memory, and a long text is there
// once, however many cells show it.
class RowCells
{
public:
    RowCells() = default;
    RowCells(ValueList cells) : size_(cells.size()), used_(std::move(cells)) { leave_out_empty_end(); }
    RowCells(std::initializer_list<Value> cells) : RowCells(ValueList(cells)) {}
    RowCells(ValueList first, std::size_t size); // those behind the first ones are empty

    std::size_t size() const { return size_; }
    const Value& operator[](std::size_t index) const;
    RowCells part(std::size_t begin, std::size_t end) const;
    ValueList used() const; // up to the last filled one
    ValueList all() const;
    bool is_empty() const { return used_.empty(); } // whether no cell is filled

    bool operator==(const RowCells& other) const { return all() == other.all(); }

    // The same value for many cells. Only this class understands what it gives.
    static Value for_many(Value value);

private:
    void leave_out_empty_end();

    std::size_t size_ = 0;
    ValueList used_;
};
TARVIK_SIMPLE_CODEC(RowCells);

}
