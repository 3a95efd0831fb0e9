#pragma once

#include "ui_create_robot_with_profiles.h"

#include <QDialog>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/session/profile_store.h"
#endif

// "Open Environment": the robots that the user described, and the one to connect to.
class CreateRobotDialog : public QDialog, public Ui_CreateRobotDialogWProfiles
{
    Q_OBJECT

public:
    explicit CreateRobotDialog(tarvik::editor::ProfileStore profiles, QWidget* parent = nullptr)
        : QDialog(parent), profiles_(std::move(profiles))
    {
        setupUi(this);
    }

Q_SIGNALS:
    void create_robot(const tarvik::editor::RunProfile& profile); // the user wants to connect to it

private:
    tarvik::editor::ProfileStore profiles_;
};
