#pragma once

#include "platform/controls/keys.h"

class QKeyEvent;

quint16 KeyNumberOf(const QKeyEvent& event);
TShiftState ShiftStateOf(const QKeyEvent& event);
// As the last F or G that was pressed has shown.
bool IsTurkishFKeyboard();
