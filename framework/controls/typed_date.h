#pragma once

#include <QString>

class TCustomMaskEdit;

// Completes a partly typed date from today's: "15.__.____" becomes the 15th of this month. A two-digit year becomes one
// of the hundred years around this one. Any other incomplete year stays as it is.
QString CompletedDate(QString text);

// Pastes a whole date, as our windows, spreadsheets or databases write it, in place of the edit's date. The mask alone
// would turn 2012-11-05 into another date.
void PasteDate(TCustomMaskEdit& edit);
