#pragma once

#include "editor/core/python/variables.h"
#include "editor/ui/support/background.h"

#include <QAbstractItemModel>

#include <memory>
#include <set>
#include <span>

namespace tarvik::editor {

enum VariableDataRoles
{
    KEY = Qt::UserRole, // name of the variable, position, key or attribute
    VALUE,              // a PyRef
    TEXT,               // the value as a script would write it, cut when it is long
    TYPE,               // in the user's language
    ICON,               // path of a resource
    PATH,               // how an expression reaches the value
    IS_ITERABLE,
};

// The variables as a tree, into lists, mappings and objects. They are read in the background, a branch when
// it is first opened, so neither painting nor opening waits for Python. What stays the same keeps its rows,
// and with them what the user has selected and opened.
class VariableModel final : public QAbstractItemModel
{
    Q_OBJECT

public:
    explicit VariableModel(PyRef variables, QObject* parent = nullptr);
    ~VariableModel() override;

    int columnCount(const QModelIndex& parent = {}) const override;
    int rowCount(const QModelIndex& parent = {}) const override;
    bool hasChildren(const QModelIndex& parent = {}) const override;
    bool canFetchMore(const QModelIndex& parent) const override;
    void fetchMore(const QModelIndex& parent) override;
    QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
    QModelIndex parent(const QModelIndex& child) const override;
    QVariant data(const QModelIndex& index, int role = Qt::DisplayRole) const override;

public Q_SLOTS:
    void update_data(); // reads anew what has been read

Q_SIGNALS:
    void updated();

private:
    struct Node;
    struct Branch;

    Node& node(const QModelIndex& index) const;
    void merge(const QModelIndex& parent, Branch branch);
    void arrange(const QModelIndex& parent, const std::vector<VariableRow>& rows);
    void remove_all_but(const QModelIndex& parent, const std::set<std::string>& paths);
    void remove(const QModelIndex& parent, int first, int last);
    void insert(const QModelIndex& parent, int first, std::span<const VariableRow> rows);

    const PyRef variables_;
    std::unique_ptr<Node> root_;
    std::set<std::string> open_; // paths of the branches that have been opened
    bool is_outdated_ = false;   // already while it is being read
    Background reading_{this};
};

}
