/*
 * Fills search failures with the objects sought and the screen searched, words their messages, and
 * saves that screen as a picture. The more special errors hand their arguments to the
 * SearchObjectError constructor first. When no message was given they then replace its general
 * "not found" sentence with their own, so the order of base and body matters. WorkingAreaError
 * stands outside that family and holds no screen.
 */
#include "tarvik/search/errors.h"

#include "tarvik/base/date_time.h"
#include "tarvik/base/error_registry.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/image/image_file.h"
#include "tarvik/logging/shown_secrets.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// The call sits in an initialiser so that it runs with the set-up of the program's statics,
// without anybody calling it.
const bool REGISTERED = register_errors<SearchObjectError, TooManyElementsError, ElementIndexError,
                                        ReferenceElementError, AndElementError, BoundaryElementError,
                                        CheckCommandError, ScrollEndException, WorkingAreaError>();

std::vector<SearchTarget> list_of(std::optional<SearchTarget> element)
{
    // No target becomes an empty list, which the constructor below takes as having nothing to
    // name.
    return element ? std::vector{std::move(*element)} : std::vector<SearchTarget>{};
}

}

SearchObjectError::SearchObjectError(std::string message, std::vector<SearchTarget> elements, Screen screen)
    : elements_(std::move(elements)), screen_(std::move(screen))
{
    // Reads elements_ because the parameter has been moved from. Two targets give "Objects A, B
    // not found", one gives "Object A not found"; without targets an empty message stays empty.
    if (message.empty() && !elements_.empty())
        message =
            (elements_.size() > 1 ? "Objects " : "Object ") + joined_forms(elements_, ", ") + " not found";
    // Set here, not in the initialiser list: TarvikException is a virtual base, which the most
    // derived class constructs.
    set_message(std::move(message));
}

SearchObjectError::SearchObjectError(std::string message, std::optional<SearchTarget> element, Screen screen)
    : SearchObjectError(std::move(message), list_of(std::move(element)), std::move(screen))
{
}

void SearchObjectError::add_trouble(const std::string& trouble)
{
    trouble_ = trouble;
    // "Object A not found" becomes "Object A not found. " plus the trouble; after a closing full
    // stop just a space goes between.
    if (!trouble.empty())
        set_message(message() + (message().ends_with('.') ? " " : ". ") + trouble);
}

TooManyElementsError::TooManyElementsError(std::string message, std::optional<SearchTarget> element,
                                           Screen screen, std::optional<int> number_of_elements)
    : SearchObjectError(message, element, std::move(screen)), number_of_elements_(number_of_elements)
{
    // Message and element were copied to the base, not moved, because they are still read here.
    if (message.empty())
        set_message(fmt::format("Too many elements ({}) found for {}", printed(number_of_elements),
                                printed(element)));
}

ElementIndexError::ElementIndexError(std::string message, std::optional<SearchTarget> element, Screen screen,
                                     std::optional<int> element_index, std::optional<int> number_of_results)
    : IgnorableSearchObjectError(message, element, std::move(screen)), element_index_(element_index),
      number_of_results_(number_of_results)
{
    if (message.empty())
        set_message(fmt::format("Element index {} out of range, only {} result(s) found for {}",
                                printed(element_index), printed(number_of_results), printed(element)));
}

ReferenceElementError::ReferenceElementError(std::string message, std::optional<SearchTarget> element,
                                             Screen screen)
    : IgnorableSearchObjectError(message, element, std::move(screen))
{
    if (message.empty())
        set_message("Reference element " + printed(element) + " not found");
}

WorkingAreaError::WorkingAreaError(std::string message, std::vector<SearchTarget> areas)
    : areas_(std::move(areas))
{
    // The list is taken from areas_, as the parameter is already empty.
    set_message(message.empty() ? "Working area not found for areas [" + joined_forms(areas_, ", ") + "]"
                                : std::move(message));
}

std::optional<std::filesystem::path> save_exception_debug_images(const std::exception& exception,
                                                                 const std::filesystem::path& output_dir,
                                                                 const std::string& prefix)
{
    create_private_folder(output_dir);
    // Other exceptions give null here, and the test below then stops before it asks for a screen.
    auto* failure = dynamic_cast<const SearchObjectError*>(&exception);
    if (!failure || failure->screen().empty())
        return {};
    // The time is exact to the second, so the prefix must tell apart pictures of the same second.
    auto path = output_dir / ((prefix.empty() ? "" : prefix + "_") + "error_" +
                              format_time(DateTime::now_local(), "%Y%m%d_%H%M%S") + ".png");
    // What gets written is the result of without_secrets, not the screen as the error holds it.
    if (!save_image(path, logging::without_secrets(failure->screen()).image()))
        return {};
    return path;
}

}
