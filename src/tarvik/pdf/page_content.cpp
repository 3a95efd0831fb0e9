/*
 * Walks through the operators of a page and gathers its glyphs, and on request its painted paths,
 * in coordinates of the page as it is shown. PageReader joins the content of a page and hands it
 * to an Interpreter made for that page, which keeps matrices, clip and text settings, goes down
 * into forms and finally draws the annotations on top. Fonts outlive the page: the glyphs of a
 * result point to them, so a result is valid until the next read, which may drop fonts. Limits on
 * bytes, depth and glyphs keep the work for a page finite.
 */
#include "tarvik/pdf/page_content.h"

#include "tarvik/base/content_limit.h"
#include "tarvik/base/text.h"
#include "tarvik/pdf/matrix.h"
#include "tarvik/pdf/operators.h"
#include "tarvik/pdf/page_clip.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <qpdf/QPDFAcroFormDocumentHelper.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>
#include <qpdf/QPDFPageObjectHelper.hh>
#include <unordered_map>

namespace tarvik::pdf {

namespace {

// A form may be drawn a thousand times, and draw others as often: small files can ask for endless work.
constexpr std::size_t BYTES_WORTH_A_FORM = 4096, MAX_GLYPHS_OF_PAGE = 4'000'000;
// Forms nested deeper are not drawn; states beyond the limit are counted but not stored.
constexpr std::size_t MAX_DEPTH_OF_FORMS = 30, MAX_SAVED_STATES = 10'000;
constexpr std::size_t MAX_FONTS = 1000; // kept from one page to the next

// A part of the graphics state, so q and Q save and restore it as well. A scale of 1 is the usual
// width.
struct TextState
{
    Font* font = nullptr;
    double size = 0, character_spacing = 0, word_spacing = 0, scale = 1, leading = 0, rise = 0;
    int mode = 0;

    // Mode 3 neither fills nor outlines the letters.
    bool is_invisible() const { return mode == 3; }
};

// The clip is in coordinates of the shown page, after to_page. The text matrices are missing here
// because q and Q do not touch them.
struct GraphicsState
{
    Matrix to_page;
    Rect clip;
    double line_width = 1;
    TextState text;
};

Rect rect_around(const Matrix& matrix, const Rect& rect)
{
    // All four corners are needed, because a matrix that turns or mirrors can make any of them the
    // outermost.
    double x[] = {matrix.x(rect.left, rect.bottom), matrix.x(rect.left, rect.top),
                  matrix.x(rect.right, rect.bottom), matrix.x(rect.right, rect.top)};
    double y[] = {matrix.y(rect.left, rect.bottom), matrix.y(rect.left, rect.top),
                  matrix.y(rect.right, rect.bottom), matrix.y(rect.right, rect.top)};
    return {std::ranges::min(x), std::ranges::min(y), std::ranges::max(x), std::ranges::max(y)};
}

Rect common_part(const Rect& a, const Rect& b)
{
    // Rectangles that do not meet give one with swapped sides: 0 to 10 and 20 to 30 give left 20
    // and right 10. Cutting it further cannot put the sides right again.
    return {std::max(a.left, b.left), std::max(a.bottom, b.bottom), std::min(a.right, b.right),
            std::min(a.top, b.top)};
}

// Some programs fill in a form and leave it to others to draw the values, as every viewer does.
void draw_values_of_fields(QPDF& objects)
{
    QPDFAcroFormDocumentHelper form(objects);
    if (!form.hasAcroForm() || !form.getNeedAppearances())
        return;
    for (QPDFPageObjectHelper& page : QPDFPageDocumentHelper(objects).getAllPages())
        for (QPDFAnnotationObjectHelper& annotation : form.getWidgetAnnotationsForPage(page)) {
            QPDFFormFieldObjectHelper field = form.getFieldForAnnotation(annotation);
            // What has been drawn already is kept; only text and choice fields without a look of
            // their own get one.
            if (!annotation.getAppearanceStream("/N").isStream() && (field.isText() || field.isChoice()) &&
                is_ascii(field.getValueAsString())) // draws no others
                field.generateAppearance(annotation);
        }
}

// Packs a name of up to four letters into a number so that a switch can choose by it: "Tj" is 0x54
// * 256 + 0x6A = 21610. Longer names give 0, as an empty one does, and match no case.
constexpr std::uint32_t code(std::string_view name)
{
    std::uint32_t code = 0;
    for (char letter : name)
        code = code << 8 | static_cast<unsigned char>(letter);
    return name.size() <= 4 ? code : 0;
}

}

// Reads each font once.
class PageReader::Fonts
{
public:
    Font* font(QPDFObjectHandle dictionary)
    {
        if (!dictionary.isDictionary())
            return nullptr;
        // A font written directly into a dictionary has no object number by which it could be
        // recognized, so it is loaded for each request. The vector holds pointers, and a Font
        // stays in place when the vector grows.
        if (!dictionary.isIndirect())
            return direct_.emplace_back(Font::load(dictionary)).get();
        auto& font = fonts_[dictionary.getObjGen()];
        // The entry is also empty if an earlier load threw, and then loading is tried again.
        if (!font)
            font = Font::load(dictionary);
        return font.get();
    }

