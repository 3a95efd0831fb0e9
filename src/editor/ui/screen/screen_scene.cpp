/*
 * Shows the screenshot with a view for each found or drawn box, and turns a picked block or a
 * shortcut into an ActionEvent. The models' signals rebuild the picture and the views; menu and
 * shortcut both find their element with element_at and end in create_action, which adds the
 * reference or a label and emits action_event_signal. The reference is shared state:
 * handle_reference_update replaces the former one, and remove_elements gives it up.
 */
#include "editor/ui/screen/screen_scene.h"

#include "editor/core/blocks/shortcuts.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/screen/labels.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/pictures.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/screen/screen_element_view.h"
#include "editor/ui/support/guarded.h"

#include <QGraphicsPixmapItem>
#include <QGraphicsSceneContextMenuEvent>
#include <QGraphicsView>

#include <cmath>

namespace tarvik::editor {

namespace {

constexpr int NEW_BOX_REACH = 10; // from its middle to each side

}

ScreenViewScene::ScreenViewScene(QObject* parent) : QGraphicsScene(parent), pixmap_item_(addPixmap({}))
{
    setItemIndexMethod(NoIndex); // boxes come and go more often than they are looked for
    pixmap_item_->setTransformationMode(Qt::SmoothTransformation);
    on(&action_menu_, &ActionsMenu::action_triggered, this,
       [this](const BlockType& action_class, const std::any& element) {
           // The sender is the model that contextMenuEvent passed to init_menu. For a menu on an
           // empty place it has no value, and the block gets no element.
           create_action(action_class, element.has_value() ? std::any_cast<Element>(element) : Element());
       });
}

void ScreenViewScene::set_model(ScreenSceneModel model)
{
    model_ = std::move(model);
    on(model_.screenshot_model.get(), &ScreenshotModel::data_changed, this,
       &ScreenViewScene::show_screenshot);
    on(model_.element_list_model.get(), &ScreenElementListModel::data_changed, this,
       &ScreenViewScene::update_elements);
    update_elements();
}

void ScreenViewScene::set_robot_type(RobotType type)
{
    action_menu_.set_robot_type(type);
}

// The scene would only ever grow by itself, but another screen may be smaller.
void ScreenViewScene::show_screenshot()
{
    pixmap_item_->setPixmap(QPixmap::fromImage(to_qimage(model_.screenshot_model->image())));
    setSceneRect(pixmap_item_->boundingRect());
}

void ScreenViewScene::clear_screen()
{
    pixmap_item_->setPixmap({});
    setSceneRect({});
    remove_elements();
}

void ScreenViewScene::update_elements()
{
    // Starts from nothing, so boxes that the user drew are lost when the list changes, and hidden
    // elements show again if they are still in it.
    remove_elements();
    for (const Element& element : model_.element_list_model->elements())
        add_element(new ScreenElementView(element));
}

void ScreenViewScene::add_element(AreaElementView* element)
{
    addItem(element);
    // The element is the receiver, so the connection ends with it and the captured pointer isn't
    // used afterwards.
    on(element->model().get(), &ScreenElementModel::changed, element, [=, this](const QString& what) {
        if (what == "reference")
            handle_reference_update(element->model());
    });
}

void ScreenViewScene::remove_elements()
{
    // Emptied before the flag is cleared, so that handle_reference_update finds nothing left to
    // do. The flag must go because a model can outlive its view, and one shown again would be
    // coloured as a reference that the scene doesn't know.
    if (const Element reference = std::exchange(current_reference_, {}))
        reference->set_reference(false);
    qDeleteAll(elements());
}

std::vector<AreaElementView*> ScreenViewScene::elements() const
{
    std::vector<AreaElementView*> elements;
    for (QGraphicsItem* item : items())
        if (auto* element = qobject_cast<AreaElementView*>(item->toGraphicsObject()))
            elements.push_back(element);
    return elements;
}

void ScreenViewScene::add_area_box(const QPointF& place)
{
    const auto x = static_cast<int>(std::lrint(place.x())), y = static_cast<int>(std::lrint(place.y()));
    // A place of (100, 50) gives a box from (90, 40) to (110, 60). Its model doesn't join
    // element_list_model, so create_action doesn't consider it as a label for others.
    BoundBox box(x - NEW_BOX_REACH, y - NEW_BOX_REACH, x + NEW_BOX_REACH, y + NEW_BOX_REACH);
    add_element(new AreaElementView(std::make_shared<ScreenElementModel>(
        std::move(box), std::vector<std::string>(), ZERO_BOX, ScreenElementOrigin::USER)));
}

void ScreenViewScene::show_all()
{
    for (AreaElementView* element : elements())
        element->show();
}

AreaElementView* ScreenViewScene::element_at(const QPointF& place) const
{
    AreaElementView* first = nullptr;
    // Qt lists the topmost item first, and small elements lie on top, so first is normally the
    // smallest. The loop goes on below it for an element that first is the text of; failing that,
    // first is returned, which is null on an empty place.
    for (const QGraphicsItem* item : items(place))
        if (AreaElementView* element = AreaElementView::of(item)) {
            if (first && is_text_of(*first->model(), *element->model()))
                return element; // who points at the text of a button means the button
            first = first ? first : element;
        }
    return first;
}

AreaElementView* ScreenViewScene::element_below_mouse() const
{
    for (const QGraphicsView* view : views())
        if (view->viewport()->underMouse())
            return element_at(view->mapToScene(view->viewport()->mapFromGlobal(QCursor::pos())));
    return nullptr;
}

void ScreenViewScene::shortcut_create_action(const BlockType& action_class)
{
    const bool takes_element =
        std::ranges::any_of(ALL_ACTION_SHORTCUTS(), [&](const BlockShortcut& shortcut) {
            // Blocks are told apart by address, so action_class must be the very object that the
            // shortcut refers to.
            return shortcut.action_class == &action_class && shortcut.takes_element;
        });
    const AreaElementView* element = takes_element ? element_below_mouse() : nullptr;
    create_action(action_class, element ? element->model() : Element());
}

void ScreenViewScene::create_action(const BlockType& action_class, Element element)
{
    CreateEventData event{.action_class = &action_class};
    if (element) {
        event.screen_model = std::move(element);
        event.reference_model = current_reference_;
        const std::vector<Element> all = model_.element_list_model->elements();
        const bool is_text = event.screen_model->bound_box().label == TarvikCoreElementLabels::TEXT_ELEMENT,
                   reads = action_class.key.name == "GetAction"; // others look for this very text
        // With a reference chosen, no label is looked for. Otherwise an element that is no text,
        // such as a button, may get one from beside it whatever the block, but a text just for
        // GetAction.
        if (!current_reference_ && (!is_text || reads) && is_named_by_value(*event.screen_model, all))
            event.label_model = label_beside(*event.screen_model, all);
        const auto own =
            !current_reference_ && is_text && reads ? label_within(*event.screen_model) : std::nullopt;
        // A certain label within the text replaces one from beside it; an uncertain one is used if
        // none was found beside. The value comes with the inner label, so the two are set
        // together.
        if (own && (own->is_certain || !event.label_model)) {
            event.label_model = own->label;
            event.value_model = own->value;
        }
    }
    Q_EMIT action_event_signal(event);
}

void ScreenViewScene::contextMenuEvent(QGraphicsSceneContextMenuEvent* event)
{
    event->accept();
    // popup() returns at once, so the menu has to outlive this method and deletes itself when
    // closed.
    auto* menu = new QMenu(event->widget());
    menu->setAttribute(Qt::WA_DeleteOnClose);
    if (AreaElementView* element = element_at(event->scenePos())) {
        add_element_entries(*menu, *element);
        // Passes the model and not the view, which may be deleted while the menu is open.
        action_menu_.init_menu(*menu, element->model());
    } else {
        const QAction* create =
            menu->addAction(get_themed_icon(Rc_IconsPaths::TAB_NEW), T("ScreenViewScene", "Create box"));
        // The place is copied because the event is gone when the entry is picked.
        on(create, &QAction::triggered, this, [=, this, place = event->scenePos()] { add_area_box(place); });
        action_menu_.init_menu(*menu);
    }
    menu->popup(event->screenPos());
}

// While the menu is open, a new screen may take the element away. Its entries then do nothing.
void ScreenViewScene::add_element_entries(QMenu& menu, AreaElementView& element)
{
    const QString reference = element.model()->is_reference() ? T("ScreenViewScene", "Unset as reference")
                                                              : T("ScreenViewScene", "Set as reference");
    on(menu.addAction(reference), &QAction::triggered, &element, &AreaElementView::toggle_reference);
    on(menu.addAction(get_themed_icon(Rc_IconsPaths::EYE_HIDE), T("ScreenViewScene", "Hide")),
       &QAction::triggered, &element, [&element] { element.hide(); });
    if (element.model()->origin() == ScreenElementOrigin::USER)
        on(menu.addAction(get_themed_icon(Rc_IconsPaths::DELETE), T("ScreenViewScene", "Delete")),
           &QAction::triggered, &element, [&element] { element.deleteLater(); });
    element.add_to_menu(menu);
}

void ScreenViewScene::handle_reference_update(const Element& element)
{
    // If B is set while A is the reference, current_reference_ becomes B first. Clearing A then
    // comes back here, where A no longer matches, and B stays.
    if (!element->is_reference()) {
        if (element == current_reference_)
            current_reference_.reset();
    } else if (const Element former = std::exchange(current_reference_, element); former && former != element)
        former->set_reference(false);
}

}

#include "moc_screen_scene.cpp"
