#pragma once

#include "editor/core/stored/class_key.h"

#include <map>
#include <utility>

namespace tarvik::editor {

// Where a class stands today that older files know under another name; other names stay as they are.
ClassKey today(const ClassKey& key);

// The class that a file means; null when there is none. As classes move between modules, the only one of that
// name will do.
template <class Class>
const Class* find_class(const std::map<ClassKey, const Class*>& classes, const ClassKey& stored)
{
    const ClassKey key = today(stored);
    if (auto found = classes.find(key); found != classes.end())
        return found->second;
    const Class* namesake = nullptr;
    for (const auto& [other, known] : classes)
        if (other.name == key.name && std::exchange(namesake, known))
            return nullptr;
    return namesake;
}

}
