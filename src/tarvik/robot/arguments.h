#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/logging/scoped_setting.h"
#include "tarvik/search/search_object.h"

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// What only robots take as arguments and give as results, and its way to scripts and back.
namespace tarvik {

class GlobalContext;

TARVIK_OPAQUE_CODEC(SearchObjectPtr, "a search object");
TARVIK_OPAQUE_CODEC(std::shared_ptr<BaseContextSetter>, "a setting");
TARVIK_OPAQUE_CODEC(std::shared_ptr<GlobalContext>, "a global context");

// A setting of any kind is one to scripts.
template <std::derived_from<BaseContextSetter> T>
struct CodecOf<std::shared_ptr<T>> final : ContainerCodec<std::shared_ptr<T>>
{
    void read(const Value& input, std::shared_ptr<T>&, Problems& problems) const override
    {
        problems.expected("nothing", input);
    }
    Value write(const std::shared_ptr<T>& setting, const WriteStyle& style) const override
    {
        std::shared_ptr<BaseContextSetter> any = setting;
        return codec<std::shared_ptr<BaseContextSetter>>().write(static_cast<const void*>(&any), style);
    }
    bool equal(const std::shared_ptr<T>& a, const std::shared_ptr<T>& b) const override { return a == b; }
    std::string type_text() const override { return "a setting"; }
};

// The search object, area or box that a script gave; nothing for everything else.
std::optional<SearchTarget> target_in(const Value& value);

TARVIK_ARGUMENT_CODEC(std::optional<SearchTarget>, "a search object, such as Text(\"Save\"), or an area");
TARVIK_ARGUMENT_CODEC(std::vector<SearchTarget>, "search objects or areas");

}
