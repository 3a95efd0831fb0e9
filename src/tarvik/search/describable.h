#pragma once

#include <memory>
#include <string>
#include <vector>

namespace tarvik {

// What names itself in logs and messages: search objects and areas.
class Describable
{
public:
    virtual ~Describable() = default;
    virtual std::string text_form() const = 0;
};

using DescribablePtr = std::shared_ptr<const Describable>;

std::string joined_text_forms(const std::vector<DescribablePtr>& things, const std::string& separator);

}
