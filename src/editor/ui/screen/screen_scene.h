#pragma once

#include "editor/core/run/action_events.h"
#include "editor/core/screen/screen_models.h"
#include "editor/core/session/profile.h"
#include "editor/ui/menu/actions_menu.h"

#include <QGraphicsScene>

namespace tarvik::editor {

class AreaElementView;

// The robot's screen with what was found on it. Users add blocks from here.
class ScreenViewScene : public QGraphicsScene
{
    Q_OBJECT

public:
    explicit ScreenViewScene(QObject* parent = nullptr);

    void set_model(ScreenSceneModel model);
    void set_robot_type(RobotType type); // which blocks are offered
    void clear_screen();

    void add_area_box(const QPointF& place); // around this place, for the user to pull into shape
    void show_all();                         // also what the user has hidden

    // Adds a block, for the element below the mouse pointer if it works on one.
    void shortcut_create_action(const BlockType& action_class);

Q_SIGNALS:
    void action_event_signal(const ActionEvent& event);

protected:
    void contextMenuEvent(QGraphicsSceneContextMenuEvent* event) override;

private:
    using Element = ScreenElementListModel::Element;

    void show_screenshot();
    void update_elements();
    void add_element(AreaElementView* element);
    void remove_elements();
    std::vector<AreaElementView*> elements() const;
    AreaElementView* element_at(const QPointF& place) const;
    AreaElementView* element_below_mouse() const;
    void add_element_entries(QMenu& menu, AreaElementView& element);
    void create_action(const BlockType& action_class, Element element);
    void handle_reference_update(const Element& element);

    ScreenSceneModel model_;
    QGraphicsPixmapItem* const pixmap_item_;
    ActionsMenu action_menu_;
    // From which the element of the next block is found. A block may still need it when it has left the
    // screen.
    Element current_reference_;
};

}
