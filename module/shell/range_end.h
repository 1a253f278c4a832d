#pragma once

class TCustomEdit;

// When the beginning of a range is left, its end takes over what the user has entered there. Who only comes past it, as
// he does after each report, keeps the range that he chose, and so does one that a template brought.
void FillRangeEnd(TCustomEdit& first, TCustomEdit& last);
