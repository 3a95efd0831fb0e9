#include "tarvik/cache/hdf5_cache.h"

#include "tarvik/base/resources.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/services.h"

#include <dlfcn.h>
#include <fmt/format.h>

namespace tarvik {

namespace {

using Constants = HDF5CacheServiceConstants;

Hdf5CacheModuleEntry load_module()
{
    void* module = dlopen((library_folder() / HDF5_CACHE_MODULE).c_str(), RTLD_NOW | RTLD_LOCAL);
    void* entry = module ? dlsym(module, HDF5_CACHE_MODULE_ENTRY) : nullptr;
    if (!entry)
        throw ImportError(std::string("The module of the search cache cannot be loaded; reinstall tarvik, or "
                                      "switch the cache off (enabled: false in the section cache). ") +
                          dlerror());
    return reinterpret_cast<Hdf5CacheModuleEntry>(entry);
}

std::filesystem::path file_in(const std::filesystem::path& folder)
{
    if (std::filesystem::exists(folder) && !std::filesystem::is_directory(folder))
        throw NotADirectoryError(fmt::format("The cache folder '{}' is a file. Choose another one in the "
                                             "section cache of the configuration.",
                                             folder.string()));
    return folder / fmt::format("tarvik-core_cache_{}.hdf5", Constants::CACHE_VERSION_VALUE);
}

class HDF5CacheServiceSearchContext : public BaseCacheServiceSearchContext
{
public:
    HDF5CacheServiceSearchContext(std::shared_ptr<BaseStorageService> storage, HDF5CacheContextData data)
        : storage_(std::move(storage)), data_(std::move(data))
    {
    }

    std::optional<std::vector<BoundBox>> find() override { return storage_->find(data_); }
    void save(const std::vector<BoundBox>& boxes) override { storage_->save(data_, boxes); }

private:
    const std::shared_ptr<BaseStorageService> storage_;
    const HDF5CacheContextData data_;
};

}

HDF5CacheContextData::HDF5CacheContextData(const Screen& image, std::string identifier)
    : identifier(std::move(identifier)), image_hash(image.sha1()),
      identifier_b64(to_url_safe_base64(as_bytes(this->identifier)))
{
}

std::string printed(const HDF5CacheContextData& data)
{
    return fmt::format("HDF5CacheContextData(identifier={}, image_hash='{}', identifier_b64='{}')",
                       printed(data.identifier), data.image_hash, data.identifier_b64);
}

std::shared_ptr<BaseStorageService> open_hdf5_storage(const std::string& robot_id,
                                                      const std::filesystem::path& cache_path,
                                                      std::shared_ptr<MetricsStorage> metrics)
{
    static const Hdf5CacheModuleEntry open = load_module();
    std::shared_ptr<BaseStorageService> storage;
    open(robot_id, cache_path, std::move(metrics), storage);
    return storage;
}

HDF5CacheService::HDF5CacheService(const std::string& robot_id, const std::filesystem::path& cache_folder,
                                   std::shared_ptr<MetricsStorage> metrics)
    : BaseCacheService(robot_id),
      storage_(open_hdf5_storage(robot_id, file_in(cache_folder), std::move(metrics)))
{
    logger().debug("initialized");
}

CacheContextPtr HDF5CacheService::create_search_context(const Screen& source_image,
                                                        UIElementType element_type,
                                                        const std::optional<BoundBox>& working_area,
                                                        const std::string& data_group,
                                                        const ValueList& additional_information)
{
    ValueList search{enum_value(element_type), working_area ? Value(working_area->sha1_hash()) : Value(),
                     data_group};
    search.insert(search.end(), additional_information.begin(), additional_information.end());
    return std::make_unique<HDF5CacheServiceSearchContext>(
        storage_, HDF5CacheContextData(source_image, cache_text(search)));
}

std::string cache_text(const Value& value)
{
    std::vector<std::string> parts;
    switch (value.kind()) {
    case Value::Kind::null:
    case Value::Kind::boolean:
    case Value::Kind::integer:
    case Value::Kind::real:
        return printed(value);
    case Value::Kind::text:
        return value.as_text();
    case Value::Kind::member:
        return cache_text(value.get_if<AnyMember>()->value());
    case Value::Kind::list:
        for (const Value& item : value.as_list())
            parts.push_back(cache_text(item));
        return join(parts, Constants::SEPARATOR);
    case Value::Kind::map:
        for (const auto& [key, item] : value.as_map())
            parts.push_back(cache_text(key) + "-" + cache_text(item));
        return join(parts, Constants::SEPARATOR);
    default:
        throw ValueError("Unsupported data type: " + value.type_name());
    }
}

}
