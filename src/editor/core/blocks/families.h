#pragma once

#include "editor/core/block/block_type.h"

// Each family of blocks tells its classes, in the order in which the menus meet them.
namespace tarvik::editor {

std::vector<const BlockType*> flow_blocks();
std::vector<const BlockType*> mouse_blocks();
std::vector<const BlockType*> keyboard_blocks();
std::vector<const BlockType*> input_blocks();
std::vector<const BlockType*> waiting_blocks();
std::vector<const BlockType*> screen_blocks();
std::vector<const BlockType*> tool_blocks();
std::vector<const BlockType*> data_blocks();
std::vector<const BlockType*> file_blocks();
std::vector<const BlockType*> remote_blocks();
std::vector<const BlockType*> document_blocks();
std::vector<const BlockType*> ai_blocks();
std::vector<const BlockType*> message_blocks();
std::vector<const BlockType*> mail_client_blocks();
std::vector<const BlockType*> mail_blocks();

// Those that others must know:
const BlockType& action_block(); // holds other blocks; every scenario begins with one
const BlockType& condition_block();
const BlockType& truthy_block();
const BlockType& falsy_block();
const BlockType& while_block();
const BlockType& for_each_block();
const BlockType& repeat_block();
const BlockType& continue_block();

}
