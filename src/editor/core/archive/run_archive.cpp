/*
 * Writes a run into one ZIP file and reads it back: blocks, log, states, properties and reports as
 * texts, screenshots as PNG files. Loading goes in fixed steps, as the states can be set only on
 * blocks that were already read, and the flag for unknown data is gathered from the properties and
 * then the states. A second part finds a free file name for a new archive and holds a lock on it.
 */
#include "editor/core/archive/run_archive.h"

#include "editor/core/blocks/families.h"
#include "tarvik/base/content_limit.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/base/version.h"
#include "tarvik/logging/zip_archive.h"
#include "tarvik/logging/zip_reader.h"
#include "tarvik/record/json.h"

#include <algorithm>
#include <map>

namespace tarvik::editor {

namespace {

using logging::ZipArchive, logging::ZipReader;

constexpr const char* ACTIONS = "actions.json";
constexpr const char* LOG = "log.json";
constexpr const char* STATE = "state.json";
constexpr const char* PROPERTIES = "properties.json";
constexpr const char* REPORT_HTML = "report.html";
constexpr const char* REPORT_TEXT = "report.txt";
constexpr const char* LOG_IMAGES_ZIP_DIR = "log_images/";

// Missing parts stay 0 and parts after the fourth are dropped: "1.0.0" gives {1, 0, 0, 0}. A part
// that does not begin with a number makes stoi throw.
std::array<int, 4> this_version() // {1, 0, 0, 0}
{
    std::array<int, 4> numbers{};
    const std::vector<std::string> parts = split(VERSION, ".");
    for (std::size_t i = 0; i < std::min(parts.size(), numbers.size()); ++i)
        numbers[i] = std::stoi(parts[i]);
    return numbers;
}

// The tree has to write itself first, as the document is made from what the writer then holds.
template <class Tree>
std::string document_of(const Tree& tree)
{
    StoredWriter writer;
    const Value root = tree.write(writer);
    return writer.document(root);
}

BlockPtr read_blocks(const ZipReader& archive)
{
    const auto text = archive.read(ACTIONS);
    // An archive without actions still gets a root block, so the caller can visit it without a
    // check for null.
    if (!text)
        return Block::create(action_block());
    StoredReader reader(*text);
    return Block::read(reader.root(), reader, false);
}

LogRecordNode read_log(const ZipReader& archive)
{
    const auto text = archive.read(LOG);
    if (!text)
        return {};
    StoredReader reader(*text);
    return LogRecordNode::read(reader.root(), reader);
}

// "log_images/" + key + ".png"
std::string key_of(const std::string& name)
{
    // In "log_images/17.png" the key begins at 11 and the dot is at 13, which leaves "17". The
    // first dot ends the key, so keys must not contain one.
    const std::size_t begin = name.find('/') + 1;
    return name.substr(begin, name.find('.', begin) - begin);
}

void read_pictures(const ZipReader& archive, std::uint64_t size_of_archive, LogImageCollection& images,
                   const LoadProgress& progress)
{
    std::vector<std::string> names = archive.names();
    std::erase_if(names, [](const std::string& name) { return !name.starts_with(LOG_IMAGES_ZIP_DIR); });
    auto report = [&](std::size_t done) {
        if (progress.pictures)
            progress.pictures(done, names.size());
    };
    // Reported before the first picture, so the listener learns the total even when it is 0.
    report(0);
    std::uint64_t bytes = 0;
    for (std::size_t i = 0; i < names.size(); ++i) {
        std::string picture = archive.read(names[i]).value_or("");
        bytes += picture.size();
        // The sum of all unpacked pictures is held against the size of the archive after each one,
        // so an archive that unpacks to far too much is given up early and not only at the end.
        if (!ContentLimit::allows(bytes, size_of_archive))
            throw OSError(std::string("The pictures of the run cannot be read: ") + ContentLimit::REASON);
        // Kept as the bytes of the file, not decoded.
        images.add_file(key_of(names[i]), std::move(picture));
        report(i + 1);
    }
}

}

// Appends, and so may be called for several roots one after another.
void ScenarioRunStorage::add_state(Block& root)
{
    root.visit([&](Block& block) { actions_state.emplace_back(block.unique_id(), block.state()); });
}

void ScenarioRunStorage::save_as_zip(const std::filesystem::path& file)
{
    // Set before the properties become text below, so the file names the version that saves it,
    // not one that was loaded.
    properties.editor_version = VERSION;
    properties.editor_version_tuple = this_version();
    std::vector<ValueEntry> states;
    for (const auto& [id, state] : actions_state)
        states.emplace_back(id, enum_value(state));
    // All texts are made before the archive is begun, so an error in making one leaves no
    // half-written archive. root_action must not be null here.
    const std::vector<std::pair<const char*, std::string>> texts{
        {ACTIONS, document_of(*root_action)},
        {LOG, document_of(log_data->root)},
        {STATE, to_json(ValueMap(std::move(states)))},
        {PROPERTIES, to_json(properties)},
        {REPORT_HTML, report_html},
        {REPORT_TEXT, report_plain_text}};

    ZipArchive archive(file);
    for (const auto& [name, text] : texts)
        if (!text.empty())
            archive.add_content(text, name, ZipArchive::Method::compress);
    // PNG data is already compressed, so it is only stored.
    for (const std::string& key : log_data->images.keys())
        archive.add_content(log_data->images.file(key), LOG_IMAGES_ZIP_DIR + key + ".png",
                            ZipArchive::Method::store);
    archive.finish();
}

ScenarioRunStorage ScenarioRunStorage::load_from_zip(const std::filesystem::path& file,
                                                     const LoadProgress& progress)
{
    const ZipReader archive(file);
    ScenarioRunStorage storage;
    // Each phase is announced before its work, so a listener that throws stops the loading there.
    auto begin = [&](const char* phase) {
        if (progress.phase)
            progress.phase(phase);
    };
    begin("Loading actions");
    storage.root_action = read_blocks(archive);
    begin("Loading log records");
    storage.log_data->root = read_log(archive);
    begin("Loading run state");
    if (auto text = archive.read(PROPERTIES))
        storage.properties =
            properties_from(parse_json(*text, PROPERTIES), &storage.contains_unrecognized_data);
    // Without this entry "{}" stands for no states at all, and the blocks stay as they were read.
    const Value stored_states = parse_json(archive.read(STATE).value_or("{}"), STATE);
    for (const auto& [id, number] : stored_states.as_map())
        storage.actions_state.emplace_back(id.as_text(), execute_state_from(number));
    const std::map<std::string, ExecuteState> states(storage.actions_state.begin(),
                                                     storage.actions_state.end());
    // Blocks are found by their unique id; those without a stored state keep theirs.
    storage.root_action->visit([&](Block& block) {
        if (auto state = states.find(block.unique_id()); state != states.end())
            block.set_state(state->second);
    });
    // Adds to what the properties have set above, so an unknown state cannot hide an unknown
    // status, nor the reverse.
    storage.contains_unrecognized_data |=
        std::ranges::any_of(states, [](const auto& entry) { return entry.second == ExecuteState::UNKNOWN; });
    storage.report_html = archive.read(REPORT_HTML).value_or("");
    storage.report_plain_text = archive.read(REPORT_TEXT).value_or("");
    begin("Loading screenshots");
    read_pictures(archive, std::filesystem::file_size(file), storage.log_data->images, progress);
    return storage;
}

// Reads one entry and leaves blocks, log and pictures alone. If it is missing, the result has the
// defaults, among them the status SUCCESS.
ScenarioRunProperties ScenarioRunStorage::load_properties(const std::filesystem::path& file)
{
    auto text = ZipReader(file).read(PROPERTIES);
    return text ? properties_from(parse_json(*text, PROPERTIES)) : ScenarioRunProperties();
}

PlaceOfArchive::PlaceOfArchive(const std::filesystem::path& folder, const std::string& name)
{
    // Tries "run.zip", "run_2.zip", "run_3.zip" and so on. Replacing the lock frees that of the
    // name given up before.
    for (int number = 1;; ++number) {
        file = folder / (name + (number == 1 ? "" : "_" + std::to_string(number)) + ".zip");
        lock = std::make_unique<QLockFile>(QString::fromStdString(file.string() + ".lock"));
        lock->setStaleLockTime(0); // it counts as long as its editor runs
        // Only a lock held by someone else makes a name taken. Other errors, such as a folder that
        // cannot be written, would come back for each number and the loop would never end.
        const bool is_taken = !lock->tryLock() && lock->error() == QLockFile::LockFailedError;
        // Asked after locking: the other way round, two editors could both see the name free and
        // choose it.
        if (!is_taken && !std::filesystem::exists(file))
            return;
    }
}

}
