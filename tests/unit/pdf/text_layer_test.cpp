#include "support/message_of.h"
#include "support/pdf_document.h"
#include "support/temporary_folder.h"
#include "tarvik/pdf/extract_text.h"

#include <gmock/gmock.h>

namespace tarvik {

using testing::ElementsAre;
using testing::HasSubstr;
using testing_support::PdfDocument;

namespace {

class TextLayer : public testing::Test
{
protected:
    MinerExtraction read(const PdfDocument& document, int dpi = 72, const TextLayerOptions& options = {})
    {
        return extract_text(pdf::File(document.write(folder_.path() / "document.pdf")), dpi, options);
    }

    std::vector<std::string> words(const std::string& content, const TextLayerOptions& options = {},
                                   const std::string& page = "/MediaBox [0 0 595 842]")
    {
        std::vector<std::string> texts;
        for (const BoundBox& word : read(PdfDocument().page(content, page), 72, options).page_boxes.at(0))
            texts.push_back(word.text);
        return texts;
    }

private:
    TemporaryFolder folder_;
};

}

TEST_F(TextLayer, TellsWhereWordsStand)
{
    // A letter of Courier is 0.6 font sizes wide, and reaches from -0.157 to 0.629 of them.
    PdfDocument document;
    document.fonts = "/F1 << /Type /Font /Subtype /Type1 /BaseFont /Courier >>";
    document.page("BT /F1 10 Tf 10.2 700.5 Td (ab cd) Tj ET");
    auto boxes = read(document, 144).page_boxes.at(0);
    ASSERT_EQ(boxes.size(), 2u);
    EXPECT_EQ(boxes[0], Area(20, 270, 45, 287)) << boxes[0].text_form();
    EXPECT_EQ(boxes[1].x_min, 56);
    EXPECT_EQ(boxes[1].text, "cd");
    EXPECT_EQ(boxes[1].text_type, "word");
}

TEST_F(TextLayer, TakesTextsApartAsSearchesNeedThem)
{
    const std::pair<const char*, std::vector<std::string>> CASES[] = {
        {"(Total: 12)", {"Total", ":", "12"}},
        {"(e-mail first_name ____)", {"e", "-", "mail", "first_name"}},
        {"[(Wo) 20 (rd) -600 (next)]", {"Word", "next"}},
        {"<48E1E8> Tj (\\050\\101\\))", {"Háè", "(", "A", ")"}},
        {"() Tj /F2 12 Tf (\\256nal)", {"final"}}, // a ligature
    };
    for (const auto& [shown, expected] : CASES)
        EXPECT_EQ(words("BT /F1 12 Tf 72 700 Td " + std::string(shown) + " TJ ET"), expected) << shown;
    EXPECT_THAT(words("BT /F1 12 Tf 72 700 Td (Smith____Jones) Tj ET", {.skip_chars = {"_"}}),
                ElementsAre("Smith", "Jones"));
}

TEST_F(TextLayer, LeavesOutWhatNobodyCanSee)
{
    EXPECT_THAT(words("BT /F1 12 Tf 3 Tr 72 700 Td (scanned) Tj 0 Tr (shown) Tj ET"), ElementsAre("shown"));
    // Wholly outside its cell of a table; the letters at the edge stay, and Q ends the clip.
    EXPECT_THAT(words("q 72 690 30 30 re W n BT /F1 12 Tf 75 700 Td (longer than the cell) Tj ET Q "
                      "BT /F1 12 Tf 300 700 Td (free) Tj ET"),
                ElementsAre("longe", "free"));
    // Two cells at once show what lies in either.
    EXPECT_THAT(
        words(
            "q 72 690 30 30 re 200 690 30 30 re W n BT /F1 12 Tf 75 700 Td (one) Tj 130 0 Td (two) Tj ET Q"),
        ElementsAre("one", "two"));
    EXPECT_THAT(words("BT /F1 12 Tf 72 700 Td (in) Tj 300 0 Td (out) Tj ET", {},
                      "/MediaBox [0 0 595 842] /CropBox [50 600 300 800]"),
                ElementsAre("in"));
}

TEST_F(TextLayer, ListsBoldTextsOnce)
{
    EXPECT_THAT(words("BT /F1 12 Tf 72 700 Td (bold) Tj ET BT /F1 12 Tf 72.3 700 Td (bold) Tj ET "
                      "BT /F1 12 Tf 72 600 Td (bold) Tj ET"),
                ElementsAre("bold", "bold"));
}

TEST_F(TextLayer, PutsAccentsOnTheirLetters)
{
    // An accent of 4 points, then half a letter back.
    EXPECT_THAT(words("BT /F1 12 Tf 72 700 Td [(orn) <b4> 445 (ee) -500 <b4> 10 (a)] TJ ET"),
                ElementsAre("ornée", "´", "a"));
}

TEST_F(TextLayer, SeesPagesAsTheyAreShown)
{
    // The same word in the upper left corner of the page as it is shown.
    const std::pair<const char*, const char*> CASES[] = {
        {"/MediaBox [0 0 200 100]", "1 0 0 1 10 80"},
        {"/MediaBox [50 20 250 120]", "1 0 0 1 60 100"},
        {"/MediaBox [0 0 500 500] /CropBox [50 20 250 120]", "1 0 0 1 60 100"},
        {"/MediaBox [0 0 100 200] /Rotate 90", "0 1 -1 0 20 10"},
        {"/MediaBox [0 0 200 100] /Rotate 180", "-1 0 0 -1 190 20"},
        {"/MediaBox [0 0 100 200] /Rotate -90", "0 -1 1 0 80 190"},
    };
    for (auto [page, place] : CASES) {
        PdfDocument document;
        document.page("BT /F1 10 Tf " + std::string(place) + " Tm (Word) Tj ET", page);
        auto boxes = read(document).page_boxes.at(0);
        ASSERT_EQ(boxes.size(), 1u) << page;
        EXPECT_EQ(boxes[0], Area(10, 12, 34, 23)) << page << " " << boxes[0].text_form();
    }
}

TEST_F(TextLayer, CoversWordsInAnyDirection)
{
    const std::pair<const char*, Area> CASES[] = {{"1 0 0 1 100 100", {100, 92, 124, 103}},
                                                  {"-1 0 0 -1 124 107", {100, 90, 124, 101}},
                                                  {"0 1 -1 0 100 100", {92, 76, 103, 100}}};
    for (const auto& [place, area] : CASES) {
        PdfDocument document;
        document.page("BT /F1 10 Tf " + std::string(place) + " Tm (Word) Tj ET", "/MediaBox [0 0 200 200]");
        auto boxes = read(document).page_boxes.at(0);
        ASSERT_EQ(boxes.size(), 1u) << place;
        EXPECT_EQ(boxes[0], area) << place << " " << boxes[0].text_form();
    }
}

TEST_F(TextLayer, ReadsWhatFormsDraw)
{
    PdfDocument document;
    int form = document.stream("BT /F1 12 Tf 0 0 Td (inside) Tj ET /Own Do",
                               "/Type /XObject /Subtype /Form /BBox [0 0 400 400] /Matrix [1 0 0 1 100 100]");
    document.resources = fmt::format("/XObject << /Own {} 0 R >>", form); // draws itself, too
    document.page("/Own Do BT /F1 12 Tf 72 700 Td (outside) Tj ET");
    auto boxes = read(document).page_boxes.at(0);
    ASSERT_EQ(boxes.size(), 2u);
    EXPECT_EQ(boxes[0].text, "outside");
    EXPECT_EQ(boxes[1].x_min, 100);
}

TEST_F(TextLayer, ReadsWhatWasFilledIn)
{
    PdfDocument document;
    auto field = [&](const std::string& entries, int y) {
        return document.object(
            fmt::format("<< /Type /Annot /Subtype /Widget /FT /Tx /T (f{0}) /DA (/Helv 12 Tf) "
                        "/Rect [200 {0} 300 {1}] {2} >>",
                        y, y + 20, entries));
    };
    auto look = [&](const std::string& text) {
        return fmt::format("/AP << /N {} 0 R >>",
                           document.stream("/Tx BMC q BT /F1 12 Tf 2 5 Td " + text + " ET Q EMC",
                                           "/Type /XObject /Subtype /Form /BBox [0 0 100 20]"));
    };
    const std::string fields = fmt::format("[{} 0 R {} 0 R {} 0 R]", field(look("(Ann Smith) Tj"), 700),
                                           field(look("(hidden) Tj") + " /F 2", 600),
                                           field("/V (01067)", 500)); // drawn by whoever shows it
    document.catalog = "/AcroForm << /NeedAppearances true /Fields " + fields + " >>";
    document.page("1 0 0 1 50 50 cm BT /F1 12 Tf 50 655 Td (Name) Tj ET",
                  "/MediaBox [0 0 595 842] /Annots " + fields);
    std::vector<std::string> texts;
    const MinerExtraction found = read(document);
    for (const BoundBox& box : found.page_boxes.at(0))
        texts.push_back(fmt::format("{} {}", box.text, box.x_min));
    EXPECT_THAT(texts, ElementsAre("Name 100", "Ann 202", "Smith 226", "01067 201"));
}

TEST_F(TextLayer, EndsWhateverAFileAsksFor)
{
    PdfDocument document; // each form draws the next one ten times
    std::string names;
    for (int level = 0; level < 12; ++level) {
        std::string content;
        for (int i = 0; i < 10; ++i)
            content += fmt::format("/F{} Do ", level + 1);
        int form = document.stream(content + " BT /F1 1 Tf (x) Tj ET",
                                   "/Type /XObject /Subtype /Form /BBox [0 0 100 100]");
        names += fmt::format("/F{} {} 0 R ", level, form);
    }
    document.resources = "/XObject << " + names + ">>";
    document.page("/F0 Do");
    EXPECT_THAT(message_of<PDFTextExtractionError>([&] { read(document); }), HasSubstr("too large"));
}

TEST_F(TextLayer, AsksForCharactersThatTheFileDoesNotTell)
{
    PdfDocument document;
    document.fonts = "/F1 << /Type /Font /Subtype /TrueType /BaseFont /Odd /FirstChar 65 /Widths [500 500] "
                     "/Encoding << /Differences [65 /g101 /B] >> >>";
    document.page("BT /F1 12 Tf 72 700 Td (AB) Tj ET");
    auto text = [&](const CharFallbackStrategy& strategy) {
        std::string text;
        for (const BoundBox& word : read(document, 72, {.strategy = &strategy}).page_boxes.at(0))
            text += word.text + "|";
        return text;
    };
    EXPECT_EQ(message_of<PDFTextExtractionError>([&] { read(document); }),
              "Cannot find character for cid=65 font=<PDFTrueTypeFont: basefont='Odd'>");
    EXPECT_EQ(text(SinkCharFallbackStrategy()), "(cid=[])|B|");
    EXPECT_EQ(text(SinkCharFallbackStrategy("x{}")), "x65B|");
    EXPECT_EQ(text(CharmapFallbackStrategy({{65, "A"}})), "AB|");
    EXPECT_THAT(message_of<PDFTextExtractionError>([&] {
                    text(CharmapFallbackStrategy({{66, "A"}}));
                }),
                HasSubstr("cid=65"));
}

TEST_F(TextLayer, FindsLinesAndRectangles)
{
    PdfDocument document;
    document.page(
        "10 10 100 50 re f  2.5 w 0 200 m 100 200.4 l S  0 300 m 100 301 l S  0 0 m 1 1 2 2 3 3 c S");
    auto found = read(document, 72, {.collect_graphics = true});
    ASSERT_EQ(found.page_rects.at(0).size(), 1u);
    const BoundBox& rect = found.page_rects.at(0)[0];
    EXPECT_EQ(rect, Area(10, 782, 110, 832));
    EXPECT_EQ(rect.extra_data, (ValueMap{{"stroke", false}, {"fill", true}}));
    auto edges = found.page_edges.at(0);
    ASSERT_EQ(edges.size(), 5u); // the sides, and the one level line
    EXPECT_EQ(edges[4].extra_data, (ValueMap{{"orientation", "h"}, {"width", 2.5}}));
    EXPECT_EQ(edges[0].height(), 1);
}

}
