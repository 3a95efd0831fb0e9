#include "editor/ui/widgets/keyboard_widget.h"

#include "editor/ui/support/guarded.h"

#include <QToolButton>

#include <vector>

namespace tarvik::editor {

using enum BaseKey;

namespace {

constexpr int SIZE = 44, GAP = 4; // of a key of the width 1

struct Key
{
    Key(BaseKey key, double width = 1, double height = 1) : key(key), width(width), height(height) {}

    BaseKey key;
    double width, height;
};

// Keys side by side.
struct Row
{
    double x, y;
    std::vector<Key> keys;
};

constexpr double BLOCK = 15.25, PAD = 18.5; // where the blocks beside the letters begin

// clang-format off
const Row ROWS[]{
    {0, 0, {ESCAPE}}, {2, 0, {F1, F2, F3, F4}}, {6.5, 0, {F5, F6, F7, F8}}, {11, 0, {F9, F10, F11, F12}},
    {0, 1.25, {GRAVE, KEY_1, KEY_2, KEY_3, KEY_4, KEY_5, KEY_6, KEY_7, KEY_8, KEY_9, KEY_0, MINUS, EQUAL, {BACKSPACE, 2}}},
    {0, 2.25, {{TAB, 1.5}, KEY_Q, KEY_W, KEY_E, KEY_R, KEY_T, KEY_Y, KEY_U, KEY_I, KEY_O, KEY_P,
               LEFT_SQUARE_BRACKET, RIGHT_SQUARE_BRACKET, {BACKSLASH, 1.5}}},
    {0, 3.25, {{CAPS_LOCK, 1.75}, KEY_A, KEY_S, KEY_D, KEY_F, KEY_G, KEY_H, KEY_J, KEY_K, KEY_L, SEMICOLON, APOSTROPHE, {ENTER, 2.25}}},
    {0, 4.25, {{LEFT_SHIFT, 2.25}, KEY_Z, KEY_X, KEY_C, KEY_V, KEY_B, KEY_N, KEY_M, COMMA, PERIOD, SLASH, {RIGHT_SHIFT, 2.75}}},
    {0, 5.25, {{LEFT_CONTROL, 1.25}, {LEFT_WINDOW, 1.25}, {LEFT_ALT, 1.25}, {SPACE, 6.25},
               {RIGHT_ALT, 1.25}, {RIGHT_WINDOW, 1.25}, {MENU, 1.25}, {RIGHT_CONTROL, 1.25}}},
    {BLOCK, 1.25, {INSERT, HOME, PAGE_UP}},
    {BLOCK, 2.25, {DELETE, END, PAGE_DOWN}},
    {BLOCK + 1, 4.25, {UP_ARROW}},
    {BLOCK, 5.25, {LEFT_ARROW, DOWN_ARROW, RIGHT_ARROW}},
    {PAD, 1.25, {NUM_LOCK, NUMPAD_DIVIDE, NUMPAD_ASTERISK, NUMPAD_MINUS}},
    {PAD, 2.25, {NUMPAD_7, NUMPAD_8, NUMPAD_9, {NUMPAD_PLUS, 1, 2}}},
    {PAD, 3.25, {NUMPAD_4, NUMPAD_5, NUMPAD_6}},
    {PAD, 4.25, {NUMPAD_1, NUMPAD_2, NUMPAD_3, {NUMPAD_ENTER, 1, 2}}},
    {PAD, 5.25, {{NUMPAD_0, 2}, NUMPAD_DECIMAL}},
};
// clang-format on

QString in_lines(const std::string& text)
{
    return QString::fromStdString(text).replace(' ', '\n').replace("Lock", "\nLock");
}

QRect place(double x, double y, const Key& key)
{
    return QRectF(x * SIZE, y * SIZE, key.width * SIZE - GAP, key.height * SIZE - GAP).toRect();
}

}

KeyboardWidget::KeyboardWidget(QWidget* parent) : QWidget(parent)
{
    setStyleSheet(
        "QToolButton { font-size: 11px; }"
        "QToolButton:checked { background: palette(highlight); color: palette(highlighted-text); }");
    QRect whole;
    for (const Row& row : ROWS) {
        double x = row.x;
        for (const Key& key : row.keys) {
            auto* button = buttons_[key.key] = new QToolButton(this);
            button->setText(in_lines(get_key_text(key.key, true)));
            button->setCheckable(true);
            button->setGeometry(place(x, row.y, key));
            whole |= button->geometry();
            x += key.width;
            on(button, &QToolButton::toggled, this,
               [this, key = key.key](bool is_picked) { pick(key, is_picked); });
        }
    }
    setFixedSize(whole.size());
}

std::optional<KeyChain> KeyboardWidget::current_key() const
{
    std::vector<BaseKey> keys;
    for (const auto& [group, key] : picked_)
        keys.push_back(key);
    return join_key_combination(keys);
}

void KeyboardWidget::set_current_key(const std::optional<KeyChain>& keys)
{
    while (!picked_.empty())
        buttons_.at(picked_.begin()->second)->setChecked(false);
    if (keys)
        for (BaseKey key : *keys)
            buttons_.at(key)->setChecked(true);
}

void KeyboardWidget::pick(BaseKey key, bool is_picked)
{
    const KeyGroup group = key_group(key);
    if (is_picked) {
        if (auto other = picked_.find(group); other != picked_.end())
            buttons_.at(other->second)->setChecked(false);
        picked_[group] = key;
    } else
        picked_.erase(group);
    Q_EMIT changed();
}

}

#include "moc_keyboard_widget.cpp"
