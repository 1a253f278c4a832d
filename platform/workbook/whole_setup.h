#pragma once

#include "platform/workbook/workbook.h"

// The page breaks, headers and footers of a book as plain letters, beyond the limits that XLSX sets to them. Our own
// files keep these in their custom properties, a piece in each.
inline constexpr QLatin1StringView WholeSetupProperty("SayfaDuzeni");  // and the number of the piece, from 0

QByteArray EncodeWholeSetup(const Workbook& book);
bool DecodeWholeSetup(const QByteArray& letters, Workbook& book);  // false when they are damaged
