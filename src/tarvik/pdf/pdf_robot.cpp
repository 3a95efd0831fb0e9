/*
 * Opens a PDF file as a Document, makes it the current one and shows its pages as the robot's
 * screen. parse calls load and then make_current, which gives recognition the state that fits the
 * document and goes to a page with set_page. Digital words are stored in digital_texts under the
 * SHA-1 of a picture, so a picture has to pass through know before searches can find them on it.
 * Changes go through the document's writer and end in show_changed_document, which draws the page
 * anew.
 */
#include "tarvik/pdf/pdf_robot.h"

#include "tarvik/base/host.h"
#include "tarvik/pdf/cut.h"
#include "tarvik/pdf/modify.h"
#include "tarvik/pdf/straighten.h"
#include "tarvik/robot/close_all.h"
#include "tarvik/runner/image_collector_proxy.h"
#include "tarvik/runner/static_runner_manager.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr double MOST_OF_A_WORD = 0.1; // that a mask may cover before the word is hidden

void warn_of_old_method(const std::string& replacement)
{
    warn_deprecated("This method is deprecated and will be removed in future version. Use instead "
                    "'tarvik.actions.documents.pdf." +
                    replacement + "' action.");
}

bool is_hidden(const BoundBox& word, const std::vector<ScreenMask>& masks)
{
    // Each mask is measured alone. Of a word of 100 by 20 pixels, a mask may cover 150 of the 2000
    // without effect; with 250 the word is hidden.
    return std::ranges::any_of(masks, [&](const ScreenMask& mask) {
        return word.area_inside_to_full_ratio(mask.box) > MOST_OF_A_WORD;
    });
}

}

// The state and the cache group are noted before this robot has a document, for clear to put them
// back. The mask subscription holds a bare `this`; as the member is declared after document_ and
// current_page_, it is destroyed before them.
PDFRobot::PDFRobot(std::shared_ptr<PDFServiceFactory> service_factory, int dpi)
    : StaticRobot(service_factory), services_(std::move(service_factory)), max_dpi_(dpi),
      first_state_(services_->recognition_service()->state()),
      ocr_data_group_(services_->search_object_service()->cache_data_group()),
      masks_changed_(services_->pdf_mask_service()->on_update.add([this] { hide_masked_texts(); }))
{
}

TarvikLoggerAdapter PDFRobot::logger() const
{
    return get_logger_advanced("core.robots." + type_name(typeid(*this)), robot_id());
}

void PDFRobot::close()
{
    // The document goes first: clear still talks to the services, and a writer works in the
    // directory that storage_ holds.
    close_all({[&] { clear(); }, [&] { storage_.reset(); }, [&] { StaticRobot::close(); }});
}

void PDFRobot::parse(const std::filesystem::path& pdf_file, const ParseOptions& options)
{
    // Both checks come before clear, so a wrong path leaves the current document as it was. Once
    // clear has run, a failure in load leaves none.
    if (!std::filesystem::exists(pdf_file))
        throw FileNotFoundError("File '" + pdf_file.string() + "' not found!");
    if (std::filesystem::is_directory(pdf_file))
        throw IsADirectoryError("Expected file path but directory '" + pdf_file.string() + "' found!");
    logger().info("Parsing pdf-file: '" + pdf_file.string() + "'");
    clear();
    if (DocumentPtr document = load(pdf_file, options))
        make_current(std::move(document), options.page_id);
}

