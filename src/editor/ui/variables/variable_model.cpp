/*
 * Keeps a tree of nodes that mirrors Python values and brings it up to date from snapshots.
 * update_data reads a Branch in the background, working on copies of the members; merge then walks
 * snapshot and nodes together, has arrange add and remove rows where the paths differ, and puts in
 * the new content. Opening a row only records its path and asks for another read, so its children
 * arrive later through the same merge.
 */
#include "editor/ui/variables/variable_model.h"

#include "editor/core/expression/catalogue.h"
#include "editor/core/python/interpreter.h"
#include "editor/core/resources/resource_paths.h"

namespace tarvik::editor {

namespace {

QString icon_path(const std::string& icon)
{
    if (icon == "value")
        return Rc_IconsPaths::VARIABLE_VALUE;
    if (icon == "list")
        return Rc_IconsPaths::VARIABLE_LIST;
    return icon == "dictionary" ? Rc_IconsPaths::VARIABLE_DICTIONARY : Rc_IconsPaths::VARIABLE_COLLECTION;
}

}

// Model indexes carry the address of a node, so nodes are held by pointer and stay put when the
// vector around them shifts. row must equal the position among the parent's children, because
// parent() builds its index from it.
struct VariableModel::Node
{
    VariableRow content;
    Node* parent = nullptr;
    int row = 0;
    std::vector<std::unique_ptr<Node>> children = {};
};

// What was read below one value.
struct VariableModel::Branch
{
    int row = 0; // in the branch around it
    std::vector<VariableRow> rows;
    std::vector<Branch> branches; // below those rows that are open

