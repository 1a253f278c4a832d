#pragma once

#include <array>

#include "platform/runtime/text.h"

class TObject;

// Tools of the host's common library. Each does nothing when the library is without it; a library that cannot be loaded
// raises a warning.

void ShowSubCodeLookup(const QString& code);
// The value that the user chose for the control he is in; empty for none.
QString ShowF2Lookup();
using TLookupBuffer = std::array<char16_t, 256>;
void ShowF2LookupToBuffer(TLookupBuffer& buffer);
bool OpenMasterCard(const QString& text);
// Of the active control's text when the given one is blank.
bool OpenMasterCardByText(const QString& text);
void ShowSmartGrid(TObject* grid);
void ShowQRCodeBarcode(TObject* form);
