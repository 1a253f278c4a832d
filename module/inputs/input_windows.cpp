/*
 * Supplies what several input windows have in common: SQL conditions for the items of the current
 * month, checks that refuse an item at its edit, the selection of employees as SQL text, and small
 * settings for controls. The item functions share one condition on the definitions, so look-ups
 * and checks agree on which items exist. The month is asked for anew at each call and isn't kept
 * here.
 */
#include "module/inputs/input_windows.h"

#include "framework/controls/db_number.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/common/payroll_session.h"
#include "framework/data/sql.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/selection/zuvu_on_sorgu_form_ek2.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

namespace {

// Further conditions are joined as SQL text, not as values. Kind 2 with SSK_GUN = 'H' gives the
// month's condition followed by AND TIP = 2 AND SSK_GUN = 'H'. An empty text adds nothing, not
// even the AND.
Raw DefinitionsCondition(int tip, const QString& moreConditions) {
    return {Sql(u"%1 AND TIP = %2", CompanyMonth::Current().Condition(), tip) +
            (moreConditions.isEmpty() ? moreConditions : u" AND "_s + moreConditions)};
}

}  // namespace

const TDataSet& CurrentSirket() { return *MirMainForm->xqPerGenel; }
bool UsesProjects() { return Session().Proje_Uygulamasi() == u'E'; }

QString SelectedEmployeesSql(TZuvuOnSorguFormEk2& form) {
    form.RaporBtn1Click(&form);
    // This query isn't opened. It only carries the statement while the form adds the clerk's
    // selection to it, and its text is returned.
    TXQuery employees(nullptr);
    const CompanyMonth month = CompanyMonth::Current();
    employees.SQL()->SetText(
        Sql(u"Select sicilno from sicilayotr Where isyeri=%1 and %2", month.company, WorksIn(u"sicilayotr"_s, month)));
    form.SetWhereClause_NoSheet(employees);
    return employees.SQL()->Text();
}

QString ItemsOfMonthCondition(int tip, const QString& definitionCondition) {
    return Sql(u" tip = %1 and sira_no in (select sira_no from hesapdet where %2)", tip,
               DefinitionsCondition(tip, definitionCondition));
}

bool IsItemOfMonth(ItemKey item, const QString& definitionCondition) {
    return HasRow(Sql(u"SELECT TIP FROM HESAPDET WHERE %1 AND %2", DefinitionsCondition(item.kind, definitionCondition),
                      item.Condition()));
}

void DemandItemOfMonth(TZelEdit& number, ItemKey item) {
    if (!IsItemOfMonth(item))
        RefuseQuietly(number,
                      u"%1 bu ay tanımlı değil. Başka bir numara giriniz ya da kalemi 21 numaralı programda "
                      "tanımlayınız."_s.arg(ShortCaption(item)));
}

void DemandItemOfClosedLeave(TZelEdit& number, ItemKey item) {
    // Also refuses an item that isn't defined this month at all, since the lookup then finds no
    // row either.
    if (!IsItemOfMonth(item, WithoutPremiumDaysCondition))
        RefuseQuietly(number, u"%1 seçilemez: 21 numaralı programda \"SGK Günü\" alanı \"H - Hiçbiri\" olmalı."_s.arg(
                                  ShortCaption(item)));
}

void Enable(std::initializer_list<TControl*> controls, bool enabled) {
    for (TControl* control : controls) control->SetEnabled(enabled);
}

void SetCurrencyDecimals(TDBNumber& amount, bool isForeign) {
    // The type has to be set first, because the next line uses it to look up the number of
    // decimals.
    amount.ZDSType = isForeign ? zdstDovTutar : zdstTutar;
    amount.Decimal = quint8(PayrollSession().ZDSVal[amount.ZDSType]);
}

void PresetDate(TZelMaskEdit& edit, TDateTime date) {
    edit.SetEditMask(BuildDateEditMask());
    edit.SetText(DateToText(date));
}

TDateTime DateIn(const QString& text) {
    // Text that can't be parsed becomes 0, and so does a parsed date that doesn't count as set.
    // Callers have one value to test.
    const TDateTime date = ParseDate(text.trimmed()).value_or(0);
    return IsDateSet(date) ? date : 0;
}
