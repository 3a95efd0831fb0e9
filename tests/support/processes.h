/*
 * Helpers that look at processes from outside: one collects a shell command's output without its
 * error messages, the other asks /proc about a process.
 */
#pragma once

#include <cstdio>
#include <fstream>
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
    // Waits for the command to end; its exit code is not passed on.
    pclose(pipe);
    return output;
}

inline bool is_alive(int process)
{
    std::ifstream file("/proc/" + std::to_string(process) + "/stat");
    std::string number, name, state;
    // Without such a process the file can't be read, which gives false. A zombie (Z) has ended and
    // only waits to be collected, so it counts as dead.
    return file >> number >> name >> state && state != "Z";
}

}
