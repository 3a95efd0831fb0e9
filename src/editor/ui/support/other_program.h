#pragma once

namespace tarvik::editor {

// Keys go to the active window. Where that is one of the editor's, the window that the user worked with
// before becomes it, so that a robot on this desktop doesn't type into the editor.
void activate_other_program();

}
