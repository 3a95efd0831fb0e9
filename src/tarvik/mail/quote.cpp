#include "tarvik/mail/quote.h"

#include "tarvik/base/text.h"
#include "tarvik/text/html_parser.h"
#include "tarvik/text/template.h"

#include <libxml/HTMLtree.h>
#include <utility>

namespace tarvik {

namespace {

std::string header_of(const EmailMessage& mail)
{
    std::string sender = mail.sender.full;
    if (sender.empty())
        sender = Address::of(mail.sender.address, mail.sender.name.value_or("")).full;
    std::string header = "Message from " + sender;
    if (mail.datetime)
        header += " sent at " + replace_all(iso_text(*mail.datetime), "T", " ");
    return header;
}

// Lines with their own ends.
std::vector<std::string_view> lines_of(std::string_view text)
{
    std::vector<std::string_view> lines;
    while (!text.empty()) {
        auto end = text.find_first_of("\r\n");
        auto size = end == text.npos ? text.size() : end + (text.substr(end).starts_with("\r\n") ? 2 : 1);
        lines.push_back(text.substr(0, size));
        text.remove_prefix(size);
    }
    return lines;
}

void remove_meta_elements(xmlNode* root)
{
    for (xmlNode* node = root->children; node;) {
        xmlNode* next = node->children ? node->children : node->next;
        for (xmlNode* parent = node->parent; !next && parent != root; parent = parent->parent)
            next = parent->next;
        if (node->type == XML_ELEMENT_NODE && xmlStrEqual(node->name, BAD_CAST "meta")) {
            xmlUnlinkNode(node);
            xmlFreeNode(node);
        }
        node = next;
    }
}

bool is_frame_of_page(const xmlNode* node)
{
    std::string name = node->type == XML_ELEMENT_NODE ? reinterpret_cast<const char*>(node->name) : "";
    return name == "html" || name == "head" || name == "body";
}

void write_children(xmlNode* parent, xmlOutputBuffer* output)
{
    for (xmlNode* node = parent->children; node; node = node->next) {
        if (is_frame_of_page(node))
            write_children(node, output);
        else
            htmlNodeDumpFormatOutput(output, node->doc, node, "UTF-8", 0);
    }
}

// Without what would speak of the whole new mail: `meta`, and the frame of a page with its colours.
std::string cleaned_html(const std::string& html)
{
    std::string source =
        "<div>" + valid_utf8(html) + "</div>"; // one root, or the parser nests what follows the first
    const HtmlParser parser = html_parser(source, HTML_PARSE_NOIMPLIED | HTML_PARSE_NODEFDTD);
    htmlParseDocument(parser.get());
    const std::unique_ptr<xmlDoc, void (*)(xmlDoc*)> page(std::exchange(parser->myDoc, nullptr), xmlFreeDoc);
    xmlNode* root = page ? xmlDocGetRootElement(page.get()) : nullptr;
    if (!root)
        return {};
    remove_meta_elements(root);
    std::unique_ptr<xmlOutputBuffer, int (*)(xmlOutputBuffer*)> output(xmlAllocOutputBuffer(nullptr),
                                                                       xmlOutputBufferClose);
    write_children(root, output.get());
    xmlOutputBufferFlush(output.get());
    return {reinterpret_cast<const char*>(xmlOutputBufferGetContent(output.get())),
            xmlOutputBufferGetSize(output.get())};
}

}

std::string html_of(const std::string& plain)
{
    std::vector<std::string> lines;
    const std::string text = trim(plain);
    for (std::string_view line : lines_of(text))
        lines.push_back(escape_html(trim(line)));
    return "<div>" + join(lines, "</div><div>") + "<br></div>";
}

std::string plain_quote(const EmailMessage& mail)
{
    std::string quote = header_of(mail) + "\r\n";
    for (std::string_view line : lines_of(mail.body)) {
        quote += line.starts_with('>') ? ">" : "> ";
        quote += line;
    }
    return quote;
}

std::string html_quote(const EmailMessage& mail)
{
    return R"(<div class="gmail_quote"><div dir="ltr" class="gmail_attr">)" + escape_html(header_of(mail)) +
           R"(<br></div><blockquote class="gmail_quote" style="margin: 0pt 0pt 0pt 0.8ex; )"
           R"(border-left: 1px solid rgb(204, 204, 204); padding-left: 1ex;">)" +
           (mail.html.empty() && !mail.body.empty() ? html_of(mail.body) : cleaned_html(mail.html)) +
           "</blockquote></div>";
}

}
