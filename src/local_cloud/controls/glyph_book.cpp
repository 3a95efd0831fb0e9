/*
 * Draws a few marks and signs with FreeType when the book is made, and turns each drawing into a
 * vector of length 1 that describes its shape. A picture asked about later goes through the same
 * look(), and mark() and sign() return the greatest dot product with the stored vectors of that
 * kind. Since both sides must be made alike, a change to look() shifts the scores of everything,
 * and with them the meaning of ALIKE.
 */
#include "local_cloud/controls/glyph_book.h"

#include <cmath>
#include <ft2build.h>
#include <memory>
#include <numeric>
#include <opencv2/core/utility.hpp>
#include <opencv2/imgproc.hpp>
#include FT_FREETYPE_H

namespace tarvik::local_cloud {
namespace {

constexpr const char* ICON_FONTS[] = {
    "/usr/share/fonts/truetype/materialdesignicons-webfont/materialdesignicons-webfont.ttf",
    "/usr/share/fonts/truetype/font-awesome/fontawesome-webfont.ttf",
};
// What stands in check boxes and lists, by its names in these fonts.
struct MarkGlyphs
{
    IconCategory category;
    std::vector<const char*> names;
};
// The names of both fonts stand in one list. A name that a font lacks gives an empty drawing and
// is skipped.
const MarkGlyphs MARKS[] = {
    {IconCategory::CHECK, {"check", "ok"}},
    {IconCategory::X, {"close", "window-close", "remove"}},
    {IconCategory::MINUS, {"minus"}},
    {IconCategory::V_DOWNWARD, {"chevron-down", "menu-down", "angle_down", "chevron_down", "caret_down"}},
};
constexpr const char* SIGN_FONTS[] = {
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
    "/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf",
    "/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf",
    "/usr/share/fonts/truetype/liberation/LiberationSans-Regular.ttf",
    "/usr/share/fonts/truetype/liberation/LiberationSans-Bold.ttf",
    "/usr/share/fonts/truetype/liberation/LiberationSerif-Regular.ttf",
    "/usr/share/fonts/truetype/liberation/LiberationMono-Regular.ttf",
};
constexpr int DRAWN_HEIGHT = 64;
// Drawings are fitted into 28 - 2 * 3 = 22 pixels. A look has 28 * 28 values of brightness and 4 *
// 14 * 14 of edges, 1568 in all.
constexpr int LOOK_SIDE = 28;
constexpr int LOOK_MARGIN = 3;
constexpr int DIRECTIONS = 4;
// The brightness part has length 1 and the edges length 2, so in the dot product of two looks the
// edges make up 4/5 and brightness 1/5.
constexpr double EDGE_WEIGHT = 2;

// Owns the library and its face, hence no copies. If the file can't be opened, face_ stays null
// and draw() gives empty pictures.
class Font
{
public:
    explicit Font(const char* file)
    {
        if (FT_Init_FreeType(&library_) == 0 && FT_New_Face(library_, file, 0, &face_) == 0)
            FT_Set_Pixel_Sizes(face_, 0, DRAWN_HEIGHT);
    }
    // This frees the face too, as it belongs to the library.
    ~Font() { FT_Done_FreeType(library_); }
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    // Empty when the font has no such glyph.
    cv::Mat draw(const char* name) { return face_ ? draw(FT_Get_Name_Index(face_, name)) : cv::Mat(); }
    cv::Mat draw(char32_t letter) { return face_ ? draw(FT_Get_Char_Index(face_, letter)) : cv::Mat(); }

private:
    cv::Mat draw(FT_UInt glyph)
    {
        // FreeType gives index 0 for a glyph that the font doesn't have.
        if (glyph == 0 || FT_Load_Glyph(face_, glyph, FT_LOAD_RENDER | FT_LOAD_NO_HINTING) != 0)
            return {};
        const FT_Bitmap& bitmap = face_->glyph->bitmap;
        if (bitmap.rows == 0 || bitmap.width == 0)
            return {};
        // The bitmap belongs to the face and is overwritten by the next glyph, so it must be
        // copied.
        return cv::Mat(bitmap.rows, bitmap.width, CV_8U, bitmap.buffer, bitmap.pitch).clone();
    }