    Font* usual(QPDF& objects)
    {
        // Made an indirect object so that font can keep it like those of the file. The handle
        // survives make_room, which at most causes it to be loaded anew.
        if (!usual_.isInitialized())
            usual_ = objects.makeIndirectObject(QPDFObjectHandle::parse(
                &objects,
                "<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>"));
        return font(usual_);
    }

    void make_room()
    {
        // To be called between pages only: glyphs and text states of a page point to these fonts.
        direct_.clear();
        if (fonts_.size() > MAX_FONTS)
            fonts_.clear();
    }

private:
    std::map<QPDFObjGen, std::unique_ptr<Font>> fonts_;
    std::vector<std::unique_ptr<Font>> direct_;
    QPDFObjectHandle usual_;
};

// Draws one page.
class PageReader::Interpreter
{
public:
    Interpreter(PageReader& reader, PageContent& page, const PageBox& box) : reader_(reader), page_(page)
    {
        state_.to_page = to_shown_page(box);
        state_.clip = {0, 0, page.width, page.height};
    }

    // The annotations are what lies on the page, such as the fields of a form with what was filled in.
    void draw(const std::string& content, QPDFObjectHandle resources, QPDFObjectHandle annotations)
    {
        // Also serves forms and annotations that bring no resources of their own.
        Resources own{resources, {}};
        const GraphicsState blank = state_;
        draw(content, own);
        if (!annotations.isArray())
            return;
        // From now on find_font replaces missing fonts by the usual one.
        is_on_page_ = true;
        for (QPDFObjectHandle annotation : annotations.getArrayAsVector()) {
            // An exception leaves draw_form halfway, without its steps of putting things back, so
            // all that it changes and the next annotation relies on is reset here. bytes_ is not:
            // the limit holds for the page with all its annotations.
            state_ = blank; // whatever the page or a broken annotation has left
            resources_ = &own;
            open_forms_.clear();
            saved_.clear();
            saved_outside_ = not_saved_ = 0;
            // Glyphs placed before the failure are taken out again, so an annotation adds its text
            // completely or not at all.
            const std::ptrdiff_t glyphs_before = std::ssize(page_.glyphs);
            try {
                draw_annotation(annotation);
            } catch (const PDFTextExtractionError&) { // then it is not read, but the page is
                page_.glyphs.erase(page_.glyphs.begin() + glyphs_before, page_.glyphs.end());
            }
        }
    }

private:
    // Fonts are remembered by name for each dictionary apart, since the same name may mean another
    // font inside a form.
    struct Resources
    {
        QPDFObjectHandle dictionary;
        std::unordered_map<std::string, Font*> fonts;

        QPDFObjectHandle find(const char* kind, std::string_view name)
        {
            // A missing kind gives null, and a search in null gives null again. The reader of
            // operators drops the slash that qpdf expects in keys.
            return dictionary.getKeyIfDict(kind).getKeyIfDict("/" + std::string(name));
        }
    };

    // Owns its content, because the operators read from it are views into it.
    struct Form
    {
        std::string content;
        Matrix matrix;
        std::optional<Rect> box;
        Resources resources;
    };

    void draw(std::string_view content, Resources& resources)
    {
        // The fixed part makes tiny forms count too: one of 100 bytes drawn 1000 times counts as
        // 4,196,000 bytes.
        bytes_ += content.size() + BYTES_WORTH_A_FORM;
        if (!ContentLimit::allows(bytes_))
            throw PDFTextExtractionError(std::string("A page of this PDF file is too large: ") +
                                         ContentLimit::REASON + ".");
        // The outer resources come back after the loop, so names behind a Do are looked up where
        // they belong.
        Resources* outer = std::exchange(resources_, &resources);
        OperatorReader operators(content);
        while (operators.next())
            execute(operators);
        resources_ = outer;
    }

