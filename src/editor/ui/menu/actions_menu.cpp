/*
 * Fills a QMenu with the blocks on offer for a type of robot: a search line on top, then the
 * pinned blocks, then all of them in nested menus. init_menu collects the types once and hands
 * them to ActionSearch, which finds them by text, and to Catalogue, which makes the entries. Both
 * end in the same callback, which emits action_triggered with the block type and the sender.
 * ActionSearch lives as long as the menu, Catalogue only while it is filled. Types travel as
 * pointers and references, so the BlockType objects must outlive the menu.
 */
#include "editor/ui/menu/actions_menu.h"

#include "ui_action_search_widget.h"

#include "editor/core/blocks/shortcuts.h"
#include "editor/core/texts/translation.h"
#include "editor/core/tree/command_filter.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

#include <QKeyEvent>
#include <QListWidget>
#include <QWidgetAction>

#include <algorithm>
#include <map>

namespace tarvik::editor {

namespace {

using BlockTypes = std::vector<const BlockType*>;

// A type has to pass all three tests. Search and menus both start from this choice, so neither
// shows a block that the other leaves out.
bool is_offered(const BlockType& type, RobotType robot)
{
    return !type.is_abstract && type.menu_target != ActionMenuTarget::DISABLED &&
           works_for(type.which_robot, availability_for(robot));
}

BlockTypes offered_types(RobotType robot)
{
    BlockTypes offered;
    std::ranges::copy_if(block_types(), std::back_inserter(offered),
                         [&](const BlockType* type) { return is_offered(*type, robot); });
    return offered;
}

// Ordered from the outermost menu inwards, so that the index is the depth. Catalogue::fill takes
// the last one, so a type on offer needs at least one menu.
const std::vector<ActionMenuName>& menus_of(const BlockType& type)
{
    return menu_place(type.menu_path).names;
}

QString translated(ActionMenuName menu)
{
    return T("action_menu", enum_text(menu).c_str());
}

QString translated_name(const BlockType& type)
{
    return T("action_name", type.name.c_str());
}

// "pdf" for the block that reads invoices.
std::string file_types(const BlockType& type)
{
    // Each extension has a space in front: two of them give " csv pdf". Without the hint the text
    // stays empty.
    std::string types;
    for (const Parameter& parameter : type.parameters)
        if (const Value* extensions = parameter.hints.find("file_type"))
            for (const Value& extension : extensions->as_list())
                types += " " + extension.as_text();
    return types;
}

QIcon icon_of(const BlockType& type)
{
    const std::string& path = enum_text(type.decoration);
    // Without a path there must be no TintedIcon, as that would throw when it is painted.
    return path.empty() ? QIcon() : get_themed_icon(QString::fromStdString(path));
}

// One line edit and one list inside the menu. While there is something in the line, the menu shows what it
// finds and nothing else.
class ActionSearch final : public QObject
{
public:
    using Pick = std::function<void(const BlockType&)>;

