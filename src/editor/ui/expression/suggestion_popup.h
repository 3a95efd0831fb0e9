#pragma once

#include <QAbstractListModel>
#include <QFrame>

#include <vector>

class QListView;
class QTabWidget;

namespace tarvik::editor {

class StatusLabel;

// What a user may pick, as rich text.
struct SuggestionRow
{
    QString insert_text, html, tool_tip = {};
};

class SuggestionModel : public QAbstractListModel
{
    Q_OBJECT

public:
    using QAbstractListModel::QAbstractListModel;

    void set_rows(std::vector<SuggestionRow> rows);
    const SuggestionRow& row(const QModelIndex& index) const { return rows_[index.row()]; }

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;

private:
    std::vector<SuggestionRow> rows_;
};

// Lists of suggestions beside an expression that is being typed, with what it is worth. The keyboard stays
// with the field.
class CodeSuggestionPopup : public QFrame
{
    Q_OBJECT

public:
    // In the order of the tabs; the functions follow their categories.
    enum Tab
    {
        VARIABLES,
        OPERATORS,
        CONSTANTS,
        FUNCTIONS
    };

    explicit CodeSuggestionPopup(QWidget* field);

    SuggestionModel& model(int tab) { return *models_[tab]; }
    void show_near();
    void set_result(const QString& text, bool success); // an empty text hides it

    void move_choice(int rows); // in the list that is seen
    bool pick_choice();         // false when there is none

Q_SIGNALS:
    void picked(int tab, const QString& insert_text);

protected:
    void changeEvent(QEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    QListView* add_list();
    void retranslate();
    void pick(int tab, const QModelIndex& index);

    QWidget* const field_;
    QTabWidget* tabs_;
    StatusLabel* result_;
    std::vector<SuggestionModel*> models_;
    std::vector<QListView*> lists_;
};

}
