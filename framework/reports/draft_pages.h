#pragma once

#include "platform/runtime/text.h"

class TBasisRaporForm;

// The report as a dot-matrix printer takes it, page by page: lines of fixed pitch with the printer's codes. The form
// has been laid out by RapFormat_Draft.
QStringList DraftPages(const TBasisRaporForm& report);
