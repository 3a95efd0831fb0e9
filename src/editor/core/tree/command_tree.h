#pragma once

#include "editor/core/block/block.h"

#include <QAbstractItemModel>

#include <functional>
#include <mutex>
#include <optional>
#include <unordered_map>

namespace tarvik::editor {

// What the views ask of a row besides its text.
enum class CommandTreeDataRoles
{
    STATUS = Qt::UserRole + 1, // an ExecuteState
    ICON,
    PROPERTIES, // a BlockInfo
    TYPE,       // "action" or "cursor"
    ENABLED,    // "Disabled" also when a block around it is
    REQUIRED,
    IMPORTED,
    UNIQUE_ID,
    MENU_PATH_MAIN,
    HAS_CURSOR_IN_CHILDREN,
};

const BlockType& insertion_cursor(); // stands where new blocks go; never stored, copied or run
bool is_cursor(const Block& block);
bool is_import(const Block& block); // its children come from the file of another scenario

// The block of a row, in the model or in its filter; null for an invalid index.
Block* block_at(const QModelIndex& index);

// The blocks of a scenario as a tree of one column. Every change of the tree that the user makes goes through
// it. States may change on the thread of a run; views hear of them on theirs.
class CommandTreeViewModel final : public QAbstractItemModel, private BlockListener
{
    Q_OBJECT

public:
    explicit CommandTreeViewModel(BlockPtr root, QObject* parent = nullptr);
    ~CommandTreeViewModel() override;

    const BlockPtr& root() const { return root_; }
    Block& block(const QModelIndex& index) const; // the root for an invalid index
    QModelIndex index_of(const Block& block) const;
    QModelIndex find_unique_id(const std::string& id) const;

    // Puts blocks where the cursor stands, else at the end; or just there with a parent or `skip_cursor`.
    QModelIndexList add_actions(std::vector<BlockPtr> blocks, const QModelIndex& parent = {}, int row = -1,
                                bool skip_cursor = false);
    void remove_indices(QModelIndexList indexes);
    void duplicate_index(const QModelIndex& index);
    void move_blocks(const std::vector<BlockPtr>& blocks, const QModelIndex& parent, int row);
    void set_enabled(const std::vector<BlockPtr>& blocks, EnableState state);
    // Whatever else becomes of the blocks, as one change; `change` tells whether there was any. Views then
    // begin anew.
    bool change_freely(const std::function<bool(Block& root)>& change);

    // What comes from elsewhere is no change of the scenario.
    void replace_children(const QModelIndex& index, std::vector<BlockPtr> children);
    void reload_index(const QModelIndex& index);             // a block that imports others, from their file
    void reload_imported();                                  // all of them
    void restore_cursor(const QModelIndex& around, int row); // into a tree that has none yet

    QModelIndex find_cursor(const QModelIndex& below = {}) const;
    void remove_cursor();
    void move_cursor_relative(const QModelIndex& index, int offset = 0); // above it, or so many rows further
    void move_cursor_inside(const QModelIndex& index);

    void clear_all_execution();
    void retranslate(); // after the editor speaks another language

    bool is_imported(const Block& block) const { return import_around(block) != nullptr; }
    const Block* import_around(const Block& block) const; // from whose file it comes; null for an own block

    // A block's name and what it shows, in plain form. Thousands of them take a while, so they can be read
    // little by little before they are needed; true when all are.
    const std::string& searched_text(const Block& block) const;
    bool read_searched_texts(int at_most) const;

    QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
    QModelIndex parent(const QModelIndex& index) const override;
    int rowCount(const QModelIndex& parent = {}) const override;
    int columnCount(const QModelIndex& = {}) const override { return 1; }
    QVariant data(const QModelIndex& index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;
    bool removeRows(int row, int count, const QModelIndex& parent) override;

    Qt::DropActions supportedDropActions() const override { return Qt::MoveAction; }
    QStringList mimeTypes() const override;
    QMimeData* mimeData(const QModelIndexList& indexes) const override;
    bool canDropMimeData(const QMimeData* data, Qt::DropAction action, int row, int column,
                         const QModelIndex& parent) const override;
    bool dropMimeData(const QMimeData* data, Qt::DropAction action, int row, int column,
                      const QModelIndex& parent) override;

Q_SIGNALS:
    void model_changed(); // once for each change of the scenario

private:
    class OneChange;

    void values_changed(Block& block) override;
    void state_changed(Block& block) override;

    struct Change
    {
        std::weak_ptr<Block> block;
        bool has_other_values; // not only another state
    };
    void tell_later(Change change);
    void tell_changes();
    bool holds(const Block& block) const;
    void insert(const QModelIndex& parent, int row, std::vector<BlockPtr> blocks);
    void move_cursor(const QModelIndex& parent, int row);
    const BlockInfo& info(const Block& block) const;

    // What costs time to find out about a block.
    struct Known
    {
        std::optional<BlockInfo> info;
        std::optional<std::string> searched_text;
    };

    const BlockPtr root_;
    int open_changes_ = 0;
    bool changed_ = false;
    mutable std::unordered_map<const Block*, Known> known_;
    mutable std::optional<const Block*> cursor_; // null: there is none; nothing: somebody has to look

    std::mutex mutex_;
    std::vector<Change> untold_; // to the views
};

}
