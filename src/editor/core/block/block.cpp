/*
 * Builds and keeps the tree of a scenario's steps, and copies, reads and writes it. A parent
 * shares ownership of its children, while a child points back with a plain pointer that the
 * constructor, insert_children(), remove_child() and the destructor keep right. Changes of values
 * and state climb these pointers, so a listener on an outer block hears of the inner ones. State
 * and iteration are atomic and the remark has a mutex; values and children have no lock. Stored
 * blocks that can't be read become lost blocks, which write() turns back into what they were.
 */
#include "editor/core/block/block.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/block/lost_block.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/lost_value.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik::editor {

std::string new_unique_id()
{
    // 16 bytes are 128 bits, at 6 bits a character 21.3, so 22 characters hold the whole UUID and
    // the cut drops just the padding.
    return to_url_safe_base64(uuid4_bytes()).substr(0, 22);
}

BlockPtr Block::create(const BlockType& type, ParameterValues values, std::vector<BlockPtr> children,
                       std::string unique_id)
{
    // The type's hook runs after the constructor, once a BlockPtr owns the block, since
    // shared_from_this() doesn't work before that. It also finds the values completed and the
    // children attached.
    BlockPtr block(new Block(type, std::move(values), std::move(children), std::move(unique_id)));
    if (type.complete)
        type.complete(*block);
    return block;
}

Block::Block(const BlockType& type, ParameterValues values, std::vector<BlockPtr> children,
             std::string unique_id)
    : type_(type), values_(std::move(values)), children_(std::move(children)),
      unique_id_(unique_id.empty() ? new_unique_id() : std::move(unique_id))
{
    values_.complete(type.parameters);
    for (const BlockPtr& child : children_)
        child->parent_ = this;
}

Block::~Block()
{
    // Children can outlive the block where someone else holds a BlockPtr to them. One that was
    // inserted elsewhere meanwhile has another parent by now, and keeps it.
    for (const BlockPtr& child : children_)
        if (child->parent_ == this)
            child->parent_ = nullptr;
}

template <class Tell>
void Block::tell_listeners(Tell tell)
{
    // Goes from the block itself up to the root. Each listener on the way is told of the block
    // that changed, not of the one it is set on.
    for (Block* block = this; block; block = block->parent_)
        if (block->listener_)
            tell(*block->listener_);
}

void Block::set(std::string_view parameter, ParameterValue value)
{
    values_.set(parameter, std::move(value));
    tell_listeners([&](BlockListener& listener) { listener.values_changed(*this); });
}

std::optional<ParameterValue> Block::take_older(std::string_view name)
{
    const ParameterValue* value = values_.find(name);
    if (!value)
        return {};
    // Copied before the erase, because the pointer leads into values_. No listener is told.
    std::optional<ParameterValue> taken = *value;
    values_.erase(name);
    return taken;
}

static void add_unset(const ParameterTable& parameters, const ParameterValues& values,
                      std::vector<std::string>& labels)
{
    for (const Parameter& parameter : parameters) {
        const ParameterValue& value = values[parameter.name];
        // A parameter made of fields is judged by its fields alone, at any depth, so the labels
        // name the exact field that lacks a value. An expression left blank counts as not set.
        if (!value.type().fields().empty())
            add_unset(value.type().fields(), value.fields(), labels);
        else if (!value.is_set() || values::is_blank_expression(value))
            labels.push_back(T("field_name", parameter.label.c_str()).toStdString());
    }
}

RuntimeError Block::not_set_error(std::string_view parameter) const
{
    std::vector<std::string> labels;
    if (parameter.empty())
        add_unset(type_.parameters, values_, labels);
    else
        labels.push_back(T("field_name", type_.parameters.find(parameter)->label.c_str()).toStdString());
    return RuntimeError(fmt::format("Value is not set: {} of '{}'", join(labels, ", "),
                                    T("action_name", type_.name.c_str()).toStdString()));
}

QString Block::caption() const
{
    if (type_.caption)
        try {
            // Just a missing value falls back to the name; any other exception of the caption goes
            // on to the caller.
            return type_.caption(*this);
        } catch (const ValueNotSetError&) { // until then its name does
        }
    return T("action_name", type_.name.c_str());
}

BlockInfo Block::info() const
{
    return type_.info ? type_.info(*this) : BlockInfo();
}

