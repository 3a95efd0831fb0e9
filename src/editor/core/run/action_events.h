#pragma once

#include "editor/core/run/blocks_to_run.h"

#include <functional>
#include <memory>
#include <variant>
#include <vector>

// What users ask for in the views, and the main window does.
namespace tarvik::editor {

class ScreenElementModel;

struct CreateEventData
{
    const BlockType* action_class;
    std::shared_ptr<ScreenElementModel> screen_model = {};    // that the block shall work on
    std::shared_ptr<ScreenElementModel> reference_model = {}; // from which that one is found
    // The same, where the user chose none: while it can't be found so, what stands there today has to do.
    std::shared_ptr<ScreenElementModel> label_model = {};
    std::shared_ptr<ScreenElementModel> value_model =
        {};                                        // the part beside that label, where both are one text
    std::function<void(Block&)> preconfigure = {}; // before the user gets to see the block
};

struct EditEventData
{
    BlockPtr action;
};

struct DeleteEventData
{
    std::function<void()> callback; // deletes
    bool show_prompt = true;        // asks the user first
};

struct ExecuteEventData
{
    BlocksToRun action;
    bool is_root = false; // the whole scenario, of which a log is kept
    bool is_scheduled = false;
    bool force = false; // whatever their enable modes say
};

using ActionEvent = std::variant<CreateEventData, EditEventData, DeleteEventData, ExecuteEventData>;

}
