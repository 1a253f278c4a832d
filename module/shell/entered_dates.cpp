#include "module/shell/entered_dates.h"

#include "framework/controls/zel_edit.h"
#include "module/shell/refusal.h"
#include "platform/controls/mask_edit.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/number_text.h"

namespace {

int ReadNumberBetween(TZelEdit& edit, const QString& name, int least, int most) {
    const std::optional<qint64> number = ParseInt(edit.Text().trimmed());
    if (!number || *number < least || *number > most)
        RefuseQuietly(edit, u"%1, %2 ile %3 arasında olmalıdır."_s.arg(name).arg(least).arg(most));
    return int(*number);
}

}  // namespace

TDateTime EnteredDate(TCustomMaskEdit& edit) {
    const std::optional<TDateTime> date = ParseDate(edit.Text());
    if (!date) RefuseQuietly(edit, u"Geçerli bir tarih girilmeli."_s);
    return *date;
}

TDateTime DateOrToday(TCustomMaskEdit& edit) {
    if (const std::optional<TDateTime> date = ParseDate(edit.Text())) return *date;
    edit.SetText(DateToText(Today()));
    return Today();
}

void ShowMonth(const YearMonth& shown, TZelEdit& month, TZelEdit& year) {
    month.SetText(QString::number(shown.month));
    year.SetText(QString::number(shown.year));
}

YearMonth EnteredMonth(TZelEdit& month, TZelEdit& year, int firstYear, int lastYear) {
    const int number = ReadNumberBetween(month, u"Ay"_s, 1, 12);
    return {ReadNumberBetween(year, u"Yıl"_s, firstYear, lastYear), number};
}
