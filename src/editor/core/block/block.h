#pragma once

#include "editor/core/block/block_type.h"
#include "editor/core/block/states.h"
#include "editor/core/values/used_secrets.h"

#include <atomic>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik::editor {

class Block;
class PyIteration;
using BlockPtr = std::shared_ptr<Block>;

// Hears what happens to a block and to everything inside it. Calls come from the thread of the change: from
// that of a run, when a block changes its state.
class BlockListener
{
public:
    virtual ~BlockListener() = default;
    virtual void values_changed(Block& block) = 0;
    virtual void state_changed(Block& block) = 0;
};

// One step of a scenario, with the steps inside it. It has an id that stays the same as long as it lives,
// also in files. What it is and does says its type.
class Block : public std::enable_shared_from_this<Block>
{
public:
    static BlockPtr create(const BlockType& type, ParameterValues values = {},
                           std::vector<BlockPtr> children = {}, std::string unique_id = {});
    ~Block();
    Block(const Block&) = delete;
    Block& operator=(const Block&) = delete;

    const BlockType& type() const { return type_; }
    const std::string& unique_id() const { return unique_id_; }
    bool is(const BlockType& type) const { return type_.is(type); }

    const ParameterValues& values() const { return values_; }
    const ParameterValue& operator[](std::string_view parameter) const { return values_[parameter]; }
    void set(std::string_view parameter, ParameterValue value);
    // Takes out what an older file holds under a name that no parameter has any more.
    std::optional<ParameterValue> take_older(std::string_view name);

    // What stands in its tree.
    QString caption() const;
    // For one that lacks a value: which it is.
    RuntimeError not_set_error(std::string_view parameter = {}) const; // names it, or all that are not
    BlockInfo info() const; // throws where a value is not set or an expression fails

    const std::vector<BlockPtr>& children() const { return children_; }
    Block* parent() const { return parent_; }
    std::size_t place() const; // among the children of its parent; for one thread only, that of the views
    void insert_children(std::size_t place, std::vector<BlockPtr> children);
    void add_child(BlockPtr child) { insert_children(children_.size(), {std::move(child)}); }
    void remove_child(const Block& child);
    std::size_t num_children_recursive() const;

    // Itself first, then everything inside it, in the order of the tree.
    void visit(const std::function<void(Block&)>& visitor);
    BlockPtr find_unique_id(std::string_view id);

    EnableState enabled_state() const; // throws ValueError for a text that means none
    bool runs_despite_failures() const;
    bool required() const; // a failure of it is one of the run
    ExecuteState state() const { return state_; }
    void set_state(ExecuteState state, std::string remark = {});
    std::string remark() const;           // what the user must know beside the state
    std::optional<int> iteration() const; // of a loop that runs or ran
    void set_iteration(std::optional<int> iteration);
    // Of what the views show. A loop still knows the pass in which it stands, so that a run can go on there.
    void clear_state();
    std::optional<int> last_iteration() const;
    // What a loop takes its items from, where that can't begin again.
    const std::shared_ptr<PyIteration>& items() const { return items_; }
    void set_items(std::shared_ptr<PyIteration> items) { items_ = std::move(items); }

    // The one for the element that was picked on the screen; null without one.
    const Parameter* search_object_parameter() const;

    BlockPtr copy(bool keep_unique_ids = false) const;
    // What it needs of the vault, and the keys of that with what everything inside it needs. For `entries`
    // see used_secrets().
    std::vector<UsedSecret> secrets(const std::vector<std::string>& entries = {}) const;
    std::set<std::string> vault_keys(const std::vector<std::string>& entries = {}) const;

    Value write(StoredWriter& writer) const;
    // Blocks of unknown classes, or with unknown values, become placeholders; with `rebuild_lost`, those that
    // are known again become what they were.
    static BlockPtr read(const Value& stored, const StoredReader& reader, bool rebuild_lost);

    void set_listener(BlockListener* listener) { listener_ = listener; }

private:
    Block(const BlockType& type, ParameterValues values, std::vector<BlockPtr> children,
          std::string unique_id);
    template <class Tell>
    void tell_listeners(Tell tell);
    Value write_as(const ClassKey& key, const ParameterValues& own, StoredWriter& writer) const;

    const BlockType& type_;
    ParameterValues values_;
    std::vector<BlockPtr> children_;
    const std::string unique_id_;
    Block* parent_ = nullptr;
    mutable std::size_t place_ = 0; // where it was last found
    BlockListener* listener_ = nullptr;
    mutable std::mutex remark_mutex_;
    std::string remark_;
    std::atomic<ExecuteState> state_ = ExecuteState::NOT_EXECUTED;
    std::atomic<int> iteration_ = -1, last_iteration_ = -1;
    std::shared_ptr<PyIteration> items_;
};

std::string new_unique_id(); // 22 letters, digits, "-" and "_"

}
