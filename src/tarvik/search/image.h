#pragma once

#include "tarvik/image/screen.h"
#include "tarvik/search/search_object.h"

#include <filesystem>
#include <optional>

namespace tarvik {

// A picture to find on the screen.
struct Image : SearchObject
{
    Screen image;
    std::optional<std::filesystem::path> image_path; // nothing when the picture was given as such
    double matching_threshold;                       // 1 = exactly this picture, 0 = anything
    std::optional<int> element_index;

    // Throws FileNotFoundError when there is no such file, ValueError when it is no picture.
    explicit Image(const std::filesystem::path& path_to_image, double matching_threshold = 0.85,
                   std::optional<int> element_index = {});
    explicit Image(Screen image, double matching_threshold = 0.85, std::optional<int> element_index = {});

    std::string text_form() const override; // <Image '(24, 80, 3)' path=img/ok.png th=0.85/>
    std::string debug_form() const override;
};

}
