#pragma once

#include "platform/workbook/workbook.h"

// Converts the page breaks, headers and footers of a workbook to plain letters and back, since XLSX limits their number
// and length. Our own files store these letters in custom properties, a piece in each.
inline constexpr QLatin1StringView WholeSetupProperty("SayfaDuzeni");  // followed by the piece's number, from 0

QByteArray EncodeWholeSetup(const Workbook& book);
bool DecodeWholeSetup(const QByteArray& letters, Workbook& book);  // false if `letters` are damaged
