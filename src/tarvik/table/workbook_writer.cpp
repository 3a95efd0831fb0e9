#include "tarvik/table/workbook_writer.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/logging/zip_archive.h"
#include "tarvik/text/template.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr const char *HEAD = R"(<?xml version="1.0" encoding="UTF-8" standalone="yes"?>)",
                     *MAIN = "http://schemas.openxmlformats.org/spreadsheetml/2006/main",
                     *PACKAGE = "http://schemas.openxmlformats.org/package/2006/",
                     *DOCUMENT = "http://schemas.openxmlformats.org/officeDocument/2006/relationships";

enum CellStyle // as STYLES lists them
{
    PLAIN,
    TIME,
    SPAN,
    BOLD
};

std::string styles()
{
    return fmt::format(
        R"({}<styleSheet xmlns="{}"><numFmts count="2">)"
        R"(<numFmt numFmtId="164" formatCode="yyyy-mm-dd hh:mm:ss"/>)"
        R"(<numFmt numFmtId="165" formatCode="[h]:mm:ss"/></numFmts>)"
        R"(<fonts count="2"><font><sz val="11"/></font><font><b/><sz val="11"/></font></fonts>)"
        R"(<fills count="1"><fill><patternFill patternType="none"/></fill></fills><borders count="1"><border/></borders>)"
        R"(<cellStyleXfs count="1"><xf/></cellStyleXfs><cellXfs count="4"><xf/>)"
        R"(<xf numFmtId="164" applyNumberFormat="1"/><xf numFmtId="165" applyNumberFormat="1"/>)"
        R"(<xf fontId="1" applyFont="1"/></cellXfs></styleSheet>)",
        HEAD, MAIN);
}

std::string text_cell(std::string text, CellStyle style = PLAIN)
{
    constexpr std::size_t LONGEST = 32'767; // that Excel opens
    std::u32string signs = to_code_points(text);
    std::erase_if(signs, [](char32_t sign) { return sign < ' ' && sign != '\n' && sign != '\t'; });
    signs.resize(std::min(signs.size(), LONGEST));
    return fmt::format(R"(<c t="inlineStr" s="{}"><is><t xml:space="preserve">{}</t></is></c>)", int(style),
                       escape_html(to_utf8(signs)));
}

std::string number_cell(double number, CellStyle style = PLAIN)
{
    return fmt::format(R"(<c s="{}"><v>{}</v></c>)", int(style), number);
}

std::string cell(const Value& value)
{
    constexpr double DAY = 24 * 3600 * 1e6; // in microseconds
    switch (value.kind()) {
    case Value::Kind::null:
        return "<c/>";
    case Value::Kind::boolean:
        return fmt::format(R"(<c t="b"><v>{}</v></c>)", int(value.as_bool()));
    case Value::Kind::integer:
    case Value::Kind::real:
        return number_cell(value.as_number());
    case Value::Kind::text:
        return text_cell(value.as_text());
    case Value::Kind::date_time: { // the clock's time, counted in days from the last of 1899 but one
        const DateTime clock(value.get_if<DateTime>()->fields());
        return number_cell(double((clock - DateTime({1899, 12, 30})).count()) / DAY, TIME);
    }
    case Value::Kind::duration:
        return number_cell(double(value.get_if<Duration>()->count()) / DAY, SPAN);
    default:
        throw TypeError("A cell cannot hold a value of the type " + value.type_name() + ".");
    }
}

std::string sheet_xml(const NewSheet& sheet)
{
    std::string xml = fmt::format(R"({}<worksheet xmlns="{}"><sheetData><row>)", HEAD, MAIN);
    for (const std::string& name : sheet.header)
        xml += text_cell(name, BOLD);
    xml += "</row>";
    for (const ValueList& row : sheet.rows) {
        xml += "<row>";
        for (const Value& value : row)
            xml += cell(value);
        xml += "</row>";
    }
    return xml + "</sheetData></worksheet>";
}

}

void write_workbook(const std::filesystem::path& file, const std::vector<NewSheet>& sheets)
{
    std::string names, relations, types;
    for (std::size_t i = 1; i <= sheets.size(); ++i) {
        names += fmt::format(R"(<sheet name="{}" sheetId="{}" r:id="rId{}"/>)",
                             escape_html(sheets[i - 1].name), i, i);
        relations +=
            fmt::format(R"(<Relationship Id="rId{}" Type="{}/worksheet" Target="worksheets/sheet{}.xml"/>)",
                        i, DOCUMENT, i);
        types += fmt::format(
            R"(<Override PartName="/xl/worksheets/sheet{}.xml" )"
            R"(ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.worksheet+xml"/>)",
            i);
    }
    std::vector<std::pair<std::string, std::string>> parts{
        {"[Content_Types].xml",
         fmt::format(
             R"({}<Types xmlns="{}content-types">)"
             R"(<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>)"
             R"(<Default Extension="xml" ContentType="application/xml"/><Override PartName="/xl/workbook.xml" )"
             R"(ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.sheet.main+xml"/>)"
             R"(<Override PartName="/xl/styles.xml" )"
             R"(ContentType="application/vnd.openxmlformats-officedocument.spreadsheetml.styles+xml"/>{}</Types>)",
             HEAD, PACKAGE, types)},
        {"_rels/.rels", fmt::format(R"({}<Relationships xmlns="{}relationships"><Relationship Id="rId1" )"
                                    R"(Type="{}/officeDocument" Target="xl/workbook.xml"/></Relationships>)",
                                    HEAD, PACKAGE, DOCUMENT)},
        {"xl/workbook.xml",
         fmt::format(R"({}<workbook xmlns="{}" xmlns:r="{}"><sheets>{}</sheets></workbook>)", HEAD, MAIN,
                     DOCUMENT, names)},
        {"xl/_rels/workbook.xml.rels",
         fmt::format(R"({}<Relationships xmlns="{}relationships">{}<Relationship Id="rId0" Type="{}/styles" )"
                     R"(Target="styles.xml"/></Relationships>)",
                     HEAD, PACKAGE, relations, DOCUMENT)},
        {"xl/styles.xml", styles()},
    };
    for (std::size_t i = 1; i <= sheets.size(); ++i)
        parts.emplace_back(fmt::format("xl/worksheets/sheet{}.xml", i), sheet_xml(sheets[i - 1]));

    logging::ZipArchive archive(file);
    for (const auto& [name, content] : parts)
        archive.add_content(content, name, logging::ZipArchive::Method::compress);
    archive.finish();
}

}
