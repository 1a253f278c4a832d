#pragma once

#include <QString>

class TCustomMaskEdit;

// What was typed of a date in its mask, with the rest taken from today: "15.__.____" is the 15th of this month. A year
// of two digits is one of the hundred around this year, and any other that was begun stays as it is.
QString CompletedDate(QString text);

// A whole date, as our windows, spreadsheets or databases write it, replaces the edit's. The mask would make another
// date of 2012-11-05, and none at all of a word.
void PasteDate(TCustomMaskEdit& edit);
