#pragma once

#include <QByteArray>

#include "platform/runtime/text.h"

// Starts a program and writes to its standard input, which is then closed: unlike an argument, nobody else on the
// machine can read that. The program isn't waited for and outlives this one. False when it can't be started.
bool StartWithInput(const QString& program, const QByteArray& input);
