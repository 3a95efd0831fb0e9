/*
 * Finds out how many pages a document says it has and drops the pages after that, or splits a file
 * into ranges. For cutting, the first two pages are searched for a counter such as "Page 1 of 3",
 * and its total becomes a range that is copied into a new file. Both actions write through the
 * same page copying function. Searching changes the robot's current screen, so the services that
 * are passed in carry state from one page to the next.
 */
#include "tarvik/pdf/cut.h"

#include "tarvik/base/number_text.h"
#include "tarvik/pdf/file.h"
#include "tarvik/pdf/pdf_robot.h"
#include "tarvik/robot/actions/find.h"
#include "tarvik/search/combinators.h"
#include "tarvik/search/elements.h"
#include "tarvik/search/positional.h"
#include "tarvik/text/regex.h"

namespace tarvik {

namespace {

const std::vector<std::string> PAGE_KEYS{"[Ss]trank?a", "[Pp]ages?", "[Ss]eiten?", "[Ss]tron[ya]?",
                                         R"(str\.?)"};
// Group 1 must stay the total, since that is the group read later: in "1 of 3" it holds "3", while
// the current page number is matched without being captured.
const std::string PAGE_NUMBER = R"((?:-|:|)?\s?\d+\s?(?:/|\\|of|z|sur|von)\s?(\d+))";

std::vector<SearchTarget> patterns(const std::vector<std::string>& regexes)
{
    auto texts = RegexFactory::basic(regexes, 0);
    return {texts.begin(), texts.end()};
}

// A single target goes in, so its boxes are the first entry of the result; no entry at all becomes
// an empty list.
std::vector<BoundBox> find(ServiceFactory& services, SearchTarget target)
{
    ManyBoxes found = GetElements{.elements = {std::move(target)}, .ignore_exception = true}(services);
    return found.empty() ? std::vector<BoundBox>() : std::move(found[0]);
}

// Zero stands for every kind of failure: no box, a box without a regex match, a missing group, or
// digits that do not fit an int. Callers can therefore test the result as a condition.
int number_in(const std::vector<BoundBox>& found)
{
    bool has_match = !found.empty() && found[0].regex_match;
    auto digits = has_match ? found[0].regex_match->group(1) : std::nullopt;
    return digits ? number_from<int>(*digits).value_or(0) : 0;
}

// Tries the cheap case first, where word and counter were recognised as one text: "Page 1 of 3"
// matches the second key followed by the number pattern and gives 3. Only when that yields 0 does
// it look for the word alone and search to the right of it.
int total_on_page(ServiceFactory& services, const Screen& page)
{
    SetImage{.screen = page}(services);
    std::vector<std::string> keys_with_numbers;
    for (const std::string& key : PAGE_KEYS)
        keys_with_numbers.push_back(key + R"(\s*)" + PAGE_NUMBER);
    if (int total = number_in(find(services, Or(patterns(keys_with_numbers)))))
        return total;

    // The counter may be recognised in pieces: "Page", "1/", "3".
    auto keys = find(services, Or(patterns(PAGE_KEYS)));
    if (keys.empty())
        return 0;
    OnTheRight whole(RegexText(PAGE_NUMBER), keys[0], true, 0);
    // Serves only as an anchor. With the pieces "Page", "1/" and "3" it matches "1/", and the "3"
    // to its right is then captured as group 1, the same group that the whole counter uses.
    OnTheRight number(RegexText(R"(\d+\s?(\\|\/))"), keys[0], true, 0);
    return number_in(find(services, whole | OnTheRight(RegexText(R"((\d+))"), number, true, 0)));
}

std::filesystem::path or_temporary(const std::optional<std::filesystem::path>& folder)
{
    return folder ? *folder : tmp_file_storage().unique_folder();
}

}

int resolve_total_pages(ServiceFactory& services, const std::vector<Screen>& pages)
{
    int total = 0;
    // The second page is searched only if the first gave 0, as happens with a cover sheet that has
    // no counter.
    for (std::size_t index = 0; index < std::min<std::size_t>(pages.size(), 2) && total == 0; ++index)
        total = total_on_page(services, pages[index]);
    return total;
}

std::filesystem::path cut_pdf_pages(const std::vector<Screen>& pages, const std::filesystem::path& source_pdf,
                                    ServiceFactory& services, const std::filesystem::path& output_folder)
{
    int number_of_pages = pdf::File(source_pdf).number_of_pages();
    // A file of one page has nothing to cut, so the search is spared.
    int total = number_of_pages > 1 ? resolve_total_pages(services, pages) : 0;
    // With 5 pages and a counter that says 3, the range is "1-3" and the last two pages go. A
    // total of 0, or one that reaches 5, returns the source path itself, so callers must not take
    // the result for a new file that they may delete.
    if (total < 1 || total >= number_of_pages)
        return source_pdf;
    std::string range = "1-" + std::to_string(total);
    std::filesystem::path target = generate_modified_pdf_name(output_folder, source_pdf, range);
    extract_pages(source_pdf, target, range);
    return target;
}

void extract_pages(const std::filesystem::path& source_pdf, const std::filesystem::path& dest_pdf,
                   const PageSelection& page_range)
{
    pdf::File source(source_pdf), target;
    std::vector<int> indexes = parse_page_ranges(page_range, source.number_of_pages());
    if (indexes.empty())
        throw ValueError("Invalid page range '" + std::get<std::string>(page_range) +
                         "'. It contains no page");
    // Indexes count from 0. Saving comes after the loop, so a page that is refused here leaves no
    // file behind.
    for (int index : indexes)
        target.add_page(source.page(checked_page(index, source.number_of_pages())));
    target.save(dest_pdf);
}

std::filesystem::path PDFFindAndCutPages::execute(PDFRobot& robot) const
{
    auto source = robot.source_file();
    if (!source)
        throw ValueError("Robot source file is not set. Please provide valid pdf file.");
    attach_robot_id(robot.robot_id());
    logger().info("-> Cutting the PDF file '" + source->string() + "'");
    std::vector<Screen> first_pages;
    // Two pages are enough, because the search for the total looks at no more; both limits have to
    // change together.
    for (int index = 0; index < std::min(robot.number_of_pages(), 2); ++index)
        first_pages.push_back(robot.page(index));
    return cut_pdf_pages(first_pages, *source, *robot.ser_fact(), or_temporary(output_dir));
}

std::vector<std::filesystem::path> PDFSplitPages::execute(ServiceFactory&) const
{
    const pdf::File source(pdf_path);
    // All ranges are checked in a pass of their own, so that a bad third range cannot leave the
    // files of the first two behind.
    for (const std::string& range : split_page_ranges.get()) { // before anything is written
        auto indexes = parse_page_ranges(range, source.number_of_pages());
        if (indexes.empty())
            throw ValueError("Invalid page range '" + range + "'. It contains no page");
        for (int index : indexes)
            checked_page(index, source.number_of_pages());
    }
    std::filesystem::path folder = or_temporary(output_dir);
    if (split_page_ranges.get().size() > 1)
        std::filesystem::create_directories(folder);
    std::vector<std::filesystem::path> targets;
    for (const std::string& range : split_page_ranges.get()) {
        // The result has one path for each range, in the order in which the ranges were given.
        targets.push_back(generate_modified_pdf_name(folder, pdf_path, range));
        extract_pages(pdf_path, targets.back(), range);
    }
    return targets;
}

TARVIK_PLAIN_RECORD(PDFFindAndCutPages, output_dir)

TARVIK_PLAIN_RECORD(PDFSplitPages, pdf_path, split_page_ranges, output_dir)

}
