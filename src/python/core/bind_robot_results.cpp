/*
 * Gives scripts the things that a robot produces: snapshots and the live video stream.
 * register_result tells how a shared pointer inside an Opaque becomes a Python object, with a
 * deleter that decides how the C++ object ends. In the other direction the stream gets callables
 * that hold a Python function and enter the script for each call.
 */
#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/robot/actions/log_buffer.h"
#include "tarvik/robot/actions/stream.h"

namespace tarvik::python {

namespace {

// Objects that a robot hands out and never takes back. They may wait for threads that call the script, so
// they end without the interpreter's lock; behind the script's end nobody waits for a thread that hangs.
template <class T>
void register_result()
{
    // The Python object gets a second shared pointer to the same T. Its deleter deletes nothing
    // itself: it owns `kept`, a share of the original, and gives that up when the last Python
    // reference goes. Other C++ owners can keep the object longer.
    auto to = [](const Opaque& opaque) {
        auto kept = *static_cast<const std::shared_ptr<T>*>(opaque.object.get());
        T* object = kept.get();
        // For a stream that outlives the interpreter, `kept` moves into a pointer on the heap that
        // nobody deletes. The count then never reaches zero, and the destructor, which could wait
        // for its thread, does not run.
        return py::cast(std::shared_ptr<T>(object, [kept](T*) mutable {
            if (std::is_same_v<T, VideoStreamConnector> && interpreter_ended())
                new std::shared_ptr<T>(std::move(kept));
            else
                without_lock([&] { kept.reset(); });
        }));
    };
    // The way back from Python refuses every object by returning false.
    register_object_form(typeid(std::shared_ptr<T>), {to, [](py::handle, Value&) { return false; }});
}

template <class Snapshot>
void bind_snapshot(py::module_& module, const char* name, const char* doc)
{
    // For a returned reference pybind11 would by default choose a copy. With this policy the
    // script gets the snapshot that it already holds, and calls can be chained:
    // snapshot.add_file(a).add_image(b).
    constexpr auto SELF = py::return_value_policy::reference;
    register_result<Snapshot>();
    py::class_<Snapshot, std::shared_ptr<Snapshot>>(module, name, doc)
        .def("add_file", &Snapshot::add_file, py::arg("file"), SELF, unlocked(),
             "Adds a file and gives the snapshot itself.")
        .def("add_image", &Snapshot::add_image, py::arg("image"), py::arg("name") = "", SELF, unlocked(),
             "Adds a picture and gives the snapshot itself.")
        .def("snapshot_file", &Snapshot::snapshot_file, unlocked(),
             "The path of the file, which is made at the first call. What is added later is not in it.")
        .def("upload", &Snapshot::upload, unlocked(), "Sends the file to the log server, once.")
        .def("save_locally", &Snapshot::save_locally, py::arg("output_dir"), unlocked(),
             "Copies the file into a folder, once.")
        .def("close", &Snapshot::close, unlocked(), "Deletes the file.");
}

void bind_stream(py::module_& module)
{
    register_result<VideoStreamConnector>();
    py::class_<VideoStreamConnector, std::shared_ptr<VideoStreamConnector>>(
        module, "VideoStreamConnector",
        "Receives the live stream of a robot. The callbacks run on a thread of its own.")
        .def(
            "set_image_receive_callback",
            [](VideoStreamConnector& stream, py::function callback) {
                // The callable is handed over without the lock, and a bare py::function must not
                // be copied or destroyed in that state; therefore the function sits in a Kept.
                // `stays` is not read, it merely lives as long as the callable.
                auto call = [kept = Kept(callback), stays = StillAtWork()](const Screen& screen) {
                    // The call comes from the stream's thread, which has to enter the script
                    // before it touches the function or converts the picture.
                    in_script([&] { kept.get()(screen); });
                };
                // Should the setter have to wait for a callback that is running, that callback can
                // still get the lock and finish.
                without_lock([&] { stream.set_image_receive_callback(call); });
            },
            py::arg("callback"), "Calls the function with each picture.")
        .def(
            "set_end_reached_callback",
            [](VideoStreamConnector& stream, py::function callback) {
                // Built as the picture callback above, but called without an argument.
                auto call = [kept = Kept(callback), stays = StillAtWork()] {
                    in_script([&] { kept.get()(); });
                };
                without_lock([&] { stream.set_end_reached_callback(call); });
            },
            py::arg("callback"), "Calls the function when the stream has ended.")
        .def("start", &VideoStreamConnector::start, unlocked(), "Starts to receive.")
        .def("stop", &VideoStreamConnector::stop, unlocked(), "Ends with the next picture.")
        .def_property_readonly("is_end_reached", &VideoStreamConnector::is_end_reached);
}

}

void bind_robot_results(py::module_& module)
{
    bind_snapshot<ZipSnapshot>(module, "ZipSnapshot", "An archive of pictures and other files.");
    bind_snapshot<GifSnapshot>(module, "GifSnapshot", "An animated picture, one second for each frame.");
    bind_stream(module);
}

}
