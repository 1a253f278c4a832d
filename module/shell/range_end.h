#pragma once

class TCustomEdit;

// Called when the beginning of a range is left: copies it to the end if the user has changed it or the end is empty. So
// a range stays when the user only passes the field, as after each report, or when a template brought it.
void FillRangeEnd(TCustomEdit& first, TCustomEdit& last);
