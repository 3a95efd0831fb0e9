/*
 * Remembers as pixels where secrets were typed, finds these places on later screens and paints
 * them over. A TypedSecret records the field before typing and afterwards either confirms it or
 * searches the whole screen for changed lines. A new screen then goes through
 * ShownSecret::shows_on, which learns new looks and follows moved ones, so asking changes state.
 * All of it lies in one object behind one mutex, which also keeps the result for the last screen;
 * whatever alters a secret must reset that.
 */
#include "tarvik/logging/shown_secrets.h"

#include "tarvik/geometry/hidden_texts.h"
#include "tarvik/image/pixels.h"
#include "tarvik/logging/image.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <deque>
#include <functional>
#include <mutex>
#include <opencv2/imgproc.hpp>

namespace tarvik::logging {

namespace {

constexpr std::size_t MOST_SECRETS = 20;  // the oldest are gone from the screen long since
constexpr std::size_t MOST_LOOKS = 4;     // of one secret: selected, with a mistake marked...
constexpr int FRAME = 4;                  // pixels at the edge of a field, which change with the focus
constexpr int SURROUNDINGS = 60;          // pixels around a field that tell it from others
constexpr int BETWEEN_LETTERS = 9;        // pixels
constexpr int WIDER_THAN_CURSOR = 5;      // pixels
constexpr int HIGHEST_LINE = 60;          // pixels
constexpr double SAME_SURROUNDINGS = 0.5; // of their edges
const cv::Scalar PAINT(128, 128, 128);

cv::Rect rect_of(const Area& area)
{
    return {area.x_min, area.y_min, area.width(), area.height()};
}

cv::Rect grown(const cv::Rect& rect, int pixels)
{
    return {rect.x - pixels, rect.y - pixels, rect.width + 2 * pixels, rect.height + 2 * pixels};
}

// Where two pictures of one size show other words; a text cursor doesn't count.
cv::Mat changed_words(const cv::Mat& a, const cv::Mat& b)
{
    cv::Mat difference, words;
    cv::absdiff(a, b, difference);
    // Adds up the three channel differences: 8 in each gives 24 and is ignored, 9 in each gives 27
    // and counts.
    cv::transform(difference, words, cv::Matx13f(1, 1, 1));
    words = words > 24;
    // Closing comes first: it joins letter strokes up to 8 pixels apart, so that the opening,
    // which removes runs narrower than 5 pixels, takes a lone cursor but not the thin strokes
    // within a word.
    cv::morphologyEx(words, words, cv::MORPH_CLOSE, cv::Mat::ones(1, BETWEEN_LETTERS, CV_8U));
    cv::morphologyEx(words, words, cv::MORPH_OPEN, cv::Mat::ones(1, WIDER_THAN_CURSOR, CV_8U));
    return words;
}

bool looks_like(const cv::Mat& a, const cv::Mat& b)
{
    // The sizes must match first, because absdiff throws otherwise. An empty picture thus never
    // resembles a real one.
    return a.size() == b.size() && cv::countNonZero(changed_words(a, b)) == 0;
}

bool is_blank(const cv::Mat& picture)
{
    const Color ground = get_dominant_color(picture);
    return looks_like(
        picture, cv::Mat(picture.size(), picture.type(), cv::Scalar(ground.b(), ground.g(), ground.r())));
}

cv::Mat edges(const cv::Mat& picture)
{
    cv::Mat gray, change;
    cv::cvtColor(picture, gray, cv::COLOR_BGR2GRAY);
    cv::morphologyEx(gray, change, cv::MORPH_GRADIENT, cv::Mat::ones(2, 2, CV_8U));
    return change > 24;
}

class ShownSecret
{
public:
    ShownSecret(const cv::Mat& screen, const cv::Rect& place, bool is_typed) : place_(place)
    {
        // A line found after typing already shows the secret, whereas a known field is recorded
        // without it and gets its first look later.
        if (is_typed)
            looks_.push_back(screen(place).clone());
        else
            before_ = screen(place).clone();
        remember_surroundings(screen);
    }

    const cv::Rect& place() const { return place_; }

    // What stands there from now on is the secret, even if it looks as before.
    void is_typed(const cv::Mat& screen)
    {
        // Without before_, shows_on no longer takes this look for the empty field.
        if (fits(screen) && looks_like(screen(place_), before_))
            before_ = cv::Mat();
    }

    void is_replaced() { is_shown_ = false; }
    bool is_shown() const { return is_shown_; }

