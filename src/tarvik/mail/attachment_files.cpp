#include "tarvik/mail/attachment_files.h"

#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <map>
#include <sstream>

namespace tarvik {

namespace {

constexpr std::size_t LONGEST_NAME = 200; // bytes; systems allow 255, and a number may follow

std::map<std::string, std::string> read_extensions()
{
    std::map<std::string, std::string> extensions{
        {"application/pdf", ".pdf"}, {"application/zip", ".zip"},   {"image/jpeg", ".jpg"},
        {"image/png", ".png"},       {"message/rfc822", ".eml"},    {"text/csv", ".csv"},
        {"text/html", ".html"},      {"text/plain", ".txt"},        {"text/xml", ".xml"},
        {"application/xml", ".xml"}, {"application/json", ".json"},
    };
    std::ifstream table("/etc/mime.types"); // type, then its extensions
    for (std::string line; std::getline(table, line);) {
        std::istringstream words(line);
        std::string type, extension;
        if (words >> type >> extension && type[0] != '#')
            extensions.emplace(type, "." + extension);
    }
    return extensions;
}

std::string file_name(const EmailAttachment& attachment)
{
    std::string name = attachment.filename.substr(attachment.filename.rfind('/') + 1);
    std::erase_if(name, [](unsigned char c) { return c < ' '; });
    if (name.empty() || name == "." || name == "..")
        return uuid4() + usual_extension(attachment.content_type);
    return name;
}

// Remembers the numbers that names have got, or a mail with thousands of one name would take minutes.
using Numbers = std::map<std::string, int>;

std::filesystem::path free_path(const std::filesystem::path& folder, const std::filesystem::path& name,
                                Numbers& numbers)
{
    std::string stem = name.stem(), extension = ascii_lower(name.extension());
    extension.resize(std::min(extension.size(), LONGEST_NAME));
    stem = valid_utf8(stem.substr(0, LONGEST_NAME - std::min(extension.size(), LONGEST_NAME - 1)));
    std::filesystem::path path;
    do {
        const int number = numbers[stem + extension]++;
        path = folder / (number == 0 ? stem + extension : fmt::format("{}_{}{}", stem, number, extension));
    } while (exists(path));
    return path;
}

}

std::string usual_extension(const std::string& content_type)
{
    static const std::map<std::string, std::string> EXTENSIONS = read_extensions();
    auto found = EXTENSIONS.find(content_type);
    return found == EXTENSIONS.end() ? ".bin" : found->second;
}

std::vector<std::filesystem::path> save_attachments(const Attachments& attachments,
                                                    const std::filesystem::path& folder)
{
    std::vector<std::filesystem::path> files;
    Numbers numbers;
    for (const auto& attachment : attachments) {
        std::filesystem::path path = free_path(folder, file_name(*attachment), numbers);
        write_file(path,
                   {reinterpret_cast<const char*>(attachment->payload.data()), attachment->payload.size()},
                   FileAccess::everyone, FileSync::later);
        files.push_back(std::move(path));
    }
    return files;
}

}
