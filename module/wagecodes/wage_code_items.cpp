/*
 * Copies the default items into a new wage code, carries a changed item over to the payroll lines
 * of the employees with that code, and counts the employees whose lines would be lost with an
 * item. An item is identified by its kind and number, and the lines are found by company, month,
 * employee and that key. The functions that write begin no transaction themselves, so the caller
 * has to enclose them in one and undo it when they throw.
 */
#include "module/wagecodes/wage_code_items.h"

#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/grossed_nets.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/wage_rounding.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/wagecodes/wage_codes.h"
#include "platform/runtime/string_list.h"

namespace {

// Opens the employee-months with this wage code, each with the exit date from the card.
void SicilAy_Tanimlama(TXQuery& sicilAy, const WageCodeMonth& month, const QString& code) {
    // The month's filter names its columns without a prefix, so it is applied inside the inner
    // select. Next to SICIL, which also has ISYERI, such a name would be ambiguous.
    sicilAy.RecSQL(
        Sql(u"select M.*, S.CIKISTAR from (select * from sicilay where %1) M, SICIL S where S.ISYERI = M.ISYERI and "
            "S.SICILNO = M.SICILNO and %2 order by M.SICILNO",
            Raw(month.FilterOf(code)), WorksIn(u"M"_s, month)));
}

// Moves the query to the employee's line, or begins a new one.
void FindLine(TXQuery& puantaj, const WageCodeMonth& month, const QString& sicilNo, ItemKey item) {
    if (puantaj.RecSQL(Sql(u"Select * from puantaj Where %1 AND SICILNO = %2 AND %3", Raw(month.Filter()), sicilNo,
                           item.Condition())))
        return;
    // No line was found, so a new one gets its complete key here. It isn't stored until the caller
    // posts it.
    puantaj.Insert();
    const auto set = [&puantaj](QStringView column, const QString& value) {
        puantaj.FieldByName(column)->SetAsString(value);
    };
    set(u"ISYERI", CurrentCompany());
    set(u"SICILNO", sicilNo);
    set(u"YIL", QString::number(month.year));
    set(u"AY", QString::number(month.month));
    set(u"AYICI", u"0"_s);
    set(u"TIP", QString::number(item.kind));
    set(u"SIRA_NO", QString::number(item.number));
}

}  // namespace

void AddDefaultItems(const TDataSet& Sirket, const QString& HesapKodu) {
    const WageCodeMonth month(Sirket);
    const TBasisClass& session = Session();
    // Selects the items of the default code whose kind and number the new code lacks. If the
    // default has items 1 and 2 of a kind and the new code has 1, only 2 is copied. For the
    // default code itself nothing is missing.
    const QString missing =
        Sql(u" Where %1 and not exists (Select D.TIP From HESAPDET D Where D.ISYERI = HESAPDET.ISYERI and D.YIL = "
            "HESAPDET.YIL and D.AY = HESAPDET.AY and D.AYICI = HESAPDET.AYICI and D.TIP = HESAPDET.TIP and D.SIRA_NO = "
            "HESAPDET.SIRA_NO and D.HESAPKODU = %2)",
            Raw(month.FilterOf(Text(Sirket, u"DEFHESAP"))), HesapKodu);
    TXQuery query(nullptr);
    if (!query.RecSQL(u"Select TIP From HESAPDET"_s + missing)) return;
    // Without the right to insert, the function returns and the new code stays without the default
    // items.
    if (!CheckProgramRight(session.Zelvar_Modul(), session.Zelvar_Program(), ChangeKind::Insert, true, month.year,
                           month.month))
        return;
    // Copies the items completely: without its formula, its day rule or its steps by years of service, the same item
    // would pay another amount.
    query.Execute(CopyUnderCodeSql(HesapKodu, u"HESAPDET"_s, missing));
    // Steps left under this code are removed first, so that they don't mix with the copied ones.
    query.Execute(u"Delete From HESAPCALSURE Where "_s + month.FilterOf(HesapKodu));
    query.Execute(
        CopyUnderCodeSql(HesapKodu, u"HESAPCALSURE"_s, u" Where "_s + month.FilterOf(Text(Sirket, u"DEFHESAP"))));
    CopyLeaveAndSeverance(month.company, Text(Sirket, u"DEFHESAP"), month.company, HesapKodu);
}

