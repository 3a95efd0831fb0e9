/*
 * Offers the blocks of a scenario to Qt's views as a tree, in which each index carries the pointer
 * of its block and the invalid index stands for the root. Edits wrap each change of the blocks in
 * Qt's begin and end calls, and OneChange joins nested steps into a single model_changed. Blocks
 * report new values and states through the listener; these wait in a queue behind a mutex until
 * tell_changes passes them on to the views. What is known of blocks and where the cursor is are
 * cached on demand, and have to be dropped when blocks go or a cursor may have come. Blocks travel
 * through the clipboard and by dragging as JSON documents.
 */
#include "editor/core/tree/command_tree.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/blocks/imported_scenario.h"
#include "editor/core/tree/command_filter.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/record/json.h"

#include <QMimeData>

#include <set>

namespace tarvik::editor {

namespace {

constexpr const char *BLOCKS_FORMAT = "application/x-tarvik-command-json", *TEXT_FORMAT = "text/plain";
// TEXT_START has to match how to_json begins the text that mimeData writes, as other texts are
// refused by it without being parsed.
constexpr std::string_view TEXT_START = R"({"tarvik_actions":)", TEXT_KEY = "tarvik_actions";

// Blocks on their way through the clipboard, or from one place to another.
std::string to_document(const std::vector<const Block*>& blocks)
{
    StoredWriter writer;
    ValueList list;
    // The key "obj" is the one that from_document looks up.
    for (const Block* block : blocks)
        list.push_back(ValueMap{{"obj", block->copy()->write(writer)}});
    return writer.document(list);
}

std::vector<BlockPtr> from_document(const std::string& json)
{
    StoredReader reader(json);
    std::vector<BlockPtr> blocks;
    for (const Value& entry : reader.root().as_list())
        blocks.push_back(Block::read(entry["obj"], reader, true)->copy());
    return blocks;
}

std::string document_in(const QMimeData& data)
{
    if (data.hasFormat(BLOCKS_FORMAT))
        return data.data(BLOCKS_FORMAT).toStdString();
    // The plain text is JSON whose one value is the whole document as a string, so it is parsed
    // here and its content once more by from_document. A text with another start gives an empty
    // string.
    std::string text = data.text().toStdString();
    return text.starts_with(TEXT_START) ? parse_json(text)[TEXT_KEY].as_text() : std::string();
}

}

const BlockType& insertion_cursor()
{
    // Built once and kept, because is_cursor knows the type by its address.
    static const BlockType type =
        BlockTypeBuilder(base_block(), "other", "InsertionCursor", "Cursor").with([](BlockType& type) {
            type.render_type = "cursor";
            type.include_in_serialization = false;
            type.can_auto_execute = false;
            // A run or a script that meets the cursor gets nothing from it.
            type.run = [](Block&, ActionContext&) {};
            type.script = [](const Block&, PythonGenerationContext&) {};
        });
    return type;
}

bool is_cursor(const Block& block)
{
    return &block.type() == &insertion_cursor();
}

bool is_import(const Block& block)
{
    return block.type().key.name == "ImportScenarioAction";
}

Block* block_at(const QModelIndex& index)
{
    return static_cast<Block*>(index.internalPointer());
}

// Several steps that are one change of the scenario.
class CommandTreeViewModel::OneChange
{
public:
    // In move_cursor the count goes 1, 2, 1, 2, 1, 0, as add_actions and removeRows open changes
    // of their own; only the last step to 0 tells of the change.
    explicit OneChange(CommandTreeViewModel& model) : model_(model) { ++model_.open_changes_; }
    ~OneChange()
    {
        // The flag is cleared before the signal, so a slot that edits the tree starts a change of
        // its own.
        if (--model_.open_changes_ == 0 && std::exchange(model_.changed_, false))
            Q_EMIT model_.model_changed();
    }

private:
    CommandTreeViewModel& model_;
};

CommandTreeViewModel::CommandTreeViewModel(BlockPtr root, QObject* parent)
    : QAbstractItemModel(parent), root_(std::move(root))
{
    root_->set_listener(this);
}

CommandTreeViewModel::~CommandTreeViewModel()
{
    // Others may hold the root longer than this model lives, and it must not call a listener that
    // is gone.
    root_->set_listener(nullptr);
}

Block& CommandTreeViewModel::block(const QModelIndex& index) const
{
    return index.isValid() ? *block_at(index) : *root_;
}

QModelIndex CommandTreeViewModel::index_of(const Block& block) const
{
    // The root and a block taken out of the tree have no row.
    return &block == root_.get() || !block.parent()
               ? QModelIndex()
               : createIndex(static_cast<int>(block.place()), 0, const_cast<Block*>(&block));
}

QModelIndex CommandTreeViewModel::find_unique_id(const std::string& id) const
{
    BlockPtr found = root_->find_unique_id(id);
    return found ? index_of(*found) : QModelIndex();
}

QModelIndex CommandTreeViewModel::index(int row, int column, const QModelIndex& parent) const
{
    const auto& children = block(parent).children();
    if (column != 0 || row < 0 || row >= static_cast<int>(children.size()))
        return {};
    return createIndex(row, 0, children[static_cast<std::size_t>(row)].get());
}

QModelIndex CommandTreeViewModel::parent(const QModelIndex& index) const
{
    // The block of a valid index is never the root, so it has a parent.
    return index.isValid() ? index_of(*block(index).parent()) : QModelIndex();
}

int CommandTreeViewModel::rowCount(const QModelIndex& parent) const
{
    return static_cast<int>(block(parent).children().size());
}

// What a block shows may need variables that are missing; then it shows nothing.
const BlockInfo& CommandTreeViewModel::info(const Block& block) const
{
    // The entry stays where it is while others are added to the map, so the returned reference
    // holds until this info is dropped.
    std::optional<BlockInfo>& info = known_[&block].info;
    if (!info)
        try {
            info = block.info();
        } catch (const std::exception&) {
            // The empty info is remembered too, so a failing block is not asked again until
            // something resets it.
            info.emplace();
        }
    return *info;
}

const std::string& CommandTreeViewModel::searched_text(const Block& block) const
{
    std::optional<std::string>& text = known_[&block].searched_text;
    if (!text) {
        // Values are searched, their labels are not: a name "Click", a caption "Click OK" and a
        // value "left" give "click click ok left".
        std::string all = block.type().name + " " + block.caption().toStdString();
        for (const auto& [label, value] : info(block))
            all += " " + value;
        text = plain_for_search(all);
    }
    return *text;
}

bool CommandTreeViewModel::read_searched_texts(int at_most) const
{
    root_->visit([&](const Block& block) {
        // With 250 texts unread and 100 at most, the third call reads the last 50 and returns
        // true. With exactly 200, the second call still returns false, and the third finds nothing
        // left and returns true.
        if (at_most > 0 && !known_[&block].searched_text) {
            searched_text(block);
            --at_most;
        }
    });
    return at_most > 0;
}

const Block* CommandTreeViewModel::import_around(const Block& block) const
{
    // The search starts at the parent, so a block that imports is not itself imported unless it
    // stands inside another import.
    const Block* around = block.parent();
    while (around && !is_import(*around))
        around = around->parent();
    return around;
}

QVariant CommandTreeViewModel::data(const QModelIndex& index, int role) const
{
    if (!index.isValid())
        return {};
    const Block& block = this->block(index);
    const BlockType& type = block.type();
    try {
        switch (role) {
        case Qt::DisplayRole:
            return block.caption();
        case Qt::ToolTipRole:
            // A remark takes the place of the state.
            if (const std::string remark = block.remark(); !remark.empty())
                return QString::fromStdString(remark);
            return QString::fromStdString(state_text(block.state()));
        default:
            break;
        }
        switch (static_cast<CommandTreeDataRoles>(role)) {
        case CommandTreeDataRoles::STATUS:
            return static_cast<int>(block.state());
        case CommandTreeDataRoles::ICON:
            return QString::fromStdString(enum_text(type.decoration));
        case CommandTreeDataRoles::PROPERTIES:
            return QVariant::fromValue(info(block));
        case CommandTreeDataRoles::TYPE:
            return QString::fromStdString(type.render_type);
        case CommandTreeDataRoles::ENABLED:
            // A disabled block anywhere above decides; otherwise the block's own state is told.
            for (const Block* around = &block; around; around = around->parent())
                if (around->enabled_state() == EnableState::DISABLED)
                    return QString::fromStdString(enum_text(EnableState::DISABLED));
            return QString::fromStdString(enum_text(block.enabled_state()));
        case CommandTreeDataRoles::REQUIRED:
            return block.required();
        case CommandTreeDataRoles::IMPORTED:
            return is_imported(block);
        case CommandTreeDataRoles::UNIQUE_ID:
            return QString::fromStdString(block.unique_id());
        case CommandTreeDataRoles::MENU_PATH_MAIN:
            return QString::fromStdString(enum_text(menu_place(type.menu_path).names.front()));
        case CommandTreeDataRoles::HAS_CURSOR_IN_CHILDREN:
            // Finds the cursor at any depth below the row, but not when the row is the cursor
            // itself.
            return find_cursor(index).isValid();
        }
    } catch (const Error&) {
        // A value is not set yet.
    }
    return {};
}

Qt::ItemFlags CommandTreeViewModel::flags(const QModelIndex& index) const
{
    // Blocks may be dropped at the top level, which has no row.
    if (!index.isValid())
        return Qt::ItemIsDropEnabled;
    const Block& block = this->block(index);
    Qt::ItemFlags flags = Qt::ItemIsEnabled | Qt::ItemIsSelectable;
    if (is_imported(block))
        return flags;
    // Dragging a block out changes its parent, dropping on it changes the block itself; so each
    // asks another type.
    if (block.parent()->type().modify_children)
        flags |= Qt::ItemIsDragEnabled;
    return block.type().modify_children ? flags | Qt::ItemIsDropEnabled : flags;
}

void CommandTreeViewModel::insert(const QModelIndex& parent, int row, std::vector<BlockPtr> blocks)
{
    // Needs at least one block and a row from 0 to the number of children: 3 blocks at row 2
    // become rows 2 to 4. It leaves changed_ alone, so a caller that edits the scenario has to set
    // it.
    beginInsertRows(parent, row, row + static_cast<int>(blocks.size()) - 1);
    block(parent).insert_children(static_cast<std::size_t>(row), std::move(blocks));
    // The new blocks may hold a cursor. This has to be forgotten before endInsertRows, when views
    // may ask for it.
    cursor_.reset();
    endInsertRows();
    values_changed(block(parent)); // it may show how many blocks it has
}

QModelIndexList CommandTreeViewModel::add_actions(std::vector<BlockPtr> blocks, const QModelIndex& parent,
                                                  int row, bool skip_cursor)
{
    QModelIndexList added;
    if (blocks.empty())
        return added;
    OneChange change(*this);
    QModelIndex place = parent;
    // The cursor only counts when no parent is given. Blocks take its row and push it down: two
    // blocks at a cursor in row 2 become rows 2 and 3, and the cursor moves to 4, ready for the
    // next.
    if (QModelIndex cursor = find_cursor(); !parent.isValid() && !skip_cursor && cursor.isValid()) {
        place = cursor.parent();
        row = cursor.row();
    }
    // The count is taken here because the blocks are moved away in the next step.
    const int first = row < 0 ? rowCount(place) : row, count = static_cast<int>(blocks.size());
    insert(place, first, std::move(blocks));
    changed_ = true;
    for (int i = 0; i < count; ++i)
        added.push_back(index(first + i, 0, place));
    return added;
}

bool CommandTreeViewModel::removeRows(int row, int count, const QModelIndex& parent)
{
    OneChange change(*this);
    beginRemoveRows(parent, row, row + count - 1);
    Block& around = block(parent);
    for (int i = 0; i < count; ++i) {
        // The same row is removed each time, as the rest move up. The pointer keeps the block
        // alive until it is out of the tree.
        const BlockPtr removed = around.children()[static_cast<std::size_t>(row)];
        // The cache goes by address, and a later block may get the address of one that is gone.
        removed->visit([&](Block& inside) { known_.erase(&inside); });
        around.remove_child(*removed);
    }
    cursor_.reset();
    endRemoveRows();
    values_changed(around);
    changed_ = true;
    return true;
}

void CommandTreeViewModel::remove_indices(QModelIndexList indexes)
{
    OneChange change(*this);
    // Plain indexes would be wrong after the first removal: of rows 1 and 3, the second is row 2
    // by then.
    std::vector<QPersistentModelIndex> rows(indexes.begin(), indexes.end());
    for (const QPersistentModelIndex& row : rows)
        if (row.isValid()) // it may have gone with the block around it
            removeRows(row.row(), 1, row.parent());
}

void CommandTreeViewModel::duplicate_index(const QModelIndex& index)
{
    const Block& original = block(index);
    // The cursor is skipped, so the copy lands right below its original even at the top level,
    // where the parent is invalid.
    if (index.isValid() && !is_cursor(original) && original.parent()->type().modify_children &&
        !is_imported(original))
        add_actions({original.copy()}, index.parent(), index.row() + 1, true);
}

void CommandTreeViewModel::move_blocks(const std::vector<BlockPtr>& blocks, const QModelIndex& parent,
                                       int row)
{
    OneChange change(*this);
    // The target may itself shift when a block above it moves away.
    const QPersistentModelIndex around = parent;
    for (const BlockPtr& moved : blocks) {
        const QModelIndex from = index_of(*moved);
        // Qt refuses a move to where the block already is, or into the block itself; such a block
        // stays in place.
        if (beginMoveRows(from.parent(), from.row(), from.row(), around, row)) {
            // Qt counts the target row before the block is taken out. Moving row 1 before row 4 of
            // the same parent therefore inserts at 3.
            const bool leaves_a_gap = from.parent() == around && from.row() < row;
            // The block remains the same object, so what is cached about it and the cursor pointer
            // stay right.
            moved->parent()->remove_child(*moved);
            block(around).insert_children(static_cast<std::size_t>(leaves_a_gap ? row - 1 : row), {moved});
            endMoveRows();
            changed_ = true;
        }
        // The next block goes right after this one, which keeps their order: A and B from rows 0
        // and 1 of four, moved to row 4, end at 2 and 3.
        if (moved->parent() == &block(around)) // not when it should have gone into itself
            row = static_cast<int>(moved->place()) + 1;
    }
}

void CommandTreeViewModel::set_enabled(const std::vector<BlockPtr>& blocks, EnableState state)
{
    OneChange change(*this);
    for (const BlockPtr& block : blocks) {
        block->set("enable_execution", wrap_value(enum_text(state)));
        // Each block given counts as a change, even if it had this state before; an empty list
        // does not.
        changed_ = true;
    }
}

bool CommandTreeViewModel::change_freely(const std::function<bool(Block& root)>& change)
{
    struct Reset
    {
        explicit Reset(CommandTreeViewModel& model) : model(model)
        {
            model.beginResetModel();
            model.root_->set_listener(nullptr); // its rows are no longer those that views know
        }
        ~Reset()
        {
            model.root_->set_listener(&model);
            // Blocks may be gone, and views ask anew as soon as the reset ends, so both caches are
            // emptied before that.
            model.known_.clear();
            model.cursor_.reset();
            model.endResetModel();
        }
        CommandTreeViewModel& model;
    };
    OneChange one(*this);
    // Declared after `one` and so destroyed before it: views have their new rows when
    // model_changed is sent. The reset also ends if `change` throws.
    Reset reset(*this);
    const bool has_changed = change(*root_);
    changed_ |= has_changed;
    return has_changed;
}

void CommandTreeViewModel::replace_children(const QModelIndex& index, std::vector<BlockPtr> children)
{
    const bool changed_before = changed_;
    // Raising the count keeps the OneChange in removeRows from reaching 0 and sending
    // model_changed. The flag it sets is then put back to its former value, which keeps an earlier
    // edit of an outer change.
    ++open_changes_;
    if (int count = rowCount(index); count > 0)
        removeRows(0, count, index);
    if (!children.empty())
        insert(index, 0, std::move(children));
    --open_changes_;
    changed_ = changed_before;
}

void CommandTreeViewModel::reload_index(const QModelIndex& index)
{
    const Block& importing = block(index);
    if (is_import(importing) && !is_imported(importing))
        replace_children(index, load_scenario_children(importing));
}

void CommandTreeViewModel::reload_imported()
{
    // They are gathered first, as replacing children during the visit would change the lists being
    // walked. None stands inside another import, so reloading one cannot remove the next.
    std::vector<Block*> importing;
    root_->visit([&](Block& block) {
        if (is_import(block) && !is_imported(block))
            importing.push_back(&block);
    });
    for (const Block* block : importing)
        reload_index(index_of(*block));
}

void CommandTreeViewModel::restore_cursor(const QModelIndex& around, int row)
{
    // The tree may be shorter than when the row was noted, so a row past the end becomes the end.
    // Calling insert directly leaves the scenario unchanged.
    insert(around, std::min(row, rowCount(around)), {Block::create(insertion_cursor())});
}

QModelIndex CommandTreeViewModel::find_cursor(const QModelIndex& below) const
{
    if (!cursor_) {
        // From here on null means that the tree was searched without success, which spares the
        // next call a visit.
        cursor_ = nullptr;
        root_->visit([&](Block& block) {
            if (!*cursor_ && is_cursor(block))
                cursor_ = &block;
        });
    }
    // Walks up from the cursor until it meets `below`. An invalid index stands for the root, so
    // any cursor in the tree is found.
    for (const Block* around = *cursor_ ? (*cursor_)->parent() : nullptr; around; around = around->parent())
        if (around == &block(below))
            return index_of(**cursor_);
    return {};
}

void CommandTreeViewModel::remove_cursor()
{
    if (QModelIndex cursor = find_cursor(); cursor.isValid())
        removeRows(cursor.row(), 1, cursor.parent());
}

void CommandTreeViewModel::move_cursor_relative(const QModelIndex& index, int offset)
{
    move_cursor(index.parent(), index.row() + offset);
}

void CommandTreeViewModel::move_cursor_inside(const QModelIndex& index)
{
    // A negative row means after the last child.
    move_cursor(index, -1);
}

void CommandTreeViewModel::move_cursor(const QModelIndex& parent, int row)
{
    OneChange change(*this);
    // The former cursor must be found before there are two, and followed while the new one shifts
    // rows. As it goes last, `row` counts with it still in place: from row 1 to row 3, the new
    // cursor ends at row 2.
    const QPersistentModelIndex former = find_cursor();
    add_actions({Block::create(insertion_cursor())}, parent, row, true);
    if (former.isValid())
        removeRows(former.row(), 1, former.parent());
}

void CommandTreeViewModel::clear_all_execution()
{
    // Without a listener, the many cleared states queue nothing; one signal for all rows follows
    // instead.
    root_->set_listener(nullptr);
    root_->visit([](Block& block) { block.clear_state(); });
    root_->set_listener(this);
    for (auto& [block, known] : known_)
        known.info.reset();
    Q_EMIT dataChanged({}, {});
}

void CommandTreeViewModel::retranslate()
{
    // Searched texts are built from names and captions, so they go along with the infos.
    known_.clear();
    Q_EMIT dataChanged({}, {});
}

void CommandTreeViewModel::values_changed(Block& block)
{
    // The block may be gone before the views are told, hence the weak pointer.
    tell_later({block.weak_from_this(), true});
}

void CommandTreeViewModel::state_changed(Block& block)
{
    tell_later({block.weak_from_this(), false});
}

// A run may change thousands of states between two pictures of the screen; each block is told once.
void CommandTreeViewModel::tell_later(Change change)
{
    {
        std::lock_guard lock(mutex_);
        untold_.push_back(std::move(change));
        // Only the first change in an empty queue asks for a call; a thousand more before it runs
        // go along with it.
        if (untold_.size() > 1)
            return;
    }
    // The lock has to be released by now: on the model's own thread this runs tell_changes at
    // once, which takes the same mutex.
    QMetaObject::invokeMethod(this, &CommandTreeViewModel::tell_changes, Qt::AutoConnection);
}

void CommandTreeViewModel::tell_changes()
{
    std::vector<Change> changes;
    {
        std::lock_guard lock(mutex_);
        // Emptying the queue lets the next change ask for a new call, and slots run later without
        // the lock held.
        changes.swap(untold_);
    }
    std::set<const Block*> changed;
    for (const auto& [other, has_other_values] : changes) {
        const BlockPtr block = other.lock();
        // A block may have been taken out since it reported, and the root has no row to tell of.
        if (!block || !holds(*block))
            continue;
        Known& known = known_[block.get()];
        known.info.reset(); // that of a loop tells its present pass
        // A new state alone keeps the searched text, so a run does not cause all of them to be
        // read again.
        if (has_other_values)
            known.searched_text.reset();
        changed.insert(block.get());
    }
    constexpr std::size_t MOST_ONE_BY_ONE = 50; // all at once take views as long
    // 50 changed blocks get a signal each; 51 get a single one for all rows.
    if (changed.size() > MOST_ONE_BY_ONE) {
        Q_EMIT dataChanged({}, {});
        return;
    }
    for (const Block* block : changed) {
        const QModelIndex row = index_of(*block);
        Q_EMIT dataChanged(row, row);
    }
}

bool CommandTreeViewModel::holds(const Block& block) const
{
    const Block* outermost = &block;
    while (outermost->parent())
        outermost = outermost->parent();
    return outermost == root_.get() && &block != root_.get();
}

QStringList CommandTreeViewModel::mimeTypes() const
{
    return {BLOCKS_FORMAT, TEXT_FORMAT};
}

QMimeData* CommandTreeViewModel::mimeData(const QModelIndexList& indexes) const
{
    auto data = std::make_unique<QMimeData>();
    std::vector<const Block*> blocks;
    std::set<const Block*> seen;
    bool overlap = false;
    for (const QModelIndex& index : indexes) {
        if (is_cursor(block(index)))
            continue;
        blocks.push_back(&block(index));
        // If a block is chosen along with one inside it, or twice, the second visit meets a block
        // already seen. Then nothing is offered, as the inner block would be copied twice.
        block(index).visit([&](Block& inside) { overlap |= !seen.insert(&inside).second; });
    }
    if (!blocks.empty() && !overlap) {
        std::string document = to_document(blocks);
        data->setData(BLOCKS_FORMAT, QByteArray::fromStdString(document));
        // The document is wrapped as a string under the key that document_in reads, so blocks also
        // pass through places that keep only text.
        data->setText(QString::fromStdString(to_json(ValueMap{{TEXT_KEY, document}})));
    }
    return data.release(); // Qt's views own it
}

bool CommandTreeViewModel::canDropMimeData(const QMimeData* data, Qt::DropAction, int, int,
                                           const QModelIndex& parent) const
{
    if (!data || (!data->hasFormat(BLOCKS_FORMAT) && !data->text().toStdString().starts_with(TEXT_START)))
        return false;
    // An invalid parent is the root. Imports and what is in them take no blocks, as their content
    // comes from a file.
    const Block& around = block(parent);
    return around.type().modify_children && !is_import(around) && !is_imported(around);
}

bool CommandTreeViewModel::dropMimeData(const QMimeData* data, Qt::DropAction action, int row, int column,
                                        const QModelIndex& parent)
{
    if (!canDropMimeData(data, action, row, column, parent))
        return false;
    // The cursor is skipped so that blocks land where they were dropped. Qt gives row -1 for a
    // drop right on an item, and they are then added at its end.
    add_actions(from_document(document_in(*data)), parent, row, true);
    return true;
}

}
