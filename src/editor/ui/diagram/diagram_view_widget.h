#pragma once

#include "ui_diagram_view.h"

#include "editor/ui/diagram/diagram_scene.h"
#include "editor/ui/support/background.h"

#include <QWidget>

#include <set>

namespace tarvik::editor {

// The scenario's blocks as a diagram to look at, to find one's way in, and to take away as a picture.
class DiagramViewWidget : public QWidget, public Ui_DiagramViewWidget
{
    Q_OBJECT

public:
    explicit DiagramViewWidget(QWidget* parent = nullptr);

    // Where the blocks are shown elsewhere too, and it is decided there which are open. Else the diagram
    // remembers that.
    std::function<bool(const Block&)> is_expanded_callback;
    std::function<std::string()> project_name_callback; // for the names of pictures

    void set_model(CommandTreeViewModel* model);   // null: no scenario
    void rebuild_diagram();                        // soon, once for all changes until then
    void highlight_action(const BlockPtr& action); // and bring it into sight

Q_SIGNALS:
    void action_selected(const BlockPtr& action);
    void node_collapse_toggled(const BlockPtr& action);
    void expand_all_requested();
    void collapse_all_requested();

protected:
    void changeEvent(QEvent* event) override;
    void showEvent(QShowEvent* event) override;

private:
    void rebuild();
    void show_start();
    void toggle(const BlockPtr& action);
    void expand_all();
    void collapse_all();
    void export_to_png();

    DiagramScene scene_;
    QPointer<CommandTreeViewModel> model_;
    std::set<std::string> collapsed_; // ids
    Background exporting_;
    bool is_rebuild_due_ = false, is_start_due_ = false;
};

}
