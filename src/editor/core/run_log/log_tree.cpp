/*
 * Turns the tree of logged messages into stored objects and back, and keeps the pictures that the
 * messages refer to. Writing and reading go down the tree by recursion, and in reading the class
 * of a stored child decides whether it becomes a message or a node. Pictures stay out of the tree:
 * a message holds just the key that LogImageCollection gave out, so a tree is complete only
 * together with its collection.
 */
#include "editor/core/run_log/log_tree.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/image/encoding.h"
#include "tarvik/image/screen.h"
#include "tarvik/record/json.h"
#include "tarvik/record/record.h"

#include <QCryptographicHash>

#include <span>

namespace tarvik::editor {

namespace {

const ClassKey NODE{"tarvik_editor.logging.log_record", "LogRecordNode"};
const ClassKey MESSAGE{"tarvik_editor.logging.log_record", "LogMsg"};
const ClassKey DRAWINGS{"tarvik_editor.logging.log_record", "TarvikMetadataHolder"};

// A drawing that only another version knows cannot be shown, but hides no other.
std::vector<logging::ImageMethod> drawings_from(const Value& holder)
{
    std::vector<logging::ImageMethod> drawings;
    if (!holder["metadata"].is_text())
        return drawings;
    const Value stored = parse_json(holder["metadata"].as_text());
    for (const Value& drawing : stored.as_list()) {
        // Collected afresh for each drawing; in a shared list, one unreadable drawing would make
        // the check below fail for those after it too.
        Problems problems;
        logging::ImageMethod known;
        codec<logging::ImageMethod>().read(drawing, static_cast<void*>(&known), problems);
        if (problems.empty())
            drawings.push_back(std::move(known));
    }
    return drawings;
}

Value write_message(const LogMsg& message, StoredWriter& writer)
{
    return writer.object(MESSAGE, [&] {
        ValueMap metadata;
        Value time = writer.plain(message.time);
        // Without a picture the metadata stays an empty map, and the annotation is not written
        // either.
        if (!message.image.empty()) {
            metadata.set("image", message.image);
            metadata.set("annotation", writer.object(DRAWINGS, [&] {
                const WriteStyle style{.json = true};
                Value drawings = codec<std::vector<logging::ImageMethod>>().write(
                    static_cast<const void*>(&message.annotation), style);
                // The drawings are stored as one JSON text inside the object, which drawings_from
                // parses again.
                return ValueMap{{"metadata", to_json(drawings)}};
            }));
        }
        return ValueMap{{"logger_name", message.logger_name},
                        {"msg", message.msg},
                        {"level", message.level},
                        {"time", std::move(time)},
                        {"metadata", std::move(metadata)}};
    });
}

LogMsg read_message(const Value& stored, const StoredReader& reader)
{
    const Value time = reader.plain(stored["time"]);
    // Nothing here catches this, so one message without a proper time ends the reading of the
    // whole tree.
    if (!time.is(Value::Kind::date_time))
        throw ValueError("A message of the log has no time.");
    const Value& metadata = stored["metadata"];
    return {.logger_name = stored["logger_name"].as_text(),
            .msg = stored["msg"].is_text() ? stored["msg"].as_text() : printed(stored["msg"]),
            .level = stored["level"].as_text(),
            .time = *time.get_if<DateTime>(),
            .image = metadata["image"].is_text() ? metadata["image"].as_text() : std::string(),
            .annotation = drawings_from(metadata["annotation"])};
}

// Of the pixels alone, row by row.
std::string key_of(const cv::Mat& image)
{
    // A matrix may have unused bytes between its rows, so just the used ones are hashed: 300 for a
    // row of 100 pixels with 3 bytes each. Width and height do not go into the hash, so 2 x 3 and
    // 3 x 2 pixels with the same bytes get the same one, and add has to tell them apart.
    QCryptographicHash hash(QCryptographicHash::Sha512);
    for (int row = 0; row < image.rows; ++row)
        hash.addData({reinterpret_cast<const char*>(image.ptr(row)),
                      static_cast<qsizetype>(image.elemSize() * static_cast<std::size_t>(image.cols))});
    // The 64 bytes become 86 characters, with "-" and "_" in place of "+" and "/", so that a key
    // contains no path separator.
    return hash.result()
        .toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals)
        .toStdString();
}

}

