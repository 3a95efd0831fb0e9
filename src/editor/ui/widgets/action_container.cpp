/*
 * Holds the actions and submenus of a context menu in the order of their making and puts the
 * visible ones into a menu on request. A submenu is handled through its menuAction, so both kinds
 * share one list.
 */
#include "editor/ui/widgets/action_container.h"

namespace tarvik::editor {

void BaseActionContainer::set_action_state(QAction* action, bool visible, bool enable)
{
    action->setVisible(visible);
    action->setEnabled(enable);
}

void BaseActionContainer::set_action_state(QMenu* menu, bool visible, bool enable)
{
    set_action_state(menu->menuAction(), visible, enable);
}

void BaseActionContainer::populate_menu(QMenu& menu, const QVariant& action_data)
{
    for (QAction* entry : entries_)
        if (entry->isVisible()) {
            entry->setData(action_data);
            menu.addAction(entry);
        }
}

QAction* BaseActionContainer::create_action(const QString& text)
{
    return add(new QAction(text, this));
}

QMenu* BaseActionContainer::create_menu(const QString& title)
{
    // Made without a parent, so the container's pointer is what keeps it alive.
    menus_.push_back(std::make_unique<QMenu>(title));
    add(menus_.back()->menuAction());
    return menus_.back().get();
}

QAction* BaseActionContainer::add(QAction* entry)
{
    // Hidden until set_action_state says otherwise.
    set_action_state(entry, false, false);
    entries_.push_back(entry);
    return entry;
}

}

#include "moc_action_container.cpp"
