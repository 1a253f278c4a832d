#pragma once

#include <array>

#include "platform/runtime/text.h"

class TObject;

// Tools of the host's common library. Each does nothing when the library lacks its function. A library that cannot be
// loaded raises a warning.

void ShowSubCodeLookup(const QString& code);
// Opens the look-up of the active control and returns the chosen value; empty when none was chosen.
QString ShowF2Lookup();
using TLookupBuffer = std::array<char16_t, 256>;
void ShowF2LookupToBuffer(TLookupBuffer& buffer);
bool OpenMasterCard(const QString& text);
// Uses the text of the active control when `text` is blank.
bool OpenMasterCardByText(const QString& text);
void ShowSmartGrid(TObject* grid);
void ShowQRCodeBarcode(TObject* form);