    // The menu is both parent and reference, so this object cannot outlive what it refers to.
    ActionSearch(QMenu& menu, BlockTypes types, Pick pick)
        : QObject(&menu), menu_(menu), types_(std::move(types)), pick_(std::move(pick)),
          line_(new QWidgetAction(&menu)), results_(new QWidgetAction(&menu))
    {
        auto* widget = new QWidget(&menu);
        Ui_ActionSearchWidget form;
        form.setupUi(widget);
        edit_ = form.line_edit;
        edit_->setAttribute(Qt::WA_MacShowFocusRect, false);
        edit_->installEventFilter(this);
        // From here on the widget belongs to the action, and form may go: it only held pointers to
        // the widgets.
        line_->setDefaultWidget(widget);
        menu.addAction(line_);

        list_ = new QListWidget(&menu);
        list_->setFixedHeight(320);
        list_->setIconSize({16, 16});
        list_->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        list_->setStyleSheet(QString(STYLE_SCROLLBAR) +
                             "QListWidget { border: none; background: transparent; }"
                             "QListWidget::item { padding: 4px; }");
        // The line keeps the focus when the list is clicked, so typing can go on. The arrow keys
        // reach the list through eventFilter.
        list_->setFocusPolicy(Qt::NoFocus);
        results_->setDefaultWidget(list_);
        results_->setVisible(false);
        menu.addAction(results_);

        on(edit_, &QLineEdit::textChanged, this, [this](const QString& text) { show_found(text); });
        on(list_, &QListWidget::itemClicked, this, [this] { pick_result(); });
        on(&menu, &QMenu::aboutToShow, this, [this] { edit_->setFocus(); });
        // Clearing the line calls show_found with an empty text, which brings the hidden entries
        // back before the menu is opened again.
        on(&menu, &QMenu::aboutToHide, this, [this] { edit_->clear(); });
    }

private:
    void show_found(const QString& text)
    {
        menu_.setMinimumWidth(menu_.width()); // else it would jump with each letter
        // Each letter starts from the full menu: what the last one hid is shown, then hidden again
        // below. hidden_ is emptied by the exchange, and entries that were invisible for another
        // reason never get into it, so they are not shown by mistake.
        for (QAction* entry : std::exchange(hidden_, {}))
            entry->setVisible(true);
        results_->setVisible(!text.isEmpty());
        list_->setVisible(!text.isEmpty()); // an open menu leaves that to us
        if (text.isEmpty())
            return;
        for (QAction* entry : menu_.actions())
            if (entry != line_ && entry != results_ && entry->isVisible()) {
                entry->setVisible(false);
                hidden_.push_back(entry);
            }
        list_->clear();
        // The map is already in the order of display: by rank, then by label. The item carries a
        // pointer to its type for pick_result.
        for (const auto& [place, type] : find(text.toStdString()))
            (new QListWidgetItem(icon_of(*type), place.second, list_))
                ->setData(Qt::UserRole, QVariant::fromValue(type));
        if (list_->count() == 0)
            (new QListWidgetItem(T("ActionsMenu", "No action found"), list_))->setFlags(Qt::NoItemFlags);
        // The best match is current from the start, so Enter alone takes it.
        list_->setCurrentRow(0);
    }

    // By label. The one of this very name comes first, and last those whose menu or files alone have the
    // words: "loop" finds "Repeat x times" too.
    std::multimap<std::pair<int, QString>, const BlockType*> find(const std::string& words) const
    {
        // A multimap, since two types may have the same rank and label; both are then listed.
        std::multimap<std::pair<int, QString>, const BlockType*> found;
        const std::string query = plain_for_search(words);
        for (const BlockType* type : types_) {
            const QString name = translated_name(*type);
            QStringList menus;
            for (ActionMenuName menu : menus_of(*type))
                menus += translated(menu);
            // A block "Open" in menu B inside menu A is labelled "Open (A -> B)".
            const QString label = name + " (" + menus.join(" -> ") + ")";
            // The tests go from strict to loose and the first that fits decides, so each type is
            // listed once at most: 0 for the exact translated name, 1 for a match in the internal
            // or the translated name, 2 when menus or file types are needed.
            if (query == plain_for_search(name.toStdString()))
                found.emplace(std::pair(0, label), type);
            else if (matches_search(words, {type->name, name.toStdString()}))
                found.emplace(std::pair(1, label), type);
            else if (matches_search(words, {type->name, label.toStdString(), file_types(*type)}))
                found.emplace(std::pair(2, label), type);
        }
        return found;
    }

