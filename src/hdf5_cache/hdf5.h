#pragma once

#include "file_update.h"

#include <functional>
#include <hdf5.h>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace tarvik {

TARVIK_ERROR(DamagedFile, public virtual RuntimeError);

// Whatever HDF5 hands out: groups, datasets, attributes, types...
class Hdf5Object
{
public:
    explicit Hdf5Object(hid_t id); // throws DamagedFile with HDF5's reason when there is none
    ~Hdf5Object()
    {
        if (id_ >= 0)
            H5Idec_ref(id_);
    }
    Hdf5Object(Hdf5Object&& other) noexcept : id_(std::exchange(other.id_, -1)) {}
    Hdf5Object& operator=(Hdf5Object&&) = delete;

    operator hid_t() const { return id_; }
    void close(); // throws when that fails

private:
    hid_t id_;
};

// Opens a file for one operation. When that throws, the file stays as it was. Throws FileLocked,
// FileNotFoundError or another OSError with the system's reason, and DamagedFile when HDF5 cannot make sense
// of the content. One thread of the process works at a time.
void use_hdf5(const std::filesystem::path& path, FileUpdate::Access access,
              const std::function<void(hid_t file)>& operation);

std::optional<std::int64_t> read_number(hid_t object, std::string_view attribute);
void write_number(hid_t object, std::string_view attribute, std::int64_t number);
std::optional<std::string> read_text(hid_t object, std::string_view attribute);
void write_text(hid_t object, std::string_view attribute, const std::string& text);

bool has_member(hid_t group, const std::string& name);
std::vector<std::string> member_names(hid_t group);
Hdf5Object open_group(hid_t parent, const std::string& name);
Hdf5Object create_group(hid_t parent, const std::string& name);
void remove_member(hid_t group, const std::string& name);

// A list of texts that can grow.
std::vector<std::string> read_texts(hid_t group, const std::string& name);
void write_texts(hid_t group, const std::string& name, const std::vector<std::string>& texts);

}