    void execute(const OperatorReader& operation)
    {
        auto number = [&](std::size_t from_end) { return operation.number(from_end); };
        TextState& text = state_.text;
        switch (code(operation.name())) {
        case code("q"):
            save();
            break;
        case code("Q"):
            restore();
            break;
        case code("cm"):
            // The new matrix stands on the left: it is applied to a point first, the earlier ones
            // after it.
            state_.to_page = matrix_of(operation) * state_.to_page;
            break;
        case code("w"):
            state_.line_width = number(0);
            break;
        case code("gs"):
            set_graphics_state(resources_->find("/ExtGState", name_of(operation)));
            break;
        case code("Do"):
            draw_form(resources_->find("/XObject", name_of(operation)));
            break;

        case code("m"):
        case code("l"):
        case code("c"):
        case code("v"):
        case code("y"):
            // Of a curve only its end point is kept, which is the last pair of operands for c, v
            // and y alike.
            path_.push_back({operation.name()[0], number(1), number(0)});
            break;
        case code("h"):
            close_path();
            break;
        case code("re"): {
            // Written as the points m, l, l, l, h, which is one of the two forms that
            // shown_through recognizes as a rectangle.
            double x = number(3), y = number(2), width = number(1), height = number(0);
            path_.push_back({'m', x, y});
            path_.push_back({'l', x + width, y});
            path_.push_back({'l', x + width, y + height});
            path_.push_back({'l', x, y + height});
            close_path();
            break;
        }
        case code("W"):
        case code("W*"):
            // The path stays, as the operator behind W still paints it or drops it with n.
            clip();
            break;
        case code("n"):
            path_.clear();
            break;
        case code("s"):
            close_path();
            [[fallthrough]];
        case code("S"):
            paint(true, false);
            break;
        case code("f"):
        case code("F"):
        case code("f*"):
            paint(false, true);
            break;
        case code("b"):
        case code("b*"):
            close_path();
            [[fallthrough]];
        case code("B"):
        case code("B*"):
            paint(true, true);
            break;

        case code("BT"):
            // Font, size and spacing are not reset and carry over from one text block to the next.
            text_matrix_ = line_matrix_ = {};
            break;
        case code("Tc"):
            text.character_spacing = number(0);
            break;
        case code("Tw"):
            text.word_spacing = number(0);
            break;
        case code("Tz"):
            // Given in percent: 100 is a scale of 1.
            text.scale = number(0) / 100;
            break;
        case code("TL"):
            text.leading = number(0);
            break;
        case code("Ts"):
            text.rise = number(0);
            break;
        case code("Tr"):
            // Limited before the cast, since a number that does not fit into an int must not be
            // converted.
            text.mode = static_cast<int>(std::clamp(number(0), 0.0, 7.0));
            break;
        case code("Tf"):
            text.size = number(0);
            text.font = find_font(operation);
            break;
        case code("Tm"):
            text_matrix_ = line_matrix_ = matrix_of(operation);
            break;
        case code("TD"):
            // "0 -14 TD" moves down by 14 and sets the leading to 14, so a following T* moves down
            // by 14 again.
            text.leading = -number(0);
            [[fallthrough]];
        case code("Td"):
            next_line(number(1), number(0));
            break;
        case code("T*"):
            next_line(0, -text.leading);
            break;
        case code("\""):
            // The operands are word spacing, character spacing and string, so the string is number
            // 0 from the end. The rest is the same as for the operator '.
            text.word_spacing = number(2);
            text.character_spacing = number(1);
            [[fallthrough]];
        case code("'"):
            next_line(0, -text.leading);
            [[fallthrough]];
        case code("Tj"):
        case code("TJ"):
            show(operation.operands());
            break;
        default:
            break;
        }
    }

    static Matrix matrix_of(const OperatorReader& operation)
    {
        auto number = [&](std::size_t from_end) { return operation.number(from_end); };
        // The six operands a to f in their written order; missing ones are 0.
        return {number(5), number(4), number(3), number(2), number(1), number(0)};
    }

    static std::string_view name_of(const OperatorReader& operation)
    {
        auto& operands = operation.operands();
        // For "/F1 12 Tf" this is F1. Without a name the result is empty and the lookup finds
        // nothing.
        auto name = std::ranges::find(operands, Operand::name, &Operand::kind);
        return name == operands.end() ? std::string_view() : name->text;
    }

