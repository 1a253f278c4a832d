#pragma once

#include "platform/controls/application.h"

// Shows a message with two buttons: one closes it, the other shows the details, which only a helper needs.
void ShowDetailsBox(const QString& text, const QString& details, TApplication::TMessageKind kind);
