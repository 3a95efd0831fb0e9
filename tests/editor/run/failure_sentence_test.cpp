/*
 * Checks the sentences that users read after a failed run. C++ failures are wrapped by thrown(),
 * Python ones are really raised by raised(), and sentence() rethrows either kind, so that
 * failure_sentence() gets the exception with its own type. A table pairs failure and seconds with
 * the expected English, and apart from the runtime's own text its sentences must also change in
 * German and Czech. The last test covers when the editor itself may have hidden what was searched.
 */
#include "editor/core/run/failure_sentence.h"

#include "editor/core/python/reference.h"
#include "editor/core/texts/language_manager.h"
#include "support/python.h"
#include "support/temporary_folder.h"
#include "tarvik/constants/beside_editor.h"
#include "tarvik/http/errors.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"

#include <gmock/gmock.h>

#include <cmath>

namespace tarvik::editor {
namespace {

// Runs the code by Python's exec with empty globals, so a name such as total is unknown while
// built-ins such as open still work. Code that raises nothing gives a RuntimeError that says so,
// and the comparison then fails with a readable text.
std::exception_ptr raised(const char* code)
{
    try {
        PyRef::imported("builtins", "exec").call({Value(code), dict_of({})});
    } catch (...) {
        return std::current_exception();
    }
    return std::make_exception_ptr(RuntimeError("nothing was raised"));
}

// The failure must not be null. rethrow_exception() never returns, so no path reaches the end
// without a value, and the catch by reference keeps the derived type.
std::string sentence(const std::exception_ptr& failure, double seconds)
{
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        return failure_sentence(error, seconds).toStdString();
    }
}

// make_exception_ptr() stores the static type of its argument, so Failure has to be deduced as the
// exact class and not as a base.
template <class Failure>
std::exception_ptr thrown(Failure failure)
{
    return std::make_exception_ptr(std::move(failure));
}

TEST(FailureSentence, TellsWhatHappenedInTheWordsOfUsers)
{
    need_python();
    const SearchTarget save = Button("Save"), beside = OnTheRight(Button("Edit"), Text("Ann"));
    // Both are filled before the table is built, because thrown() takes a copy.
    SearchObjectError stays("", save), slow("", save);
    stays.are_still_there = true;
    slow.add_trouble("The browser does not answer.");
    struct Case
    {
        std::exception_ptr failure;
        double seconds;
        const char* sentence;
    };
    // The seconds appear rounded, 3.2 as "after 3 s", and 0 leaves the time out. Some sentences,
    // such as that of the silent server with 9, don't name the time at all.
    const Case CASES[]{
        {thrown(SearchObjectError("", save)), 3.2, "no button 'Save' on the screen after 3 s"},
        {thrown(SearchObjectError("", beside)), 0,
         "no button 'Edit' on the right of text 'Ann' on the screen"},
        {thrown(SearchObjectError("", SearchTarget(Input("", FindMethod::AUTO, false, 2)))), 0,
         "no input field with the index 2 on the screen"},
        {thrown(stays), 5, "button 'Save' is still on the screen after 5 s"},
        {thrown(slow), 5, "no button 'Save' on the screen after 5 s. The browser does not answer."},
        {thrown(TooManyElementsError("", save, {}, 3)), 1,
         "3 elements on the screen fit button 'Save'. Say which one is meant: by \"Element index\", or by "
         "what it "
         "stands beside."},
        {thrown(CheckCommandError("Element " + save.text_form() + " is red", save)), 1,
         "Element button 'Save' is red"},
        {thrown(HttpConnectionError("'http://here' is silent.")), 9,
         "a server gives no answer. Check the network, and the address of the server. 'http://here' is "
         "silent."},
        {raised("open('/nowhere/rows.csv')"), 0, "there is no file '/nowhere/rows.csv'"},
        {raised("open('/')"), 0, "'/' is a folder, and no file"},
        {raised("total"), 0, "there is no variable 'total'"},
        {raised("{}['Price']"), 0, "there is no column or entry 'Price'"},
        {raised("int('1,5')"), 0, "'1,5' is no whole number"},
        {thrown(RuntimeError("The field made '1250' of '12,50'. Type 12.50 instead.")), 0,
         "the field made '1250' of '12,50'. Type 12.50 instead"},
        {thrown(RuntimeError("The field made '1000' of '5000'.")), 0, "the field made '1000' of '5000'"},
        {thrown(RuntimeError("'1.234' can be read in two ways. Type 1234 or 1.2340 instead.")), 0,
         "'1.234' can be read in two ways. Type 1234 or 1.2340 instead"},
        {thrown(RuntimeError("The field takes numbers, and 'none' is none.")), 0,
         "the field takes numbers, and 'none' is none"},
        {thrown(RuntimeError(
             "The field holds at most 3 characters, and what was typed is longer: 'Bre' is left of "
             "'Bremen'.")),
         0, "the field holds at most 3 characters, so 'Bre' is left of 'Bremen'"},
        {raised("raise ValueError('This file has another encoding than utf-8: a.csv. Choose the one in which "
                "it '"
                "'was saved, such as cp1252.')"),
         0,
         "the file a.csv has another encoding than utf-8. Turn on \"Show additional settings\", and type "
         "under "
         "\"Encoding\" the one in which it was saved. Spreadsheets on Windows mostly take cp1252"},
        {raised("1 / 0"), 0, "a number can't be divided by 0"},
        {raised("'Total: ' + 1"), 0,
         "a text and a number can't be added. Write them as one text: Total: $total"},
        {raised("[][1]"), 0, "the list has no entry at this place"},
    };
    const TemporaryFolder folder;
    QSettings settings(QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat);
    LanguageManager languages(settings);
    for (const Case& c : CASES) {
        // The inner loop leaves the language at "cs", so each case has to go back to English
        // first.
        languages.set_language("en");
        EXPECT_EQ(sentence(c.failure, c.seconds), c.sentence);
        if (std::string(c.sentence).starts_with("Element")) // the runtime's own text
            continue;
        for (const char* language : {"de", "cs"}) {
            languages.set_language(language);
            EXPECT_NE(sentence(c.failure, c.seconds), c.sentence) << language;
        }
    }
    languages.set_language("en");

    // An error without text gives the name of its type. This ValueError keeps its text as it is,
    // capital letter and full stop included, unlike the RuntimeErrors in the table.
    EXPECT_EQ(sentence(raised("raise LookupError()"), 0), "LookupError");
    EXPECT_EQ(sentence(raised("raise ValueError('The rows are empty.')"), 0), "The rows are empty.");
}

TEST(FailureSentence, KnowsWhatTheEditorMayHide)
{
    // White all over means that nothing was covered. Grey in a quarter of the picture, 200 x 200
    // of 400 x 400 pixels, is enough to suspect the editor.
    cv::Mat desktop(400, 400, CV_8UC3, cv::Scalar(255, 255, 255));
    EXPECT_FALSE(may_be_behind_editor(SearchObjectError("", Button("Save"), Screen(desktop.clone()))));
    desktop(cv::Rect(200, 100, 200, 200)) = cv::Scalar::all(HIDDEN_GREY);
    SearchObjectError failure("", Button("Save"), Screen(desktop));
    EXPECT_TRUE(may_be_behind_editor(failure));
    // What is still there was seen, so the editor can't have covered it.
    failure.are_still_there = true;
    EXPECT_FALSE(may_be_behind_editor(failure));
    EXPECT_FALSE(may_be_behind_editor(RuntimeError("")));
}

}
}