    // Tells whether the key is dealt with. It is false only while no results are shown, and then
    // pick_entry has its turn. With results shown but nothing found it is still true, so Enter
    // does not trigger an entry the user cannot see.
    bool pick_result()
    {
        if (!results_->isVisible())
            return false;
        const QListWidgetItem* chosen = list_->currentItem();
        if (!chosen || !(chosen->flags() & Qt::ItemIsEnabled))
            return true; // nothing was found
        // Refers to the block type itself and not to the list item, so closing the menu does not
        // affect it.
        const BlockType& type = *chosen->data(Qt::UserRole).value<const BlockType*>();
        menu_.close();
        pick_(type);
        return true;
    }

    // What is highlighted, else the first entry.
    bool pick_entry()
    {
        // This may be the search line or a further menu, which cannot be picked. The first entry
        // that can is taken then: a pinned block, if there are any. If nothing fits, the result is
        // false and the key goes on to the line.
        QAction* chosen = menu_.activeAction();
        const auto can_be_picked = [this](const QAction* entry) {
            return entry && entry != line_ && entry != results_ && !entry->isSeparator() &&
                   entry->isVisible() && entry->isEnabled() && !entry->menu();
        };
        if (!can_be_picked(chosen)) {
            const QList<QAction*> entries = menu_.actions();
            const auto first = std::ranges::find_if(entries, can_be_picked);
            if (first == entries.end())
                return false;
            chosen = *first;
        }
        menu_.close();
        chosen->trigger();
        return true;
    }

    // Only the line is watched. True keeps the key from it, false lets it type as usual.
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->type() != QEvent::KeyPress)
            return false;
        auto& key = static_cast<QKeyEvent&>(*event);
        switch (key.key()) {
        case Qt::Key_Left:
        case Qt::Key_Right:
            // With text in the line, these keys move the cursor in it. While it is empty they go
            // to the menu, which opens and closes further menus with them.
            return edit_->text().isEmpty() && QCoreApplication::sendEvent(&menu_, event);
        case Qt::Key_Up:
        case Qt::Key_Down:
            // The focus stays in the line, so the key is sent on by hand to whichever of the two
            // is showing.
            return QCoreApplication::sendEvent(results_->isVisible() ? static_cast<QObject*>(list_) : &menu_,
                                               event);
        case Qt::Key_Return:
        case Qt::Key_Enter:
            return guarded([this] { return pick_result() || pick_entry(); });
        case Qt::Key_Escape:
            menu_.close();
            return true;
        default:
            return false;
        }
    }

    QMenu& menu_;
    const BlockTypes types_;
    const Pick pick_;
    // Both stand in the menu among its other entries, so loops over its actions have to leave them
    // out.
    QWidgetAction *const line_, *const results_;
    QLineEdit* edit_;
    QListWidget* list_;
    // What the search itself has hidden and must show again; empty while the line is.
    std::vector<QAction*> hidden_;
};

// The entries for blocks. One that stands in two menus is one entry.
class Catalogue
{
public:
    Catalogue(QMenu& menu, ActionSearch::Pick pick) : menu_(menu), pick_(std::move(pick)) {}

    // The entry is made at the first call and reused after that: a pinned block gets one QAction,
    // which stands at the top and again in its own menu. Its parent is the outermost menu,
    // whichever menu it is added to.
    void add(QMenu& menu, const BlockType& type)
    {
        QAction*& entry = entries_[&type];
        if (!entry) {
            // The keys belong to the main window. As a shortcut of the entry too, they would be ambiguous.
            const QString keys = QKeySequence(shortcut_of(type)).toString(QKeySequence::NativeText);
            // QMenu shows what follows a tab in the column for shortcuts, so the keys can be read
            // there without being bound.
            entry = new QAction(icon_of(type), translated_name(type) + (keys.isEmpty() ? "" : "\t" + keys),
                                &menu_);
            // The callback is copied, because the catalogue is gone by the time the entry is
            // triggered.
            on(entry, &QAction::triggered, &menu_, [pick = pick_, &type] { pick(type); });
        }
        menu.addAction(entry);
    }