    // Goes down only into rows whose path is in open, so what the user has opened bounds the depth
    // of the read.
    static Branch read(const PyRef& value, const std::optional<std::string>& path,
                       const std::set<std::string>& open)
    {
        Branch branch{.rows = variable_rows(value, path)};
        for (int i = 0; const VariableRow& row : branch.rows) {
            if (open.contains(row.path))
                branch.branches.emplace_back(read(row.value, row.path, open)).row = i;
            ++i;
        }
        return branch;
    }
};

// The root stands for all variables together and is what an invalid index means. Its first read
// starts here, since canFetchMore refuses the root.
VariableModel::VariableModel(PyRef variables, QObject* parent)
    : QAbstractItemModel(parent), variables_(variables),
      root_(new Node{{.value = variables, .may_have_children = true}})
{
    update_data();
}

VariableModel::~VariableModel() = default;

// Calls during a read only set the flag, and the end of the read starts one more, however many
// came. The flag is cleared before the start, so a change in between isn't lost. In the callbacks
// is_running() must already be false, or the repeated call would return at once.
void VariableModel::update_data()
{
    is_outdated_ = true;
    if (reading_.is_running())
        return;
    is_outdated_ = false;
    reading_.run(
        [variables = variables_, open = open_] {
            Branch all;
            // A value that can't be written down in this time is left out; the others follow.
            in_time(std::chrono::seconds(2), [&] { all = Branch::read(variables, {}, open); });
            return all;
        },
        [this](Branch all) {
            // Even an outdated result is merged, but updated() waits for a read that no further
            // call has overtaken.
            merge({}, std::move(all));
            if (is_outdated_)
                update_data();
            else
                Q_EMIT updated();
        },
        [this](std::exception_ptr) { // they changed meanwhile, which will be told
            if (is_outdated_)
                update_data();
        });
}

void VariableModel::merge(const QModelIndex& parent, Branch branch)
{
    auto& children = node(parent).children;
    const auto path_of_child = [](const auto& child) -> auto&
    {
        return child->content.path;
    };
    if (!std::ranges::equal(children, branch.rows, {}, path_of_child, &VariableRow::path))
        arrange(parent, branch.rows);
    // Nodes and rows are matched by position here, which is why arrange has to come first. The old
    // content stays in the branch until this merge is over.
    for (std::size_t i = 0; i < children.size(); ++i)
        std::swap(children[i]->content, branch.rows[i]);
    if (!children.empty())
        Q_EMIT dataChanged(index(0, 0, parent), index(static_cast<int>(children.size()) - 1, 0, parent));
    for (Branch& below : branch.branches)
        merge(index(below.row, 0, parent), std::move(below));
}

// Removes and inserts what it takes to have these rows in their order. Most of them are there already.
void VariableModel::arrange(const QModelIndex& parent, const std::vector<VariableRow>& rows)
{
    std::set<std::string> wanted, kept;
    for (const VariableRow& row : rows)
        wanted.insert(row.path);
    // With nodes a, b, c and rows c, a, b nothing is gone, but a stands where c should. So c is
    // removed and, no longer in kept, inserted at 0; a and b then match and are left alone, which
    // keeps their selection.
    remove_all_but(parent, wanted);
    const auto& children = node(parent).children;
    for (const auto& child : children)
        kept.insert(child->content.path);
    for (std::size_t i = 0; i < rows.size();) {
        if (i < children.size() && children[i]->content.path == rows[i].path) {
            ++i;
        } else if (kept.erase(rows[i].path)) { // it has moved, and is new at its place
            std::set<std::string> others = wanted;
            others.erase(rows[i].path);
            remove_all_but(parent, others);
        } else {
            const std::size_t first = i;
            while (i < rows.size() && !kept.contains(rows[i].path))
                ++i;
            insert(parent, static_cast<int>(first), std::span(rows).subspan(first, i - first));
        }
    }
    if (children.size() > rows.size()) // keys that look the same
        remove(parent, static_cast<int>(rows.size()), static_cast<int>(children.size()) - 1);
}

void VariableModel::remove_all_but(const QModelIndex& parent, const std::set<std::string>& paths)
{
    auto& children = node(parent).children;
    const auto stays = [&](int row) { return paths.contains(children[row]->content.path); };
    // Goes from the end, so that positions still to be looked at don't shift. Of a, b, c, d, e
    // with a and d staying, first e goes, then b and c in one step.
    for (int last = static_cast<int>(children.size()) - 1; last >= 0; --last) {
        if (stays(last))
            continue;
        int first = last;
        while (first > 0 && !stays(first - 1))
            --first;
        remove(parent, first, last);
        last = first;
    }
}

void VariableModel::remove(const QModelIndex& parent, int first, int last)
{
    auto& children = node(parent).children;
    beginRemoveRows(parent, first, last);
    children.erase(children.begin() + first, children.begin() + last + 1);
    // Must be done before endRemoveRows, after which views may ask for parents again.
    for (std::size_t row = first; row < children.size(); ++row)
        children[row]->row = static_cast<int>(row);
    endRemoveRows();
}

void VariableModel::insert(const QModelIndex& parent, int first, std::span<const VariableRow> rows)
{
    Node& owner = node(parent);
    beginInsertRows(parent, first, first + static_cast<int>(rows.size()) - 1);
    std::vector<std::unique_ptr<Node>> added;
    for (const VariableRow& row : rows)
        added.push_back(std::make_unique<Node>(Node{row, &owner}));
    owner.children.insert(owner.children.begin() + first, std::make_move_iterator(added.begin()),
                          std::make_move_iterator(added.end()));
    for (std::size_t row = first; row < owner.children.size(); ++row)
        owner.children[row]->row = static_cast<int>(row);
    endInsertRows();
}

VariableModel::Node& VariableModel::node(const QModelIndex& index) const
{
    return index.isValid() ? *static_cast<Node*>(index.internalPointer()) : *root_;
}

int VariableModel::columnCount(const QModelIndex&) const
{
    return 1;
}

int VariableModel::rowCount(const QModelIndex& parent) const
{
    return static_cast<int>(node(parent).children.size());
}

// Told by the content and not by the count of children, so a row can be opened before anything
// below it was read.
bool VariableModel::hasChildren(const QModelIndex& parent) const
{
    return node(parent).content.may_have_children;
}

// Turns false as soon as the path is noted, though the rows are yet to come, so a view that asks
// again starts no second read.
bool VariableModel::canFetchMore(const QModelIndex& parent) const
{
    return parent.isValid() && hasChildren(parent) && !open_.contains(node(parent).content.path);
}

void VariableModel::fetchMore(const QModelIndex& parent)
{
    if (!canFetchMore(parent))
        return;
    open_.insert(node(parent).content.path);
    update_data();
}

QModelIndex VariableModel::index(int row, int column, const QModelIndex& parent) const
{
    const auto& children = node(parent).children;
    if (row < 0 || row >= static_cast<int>(children.size()) || column != 0)
        return {};
    return createIndex(row, column, children[static_cast<std::size_t>(row)].get());
}

QModelIndex VariableModel::parent(const QModelIndex& child) const
{
    Node* parent = child.isValid() ? node(child).parent : nullptr;
    // Nodes of the top level have root_ as their parent, which must appear as an invalid index.
    return parent && parent != root_.get() ? createIndex(parent->row, 0, parent) : QModelIndex();
}

QVariant VariableModel::data(const QModelIndex& index, int role) const
{
    if (!index.isValid())
        return {};
    const VariableRow& content = node(index).content;
    const QString key = QString::fromStdString(content.key);
    const QString type = get_python_type_display_name(content.type);
    switch (role) {
    case Qt::DisplayRole:
        return key + " = " + type + " " + QString::fromStdString(content.text);
    case KEY:
        return key;
    case VALUE:
        return QVariant::fromValue(content.value);
    case TEXT:
        return QString::fromStdString(content.text);
    case TYPE:
        return type;
    case ICON:
        return icon_path(content.icon);
    case PATH:
        return QString::fromStdString(content.path);
    case IS_ITERABLE:
        return content.is_iterable;
    default:
        return {};
    }
}

}

#include "moc_variable_model.cpp"
