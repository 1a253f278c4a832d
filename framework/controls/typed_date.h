#pragma once

class TCustomMaskEdit;

// A whole date, as our windows, spreadsheets or databases write it, replaces the edit's. The mask would make another
// date of 2012-11-05, and none at all of a word.
void PasteDate(TCustomMaskEdit& edit);
