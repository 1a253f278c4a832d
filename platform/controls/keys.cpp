/*
 * Translates Qt's key events into the numbers of Key, and modifiers and mouse buttons into a
 * TShiftState. KeyNumberOf tries the table first, then function keys, the keypad and plain
 * characters. It also notes the keyboard layout in passing, so IsTurkishFKeyboard knows only about
 * events that went through KeyNumberOf and answers false before that.
 */
#include "platform/controls/keys.h"

#include <QGuiApplication>
#include <QKeyEvent>

#include "platform/controls/key_numbers.h"

namespace {

TShiftState BuildShiftState(Qt::KeyboardModifiers keys, Qt::MouseButtons buttons) {
    return {.shift = bool(keys & Qt::ShiftModifier),
            .ctrl = bool(keys & Qt::ControlModifier),
            .alt = bool(keys & Qt::AltModifier),
            .left = bool(buttons & Qt::LeftButton),
            .right = bool(buttons & Qt::RightButton),
            .middle = bool(buttons & Qt::MiddleButton)};
}

struct KeyNumber {
    int qtKey;
    quint16 number;
};
// Qt reports Shift+Tab as Key_Backtab. It becomes Tab here, and handlers tell the direction by
// `shift`. Both Enter keys become Return.
constexpr KeyNumber Numbers[] = {
    {Qt::Key_Backspace, Key::Back},  {Qt::Key_Tab, Key::Tab},       {Qt::Key_Backtab, Key::Tab},
    {Qt::Key_Return, Key::Return},   {Qt::Key_Enter, Key::Return},  {Qt::Key_Shift, Key::Shift},
    {Qt::Key_Control, Key::Control}, {Qt::Key_Alt, Key::Alt},       {Qt::Key_CapsLock, Key::CapsLock},
    {Qt::Key_Escape, Key::Escape},   {Qt::Key_PageUp, Key::PageUp}, {Qt::Key_PageDown, Key::PageDown},
    {Qt::Key_End, Key::End},         {Qt::Key_Home, Key::Home},     {Qt::Key_Left, Key::Left},
    {Qt::Key_Up, Key::Up},           {Qt::Key_Right, Key::Right},   {Qt::Key_Down, Key::Down},
    {Qt::Key_Insert, Key::Insert},   {Qt::Key_Delete, Key::Delete}, {Qt::Key_Menu, Key::Menu},
};

bool isTurkishF = false;

// The Turkish F keyboard has its F and G where others have Q and W.
void DetectKeyboardLayout(const QKeyEvent& event) {
    constexpr quint32 keyQ = 24;
    constexpr quint32 keyW = 25;
    if (event.nativeScanCode() == 0) return;  // sent by code, not by a keyboard
    // An F from any other key clears the flag again, so a change of layout is noticed at the next
    // F or G.
    if (event.key() == Qt::Key_F) isTurkishF = event.nativeScanCode() == keyQ;
    if (event.key() == Qt::Key_G) isTurkishF = event.nativeScanCode() == keyW;
}

}  // namespace

bool IsTurkishFKeyboard() { return isTurkishF; }

quint16 KeyNumberOf(const QKeyEvent& event) {
    DetectKeyboardLayout(event);
    const int key = event.key();
    for (const KeyNumber& known : Numbers)
        if (known.qtKey == key) return known.number;
    // F5 gives 112 + 4 = 116. F13 to F24 continue up to 135, without names in Key.
    if (key >= Qt::Key_F1 && key <= Qt::Key_F24) return quint16(Key::F1 + key - Qt::Key_F1);
    // Must come before the plain digits: 5 on the keypad gives 96 + 5 = 101, but 53 in the top
    // row.
    if (event.modifiers() & Qt::KeypadModifier) {
        if (key >= Qt::Key_0 && key <= Qt::Key_9) return quint16(96 + key - Qt::Key_0);
        if (key == Qt::Key_Asterisk) return Key::Multiply;
        if (key == Qt::Key_Plus) return Key::Add;
        if (key == Qt::Key_Minus) return Key::Subtract;
        if (key == Qt::Key_Period || key == Qt::Key_Comma) return Key::Decimal;
        if (key == Qt::Key_Slash) return Key::Divide;
    }
    // The number of a letter, a digit or the blank is its character. Other characters get no number, since their keys
    // depend on the keyboard.
    if (key == Qt::Key_Space || (key >= Qt::Key_0 && key <= Qt::Key_9) || (key >= Qt::Key_A && key <= Qt::Key_Z))
        return quint16(key);
    return Key::None;
}

// Reports no mouse buttons, even if one is held, since a key event doesn't carry them.
TShiftState ShiftStateOf(const QKeyEvent& event) { return BuildShiftState(event.modifiers(), Qt::NoButton); }
TShiftState CurrentShiftState() {
    return BuildShiftState(QGuiApplication::keyboardModifiers(), QGuiApplication::mouseButtons());
}
