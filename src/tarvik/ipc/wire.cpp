/*
 * Turns a Value into a flat run of bytes and back again. Writer puts the kind of each value first
 * and its content after it; Reader takes the kind and then expects the layout that Writer chose
 * for it. Lists and maps hold whole values, so both sides call themselves for the items. Numbers
 * go as they lie in memory: both processes must agree on sizes and byte order, and a change in one
 * switch needs its match in the other.
 */
#include "tarvik/ipc/wire.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/image/screen_codec.h"

#include <cstring>
#include <opencv2/core.hpp>

namespace tarvik {

namespace {

class Writer
{
public:
    std::string bytes;

    // The text "abc" becomes its kind, the length 3 as a size_t and three bytes. A list becomes
    // its kind, the number of items and each item in this same form.
    void write(const Value& value)
    {
        plain(value.kind());
        switch (value.kind()) {
        case Value::Kind::null:
            return;
        case Value::Kind::boolean:
            return plain(value.as_bool());
        case Value::Kind::integer:
            return plain(value.as_integer());
        case Value::Kind::real:
            return plain(value.as_number());
        case Value::Kind::decimal:
            return text(value.get_if<Decimal>()->text());
        case Value::Kind::text:
            return text(value.as_text());
        case Value::Kind::bytes:
            return text({reinterpret_cast<const char*>(value.as_bytes().data()), value.as_bytes().size()});
        case Value::Kind::secret:
            return text(value.as_secret().plain_text());
        case Value::Kind::list:
            plain(value.as_list().size());
            for (const Value& item : value.as_list())
                write(item);
            return;
        case Value::Kind::map:
            plain(value.as_map().size());
            for (const auto& [key, item] : value.as_map()) {
                write(key);
                write(item);
            }
            return;
        case Value::Kind::opaque:
            // Of the opaque values only a screen has a form. For the others the kind is already
            // written when this throws, but to_wire then returns nothing.
            if (const Screen* screen = screen_in(value))
                return picture(screen->image());
            [[fallthrough]];
        default:
            throw TypeError("A value of type " + value.type_name() + " cannot go to another process.");
        }
    }

private:
    // The type of the argument decides how many bytes go out, so Reader must name the same type.
    template <class T>
    void plain(T content)
    {
        bytes.append(reinterpret_cast<const char*>(&content), sizeof content);
    }
    void text(std::string_view content)
    {
        plain(content.size());
        bytes.append(content);
    }
    void picture(const cv::Mat& image)
    {
        plain(image.rows);
        plain(image.cols);
        // Row by row, since a cv::Mat that views a part of a larger image has gaps between its
        // rows.
        for (int y = 0; y < image.rows; ++y)
            bytes.append(reinterpret_cast<const char*>(image.ptr(y)),
                         image.elemSize() * static_cast<std::size_t>(image.cols));
    }
};

class Reader
{
public:
    explicit Reader(std::string_view bytes) : rest_(bytes) {}

    Value read()
    {
        switch (plain<Value::Kind>()) {
        case Value::Kind::null:
            return {};
        case Value::Kind::boolean:
            return plain<bool>();
        case Value::Kind::integer:
            return plain<std::int64_t>();
        case Value::Kind::real:
            return plain<double>();
        case Value::Kind::decimal:
            return Decimal(take(plain<std::size_t>()));
        case Value::Kind::text:
            return take(plain<std::size_t>());
        case Value::Kind::bytes: {
            auto content = as_bytes(take(plain<std::size_t>()));
            return Bytes(content.begin(), content.end());
        }
        case Value::Kind::secret:
            return Secret(std::string(take(plain<std::size_t>())));
        case Value::Kind::list: {
            ValueList list;
            // A count that is too large runs out of bytes and ends in the ValueError of take().
            for (auto count = plain<std::size_t>(); count > 0; --count)
                list.push_back(read());
            return list;
        }
        case Value::Kind::map: {
            ValueMap map;
            for (auto count = plain<std::size_t>(); count > 0; --count) {
                // Read in a statement of its own: C++ leaves the order of arguments open, so the
                // value could be read before its key.
                Value key = read();
                map.set(std::move(key), read());
            }
            return map;
        }
        case Value::Kind::opaque:
            return value_of(picture());
        default:
            throw ValueError("A message of another process is damaged.");
        }
    }

private:
    std::string_view take(std::size_t size)
    {
        if (size > rest_.size())
            throw ValueError("A message of another process is cut short.");
        std::string_view taken = rest_.substr(0, size);
        rest_.remove_prefix(size);
        return taken;
    }
    template <class T>
    T plain()
    {
        T content;
        // Copied, not cast, because the bytes may lie at an address that does not suit T.
        std::memcpy(&content, take(sizeof content).data(), sizeof content);
        return content;
    }
    Screen picture()
    {
        int rows = plain<int>(), columns = plain<int>();
        // Three bytes for each pixel: 1080 rows of 1920 columns take 6,220,800.
        std::string_view pixels =
            take(3 * static_cast<std::size_t>(rows) * static_cast<std::size_t>(columns));
        // The inner Mat only borrows the bytes of the message; clone() gives the screen pixels of
        // its own.
        return Screen(cv::Mat(rows, columns, CV_8UC3, const_cast<char*>(pixels.data())).clone());
    }

    std::string_view rest_;
};

}

std::string to_wire(const Value& value)
{
    Writer writer;
    writer.write(value);
    return std::move(writer.bytes);
}

Value from_wire(std::string_view bytes)
{
    return Reader(bytes).read();
}

}
