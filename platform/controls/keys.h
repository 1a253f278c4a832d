#pragma once

#include <QChar>

#include "platform/runtime/event.h"

// Numbers of keys for handlers, messages and scripts. A letter's number is its capital and a digit's number is the
// digit, such as 'S' and '1'.
namespace Key {
enum : quint16 {
    None = 0,
    Back = 8,
    Tab = 9,
    Return = 13,
    Shift = 16,
    Control = 17,
    Alt = 18,
    CapsLock = 20,
    Escape = 27,
    Space = 32,
    PageUp = 33,
    PageDown = 34,
    End = 35,
    Home = 36,
    Left = 37,
    Up = 38,
    Right = 39,
    Down = 40,
    Insert = 45,
    Delete = 46,
    Menu = 93,
    Multiply = 106,
    Add = 107,
    Subtract = 109,
    Decimal = 110,
    Divide = 111,
    F1 = 112,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
};
}

enum class TMouseButton { Left, Right, Middle };

// The keys and mouse buttons that are held down during an event.
struct TShiftState {
    bool shift = false;
    bool ctrl = false;
    bool alt = false;
    bool left = false;
    bool right = false;
    bool middle = false;
    bool twice = false;  // the second press of a double click

    bool HasNoModifiers() const { return !shift && !ctrl && !alt; }
};

// A handler sets the key to 0 to keep it from everyone else.
using TKeyEvent = Event<TObject*, quint16&, TShiftState>;
using TKeyPressEvent = Event<TObject*, QChar&>;
using TMouseEvent = Event<TObject*, TMouseButton, TShiftState, int, int>;
using TMouseMoveEvent = Event<TObject*, TShiftState, int, int>;

TShiftState CurrentShiftState();