    void save()
    {
        // Beyond the limit the q is counted, so that its Q does not take back a state that belongs
        // to an earlier one.
        if (saved_.size() < MAX_SAVED_STATES)
            saved_.push_back(state_);
        else
            ++not_saved_;
    }

    void restore()
    {
        // The states that were not stored are the innermost ones, so their Q come first. A Q too
        // many is ignored, also inside a form, where saved_outside_ marks the states of its
        // surroundings.
        if (not_saved_ > 0) {
            --not_saved_;
        } else if (saved_.size() > saved_outside_) {
            state_ = saved_.back();
            saved_.pop_back();
        }
    }

    void set_graphics_state(QPDFObjectHandle changes)
    {
        // Only line width and font matter here. A missing width leaves the current one.
        state_.line_width = number_in(changes.getKeyIfDict("/LW"), state_.line_width);
        QPDFObjectHandle font = changes.getKeyIfDict("/Font");
        if (font.isArray() && font.getArrayNItems() == 2) {
            state_.text.font = reader_.fonts_->font(font.getArrayItem(0));
            state_.text.size = number_in(font.getArrayItem(1));
        }
    }

    // What an object draws; nothing when it is no form. Each form is read once for a page.
    Form* find_form(QPDFObjectHandle object)
    {
        if (!object.isStream())
            return nullptr;
        // Objects that are no forms are remembered as well, with nothing in them. A map does not
        // move its entries, so the pointers given out stay valid while more forms are added.
        auto [known, is_new] = forms_.try_emplace(object.getObjGen());
        if (is_new && name_in(object.getDict().getKey("/Subtype")) == "Form") {
            QPDFObjectHandle entries = object.getDict(), resources = entries.getKey("/Resources");
            auto m = numbers_in(entries.getKey("/Matrix")), box = numbers_in(entries.getKey("/BBox"));
            known->second = Form{stream_bytes(object), {}, {}, {}};
            // A form without resources uses those of the drawing in which it is first met.
            known->second->resources.dictionary =
                resources.isDictionary() ? resources : resources_->dictionary;
            if (m.size() == 6)
                known->second->matrix = {m[0], m[1], m[2], m[3], m[4], m[5]};
            if (box.size() == 4)
                known->second->box = Rect{box[0], box[1], box[2], box[3]};
        }
        return known->second ? &*known->second : nullptr;
    }

    void draw_form(QPDFObjectHandle object)
    {
        Form* form = find_form(object);
        // The search stops a form that draws itself, directly or through others, which would
        // otherwise go on until the limit of depth.
        if (!form || open_forms_.size() >= MAX_DEPTH_OF_FORMS ||
            std::ranges::find(open_forms_, form) != open_forms_.end())
            return;

        // A form must leave no trace in what is drawn behind it: state, text matrices and path are
        // put aside here and come back below.
        const GraphicsState outside = state_;
        const std::size_t saved_outside = std::exchange(saved_outside_, saved_.size());
        const Matrix text_matrix = text_matrix_, line_matrix = line_matrix_;
        auto path = std::exchange(path_, {});
        open_forms_.push_back(form);

        state_.to_page = form->matrix * state_.to_page;
        // The box is in the form's own coordinates, so its matrix must be part of to_page before
        // the box is moved to the page.
        if (form->box)
            state_.clip = common_part(state_.clip, rect_around(state_.to_page, *form->box));
        draw(form->content, form->resources);

        open_forms_.pop_back();
        path_ = std::move(path);
        text_matrix_ = text_matrix;
        line_matrix_ = line_matrix;
        // Drops the states of each q that the form left open. This needs the form's own mark, so
        // the outer one comes back after it.
        saved_.resize(saved_outside_);
        saved_outside_ = saved_outside;
        state_ = outside;
    }

