/*
 * Converts between local paths and the file descriptors that Windows exchanges over the clipboard.
 * Outgoing, files_to_offer collects a file or a whole folder and write_file_list packs the result
 * into bytes with FreeRDP's serializer. Incoming, read_file_list unpacks such bytes and sends each
 * guest name through path_of_guest_name, so that the resulting path is relative. Names travel as
 * UTF-16 with backslashes.
 */
#include "tarvik/device/rdp/clipboard_files.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/device/rdp/utf16.h"

#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>
#include <freerdp/channels/cliprdr.h>
#include <memory>
#include <winpr/file.h>

namespace tarvik {

namespace {

struct Free
{
    void operator()(void* memory) const { std::free(memory); }
};

ClipboardFile offered(const std::filesystem::path& path, const std::filesystem::path& base)
{
    ClipboardFile file{.path = path, .is_folder = std::filesystem::is_directory(path)};
    // The name keeps the folders below base: "/home/docs/a/b.txt" with base "/home" becomes
    // "docs\a\b.txt".
    file.guest_name = replace_all(path.lexically_relative(base), "/", "\\");
    if (!file.is_folder)
        file.size = std::filesystem::file_size(path);
    return file;
}

FILEDESCRIPTORW descriptor_of(const ClipboardFile& file)
{
    FILEDESCRIPTORW descriptor{};
    std::u16string name = to_utf16(file.guest_name);
    // The comparison keeps one unit for the closing zero, which the zeroed descriptor already
    // holds. The limit counts UTF-16 units, so a character outside the basic plane takes two.
    if (name.size() >= std::size(descriptor.cFileName))
        throw ClipboardException(
            fmt::format("The name '{}' is too long for the clipboard of a remote desktop", file.guest_name));
    std::ranges::copy(name, descriptor.cFileName);
    descriptor.dwFlags = FD_ATTRIBUTES | FD_FILESIZE | FD_PROGRESSUI;
    descriptor.dwFileAttributes = file.is_folder ? FILE_ATTRIBUTE_DIRECTORY : FILE_ATTRIBUTE_NORMAL;
    // The size is split into two 32-bit halves: 5 GiB is 0x140000000, so high is 1 and low is
    // 0x40000000. read_file_list joins them again.
    descriptor.nFileSizeHigh = static_cast<DWORD>(file.size >> 32);
    descriptor.nFileSizeLow = static_cast<DWORD>(file.size);
    return descriptor;
}

}

std::filesystem::path path_of_guest_name(std::string_view name)
{
    std::filesystem::path path;
    // The drive is cut before the other tests, so "C:.." is dropped as "..". Parts are dropped,
    // not resolved: "C:\a\..\b.txt" gives "a/b.txt".
    for (std::string part : split(replace_all(std::string(name), "/", "\\"), "\\")) {
        if (part.size() >= 2 && part[1] == ':')
            part.erase(0, 2);
        if (!part.empty() && part != "." && part != "..")
            path /= part;
    }
    return path;
}

std::vector<ClipboardFile> files_to_offer(const std::filesystem::path& path)
{
    // Names start from the parent, so the offered file or folder keeps its own name as the first
    // part.
    std::filesystem::path base = path.parent_path();
    std::vector<ClipboardFile> files{offered(path, base)};
    // The iterator yields a folder before its contents, so a folder stands in the list ahead of
    // what lies in it. Sockets, pipes and devices are left out.
    if (files[0].is_folder)
        for (const auto& entry : std::filesystem::recursive_directory_iterator(path))
            if (entry.is_directory() || entry.is_regular_file())
                files.push_back(offered(entry.path(), base));
    return files;
}

std::vector<std::uint8_t> write_file_list(const std::vector<ClipboardFile>& files)
{
    std::vector<FILEDESCRIPTORW> descriptors;
    std::ranges::transform(files, std::back_inserter(descriptors), descriptor_of);
    BYTE* data = nullptr;
    UINT32 size = 0;
    UINT problem = cliprdr_serialize_file_list_ex(CB_STREAM_FILECLIP_ENABLED | CB_HUGE_FILE_SUPPORT_ENABLED,
                                                  descriptors.data(), static_cast<UINT32>(descriptors.size()),
                                                  &data, &size);
    // Takes the buffer before the check, so it is freed on the throw as well. The return copies
    // the bytes before the owner goes.
    std::unique_ptr<BYTE, Free> owner(data);
    if (problem)
        throw ClipboardException("The list of files does not fit on the clipboard");
    return {data, data + size};
}

std::vector<ClipboardFile> read_file_list(std::span<const std::uint8_t> list)
{
    FILEDESCRIPTORW* descriptors = nullptr;
    UINT32 count = 0;
    UINT problem =
        cliprdr_parse_file_list(list.data(), static_cast<UINT32>(list.size()), &descriptors, &count);
    std::unique_ptr<FILEDESCRIPTORW, Free> owner(descriptors);
    if (problem)
        throw ClipboardException("The remote desktop sent a damaged list of files");
    std::vector<ClipboardFile> files;
    for (const FILEDESCRIPTORW& descriptor : std::span(descriptors, count)) {
        // A name that fills the array without a zero ends at the array's end.
        auto* end = std::ranges::find(descriptor.cFileName, 0);
        std::string name = from_utf16(std::u16string(std::begin(descriptor.cFileName), end));
        files.push_back({
            .path = path_of_guest_name(name),
            .guest_name = name,
            .is_folder = (descriptor.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) != 0,
            .size = std::uint64_t{descriptor.nFileSizeHigh} << 32 | descriptor.nFileSizeLow,
        });
        // A name like ".." leaves an empty path, which would mean the receiving folder itself. One
        // such entry rejects the whole list.
        if (files.back().path.empty())
            throw ClipboardException(
                fmt::format("The remote desktop offers a file without a name: '{}'", name));
    }
    return files;
}

}