// The child lives on the heap, so the returned reference stays valid when the list of children
// grows. RunLogRecorder keeps pointers to such nodes while it adds others.
LogRecordNode& LogRecordNode::add_child(LogNodeType child_type, Value child_idx)
{
    auto child = std::make_unique<LogRecordNode>();
    child->type = child_type;
    child->idx = std::move(child_idx);
    return *std::get<1>(children.emplace_back(std::move(child)));
}

// Goes depth first: the messages of a nested node come between those logged before and after it.
void LogRecordNode::visit(const std::function<void(const LogMsg&)>& visitor) const
{
    for (const Child& child : children)
        if (auto* message = std::get_if<LogMsg>(&child))
            visitor(*message);
        else
            std::get<1>(child)->visit(visitor);
}

Value LogRecordNode::write(StoredWriter& writer) const
{
    return writer.object(NODE, [&] {
        ValueList written;
        for (const Child& child : children)
            written.push_back(std::holds_alternative<LogMsg>(child)
                                  ? write_message(std::get<LogMsg>(child), writer)
                                  : std::get<1>(child)->write(writer));
        return ValueMap{{"idx", idx}, {"type_", enum_text(type)}, {"children", std::move(written)}};
    });
}

LogRecordNode LogRecordNode::read(const Value& stored, const StoredReader& reader)
{
    LogRecordNode node{.type = enum_from<LogNodeType>(stored["type_"]), .idx = stored["idx"]};
    for (const Value& child : stored["children"].as_list()) {
        // The name is enough: the module it stands in may move.
        const auto key = reader.class_of(child);
        if (key && key->name == MESSAGE.name)
            node.children.emplace_back(read_message(child, reader));
        else if (key && key->name == NODE.name)
            node.children.emplace_back(std::make_unique<LogRecordNode>(read(child, reader)));
        else
            throw ValueError("The log holds something that is no message: " + printed(child["__class__"]));
    }
    return node;
}

// A screen that was added before is recognised by its fingerprint, which saves hashing its pixels
// and encoding the PNG again. Otherwise the key comes from the pixels.
std::string LogImageCollection::add(const Screen& screen)
{
    if (auto known = keys_of_screens_.find(screen.sha1()); known != keys_of_screens_.end())
        return known->second;
    const std::string hash = key_of(screen.image());
    std::string key = hash;
    // The first clash gives the hash with "_0", the next one "_1", until a key is free.
    for (int counter = 0; files_.contains(key); ++counter) // the same pixels in rows of another length
        key = hash + "_" + std::to_string(counter);
    const std::vector<std::uint8_t> png = encode_png(screen.image());
    add_file(key, std::string(png.begin(), png.end()));
    // Remembered under the fingerprint, so that the next call with this screen returns at the top.
    return keys_of_screens_[screen.sha1()] = key;
}

void LogImageCollection::add_file(std::string key, std::string png)
{
    // A known key gets the new file but keeps its place in keys_, so that no key is listed twice.
    // The map copies the key here, which is why it can still be moved below.
    if (files_.insert_or_assign(key, std::move(png)).second)
        keys_.push_back(std::move(key));
}

const std::string& LogImageCollection::file(const std::string& key) const
{
    auto found = files_.find(key);
    if (found == files_.end())
        throw KeyError("The log has no picture '" + key + "'.");
    return found->second;
}

// Decodes the PNG again at each call, as no decoded picture is kept. An unknown key throws from
// file.
cv::Mat LogImageCollection::get(const std::string& key) const
{
    const std::string& png = file(key);
    return decode_image({reinterpret_cast<const std::uint8_t*>(png.data()), png.size()});
}

}
