/*
 * Keeps pictures in a memory file that several processes map, and hands them out as cv::Mat.
 * new_frame() takes a slot, the caller fills it, and publish() writes a picture number into a
 * place; latest() turns that number back into a slot and takes a hold on it. Counts of users in
 * the shared head decide when a slot is free, so whoever uses a slot must hold it first. The mutex
 * guards only what this process knows; between processes there are just the atomics.
 */
#include "tarvik/ipc/frame_store.h"

#include "tarvik/base/errors.h"

#include <atomic>
#include <fcntl.h>
#include <fmt/format.h>
#include <opencv2/core.hpp>
#include <sys/mman.h>
#include <unistd.h>

namespace tarvik {

namespace {

// The memory is a file in which only written parts take space: a head, and slots of pixels far apart.
constexpr std::size_t HEAD_SIZE = 1 << 16;
constexpr std::size_t SLOT_SIZE = 1 << 28;
constexpr std::size_t SLOTS = 32;
constexpr std::size_t MAX_PICTURES = 12; // that a process may hold here; what it holds beyond that is copied

struct Slot
{
    std::atomic<std::uint32_t> users; // pictures and places that hold it, in all processes
    std::atomic<int> rows, columns;
};

struct Head
{
    struct Place
    {
        std::atomic<std::uint64_t> picture; // its number * SLOTS + its slot; 0 = none yet
        std::atomic<double> time;
    };
    std::array<Place, 2> places;
    std::atomic<std::uint64_t> last_number;
    std::array<Slot, SLOTS> slots;
};
// Atomics that needed a lock would keep it in one process's own memory and not work across
// processes.
static_assert(sizeof(Head) <= HEAD_SIZE && std::atomic<double>::is_always_lock_free);

std::size_t size_of(int rows, int columns)
{
    return 3 * static_cast<std::size_t>(rows) * static_cast<std::size_t>(columns);
}

std::uint8_t* map(int descriptor)
{
    void* start = mmap(nullptr, HEAD_SIZE + SLOTS * SLOT_SIZE, PROT_READ | PROT_WRITE,
                       MAP_SHARED | MAP_NORESERVE, descriptor, 0);
    checked(start == MAP_FAILED ? -1 : 0, "Mapping the memory for pictures");
    return static_cast<std::uint8_t*>(start);
}

// Whether they are one picture, not only alike.
bool is_same(const Screen& a, const Screen& b)
{
    return a.image().data == b.image().data && a.image().size() == b.image().size();
}

}

class FrameStore::Memory
{
public:
    explicit Memory(FileDescriptor descriptor)
        : descriptor_(std::move(descriptor)), start_(map(descriptor_.number()))
    {
    }
    ~Memory() { munmap(start_, HEAD_SIZE + SLOTS * SLOT_SIZE); }
    Memory(const Memory&) = delete;
    Memory& operator=(const Memory&) = delete;

    int number() const { return descriptor_.number(); }
    Head& head() const { return *reinterpret_cast<Head*>(start_); }
    std::uint8_t* pixels(std::size_t slot) const { return start_ + HEAD_SIZE + slot * SLOT_SIZE; }

    // The exchange tests and takes in one step, so two processes cannot get the same slot. A
    // failed one overwrites `nobody`, which therefore starts at 0 for each slot.
    std::optional<std::size_t> take_free() const
    {
        for (std::size_t slot = 0; slot < SLOTS; ++slot)
            if (std::uint32_t nobody = 0; head().slots[slot].users.compare_exchange_strong(nobody, 1))
                return slot;
        return std::nullopt;
    }
    bool take(std::size_t slot) const // fails for a free one
    {
        auto& users = head().slots[slot].users;
        std::uint32_t count = users;
        // A plain increment could revive a slot that was just freed and that take_free() may be
        // giving away. A failed exchange refreshes `count`, so a drop to 0 ends the loop.
        while (count != 0)
            if (users.compare_exchange_weak(count, count + 1))
                return true;
        return false;
    }
    void release(std::size_t slot) const { --head().slots[slot].users; }

