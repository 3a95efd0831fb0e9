#pragma once

#include "ui_project_view.h"

#include "editor/core/settings/app_config.h"

#include <QWidget>

namespace tarvik::editor {

// The start page: recent projects, and the way to a new one.
class ProjectView : public QWidget, public Ui_ProjectView
{
    Q_OBJECT

public:
    explicit ProjectView(QWidget* parent = nullptr);

    void set_config(const AppConfig& config); // which knows the recent files, and outlives the page

Q_SIGNALS:
    void load_file(const QString& path);
    void open_project(); // another one
    void create_project();

protected:
    void changeEvent(QEvent* event) override;

private:
    void reload_recent_files();
    void show_heading_icons();

    const AppConfig* config_ = nullptr;
};

}
