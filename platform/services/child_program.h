#pragma once

#include <QByteArray>

#include "platform/runtime/text.h"

// Starts a program, writes `input` to its standard input and closes that. Unlike arguments, other users of the machine
// can't read the input. Doesn't wait for the program, which may outlive this one. Returns false when it can't be
// started.
bool StartWithInput(const QString& program, const QByteArray& input);
