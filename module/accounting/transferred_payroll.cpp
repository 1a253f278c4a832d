/*
 * Loads a company's payroll month into maps keyed by employee, then assembles one employee at a
 * time from them. The constructor runs the bulk queries. A caller then runs the SELECT from
 * EmployeesSql and passes each row to Employee, which joins the maps with the calculated month
 * results. Items and debts come from the transferred month, but projects and attendance from the
 * current one, which differs when a difference is transferred. The items and attendance of an
 * employee are spans, not copies, so this object must outlive them.
 */
#include "module/accounting/transferred_payroll.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/company_parameters.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/common/wage_conversion.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/engine/incentives/k5510m80.h"

namespace {

// The maps are filled and searched with this same key, so that numbers from different queries
// match.
QString EmployeeKey(const TDataSet& row) { return DatabaseKey(Text(row, u"SICILNO")); }

// Returns the account from the column of the employee's card that is named in the setting.
QString AccountInConfiguredColumn(const char* setting, const TDataSet& row) {
    const QString column = MirvalenFlag(setting) ? MirvalenText(setting).trimmed() : QString();
    // An unset setting and a column that the row lacks both give an empty account, not an error.
    const TField* field = column.isEmpty() ? nullptr : row.FindField(column);
    return field ? field->AsString().trimmed() : QString();
}

}  // namespace

// Keeps only a reference to the options, so they must outlive this object. The members depend on
// each other in their declared order: the month falls back on the current one, and the results are
// opened for that month.
TransferredPayroll::TransferredPayroll(const QString& company, const TransferOptions& options)
    : options_(options),
      current_(CompanyMonth::Current(company)),
      month_{options.difference.value_or(current_), company},
      results_(month_, options.difference.has_value()) {
    if (!options.difference && options.includesMinimumWageSupport)
        support_ = CalculateMinimumWageSupport(results_.Parameters(), current_.year, current_.month, true);
    // The items must be read before the attendance, which is reduced by the days they have paid.
    ReadItems();
    ReadAttendance();
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SICILNO, PROJEKODU FROM SICILAY WHERE %1 AND PROJEKODU IS NOT NULL", current_.Condition())))
        projects_[EmployeeKey(row)] = Text(row, u"PROJEKODU").trimmed();
    // An employee's debt from the previous month is deducted in the first part of the month, and never from a
    // difference.
    if (options.difference) return;
    // A month without closed parts is stored as part 0, a divided one starts at part 1. With two
    // closed parts, for example, the debt is looked up in part 1, so a transfer of the current
    // part alone doesn't deduct it again.
    const int firstPart = Count(Sirket(), u"KACAYICI") == 0 ? 0 : 1;
    for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO, TERSBAKIYE FROM SICILAY M WHERE %1 AND M.AYICI = %2 AND "
                                       "TERSBAKIYE <> 0",
                                       PartsCondition(u"M"), firstPart)))
        carriedDebts_[EmployeeKey(row)] = Amount(row, u"TERSBAKIYE");
}

Raw TransferredPayroll::PartsCondition(QStringView table) const {
    return options_.currentPartOnly ? month_.Condition(table) : month_.ConditionOfAllParts(table);
}

// The parts of a difference payroll are the earlier, settled differences and the current one. They all belong to the
// same employee month.
void TransferredPayroll::ReadItems() {
    // Parts are summed into one row per item. Items of type 3 are always read, those of lower
    // types only if the wage code marks them as cash. The wage code's definition is taken from the
    // same part as the item, but from part 0 for a difference, whose AYICI counts differences
    // instead.
    for (const TXQuery& row : Rows(Sql(
             u"SELECT P.SICILNO, P.TIP, P.SIRA_NO, SUM(P.TUTAR) TUTAR, SUM(P.DEGER) DEGER, MAX(D.IYEDEK5) AVANS, "
             "SUM(CASE WHEN D.SSK_GUN = 'H' THEN P.NETI ELSE 0 END) NETI FROM %1 P JOIN SICILAY M ON M.ISYERI = "
             "P.ISYERI AND M.SICILNO = P.SICILNO AND M.YIL = P.YIL AND M.AY = P.AY AND M.AYICI = %3 JOIN "
             "HESAPDET D ON D.ISYERI = M.ISYERI AND D.HESAPKODU = M.HESAPKODU AND D.YIL = M.YIL AND D.AY = M.AY AND "
             "D.AYICI = M.AYICI AND D.TIP = P.TIP AND D.SIRA_NO = P.SIRA_NO JOIN KYKM_AD K ON K.TIP = P.TIP AND "
             "K.SIRA_NO = P.SIRA_NO WHERE %2 AND P.TUTAR <> 0 AND (P.TIP = 3 OR (P.TIP < 3 AND D.NAKDI = 'E')) "
             "GROUP BY P.SICILNO, P.TIP, P.SIRA_NO ORDER BY P.SICILNO, P.TIP, P.SIRA_NO",
             Raw(options_.difference ? u"FPUANTAJ"_s : u"PUANTAJ"_s), PartsCondition(u"P"),
             Raw(options_.difference ? u"0"_s : u"P.AYICI"_s))))
        items_[EmployeeKey(row)].push_back({ItemKey::OfRow(row), Amount(row, u"TUTAR"), Amount(row, u"DEGER"),
                                            Amount(row, u"NETI"), Count(row, u"AVANS")});
}

