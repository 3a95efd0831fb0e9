#pragma once

#include <QModelIndex>

#include <algorithm>
#include <vector>

namespace tarvik::editor {

// Rows of a tree from top to bottom. A selection tells them in the order of the clicks.
inline QModelIndexList from_top_to_bottom(QModelIndexList rows)
{
    const auto path = [](QModelIndex row) {
        std::vector<int> numbers;
        for (; row.isValid(); row = row.parent())
            numbers.insert(numbers.begin(), row.row());
        return numbers;
    };
    std::vector<std::pair<std::vector<int>, QModelIndex>> places;
    for (const QModelIndex& row : rows)
        places.emplace_back(path(row), row);
    std::ranges::stable_sort(places, {}, &std::pair<std::vector<int>, QModelIndex>::first);
    std::ranges::transform(places, rows.begin(), &std::pair<std::vector<int>, QModelIndex>::second);
    return rows;
}

}
