/*
 * Runs a command through the shell and collects its standard output in parts of up to 4096 bytes
 * until it ends.
 */
#pragma once

#include <cstdio>
#include <string>

namespace tarvik {

// What a shell command prints.
inline std::string output_of(const std::string& command)
{
    std::string output;
    FILE* pipe = popen((command + " 2>/dev/null").c_str(), "r");
    char part[4096];
    while (std::size_t size = fread(part, 1, sizeof part, pipe))
        output.append(part, size);
    pclose(pipe);
    return output;
}

}
