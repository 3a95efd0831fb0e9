/*
 * Writes a tree of blocks as indented lines of text and holds helpers that fit long texts for
 * display. build_view_text hands the described blocks to a ViewTextWriter, whose public write
 * walks the tree while the private one puts out the lines of a single block. All lines pass
 * through add, which keeps lines and ids equally long, so that a line's index leads to its block.
 */
#include "editor/core/assistant/view_text.h"

#include "editor/core/assistant/described_blocks.h"

#include <QRegularExpression>

namespace tarvik::editor {

namespace {

const QRegularExpression& line_break()
{
    // \R takes a carriage return with its line feed as one break, so no empty line arises between
    // them.
    static const QRegularExpression LINE_BREAK(R"(\R)");
    return LINE_BREAK;
}

// Names such as "🟢 True" say what a description does not, so both are shown.
QString label_of(const QString& description, const QString& name)
{
    if (description.isEmpty())
        return name;
    // A name that begins with a letter gives way to the description; one that begins with a symbol
    // or digit is put before it.
    return name.isEmpty() || name[0].isLetter() ? description : name + " — " + description;
}

struct ViewTextWriter
{
    const Descriptions& descriptions;
    const std::set<std::string>&folded, &loading;
    const bool show_details;
    ViewText text;

    void write(const std::vector<BlockPtr>& blocks, qsizetype depth)
    {
        for (const BlockPtr& block : blocks) {
            const std::vector<BlockPtr> children = described_children(*block);
            // A blank line sets off a block with children, except at the head of its list. It
            // belongs to no block, hence the empty id.
            if (!children.empty() && block != blocks.front())
                add({}, {});
            write(*block, !children.empty(), QString(2 * depth, ' '));
            // Children of a folded block are left out altogether, at every depth below it.
            if (!folded.contains(block->unique_id()))
                write(children, depth + 1);
        }
    }

private:
    void write(const Block& block, bool has_children, const QString& indent)
    {
        const std::string& id = block.unique_id();
        const bool is_folded = folded.contains(id);
        const ActionDescription description = description_in(descriptions, id);

        // The leaf bullet comes first in the choice: a block without children shows it even when
        // its id is among the folded ones.
        const QString& bullet = !has_children ? BULLET_LEAF : is_folded ? BULLET_COLLAPSED : BULLET_EXPANDED;
        QString label = label_of(QString::fromStdString(description.high), block.caption());
        label.replace(line_break(), " "); // one line, whatever was typed
        add(indent + bullet + " " + label + (loading.contains(id) ? LOADING_SUFFIX : QString()), id);

        if (!show_details || is_folded || description.low.empty())
            return;
        // Shortened before it is split, so the limit holds for all the detail lines of a block
        // together.
        const QString details =
            truncate_for_display(QString::fromStdString(description.low), MAX_LOW_CHARS_CARD).trimmed();
        for (const QString& line : details.split(line_break()))
            add(indent + "  " + DETAIL_PIPE + " " + line, id);
    }

    void add(const QString& line, const std::string& id)
    {
        text.lines.push_back(line);
        text.ids.push_back(id);
    }
};

// Where so many characters end; some take two places.
qsizetype place_after(const QString& text, qsizetype begin, qsizetype characters)
{
    qsizetype place = begin;
    // A surrogate pair counts as one character and is never cut in half. A high surrogate at the
    // very end would lead past the text, which the min below prevents.
    for (; characters > 0 && place < text.size(); --characters)
        place += text[place].isHighSurrogate() ? 2 : 1;
    return std::min(place, text.size());
}

}

ViewText build_view_text(const std::vector<BlockPtr>& blocks, const Descriptions& descriptions,
                         const std::set<std::string>& folded, const std::set<std::string>& loading,
                         bool show_details)
{
    ViewTextWriter writer{descriptions, folded, loading, show_details, {}};
    writer.write(described(blocks), 0);
    // The text is a member and not a local variable, so without the move it would be copied.
    return std::move(writer.text);
}

QString truncate_for_display(const QString& text, qsizetype cap)
{
    if (place_after(text, 0, cap) == text.size())
        return text;
    // One character is given up for the ellipsis, and blanks before it are dropped. With a cap of
    // 5, "abcdef" becomes "abcd…" and "abc def" becomes "abc…".
    QString shown = text.left(place_after(text, 0, cap - 1));
    while (!shown.isEmpty() && shown.back().isSpace())
        shown.chop(1);
    return shown + "…";
}

QString break_long_tokens(const QString& text, qsizetype cap)
{
    constexpr QChar ZERO_WIDTH_SPACE(0x200B);
    QStringList tokens = text.split(' ');
    for (QString& token : tokens) {
        QStringList parts;
        // A token of 100 characters with a cap of 40 falls into 40, 40 and 20. The cap has to be
        // at least 1, as begin would not move otherwise.
        for (qsizetype begin = 0; begin < token.size();) {
            const qsizetype end = place_after(token, begin, cap);
            parts.push_back(token.mid(begin, end - begin));
            begin = end;
        }
        token = parts.join(ZERO_WIDTH_SPACE);
    }
    return tokens.join(' ');
}

QString strip_debug_ids(QString text)
{
    // The blanks before the marker go with it, so "Enter [ID=12] name" becomes "Enter name" with a
    // single blank.
    static const QRegularExpression MARKER(R"(\s*\[ID=[^\]]+\])");
    return text.remove(MARKER);
}

}
