#pragma once

#include "tarvik/pdf/components.h"
#include "tarvik/pdf/page_images.h"
#include "tarvik/pdf/robot_services.h"
#include "tarvik/pdf/text_image_writer.h"
#include "tarvik/robot/robots.h"

namespace tarvik {

class MultiPDFRobot;

struct ParseOptions : DigitalTextOptions
{
    std::optional<int> page_id = 0; // the page to begin with; nothing = none
    bool only_digital = false;      // leaves out scanned files
    bool auto_rotation = false;     // straightens scans; experimental
};

// Reads a PDF file with the searches that other robots use on a live screen: its screen is the current page.
// Texts come from the file itself, or, for scans, from recognition.
class PDFRobot : public StaticRobot
{
public:
    explicit PDFRobot(std::shared_ptr<PDFServiceFactory> service_factory, int dpi = MAX_PDF_DPI);
    void close() override;

    // Throws FileNotFoundError, IsADirectoryError, PDFEncryptionError for a file with a password, PDFError
    // for one that cannot be read. After the last two, and after a file that was left out, there is no
    // current file.
    virtual void parse(const std::filesystem::path& pdf_file, const ParseOptions& options = {});

    // A robot for this file and another one. It works with the screen of this robot.
    virtual std::shared_ptr<MultiPDFRobot> add_file(const std::filesystem::path& pdf_file,
                                                    const ParseOptions& options = {});

    void
    set_page(std::optional<int> page_index); // negative ones count from the end; throws PDFIndexPageError
    std::optional<int> current_page() const;
    int number_of_pages() const;
    std::vector<Screen> pages() const; // draws all of them
    Screen page(int index) const;      // draws one, if it was not drawn yet
    void set_pages(std::vector<Screen> pages);

    std::optional<std::filesystem::path> source_file() const;
    int convert_dpi() const; // pixels an inch of the pages' pictures
    bool is_digital() const; // whether the texts come from the file itself
    std::vector<PDFComment> comments() const;
    std::vector<PDFAttachment> file_attachments() const;

    // Which texts searches read. The document decides; a script may differ, for a while or until the next
    // file.
    std::shared_ptr<SwitchStateContext> switch_to_ocr();
    std::shared_ptr<SwitchStateContext> switch_to_pdf_text(); // throws ValueError for a scan

    // Called without arguments when another document became the current one, as long as the result lives.
    [[nodiscard]] Subscribers::Subscription on_pdf_changed(std::function<void()> function);
    void register_pdf_changed_subscriber(std::function<void()> function); // as long as the robot lives

    // Deprecated, but for `save`: the actions PDFAddText, PDFAddImage, PDFMergeFiles and PDFFindAndCutPages.
    void add_text(const std::string& text, int x, int y, PDFTextFonts font = PDFTextFonts::TIMES_ROMAN,
                  int size = 12);
    void add_image(const std::filesystem::path& image, int x, int y, const PicturePlace& place = {});
    bool is_modified() const;
    void save(const std::filesystem::path& path);
    std::filesystem::path merge_files_into_pdf(const std::vector<std::filesystem::path>& files);
    std::filesystem::path cut_pdf_to_valid_pages();

    virtual std::size_t size() const; // how many files it holds
    std::string text_form() const override;

protected:
    // All that is known of one file.
    struct Document
    {
        std::filesystem::path file;
        std::unique_ptr<PageImages> pages;
        PDFComponents data;
        std::optional<PDFTextImageWriter> writer;
        std::shared_ptr<RecognitionState> digital_texts = std::make_shared<RecognitionState>();
        std::shared_ptr<RecognitionState> recognised_texts = RecognitionState::of_scans();
        std::map<std::string, std::size_t> known_words =
            {}; // how many of a picture searches know, by its SHA-1

        void know(const Screen& page, const std::vector<BoundBox>& words);
    };
    using DocumentPtr = std::shared_ptr<Document>;

    const DocumentPtr& document() const { return document_; }
    void make_current(DocumentPtr document, std::optional<int> page_id);
    void clear(); // no document is the current one
    TarvikLoggerAdapter logger() const;

private:
    DocumentPtr load(const std::filesystem::path& pdf_file, const ParseOptions& options);
    Document& editable();
    void show_changed_document(Document& document);
    void tell_texts(Document& document, int index, const Screen& page) const;
    Screen draw(DocumentPtr document, int index) const; // shares it: another thread may close the robot
    void hide_masked_texts();
    const std::filesystem::path& storage();

    const std::shared_ptr<PDFServiceFactory> services_;
    const int max_dpi_;
    const std::shared_ptr<RecognitionState> first_state_; // of the recognition, before there was a document
    const std::string ocr_data_group_;
    DocumentPtr document_;
    std::optional<int> current_page_;
    Subscribers pdf_changed_;
    std::vector<Subscribers::Subscription> kept_subscriptions_;
    Subscribers::Subscription masks_changed_;
    std::unique_ptr<TemporaryFileStorage> storage_;
};

// Holds several files, one of which may be the current one.
class MultiPDFRobot : public PDFRobot
{
public:
    using PDFRobot::PDFRobot;
    void close() override;

    // Makes a file that was read before the current one.
    void parse(const std::filesystem::path& pdf_file, const ParseOptions& options = {}) override;
    std::shared_ptr<MultiPDFRobot> add_file(const std::filesystem::path& pdf_file,
                                            const ParseOptions& options = {}) override; // gives itself
    // Reads them all. Afterwards none is the current one.
    void add_files_to_process(const std::vector<std::filesystem::path>& pdf_files,
                              const ParseOptions& options = {.page_id = {}});

    std::vector<std::string> loaded_files() const; // their names, in the order in which they came
    void set_pdf(const std::string& file_name, std::optional<int> page_id = 0);
    using PDFRobot::clear;

    std::size_t size() const override { return files_.size(); }

private:
    friend class PDFRobot;
    void keep(DocumentPtr document);
    std::string name_of(const std::filesystem::path& pdf_file) const;

    std::vector<std::pair<std::string, DocumentPtr>> files_;
};

struct PDFRobotOptions
{
    int dpi = MAX_PDF_DPI; // at most so many pixels an inch
    bool only_digital = false;
    std::shared_ptr<GlobalContext> global_context;
};

// Without a path the robot waits for `parse`.
std::shared_ptr<PDFRobot> create_pdf_robot(const std::optional<std::filesystem::path>& pdf_path = {},
                                           const PDFRobotOptions& options = {});
std::shared_ptr<MultiPDFRobot> create_pdf_robot(const std::vector<std::filesystem::path>& pdf_paths,
                                                const PDFRobotOptions& options = {});

}
