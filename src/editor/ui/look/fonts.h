#pragma once

namespace tarvik::editor {

// Makes the editor's own type faces known by their families, "Roboto" and "Roboto Mono".
void register_fonts();

}