    bool shows_on(const cv::Mat& screen)
    {
        if (fits(screen)) {
            const cv::Mat now = screen(place_);
            const auto known =
                std::ranges::find_if(looks_, [&](const cv::Mat& look) { return looks_like(now, look); });
            if (known != looks_.end()) {
                *known = now.clone(); // the text cursor may have gone
                // Also revives a secret that was marked as replaced, when its old look returns.
                return is_shown_ = true;
            }
            const bool is_empty = is_blank(now) || (!before_.empty() && looks_like(now, before_));
            // An unknown look is learned only while the secret counts as shown. After is_replaced,
            // other text in the same field is therefore not taken for it.
            if (is_shown_ && !is_empty && has_same_surroundings(screen)) { // selected, or another part of it
                looks_.push_back(now.clone());
                // The first look stays; the fifth one pushes out the second.
                if (looks_.size() > MOST_LOOKS)
                    looks_.erase(looks_.begin() + 1);
                return true;
            }
            // Returns without touching is_shown_. Falling through would set it to false, as there
            // is no look to search for, and then the text to come would never be learned.
            if (is_empty && looks_.empty()) // it will come
                return false;
        }
        return is_shown_ =
                   std::ranges::any_of(looks_, [&](const cv::Mat& look) { return has_moved(look, screen); });
    }

private:
    // Cropping a cv::Mat beyond its borders throws, so this is asked before screen(place_).
    bool fits(const cv::Mat& screen) const { return (place_ & cv::Rect({}, screen.size())) == place_; }

    void remember_surroundings(const cv::Mat& screen)
    {
        around_ = grown(place_, SURROUNDINGS) & cv::Rect({}, screen.size());
        edges_ = edges_around(screen);
    }

    cv::Mat edges_around(const cv::Mat& screen) const
    {
        cv::Mat around = edges(screen(around_));
        // The field's own edges change with its text, so they are cleared.
        around(place_ - around_.tl()).setTo(0);
        return around;
    }

    bool has_same_surroundings(const cv::Mat& screen) const
    {
        if ((around_ & cv::Rect({}, screen.size())) != around_)
            return false;
        cv::Mat now;
        // Thickening the edges forgives a shift of one pixel. Of 400 remembered edge pixels, 200
        // must be found again; with none remembered the answer is no.
        cv::dilate(edges_around(screen), now, cv::Mat::ones(3, 3, CV_8U));
        const int before = cv::countNonZero(edges_);
        return before > 0 && cv::countNonZero(now & edges_) >= SAME_SURROUNDINGS * before;
    }

    // With a page or a window that was moved: the pixels of a line of letters are the same elsewhere.
    bool has_moved(const cv::Mat& look, const cv::Mat& screen)
    {
        if (!screen.isContinuous())
            return false;
        // Takes the row of the look with the most edge pixels as the search key, since a row with
        // little ink would match in many places.
        const cv::Mat letters = edges(look);
        int row = 0, most = 0;
        for (int y = 0; y < letters.rows; ++y)
            if (const int count = cv::countNonZero(letters.row(y)); count > most) {
                row = y;
                most = count;
            }
        cv::Rect ink = most > 0 ? cv::boundingRect(letters.row(row)) : cv::Rect();
        ink.width -= ink.width / 4; // a text cursor may stand behind the letters
        if (ink.width < WIDER_THAN_CURSOR)
            return false;
        const std::size_t pixel = screen.elemSize(), size = screen.total() * pixel;
        const auto wanted = static_cast<std::size_t>(ink.width) * pixel;
        // Searches the raw bytes of the whole screen, which is why it had to be continuous. After
        // a false hit it goes on one byte later.
        for (std::size_t at = 0; at + wanted <= size;) {
            const void* found = memmem(screen.data + at, size - at, look.ptr(row, ink.x), wanted);
            if (!found)
                break;
            const auto byte = static_cast<std::size_t>(static_cast<const uchar*>(found) - screen.data);
            const int index = static_cast<int>(byte / pixel);
            // Turns the hit into the corner of the look. At 1000 columns, index 205310 is column
            // 310 in row 205; with ink.x 10 and row 5 the place begins at 300, 200.
            const cv::Rect place(index % screen.cols - ink.x, index / screen.cols - row, look.cols,
                                 look.rows);
            const cv::Rect seen = place & cv::Rect({}, screen.size()); // a part may be scrolled away
            // A hit must start on a whole pixel, and the entire visible part has to agree, not
            // just the one row.
            if (byte % pixel == 0 && !seen.empty() && looks_like(screen(seen), look(seen - place.tl()))) {
                place_ = seen;
                if (seen == place)
                    remember_surroundings(screen);
                return true;
            }
            at = byte + 1;
        }
        return false;
    }

    cv::Rect place_, around_;
    cv::Mat before_;             // the place without the secret
    std::vector<cv::Mat> looks_; // the place with it, as it was seen
    cv::Mat edges_;              // of the surroundings
    bool is_shown_ = true;
};

struct Secrets
{
    std::mutex mutex;
    std::deque<ShownSecret> secrets;
    std::atomic<bool> are_any = false; // most runs have none, and pay nothing
    Screen last, last_painted;
    std::vector<Area> last_places;

    void add(const Screen& screen, const cv::Rect& place, bool is_typed)
    {
        const cv::Rect inside = place & cv::Rect({}, screen.image().size());
        if (inside.empty())
            return;
        std::erase_if(secrets, [&](const ShownSecret& old) { // each one costs time on every screen
            return old.place() == inside && !old.is_shown();
        });
        secrets.emplace_back(screen.image(), inside, is_typed);
        if (secrets.size() > MOST_SECRETS)
            secrets.pop_front();
        are_any = true;
        last = {};
    }

