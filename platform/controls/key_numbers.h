#pragma once

#include "platform/controls/keys.h"

class QKeyEvent;

quint16 KeyNumberOf(const QKeyEvent& event);
TShiftState ShiftStateOf(const QKeyEvent& event);
// Whether the keyboard has the Turkish F layout. The last F or G that was pressed shows it.
bool IsTurkishFKeyboard();