std::size_t Block::place() const
{
    const std::vector<BlockPtr>& siblings = parent_->children_;
    // The remembered place is trusted only if this block really stands there. Otherwise all
    // siblings are renumbered at once, so asking each of them in turn costs one pass. Example:
    // after the first of three is removed, the second still holds 1, finds its neighbour there,
    // renumbers and returns 0. Needs a parent, so not for a root.
    if (place_ >= siblings.size() || siblings[place_].get() != this)
        for (std::size_t i = 0; i < siblings.size(); ++i)
            siblings[i]->place_ = i;
    return place_;
}

void Block::insert_children(std::size_t place, std::vector<BlockPtr> children)
{
    // Must come before the move below, which leaves the pointers in this list null. `place` may be
    // at most the number of children, which appends.
    for (const BlockPtr& child : children)
        child->parent_ = this;
    children_.insert(children_.begin() + static_cast<std::ptrdiff_t>(place),
                     std::make_move_iterator(children.begin()), std::make_move_iterator(children.end()));
}

void Block::remove_child(const Block& child)
{
    auto found = std::ranges::find(children_, &child, &BlockPtr::get);
    if (found == children_.end())
        throw ValueError("The block '" + child.caption().toStdString() + "' doesn't stand there.");
    (*found)->parent_ = nullptr;
    children_.erase(found);
}

std::size_t Block::num_children_recursive() const
{
    // The block itself doesn't count: with two children, one of which holds three more, it is 2 +
    // 3 = 5.
    std::size_t count = children_.size();
    for (const BlockPtr& child : children_)
        count += child->num_children_recursive();
    return count;
}

void Block::visit(const std::function<void(Block&)>& visitor)
{
    // Called before the loop below begins, so a visitor may change the children of the block it is
    // given, but not those of the blocks around it, whose loops are under way.
    visitor(*this);
    for (const BlockPtr& child : children_)
        child->visit(visitor);
}

BlockPtr Block::find_unique_id(std::string_view id)
{
    // Depth first, so with duplicate ids the first in the order of the tree is found.
    if (unique_id_ == id)
        return shared_from_this();
    for (const BlockPtr& child : children_)
        if (BlockPtr found = child->find_unique_id(id))
            return found;
    return nullptr;
}

EnableState Block::enabled_state() const
{
    auto* enabled = values_.find("enable_execution");
    // Types without this parameter count as enabled.
    return enabled ? enum_from<EnableState>(enabled->value()) : EnableState::ENABLED;
}

bool Block::runs_despite_failures() const
{
    auto* mode = values_.find("enable_execution");
    // Compares the texts instead of converting them, so an unknown text gives false here, where
    // enabled_state() throws.
    return mode && !type_.is_comment &&
           (mode->value() == Value(enum_text(EnableState::RUN_ALWAYS)) ||
            mode->value() == Value(enum_text(EnableState::RUN_ON_FAILURE)));
}

bool Block::required() const
{
    // The parameter is looked up just for types based on optional_block(); a failure of the others
    // is one of the run.
    return !is(optional_block()) || values_["required_success"].value().truth();
}

void Block::set_state(ExecuteState state, std::string remark)
{
    state_ = state;
    {
        // The lock ends with this scope, before the listeners are told: one that calls remark() in
        // the same thread would otherwise block forever.
        std::lock_guard lock(remark_mutex_);
        remark_ = std::move(remark);
    }
    tell_listeners([&](BlockListener& listener) { listener.state_changed(*this); });
}

std::string Block::remark() const
{
    std::lock_guard lock(remark_mutex_);
    return remark_;
}

std::optional<int> Block::iteration() const
{
    // Read once, so that the test and the result see the same number even if a run changes it in
    // between. Negative stands for none.
    const int iteration = iteration_;
    return iteration < 0 ? std::nullopt : std::optional(iteration);
}

std::optional<int> Block::last_iteration() const
{
    const int iteration = last_iteration_;
    return iteration < 0 ? std::nullopt : std::optional(iteration);
}

void Block::set_iteration(std::optional<int> iteration)
{
    // Sets both, while clear_state() resets the first alone: after set_iteration(4) and
    // clear_state(), iteration() is empty and last_iteration() still 4. Without a value, both are
    // forgotten.
    iteration_ = last_iteration_ = iteration.value_or(-1);
    tell_listeners([&](BlockListener& listener) { listener.state_changed(*this); });
}

void Block::clear_state()
{
    // Before set_state(), whose listeners should already find the iteration gone.
    iteration_ = -1;
    set_state(ExecuteState::NOT_EXECUTED);
}

const Parameter* Block::search_object_parameter() const
{
    if (!type_.picked_object.empty())
        return type_.parameters.find(type_.picked_object);
    // Without a named parameter the choice must be unambiguous: with two search objects the result
    // is null, as with none.
    const bool is_only_one = std::ranges::count_if(type_.parameters, is_search_object) == 1;
    return is_only_one ? &*std::ranges::find_if(type_.parameters, is_search_object) : nullptr;
}