    // The types all belong below the menu, which stands at this depth. Blocks and further menus are mixed,
    // each at its place.
    void fill(QMenu& menu, const BlockTypes& types, std::size_t depth = 0)
    {
        // Sorted by order, then by name. A type with menus {A, B} goes under A at depth 0, under B
        // at depth 1, and at depth 2 has no menu left and becomes an entry. Its place is then the
        // order of its last menu plus its own: 300 and 5 give 305, behind a further menu of order
        // 304 and before one of 310.
        std::map<std::pair<int, std::string>, BlockTypes> places;
        for (const BlockType* type : types) {
            const std::vector<ActionMenuName>& menus = menus_of(*type);
            if (menus.size() > depth)
                places[{menu_order(menus[depth]), enum_text(menus[depth])}].push_back(type);
            else
                places[{menu_order(menus.back()) + type->menu_order, type->name}].push_back(type);
        }
        for (const auto& [place, inside] : places) {
            // The first type speaks for its place, so a block and a further menu must not share
            // both order and name.
            const std::vector<ActionMenuName>& menus = menus_of(*inside.front());
            if (menus.size() == depth) {
                for (const BlockType* type : inside)
                    add(menu, *type);
                continue;
            }
            QMenu* further = menu.addMenu(translated(menus[depth]));
            // The icon belongs to the way down to this menu, not to its name alone: at depth 1 the
            // first two names are looked up.
            further->setIcon(
                icon_of_menu({menus.begin(), menus.begin() + static_cast<std::ptrdiff_t>(depth) + 1}));
            fill(*further, inside, depth + 1);
            if (menus[depth] == ActionMenuName::START_PROCESS)
                menu.addSeparator();
        }
    }

private:
    static QIcon icon_of_menu(const std::vector<ActionMenuName>& names)
    {
        // Goes through the values of ActionMenuPath by number, which needs them to run from 0
        // without gaps. The first place with the same names and an icon wins; if there is none,
        // the menu has no icon.
        for (std::size_t path = 0; path < enum_type(ActionMenuPath()).members.size(); ++path)
            if (const MenuPlace& place = menu_place(static_cast<ActionMenuPath>(path));
                place.names == names && !place.icon.empty())
                return get_themed_icon(QString::fromStdString(place.icon));
        return {};
    }

    QMenu& menu_;
    const ActionSearch::Pick pick_;
    // Finds the entry that a type already has. The actions belong to the outermost menu, not to
    // this map.
    std::map<const BlockType*, QAction*> entries_;
};

}

void ActionsMenu::set_robot_type(RobotType type)
{
    // The new type is stored first, so whoever answers the signal by filling a menu gets the
    // blocks for it. Setting the same type again emits nothing.
    if (std::exchange(robot_type_, type) != type)
        Q_EMIT menu_changed();
}

void ActionsMenu::init_menu(QMenu& menu, const std::any& sender)
{
    const BlockTypes offered = offered_types(robot_type_);
    // The sender is copied into the callback, as it is needed long after this call returns. The
    // callback also holds this object, which must therefore live as long as the menu is used.
    const auto pick = [this, sender](const BlockType& type) { Q_EMIT action_triggered(type, sender); };
    menu.setMinimumWidth(250);
    // Made before the entries, so that the line stands above them. The menu owns it as its parent.
    // Nothing is cleared here: a menu filled twice would have two search lines.
    new ActionSearch(menu, offered, pick);

    Catalogue catalogue(menu, pick);
    BlockTypes pinned;
    std::ranges::copy_if(offered, std::back_inserter(pinned), &BlockType::is_pinned);
    // Types of the same pinned order may come in either order, as this sort is not stable.
    std::ranges::sort(pinned, {}, &BlockType::pinned_order);
    for (const BlockType* type : pinned)
        catalogue.add(menu, *type);
    menu.addSeparator();
    // The pinned types are among these too, so they appear a second time in their own menus.
    catalogue.fill(menu, offered);
}

}

#include "moc_actions_menu.cpp"
