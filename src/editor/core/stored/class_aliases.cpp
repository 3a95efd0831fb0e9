#include "editor/core/stored/class_aliases.h"

#include <map>

namespace tarvik::editor {

ClassKey today(const ClassKey& key)
{
    static const std::string actions = "tarvik_editor.actions.", misc = "tarvik_editor.parameters.misc";
    static const std::string other = actions + "other", files = actions + "file_actions";
    static const std::map<ClassKey, ClassKey> moved{
        {{other, "WaitForAction"}, {actions + "input_actions", "WaitForAction"}},
        {{misc, "VariableAssignmentDataValue"}, {misc, "VariableDropdownDataValue"}},
        {{other, "DesktopRemoveFile"}, {files, "RemoveFileAction"}},
        {{other, "RDPRemoveFile"}, {files, "RemoveFileAction"}},
        {{other, "DesktopCreateDirectory"}, {files, "CreateDirectoryAction"}},
        {{other, "RDPCreateDirectory"}, {files, "CreateDirectoryAction"}},
        {{other, "DesktopMoveFile"}, {files, "MoveFileAction"}},
        {{other, "RDPMoveFile"}, {files, "MoveFileAction"}},
        {{other, "DesktopCopyFile"}, {files, "CopyFileAction"}},
        {{other, "RDPCopyFile"}, {files, "CopyFileAction"}},
        {{other, "DesktopOpenFolder"}, {files, "OpenFolderAction"}},
        {{other, "RDPOpenFolder"}, {files, "OpenFolderAction"}},
        {{other, "DesktopCloseAllWindows"}, {other, "CloseAllWindowsAction"}},
        {{other, "RDPCloseAllWindows"}, {other, "CloseAllWindowsAction"}},
    };
    auto found = moved.find(key);
    return found == moved.end() ? key : found->second;
}

}
