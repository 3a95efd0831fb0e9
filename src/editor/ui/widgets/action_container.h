#pragma once

#include <QMenu>

#include <memory>
#include <vector>

namespace tarvik::editor {

// The entries of a context menu. Whoever opens it says first which of them fit the place where it opens; the
// others are not shown.
class BaseActionContainer : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    void set_action_state(QAction* action, bool visible, bool enable);
    void set_action_state(QMenu* menu, bool visible, bool enable);

    // The entries in the order in which they were made. They carry the data to whoever handles them.
    void populate_menu(QMenu& menu, const QVariant& action_data = {});

protected:
    QAction* create_action(const QString& text);
    QMenu* create_menu(const QString& title);

private:
    QAction* add(QAction* entry);

    std::vector<std::unique_ptr<QMenu>> menus_;
    std::vector<QAction*> entries_;
};

}
