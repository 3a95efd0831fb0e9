/*
 * Starts the tarvik-cloud program as a child process and steers it over HTTP. Two pipes tie the
 * processes together: the child's first line of output is its address, and the end of its standard
 * input tells it to finish. The parent therefore holds the writing end of that input for as long
 * as the cloud is to run. Answers and noted requests pass through the paths under /control, where
 * a refusal becomes an exception.
 */
#pragma once

#include "tarvik/base/errors.h"
#include "tarvik/http/http_client.h"
#include "tarvik/record/json.h"

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace tarvik::testing_support {

// Runs the local cloud on a free port while it lives. It ends with the test program, however that ends.
class LocalCloud
{
public:
    static constexpr const char* CLIENT_ID = "tester";
    static constexpr const char* API_KEY = "a key for tests";

    explicit LocalCloud(std::vector<std::string> options = {"--scripted"})
    {
        int input[2], output[2];
        if (pipe(input) != 0 || pipe(output) != 0)
            throw OSError("No pipe to the local cloud");
        // Has to come before the pointers are taken, because inserting moves the strings they
        // would point to.
        options.insert(options.begin(), {program().string(), "--until-stdin-closes"});
        std::vector<char*> arguments;
        for (std::string& option : options)
            arguments.push_back(option.data());
        // execv() finds the end of the arguments by this null.
        arguments.push_back(nullptr);
        child_ = fork();
        if (child_ == 0) {
            dup2(input[0], STDIN_FILENO);
            dup2(output[1], STDOUT_FILENO);
            // The child must not keep input[1]: a pipe ends only when its last writing end is
            // closed, so it would hold its own standard input open. The copies made by dup2()
            // stay.
            for (int end : {input[0], input[1], output[0], output[1]})
                close(end);
            setenv("TARVIK_CLOUD_CLIENT_ID", CLIENT_ID, 1);
            setenv("TARVIK_CLOUD_API_KEY", API_KEY, 1);
            execv(arguments[0], arguments.data());
            // Reached only if execv() failed. _exit() leaves out the exit handlers and buffers
            // that the child inherited from the test program.
            _exit(127);
        }
        close(input[0]);
        // With this end still open here, first_line() would wait forever for a child that died
        // without printing a line.
        close(output[1]);
        input_ = input[1];
        url_ = first_line(output[0]);
        close(output[0]);
        if (url_.empty())
            throw RuntimeError("The local cloud did not start: " + program().string());
    }
    ~LocalCloud() { stop(); }
    LocalCloud(const LocalCloud&) = delete;
    LocalCloud& operator=(const LocalCloud&) = delete;

    std::string url(const std::string& path = {}) const { return url_ + path; }
    int process() const { return child_; }

    // Lays an answer ready: {"path", "status", "headers", "body", "times", "picture"}; see tarvik-cloud
    // --help.
    void answer(const ValueMap& answer) { control("POST", "/control/answers", to_json(Value(answer))); }
    ValueList requests() { return control("GET", "/control/requests").json().as_list(); }
    void clear() { control("DELETE", "/control"); }

    // Closes its standard input and gives its exit code.
    int stop()
    {
        // A second call, such as the destructor's after a test's own, gives the code noted before.
        if (child_ <= 0)
            return exit_code_;
        close(input_);
        int status = 0;
        waitpid(child_, &status, 0);
        child_ = 0;
        // An exit with 3 gives 3; an end by signal 9 gives 128 + 9 = 137, as in a shell.
        return exit_code_ = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
    }

private:
    static std::filesystem::path program()
    {
        // Looks beside the running test program, so the current directory doesn't matter.
        return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "tarvik-cloud";
    }

    static std::string first_line(int from)
    {
        std::string line;
        // Reads single bytes up to the line's end. If the output ends first, what came so far is
        // returned, which is empty for a child that never started.
        for (char letter; read(from, &letter, 1) == 1 && letter != '\n';)
            line += letter;
        return line;
    }

    HttpResponse control(const std::string& method, const std::string& path, const std::string& body = {})
    {
        HttpResponse response = client_.send({.method = method, .url = url(path), .body = body});
        if (!response.ok())
            throw ValueError("The local cloud refused: " + response.body);
        return response;
    }

    HttpClient client_;
    int child_ = 0, input_ = -1, exit_code_ = 0;
    std::string url_;
};

}
