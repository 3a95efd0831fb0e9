#pragma once

#include "tarvik/geometry/area.h"
#include "tarvik/image/screen.h"

#include <memory>
#include <optional>
#include <vector>

// Secrets that can be read on the screen, such as a one-time code in its field. Whoever stores something of a
// screen leaves out these places, and nothing else: a secret may be misread, so comparing texts would let it
// through.
namespace tarvik::logging {

class Image;

// Who types a secret keeps one of these meanwhile.
class TypedSecret
{
public:
    // The screen before the first key, and the field; without one, the place shows once the text is there.
    TypedSecret(const Screen& before, const std::optional<Area>& field);
    bool is_typed(const Screen& after); // whether its place is known

private:
    const Screen before_;
    const std::optional<Area> field_;
};

// Another text has replaced what the field held.
void forget_secret(const Area& field);

// Where secrets show on this screen: where they were typed, as long as the place or its surroundings look the
// same, or wherever the page or the window has moved them.
std::vector<Area> secret_places(const Screen& screen);

Screen without_secrets(const Screen& screen); // with these places painted over
std::shared_ptr<const Image> without_secrets(std::shared_ptr<const Image> image);

}
