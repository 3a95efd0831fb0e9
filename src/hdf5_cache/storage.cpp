/*
 * Remembers the boxes of searches in an HDF5 file, with a group for each image hash and in it a
 * list of JSON texts for each identifier. The work on the file runs through guarded, which retries
 * while it is locked, rebuilds it when it is damaged, and otherwise logs the trouble and lets the
 * robot go on. A save or a hit sets the lifetime of a group to its maximum, a close takes one off,
 * and a group that has none left is removed. Some closes also repack the file, since removal alone
 * does not make it smaller.
 */
#include "hdf5.h"

#include "tarvik/base/private_folder.h"
#include "tarvik/base/retry.h"
#include "tarvik/cache/hdf5_cache.h"
#include "tarvik/config/disk_size.h"
#include "tarvik/constants/services.h"
#include "tarvik/record/record.h"

#include <atomic>
#include <fmt/format.h>
#include <mutex>
#include <set>
#include <unordered_set>

namespace tarvik {

namespace {

using Access = FileUpdate::Access;
using Boxes = std::vector<BoundBox>;
using Constants = HDF5CacheServiceConstants;

// Another robot holds the file for a moment only.
const RetryPolicy WHILE_LOCKED{
    .attempts = 20,
    .wait = [](int) { return 0.01; },
    .again = [](const std::exception& error) { return dynamic_cast<const FileLocked*>(&error) != nullptr; }};

// Keeps the first of equal boxes and the order of the rest: A, B, A becomes A, B.
Boxes without_duplicates(const Boxes& boxes)
{
    Boxes different;
    std::unordered_set<BoundBox> seen;
    for (const BoundBox& box : boxes)
        if (seen.insert(box).second)
            different.push_back(box);
    return different;
}

// With the notes of the search, which a box leaves out of its usual form.
std::string to_text(const BoundBox& box)
{
    if (box.extra_data.empty())
        return to_json(box);
    // The map is the usual JSON form, to which the notes are added under their own key before it
    // becomes text.
    ValueMap fields = to_value(box, {.json = true}).as_map();
    fields.set("extra_data", box.extra_data);
    return to_json(fields);
}

std::vector<std::string> to_texts(const Boxes& boxes)
{
    std::vector<std::string> texts;
    std::ranges::transform(boxes, std::back_inserter(texts), to_text);
    return texts;
}

// The reverse of to_texts. One text that cannot be parsed throws and so spoils the whole list;
// find then forgets that entry.
Boxes from_texts(const std::vector<std::string>& texts)
{
    Boxes boxes;
    for (const std::string& text : texts)
        boxes.push_back(from_json<BoundBox>(text));
    return boxes;
}

// Replaces whatever is at the path. The version and the repack counter are written before `fill`
// runs, so `fill` may overwrite them, as repack does with the version.
void create_file(const std::filesystem::path& path, const std::function<void(hid_t)>& fill = {})
{
    use_hdf5(path, Access::replace, [&](hid_t file) {
        write_text(file, Constants::CACHE_VERSION_KEY, std::string(Constants::CACHE_VERSION_VALUE));
        write_number(file, Constants::REPACK_LIFETIME_KEY, Constants::REPACK_LIFETIME_MAX);
        if (fill)
            fill(file);
    });
}

// Has the signature that change_group expects, so find can pass it directly.
void reset_lifetime(hid_t group)
{
    write_number(group, Constants::GROUP_LIFETIME_KEY, Constants::GROUP_LIFETIME_MAX);
}

void copy_group(hid_t from, hid_t to)
{
    // The lifetime moves along unchanged, so a repack does not make old screens young again. A
    // missing one becomes 0, and the next close removes the group unless it is used before.
    write_number(to, Constants::GROUP_LIFETIME_KEY,
                 read_number(from, Constants::GROUP_LIFETIME_KEY).value_or(0));
    for (const std::string& search : member_names(from))
        write_texts(to, search, read_texts(from, search));
}

// Screens that were not used for too long go. Their names come back.
std::vector<std::string> age_groups(hid_t file)
{
    std::vector<std::string> removed;
    for (const std::string& name : member_names(file)) {
        Hdf5Object group = open_group(file, name);
        // A lifetime of 2 becomes 1, then 0, and the third close without use removes the group. A
        // group without a lifetime goes at once.
        auto lifetime = read_number(group, Constants::GROUP_LIFETIME_KEY).value_or(0);
        if (lifetime < 1)
            removed.push_back(name);
        else
            write_number(group, Constants::GROUP_LIFETIME_KEY, lifetime - 1);
    }
    // Removed only after the loop, when no handle to a group is open any more.
    for (const std::string& name : removed)
        remove_member(file, name);
    return removed;
}

// Holds the path but no open file: each operation opens it through use_hdf5 with the access it
// needs.
class HDF5CacheStorageService final : public BaseStorageService
{
public:
    HDF5CacheStorageService(const std::string& robot_id, const std::filesystem::path& cache_path,
                            std::shared_ptr<MetricsStorage> metrics);

