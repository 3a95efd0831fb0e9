#pragma once

#include "editor/core/tree/command_tree.h"

#include <QAbstractProxyModel>

#include <set>

namespace tarvik::editor {

// Only blocks that a text describes, with everything around them, and the cursor. What is shown is worked out
// at once for the whole tree, so that thousands of blocks can come and go with each letter that is typed.
class CommandTreeProxyModel final : public QAbstractProxyModel
{
    Q_OBJECT

public:
    explicit CommandTreeProxyModel(QObject* parent = nullptr) : QAbstractProxyModel(parent) {}

    const QString& filter_text() const { return text_; }
    void setFilterText(const QString& text);
    void show_too(const Block& block); // with what it holds, until another text is searched

    void setSourceModel(QAbstractItemModel* source) override; // a CommandTreeViewModel
    const CommandTreeViewModel& source() const;

    QModelIndex mapToSource(const QModelIndex& index) const override;
    QModelIndex mapFromSource(const QModelIndex& index) const override; // invalid for what is not shown
    QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
    QModelIndex parent(const QModelIndex& index) const override;
    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& = {}) const override { return 1; }
    bool hasChildren(const QModelIndex& parent = {}) const override { return rowCount(parent) > 0; }
    bool removeRows(int row, int count, const QModelIndex& parent) override;

private:
    bool is_filtered() const { return !text_.isEmpty(); }
    void find_all_shown();
    bool find_shown(Block& block, const std::string& query, bool is_inside_shown);
    QModelIndex index_of(const Block& block) const; // while there is a text
    void begin_relayout();
    void end_relayout();

    QString text_;
    std::set<std::string> shown_too_; // ids
    // The children that are shown, of blocks that have some; only while there is a text.
    std::unordered_map<const Block*, std::vector<Block*>> shown_;
    std::vector<std::pair<QModelIndex, std::weak_ptr<Block>>> kept_; // indexes of others, during a change
    std::vector<QMetaObject::Connection> connections_;
};

// Whether each word of the query stands in the text, whatever its case and accents. Both in their plain form.
std::string plain_for_search(const std::string& text);
bool has_all_words(const std::string& plain_text, const std::string& plain_query);
bool matches_search(const std::string& query, const std::vector<std::string>& texts);

}
