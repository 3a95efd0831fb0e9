/*
 * Makes a picture to find from a file or from a Screen at hand, and describes it in text. The file
 * constructor loads the picture first and passes it on to the other one, so a bad path throws
 * before any member is set.
 */
#include "tarvik/search/image.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/image/image_file.h"
#include "tarvik/search/forms.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

Screen loaded(const std::filesystem::path& path)
{
    // A folder fails here too, as it is no regular file.
    if (!std::filesystem::is_regular_file(path))
        throw FileNotFoundError("Path '" + path.string() + "' to image is invalid");
    cv::Mat image = load_image(path);
    if (image.empty())
        throw ValueError("File '" + path.string() + "' is not an image that can be read");
    return Screen(std::move(image));
}

std::string dimensions(const Screen& image)
{
    // Rows come before columns: a picture 80 wide and 24 high with three channels gives "(24, 80,
    // 3)".
    return fmt::format("({}, {}, {})", image.height(), image.width(), image.image().channels());
}

std::string path_text(const std::optional<std::filesystem::path>& path)
{
    return path ? path->string() : "None";
}

}

Image::Image(const std::filesystem::path& path_to_image, double matching_threshold,
             std::optional<int> element_index)
    : Image(loaded(path_to_image), matching_threshold, element_index)
{
    // Assigned in the body because a constructor that delegates may initialise no members itself.
    image_path = path_to_image;
}

Image::Image(Screen image, double matching_threshold, std::optional<int> element_index)
    : SearchObject(SearchObjectType::SUB_IMAGE_ELEMENT), image(std::move(image)),
      matching_threshold(matching_threshold), element_index(element_index)
{
}

std::string Image::text_form() const
{
    // Without an element index, index_form adds nothing and the threshold is followed directly by
    // "/>".
    return fmt::format("<{} '{}' path={} th={}{}/>", kind_name(), dimensions(image), path_text(image_path),
                       printed(matching_threshold), index_form(element_index));
}

std::string Image::debug_form() const
{
    return fmt::format("<{} ({}) ({}) {} {}/>", kind_name(), printed(matching_threshold),
                       printed(element_index), dimensions(image), path_text(image_path));
}

}
