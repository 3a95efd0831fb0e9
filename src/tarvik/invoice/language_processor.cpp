/*
 * Tells the language of a document from its first page, unless the configuration names it. The
 * text is reduced to lower-case words without digits and compared with two sets of models, whose
 * results are merged by distance. Czech and Slovak are then told apart by typical words. The
 * winner must be a value of Language, or an exception reports the whole ranking.
 */
#include "tarvik/invoice/language_processor.h"

#include "tarvik/base/resources.h"
#include "tarvik/base/text.h"
#include "tarvik/geometry/results.h"
#include "tarvik/invoice/errors.h"
#include "tarvik/pdf/pdf_robot.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <libexttextcat/textcat.h>
#include <memory>
#include <span>

namespace tarvik {

namespace {

struct Match
{
    std::string language;
    int distance = 0;
};

// Compares a text with five languages, which a file in the resources names.
class LanguageModels
{
public:
    // The second argument is the folder of the model files that the configuration file names. The
    // handle is released by textcat_Done.
    explicit LanguageModels(const std::string& file)
        : models_(special_textcat_Init((resource_folder() / file).c_str(), TARVIK_LANGUAGE_MODELS),
                  textcat_Done)
    {
        if (!models_)
            throw ReaderException("The language models in '" TARVIK_LANGUAGE_MODELS
                                  "' cannot be read; install libexttextcat-data.");
        // The library refuses texts shorter than its minimum; 1 lets pages with few words through.
        textcat_SetProperty(models_.get(), TCPROP_MINIMUM_DOCUMENT_SIZE, 1);
    }

    std::vector<Match> matches(const std::string& text) const // those that come close to the best
    {
        // Releasing the buffer needs the model handle as well, so a plain function pointer would
        // not do as the deleter.
        auto release = [this](candidate_t* all) { textcat_ReleaseClassifyFullOutput(models_.get(), all); };
        std::unique_ptr<candidate_t, decltype(release)> all(textcat_GetClassifyFullOutput(models_.get()),
                                                            release);
        // A negative result reports that no classification was made. It is raised to 0 below,
        // since as an unsigned size it would become a huge span.
        int count = textcat_ClassifyFull(models_.get(), text.data(), text.size(), all.get());
        std::vector<Match> matches;
        for (const candidate_t& candidate :
             std::span(all.get(), static_cast<std::size_t>(std::max(count, 0))))
            matches.push_back({candidate.name, candidate.score});
        return matches;
    }

private:
    std::unique_ptr<void, void (*)(void*)> models_;
};

// The best first. Five at a time: when more of them come close, none is told.
std::vector<Match> ranking_of(const std::string& text)
{
    std::vector<Match> ranking = LanguageModels("languages_1.conf").matches(text);
    std::ranges::move(LanguageModels("languages_2.conf").matches(text), std::back_inserter(ranking));
    // A smaller distance is a better match. On a tie the stable sort keeps the languages of the
    // first file ahead.
    std::ranges::stable_sort(ranking, {}, &Match::distance);
    return ranking;
}

// Invoices begin nearly every line with a capital, which alone looks German, and are full of numbers.
std::string plain_words(const std::string& text)
{
    std::string words;
    // A word with any digit in it is dropped whole: "Faktura A4 2024/17 celkem" becomes "faktura
    // celkem ".
    for (const std::string& word : split(replace_all(text, "\n", " "), " "))
        if (word.find_first_of("0123456789") == std::string::npos)
            words += ascii_lower(word) + " ";
    return words;
}

// The two come so close to each other that a few names decide. The words of invoices tell them apart.
std::string czech_or_slovak(const std::string& text, const std::string& otherwise)
{
    // Counts typical words and letters that just one of the two languages uses. Matches don't
    // overlap: the ě within a matched "odběratel" is not counted again, while the ř in "příjemce"
    // counts by itself.
    static const Regex CZECH(
        R"((?i)\b(?:dodavatel|odběratel|celkem|částka|množství|vystavení|úhradě|plnění|součet)\b|[řěů])"),
        SLOVAK(
            R"((?i)\b(?:dodávateľ|odberateľ|celkom|čiastka|množstvo|vystavenia|úhrade|plnenia|faktúr[ay]|dátum|spolu|medzisúčet|daňová)\b|[ľĺŕô])");
    auto count = [&](const Regex& words) {
        int found = 0;
        for (auto match = words.find(text); match; match = words.find(text, match->end))
            ++found;
        return found;
    };
    const int czech = count(CZECH), slovak = count(SLOVAK);
    // A tie, which includes finding none of these words, leaves the decision of the models
    // standing.
    return czech == slovak ? otherwise : czech > slovak ? "cs" : "sk";
}

}

Language language_of(const std::string& text)
{
    std::vector<Match> ranking = ranking_of(plain_words(text));
    std::string best = ranking.empty() ? "unknown" : ranking.front().language;
    // The words are counted in the untouched text, as the patterns ignore case themselves.
    if (best == "cs" || best == "sk")
        best = czech_or_slovak(text, best);
    // The models may name a language that the enumeration lacks, and "unknown" stands for an empty
    // ranking; both end in the exception below.
    if (enum_type(Language{}).with_value(best))
        return enum_from<Language>(best);
    std::vector<std::string> ranks;
    for (const auto& [language, distance] : ranking)
        ranks.push_back(language + ": " + std::to_string(distance));
    throw UnknownLanguage("Unknown language of the document language=" + best + ", rank=[" +
                          join(ranks, ", ") + "]");
}

LanguageProcessor::LanguageProcessor(ReaderConfig config)
    : BaseProcessor(ProcessorNames::LANGUAGE, std::move(config), "LanguageProcessor")
{
}

InvoiceData LanguageProcessor::process(PDFRobot* robot, const ReaderResults&)
{
    InvoiceData result{.language = config_.document_language};
    // With a configured language the robot is not touched, and no models are loaded.
    if (result.language)
        return result;
    // Leaves the robot on its first page.
    robot->set_page(0);
    std::vector<std::string> texts;
    for (const BoundBox& box : convert_get_result_to_list(robot->get({.elements = {Text("")}})))
        texts.push_back(box.text);
    result.language = language_of(join(texts, "\n"));
    return result;
}

}
