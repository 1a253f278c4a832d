/*
 * Shows a month and a year in two edit fields and reads them back, refusing text that is no whole
 * number within the limits.
 */
#include "module/period/entered_month.h"

#include "framework/controls/zel_edit.h"
#include "module/shell/refusal.h"
#include "platform/runtime/number_text.h"

namespace {

int NumberIn(TZelEdit& edit, const QString& name, int least, int most) {
    const std::optional<qint64> number = ParseInt(edit.Text().trimmed());
    // Both limits are allowed values. The refusal has to leave the function, since the return
    // below needs a parsed number.
    if (!number || *number < least || *number > most)
        RefuseQuietly(edit, u"%1, %2 ile %3 arasında olmalıdır."_s.arg(name).arg(least).arg(most));
    return int(*number);
}

}  // namespace

void ShowMonth(const YearMonth& shown, TZelEdit& month, TZelEdit& year) {
    month.SetText(QString::number(shown.month));
    year.SetText(QString::number(shown.year));
}

YearMonth EnteredMonth(TZelEdit& month, TZelEdit& year, int firstYear, int lastYear) {
    // The month is read before the result is built, because the braces would evaluate the year
    // first. When both fields are wrong, the month is refused.
    const int number = NumberIn(month, u"Ay"_s, 1, 12);
    return {NumberIn(year, u"Yıl"_s, firstYear, lastYear), number};
}
