/*
 * Gives one operation at a time an HDF5 file that lies behind a FileUpdate, so that its changes
 * count once they are committed. use_hdf5 takes the mutex, opens the file, hands its handle to the
 * operation, closes it and then commits; an exception on the way skips the commit. The functions
 * for attributes, groups and texts work on handles from within such an operation and take no lock
 * themselves. checked turns a negative result of HDF5 into a DamagedFile.
 */
#include "hdf5.h"

#include "hdf5_driver.h"
#include "tarvik/base/digest.h"

#include <mutex>

namespace tarvik {

namespace {

// Joins the texts on HDF5's error stack, from the deepest cause up to the called function. Another
// HDF5 call may clear the stack, so this has to follow the failure directly.
std::string reason()
{
    std::string reason;
    auto add = [](unsigned, const H5E_error2_t* error, void* reason) -> herr_t {
        auto& text = *static_cast<std::string*>(reason);
        text += (text.empty() ? "" : "; ") + std::string(error->desc ? error->desc : "");
        return 0;
    };
    H5Ewalk2(H5E_DEFAULT, H5E_WALK_UPWARD, add, &reason);
    return reason;
}

template <class Result>
Result checked(Result result)
{
    // HDF5 reports failure as a negative number, be the result an id, a count or a yes or no, so
    // one test serves them all.
    if (result < 0)
        throw DamagedFile(reason());
    return result;
}

std::recursive_mutex& one_at_a_time()
{
    // Recursive, so that an operation may itself call use_hdf5 for another file.
    static std::recursive_mutex mutex;
    return mutex;
}

Hdf5Object text_type()
{
    Hdf5Object type(H5Tcopy(H5T_C_S1));
    // A text of variable length is a char* in memory, so reading and writing pass arrays of
    // pointers.
    checked(H5Tset_size(type, H5T_VARIABLE));
    checked(H5Tset_cset(type, H5T_CSET_UTF8));
    return type;
}

hid_t open(const std::filesystem::path& path, FileUpdate::Access access, hid_t through)
{
    if (access == FileUpdate::Access::replace)
        return H5Fcreate(path.c_str(), H5F_ACC_TRUNC, H5P_DEFAULT, through);
    return H5Fopen(path.c_str(), access == FileUpdate::Access::read ? H5F_ACC_RDONLY : H5F_ACC_RDWR, through);
}

// HDF5 may hold on to a damaged file; its lock must go all the same.
struct Closing
{
    FileUpdate& update;
    ~Closing() { update.close(); }
};

// Texts in the memory of HDF5.
class ReadTexts
{
public:
    // Borrows type and space, which must outlive it because the destructor needs them. The
    // pointers start as null, so a failed read leaves no wild ones to free.
    ReadTexts(hid_t type, hid_t space)
        : type_(type), space_(space),
          texts_(static_cast<std::size_t>(checked(H5Sget_simple_extent_npoints(space))))
    {
    }
    ~ReadTexts() { H5Dvlen_reclaim(type_, space_, H5P_DEFAULT, texts_.data()); }
    ReadTexts(const ReadTexts&) = delete;
    ReadTexts& operator=(const ReadTexts&) = delete;