    const std::vector<Area>& places(const Screen& screen)
    {
        // The same pixel buffer counts as the same screen, so one search can serve both
        // secret_places and without_secrets.
        if (last.empty() || last.image().data != screen.image().data) {
            last = screen;
            last_painted = {};
            last_places.clear();
            for (ShownSecret& secret : secrets)
                if (secret.shows_on(screen.image())) {
                    // Gives back the edge that inside_of took off, clipped to the screen.
                    const cv::Rect field = grown(secret.place(), FRAME) & cv::Rect({}, screen.image().size());
                    last_places.emplace_back(field.x, field.y, field.br().x, field.br().y);
                }
        }
        return last_places;
    }
};

Secrets& all()
{
    static auto* secrets = new Secrets; // threads may log until the process ends
    return *secrets;
}

cv::Rect inside_of(const Area& field)
{
    // Small fields lose less: a shorter side of 12 gives 3 pixels at each edge, one of 30 gives 4.
    const int frame = std::clamp(std::min(field.width(), field.height()) / 4, 0, FRAME);
    return grown(rect_of(field), -frame);
}

// The lines that have changed; nothing when the whole page has.
std::vector<cv::Rect> changed_lines(const cv::Mat& before, const cv::Mat& after)
{
    if (before.size() != after.size())
        return {};
    cv::Mat words = changed_words(before, after);
    // Widens the marks so that neighbouring words of a line merge into one part.
    cv::dilate(words, words, cv::Mat::ones(FRAME, 2 * BETWEEN_LETTERS, CV_8U));
    std::vector<cv::Rect> lines = connected_parts(words);
    std::erase_if(lines, [](const cv::Rect& line) { return line.height > HIGHEST_LINE; });
    // More than 10 lines count as a changed page.
    return lines.size() > MOST_SECRETS / 2 ? std::vector<cv::Rect>() : lines;
}

}

TypedSecret::TypedSecret(const Screen& before, const std::optional<Area>& field)
    : before_(before), field_(before.empty() ? std::nullopt : field)
{
    if (!field_)
        return;
    Secrets& known = all();
    std::scoped_lock lock(known.mutex);
    known.add(before, inside_of(*field_), false);
}

bool TypedSecret::is_typed(const Screen& after)
{
    if (before_.empty() || after.empty())
        return true;
    Secrets& known = all();
    std::scoped_lock lock(known.mutex);
    const cv::Rect field = field_ ? inside_of(*field_) : cv::Rect();
    // Size and bounds are tested before the crops, which would throw otherwise.
    const bool has_changed = field_ && before_.image().size() == after.image().size() &&
                             (field & cv::Rect({}, after.image().size())) == field &&
                             !looks_like(before_.image()(field), after.image()(field));
    std::vector<cv::Rect> lines;
    if (!has_changed) // another field may have got it
        lines = changed_lines(before_.image(), after.image());
    for (const cv::Rect& line : lines)
        known.add(after, line, true);
    for (ShownSecret& secret : known.secrets)
        if (field_ && secret.place() == field)
            secret.is_typed(after.image());
    known.last = {};
    return field_ || !lines.empty();
}

void forget_secret(const Area& field)
{
    Secrets& known = all();
    // Read without the lock. Only add sets it and nothing clears it, so false means that no secret
    // has been added yet.
    if (!known.are_any)
        return;
    std::scoped_lock lock(known.mutex);
    for (ShownSecret& secret : known.secrets)
        if (!(secret.place() & rect_of(field)).empty())
            secret.is_replaced();
    known.last = {};
}

std::vector<Area> secret_places(const Screen& screen)
{
    Secrets& known = all();
    if (!known.are_any || screen.empty())
        return {};
    std::scoped_lock lock(known.mutex);
    return known.places(screen);
}

Screen without_secrets(const Screen& screen)
{
    Secrets& known = all();
    if (!known.are_any || screen.empty())
        return screen;
    std::scoped_lock lock(known.mutex);
    const std::vector<Area>& places = known.places(screen);
    if (places.empty())
        return screen;
    if (known.last_painted.empty()) {
        // Painted on a copy, once per screen; places drops it when another screen comes.
        cv::Mat painted = screen.image().clone();
        for (const Area& place : places)
            painted(rect_of(place)).setTo(PAINT);
        known.last_painted = Screen(std::move(painted));
    }
    return known.last_painted;
}

std::shared_ptr<const Image> without_secrets(std::shared_ptr<const Image> image)
{
    // This call has released the lock before without_secrets takes it below, as the mutex is not
    // recursive. A null image is handed back as it came.
    const std::vector<Area> places = image ? secret_places(image->screen()) : std::vector<Area>();
    if (places.empty())
        return image;
    // Painting covers only the pixels, so the boxes in the metadata are filtered by the same
    // places. The result is a new image, and the given one stays as it was.
    std::vector<ImageMethod> methods = image->metadata();
    for (ImageMethod& method : methods)
        if (auto* boxes = std::get_if<MethodDrawBoxes>(&method))
            boxes->boxes = without_texts(std::move(boxes->boxes), places);
    return std::make_shared<const Image>(without_secrets(image->screen()), std::move(methods));
}

}
