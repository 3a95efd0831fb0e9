#include "editor/ui/fields/parameter_widget_context.h"

namespace tarvik::editor {

void ParameterWidgetContext::set_group_visible(const std::string& group, bool is_visible)
{
    if (std::exchange(groups_[group], is_visible) != is_visible)
        Q_EMIT group_changed(group, is_visible);
}

bool ParameterWidgetContext::get_group_visible(const std::string& group) const
{
    auto found = groups_.find(group);
    return group.empty() || (found != groups_.end() && found->second);
}

}

#include "moc_parameter_widget_context.cpp"