    void draw_annotation(QPDFObjectHandle annotation)
    {
        constexpr int HIDDEN = 2, NOT_ON_SCREENS = 32;
        const int flags = static_cast<int>(number_in(annotation.getKeyIfDict("/F")));
        const auto place = numbers_in(annotation.getKeyIfDict("/Rect"));
        // The normal look is either a stream or a dictionary with one stream for each state, of
        // which /AS names the current one, as for a check box.
        QPDFObjectHandle look = annotation.getKeyIfDict("/AP").getKeyIfDict("/N");
        if (!look.isStream()) // one for each state
            look = look.getKeyIfDict("/" + name_in(annotation.getKeyIfDict("/AS")));
        const Form* form = find_form(look);
        // By now the annotation is known to be a dictionary, since a form was found through it.
        if (!form || !form->box || place.size() != 4 || (flags & (HIDDEN | NOT_ON_SCREENS)) != 0 ||
            name_in(annotation.getKey("/Subtype")) == "Popup")
            return;
        // It fills its place, whatever its own size is.
        const Rect own = rect_around(form->matrix, *form->box);
        const double left = std::min(place[0], place[2]), bottom = std::min(place[1], place[3]);
        const double width = own.right - own.left, height = own.top - own.bottom;
        // For a form from 0 to 50 and a place from 100 to 200 the scale is 2 and the shift 100 - 0
        // * 2 = 100, so 50 lands on 200. The corners of the place may come in any order, and a
        // form without extent keeps its scale.
        const double x = width > 0 ? std::abs(place[2] - place[0]) / width : 1;
        const double y = height > 0 ? std::abs(place[3] - place[1]) / height : 1;
        state_.to_page = Matrix{x, 0, 0, y, left - own.left * x, bottom - own.bottom * y} * state_.to_page;
        draw_form(look);
    }

    // The zeros only fill the fields; a closing point has no place.
    void close_path() { path_.push_back({'h', 0, 0}); }

    void paint(bool is_stroked, bool is_filled)
    {
        if (reader_.with_paths_ && !path_.empty()) {
            // Points are kept as written until the path is painted and go through the matrix that
            // is valid at that moment.
            for (PaintedPath::Point& point : path_)
                point = {point.kind, state_.to_page.x(point.x, point.y), state_.to_page.y(point.x, point.y)};
            page_.paths.push_back({std::move(path_), is_stroked, is_filled, state_.line_width});
        }
        // Painting ends a path even when nobody wants it. After the move its content is
        // unspecified, and this makes it empty for certain.
        path_.clear();
    }

    void clip()
    {
        // Each clip can only narrow the one before; a path that is no upright rectangle leaves it
        // unchanged.
        if (auto shown = shown_through(path_, state_.to_page))
            state_.clip = common_part(state_.clip, *shown);
    }

    Font* find_font(const OperatorReader& operation)
    {
        std::string name(name_of(operation));
        // A font that was not found is remembered as null. This is no error before text is to be
        // shown with it.
        auto [known, is_new] = resources_->fonts.try_emplace(name);
        if (is_new)
            known->second = reader_.fonts_->font(resources_->find("/Font", name));
        if (!known->second && is_on_page_) // as viewers do for fields whose font the file does not hold
            known->second = reader_.fonts_->usual(reader_.file_.objects());
        return known->second;
    }

    void next_line(double x, double y)
    {
        // Counted from the start of the current line and not from the end of its text: "0 -14 Td"
        // twice ends 28 lower.
        line_matrix_ = Matrix{1, 0, 0, 1, x, y} * line_matrix_;
        text_matrix_ = line_matrix_;
    }

    void show(const std::vector<Operand>& strings)
    {
        TextState& text = state_.text;
        if (!text.font)
            throw PDFTextExtractionError("No font specified!");
        // Numbers are gaps only inside of brackets. The two spacings in front of the string of the
        // operator " must not move it.
        bool is_list = false; // with gaps between the strings
        for (const Operand& operand : strings) {
            is_list |= operand.kind == Operand::array;
            // Gaps are thousandths of the font size and are subtracted: -250 at size 12 moves 3
            // forward.
            if (operand.kind == Operand::number && is_list)
                advance(-operand.value / 1000 * text.size * text.scale);
            else if (operand.kind == Operand::string)
                show(operand.text);
        }
    }

    void show(std::string_view codes)
    {
        TextState& text = state_.text;
        while (!codes.empty()) {
            Glyph& glyph = text.font->next_glyph(codes);
            if (glyph.kind == Glyph::unknown)
                glyph.set_text(
                    reader_.strategy_.handle_undefined_character(*text.font, static_cast<int>(glyph.code)));
            // Invisible and vertical text gives no glyphs but still moves on, so that what follows
            // it stands in the right place.
            if (!text.is_invisible() && !text.font->is_vertical())
                place(glyph);
            double spacing = text.character_spacing + (glyph.is_word_space ? text.word_spacing : 0);
            // A width of 0.5 at size 12 with a spacing of 1 moves 7 at the usual scale. The scale
            // stretches the spacing as well.
            advance((glyph.width * text.size + spacing) * text.scale);
        }
    }

