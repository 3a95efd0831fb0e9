#pragma once

#include "cli/web/element.h"
#include "tarvik/base/errors.h"
#include "tarvik/run/temporary_file_storage.h"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <opencv2/core/mat.hpp>

// Web applications for people on this machine.
namespace tarvik::cli::web {

// Something that the user can mend. The page shows it, and keeps what it had.
TARVIK_ERROR(UserError, public virtual RuntimeError);

// Files that the browser may fetch, each by an address that nobody can guess.
class SharedFiles
{
public:
    Value share(const std::filesystem::path& file); // for a result of files or pictures
    std::optional<std::filesystem::path> find(const std::string& key) const;

private:
    mutable std::mutex mutex_;
    std::map<std::string, std::filesystem::path> files_;
};

// One press of a button: what stood in the elements, and what is to stand there.
class Request
{
public:
    Request(SharedFiles& shared, std::filesystem::path results)
        : shared_(shared), results_(std::move(results))
    {
    }

    std::string text(const std::string& id) const;
    bool flag(const std::string& id) const { return text(id) == "true"; }
    ValueList rows(const std::string& id) const; // of an editable table
    std::vector<std::filesystem::path> files(const std::string& id) const;
    std::optional<std::filesystem::path> file(const std::string& id) const;

    void set(const std::string& id, Value value) { outputs[id] = std::move(value); }
    void set_table(const std::string& id, const std::vector<std::string>& columns, ValueList rows);
    void set_files(const std::string& id, const std::vector<std::filesystem::path>& files);
    void set_pictures(const std::string& id, const std::vector<cv::Mat>& pictures);
    void notice(const std::string& text) { notices.push_back(text); }

    const std::filesystem::path& results() const { return results_; } // a folder for what is made here

    std::map<std::string, std::string> values;                         // by the ids of the elements
    std::map<std::string, std::vector<std::filesystem::path>> uploads; // the same
    ValueMap outputs;
    ValueList notices;

private:
    SharedFiles& shared_;
    const std::filesystem::path results_;
};
using Action = std::function<void(Request&)>;

struct Application
{
    std::string title;
    Elements page;
    std::map<std::string, Action> actions; // each carries out one request at a time
};

// Until the user stops it. Answers only pages of its own.
void serve(const Application& application, const std::string& host, int port);

}
