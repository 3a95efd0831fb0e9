#pragma once

#include "editor/core/stored/stored_document.h"
#include "tarvik/logging/image_methods.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

namespace tarvik {
class Screen;
}

namespace tarvik::editor {

// One message that was logged during a run.
struct LogMsg
{
    std::string logger_name, msg, level;
    DateTime time;
    std::string image;                            // its key among the log's pictures, or nothing
    std::vector<logging::ImageMethod> annotation; // what is drawn on that picture
};

#define EDITOR_LOG_NODE_TYPES(X) X(ROOT, "root") X(ACTION, "action") X(ITERATION, "iteration")
TARVIK_TEXT_ENUMERATION(LogNodeType, EDITOR_LOG_NODE_TYPES)

// What was logged while a block ran, or in one pass of a loop, in the order of time.
struct LogRecordNode
{
    using Child = std::variant<LogMsg, std::unique_ptr<LogRecordNode>>;

    LogNodeType type = LogNodeType::ROOT;
    Value idx; // the id of the block, or the number of the pass from 0
    std::vector<Child> children;

    LogRecordNode& add_child(LogNodeType child_type, Value child_idx);
    void visit(const std::function<void(const LogMsg&)>& visitor) const; // every message below it

    Value write(StoredWriter& writer) const;
    static LogRecordNode read(const Value& stored, const StoredReader& reader);
};

// The screenshots of a log, each kept once and as a PNG file: those of a night would fill the memory.
class LogImageCollection
{
public:
    std::string add(const Screen& screen);           // gives its key
    void add_file(std::string key, std::string png); // from an archive

    const std::vector<std::string>& keys() const { return keys_; } // as they came
    const std::string& file(const std::string& key) const;         // throws KeyError
    cv::Mat get(const std::string& key) const;                     // empty when the file holds no picture

private:
    std::vector<std::string> keys_;
    std::map<std::string, std::string> files_;
    std::map<std::string, std::string> keys_of_screens_; // by their fingerprints, which are at hand
};

struct RunLog
{
    LogRecordNode root;
    LogImageCollection images;
};

}