    void advance(double x) { text_matrix_ = Matrix{1, 0, 0, 1, x, 0} * text_matrix_; }

    void place(const Glyph& glyph)
    {
        const TextState& text = state_.text;
        // Leads from a glyph of size 1 to the page: size, scale and rise first, then the text
        // matrix, then the page.
        Matrix m =
            Matrix{text.size * text.scale, 0, 0, text.size, 0, text.rise} * text_matrix_ * state_.to_page;
        double ascent = text.font->ascent(), descent = text.font->descent();
        Rect box = rect_around(m, {0, descent, glyph.width, ascent});
        // Tested before the limit, so glyphs that are cut off do not count towards it.
        if (!box.overlaps(state_.clip))
            return;
        if (page_.glyphs.size() >= MAX_GLYPHS_OF_PAGE)
            throw PDFTextExtractionError("A page of this PDF file has too many characters.");

        // How long one unit of the baseline is on the page; divided by it, x and y are the
        // direction of the text. Without any length the text is taken as level.
        double length = std::hypot(m.a, m.b);
        double x = length > 0 ? m.a / length : 1, y = length > 0 ? m.b / length : 0;
        // The origin measured along the text and across it. For level text these are e and f, for
        // text that runs upwards they are f and -e, so glyphs of one line share middle whatever
        // its direction is.
        double begin = m.e * x + m.f * y, middle = m.f * x - m.e * y;
        double up = m.d * x - m.c * y;
        // A mirrored font has a negative up, which swaps the two. The braces matter: with a list
        // minmax returns copies, with two plain arguments it would return references to
        // temporaries that are gone after this line.
        auto [bottom, top] = std::minmax({middle + descent * up, middle + ascent * up});
        // The last value is true for level text such as a = d = 12, b = c = 0, and false for a
        // quarter turn, where a and d are 0.
        page_.glyphs.push_back({&glyph, text.font, box, std::hypot(m.c, m.d), static_cast<float>(x),
                                static_cast<float>(y), begin, begin + glyph.width * length, bottom, top,
                                m.a * m.d > 0 && m.b * m.c <= 0});
    }

    PageReader& reader_;
    PageContent& page_;
    GraphicsState state_;
    std::vector<GraphicsState> saved_;
    std::size_t saved_outside_ = 0, not_saved_ = 0; // those of the drawing around a form are out of its reach
    // Not covered by q and Q, so draw_form puts them aside itself.
    Matrix text_matrix_, line_matrix_;
    std::vector<PaintedPath::Point> path_;
    Resources* resources_ = nullptr;
    bool is_on_page_ = false; // no part of its content
    // The chain of forms being drawn at the moment, the innermost last.
    std::vector<const Form*> open_forms_;
    std::map<QPDFObjGen, std::optional<Form>> forms_; // nothing for other objects
    std::size_t bytes_ = 0;
};

PageReader::PageReader(const File& file, const CharFallbackStrategy& strategy, bool with_paths)
    : file_(file), strategy_(strategy), with_paths_(with_paths), fonts_(std::make_unique<Fonts>())
{
    // Done once and before any page is read, so that draw_annotation finds the new looks like
    // those of the file.
    with_pdf_errors([&] { draw_values_of_fields(file.objects()); });
}

// Stands here because Fonts is complete only in this file, and the unique_ptr needs that to delete
// it.
PageReader::~PageReader() = default;

PageContent PageReader::read(int index)
{
    fonts_->make_room();
    QPDFObjectHandle page = file_.page(index), contents = page.getKey("/Contents");
    std::string content;
    // The line feed separates the parts: a "q" at the end of one and a "BT" at the start of the
    // next would otherwise be read as "qBT".
    for (QPDFObjectHandle part : contents.isArray() ? contents.getArrayAsVector() : std::vector{contents})
        content += stream_bytes(part) + "\n";

    PageBox box = file_.page_box(index);
    PageContent result{.width = box.shown_width(), .height = box.shown_height()};
    // Resources may be inherited from a node above the page, which getAttribute follows and a
    // plain getKey would not.
    Interpreter(*this, result, box)
        .draw(content, QPDFPageObjectHelper(page).getAttribute("/Resources", false), page.getKey("/Annots"));
    return result;
}

}