BlockPtr Block::copy(bool keep_unique_ids) const
{
    std::vector<BlockPtr> children;
    // Children that the type doesn't store are left out, as in write_as(); the type's hook in
    // create() has to build them anew. State, remark, iterations, items and listener don't go into
    // the copy.
    for (const BlockPtr& child : children_)
        if (type_.stores_children && child->type_.include_in_serialization)
            children.push_back(child->copy(keep_unique_ids));
    // An empty id makes the constructor draw a new one.
    return create(type_, values_, std::move(children), keep_unique_ids ? unique_id_ : std::string());
}

std::vector<UsedSecret> Block::secrets(const std::vector<std::string>& entries) const
{
    return used_secrets(type_.parameters, values_, entries);
}

std::set<std::string> Block::vault_keys(const std::vector<std::string>& entries) const
{
    std::set<std::string> keys;
    for (const UsedSecret& secret : secrets(entries))
        keys.insert(secret.key);
    // The set keeps a key once, however many blocks need it.
    for (const BlockPtr& child : children_)
        keys.merge(child->vault_keys(entries));
    return keys;
}

Value Block::write(StoredWriter& writer) const
{
    if (!is(lost_block()))
        return write_as(type_.key, values_, writer);
    // A lost block is written under its former class with its former values and extra fields, so
    // that saving a file doesn't destroy what this editor couldn't read.
    const StoredForm form = before_it_was_lost(*this);
    Value written = write_as(form.key, form.values, writer);
    for (const auto& [name, field] : form.more_fields)
        written.as_map().set(name, writer.plain(field));
    return written;
}

Value Block::write_as(const ClassKey& key, const ParameterValues& own, StoredWriter& writer) const
{
    // The key comes from the caller, as that of a lost block differs from its type's. Children and
    // id are the block's own in both cases.
    return writer.object(key, [&] {
        Value values = own.write(writer);
        ValueList children;
        for (const BlockPtr& child : children_)
            if (type_.stores_children && child->type_.include_in_serialization)
                children.push_back(child->write(writer));
        ValueMap written; // not from a list, which would copy the blocks once for each one around them
        written.set("values", std::move(values));
        written.set("children", std::move(children));
        written.set("unique_id", unique_id_);
        return written;
    });
}

// Whether this version of the editor knows what is set for all parameters.
static bool can_read(const ParameterTable& parameters, const ParameterValues& values)
{
    if (!values.has_lost(parameters))
        return true;
    // Completing can settle what counts as lost. It is tried on a copy, because the values must
    // stay as they were read if the block becomes a lost one.
    ParameterValues tried = values;
    tried.complete(parameters);
    return !tried.has_lost(parameters);
}

BlockPtr Block::read(const Value& stored, const StoredReader& reader, bool rebuild_lost)
{
    auto key = reader.class_of(stored);
    if (!key)
        throw ValueError("A stored block doesn't name its class.");
    ValueMap more_fields; // of another version
    // Everything but the four known fields is kept; a single extra one is enough to make the block
    // a lost one below.
    for (const auto& [field, value] : stored.as_map())
        if (field != Value("values") && field != Value("children") && field != Value("unique_id") &&
            field != Value("__class__"))
            more_fields.set(field, reader.plain(value));

    // Read before the type is known, so that a lost block keeps its children, and these can be
    // known or lost on their own.
    std::vector<BlockPtr> children;
    if (const Value& inside = stored["children"]; !inside.is_null())
        for (const Value& child : inside.as_list())
            children.push_back(read(child, reader, rebuild_lost));
    ParameterValues values = ParameterValues::read(stored["values"], reader);
    // A missing or non-text id becomes empty, for which create() draws a new one.
    std::string id = stored["unique_id"].is_text() ? stored["unique_id"].as_text() : std::string();

    const BlockType* type = find_block_type(*key);
    if (!type || type == &lost_block() || !more_fields.empty() || !can_read(type->parameters, values)) {
        BlockPtr lost = keep_lost_block(*key, std::move(values), std::move(children), std::move(id),
                                        std::move(more_fields));
        // Null means that it can't be rebuilt yet, and the placeholder stays in the tree.
        BlockPtr rebuilt = rebuild_lost ? rebuild_lost_block(*lost) : nullptr;
        return rebuilt ? rebuilt : lost;
    }
    return create(*type, std::move(values), std::move(children), std::move(id));
}

}