    FT_Library library_ = nullptr;
    FT_Face face_ = nullptr;
};

// The same icon drawn with lines, as many programs have it; empty when it consists of lines already.
cv::Mat outline(const cv::Mat& drawn)
{
    constexpr int STROKE = DRAWN_HEIGHT / 10;
    cv::Mat inside;
    // Glyphs reach to the edges of their bitmap, and erode() ignores what lies beyond a picture.
    // Without this black border the sides at the edge would not be worn away and would get no
    // line.
    cv::copyMakeBorder(drawn, inside, 1, 1, 1, 1, cv::BORDER_CONSTANT, cv::Scalar(0));
    cv::erode(inside, inside, cv::getStructuringElement(cv::MORPH_ELLIPSE, {2 * STROKE + 1, 2 * STROKE + 1}));
    inside = inside(cv::Rect(1, 1, drawn.cols, drawn.rows));
    // With 1000 lit pixels, at least 200 must be left inside; otherwise the strokes are about as
    // thin as the outline would be.
    if (cv::countNonZero(inside) * 5 < cv::countNonZero(drawn))
        return {};
    return drawn - inside;
}

void append(std::vector<float>& look, const cv::Mat& part, double weight)
{
    // Brings the part to the length `weight`. The lower limit keeps a blank part from dividing by
    // zero.
    double scale = weight / std::max(1e-6, cv::norm(part));
    for (auto value = part.begin<float>(); value != part.end<float>(); ++value)
        look.push_back(static_cast<float>(*value * scale));
}

// The cosine of the angle between the two, as both have length 1.
double likeness(const std::vector<float>& a, const std::vector<float>& b)
{
    return std::inner_product(a.begin(), a.end(), b.begin(), 0.0);
}

}

GlyphBook::GlyphBook()
{
    std::vector<cv::Mat> marks, signs; // as they are drawn
    for (const char* file : ICON_FONTS) {
        Font font(file);
        for (const MarkGlyphs& mark : MARKS)
            for (const char* name : mark.names) {
                cv::Mat drawn = font.draw(name);
                if (drawn.empty())
                    continue;
                for (const cv::Mat& version : {drawn, outline(drawn)})
                    if (!version.empty()) {
                        // The look is filled in below by index, so marks_ and marks must grow
                        // together, and likewise signs_ and signs.
                        marks_.push_back({mark.category, {}});
                        marks.push_back(version);
                    }
            }
    }
    for (const char* file : SIGN_FONTS) {
        Font font(file);
        for (char32_t sign : {U'+', U'=', U'*'})
            if (cv::Mat drawn = font.draw(sign); !drawn.empty()) {
                signs_.push_back({sign, {}});
                signs.push_back(drawn);
            }
    }
    // The first screen waits for it.
    auto look_at = [](auto& glyphs, const std::vector<cv::Mat>& drawings) {
        // Each index writes only its own entry and the vectors no longer grow, so no lock is
        // needed.
        cv::parallel_for_(cv::Range(0, static_cast<int>(glyphs.size())), [&](const cv::Range& range) {
            for (int i = range.start; i < range.end; ++i)
                glyphs[i].look = look(drawings[i]);
        });
    };
    look_at(marks_, marks);
    look_at(signs_, signs);
}

// Small, blurred and of one brightness, so that neither size nor thickness of the strokes counts for much.
GlyphBook::Look GlyphBook::look(const cv::Mat& drawn)
{
    // The longer side becomes 22 pixels: 44 x 11 is scaled by 0.5 to 22 x 6 and centred. A thin
    // dash keeps at least one row. `drawn` must not be empty, because its longer side is the
    // divisor.
    double scale = double(LOOK_SIDE - 2 * LOOK_MARGIN) / std::max(drawn.cols, drawn.rows);
    cv::Size size(std::max(1, int(std::lround(drawn.cols * scale))),
                  std::max(1, int(std::lround(drawn.rows * scale))));
    cv::Mat small, canvas(LOOK_SIDE, LOOK_SIDE, CV_32F, cv::Scalar(0));
    cv::resize(drawn, small, size, 0, 0, scale < 1 ? cv::INTER_AREA : cv::INTER_LINEAR);
    small.convertTo(canvas(cv::Rect((LOOK_SIDE - size.width) / 2, (LOOK_SIDE - size.height) / 2, size.width,
                                    size.height)),
                    CV_32F);
    cv::Mat across, down, blurred;
    cv::Sobel(canvas, across, CV_32F, 1, 0);
    cv::Sobel(canvas, down, CV_32F, 0, 1);
    cv::GaussianBlur(canvas, blurred, {}, 1.2);
    // With a mean of 0, black surroundings that two pictures share don't make them alike by
    // themselves.
    blurred -= cv::mean(blurred);

    Look result;
    append(result, blurred, 1);
    // Edges by their direction tell icons apart that cover the same places.
    cv::Mat edges[DIRECTIONS];
    for (cv::Mat& direction : edges)
        direction = cv::Mat::zeros(canvas.size(), CV_32F);
    for (int y = 0; y < canvas.rows; ++y)
        for (int x = 0; x < canvas.cols; ++x) {
            float dx = across.at<float>(y, x), dy = down.at<float>(y, x);
            // Opposite gradients count as one direction, so both sides of a stroke fall together.
            // An edge between two directions is shared out: 22.5 degrees gives 0.5, half for
            // direction 0 and half for 1. Direction 3 is followed by 0 again.
            double turn = std::fmod(std::atan2(dy, dx) / CV_PI + 1, 1.0) * DIRECTIONS;
            int first = static_cast<int>(turn) % DIRECTIONS;
            double strength = std::hypot(dx, dy), share = turn - std::floor(turn);
            edges[first].at<float>(y, x) += strength * (1 - share);
            edges[(first + 1) % DIRECTIONS].at<float>(y, x) += strength * share;
        }
    cv::Mat all;
    for (cv::Mat& direction : edges) {
        cv::GaussianBlur(direction, direction, {}, 1.5);
        cv::resize(direction, direction, {LOOK_SIDE / 2, LOOK_SIDE / 2}, 0, 0, cv::INTER_AREA);
        all.push_back(direction);
    }
    // One mean for all four directions, so that their strengths relative to each other remain.
    all -= cv::mean(all);
    append(result, all, EDGE_WEIGHT);
    double length = std::sqrt(std::inner_product(result.begin(), result.end(), result.begin(), 0.0));
    for (float& value : result)
        value /= std::max(1e-6, length);
    return result;
}

// Gives 0 if no font had a drawing of this category; negative likeness counts as 0 too.
double GlyphBook::mark(const cv::Mat& drawn, IconCategory category) const
{
    Look seen = look(drawn);
    double best = 0;
    for (const Mark& known : marks_)
        if (known.category == category)
            best = std::max(best, likeness(known.look, seen));
    return best;
}

double GlyphBook::sign(const cv::Mat& drawn, char32_t sign) const
{
    Look seen = look(drawn);
    double best = 0;
    for (const Sign& known : signs_)
        if (known.sign == sign)
            best = std::max(best, likeness(known.look, seen));
    return best;
}

}
