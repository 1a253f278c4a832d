#pragma once

#include "platform/runtime/text.h"

class TCheckListBox;

// The two forms in which the ticks of a list are kept.

qint32 GetCheckListBits(TCheckListBox& list);  // of its first 32 items
// Ticks those that the text names and no others. An empty text changes nothing.
void SetCheckListByCommaText(TCheckListBox& list, const QString& text);
