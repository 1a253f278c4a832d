/*
 * Widens the restrictions of a selection so that employees who have left are found too. One
 * function loosens restrictions that are already set, the other fills a slot with an exit date.
 */
#include "module/selection/leavers.h"

#include "module/selection/zuvu_on_sorgu_form.h"

void IncludeLeavers(ReportSelection& selection) {
    for (int i = 0; i < ReportSelection::RestrictionCount; ++i) {
        const int field = selection.GetSelectInfo(i);
        if (field == ReportSelection::NoField || !SameName(selection.ColumnOf(field), u"YIL")) continue;
        // The flag is false for a negated restriction, so only "YIL is not 0" goes on, and it
        // becomes "YIL is at least 0".
        if (selection.GetSelectInfoNot(i) || selection.GetSelectInfoDetail(i) != u"0") continue;
        // The restriction is changed and not removed, since the form's list has a line for it.
        selection.SetSelectTypeInfo(i, IsAtLeast);
        selection.SetSelectInfoNot(i, true);
    }
}

void IncludeLeaversSinceLastYear(TZuvuOnSorguForm& form, int exitDateField, YearMonth month) {
    constexpr int exitDateText = 594;
    // Replaces whatever slot 0 held. Any month of 2024 gives 1 January 2023.
    form.Rapor_bazinda_kisitlar[0] = {.SahaNo = quint8(exitDateField),
                                      .KisitTuru = IsAtLeast,
                                      .Deger = Sql(u"%1", SqlDate(YearMonth{month.year - 1, 1}.FirstDay())),
                                      .VeVeya = true,
                                      .Ise = true,
                                      .MetinNo = exitDateText};
}