PDFRobot::DocumentPtr PDFRobot::load(const std::filesystem::path& pdf_file, const ParseOptions& options)
{
    auto document = std::make_shared<Document>();
    document->file = pdf_file;
    // What this throws ends the loading, while a PDFError from the extraction of texts below only
    // makes the file count as a scan.
    document->pages = std::make_unique<PageImages>(pdf_file, MAX_PDF_IMAGE_SIZE, max_dpi_);
    int number_of_pages = static_cast<int>(document->pages->size());

    ExtractOptions extract{options};
    // The resolution that was really chosen, which may be lower than max_dpi_: the boxes of the
    // words must fit the pictures.
    extract.dpi = document->pages->dpi();
    extract.with_images = false; // a file of scans would fill the memory with them
    try {
        document->data = extract_digital_data(*services_, pdf_file, extract);
    } catch (const PDFError& error) { // the pages can be drawn all the same
        logger().debug("Exception occurred while parsing PDF text, using OCR instead: " + error.message());
    }
    // Boxes and pictures are matched by page index, so both must count the same pages. With texts
    // for 9 pages and 10 pictures the file is read by recognition instead.
    bool is_digital = document->data.is_digital && document->data.number_of_pages == number_of_pages;
    document->data.is_digital = is_digital;
    document->data.number_of_pages = number_of_pages;
    if (is_digital) {
        logger().debug("Digital text extraction successful, using PDF text");
    } else {
        ++services_->metrics_storage()->pdf_ocr;
        logger().debug("Digital text extraction unsuccessful, using OCR text");
    }
    if (options.only_digital && !is_digital) {
        logger().warning("File '" + pdf_file.string() + "' cannot be read digitally, skipping it");
        return nullptr;
    }
    if (options.auto_rotation && !is_digital) {
        warn("Auto-rotation is an experimental feature! Be wary that behaviour may change in future "
             "releases.");
        logger().debug("Auto-rotating PDF pages");
        // Set before any page is asked for, as it works on pictures when they are drawn. Digital
        // files are left alone: their boxes would not fit a turned picture.
        document->pages->after_drawing(straightened);
    }
    return document;
}

void PDFRobot::make_current(DocumentPtr document, std::optional<int> page_id)
{
    // The document must not be null, and has to be in place before switch_to_pdf_text, which asks
    // is_digital.
    document_ = std::move(document);
    current_page_.reset();
    if (document_->data.is_digital)
        switch_to_pdf_text();
    else
        switch_to_ocr();
    // Subscribers see the new document with its texts chosen, but no current page yet.
    pdf_changed_.notify();
    set_page(page_id);
}

void PDFRobot::clear()
{
    // Without a document nothing is touched, so a state that somebody else has set in the shared
    // services stays.
    if (!document_)
        return;
    document_ = nullptr;
    current_page_.reset();
    services_->recognition_service()->set_state(first_state_);
    services_->search_object_service()->set_cache_data_group(ocr_data_group_);
    if (auto runner = std::dynamic_pointer_cast<StaticRunnerManager>(services_->runner_manager()))
        runner->delete_image();
}

std::shared_ptr<MultiPDFRobot> PDFRobot::add_file(const std::filesystem::path& pdf_file,
                                                  const ParseOptions& options)
{
    // The resolution of the current document becomes the upper limit for the files of the new
    // robot.
    auto robot = std::make_shared<MultiPDFRobot>(services_, convert_dpi());
    services_->global_context()->register_service(robot); // its runner is at work already
    // Both robots then share one Document, with its drawn pages, known texts and changes.
    if (document_)
        robot->keep(document_);
    robot->add_files_to_process({pdf_file}, options);
    return robot;
}

// What recognition found there beside the texts stays, if they are the same.
void PDFRobot::Document::know(const Screen& page, const std::vector<BoundBox>& words)
{
    // The number of words stands for the list. A new picture is stored, a second call with the
    // same number returns before it can overwrite the entry, and 13 words after 12 are stored
    // again. A new entry already holds the number, hence the test of is_new.
    auto [known, is_new] = known_words.try_emplace(page.sha1(), words.size());
    if (!is_new && known->second == words.size())
        return;
    known->second = words.size();
    digital_texts->store(page.sha1(), {.call_ocr = true, .ocr_data = words});
}

// Which texts are known to stand on a page.
void PDFRobot::tell_texts(Document& document, int index, const Screen& page) const
{
    // For a scan there is nothing to tell. The index is valid for page_boxes because load compared
    // the numbers of pages.
    if (document.data.is_digital)
        document.know(page, document.data.page_boxes[index]);
}

