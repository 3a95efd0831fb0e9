#pragma once

#include "editor/core/project/scenario.h"
#include "editor/core/python/reference.h"
#include "editor/core/session/profile.h"
#include "editor/core/values/secret_store.h"
#include "tarvik/image/screen.h"

#include <QObject>

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace tarvik {
class CloudClient;
}

namespace tarvik::editor {

// What the widgets of one page know of their surroundings, and which groups of parameters are shown. It must
// outlive them.
class ParameterWidgetContext final : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    std::optional<PyRef> variables = {}; // a mapping from names to values
    std::shared_ptr<CloudClient> cloud_client = {};
    std::shared_ptr<const SecretStore> secrets = {}; // of the project
    RobotType robot_type = RobotType::NONE;
    BlockPtr action_model = {}; // whose parameters they are
    std::string locale_name = {};
    LocaleFormat locale_formats = {};
    Screen image = {};         // the robot's screen
    Screen cropped_image = {}; // the element that was picked on it

    void set_group_visible(const std::string& group, bool is_visible);
    bool get_group_visible(const std::string& group) const; // no group: always

Q_SIGNALS:
    void group_changed(const std::string& group, bool is_visible);

private:
    std::map<std::string, bool> groups_;
};

}