    mutable std::atomic<std::size_t> pictures = 0; // of this process

private:
    const FileDescriptor descriptor_;
    std::uint8_t* const start_;
};

namespace {

// One picture's hold on its slot. Every cv::Mat that shares the picture's pixels shares it.
struct Hold
{
    Hold(std::shared_ptr<const FrameStore::Memory> memory, std::size_t slot)
        : memory(std::move(memory)), slot(slot)
    {
        ++this->memory->pictures;
    }
    ~Hold()
    {
        --memory->pictures;
        memory->release(slot);
    }

    const std::shared_ptr<const FrameStore::Memory> memory;
    const std::size_t slot;
};

// Its part is deallocate(), which OpenCV calls when the last Mat on the pixels goes: it drops the
// Hold and leaves the pixels, as they belong to the mapping.
class HoldAllocator final : public cv::MatAllocator
{
public:
    cv::UMatData* allocate(int dimensions, const int* sizes, int type, void* data, std::size_t* step,
                           cv::AccessFlag access, cv::UMatUsageFlags usage) const override
    {
        return cv::Mat::getStdAllocator()->allocate(dimensions, sizes, type, data, step, access, usage);
    }
    bool allocate(cv::UMatData*, cv::AccessFlag, cv::UMatUsageFlags) const override { return false; }
    void deallocate(cv::UMatData* data) const override
    {
        delete static_cast<Hold*>(data->userdata);
        delete data;
    }
};
const HoldAllocator ALLOCATOR;

// Takes over the hold that the caller has on the slot.
cv::Mat picture(std::shared_ptr<const FrameStore::Memory> memory, std::size_t slot)
{
    const Slot& size = memory->head().slots[slot];
    cv::Mat image(size.rows, size.columns, CV_8UC3, memory->pixels(slot));
    // A Mat made from a bare pointer counts no references. With this UMatData it does, starting at
    // 1 for the Mat returned here.
    image.u = new cv::UMatData(&ALLOCATOR);
    image.u->data = image.u->origdata = image.data;
    image.u->size = size_of(size.rows, size.columns);
    image.u->refcount = 1;
    image.u->userdata = new Hold(std::move(memory), slot);
    return image;
}

// The slot that holds exactly this picture.
std::optional<std::size_t> slot_of(const cv::Mat& image, const FrameStore::Memory& memory)
{
    if (!image.u || image.u->currAllocator != &ALLOCATOR)
        return std::nullopt;
    const Hold& hold = *static_cast<const Hold*>(image.u->userdata);
    const Slot& slot = memory.head().slots[hold.slot];
    // A cut-out shares the Hold but has other sizes, so it does not count as the slot's picture.
    bool is_whole = image.rows == slot.rows && image.cols == slot.columns;
    return hold.memory.get() == &memory && is_whole ? std::optional(hold.slot) : std::nullopt;
}

std::shared_ptr<FrameStore>& capture_store()
{
    static std::shared_ptr<FrameStore> store;
    return store;
}

}

FrameStore::FrameStore()
{
    FileDescriptor file(checked(memfd_create("tarvik_frames", MFD_CLOEXEC), "Making memory for pictures"));
    // A new file reads as zeros, which is a valid head: every slot free and no picture in either
    // place.
    checked(ftruncate(file.number(), HEAD_SIZE + SLOTS * SLOT_SIZE), "Making memory for pictures");
    memory_ = std::make_shared<const Memory>(std::move(file));
}

FrameStore::FrameStore(FileDescriptor received) : memory_(std::make_shared<const Memory>(std::move(received)))
{
}

int FrameStore::descriptor() const
{
    return memory_->number();
}

cv::Mat FrameStore::new_frame(int height, int width) const
{
    // A picture of 3840 x 2160 takes 24,883,200 of a slot's 268,435,456 bytes. One that is larger
    // than a slot, or finds all 32 taken, gets ordinary memory, which publish() has to copy.
    auto slot = size_of(height, width) <= SLOT_SIZE ? memory_->take_free() : std::nullopt;
    if (!slot)
        return cv::Mat(height, width, CV_8UC3);
    memory_->head().slots[*slot].rows = height;
    memory_->head().slots[*slot].columns = width;
    return picture(memory_, *slot);
}

void FrameStore::publish(FramePlace place, const Frame& frame)
{
    std::lock_guard lock(mutex_);
    Known& known = known_[static_cast<std::size_t>(place)];
    Head::Place& shown = memory_->head().places[static_cast<std::size_t>(place)];
    if (!frame.screen.empty() && !is_same(frame.screen, known.screen)) {
        // store() runs before the exchange, so if it throws, the place keeps its picture. The
        // former slot is released last, once the place no longer names it.
        std::uint64_t former = std::exchange(known.number, store(frame.screen));
        known.screen = frame.screen;
        shown.picture = known.number;
        if (former != 0)
            memory_->release(former % SLOTS);
    }
    shown.time = frame.time;
}

// Gives the picture a number, and the place that will show it a hold on its slot.
std::uint64_t FrameStore::store(const Screen& screen)
{
    for (const Known& known : known_)
        if (is_same(screen, known.screen) && memory_->take(known.number % SLOTS))
            return known.number;
    cv::Mat image = screen.image();
    if (!slot_of(image, *memory_)) {
        image = new_frame(screen.height(), screen.width());
        screen.image().copyTo(image);
    }
    auto slot = slot_of(image, *memory_);
    if (!slot)
        throw RuntimeError(
            fmt::format("There is no room to show a screen of {} x {} pixels to other processes.",
                        screen.width(), screen.height()));
    // This hold is the place's own and outlasts the Mat; taking it cannot fail, as the picture
    // holds the slot meanwhile.
    memory_->take(*slot);
    // Numbers start at 1, so the result is not 0, which means no picture. Number 5 in slot 3 gives
    // 5 * 32 + 3 = 163, and 163 % 32 gives slot 3 again.
    return ++memory_->head().last_number * SLOTS + *slot;
}

Frame FrameStore::latest(FramePlace place) const
{
    const Head::Place& shown = memory_->head().places[static_cast<std::size_t>(place)];
    double time = shown.time; // first, so that the picture is never older than its time says
    std::lock_guard lock(mutex_);
    Known& known = known_[static_cast<std::size_t>(place)];
    while (std::uint64_t number = shown.picture) {
        if (number == known.number)
            return {known.screen, time};
        std::size_t slot = number % SLOTS;
        if (!memory_->take(slot))
            continue; // replaced in this moment
        cv::Mat image = picture(memory_, slot);
        // Between the look at the number and the hold, the slot may have got another picture. The
        // number then differs, since a new picture gets a new one, and leaving the round drops the
        // hold.
        if (number != shown.picture)
            continue;
        // The count includes this picture: with 12 already held it is 13, so the pixels are copied
        // and the slot is given back as the round ends. The next round returns the picture if it
        // is still shown.
        known = {number, Screen(memory_->pictures > MAX_PICTURES ? image.clone() : image)};
    }
    return {};
}

cv::Mat new_frame(int height, int width)
{
    return capture_store() ? capture_store()->new_frame(height, width) : cv::Mat(height, width, CV_8UC3);
}

cv::Mat copied_frame(const Screen& screen)
{
    cv::Mat copy = new_frame(screen.height(), screen.width());
    screen.image().copyTo(copy);
    return copy;
}

// No lock guards the pointer, so it is to be set before other threads ask for frames.
void set_capture_store(std::shared_ptr<FrameStore> store)
{
    capture_store() = std::move(store);
}

}
