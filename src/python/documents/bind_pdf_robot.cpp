/*
 * Exposes robots that search PDF files, for one file or several, with an iterator over their files
 * and functions to create a robot and to cut its pages. The reading methods declare their common
 * arguments through def_reading and pack them with parse_options before they call the robot inside
 * without_lock. Iteration changes the robot itself: for a MultiPDFRobot, FilesOfRobot makes each
 * file current in turn and yields the same robot each time, so two loops over one robot disturb
 * each other.
 */
#include "bind.h"

#include "tarvik/pdf/cut.h"
#include "tarvik/pdf/pdf_robot.h"

namespace tarvik::python {

namespace {

using Path = std::filesystem::path;
using Strategy = std::shared_ptr<const CharFallbackStrategy>;
using Texts = std::optional<std::vector<std::string>>;

ParseOptions parse_options(Texts skip_chars, Strategy strategy, std::optional<int> page_id, bool only_digital,
                           bool auto_rotation)
{
    // None for skip_chars becomes an empty list, while None for page_id is passed on as it is. The
    // inner braces fill a nested record and the rest goes by position, so the order has to follow
    // the fields.
    return {{skip_chars.value_or(std::vector<std::string>()), std::move(strategy)},
            page_id,
            only_digital,
            auto_rotation};
}

// Functions that read files take the same arguments.
template <class Class, class Function>
void def_reading(Class& type, const char* name, const char* first, py::object page_id, Function function,
                 const char* doc)
{
    // Only the name of the first argument and the default of page_id differ between the methods: 0
    // for parse and add_file, None for add_files_to_process. The order of the names must match the
    // parameters of `function` after the robot.
    type.def(name, function, py::arg(first), py::arg("skip_chars") = py::none(),
             py::arg("strategy") = py::none(), py::arg("page_id") = page_id, py::arg("only_digital") = false,
             py::arg("auto_rotation") = false, doc);
}

// Makes one file after the other the current one.
class FilesOfRobot
{
public:
    // several_ is null when the robot is no MultiPDFRobot. It is made from robot_, which has to be
    // declared before it, as members are initialised in the order of their declaration.
    explicit FilesOfRobot(std::shared_ptr<PDFRobot> robot)
        : robot_(std::move(robot)), several_(std::dynamic_pointer_cast<MultiPDFRobot>(robot_))
    {
        // The names are taken once, so files added during a loop are not visited. A single robot
        // without a source file leaves the list empty, and its loop ends at once.
        if (several_)
            names_ = several_->loaded_files();
        else if (auto file = robot_->source_file())
            names_.push_back(file->filename().string());
    }

