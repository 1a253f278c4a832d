/*
 * Copies a range's beginning to its end, then clears Modified so that the next call keeps a filled
 * end.
 */
#include "module/shell/range_end.h"

#include "platform/controls/edit.h"

void FillRangeEnd(TCustomEdit& first, TCustomEdit& last) {
    if (first.Modified() || last.Text().isEmpty()) last.SetText(first.Text());
    first.SetModified(false);
}
