/*
 * Turns a failed search into log lines that help the user to correct it. When a text was not
 * found, the literal texts are gathered from the searched targets, nested ones included, and each
 * is compared with the texts of the screen. When too many elements were found, their boxes are
 * numbered and drawn before the exception is thrown.
 */
#include "tarvik/lookup/search_hints.h"

#include "tarvik/geometry/hidden_texts.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/shown_secrets.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/similarity.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr double LEAST_SIMILARITY = 0.6; // words that have nothing in common reach 0.5

// Recurses through both sides of a positional search and through the parts of a combination.
// Regular expressions are left out, since a pattern is not a text that can be compared with what
// the screen shows.
void add_texts(const SearchTarget& target, std::vector<std::string>& texts)
{
    const SearchObjectPtr object = target.object();
    if (auto* element = dynamic_cast<const InternalElement*>(object.get())) {
        if (!element->text.empty() && !has(element->find_method, FindMethod::REGEX))
            texts.push_back(element->text);
    } else if (auto* relative = dynamic_cast<const PositionalSearchObject*>(object.get())) {
        add_texts(relative->object_to_find, texts);
        add_texts(relative->reference, texts);
    } else if (auto* several = dynamic_cast<const Combination*>(object.get())) {
        for (const SearchTarget& part : several->objects)
            add_texts(part, texts);
    }
}

const BoundBox* nearest(const std::string& searched, const std::vector<UIGroupPtr>& groups)
{
    const std::string wanted = comparable_text(normalize_string(searched), false, {});
    const BoundBox* best = nullptr;
    double best_score = LEAST_SIMILARITY;
    for (const UIGroupPtr& group : groups)
        for (const auto& [text, box] : group->get_texts_with_boxes(true, false)) {
            // One text that holds the wanted one ends the whole search, even after a similar text
            // was met, because a hint about spelling would mislead then. An empty wanted text ends
            // here too.
            if (text.find(wanted) != std::string::npos)
                return nullptr;
            // A score of exactly 0.6 is not enough, and of equal scores the first stays.
            if (double score = get_jaro_sim(wanted, text); score > best_score) {
                best_score = score;
                best = box;
            }
        }
    return best;
}

}

void log_nearest_texts(const TarvikLoggerAdapter& logger, const std::vector<SearchTarget>& searched,
                       const std::vector<UIGroupPtr>& texts, const Screen& screen)
{
    std::vector<std::string> wanted;
    for (const SearchTarget& target : searched)
        add_texts(target, wanted);
    const std::vector<Area> secrets = logging::secret_places(screen);
    // Both the text and its picture would go into the log, so a box that without_texts changes
    // because of the secret places gets no hint.
    for (const std::string& text : wanted)
        if (const BoundBox* box = nearest(text, texts); box && without_texts(*box, secrets) == *box)
            logger.info(
                fmt::format("\t-> The text on the screen that is most like '{}' is '{}'", text, box->text),
                {.image = logging::Image(screen).draw_boxes({*box})});
}

void refuse_many(const TarvikLoggerAdapter& logger, const SearchTarget& searched, std::vector<BoundBox> found,
                 const Screen& screen)
{
    const int count = static_cast<int>(found.size());
    // The numbers replace the texts in this function's own copy of the boxes. They start at 0 and
    // follow the order of the list.
    for (int i = 0; i < count; ++i)
        found[static_cast<std::size_t>(i)].text = std::to_string(i);
    logger.info(
        fmt::format("\t-> Choose one of the {} elements with element_index: the picture shows their numbers",
                    count),
        {.image = logging::Image(screen).draw_boxes(std::move(found))});
    throw TooManyElementsError({}, searched, screen, count);
}

}
