#include "editor/core/values/pixel_array.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"

#include <charconv>
#include <fmt/format.h>
#include <fmt/ranges.h>

namespace tarvik::editor {

namespace {

constexpr std::string_view MAGIC{"\x93NUMPY\x01\x00", 8};
constexpr std::size_t ALIGNMENT = 64;

[[noreturn]] void refuse(const std::string& why)
{
    throw ValueError("The stored picture can't be read: " + why + ".");
}

// What stands behind 'name': in the header, a Python dictionary of three entries.
std::string_view entry(std::string_view header, std::string_view name, char end)
{
    std::size_t at = header.find(name);
    std::size_t start = at == header.npos ? at : header.find(':', at);
    std::size_t stop = start == header.npos ? start : header.find(end, start);
    if (stop == header.npos)
        refuse("its header lacks " + std::string(name));
    return header.substr(start + 1, stop - start - 1);
}

std::size_t element_size(const std::string& element)
{
    std::size_t size = 0;
    if (element.size() >= 3 && std::string_view("biuf").find(element[1]) != std::string_view::npos)
        std::from_chars(element.data() + 2, element.data() + element.size(), size);
    if (size == 0 || size > 16)
        refuse("its elements are no numbers");
    return size;
}

}

std::string to_npy(const PixelArray& array)
{
    std::string header =
        fmt::format("{{'descr': '{}', 'fortran_order': False, 'shape': ({}{}), }}", array.element,
                    fmt::join(array.shape, ", "), array.shape.size() == 1 ? "," : "");
    std::size_t start = MAGIC.size() + 2 + header.size() + 1;
    header.append((ALIGNMENT - start % ALIGNMENT) % ALIGNMENT, ' ');
    header += '\n';
    std::string file(MAGIC);
    file += static_cast<char>(header.size() & 0xff);
    file += static_cast<char>(header.size() >> 8);
    return file + header + array.bytes;
}

PixelArray from_npy(std::string_view file)
{
    if (!file.starts_with(MAGIC) || file.size() < MAGIC.size() + 2)
        refuse("it is no array");
    auto byte = [&](std::size_t i) { return static_cast<unsigned char>(file[MAGIC.size() + i]); };
    std::size_t length = byte(0) + byte(1) * 256u, start = MAGIC.size() + 2;
    if (file.size() < start + length)
        refuse("it is cut off");
    std::string_view header = file.substr(start, length);

    PixelArray array;
    array.element = trim(entry(header, "'descr'", ','));
    array.element =
        array.element.size() > 2 ? array.element.substr(1, array.element.size() - 2) : std::string();
    if (trim(entry(header, "'fortran_order'", ',')) != "False")
        refuse("its elements stand in another order");
    std::size_t count = element_size(array.element);
    for (const std::string& side : split(trim(entry(header, "'shape'", ')')).substr(1), ",")) {
        std::size_t size = 0;
        if (std::string digits = trim(side); digits.empty())
            continue;
        else if (std::from_chars(digits.data(), digits.data() + digits.size(), size).ec != std::errc())
            refuse("its shape is damaged");
        array.shape.push_back(size);
        if (size != 0 && count > file.size() / size)
            refuse("it is cut off");
        count *= size;
    }
    array.bytes = file.substr(start + length);
    if (array.bytes.size() != count)
        refuse("it holds another number of bytes than it says");
    return array;
}

}
