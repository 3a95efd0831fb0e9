#pragma once

#include "editor/core/python/reference.h"
#include "tarvik/base/secret.h"

#include <QObject>

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace tarvik::editor {

// The variables of the editor's runs, in the order in which they were made. It must outlive the last run.
class VariableDict final : public QObject
{
    Q_OBJECT

public:
    explicit VariableDict(QObject* parent = nullptr);
    ~VariableDict() override;

    // What blocks, scripts and the evaluator read and write: a mutable mapping, for every thread.
    const PyRef& mapping() const { return mapping_; }

Q_SIGNALS:
    void data_changed(); // after each change, on the thread that made it

private:
    PyRef mapping_;
};

// One line of the tree of variables.
struct VariableRow
{
    PyRef value;
    std::string key;
    std::string type; // "DataFrame"
    std::string text; // the value as a script would write it, cut when it is long
    std::string path; // how an expression reaches it: invoices[0]['total']
    std::string icon; // value, list, dictionary, collection
    bool is_iterable = false;
    bool may_have_children = false;
};

// What stands below a value: items, entries, or the attributes of an object. Without a path, it holds the
// variables themselves.
std::vector<VariableRow> variable_rows(const PyRef& value, const std::optional<std::string>& path = {});

// Stands among the variables for an entry of the vault, which is read when an expression uses it.
PyRef vault_variable(const std::string& key, std::function<Secret()> read);

// By the path of a row. One name alone makes a variable.
PyRef get_by_path(const PyRef& variables, const std::string& path);
void set_by_path(const PyRef& variables, const std::string& path, const PyRef& value);

// Variables as text that users copy and paste: one line for each, as "name = 'Anna'". Whatever the text says,
// reading it runs nothing.
using NamedValues = std::vector<std::pair<std::string, PyRef>>;
std::string variables_text(const NamedValues& variables);
struct ReadVariables
{
    NamedValues values;
    std::vector<std::string> failed; // names whose values are no literals
};
ReadVariables read_variables_text(const std::string& text);

}
