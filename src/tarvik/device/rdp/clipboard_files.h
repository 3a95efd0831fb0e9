#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Files on the clipboard, as Windows lists them.
namespace tarvik {

constexpr std::string_view FILE_LIST_FORMAT = "FileGroupDescriptorW";

struct ClipboardFile
{
    std::filesystem::path path; // of a guest's file: below the folder that receives it
    std::string guest_name;     // "folder\file.txt"
    bool is_folder = false;
    std::uint64_t size = 0;
};

// Drops what would lead out of the folder that receives it: roots, drives, "..". Empty when nothing is left.
std::filesystem::path path_of_guest_name(std::string_view name);

// The file, or the folder with everything in it.
std::vector<ClipboardFile> files_to_offer(const std::filesystem::path& path);

std::vector<std::uint8_t> write_file_list(const std::vector<ClipboardFile>& files);
std::vector<ClipboardFile> read_file_list(std::span<const std::uint8_t> list); // throws ClipboardException

}
