/*
 * Joins invoice lines that run on into each other to paragraphs of one text, and finds the
 * sentences in that text. A paragraph grows row by row: the lines of a row are gathered from left
 * to right, then the line below the first of them is tested for whether it goes on. Lines already
 * used are remembered, so that a later start or a line below does not take them again. Parts keep
 * where their lines begin in the joined text, which leads from a byte back to its line.
 */
#include "local_cloud/invoices/paragraphs.h"

#include "local_cloud/invoices/values.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace tarvik::local_cloud {
namespace {

constexpr int WORDS_OF_SENTENCE = 5; // at least, in a line that fills its row
constexpr double CLOSE = 0.8;        // so far apart are lines at most, in their heights
constexpr double WIDE_BLANK = 1.2;   // at most, in heights of a line
constexpr double SAME_LETTERS = 1.3; // so much may the heights of two lines differ

class Paragraphs
{
public:
    explicit Paragraphs(const InvoiceLines& lines) : lines_(lines) {}

    std::vector<Paragraph> all()
    {
        std::vector<Paragraph> result;
        for (const InvoiceLine& line : lines_.all()) {
            if (line.is_continued || taken_.contains(&line))
                continue;
            Paragraph paragraph;
            // The argument is worked out before the call, so the whole row is in taken_ when
            // next_row looks below it.
            for (const InvoiceLine* row = &line; row;)
                row = next_row(*row, add_row(paragraph, *row));
            result.push_back(std::move(paragraph));
        }
        return result;
    }

private:
    const InvoiceLine* after(const InvoiceLine& line) const // in its row
    {
        // Steps through the list itself, so the reference must be to an element of lines_.all(),
        // not to a copy.
        const InvoiceLine* next = &line + 1;
        if (next < lines_.all().data() + lines_.all().size() && next->is_continued)
            return next;
        // Some printers leave a wide blank behind each sentence.
        next = line.text().ends_with('.') && words_of(line) > 1 ? lines_.right_of(line) : nullptr;
        return next && !taken_.contains(next) &&
                       next->area.x_min - line.area.x_max < WIDE_BLANK * line.area.height() &&
                       std::abs(next->area.y_min - line.area.y_min) < line.area.height() / 4
                   ? next
                   : nullptr;
    }

    static std::ptrdiff_t words_of(const InvoiceLine& line)
    {
        return std::ranges::count_if(line.words,
                                     [](const Phrase::Word& word) { return has_letters(word.plain); });
    }

    // How many words it has.
    std::ptrdiff_t add_row(Paragraph& paragraph, const InvoiceLine& row)
    {
        static const Regex BROKEN(R"([[:lower:]]-$)"), SMALL_LETTER("^[[:lower:]]");
        std::ptrdiff_t words = 0;
        for (const InvoiceLine* line = &row; line; line = after(*line)) {
            taken_.insert(line);
            words += words_of(*line);
            std::string& text = paragraph.text;
            // "Rech-" and "nung" become "Rechnung"; before a capital or a digit the hyphen stays,
            // and a space follows it.
            if (line == &row && BROKEN.find(text) && SMALL_LETTER.find(line->text()))
                text.pop_back();
            else if (!text.empty())
                text += line->is_separated ? " | " : " ";
            // Stored after the separator is added, so a separator belongs to the part before it.
            paragraph.parts.push_back({text.size(), line});
            text += line->text();
        }
        return words;
    }

    // Only the first line of the row is measured, but the words of the whole row count. "Zahlbar
    // bis" has just two, yet its last word lets "14.03.2024" follow.
    const InvoiceLine* next_row(const InvoiceLine& row, std::ptrdiff_t words) const
    {
        static const Regex SMALL_LETTER(R"(^[[:lower:]])"), LABEL(R"(^[^:]{1,30}:|:$)"),
            OPEN(R"((?<!\w)(?i:vom|bis|zum|of|by|before|dated|ze dne|do|na účet)$)"); // more must follow
        const InvoiceLine* next = lines_.below(row);
        if (!next || next->is_continued || taken_.contains(next) || LABEL.find(next->text()))
            return nullptr;
        // With a height of 10, the line below may be 8 to 12 high, and the gap must be under 8.
        const double height = row.area.height(), ratio = next->area.height() / height;
        const bool is_aligned = std::abs(next->area.x_min - row.area.x_min) < height / 2;
        const bool is_close = next->area.y_min - row.area.y_max < CLOSE * height;
        return is_aligned && is_close && ratio < SAME_LETTERS && ratio > 1 / SAME_LETTERS &&
                       (words >= WORDS_OF_SENTENCE || (words > 1 && SMALL_LETTER.find(next->text())) ||
                        OPEN.find(row.text()))
                   ? next
                   : nullptr;
    }

    const InvoiceLines& lines_;
    // Never emptied, so a second call of all() would return nothing.
    std::set<const InvoiceLine*> taken_;
};

}

// Starts ascend, so the last one not beyond the byte wins; a byte past the end gives the last
// part.
std::size_t Paragraph::part_at(std::size_t byte) const
{
    std::size_t part = 0;
    while (part + 1 < parts.size() && parts[part + 1].start <= byte)
        ++part;
    return part;
}

std::size_t Paragraph::end_of(std::size_t part) const
{
    return part + 1 < parts.size() ? parts[part + 1].start : text.size();
}

// In "Zahlbar sofort. Danke." byte 3 gives 0 to 16, with the space, and byte 16 gives 16 to 22.
// "Nr." ends no sentence, nor does the day in "14. Mai", but " | " does.
std::pair<std::size_t, std::size_t> Paragraph::sentence_at(std::size_t byte) const
{
    static const Regex END(
        R"((?:\d{4}|[€%)]|(?<!\w)(?!(?i:str|nr|no|inh|tel|fax|abs|art|std|stk|inkl|incl|exkl|excl|zzgl|abzgl|zuzgl|bzgl|bzw|evtl|ggf|gem|vgl|)"
        R"(max|min|dr|prof|ing|mag|dipl|hr|fr|st|co|ltd|inc|ref|attn|dept|acct?|approx|ul|tzv|resp|spol|lt|ev|rev|mr|mrs|ms|messrs|)"
        R"(jan|feb|mar|apr|jun|jul|aug|sept?|okt|oct|nov|de[cz])\b)[^\W\d]{2,})[.!?] ?(?=[[:upper:]](?:[[:lower:]]| ))| \| )");
    std::size_t start = 0;
    for (auto end = END.find(text); end; end = END.find(text, end->end)) {
        if (end->end > byte)
            return {start, end->end};
        start = end->end;
    }
    return {start, text.size()};
}

std::vector<Paragraph> paragraphs_of(const InvoiceLines& lines)
{
    return Paragraphs(lines).all();
}

}