    std::optional<Boxes> find(const HDF5CacheContextData& data) override;
    void save(const HDF5CacheContextData& data, const Boxes& boxes) override;
    void close() override;
    const std::filesystem::path& cache_path() const override { return path_; }

private:
    // Runs what works on the file. False when it could not be done, which is logged.
    bool guarded(std::string_view name, const std::function<void()>& operation);
    bool is_news(const std::string& problem);
    void create();
    void rebuild();
    void start_anew_when_full();
    void check_version();
    bool change_group(std::string_view name, const std::string& group,
                      const std::function<void(hid_t)>& change);
    void repack();

    const std::filesystem::path path_;
    const std::shared_ptr<MetricsStorage> metrics_;
    // Once false it stays so, and guarded then returns before touching the file.
    std::atomic<bool> has_file_ = true; // false = none can be made, the robot works without
    // Guards only problems_.
    std::mutex mutex_;
    std::set<std::string> problems_; // that were logged
};

// The path is made absolute, so a later change of the working directory does not lead to another
// file. Without metrics the service counts into its own, which spares the other methods a null
// check.
HDF5CacheStorageService::HDF5CacheStorageService(const std::string& robot_id,
                                                 const std::filesystem::path& cache_path,
                                                 std::shared_ptr<MetricsStorage> metrics)
    : BaseStorageService("cache", robot_id), path_(std::filesystem::absolute(cache_path)),
      metrics_(metrics ? std::move(metrics) : std::make_shared<MetricsStorage>())
{
    // A folder is a mistake in the configuration and goes to the caller as an exception, unlike
    // trouble with the file itself.
    if (std::filesystem::is_directory(path_))
        throw FileNotFoundError("Input cache-path is not a file: " + path_.string());
    if (std::filesystem::exists(path_))
        guarded("_validate_cache_version", [&] { check_version(); });
    else
        create();
    logger().debug("initialized");
}

std::optional<Boxes> HDF5CacheStorageService::find(const HDF5CacheContextData& data)
{
    logger().debug("Searching in cache using " + printed(data));
    std::optional<std::vector<std::string>> texts;
    std::int64_t lifetime = 0;
    // Moves on with the lookup, so the message at the end names the level at which it stopped.
    const char* missing = "Image not in cache";
    auto look_up = [&](hid_t file) {
        if (!has_member(file, data.image_hash))
            return;
        missing = "Dataset not in cache";
        Hdf5Object group = open_group(file, data.image_hash);
        if (!has_member(group, data.identifier_b64))
            return;
        texts = read_texts(group, data.identifier_b64);
        lifetime = read_number(group, Constants::GROUP_LIFETIME_KEY).value_or(0);
    };
    // When the file could not be used, neither a hit nor a miss is counted.
    if (!guarded("find", [&] { use_hdf5(path_, Access::read, look_up); }))
        return {};
    try {
        if (texts) {
            // Parsed outside guarded, so an unreadable text costs only this entry, which the
            // handler below removes.
            Boxes boxes = from_texts(*texts);
            ++metrics_->cache_found;
            logger().debug("Found in cache");
            // Opens the file for writing only when the lifetime has gone down. Repeated hits on a
            // fresh screen just read. The result is ignored, because the boxes are good even if
            // the reset fails.
            if (lifetime < Constants::GROUP_LIFETIME_MAX)
                change_group("reset_lifetime", data.image_hash, reset_lifetime);
            return boxes;
        }
    } catch (const Error& error) {
        missing = "The stored boxes cannot be read and are forgotten";
        logger().exception(missing, error);
        // If the group itself has gone meanwhile, change_group makes an empty one. It has no
        // lifetime, so the next close removes it.
        change_group("find", data.image_hash, [&](hid_t group) {
            if (has_member(group, data.identifier_b64)) // another process may have been faster
                remove_member(group, data.identifier_b64);
        });
    }
    logger().debug(missing);
    ++metrics_->cache_miss;
    return {};
}

void HDF5CacheStorageService::save(const HDF5CacheContextData& data, const Boxes& boxes)
{
    logger().debug("Saving into cache: " + printed(data));
    // Has its own guard and comes first, so that the new entry lands in the fresh file instead of
    // being wiped with the old one.
    guarded("save", [&] { start_anew_when_full(); });
    Boxes different = without_duplicates(boxes);
    logger().debug("Deduplicated boxes to save: ", {.data = different});
    // Stays true when the file could not be opened, so that a failure is not reported as an
    // existing entry; `done` tells of the failure.
    bool is_new = true;
    bool done = change_group("save", data.image_hash, [&](hid_t group) {
        // Looked up in the same opening of the file that writes. An existing entry is left as it
        // is, and its lifetime is not reset either.
        is_new = !has_member(group, data.identifier_b64);
        if (!is_new)
            return;
        // An empty list is passed on like any other, so a search that found nothing is stored too.
        write_texts(group, data.identifier_b64, to_texts(different));
        reset_lifetime(group);
    });
    if (!is_new)
        logger().warning("Saving new box-records into already existing dataset is forbidden. Saving process "
                         "will be skipped.");
    else if (done) {
        ++metrics_->cache_save;
        logger().debug("Saved to cache");
    }
}

void HDF5CacheStorageService::close()
{
    if (!std::filesystem::exists(path_))
        return;
    logger().debug("Reducing cache records lifetime");
    // Filled inside the operation but logged after it, when the work on the file is done.
    std::vector<std::string> removed;
    std::int64_t until_repack = 0;
    auto age = [&](hid_t file) {
        removed = age_groups(file);
        // Holds the value before the subtraction. A counter of 2 is read as 2, 1 and 0 by three
        // closes, and the third one repacks. If that fails, the counter is already negative and
        // the next close tries again.
        until_repack = read_number(file, Constants::REPACK_LIFETIME_KEY).value_or(0);
        write_number(file, Constants::REPACK_LIFETIME_KEY, until_repack - 1);
    };
    if (!guarded("close", [&] { use_hdf5(path_, Access::write, age); }))
        return;
    for (const std::string& group : removed)
        logger().debug("Removed '" + group + "'");
    logger().debug("Cache records lifetime reduced");
    // Runs as an operation of its own, after use_hdf5 has finished with the file that is about to
    // be replaced.
    if (until_repack < 1)
        guarded("close", [&] { repack(); });
}

// The operation can run up to 20 times while the file is locked, so it must bear being started
// over.
bool HDF5CacheStorageService::guarded(std::string_view name, const std::function<void()>& operation)
{
    if (!has_file_)
        return false;
    try {
        retry(WHILE_LOCKED, operation);
        return true;
    } catch (const FileLocked& error) {
        // Reached when the attempts are used up. The file is in use rather than damaged, so it is
        // not rebuilt.
        logger().exception(fmt::format("Cache is locked. Skipping cache operation - {}", name), error);
    } catch (const std::exception& error) {
        if (dynamic_cast<const DamagedFile*>(&error) || dynamic_cast<const FileNotFoundError*>(&error)) {
            logger().exception(fmt::format("Cache file is corrupted. Rebuilding cache - {}", name), error);
            // The failed operation is not repeated: it returns false, and the new file serves the
            // calls that follow.
            rebuild();
        } else if (is_news(error.what()))
            logger().exception(fmt::format("Cache cannot be used. Skipping cache operation - {}", name),
                               error);
    }
    return false;
}

// A full disk would otherwise be told with every search.
bool HDF5CacheStorageService::is_news(const std::string& problem)
{
    std::scoped_lock lock(mutex_);
    // The text of the error is the key, so the same problem is logged once even if different
    // operations meet it.
    return problems_.insert(problem).second;
}

void HDF5CacheStorageService::create()
{
    try {
        create_private_folder(path_.parent_path());
        create_file(path_);
    } catch (const FileLocked&) {
        // Another process is creating it.
    } catch (const std::exception& error) {
        // Turns the cache off for the life of this service instead of failing its construction.
        has_file_ = false;
        logger().warning(
            fmt::format("Searches are not remembered, since the cache file cannot be created. Choose "
                        "another folder in the section cache of the configuration. ({})",
                        error.what()));
    }
}

void HDF5CacheStorageService::rebuild()
{
    try {
        create_private_folder(path_.parent_path());
        // All entries are lost here; the new file starts with only the version and the repack
        // counter.
        create_file(path_);
        logger().warning("Corrupted cache file was rebuilt");
    } catch (const std::exception& error) {
        has_file_ = false;
        logger().exception("Failed to rebuild corrupted cache", error);
    }
}

// Only closes make the screens of former times old, and a robot that works for weeks never closes.
void HDF5CacheStorageService::start_anew_when_full()
{
    constexpr std::uintmax_t MAX_SIZE = 1'000'000'000; // some ten thousand screens
    std::error_code missing;
    std::uintmax_t size = std::filesystem::file_size(path_, missing);
    // With an error code file_size does not throw, so a missing file simply ends here. Exactly
    // 1,000,000,000 bytes are still allowed.
    if (missing || size <= MAX_SIZE)
        return;
    create_file(path_);
    logger().info("The cache file has reached " + format_byte_size(static_cast<std::int64_t>(size)) +
                  " and starts anew");
}

void HDF5CacheStorageService::check_version()
{
    std::optional<std::string> version;
    use_hdf5(path_, Access::read,
             [&](hid_t file) { version = read_text(file, Constants::CACHE_VERSION_KEY); });
    // Remembered before the version is filled in from the name, so that a matching version found
    // only in the name is then written into the file.
    bool is_written = version.has_value();
    if (!version) {
        std::string name = path_.filename().string();
        // For example, cache_v7.h5 loses everything up to the last underscore and then everything
        // from the first dot, which leaves v7. Without an underscore rfind gives npos, npos + 1 is
        // 0, and nothing is erased.
        name.erase(0, name.rfind('_') + 1);
        version = name.substr(0, name.find('.'));
    }
    // Another version only brings a warning; the file stays in use as it is.
    if (*version != Constants::CACHE_VERSION_VALUE)
        logger().warning(
            fmt::format("Invalid version of cache detected! Cache may not work correctly! Expected "
                        "'{}', got '{}'",
                        Constants::CACHE_VERSION_VALUE, *version));
    else if (!is_written)
        use_hdf5(path_, Access::write,
                 [&](hid_t file) { write_text(file, Constants::CACHE_VERSION_KEY, *version); });
}

bool HDF5CacheStorageService::change_group(std::string_view name, const std::string& group,
                                           const std::function<void(hid_t)>& change)
{
    return guarded(name, [&] {
        use_hdf5(path_, Access::write, [&](hid_t file) {
            // The handle is a temporary that lives until `change` returns, so `change` must not
            // keep it.
            change(has_member(file, group) ? open_group(file, group) : create_group(file, group));
        });
    });
}

// Deleting does not shrink an HDF5 file, so what is left moves into a new one.
void HDF5CacheStorageService::repack()
{
    logger().debug("Repacking cache");
    // The old file is still being read while its replacement is written under the same path, so
    // Access::replace has to leave the opened one readable until the copy is done.
    use_hdf5(path_, Access::read, [&](hid_t old) {
        create_file(path_, [&](hid_t file) {
            // Takes the place of the version that create_file has just written, so a file of
            // another version keeps saying so. The repack counter is not copied and starts from
            // its maximum.
            if (auto version = read_text(old, Constants::CACHE_VERSION_KEY))
                write_text(file, Constants::CACHE_VERSION_KEY, *version);
            for (const std::string& name : member_names(old))
                copy_group(open_group(old, name), create_group(file, name));
        });
    });
    logger().debug("Repacking finished");
}

}

}

// C linkage gives the function a plain name by which it can be looked up. The service comes back
// through `storage`, which stays untouched if the constructor throws.
extern "C" void tarvik_open_hdf5_storage(const std::string& robot_id, const std::filesystem::path& cache_path,
                                         std::shared_ptr<tarvik::MetricsStorage> metrics,
                                         std::shared_ptr<tarvik::BaseStorageService>& storage)
{
    storage = std::make_shared<tarvik::HDF5CacheStorageService>(robot_id, cache_path, std::move(metrics));
}
