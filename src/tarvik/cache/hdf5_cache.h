#pragma once

#include "tarvik/cache/cache_service.h"
#include "tarvik/run/metrics.h"

#include <filesystem>

namespace tarvik {

// One search on one screen, as a storage finds it.
struct HDF5CacheContextData
{
    HDF5CacheContextData(const Screen& image, std::string identifier);

    std::string identifier; // the search in words
    std::string image_hash;
    std::string identifier_b64;
};

std::string printed(const HDF5CacheContextData& data);

// Keeps what searches found. Trouble with the storage is logged and costs the search nothing but its cache.
class BaseStorageService : public BaseService
{
public:
    using BaseService::BaseService;

    virtual std::optional<std::vector<BoundBox>> find(const HDF5CacheContextData& data) = 0;
    // What is stored already stays.
    virtual void save(const HDF5CacheContextData& data, const std::vector<BoundBox>& boxes) = 0;
    virtual const std::filesystem::path& cache_path() const = 0;
};

// The HDF5 file that all robots and processes with the same cache folder share. Libhdf5 is loaded with the
// first storage. Throws FileNotFoundError when the path is a folder.
std::shared_ptr<BaseStorageService> open_hdf5_storage(const std::string& robot_id,
                                                      const std::filesystem::path& cache_path,
                                                      std::shared_ptr<MetricsStorage> metrics = {});

// Remembers searches from one run to the next, in a file of the cache folder. Its close ages what is stored:
// screens that were not seen for a thousand closes are forgotten.
class HDF5CacheService : public BaseCacheService
{
public:
    HDF5CacheService(const std::string& robot_id, const std::filesystem::path& cache_folder,
                     std::shared_ptr<MetricsStorage> metrics = {});

    const std::shared_ptr<BaseStorageService>& storage() const { return storage_; }

    CacheContextPtr create_search_context(const Screen& source_image, UIElementType element_type,
                                          const std::optional<BoundBox>& working_area,
                                          const std::string& data_group,
                                          const ValueList& additional_information = {}) override;
    void close() override { storage_->close(); }

private:
    const std::shared_ptr<BaseStorageService> storage_;
};

// The text that stands for a value in the name of a stored search: "1;2;3" for a list, "key-True" for a
// mapping. Throws ValueError for what has none.
std::string cache_text(const Value& value);

constexpr const char* HDF5_CACHE_MODULE = "libtarvik_hdf5_cache.so"; // stands beside this library
constexpr const char* HDF5_CACHE_MODULE_ENTRY = "tarvik_open_hdf5_storage";
using Hdf5CacheModuleEntry = void (*)(const std::string& robot_id, const std::filesystem::path& cache_path,
                                      std::shared_ptr<MetricsStorage> metrics,
                                      std::shared_ptr<BaseStorageService>& storage);

}
