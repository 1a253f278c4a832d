/*
 * Reads and checks the entries for a collection and a contribution. A wrong entry is refused at
 * its own field, so callers receive only values that passed the checks.
 */
#include "module/pension/bulk_criteria.h"

#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/common/payroll_numbers.h"
#include "module/shell/refusal.h"
#include "platform/runtime/number_text.h"

// A date that is incomplete or not set leaves year and month as they are, without a refusal.
void CollectionFields::FillMonthFromDay() const {
    const std::optional<TDateTime> typed = ParseDate(day.Text());
    if (!typed || !IsDateSet(*typed)) return;
    year.SetText(QString::number(YearMonth::Of(*typed).year));
    month.SetText(QString::number(YearMonth::Of(*typed).month));
}

TDateTime CollectionFields::ReadDay() const {
    const std::optional<TDateTime> typed = ParseDate(day.Text());
    if (!typed || !IsDateSet(*typed)) Refuse(day, u"Geçerli bir tarih giriniz."_s);
    // Reading the optional relies on Refuse not returning to this point.
    return *typed;
}

YearMonth CollectionFields::ReadMonth() const {
    if (year.AsInteger() < 0) Refuse(year, u"Tahsilat yılı eksi olamaz."_s);
    if (month.AsInteger() < 0 || month.AsInteger() > 12) Refuse(month, u"Tahsilat ayını 1 ile 12 arasında giriniz."_s);
    return {year.AsInteger(), month.AsInteger()};
}

Contribution ReadContribution(const TZelComboBox& kind, TZelEdit& value) {
    // The comparison gives 1 for ByAmount and 0 for any other index, including -1 when nothing is
    // selected.
    const Contribution typed{ContributionKind(kind.ItemIndex() == ByAmount), value.AsFloat()};
    if (typed.value <= 0) Refuse(value, u"Katkı değeri sıfırdan büyük olmalı."_s);
    if (typed.IsAboveWage()) Refuse(value, u"Katkı oranı en çok 100 olabilir."_s);
    // The scheme's minimum applies only to rates; an amount just has to be above zero.
    if (const double least = PensionScheme().rate; typed.kind == ByRate && typed.value < least)
        Refuse(value, u"Katkı oranı en az %1 olmalı."_s.arg(FloatToText(least)));
    return typed;
}