void ApplyItemToLines(const TDataSet& HesapDet, const TDataSet& Hesap, const TDataSet& Sirket,
                      const QString& PreviousCarpan, const std::function<void(const QString& SicilNo)>& Progress) {
    const UnchangedPayroll unchanged;
    const WageCodeMonth month(Sirket);
    TXQuery sicilAy(nullptr);
    TXQuery puantaj(nullptr);
    puantaj.TableName = u"PUANTAJ"_s;
    // The same seven columns that FindLine fills in a new line.
    puantaj.MasterFields()->Append({u"ISYERI"_s, u"YIL"_s, u"AY"_s, u"AYICI"_s, u"SICILNO"_s, u"TIP"_s, u"SIRA_NO"_s});
    puantaj.AfterInsertOpr = aiNone;
    puantaj.AfterUpdateOpr = auNone;

    const ItemKey item = ItemKey::OfRow(HesapDet);
    const bool isExemption = item.kind == Exemption;
    const QString carpan = Text(HesapDet, u"CARPAN");
    // True when the item was paid by a typed value before and still is.
    const bool keepsTyped = PaysByValue(PreviousCarpan) && PaysByValue(carpan);
    // Values that don't stand for days, such as overtime, aren't converted, so their unit counts as unchanged.
    const QString unitBefore = Letter(HesapDet, u"SSK_GUN", 'H') == 'H' ? carpan : PreviousCarpan;
    const bool isDueOnce = !isExemption && IsFixedItem(HesapDet);
    SicilAy_Tanimlama(sicilAy, month, Text(Hesap, u"HESAPKODU"));
    for (; !sicilAy.Eof(); sicilAy.Next()) {
        const QString sicilNo = Text(sicilAy, u"SICILNO");
        Progress(sicilNo);
        FindLine(puantaj, month, sicilNo, item);
        const EmployeeMonth employee = EmployeeMonth::OfRow(sicilAy);
        if (isDueOnce && IsPaidEarlierInMonth(employee, item)) continue;
        const LineAmounts before = LineAmounts::OfRow(puantaj);
        // Such a line has an amount but no value, for example DEGER 0 and TUTAR 500. The amount
        // can't be derived from the value, so the line is left alone. A line with nothing in it
        // goes on and is calculated.
        if (keepsTyped && before.deger == 0 && before != LineAmounts()) continue;
        const char wageKind = Letter(sicilAy, u"UCRET_NEVI");
        // The wage kind is the same on both sides, so only the change of unit can convert the
        // value.
        const double value =
            ConvertValue(before.deger, {unitBefore, wageKind}, {carpan, wageKind}, GetDailyHours(Hesap, Sirket));
        // An exemption takes its amount straight from the item and skips the calculation below.
        // Other kinds start from the amount that the line had.
        LineAmounts made{value, isExemption ? Amount(HesapDet, u"GV_MUAF") : before.tutar};
        if (!isExemption)
            made = CalculateAmountsOfLine({HesapDet, sicilAy, sicilAy, Hesap, Sirket}, made, Wage::Gross, false);
        const RecalculatedLine line = KeepNetIfUnchanged(HesapDet, before, made, LineChange::Item);
        puantaj.FieldByName(u"DEGER")->SetAsFloat(line.amounts.deger);
        puantaj.FieldByName(u"TUTAR")->SetAsFloat(line.amounts.tutar);
        puantaj.FieldByName(u"NETI")->SetAsFloat(line.amounts.neti);
        try {
            // The line is stored before the steps that follow, since GrossedNets is given only the
            // key of the item and not its amounts.
            puantaj.Post();
            if (FollowsFromWage(HesapDet)) SettleWageRounding(employee);
            if (!line.lacksGross) continue;
            GrossedNets nets(employee);
            nets.AddLineWithoutGross(item);
            nets.GrossUp(sicilAy);
        } catch (const Exception& error) {
            // An error while storing or settling gets a type of its own, by which KalemAfterPost
            // recognises it, and ends the loop. Errors from the calculation above lie outside this
            // block and keep their type.
            throw ELineNotStored(error.Message());
        }
    }
}

int CountEmployeesWithLines(const WageCodeMonth& Month, const QString& HesapKodu, const TDataSet& HesapDet) {
    TXQuery query(nullptr);
    // Counts each employee-month once. A line whose value and amount are both 0 doesn't count, so
    // deleting an item that has only such lines asks no question.
    query.RecSQL(
        Sql(u"Select Count(*) From SICILAY Where %1 and exists (Select P.TIP From PUANTAJ P Where P.ISYERI = "
            "SICILAY.ISYERI and P.SICILNO = SICILAY.SICILNO and P.YIL = SICILAY.YIL and P.AY = SICILAY.AY and P.AYICI "
            "= SICILAY.AYICI and (P.DEGER <> 0 or P.TUTAR <> 0) and %2)",
            Raw(Month.FilterOf(HesapKodu)), ItemKey::OfRow(HesapDet).Condition(u"P")));
    return int(query.Field(0)->AsInteger());
}
