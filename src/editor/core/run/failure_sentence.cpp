/*
 * Turns exceptions into translated sentences for the user. failure_sentence() first goes down to
 * the origin of a failure, then tries the kinds it knows by their class, and leaves the rest to
 * error_sentence(), which compares the bare text with a table of patterns. Failed searches get
 * sentences of their own, in which described() names the elements that were looked for.
 * may_be_behind_editor() goes down to the origin in the same way, but looks at the picture of the
 * screen instead of the text. Nothing is kept between calls.
 */
#include "editor/core/run/failure_sentence.h"

#include "editor/core/python/raised.h"
#include "editor/core/texts/translation.h"
#include "editor/core/vault/mail_connection.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/beside_editor.h"
#include "tarvik/http/errors.h"
#include "tarvik/mail/errors.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"

#include <array>
#include <cmath>
#include <opencv2/core.hpp>
#include <regex>

namespace tarvik::editor {

namespace {

constexpr const char* CONTEXT = "Failure"; // of the translations

// Gives null for types without an everyday name; described() then falls back to the text form of
// the target. The names are keys for the translation, so a changed one needs its translation
// changed as well.
const char* name_of(SearchObjectType type)
{
    switch (type) {
    case SearchObjectType::TEXT_ELEMENT:
        return "text";
    case SearchObjectType::BUTTON_ELEMENT:
        return "button";
    case SearchObjectType::ICON_ELEMENT:
        return "icon";
    case SearchObjectType::TEXT_AREA_ELEMENT:
        return "text area";
    case SearchObjectType::INPUT_ELEMENT:
        return "input field";
    case SearchObjectType::CHECK_BOX_ELEMENT:
        return "check box";
    case SearchObjectType::RADIO_BUTTON_ELEMENT:
        return "radio button";
    case SearchObjectType::TOGGLE_ELEMENT:
        return "switch";
    case SearchObjectType::NUMBER_ELEMENT:
        return "number";
    case SearchObjectType::SUB_IMAGE_ELEMENT:
        return "picture";
    default:
        return nullptr;
    }
}

// As in the captions of blocks.
const char* relation_of(SearchObjectType type)
{
    // Null tells described() that the object is no relation it can put into words.
    switch (type) {
    case SearchObjectType::ABOVE_ELEMENT:
        return "above";
    case SearchObjectType::BELOW_ELEMENT:
        return "below";
    case SearchObjectType::ON_THE_LEFT_ELEMENT:
        return "on the left of";
    case SearchObjectType::ON_THE_RIGHT_ELEMENT:
        return "on the right of";
    default:
        return nullptr;
    }
}

// "button 'Edit' on the right of text 'Name'"
QString described(const SearchTarget& target)
{
    const SearchObjectPtr object = target.object();
    if (!object)
        return T("Failure", "area");
    // Both sides of a relation are targets themselves, so the call repeats for each, and a
    // reference that is again a relation is spelled out to its end. An object that has no known
    // relation goes on to the plain names below.
    if (auto* beside = dynamic_cast<const PositionalSearchObject*>(object.get()))
        if (const char* relation = relation_of(object->element_type))
            return described(beside->object_to_find) + " " + T("BasePositionalElementValue", relation) + " " +
                   described(beside->reference);
    const char* name = name_of(object->element_type);
    if (!name)
        return QString::fromStdString(target.text_form());
    QString text = T(CONTEXT, name);
    auto* element = dynamic_cast<const InternalElement*>(object.get());
    // Text and index are put around the name one after the other, and either may be absent:
    // "button", then "button 'Save'", then "button 'Save' with the index 2".
    if (element && !element->text.empty())
        text = fill(T("Failure", "{kind} '{text}'"), {{"kind", text}, {"text", element->text}});
    // Tests whether an index was given, not its value, so index 0 is named too.
    if (element && element->element_index)
        text = fill(T("Failure", "{element} with the index {index}"),
                    {{"element", text}, {"index", *element->element_index}});
    return text;
}

QString described(const std::vector<SearchTarget>& targets)
{
    QStringList texts;
    for (const SearchTarget& target : targets)
        texts.append(described(target));
    return texts.join(", ");
}

bool is_missing(const SearchObjectError& failure)
{
    // typeid asks for exactly the base class, because a derived error may mean something else,
    // such as too many matches. Just the two derived kinds named here count as missing as well.
    // may_be_behind_editor() relies on this too.
    return !failure.are_still_there && (typeid(failure) == typeid(SearchObjectError) ||
                                        dynamic_cast<const ElementIndexError*>(&failure) ||
                                        dynamic_cast<const ReferenceElementError*>(&failure));
}

QString sentence(const SearchObjectError& failure, int seconds)
{
    const QString elements = described(failure.elements());
    // Texts without {seconds} simply leave that value unused, so one helper serves the sentences
    // with and without a time.
    const auto filled = [&](const char* text) {
        return fill(T(CONTEXT, text), {{"element", elements}, {"seconds", seconds}});
    };
    // Comes first, since here the failure is that something was found: the sentences below would
    // claim the opposite.
    if (failure.are_still_there)
        return filled(seconds > 0 ? "{element} is still on the screen after {seconds} s"
                                  : "{element} is still on the screen");
    // Needs the count for its sentence; a failure that has none goes on to the tests below.
    if (auto* many = dynamic_cast<const TooManyElementsError*>(&failure); many && many->number_of_elements())
        return fill(T("Failure", "{count} elements on the screen fit {element}. Say which one is meant: by "
                                 "\"Element index\", or by what it stands beside."),
                    {{"count", *many->number_of_elements()}, {"element", elements}});
    if (dynamic_cast<const ScrollEndException*>(&failure))
        return filled("no {element}, although the robot has scrolled to the end");
    // Without elements the sentence would have a gap after "no", so such a failure keeps its own
    // message.
    if (is_missing(failure) && !failure.elements().empty())
        return filled(seconds > 0 ? "no {element} on the screen after {seconds} s"
                                  : "no {element} on the screen");
    // The message names its elements in their text form; each of these is replaced by the words
    // that described() finds for it.
    std::string text = failure.message();
    for (const SearchTarget& element : failure.elements())
        text = replace_all(text, element.text_form(), described(element).toStdString());
    return QString::fromStdString(text);
}

bool is_about_mail(const std::exception& failure)
{
    return dynamic_cast<const MailConnectionError*>(&failure) || dynamic_cast<const SmtpError*>(&failure) ||
           dynamic_cast<const ImapProtocolError*>(&failure);
}

// What Python's errors mean to people who never saw them. The groups of the pattern fill the text.
struct KnownText
{
    const char *pattern, *text;
};

}

QString error_sentence(const std::string& message)
{
    // The first pattern that fits wins, so a narrow one must stand before a wider one that fits
    // the same message: "The field made ... Type ... instead." before "The field made ...", and
    // the limit on characters with the part left over before the one without. Quotes inside a
    // group are carried along: "[Errno 2] No such file or directory: 'a.csv'" gives "there is no
    // file 'a.csv'".
    static constexpr std::array KNOWN{
        KnownText{R"(\[Errno 2\] [^:]*: ('.*'))", "there is no file {}"},
        KnownText{R"((?:Input |Image )?[Ff]ile not found: (.*))", "there is no file {}"},
        KnownText{R"(This file has another encoding than (.*): (.*)\. Choose .*)",
                  "the file {1} has another encoding than {0}. Turn on \"Show additional settings\", and "
                  "type under "
                  "\"Encoding\" the one in which it was saved. Spreadsheets on Windows mostly take cp1252"},
        KnownText{R"(This is a workbook, no CSV file: (.*)\. Save .*)",
                  "{} is a workbook, and no CSV file. Save it as CSV in your spreadsheet program"},
        KnownText{R"(\[Errno 13\] [^:]*: ('.*'))",
                  "the file {} can't be used: another program holds it, or you have no right to it"},
        KnownText{R"(\[Errno 21\] [^:]*: ('.*'))", "{} is a folder, and no file"},
        KnownText{R"(\[Errno 28\] .*)", "the disk is full"},
        KnownText{R"(name ('.*?') is not defined.*)", "there is no variable {}"},
        KnownText{R"(invalid literal for int\(\) with base 10: (.*))", "{} is no whole number"},
        KnownText{R"(could not convert string to float: (.*))", "{} is no number"},
        KnownText{R"((?:division by zero|float division by zero|.* modulo by zero))",
                  "a number can't be divided by 0"},
        KnownText{R"((?:list|tuple|string) index out of range)", "the list has no entry at this place"},
        KnownText{R"('NoneType' object .*)", "a value that is needed here is empty"},
        KnownText{R"('.*' object is not subscriptable)",
                  "a value that is needed here has neither columns nor entries"},
        KnownText{R"(can only concatenate str .*|unsupported operand type\(s\) for \+: .*)",
                  "a text and a number can't be added. Write them as one text: Total: $total"},
        KnownText{R"(The field made '(.*)' of '(.*)'\. Type (.*) instead\.)",
                  "the field made '{0}' of '{1}'. Type {2} instead"},
        KnownText{R"(The field made '(.*)' of '(.*)'\..*)", "the field made '{0}' of '{1}'"},
        KnownText{R"('(.*)' can be read in two ways\. Type (.*) or (.*) instead\.)",
                  "'{0}' can be read in two ways. Type {1} or {2} instead"},
        KnownText{R"(The field takes numbers, and '(.*)' is none\.)",
                  "the field takes numbers, and '{}' is none"},
        KnownText{R"(The field holds at most (\d+) characters.*: '(.*)' is left of '(.*)'\.)",
                  "the field holds at most {0} characters, so '{1}' is left of '{2}'"},
        KnownText{R"(The field holds at most (\d+) characters.*)",
                  "the field holds at most {} characters, and the secret is longer"},
        KnownText{R"(The field does not hold the secret.*)",
                  "the field does not hold the secret that was typed"},
        KnownText{R"(The list has no entry '(.*)'\.)", "the list has no entry '{}'"},
        KnownText{R"(The recognition server sends no reports\..*)",
                  "this recognition server sends no reports. Choose an e-mail account under \"Delivery\""},
    };
    for (const KnownText& known : KNOWN) {
        std::smatch found;
        // The pattern has to fit the message as a whole, hence the ".*" at the end of some. Groups
        // that a pattern lacks come out as empty strings, so three can be handed over whatever the
        // pattern has.
        if (std::regex_match(message, found, std::regex(known.pattern)))
            return fill(T(CONTEXT, known.text), {found[1].str(), found[2].str(), found[3].str()});
    }
    // An unknown message is passed on as it is, untranslated.
    return QString::fromStdString(message);
}

namespace {

QString sentence(const std::exception& failure)
{
    auto* raised = dynamic_cast<const ScriptError*>(&failure);
    const std::string kind = raised ? raised->type_name() : error_name(failure), message = failure.what();
    // An error without a text is at least named by its kind; for one raised in a script that is
    // the name of its Python type.
    if (message.empty())
        return QString::fromStdString(kind);
    // Has to come before the table, as a bare key looks like any other text and no pattern could
    // recognise it.
    if (raised && kind == "KeyError") // all that it says
        return fill(T("Failure", "there is no column or entry {}"), {message});
    return error_sentence(message);
}

}

QString failure_sentence(const std::exception& failure, double seconds)
{
    // Only throwing the origin again brings back its real class, on which the casts below depend.
    // The call repeats until a failure has no origin, and hands on the same duration, that of the
    // whole block.
    if (const std::exception_ptr origin = origin_of(failure)) {
        try {
            std::rethrow_exception(origin);
        } catch (const std::exception& error) {
            return is_about_mail(error) ? friendly_connection_error(origin)
                                        : failure_sentence(error, seconds);
        }
    }
    if (auto* search = dynamic_cast<const SearchObjectError*>(&failure)) {
        // Rounded to whole seconds: 2.6 becomes 3, while 0.4 becomes 0, for which the sentences
        // leave out the time.
        const QString text = sentence(*search, static_cast<int>(std::lround(seconds)));
        return search->trouble().empty() ? text : text + ". " + QString::fromStdString(search->trouble());
    }
    if (dynamic_cast<const WorkingAreaError*>(&failure))
        return T("Failure", "the working area is not on the screen");
    if (dynamic_cast<const ScreenNotStableError*>(&failure))
        return T("Failure", "what the robot looks for keeps moving on the screen");
    if (dynamic_cast<const HttpConnectionError*>(&failure))
        return fill(T("Failure",
                      "a server gives no answer. Check the network, and the address of the server. {detail}"),
                    {{"detail", std::string(failure.what())}});
    // Other status codes go on to the last line and are told by the text of the error.
    if (auto* refusal = dynamic_cast<const HTTPResponseError*>(&failure);
        refusal && (refusal->status_code() == 401 || refusal->status_code() == 403))
        return fill(T("Failure", "the recognition server refuses your account. Check it under Settings > "
                                 "Edit Configuration > Tarvik. {detail}"),
                    {{"detail", refusal->detail()}});
    // Here the failure has the static type std::exception, so this picks the general overload and
    // not the one for searches.
    return sentence(failure);
}

bool may_be_behind_editor(const std::exception& failure)
{
    // On a screen of 1920 x 1080, which has 2073600 pixels, more than 20736 must be grey.
    constexpr double LEAST_PART = 0.01; // of the screen; programs have some grey of their own
    if (const std::exception_ptr origin = origin_of(failure))
        try {
            std::rethrow_exception(origin);
        } catch (const std::exception& error) {
            return may_be_behind_editor(error);
        }
    auto* search = dynamic_cast<const SearchObjectError*>(&failure);
    // The question makes sense only for something missing, and can be answered only where the
    // error carries the screen that was searched.
    if (!search || !is_missing(*search) || search->screen().empty())
        return false;
    const cv::Mat& screen = search->screen().image();
    const cv::Scalar grey(HIDDEN_GREY, HIDDEN_GREY, HIDDEN_GREY);
    cv::Mat hidden;
    // Lower and upper bound are the same, so only pixels of exactly this grey are marked. The mask
    // has one channel, as countNonZero() requires.
    cv::inRange(screen, grey, grey, hidden);
    return cv::countNonZero(hidden) > LEAST_PART * static_cast<double>(screen.total());
}

}