    char** data() { return texts_.data(); }
    std::vector<std::string> copy() const
    {
        std::vector<std::string> copy;
        // A std::string must not be built from a null pointer, so that becomes an empty text.
        for (const char* text : texts_)
            copy.emplace_back(text ? text : "");
        return copy;
    }

private:
    hid_t type_, space_;
    std::vector<char*> texts_;
};

// A dataset holds the places of its texts. HDF5 keeps no checksum of them, and crashes when it follows a
// wrong one.
constexpr const char* PLACES_KEY = "places-checksum";
// digest_of_places steps by this number too, so after a change datasets written with the old one
// can fail their check.
constexpr hsize_t TEXTS_IN_CHUNK = 16;

std::int64_t digest_of_places(hid_t dataset, hid_t space)
{
    auto count = static_cast<hsize_t>(checked(H5Sget_simple_extent_npoints(space)));
    std::string places;
    // 40 texts are read as the chunks at 0, 16 and 32, raw as they are stored, so that no place is
    // followed yet.
    for (hsize_t first = 0; first < count; first += TEXTS_IN_CHUNK) {
        hsize_t size = 0;
        std::uint32_t filters = 0;
        checked(H5Dget_chunk_storage_size(dataset, &first, &size));
        std::string chunk(size, '\0');
        checked(H5Dread_chunk(dataset, H5P_DEFAULT, &first, &filters, chunk.data()));
        places += chunk;
    }
    // 15 hex digits are 60 bits, which fit a positive int64; 16 could be too much for stoll.
    return std::stoll(sha1_hex(places).substr(0, 15), nullptr, 16);
}

std::optional<Hdf5Object> find_attribute(hid_t object, std::string_view name)
{
    // HDF5 needs a closing zero, which a string_view does not promise.
    std::string text(name);
    if (!checked(H5Aexists(object, text.c_str())))
        return {};
    return Hdf5Object(H5Aopen(object, text.c_str(), H5P_DEFAULT));
}

void write_attribute(hid_t object, std::string_view name, hid_t file_type, hid_t memory_type,
                     const void* value)
{
    // An attribute that exists keeps its type and gets the new value.
    auto attribute = find_attribute(object, name);
    if (!attribute)
        attribute.emplace(H5Acreate2(object, std::string(name).c_str(), file_type,
                                     Hdf5Object(H5Screate(H5S_SCALAR)), H5P_DEFAULT, H5P_DEFAULT));
    checked(H5Awrite(*attribute, memory_type, value));
}

}

Hdf5Object::Hdf5Object(hid_t id) : id_(checked(id)) {}

void Hdf5Object::close()
{
    // The id is given up before the result is checked, so the destructor does not release it again
    // when this throws.
    checked(H5Idec_ref(std::exchange(id_, -1)));
}

void use_hdf5(const std::filesystem::path& path, FileUpdate::Access access,
              const std::function<void(hid_t)>& operation)
{
    std::scoped_lock lock(one_at_a_time());
    // Else HDF5 forgets the driver at exit, before robots that are still open have closed their cache.
    [[maybe_unused]] static const herr_t stays = H5dont_atexit();
    H5Eset_auto2(H5E_DEFAULT, nullptr, nullptr); // no error texts on standard error
    auto update = std::make_shared<FileUpdate>(path, access);
    // Declared before the handles and so destroyed after them: HDF5 can still reach the file while
    // it lets go of them.
    Closing closing{*update};
    try {
        Hdf5Object through(access_through(update));
        Hdf5Object file(open(path, access, through));
        operation(file);
        // HDF5 may write what it still holds when it closes the file, so this comes before commit.
        // Unlike the destructor, it reports a failure.
        file.close();
    } catch (const DamagedFile&) {
        // If the system failed to read or write, its reason is thrown instead, as HDF5's complaint
        // may just follow from that.
        update->check();
        throw;
    }
    update->commit();
}

std::optional<std::int64_t> read_number(hid_t object, std::string_view name)
{
    auto attribute = find_attribute(object, name);
    if (!attribute)
        return {};
    std::int64_t number = 0;
    checked(H5Aread(*attribute, H5T_NATIVE_INT64, &number));
    return number;
}

void write_number(hid_t object, std::string_view name, std::int64_t number)
{
    // The file holds 64 bits in little-endian order on every machine; HDF5 converts from the
    // native number.
    write_attribute(object, name, H5T_STD_I64LE, H5T_NATIVE_INT64, &number);
}

std::optional<std::string> read_text(hid_t object, std::string_view name)
{
    auto attribute = find_attribute(object, name);
    if (!attribute)
        return {};
    Hdf5Object type = text_type(), space(H5Aget_space(*attribute));
    ReadTexts texts(type, space);
    checked(H5Aread(*attribute, type, texts.data()));
    return texts.copy().at(0);
}

void write_text(hid_t object, std::string_view name, const std::string& text)
{
    Hdf5Object type = text_type();
    const char* start = text.c_str();
    // The value is the pointer itself, hence its address. The text ends at its first zero byte.
    write_attribute(object, name, type, type, &start);
}

bool has_member(hid_t group, const std::string& name)
{
    // Looks for the link alone; opening what it leads to can still fail.
    return checked(H5Lexists(group, name.c_str(), H5P_DEFAULT)) > 0;
}

std::vector<std::string> member_names(hid_t group)
{
    std::vector<std::string> names;
    auto add = [](hid_t, const char* name, const H5L_info_t*, void* names) -> herr_t {
        static_cast<std::vector<std::string>*>(names)->emplace_back(name);
        return 0;
    };
    // Native order is what suits HDF5 best, so callers cannot count on sorted names.
    checked(H5Literate(group, H5_INDEX_NAME, H5_ITER_NATIVE, nullptr, add, &names));
    return names;
}

Hdf5Object open_group(hid_t parent, const std::string& name)
{
    // A missing group gives a negative id, and so a DamagedFile.
    return Hdf5Object(H5Gopen2(parent, name.c_str(), H5P_DEFAULT));
}

Hdf5Object create_group(hid_t parent, const std::string& name)
{
    return Hdf5Object(H5Gcreate2(parent, name.c_str(), H5P_DEFAULT, H5P_DEFAULT, H5P_DEFAULT));
}

void remove_member(hid_t group, const std::string& name)
{
    // Takes away the link; the object stays while another link or an open handle holds it.
    checked(H5Ldelete(group, name.c_str(), H5P_DEFAULT));
}

std::vector<std::string> read_texts(hid_t group, const std::string& name)
{
    Hdf5Object dataset(H5Dopen2(group, name.c_str(), H5P_DEFAULT));
    Hdf5Object type = text_type(), space(H5Dget_space(dataset));
    auto digest = read_number(dataset, PLACES_KEY); // other programs write none
    // Has to come before H5Dread, which follows the places.
    if (digest && *digest != digest_of_places(dataset, space))
        throw DamagedFile("The places of texts do not have their checksum.");
    ReadTexts texts(type, space);
    checked(H5Dread(dataset, type, H5S_ALL, H5S_ALL, H5P_DEFAULT, texts.data()));
    return texts.copy();
}

void write_texts(hid_t group, const std::string& name, const std::vector<std::string>& texts)
{
    const hsize_t count = texts.size(), unlimited = H5S_UNLIMITED;
    Hdf5Object type = text_type(), space(H5Screate_simple(1, &count, &unlimited));
    Hdf5Object layout(H5Pcreate(H5P_DATASET_CREATE));
    // HDF5 lets datasets grow without limit when they are chunked, so the unlimited size needs
    // this layout.
    checked(H5Pset_chunk(layout, 1, &TEXTS_IN_CHUNK));
    // Fails when the name is taken; an old list must be removed first.
    Hdf5Object dataset(H5Dcreate2(group, name.c_str(), type, space, H5P_DEFAULT, layout, H5P_DEFAULT));
    std::vector<const char*> starts;
    for (const std::string& text : texts)
        starts.push_back(text.c_str());
    if (count > 0)
        checked(H5Dwrite(dataset, type, H5S_ALL, H5S_ALL, H5P_DEFAULT, starts.data()));
    // The places are known after the write. Whoever changes the texts later must renew this
    // number, or read_texts throws.
    write_number(dataset, PLACES_KEY, digest_of_places(dataset, space));
}

}
