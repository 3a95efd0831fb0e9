#pragma once

#include <QAbstractItemModel>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/python/variables.h"

#include <memory>
#endif

namespace tarvik::editor {

enum VariableDataRoles
{
    KEY = Qt::UserRole, // name of the variable, position, key or attribute
    VALUE,              // a PyRef
    TYPE,               // in the user's language
    ICON,               // path of a resource
    PATH,               // how an expression reaches the value
    IS_ITERABLE,
};

// The variables as a tree, into lists, mappings and objects. What it shows it has read when a branch was
// first opened, so painting never waits for Python. The root itself has an index: a variable is a row whose
// parent is valid and whose grandparent is not.
class VariableModel final : public QAbstractItemModel
{
    Q_OBJECT

public:
    explicit VariableModel(PyRef variables, QObject* parent = nullptr);
    ~VariableModel() override;

    int columnCount(const QModelIndex& parent = {}) const override;
    int rowCount(const QModelIndex& parent = {}) const override;
    bool hasChildren(const QModelIndex& parent = {}) const override;
    QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
    QModelIndex parent(const QModelIndex& child) const override;
    QVariant data(const QModelIndex& index, int role = Qt::DisplayRole) const override;

public Q_SLOTS:
    void update_data(); // reads all variables anew

private:
    struct Node;
    Node& node(const QModelIndex& index) const;

    const PyRef variables_;
    std::unique_ptr<Node> root_;
};

}