// Reads the current month's attendance even for a difference, since its cost belongs to where the employee works when
// it is paid.
void TransferredPayroll::ReadAttendance() {
    // A difference is excluded because its items belong to another month than the attendance, so
    // their days can't be set against each other.
    const bool followsParts = options_.currentPartOnly && !options_.difference && Count(Sirket(), u"KACAYICI") > 0;
    // Single days are needed only to remove the earliest ones. Otherwise grouping by the company
    // adds no split, and the days of an item at a centre fall into one row.
    const Raw day{followsParts ? u"G.TARIH"_s : u"G.ISYERI"_s};
    // The wage code comes from the transferred month, its item definitions from the current one.
    // The outer join keeps attendance whose item has no definition.
    for (const TXQuery& row : Rows(Sql(
             u"SELECT G.SICILNO, G.TIP, G.SIRA_NO, G.DETAYKODU, G.PROJE_KODU, G.YEDEK5, SUM(G.DEGER) DEGER, "
             "MAX(G.TARIH) TARIH, MAX(D.SSK_GUN) SSK_GUN, MAX(D.MADEN) MADEN FROM GUNDEVAM G JOIN SICILAY M ON "
             "M.SICILNO = G.SICILNO AND "
             "%1 LEFT OUTER JOIN HESAPDET D ON D.HESAPKODU = M.HESAPKODU AND D.TIP = G.TIP AND D.SIRA_NO = "
             "G.SIRA_NO AND %2 WHERE %3 GROUP BY G.SICILNO, G.TIP, G.SIRA_NO, G.DETAYKODU, G.PROJE_KODU, G.YEDEK5, %4 "
             "ORDER BY G.SICILNO, G.DETAYKODU, G.PROJE_KODU",
             month_.Condition(u"M"), current_.Condition(u"D"), current_.ConditionOfAllParts(u"G"), day))) {
        const char dayKind = Letter(row, u"SSK_GUN");
        attendance_[EmployeeKey(row)].push_back(
            {.item = ItemKey::OfRow(row),
             .centre = Text(row, u"DETAYKODU").trimmed(),
             .project = Text(row, u"PROJE_KODU").trimmed(),
             .isRatio = Count(row, u"YEDEK5") == 2,
             .day = row.FieldByName(u"TARIH")->AsDateTime(),
             .value = Amount(row, u"DEGER"),
             .isWorkedDay = IsPay(Count(row, u"TIP")) && (dayKind == 'N' || dayKind == 'T' || dayKind == 'G'),
             .isOfResearch = Letter(row, u"MADEN") == 'A'});
    }
    // An employee without paid items gets an empty list here, so all his attendance counts as
    // earlier.
    if (followsParts)
        for (auto& [employee, rows] : attendance_) RemoveAttendanceOfEarlierParts(rows, items_[employee]);
}

// Removes the attendance that earlier parts of the month have paid. Attendance has no part number, so the first days
// are removed until only what the current part pays is left. If this would remove all worked days, they stay after all:
// they show on which cost centre a bonus, for example, is booked.
void TransferredPayroll::RemoveAttendanceOfEarlierParts(std::vector<CentreAttendance>& rows,
                                                        std::span<const PaidItem> paid) {
    // Kept unscaled, since the worked days may have to be restored below.
    const std::vector<CentreAttendance> ofMonth = rows;
    std::map<ItemKey, std::map<TDateTime, double>> values;
    // Totals an item's day over all centres and projects. Ratios are no quantity of days and stay
    // out of the reduction.
    for (const CentreAttendance& row : rows)
        if (!row.isRatio) values[row.item][row.day] += row.value;
    for (auto& [item, days] : values) {
        // Becomes the attended days minus those the current part pays. With 10 days of value 1 and
        // 4 paid, 6 are earlier: the map runs by date, so the first six go and the last four stay.
        double earlier = 0;
        for (const auto& [day, value] : days) earlier += value;
        for (const PaidItem& line : paid)
            if (line.item == item) earlier -= line.days;
        for (auto& [day, value] : days) {
            // If more was paid than attended, the remainder is negative and nothing is removed.
            // The inner maximum keeps the upper limit from falling below zero on a day with a
            // negative value.
            const double removed = std::clamp(earlier, 0.0, std::max(value, 0.0));
            earlier -= removed;
            // All centres of a day shrink in proportion: if 4 of 8 are removed, rows of 6 and 2
            // become 3 and 1. A fully removed day gets the factor 0 exactly, which the test for
            // zero below relies on.
            for (CentreAttendance& row : rows)
                if (!row.isRatio && row.item == item && row.day == day && value > 0) row.value *= 1 - removed / value;
        }
    }
    std::erase_if(rows, [](const CentreAttendance& row) { return row.value == 0; });
    if (std::ranges::none_of(rows, &CentreAttendance::isWorkedDay))
        std::ranges::copy_if(ofMonth, std::back_inserter(rows), &CentreAttendance::isWorkedDay);
}