Screen PDFRobot::draw(DocumentPtr document, int index) const
{
    Screen page = document->pages->page(static_cast<std::size_t>(index));
    tell_texts(*document, index, page);
    return page;
}

void PDFRobot::set_page(std::optional<int> page_index)
{
    if (!page_index)
        return;
    int count = number_of_pages();
    // Of 5 pages, -1 is index 4, while -6 becomes -1 and throws. Without a document the count is
    // 0, so every index throws before draw would need the document.
    int index = *page_index < 0 ? *page_index + count : *page_index;
    if (index < 0 || index >= count)
        throw PDFIndexPageError(fmt::format("File '{}' contains only {} pages",
                                            document_ ? document_->file.string() : "None", count));
    logger().debug(fmt::format("Set page - {}", *page_index));
    set_image({.screen = draw(document_, index)});
    // Changed only after drawing has succeeded, so a page that fails leaves the old number;
    // hide_masked_texts needs the new one.
    current_page_ = index;
    hide_masked_texts();
}

// Recognition sees only what masks leave of a picture; digital texts know nothing of masks.
void PDFRobot::hide_masked_texts()
{
    if (!is_digital() || !current_page_)
        return;
    auto masks = services_->mask_service()->iter_masks();
    logger().debug("Applying screen-mask");
    // A copy, so that words come back when a mask is removed. The masked picture has its own SHA-1
    // and gets the shorter list; the entry of the bare page keeps all words.
    auto words = document_->data.page_boxes[*current_page_];
    std::erase_if(words, [&](const BoundBox& word) { return is_hidden(word, masks); });
    Screen masked = services_->image_collector_service()->get_current_screen();
    document_->know(masked, words);
}

std::optional<int> PDFRobot::current_page() const
{
    return current_page_;
}

int PDFRobot::number_of_pages() const
{
    return document_ ? static_cast<int>(document_->pages->size()) : 0;
}

std::vector<Screen> PDFRobot::pages() const
{
    const DocumentPtr document = document_; // another thread may close the robot meanwhile
    if (!document)
        return {};
    std::vector<Screen> pages = document->pages->all();
    for (int index = 0; const Screen& page : pages)
        tell_texts(*document, index++, page);
    return pages;
}

Screen PDFRobot::page(int index) const
{
    return draw(document_, checked_page(index, number_of_pages()));
}

void PDFRobot::set_pages(std::vector<Screen> pages)
{
    // Keeps the resolution, in whose pixels the boxes of the words are given. The screen shows the
    // old picture until set_page is called.
    if (document_)
        document_->pages = std::make_unique<PageImages>(std::move(pages), document_->pages->dpi());
}

std::optional<std::filesystem::path> PDFRobot::source_file() const
{
    return document_ ? std::optional(document_->file) : std::nullopt;
}

int PDFRobot::convert_dpi() const
{
    // Before a file is parsed, this is only the upper limit.
    return document_ ? document_->pages->dpi() : max_dpi_;
}

bool PDFRobot::is_digital() const
{
    return document_ && document_->data.is_digital;
}

std::vector<PDFComment> PDFRobot::comments() const
{
    return document_ ? document_->data.comments : std::vector<PDFComment>();
}

std::vector<PDFAttachment> PDFRobot::file_attachments() const
{
    return document_ ? document_->data.file_attachments : std::vector<PDFAttachment>();
}

std::shared_ptr<SwitchStateContext> PDFRobot::switch_to_ocr()
{
    // Each document has a state of its own for recognised texts, so results do not mix between
    // files. Without a document it is the state from before.
    return make_setting<SwitchStateContext>(
        services_->recognition_service(), services_->search_object_service(),
        document_ ? document_->recognised_texts : first_state_, "OCR", ocr_data_group_);
}

std::shared_ptr<SwitchStateContext> PDFRobot::switch_to_pdf_text()
{
    // Covers both a scan and a robot without a document, so document_ can be used below.
    if (!is_digital())
        throw ValueError("No text has been extracted from the PDF.");
    return make_setting<SwitchStateContext>(services_->recognition_service(),
                                            services_->search_object_service(), document_->digital_texts,
                                            "PDF", "pdf");
}

