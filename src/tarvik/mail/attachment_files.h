#pragma once

#include "tarvik/mail/records.h"

#include <filesystem>
#include <string>
#include <vector>

namespace tarvik {

std::string usual_extension(const std::string& content_type); // ".pdf"; ".bin" where none is known

// Writes each attachment into the folder, under its own name as far as that is the name of a file there.
std::vector<std::filesystem::path> save_attachments(const Attachments& attachments,
                                                    const std::filesystem::path& folder);

}
