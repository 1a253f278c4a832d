#pragma once

#include "platform/runtime/text.h"

class TCheckListBox;

// The ticks of a check list, as bits and as a comma-separated text.

qint32 GetCheckListBits(TCheckListBox& list);  // a bit for each of the first 32 items
// Ticks the items that the text names and unticks the others. An empty text changes nothing.
void SetCheckListByCommaText(TCheckListBox& list, const QString& text);
