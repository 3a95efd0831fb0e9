#pragma once

#include "tarvik/base/exceptions.h"
#include "tarvik/image/screen.h"
#include "tarvik/search/search_object.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// Base of all search failures; thrown itself when an object was not found. An empty message becomes a
// sentence that names the searched objects.
class SearchObjectError : public virtual TarvikException
{
public:
    explicit SearchObjectError(std::string message = {}, std::vector<SearchTarget> elements = {},
                               Screen screen = {});
    SearchObjectError(std::string message, std::optional<SearchTarget> element, Screen screen = {});

    const std::vector<SearchTarget>& elements() const { return elements_; }
    const Screen& screen() const { return screen_; } // on which the search ran; may be empty
    void forget_screen() { screen_ = {}; }           // nobody may see it

    bool are_still_there = false; // elements that should have gone
    // Why the target does not get on, as far as it is known. The message ends with it.
    const std::string& trouble() const { return trouble_; }
    void add_trouble(const std::string& trouble);

private:
    std::vector<SearchTarget> elements_;
    Screen screen_;
    std::string trouble_;
};

class TooManyElementsError : public SearchObjectError
{
public:
    explicit TooManyElementsError(std::string message = {}, std::optional<SearchTarget> element = {},
                                  Screen screen = {}, std::optional<int> number_of_elements = {});

    std::optional<int> number_of_elements() const { return number_of_elements_; }

private:
    std::optional<int> number_of_elements_;
};

// An alternative of a search that fails with one of these found nothing; the next one gets its turn.
// Every other failure ends the search.
class IgnorableSearchObjectError : public SearchObjectError
{
protected:
    using SearchObjectError::SearchObjectError;
};

class ElementIndexError : public IgnorableSearchObjectError
{
public:
    explicit ElementIndexError(std::string message = {}, std::optional<SearchTarget> element = {},
                               Screen screen = {}, std::optional<int> element_index = {},
                               std::optional<int> number_of_results = {});

    std::optional<int> element_index() const { return element_index_; }
    std::optional<int> number_of_results() const { return number_of_results_; }

private:
    std::optional<int> element_index_, number_of_results_;
};

class ReferenceElementError : public IgnorableSearchObjectError
{
public:
    explicit ReferenceElementError(std::string message = {}, std::optional<SearchTarget> element = {},
                                   Screen screen = {});
};

class AndElementError : public IgnorableSearchObjectError
{
public:
    using IgnorableSearchObjectError::IgnorableSearchObjectError;
};

class BoundaryElementError : public IgnorableSearchObjectError
{
public:
    using IgnorableSearchObjectError::IgnorableSearchObjectError;
};

class CheckCommandError : public SearchObjectError
{
public:
    using SearchObjectError::SearchObjectError;
};

// Scrolling reached the end without finding the element.
class ScrollEndException : public SearchObjectError
{
public:
    using SearchObjectError::SearchObjectError;
};

class WorkingAreaError : public virtual TarvikException
{
public:
    explicit WorkingAreaError(std::string message = {}, std::vector<SearchTarget> areas = {});

    const std::vector<SearchTarget>& areas() const { return areas_; }

private:
    std::vector<SearchTarget> areas_;
};

// Saves the screen of a search failure as "[prefix_]error_20261231_235959.png". Nothing when the error holds
// no screen or the picture cannot be written. The folder is created in any case.
std::optional<std::filesystem::path> save_exception_debug_images(const std::exception& exception,
                                                                 const std::filesystem::path& output_dir,
                                                                 const std::string& prefix = {});

}
