/*
 * Offers the variables to Qt's views as a tree that grows as it is opened. update_data plants a
 * root that holds them all, and Node::children reads one level when rowCount or index first asks
 * for it; data then answers from what was read. Model indexes carry bare pointers to nodes, so a
 * node must keep its address until the next reset.
 */
#include "editor/core/variables/variable_model.h"

#include "editor/core/expression/catalogue.h"
#include "editor/core/resources/resource_paths.h"

namespace tarvik::editor {

namespace {

// Any name but the three known ones gets the icon of a collection.
QString icon_path(const std::string& icon)
{
    if (icon == "value")
        return Rc_IconsPaths::VARIABLE_VALUE;
    if (icon == "list")
        return Rc_IconsPaths::VARIABLE_LIST;
    return icon == "dictionary" ? Rc_IconsPaths::VARIABLE_DICTIONARY : Rc_IconsPaths::VARIABLE_COLLECTION;
}

}

struct VariableModel::Node
{
    VariableRow content;
    Node* parent = nullptr;
    int row = 0;

    // The flag, and not an empty list, tells whether the level was read, so a branch without rows
    // isn't read again and again. Each node is allocated on its own, since its address must
    // survive the growth of the vector. The row is the size before the node is added: 0 for the
    // first, 1 for the second. Only the root passes no path.
    std::vector<std::unique_ptr<Node>>& children()
    {
        if (!is_read_) {
            is_read_ = true;
            for (VariableRow& found :
                 variable_rows(content.value, parent ? std::optional(content.path) : std::nullopt))
                children_.push_back(
                    std::make_unique<Node>(Node{std::move(found), this, static_cast<int>(children_.size())}));
        }
        return children_;
    }

    bool is_read_ = false;
    std::vector<std::unique_ptr<Node>> children_ = {};
};

VariableModel::VariableModel(PyRef variables, QObject* parent)
    : QAbstractItemModel(parent), variables_(std::move(variables))
{
    update_data();
}

VariableModel::~VariableModel() = default;

void VariableModel::update_data()
{
    // The old nodes die between these two calls, which tell the views to let go of the indexes
    // that point to them.
    beginResetModel();
    root_ = std::make_unique<Node>(Node{{.value = variables_, .may_have_children = true}});
    endResetModel();
}

VariableModel::Node& VariableModel::node(const QModelIndex& index) const
{
    // An invalid index stands for the root; any other must come from this model, or the cast is
    // wrong.
    return index.isValid() ? *static_cast<Node*>(index.internalPointer()) : *root_;
}

int VariableModel::columnCount(const QModelIndex&) const
{
    return 1;
}

int VariableModel::rowCount(const QModelIndex& parent) const
{
    return static_cast<int>(node(parent).children().size());
}

bool VariableModel::hasChildren(const QModelIndex& parent) const
{
    return node(parent).content.may_have_children; // reading the attributes of every object would take long
}

QModelIndex VariableModel::index(int row, int column, const QModelIndex& parent) const
{
    const auto& children = node(parent).children();
    if (row < 0 || row >= static_cast<int>(children.size()) || column != 0)
        return {};
    return createIndex(row, column, children[static_cast<std::size_t>(row)].get());
}

QModelIndex VariableModel::parent(const QModelIndex& child) const
{
    // A variable gets the root as its parent, with a valid index at row 0, and only the root's own
    // parent is invalid.
    Node* parent = child.isValid() ? node(child).parent : nullptr;
    return parent ? createIndex(parent->row, 0, parent) : QModelIndex();
}

QVariant VariableModel::data(const QModelIndex& index, int role) const
{
    if (!index.isValid())
        return {};
    const VariableRow& content = node(index).content;
    const QString key = QString::fromStdString(content.key);
    const QString type = get_python_type_display_name(content.type);
    switch (role) {
    // With the key "a", the type "number" and the text "5" this shows "a = number 5".
    case Qt::DisplayRole:
        return key + " = " + type + " " + QString::fromStdString(content.text);
    case KEY:
        return key;
    case VALUE:
        return QVariant::fromValue(content.value);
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