QString TransferredPayroll::EmployeesSql() const {
    // Employee reads these columns by name, and an account column named in a setting is found only
    // if it is selected here. The outer joins keep employees without a card or wage code record.
    // The month's SSK_DURUM takes precedence over the card's.
    return Sql(
        u"SELECT M.ISYERI, M.SICILNO, M.HESAPKODU, E.DETAY_KOD, E.CARIMUHKOD, M.MUHREFKOD, %1(M.SSK_DURUM, "
        "E.SSK_DURUM) SSKDURUM, M.ISCI_MEMUR, M.DOVIZ_MAAS, M.DOVIZ_CINSI, E.KUL_STRING_1, E.KUL_STRING_2, "
        "E.KUL_STRING_3, E.KUL_STRING_4, M.NETI, M.UCRETI, M.UCRET_NEVI, H.GUNLUK_SAAT, M.SSKBELGE FROM SICILAY M LEFT "
        "OUTER JOIN SICIL E ON E.ISYERI = M.ISYERI AND E.SICILNO = M.SICILNO LEFT OUTER JOIN HESAP H ON H.HESAPKODU = "
        "M.HESAPKODU AND %2 WHERE %3 AND %4%5 ORDER BY M.SICILNO",
        Raw(GetIsNullFunc()), month_.Condition(u"H"), month_.Condition(u"M"), WorksIn(u"M"_s, month_),
        Raw(options_.wageCode.isEmpty() ? QString() : Sql(u" AND M.HESAPKODU = %1", options_.wageCode)));
}

std::optional<TransferredEmployee> TransferredPayroll::Employee(const TDataSet& row) const {
    const QString key = EmployeeKey(row);
    const double hours = GetDailyHours(Amount(row, u"GUNLUK_SAAT"), Amount(Sirket(), u"GUNLUK_SAAT"));
    // Wages of every kind are brought to a month of 30 days, so that they can be compared with the
    // minimum wage.
    const double monthlyWage = ToMonthlyWage(Letter(row, u"UCRET_NEVI", 'A'), Amount(row, u"UCRETI"), hours, 30);
    TransferredEmployee e{.number = Text(row, u"SICILNO"),
                          .wageCode = Text(row, u"HESAPKODU"),
                          .centre = Text(row, u"DETAY_KOD").trimmed(),
                          .project = ValueOrEmpty(projects_, key),
                          .reference = Text(row, u"MUHREFKOD").trimmed(),
                          .currentAccount = Text(row, u"CARIMUHKOD").trimmed(),
                          .allowanceNetAccount = AccountInConfiguredColumn("YARDIMNETHESKOD", row),
                          .allowanceAdvanceAccount = AccountInConfiguredColumn("YARDIMAVANSHESKOD", row),
                          .wageAdvanceAccount = AccountInConfiguredColumn("UCRETAVANSHESKOD", row),
                          .workerKind = Text(row, u"ISCI_MEMUR"),
                          .isPensioner = Text(row, u"SSKDURUM") == u"E",
                          .earnsMinimumWage = std::abs(RoundAmount(monthlyWage - Amount(Law(), u"ASG_UCRET"))) < 1,
                          .getsTaxRemission = Amount(row, u"NETI") == 0 && AddsRemittedTaxToNet(Sirket()),
                          .documentKind = Text(row, u"SSKBELGE"),
                          .carriedDebt = ValueOrEmpty(carriedDebts_, key),
                          .items = ValueOrEmpty(items_, key),
                          .attendance = ValueOrEmpty(attendance_, key)};
    const puantaj_record open = results_.OpenPart(e.number);
    // This assignment replaces the whole record, so the open part must be added after it. Without
    // closed parts, the sum starts from an empty record.
    MonthFigures& month = e.month;
    // Debit and credit are both built from the figures that the payslips print.
    if (!options_.currentPartOnly) month.pj = results_.ClosedParts(e.number);
    AddInWholeCents(month.pj, open);
    // Needs the completed sum. If brut is 1000, ssk_isci 150, gv_tut 120 and dv_tut 7, the net is
    // 723, and an istihkak of 724 leaves a rounding of 1.
    month.roundingCents =
        RoundAmount(month.pj.istihkak - (month.pj.brut - month.pj.ssk_isci - month.pj.gv_tut - month.pj.dv_tut));
    // The rate is taken from the open part alone and by the rules of the current month, even for a
    // difference.
    month.leaveRate = TPuantajHesap::DoGetIsverenOranForIsverenIzinPrimi(
        open, TK5510M80::DoGetIsVersionOK(current_.year, current_.month));
    // Attendance or a carried debt alone doesn't make a payroll. The employer's premium is tested
    // too, since it is a cost even when nothing is paid out.
    if (e.items.empty() && month.pj.net_ucret == 0 && month.pj.ssk_isvr == 0) return {};
    return e;
}
