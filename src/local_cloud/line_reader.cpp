#include "local_cloud/line_reader.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <omp.h>
#include <tesseract/baseapi.h>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

const char* data_name(Language language)
{
    switch (language) {
    case Language::CZECH:
        return "ces";
    case Language::GERMAN:
        return "deu";
    default:
        return "eng";
    }
}

// Recognisers are made by several threads at a time, but this variable belongs to the whole process.
void silence_messages()
{
    [[maybe_unused]] static const bool SILENT =
        tesseract::TessBaseAPI().SetVariable("debug_file", "/dev/null");
}

std::string text_of(tesseract::ResultIterator& place, tesseract::PageIteratorLevel level)
{
    std::unique_ptr<char[]> text(place.GetUTF8Text(level));
    return text ? text.get() : "";
}

}

std::string ReadWord::text() const
{
    std::string text;
    for (const Letter& letter : letters)
        text += letter.text;
    return text;
}

int ReadWord::spelt() const
{
    std::u32string text = to_code_points(this->text());
    return static_cast<int>(std::count_if(text.begin(), text.end(), [](char32_t c) { return u_isalpha(c); }));
}

std::string Reading::text() const
{
    std::string text;
    for (const ReadWord& word : words)
        text += (text.empty() ? "" : " ") + word.text();
    return text;
}

double Reading::confidence() const
{
    double sum = 0;
    std::size_t letters = 0;
    for (const ReadWord& word : words) {
        sum += word.confidence * word.letters.size();
        letters += word.letters.size();
    }
    return letters > 0 ? sum / letters : 0;
}

double Reading::clearness() const
{
    double sum = 0;
    std::size_t letters = 0;
    for (const ReadWord& word : words)
        for (const Letter& letter : word.letters) {
            sum += letter.confidence;
            ++letters;
        }
    return letters > 0 ? sum / letters : 0;
}

struct LineReader::Recogniser
{
    tesseract::TessBaseAPI api;
};

LineReader::LineReader(Language language) : recogniser_(std::make_unique<Recogniser>())
{
    silence_messages();
    tesseract::TessBaseAPI& api = recogniser_->api;
    if (api.Init(nullptr, data_name(language), tesseract::OEM_LSTM_ONLY) != 0)
        throw RuntimeError(std::string("The text recognition data '") + data_name(language) +
                           "' is missing. Install the package tesseract-ocr-" + data_name(language) + ".");
    api.SetPageSegMode(tesseract::PSM_SINGLE_LINE);
    api.SetVariable("tessedit_do_invert", "0"); // lines come black on white
}

LineReader::~LineReader() = default;

Reading LineReader::read(const cv::Mat& line)
{
    // Each line has a thread of its own already; the recogniser's would only stand in each other's way.
    omp_set_max_active_levels(0);
    tesseract::TessBaseAPI& api = recogniser_->api;
    api.SetImage(line.data, line.cols, line.rows, 1, static_cast<int>(line.step));
    api.SetSourceResolution(200); // keeps it from guessing
    Reading reading;
    if (api.Recognize(nullptr) != 0)
        return reading;
    std::unique_ptr<tesseract::ResultIterator> place(api.GetIterator());
    if (!place)
        return reading;
    do {
        if (place->Empty(tesseract::RIL_SYMBOL))
            continue;
        if (reading.words.empty() || place->IsAtBeginningOf(tesseract::RIL_WORD)) {
            reading.words.emplace_back();
            reading.words.back().confidence = place->Confidence(tesseract::RIL_WORD);
            reading.words.back().known = api.IsValidWord(text_of(*place, tesseract::RIL_WORD).c_str()) != 0;
        }
        Letter letter{.text = text_of(*place, tesseract::RIL_SYMBOL),
                      .confidence = place->Confidence(tesseract::RIL_SYMBOL)};
        int top = 0, bottom = 0;
        place->BoundingBox(tesseract::RIL_SYMBOL, &letter.left, &top, &letter.right, &bottom);
        if (!letter.text.empty() && letter.text != " ")
            reading.words.back().letters.push_back(std::move(letter));
    } while (place->Next(tesseract::RIL_SYMBOL));
    std::erase_if(reading.words, [](const ReadWord& word) { return word.letters.empty(); });
    return reading;
}

}