Subscribers::Subscription PDFRobot::on_pdf_changed(std::function<void()> function)
{
    return pdf_changed_.add(std::move(function));
}

void PDFRobot::register_pdf_changed_subscriber(std::function<void()> function)
{
    kept_subscriptions_.push_back(on_pdf_changed(std::move(function)));
}

const std::filesystem::path& PDFRobot::storage()
{
    // Made at first need, so a robot that only reads creates no directory. The reference is valid
    // until close.
    if (!storage_)
        storage_ = std::make_unique<TemporaryFileStorage>();
    return storage_->root_path();
}

PDFRobot::Document& PDFRobot::editable()
{
    if (!document_)
        throw PDFError("No PDF file has been parsed yet!");
    if (!current_page_)
        throw PDFError("No page has been set yet!");
    // One writer for each document, made at the first change and then kept, so that later changes
    // build on earlier ones.
    if (!document_->writer)
        document_->writer.emplace(document_->file, document_->pages->dpi(), storage());
    return *document_;
}

void PDFRobot::show_changed_document(Document& document)
{
    // The old pictures no longer show the file. set_page then draws the current page, stores its
    // words under the new SHA-1 and applies the masks again.
    document.pages =
        std::make_unique<PageImages>(document.writer->current_file(), MAX_PDF_IMAGE_SIZE, max_dpi_);
    set_page(current_page_);
}

void PDFRobot::add_text(const std::string& text, int x, int y, PDFTextFonts font, int size)
{
    warn_of_old_method("PDFAddText");
    Document& document = editable();
    logger().info(fmt::format("-> Add text '{}' to the PDF file '{}'", text, document.file.string()));
    auto words = document.writer->add_text_to_pdf(text, x, y, font, size, *current_page_);
    // Must come before show_changed_document, which tells the words of the page to the searches.
    if (document.data.is_digital) // on a scan, recognition finds them
        std::ranges::move(words, std::back_inserter(document.data.page_boxes[*current_page_]));
    show_changed_document(document);
}

void PDFRobot::add_image(const std::filesystem::path& image, int x, int y, const PicturePlace& place)
{
    warn_of_old_method("PDFAddImage");
    Document& document = editable();
    logger().info(
        fmt::format("-> Add image '{}' to the PDF file '{}'", image.string(), document.file.string()));
    document.writer->add_image_to_pdf(image, x, y, place, *current_page_);
    show_changed_document(document);
}

bool PDFRobot::is_modified() const
{
    return document_ && document_->writer && document_->writer->is_modified();
}

void PDFRobot::save(const std::filesystem::path& path)
{
    if (!document_)
        throw PDFError("No PDF file has been parsed yet!");
    logger().info("-> Saving the PDF file to '" + path.string() + "'");
    // Without a writer nothing was changed, and the file is opened again from its own path.
    if (document_->writer)
        document_->writer->save_pdf(path);
    else
        pdf::File(document_->file).save(path);
}

std::filesystem::path PDFRobot::merge_files_into_pdf(const std::vector<std::filesystem::path>& files)
{
    warn_of_old_method("PDFMergeFiles");
    // The full name is needed: inside the class, the bare one would find this method. No parsed
    // document is required, and the result goes to the robot's temporary storage.
    return tarvik::merge_files_into_pdf(files, storage());
}

std::filesystem::path PDFRobot::cut_pdf_to_valid_pages()
{
    warn_of_old_method("PDFFindAndCutPages");
    if (!document_)
        throw FileNotFoundError("No PDF file has been parsed yet!");
    return PDFFindAndCutPages{.output_dir = storage()}(*this);
}

std::size_t PDFRobot::size() const
{
    return document_ ? 1 : 0;
}

std::string PDFRobot::text_form() const
{
    // typeid of the object gives the class it really has, so a MultiPDFRobot shows its own name.
    return fmt::format("<{} '{}'/>", type_name(typeid(*this)), document_ ? document_->file.string() : "None");
}

}
