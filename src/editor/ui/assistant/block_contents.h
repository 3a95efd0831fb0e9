#pragma once

class QWidget;

namespace tarvik::editor {

class Block;

// The pictures and the script that a block holds, small, below what it does. Null for most blocks.
QWidget* block_contents(const Block& block);

}
