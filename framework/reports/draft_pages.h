#pragma once

#include "platform/runtime/text.h"

class TBasisRaporForm;

// Returns the pages of a report as a dot-matrix printer expects them: lines in fixed pitch with the printer's control
// codes. Call RapFormat_Draft of the form first.
QStringList DraftPages(const TBasisRaporForm& report);
