/*
 * Registers a file driver with HDF5 whose callbacks send reads, writes, size queries and
 * truncation to a shared FileUpdate instead of a file on disk. access_through puts the update into
 * an access list, HDF5 copies it there through fapl_copy, and the open callback takes it from the
 * list into an OpenFile. On the way, blocks that begin with GCOL get a three-byte stamp when
 * written and are compared with it when read.
 */
#include "hdf5_driver.h"

#include "tarvik/base/digest.h"

#include <functional>
#include <string>
#include <string_view>

namespace tarvik {

namespace {

using SharedUpdate = std::shared_ptr<FileUpdate>;

// HDF5 keeps a damaged file open that it cannot close, so the update lives as long as this.
struct OpenFile : H5FD_t
{
    SharedUpdate update;
    haddr_t end = 0; // of what HDF5 has allocated
};

OpenFile& of(H5FD_t* file)
{
    return *static_cast<OpenFile*>(file);
}
const OpenFile& of(const H5FD_t* file)
{
    return *static_cast<const OpenFile*>(file);
}

// Texts stand in collections, the one part of the format without a checksum, and HDF5 believes what it finds
// there: it crashes or never ends. So three bytes that the format leaves free hold one.
class Collection
{
public:
    static bool begins(std::string_view bytes) { return bytes.starts_with("GCOL") && bytes.size() >= HEADER; }

    explicit Collection(std::string bytes) : bytes_(std::move(bytes)) {}

    std::uint64_t size() const
    {
        // The size stands in the last 8 of the 16 header bytes, so the copy starts at offset 8.
        // begins() must have held before, or the field may not be there.
        std::uint64_t size = 0;
        bytes_.copy(reinterpret_cast<char*>(&size), sizeof size, HEADER - sizeof size);
        return size;
    }
    // Overwrites bytes 5 to 7 in place, so the length stays the same and the reference is good as
    // long as the Collection.
    const std::string& stamped() { return bytes_.replace(STAMP, STAMP_SIZE, stamp()); }
    bool is_sound() const
    {
        // The stamp consists of hex digits, which are never zero bytes, so three zeros can only
        // mean that there is none.
        std::string written = bytes_.substr(STAMP, STAMP_SIZE);
        return written == std::string(STAMP_SIZE, '\0') || written == stamp(); // other programs write none
    }

private:
    static constexpr std::size_t STAMP = 5, STAMP_SIZE = 3, HEADER = 16;

    std::string stamp() const
    {
        // Leaves out the stamp's own bytes, so the digest is the same before and after stamping.
        return sha1_hex(bytes_.substr(0, STAMP) + bytes_.substr(STAMP + STAMP_SIZE)).substr(0, STAMP_SIZE);
    }

    std::string bytes_;
};

bool is_sound(FileUpdate& update, std::uint64_t offset, std::string_view bytes)
{
    if (!Collection::begins(bytes))
        return true;
    std::uint64_t size = Collection(std::string(bytes)).size();
    // A collection cannot be smaller than what was just read of it or larger than the file. This
    // also bounds the allocation below, since the size comes from the file.
    if (size < bytes.size() || size > update.size())
        return false;
    std::string whole(size, '\0'); // HDF5 first reads the beginning of a long one
    update.read(offset, whole);
    return Collection(whole).is_sound();
}

hid_t register_driver()
{
    static H5FD_class_t driver{};
    driver.name = "tarvik";
    driver.maxaddr = HADDR_MAX / 2;
    driver.fc_degree = H5F_CLOSE_STRONG;
    driver.fapl_size = sizeof(SharedUpdate);
    // A shared_ptr copied byte by byte would not count as an owner, so HDF5 gets functions that
    // copy and delete it properly.
    driver.fapl_copy = [](const void* update) -> void* {
        return new SharedUpdate(*static_cast<const SharedUpdate*>(update));
    };
    driver.fapl_free = [](void* update) -> herr_t {
        delete static_cast<SharedUpdate*>(update);
        return 0;
    };
    driver.open = [](const char*, unsigned, hid_t access, haddr_t) -> H5FD_t* {
        auto file = std::make_unique<OpenFile>();
        // The name and flags are ignored, for the update alone decides what is opened. The list
        // owns its pointer, so the file takes a share of its own.
        file->update = *static_cast<const SharedUpdate*>(H5Pget_driver_info(access));
        return file.release();
    };
    driver.close = [](H5FD_t* file) -> herr_t {
        delete &of(file);
        return 0;
    };
    driver.cmp = [](const H5FD_t* a, const H5FD_t* b) {
        // Two opened files are the same one for HDF5 exactly when they share an update.
        return std::less<>()(of(a).update, of(b).update) ? -1 : of(a).update != of(b).update;
    };
    driver.query = [](const H5FD_t*, unsigned long* flags) -> herr_t {
        *flags = H5FD_FEAT_AGGREGATE_METADATA | H5FD_FEAT_ACCUMULATE_METADATA | H5FD_FEAT_DATA_SIEVE |
                 H5FD_FEAT_AGGREGATE_SMALLDATA;
        return 0;
    };
    driver.get_eoa = [](const H5FD_t* file, H5FD_mem_t) { return of(file).end; };
    driver.set_eoa = [](H5FD_t* file, H5FD_mem_t, haddr_t end) -> herr_t {
        of(file).end = end;
        return 0;
    };
    driver.get_eof = [](const H5FD_t* file, H5FD_mem_t) -> haddr_t { return of(file).update->size(); };
    driver.read = [](H5FD_t* file, H5FD_mem_t, hid_t, haddr_t offset, std::size_t size, void* to) -> herr_t {
        of(file).update->read(offset, {static_cast<char*>(to), size});
        // The bytes have already been copied, but -1 makes HDF5 treat the read as failed.
        return is_sound(*of(file).update, offset, {static_cast<const char*>(to), size}) ? 0 : -1;
    };
    driver.write = [](H5FD_t* file, H5FD_mem_t, hid_t, haddr_t offset, std::size_t size,
                      const void* from) -> herr_t {
        std::string_view bytes(static_cast<const char*>(from), size);
        if (Collection::begins(bytes))
            of(file).update->write(offset, Collection(std::string(bytes)).stamped());
        else
            of(file).update->write(offset, bytes);
        return 0;
    };
    driver.truncate = [](H5FD_t* file, hid_t, hbool_t) -> herr_t {
        // Space that was allocated but not written must still count, or the file would look cut
        // off at the next opening.
        of(file).update->grow(of(file).end);
        return 0;
    };
    return H5FDregister(&driver);
}

}

hid_t access_through(const SharedUpdate& update)
{
    static const hid_t driver = register_driver();
    hid_t access = H5Pcreate(H5P_FILE_ACCESS);
    // HDF5 copies the pointer's target during this call, so the caller's shared_ptr need not
    // outlive it.
    if (H5Pset_driver(access, driver, &update) < 0) { // without it HDF5 would write into the file itself
        H5Pclose(access);
        return H5I_INVALID_HID;
    }
    // Closing the file also closes objects still open in it, so a forgotten handle does not keep
    // the update alive.
    H5Pset_fclose_degree(access, H5F_CLOSE_STRONG);
    // The formats with checksums, so that damage shows.
    H5Pset_libver_bounds(access, H5F_LIBVER_V110, H5F_LIBVER_V110);
    return access;
}

}