    // With a.pdf and b.pdf in a MultiPDFRobot, the first two calls make these files current and
    // return the name with the robot; the third clears the robot and ends the loop. A robot for a
    // single file returns its one name without any switch.
    std::pair<std::string, std::shared_ptr<PDFRobot>> next()
    {
        bool is_at_end = next_ == names_.size();
        // At the end names_[next_] would lie outside the list, so clear() is called instead and no
        // file stays current. A loop that is left early does not get here and keeps its last file.
        if (several_)
            without_lock([&] { is_at_end ? several_->clear() : several_->set_pdf(names_[next_]); });
        // pybind11 turns this into Python's StopIteration. next_ does not move, so further calls
        // end in the same way.
        if (is_at_end)
            throw py::stop_iteration();
        // next_ moves on only here, so when set_pdf throws, the iterator still stands at the same
        // file.
        return {names_[next_++], robot_};
    }

private:
    // Shared ownership keeps the robot alive even when a script holds nothing but the iterator.
    const std::shared_ptr<PDFRobot> robot_;
    const std::shared_ptr<MultiPDFRobot> several_;
    // Fixed by the constructor; next_ is the index of the name to return next and equals the size
    // at the end.
    std::vector<std::string> names_;
    std::size_t next_ = 0;
};

void subscribe(PDFRobot& robot, const py::object& subscriber)
{
    // Checked at once, so that a wrong argument fails at registration and not at the next change
    // of file.
    if (!PyCallable_Check(subscriber.ptr()))
        throw TypeError("Input subscriber argument '" + py::cast<std::string>(py::str(subscriber)) +
                        "' is not callable");
    // The lambda holds the function through Kept, calls it without arguments and drops its result.
    // The call goes through in_script because a change of file can happen inside without_lock, as
    // in parse.
    robot.register_pdf_changed_subscriber([kept = Kept(subscriber)] { in_script([&] { kept.get()(); }); });
}

// The nameless parameters stand in the places of pdf_convert_timeout and poppler_path in the
// Python signature. They have to stay there, as pybind11 matches names to parameters by position.
std::shared_ptr<PDFRobot> create_robot(const std::optional<std::variant<Path, std::vector<Path>>>& pdf_path,
                                       int, int dpi, const std::optional<Path>&, bool only_digital,
                                       std::shared_ptr<GlobalContext> context)
{
    PDFRobotOptions options{dpi, only_digital, std::move(context)};
    if (!pdf_path)
        return create_pdf_robot(std::nullopt, options);
    // A list goes to the overload for several files even when it holds a single path.
    if (auto* several = std::get_if<std::vector<Path>>(&*pdf_path))
        return create_pdf_robot(*several, options);
    return create_pdf_robot(std::get<Path>(*pdf_path), options);
}

void bind_editing(py::class_<PDFRobot, StaticRobot, std::shared_ptr<PDFRobot>>& robot)
{
    // The default font is converted while def runs, so bind_pdf_files, which registers
    // PDFTextFonts, has to run before this.
    robot
        .def("add_text", &PDFRobot::add_text, py::arg("text"), py::arg("x"), py::arg("y"),
             py::arg("font") = PDFTextFonts::TIMES_ROMAN, py::arg("size") = 12, unlocked(),
             "Deprecated: use the action PDFAddText.")
        .def(
            "add_image",
            [](PDFRobot& robot, const Path& image, int x, int y, std::optional<int> width,
               std::optional<int> height, bool preserve_ratio) {
                robot.add_image(image, x, y, {width, height, preserve_ratio});
            },
            py::arg("image"), py::arg("x"), py::arg("y"), py::arg("width") = py::none(),
            py::arg("height") = py::none(), py::arg("preserve_ratio") = true, unlocked(),
            "Deprecated: use the action PDFAddImage.")
        .def("save", &PDFRobot::save, py::arg("path"), unlocked(),
             "Writes the current file, with what was added to it.")
        .def("merge_files_into_pdf", &PDFRobot::merge_files_into_pdf, py::arg("files"), unlocked(),
             "Deprecated: use the action PDFMergeFiles.")
        .def("cut_pdf_to_valid_pages", &PDFRobot::cut_pdf_to_valid_pages, unlocked(),
             "Deprecated: use the action PDFFindAndCutPages.")
        .def_property_readonly("is_modified", &PDFRobot::is_modified,
                               "Whether something was added to the file.");
}

}

void bind_pdf_robot(py::module_& module)
{
    // pybind11 has to know a base before a class derived from it: BaseContextSetter and
    // StaticRobot must be bound before this function runs, and PDFRobot is bound before
    // MultiPDFRobot for the same reason.
    py::class_<SwitchStateContext, BaseContextSetter, std::shared_ptr<SwitchStateContext>>(
        module, "SwitchStateContext", "Which texts searches read, until it is undone.");

    py::class_<PDFRobot, StaticRobot, std::shared_ptr<PDFRobot>> robot(
        module, "PDFRobot", "Reads a PDF file with searches: its screen is the current page.");
    def_reading(
        robot, "parse", "pdf_file", py::int_(0),
        [](std::shared_ptr<PDFRobot> robot, const Path& file, Texts skip_chars, Strategy strategy,
           std::optional<int> page_id, bool only_digital, bool auto_rotation) {
            auto options = parse_options(skip_chars, strategy, page_id, only_digital, auto_rotation);
            without_lock([&] { robot->parse(file, options); });
            // The class is held by shared pointer, so scripts get back the very object they called
            // and can chain calls.
            return robot;
        },
        "Makes a file the current one. With only_digital, scanned files are left out.");
    // Unlike parse, this hands on what the robot's own add_file returns, so scripts have to go on
    // with the result.
    def_reading(
        robot, "add_file", "pdf_file", py::int_(0),
        [](PDFRobot& robot, const Path& file, Texts skip_chars, Strategy strategy, std::optional<int> page_id,
           bool only_digital, bool auto_rotation) {
            auto options = parse_options(skip_chars, strategy, page_id, only_digital, auto_rotation);
            return without_lock([&] { return robot.add_file(file, options); });
        },
        "A robot for the current file and this one.");
    // Reading `pages` goes through without_lock because it may draw a lot; assigning moves the
    // converted pictures into the robot. Each call of __iter__ makes a new FilesOfRobot, which
    // starts at the first file.
    robot
        .def("set_page", &PDFRobot::set_page, py::arg("page_index"), unlocked(),
             "Makes a page the screen; negative numbers count from the end.")
        .def_property_readonly("source_file", &PDFRobot::source_file,
                               "The path of the current file, or None.")
        .def_property_readonly("convert_dpi", &PDFRobot::convert_dpi,
                               "Pixels an inch of the pages' pictures.")
        .def_property_readonly("current_page", &PDFRobot::current_page,
                               "The index of the current page, or None.")
        .def_property_readonly("number_of_pages", &PDFRobot::number_of_pages, "Of the current file.")
        .def_property_readonly("comments", &PDFRobot::comments, "The notes on the pages.")
        .def_property_readonly("file_attachments", &PDFRobot::file_attachments, "The files in the file.")
        .def_property_readonly("is_digital", &PDFRobot::is_digital,
                               "Whether the file itself tells its texts.")
        .def_property(
            "pages", [](const PDFRobot& robot) { return without_lock([&] { return robot.pages(); }); },
            [](PDFRobot& robot, std::vector<Screen> pages) { robot.set_pages(std::move(pages)); },
            "The pages as pictures. Asking for them draws them all.")
        .def("switch_to_ocr", &PDFRobot::switch_to_ocr, unlocked(),
             "Searches what recognition reads on the pages. In a with block only for that long.")
        .def("switch_to_pdf_text", &PDFRobot::switch_to_pdf_text, unlocked(),
             "Searches the texts of the file itself. In a with block only for that long.")
        .def("register_pdf_changed_subscriber", &subscribe, py::arg("subscriber"),
             "Calls a function whenever another file became the current one.")
        .def("__len__", &PDFRobot::size)
        .def("__iter__", [](std::shared_ptr<PDFRobot> robot) { return FilesOfRobot(std::move(robot)); })
        .def("__repr__", &PDFRobot::text_form);
    bind_editing(robot);

    // Python expects an iterator to return itself from __iter__. The class may be bound after the
    // method of PDFRobot that returns it, since pybind11 looks the type up when it converts a
    // result.
    py::class_<FilesOfRobot>(module, "FilesOfRobot", "Makes one file after the other the current one.")
        .def("__iter__", [](py::object self) { return self; })
        .def("__next__", &FilesOfRobot::next);

    // PDFRobot is polymorphic, so pybind11 shows a MultiPDFRobot behind a PDFRobot pointer as this
    // class. That way the results of create_pdf_robot and of iteration have the methods below too.
    py::class_<MultiPDFRobot, PDFRobot, std::shared_ptr<MultiPDFRobot>> several(
        module, "MultiPDFRobot", "Reads several PDF files. One of them is the current one, or none.");
    def_reading(
        several, "add_files_to_process", "pdf_files", py::none(),
        [](MultiPDFRobot& robot, const std::vector<Path>& files, Texts skip_chars, Strategy strategy,
           std::optional<int> page_id, bool only_digital, bool auto_rotation) {
            auto options = parse_options(skip_chars, strategy, page_id, only_digital, auto_rotation);
            without_lock([&] { robot.add_files_to_process(files, options); });
        },
        "Reads files. Afterwards none is the current one.");
    several.def_property_readonly("loaded_files", &MultiPDFRobot::loaded_files, "The names of the files.")
        .def("set_pdf", &MultiPDFRobot::set_pdf, py::arg("file_name"), py::arg("page_id") = 0, unlocked(),
             "Makes a file the current one.");

    module.def("create_pdf_robot", &create_robot, py::arg("pdf_path") = py::none(),
               py::arg("pdf_convert_timeout") = 30, py::arg("dpi") = MAX_PDF_DPI,
               py::arg("poppler_path") = py::none(), py::arg("only_digital") = false,
               py::arg("global_context") = py::none(), unlocked(),
               "A robot for a PDF file, or for a list of them. Time-out and path have no effect any more.");
    module.def(
        "find_and_cut_pages",
        [](PDFRobot& robot, const std::optional<Path>& output_dir) {
            // Makes the action with output_dir set and its other fields at their defaults, then
            // runs it on the robot at once.
            return without_lock([&] { return PDFFindAndCutPages{.output_dir = output_dir}(robot); });
        },
        py::arg("robot"), py::arg("output_dir") = py::none(),
        "Cuts off what follows the pages that a document counts.");
}

}
