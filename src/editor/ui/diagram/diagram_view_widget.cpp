/*
 * Shows a scenario's model as a diagram and handles its zoom, its open and closed blocks and its
 * export to PNG. Changes to the model's rows, a click on a collapse button and the actions for all
 * blocks end in rebuild_diagram(), which notes that a rebuild is due and queues one; rebuild()
 * then lays out the whole tree and hands it to the scene. While the widget is hidden the note
 * stays, and showEvent() acts on it. Clicks on nodes go out as signals, and highlight_action() is
 * the way back in.
 */
#include "editor/ui/diagram/diagram_view_widget.h"

#include "editor/core/project/scenario_files.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "tarvik/base/files.h"

#include <QEvent>
#include <QStandardPaths>

namespace tarvik::editor {

DiagramViewWidget::DiagramViewWidget(QWidget* parent) : QWidget(parent), exporting_(this)
{
    setupUi(this);
    toolbar->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    apply_themed_icons({{action_export_png, Rc_IconsPaths::IMAGE_SQUARE},
                        {action_fit_view, Rc_IconsPaths::FIT_TO_SCREEN},
                        {action_zoom_reset, Rc_IconsPaths::ZOOM_RESET},
                        {action_zoom_in, Rc_IconsPaths::ZOOM_IN},
                        {action_zoom_out, Rc_IconsPaths::ZOOM_OUT},
                        {action_expand_all, Rc_IconsPaths::CHEVRON_LG_DOWN},
                        {action_collapse_all, Rc_IconsPaths::CHEVRON_LG_RIGHT}});
    // Only their icons, so that all of them find room beside the panels.
    for (QAction* action :
         {action_zoom_reset, action_zoom_in, action_zoom_out, action_expand_all, action_collapse_all})
        action->setPriority(QAction::LowPriority);
    view->setScene(&scene_);
    view->setFrameShape(QFrame::NoFrame);
    // Without tracking, the viewport reports moves only while a mouse button is held, and the
    // scene couldn't tell which collapse button the mouse is over.
    view->viewport()->setMouseTracking(true);

    on(action_export_png, &QAction::triggered, this, &DiagramViewWidget::export_to_png);
    on(action_fit_view, &QAction::triggered, this, [this] { view->fit_scene_in_view(false); });
    on(action_zoom_reset, &QAction::triggered, this, [this] { view->reset_scale(); });
    on(action_zoom_in, &QAction::triggered, this, [this] { view->zoom_in(); });
    on(action_zoom_out, &QAction::triggered, this, [this] { view->zoom_out(); });
    on(action_expand_all, &QAction::triggered, this, &DiagramViewWidget::expand_all);
    on(action_collapse_all, &QAction::triggered, this, &DiagramViewWidget::collapse_all);
    on(&scene_, &DiagramScene::node_clicked, this, &DiagramViewWidget::action_selected);
    on(&scene_, &DiagramScene::node_collapse_toggled, this, &DiagramViewWidget::toggle);
}

void DiagramViewWidget::set_model(CommandTreeViewModel* model)
{
    // An undone step brings the same scenario in another model, and the user stays where he was.
    const bool is_other = !model_ || !model || model_->root()->unique_id() != model->root()->unique_id();
    // Added to, not assigned: when a new scenario is followed by an undo before the next rebuild,
    // the view still has to go to the beginning.
    is_start_due_ |= is_other;
    if (is_other)
        collapsed_.clear();
    if (model_)
        model_->disconnect(this);
    model_ = model;
    // The scene lets go of the old model at once, since the new one is laid out only when the
    // queued rebuild runs.
    scene_.show_layout(nullptr, {});
    if (model) {
        using Model = CommandTreeViewModel;
        on(model, &Model::rowsInserted, this, &DiagramViewWidget::rebuild_diagram);
        on(model, &Model::rowsRemoved, this, &DiagramViewWidget::rebuild_diagram);
        on(model, &Model::rowsMoved, this, &DiagramViewWidget::rebuild_diagram);
        on(model, &Model::modelReset, this, &DiagramViewWidget::rebuild_diagram);
        on(model, &Model::dataChanged, this, [this] { scene_.update(); });
    }
    rebuild_diagram();
}

void DiagramViewWidget::rebuild_diagram()
{
    // The flag gets set in any case, but only the first change in a visible widget queues a call:
    // five changes in a row give one rebuild. In a hidden widget the flag stays set for
    // showEvent().
    if (std::exchange(is_rebuild_due_, true) || !isVisible())
        return;
    QMetaObject::invokeMethod(
        this, [this] { guarded([this] { rebuild(); }); }, Qt::QueuedConnection);
}

void DiagramViewWidget::rebuild()
{
    is_rebuild_due_ = false;
    if (!model_)
        return scene_.show_layout(nullptr, {});
    scene_.show_layout(model_, DiagramLayout(*model_->root(), [this](const Block& block) {
                           return is_expanded_callback ? is_expanded_callback(block)
                                                       : !collapsed_.contains(block.unique_id());
                       }));
    // Without a model the method has returned above, so a start that is due waits for the first
    // real diagram.
    if (std::exchange(is_start_due_, false))
        show_start();
}

// A small diagram in the middle of the view, of a large one the beginning.
void DiagramViewWidget::show_start()
{
    // The viewport's pixels serve as scene units below, which needs the plain scale. A view 800
    // wide over a diagram from 0 to 300 centres on min(150, 400) = 150, the diagram's middle; over
    // one from 0 to 2000 on min(1000, 400) = 400, which puts the left edges together.
    view->reset_scale();
    const QRectF diagram = scene_.itemsBoundingRect();
    const QSize size = view->viewport()->size();
    view->centerOn(std::min(diagram.center().x(), diagram.left() + size.width() / 2.),
                   std::min(diagram.center().y(), diagram.top() + size.height() / 2.));
}

void DiagramViewWidget::highlight_action(const BlockPtr& action)
{
    if (scene_.selected() == action)
        return;
    scene_.select(action);
    if (const QRectF place = scene_.place_of_selected(); !place.isEmpty())
        view->ensureVisible(place);
}

void DiagramViewWidget::toggle(const BlockPtr& action)
{
    // erase() returns 0 for an id that wasn't in the set, so each call turns the state over. This
    // happens even where is_expanded_callback decides, though rebuild() doesn't read the set then.
    if (collapsed_.erase(action->unique_id()) == 0)
        collapsed_.insert(action->unique_id());
    Q_EMIT node_collapse_toggled(action);
    rebuild_diagram();
}

void DiagramViewWidget::expand_all()
{
    collapsed_.clear();
    Q_EMIT expand_all_requested();
    rebuild_diagram();
}

void DiagramViewWidget::collapse_all()
{
    if (!model_)
        return;
    model_->root()->visit([this](const Block& block) { collapsed_.insert(block.unique_id()); });
    Q_EMIT collapse_all_requested();
    rebuild_diagram();
}

void DiagramViewWidget::export_to_png()
{
    if (!model_ || scene_.layout().nodes().empty())
        return;
    const std::string project = project_name_callback ? project_name_callback() : "project";
    const std::filesystem::path pictures =
        QStandardPaths::writableLocation(QStandardPaths::PicturesLocation).toStdString();
    const std::filesystem::path folder = is_directory(pictures) ? pictures : home_folder();
    const auto file =
        file_to_write(this, {.title = T("DiagramViewWidget", "Export Diagram to PNG"),
                             .proposal = folder / generate_export_filename(project, "png", "diagram_"),
                             .filter = "PNG Images (*.png)",
                             .suffix = "png"});
    if (!file)
        return;
    // Disabled until one of the two endings below, so that no second export starts meanwhile. The
    // picture is taken here, as the arguments are built; only making the PNG and writing it are
    // left to the background.
    action_export_png->setEnabled(false);
    exporting_.run([file = *file, picture = scene_.picture()] { write_file(file, picture.to_png()); },
                   [this] { action_export_png->setEnabled(true); },
                   [this](std::exception_ptr failure) {
                       action_export_png->setEnabled(true);
                       report_failure(failure);
                   });
}

void DiagramViewWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslateUi(this);
    QWidget::changeEvent(event);
}

void DiagramViewWidget::showEvent(QShowEvent* event)
{
    QWidget::showEvent(event);
    // The flag must be cleared before the call, or rebuild_diagram() would take a rebuild as
    // queued already and return.
    if (std::exchange(is_rebuild_due_, false))
        rebuild_diagram();
}

}

#include "moc_diagram_view_widget.cpp"
