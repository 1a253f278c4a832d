#pragma once

#include "platform/controls/keys.h"

class QKeyEvent;

quint16 KeyNumberOf(const QKeyEvent& event);
TShiftState HeldIn(const QKeyEvent& event);
