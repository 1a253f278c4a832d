/*
 * Moves the payroll month of a transferred employee from his old record to his new one: the month
 * row, its day lines, his debts, the year's tax bases and the premium excess. PaidBefore has to
 * run before the other steps change anything, and its result is handed to CarryOver, which passes
 * it through CarryBases and CarryExcess. Calculations run inside WorkIn, because the engine sees
 * the company that the shared session is set to. CarryBasesAgain repeats the tax base step later,
 * when the entry date has moved.
 */
#include "module/period/transferred_month.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/daily_hours.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/wage_conversion.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/lines/line_maintenance.h"
#include "module/entry/day_items.h"
#include "module/entry/puantaj_giris.h"
#include "module/period/bulk_changes.h"
#include "module/period/copied_rows.h"
#include "module/period/debt_accounts.h"
#include "module/period/line_recalculation.h"
#include "module/period/month_carry.h"

namespace {

// The company and unit are set before ZelSessionAyarla is called, so that it works with the new
// values. WorkIn uses this both to enter a company and to return to the former one.
void RegisterSession(const QString& company, int businessUnit) {
    TPG_VClass& session = PayrollSession();
    session.SetIsYeri(company);
    session.Isletme_Kodu = businessUnit;
    session.ZelSessionAyarla(true);
}

// The engine reads the plain table names, and those show another company only to the head office of its business unit.
void WorkIn(const QString& company, const std::function<void()>& work) {
    // This refers to the shared session itself, which RegisterSession overwrites. The company and
    // unit to return to are therefore copied out first.
    const TPG_VClass& session = PayrollSession();
    const QString own = session.IsYeri();
    const int ownUnit = session.Isletme_Kodu;
    const int unit = int(ReadNumber(Sql(u"SELECT ISLETME_KODU FROM TBLSIRKET WHERE ISYERI=%1", company)));
    const InCompany visit(company);
    if (company == own || (session.MerkezMi && unit == ownUnit)) return work();
    // Registering is inside the try as well, so a registration that fails halfway is also undone
    // before the error goes on.
    try {
        RegisterSession(company, unit);
        work();
    } catch (...) {
        // A second error while going back must not replace the first. It is swallowed here, and
        // the throw below passes on the error that stopped the work.
        try {
            RegisterSession(own, ownUnit);
        } catch (const Exception&) {
            // The database takes nothing until the transaction has been rolled back; whoever does that tells it again.
        }
        throw;
    }
    // This stands outside the try, so if going back fails after successful work, the caller hears
    // of it.
    RegisterSession(own, ownUnit);
}

// Read from the base tables, whatever company the session sees.
struct Record {
    explicit Record(const EmployeeMonth& month) {
        Sicil.RecSQL(Sql(u"SELECT * FROM TBLSICIL WHERE %1", month.ConditionOfEmployee()));
        // Without a month row, the code stays empty and Hesap is never opened. Callers ask
        // SicilAy.Found() or Hesap.Found() before they rely on either.
        if (!SicilAy.RecSQL(Sql(u"SELECT * FROM TBLSICILAY WHERE %1", month.Condition()))) return;
        code = Text(SicilAy, u"HESAPKODU");
        // Wage codes belong to the company's month and not to an employee, hence the condition of
        // the base class.
        Hesap.RecSQL(Sql(u"SELECT * FROM TBLHESAP WHERE %1 AND HESAPKODU=%2", month.CompanyMonth::Condition(), code));
    }

    TXQuery Sicil{nullptr}, SicilAy{nullptr}, Hesap{nullptr};
    QString code;
};

// Of all his spells that touch the month.
int DaysEmployedUntil(const EmployeeMonth& month, TDateTime exit) {
    // Each spell is clipped to the first of the month and to the exit, and both end days count.
    // With an exit on 25 June, a spell from 10 May to 5 June gives 5 days and one from 20 June
    // gives 6, so the result is 11.
    int days = 0;
    for (const TXQuery& spell : Rows(Sql(u"SELECT GIRISTAR, CIKISTAR FROM TBLGIRCIK WHERE %1 AND GIRISTAR <= %2",
                                         month.ConditionOfEmployee(), SqlDate(exit)))) {
        const TDateTime left = spell.FieldByName(u"CIKISTAR")->AsDateTime();
        const TDateTime first = std::max(spell.FieldByName(u"GIRISTAR")->AsDateTime(), month.FirstDay());
        // A spell without an exit date is still running and counts up to the given exit.
        const TDateTime last = IsDateSet(left) ? std::min(left, exit) : exit;
        // A spell that ended before the month has its last day before its first here and adds
        // nothing.
        if (last >= first) days += int(last - first) + 1;
    }
    return days;
}

puantaj_record Calculated(const EmployeeMonth& month) {
    puantaj_record Pj;
    WorkIn(month.company, [&] {
        const TBordroGlobalQueries parameters(month);
        // Closing a part copies the wage codes under its number, while the open rows keep 0. The
        // highest number is thus the last closed part: 2 after two closings, 0 if there was none.
        const int periods =
            int(ReadNumber(Sql(u"SELECT MAX(AYICI) FROM HESAP WHERE %1", month.CompanyMonth::ConditionOfAllParts())));
        CalculateBrut2Net(Pj, parameters.Parameters(),
                          {.SicilNo = month.employee, .SimdikiAyIci = periods, .Yil = month.year, .Ay = month.month});
    });
    return Pj;
}

// Law 5510, article 80: what is left of the amounts that did not fit under the ceiling. A month without pay uses none.
void CarryExcess(const EmployeeMonth& from, const EmployeeMonth& to, const TDataSet& old, const puantaj_record& R,
                 const puantaj_record& paidBefore) {
    // The three periods of a row start out equal. The write below then changes the reference month
    // alone, so a row can be stored under one month and refer to another.
    const auto rowOf = [](const EmployeeMonth& record, const YearMonth& month) {
        TK5510M80 row;
        row.Isyeri = record.company;
        row.SicilNo = record.employee;
        row.Yil = row.SimdikiYil = row.ReferansYil = month.year;
        row.Ay = row.SimdikiAy = row.ReferansAy = month.month;
        return row;
    };
    Brut2NetMasR carried;
    // The excess of the two previous months is stored with the old company, so it is read there
    // before the session moves to the new one.
    WorkIn(from.company,
           [&] { rowOf(from, from).DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts(carried, false); });
    WorkIn(to.company, [&] {
        const auto write = [&](int monthsBack, double amount, double net) {
            // Excess that is used up, or rounds to nothing, leaves no row. The gross amount
            // decides this for the net as well.
            if (!IsPositive(RoundAmount(amount))) return;
            // Closing a month drops what was stored for it.
            TK5510M80 row = rowOf(to, std::min<YearMonth>(from.Shifted(-monthsBack), to.Shifted(-1)));
            row.ReferansYil = from.Shifted(-monthsBack).year;
            row.ReferansAy = from.Shifted(-monthsBack).month;
            row.Tutar = amount;
            row.NetTutar = net;
            row.DoInsertIntoTable();
        };
        rowOf(to, to.Shifted(-3)).DoDeleteFromTable();
        // The old month's own excess is what its closed parts left plus what the calculation of
        // the rest adds.
        write(0, Amount(old, u"DEV_K5510M80_SARKAN") + R.K5510M80_SARKAN_TUTAR,
              Amount(old, u"DEV_K5510M80_NET_SARKAN") + R.K5510M80_NET_SARKAN_TUTAR);
        // What the new record had already used is added back, because the new company counts that
        // itself. Of 1000 carried, with 200 used by the parts, 500 by the rest and 100 by the new
        // record before, 400 is left.
        const auto left = [&](double amount, QStringView ofParts, double puantaj_record::*used) {
            return amount - Amount(old, ofParts) - R.*used + paidBefore.*used;
        };
        write(1,
              left(carried.K5510M80_BIRONCEKIAY_SARKAN_TUTAR, u"DEV_BIRAYONCEDEN_SARF",
                   &puantaj_record::K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR),
              left(carried.K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR, u"DEV_BIRAYONCEDEN_NET_SARF",
                   &puantaj_record::K5510M80_BIRONCEKIAY_KULLANILAN_NET_TUTAR));
        write(2,
              left(carried.K5510M80_IKIONCEKIAY_SARKAN_TUTAR, u"DEV_IKIAYONCEDEN_SARF",
                   &puantaj_record::K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR),
              left(carried.K5510M80_IKIONCEKIAY_NET_SARKAN_TUTAR, u"DEV_IKIAYONCEDEN_NET_SARF",
                   &puantaj_record::K5510M80_IKIONCEKIAY_KULLANILAN_NET_TUTAR));
    });
}

// Deletes the employee's history from this month on and writes the month anew from his month row
// and card. Without a month row nothing is inserted, but the deletion still holds. The outer join
// keeps the row if there is no card.
void RewriteHistory(const EmployeeMonth& month) {
    const QString ofMonth =
        u"ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU, UCRETI, UCRET_NEVI, NETI, NETTENGIT, DOVIZ_MAAS, DOVIZ_CINSI, "
        "ILKISYERI, ILKSICILNO, MEDENIHAL, ASGARI_UCRETLI, UCUS_GOR, BORDRO_SIFRE"_s;
    const QString ofCard =
        u"GRUP, KOD1, KOD2, KOD3, KOD4, KOD5, GIRISTAR, CIKISTAR, AYRILIS_KODU, AYRILIS_NEDENI, TAHSILI, GOREVI, "
        "GOREV_KODU, UNVAN, EMAIL, KUL_NUMERIC_1, KUL_NUMERIC_2, KUL_NUMERIC_3, KUL_NUMERIC_4, KUL_STRING_1, "
        "KUL_STRING_2, KUL_STRING_3, KUL_STRING_4"_s;
    // Puts the alias before each name by way of the spaces: "YIL, AY" becomes "M.YIL, M.AY". The
    // lists need exactly one space after each comma and none elsewhere. Both halves of the INSERT
    // come from the same lists, so their columns stay in step.
    const auto of = [](const QString& table, QString columns) {
        return Raw(table + columns.replace(u' ', u' ' + table));
    };
    ExecuteSql(Sql(u"DELETE FROM TBLSICILGECMIS WHERE (YIL * 12 + AY) >= %1 AND %2", month.Number(),
                   month.ConditionOfEmployee()));
    ExecuteSql(
        Sql(u"INSERT INTO TBLSICILGECMIS (%1, %2, S_YEDEK1) SELECT %3, %4, S.MESLEGI FROM TBLSICILAY M LEFT OUTER "
            "JOIN TBLSICIL S ON S.ISYERI = M.ISYERI AND S.SICILNO = M.SICILNO WHERE %5",
            Raw(ofMonth), Raw(ofCard), of(u"M."_s, ofMonth), of(u"S."_s, ofCard), month.Condition(u"M")));
}

}  // namespace

// Returns nothing if the new record has no row for the month. Otherwise it returns the calculated
// pay, which may be zero, or stops the transfer with a warning when the two records can't share
// the month.
std::optional<puantaj_record> TransferredMonth::PaidBefore(TDateTime entry) const {
    const Record old(from), fresh(to);
    if (!fresh.SicilAy.Found()) return {};
    const puantaj_record paid = Calculated(to);
    // Who worked in both at once took nothing along. A month has one wage, and payslips leave out whose card shows a
    // later entry.
    const bool comesBack = paid.brut == 0 || from.Contains(old.Sicil.FieldByName(u"GIRISTAR")->AsDateTime());
    // An empty wage type counts as 'A' on both sides, so empty and 'A' are no difference.
    const bool hasSameWage = Amount(old.SicilAy, u"UCRETI") == Amount(fresh.SicilAy, u"UCRETI") &&
                             Letter(old.SicilAy, u"UCRET_NEVI", 'A') == Letter(fresh.SicilAy, u"UCRET_NEVI", 'A');
    const bool isInParts = ReadNumber(Sql(u"SELECT KACAYICI FROM TBLSIRKET WHERE ISYERI=%1", to.company)) > 0;
    if (!comesBack || !hasSameWage || isInParts || from.Number() != to.Number() || !to.Contains(entry))
        RaiseWarning(
            u"Yeni sicil numarasının %1 ayında zaten bordro kaydı var. Transferi bu ay devredildikten sonra "
            "yapın."_s.arg(to.Caption()));
    return paid;
}

// An existing row is left untouched, so the month of someone who comes back keeps what was entered
// there.
void TransferredMonth::CopyEmployeeMonth() const {
    if (Record(to).SicilAy.Found()) return;
    const Record old(from);
    const auto hasCode = [this](const QString& code) {
        return HasRow(
            Sql(u"SELECT HESAPKODU FROM TBLHESAP WHERE %1 AND HESAPKODU=%2", to.CompanyMonth::Condition(), code));
    };
    // The old wage code is kept if the new company has it in this month, otherwise the company's
    // default applies. If that isn't defined for the month either, CreateLines stops with a
    // warning.
    const QString code =
        hasCode(old.code)
            ? old.code
            : ReadText(Sql(u"SELECT DEFHESAP FROM TBLSIRKET WHERE ISYERI=%1", to.company)).value_or(QString());
    if (!old.SicilAy.Found())
        return ExecuteSql(
            Sql(u"INSERT INTO TBLSICILAY (ISYERI,SICILNO,HESAPKODU,YIL,AY,AYICI) VALUES (%1,%2,%3,%4,%5,0)", to.company,
                to.employee, code, to.year, to.month));

    OtherValues others = {{u"ISYERI"_s, to.company}, {u"SICILNO"_s, to.employee}, {u"HESAPKODU"_s, code},
                          {u"YIL"_s, to.year},       {u"AY"_s, to.month},         {u"DOGRUDANGIDER"_s, 0}};
    // The old month settles what he owed from the one before, and the days that its periods paid were the old
    // company's.
    for (const QString& column : ColumnsOfEarlierPeriods() + QStringList{u"TERSBAKIYE"_s, u"YUVARLAMAFARKI"_s})
        others.emplace(column, 0);
    // The debt is taken as the old month leaves it, since the copied column would still hold what
    // he owed before that month's deduction.
    if (Amount(old.SicilAy, u"BORCU") > 0) {
        WageDebt debt;
        WorkIn(from.company, [&] { debt = DebtLeftBy(from, old.SicilAy); });
        others.emplace(u"BORCU"_s, debt.owed);
        others.emplace(u"BORCTAK"_s, debt.instalment);
    }
    ExecuteSql(CopyRowsSql(u"TBLSICILAY"_s, from.Condition(), others));
}

void TransferredMonth::CreateLines() const {
    WorkIn(to.company, [this] {
        const Record record(to);
        if (!record.Hesap.Found())
            RaiseWarning(u"Yeni şirketin %1 ayında %2 hesap kodu tanımlı değil."_s.arg(to.Caption(), record.code));
        const TBordroGlobalQueries parameters(to);
        // What is due once a month has come with the old record's pay of the same month.
        const bool dayItemsOnly = worksInOld && from.Number() == to.Number();
        // Deleting and creating get the same dayItemsOnly, so the lines that are removed are of
        // the same kind as those that are made again.
        if (!DeleteDayEarningLines(record.SicilAy, parameters.xqPerGenel(), record.Hesap, dayItemsOnly))
            RaiseWarning(u"Puantaj satırları silinemedi."_s);
        CreateDayEarningLines(record.Sicil, record.SicilAy, record.Hesap, parameters.xqPerGenel(), dayItemsOnly);
    });
}

void TransferredMonth::CutOldMonth(TDateTime exit) const {
    WorkIn(from.company, [&] {
        const Record old(from);
        if (!old.Hesap.Found()) return;
        const TBordroGlobalQueries parameters(from);
        const TXQuery& company = parameters.xqPerGenel();
        // Closed parts have paid some of the days already. Someone employed for 20 days until his
        // exit, with 12 normal days and 3 days of leave paid by the parts, has 5 left. If the
        // parts paid more than he worked, it is 0.
        double value = ZeroIfNegative(DaysEmployedUntil(from, exit) - Amount(old.SicilAy, u"DEV_NORMAL_GUN") -
                                      Amount(old.SicilAy, u"DEV_IZIN_GUN"));
        // Lines of wage type 'S' don't hold days, so the number is converted by the daily hours of
        // his wage code.
        if (Letter(old.SicilAy, u"UCRET_NEVI", 'A') == 'S')
            value = HourlyToDailyAmount(value, GetDailyHours(old.Hesap, company));

        const QString dayItems = u"D.SSK_GUN <> 'H'"_s;
        // The day lines are cleared first and the remaining days then go into one line. In the
        // other order the clearing would wipe them out. Items whose SSK_GUN is NULL don't meet the
        // condition and stay as they are.
        ExecuteSql(
            Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1", LinesOfItems(from, old.code, dayItems)));
        // The days go to the normal day item with the lowest number. If the wage code has none,
        // the subquery gives NULL and no line is changed.
        ExecuteSql(
            Sql(u"UPDATE PUANTAJ SET DEGER=%1 WHERE %2 AND TIP=1 AND SIRA_NO=(SELECT MIN(D.SIRA_NO) FROM HESAPDET D "
                "WHERE %3 AND D.HESAPKODU=%4 AND D.TIP=1 AND D.SSK_GUN='N')",
                value, from.Condition(), from.CompanyMonth::Condition(u"D"), old.code));
        // The updates above leave the amounts at zero, so the same set of lines is calculated
        // again from the new values.
        RecalculateLines(from, old.code, Count(company, u"HESAPLANDI"), Count(company, u"HESAPLANACAK"), dayItems);
    });
}

// A share is due of each pay, as that is now, and counts all of them. Instalments alone that haven't been deducted yet
// are left to the new company, unless that pays him only in a later month.
void TransferredMonth::DeductDebts(TDateTime entry) const {
    const auto hasDebt = [this](const QString& condition) {
        return HasRow(Sql(u"SELECT B.SIRA_NO FROM TBLBORCTAKIP B WHERE %1 AND %2", from.ConditionOfEmployee(u"B"),
                          Raw(condition)));
    };
    // The B here is the debt of the query in hasDebt, so this text works only as a condition
    // passed to it. Closed parts count too.
    const QString isDeducted =
        Sql(u"B.SIRA_NO IN (SELECT P.SIRA_NO FROM TBLPUANTAJ P WHERE %1 AND P.TIP = 3 AND P.TUTAR > 0)",
            from.ConditionOfAllParts(u"P"));
    // With instalments alone, none deducted yet and the old month being May, an entry on 16 May
    // leaves them to the new company, but one on 1 June has them deducted here.
    if (!hasDebt(u"B.ODEMEORTUT = 'O'"_s) && (from.Contains(entry) || hasDebt(isDeducted))) return;
    WorkIn(from.company, [this] {
        TPuantajGiris debts;
        debts.SicilNo = from.employee;
        debts.StaysInGroup = true;
        debts.KesintiHesapla(TBordroGlobalQueries(from));
    });
}

void TransferredMonth::CarryOver(const std::optional<puantaj_record>& paidBefore) const {
    const puantaj_record own = paidBefore.value_or(puantaj_record());
    // This comes first because it may take the new record's pay off the old row and only then
    // calculates the month. The excess needs that result.
    const puantaj_record R = CarryBases(own);
    CarryExcess(from, to, Record(from).SicilAy, R, own);
}

void TransferredMonth::FindGross() const {
    WorkIn(to.company, [this] { FindGrossOfNet(to); });
}

void TransferredMonth::PayAllowancesByDays(const EmployeeMonth& month) const {
    WorkIn(month.company, [&month] { FollowDays(month, TBordroGlobalQueries(month)); });
}

puantaj_record TransferredMonth::CarryBases(const puantaj_record& own) const {
    // All that he earns here in the month has its place in the brackets after what the other company pays of it, unless
    // that has closed the month or never had this company's bases.
    const bool givesWay = own.brut > 0 && CompanyMonth::Current(from.company).Number() == from.Number() &&
                          Amount(Record(from).SicilAy, u"GV_MAT") >= own.gv_mat_hes;
    // This must happen before the old row is read and calculated below, so that the old pay is
    // taxed in the lower brackets.
    if (givesWay)
        ExecuteSql(
            Sql(u"UPDATE TBLSICILAY SET GV_KUM = GV_KUM - %1, GV_MAT = GV_MAT - %2, BRUT_KUM = BRUT_KUM - %3, "
                "ARGE_GV_MAT = ARGE_GV_MAT - %4, ARGE_ISTISNA_MAT = ARGE_ISTISNA_MAT - %5 WHERE %6",
                own.gv_tut, own.gv_mat_hes, own.brut, own.arge_gv_mat_hes, own.arge_istisna_tutar, from.Condition()));
    // The new record's pay comes off once, either in the row above or in the sums below. With
    // 50000 in the old row, 8000 of it his own pay here, and 10000 from the old month, both ways
    // lead to 52000.
    const puantaj_record inBase = givesWay ? puantaj_record() : own;
    const Record old(from), fresh(to);
    const puantaj_record R = old.SicilAy.Found() ? Calculated(from) : puantaj_record();
    // The new company may still have to open the year in which he begins there.
    const TDateTime entry = fresh.Sicil.FieldByName(u"GIRISTAR")->AsDateTime();
    // If the old month and the new company's month are both December 2023 but he begins on 2
    // January 2024, the later year counts and the year's bases start at zero.
    const bool sameYear = from.year == std::max(to.year, DecodeDate(entry).year);
    const auto ofPeriods = [this](const QString& total) {
        return ReadNumber(Sql(u"SELECT SUM(%1) FROM TBLPUAN WHERE %2 AND YIL=%3 AND AY=%4 AND AYICI>0", Raw(total),
                              from.ConditionOfEmployee(), from.year, from.month));
    };
    // The minimum wage counts once a month, and the new record counts it for a month in which he works there. That may
    // still lie ahead of the new company.
    const bool worksInBoth = to.Number() <= from.Number() && from.Contains(entry);
    // If he works in both, the old month's minimum wage is not added, and what its closed parts
    // had added is taken off the total. Otherwise the calculated rest is added to it.
    const double minimumWage = worksInBoth ? -ofPeriods(u"TASGUCRGV_MAT"_s) : R.ASGUCRGV_MAT;
    // Since 2008 the allowance that the month has had; before, the receipts of his year.
    const bool hasReceipts = to.year < 2008;
    const std::tuple<QString, double, bool /*goes on*/> bases[] = {
        {u"GV_KUM"_s, R.gv_tut - inBase.gv_tut, sameYear},
        {u"GV_MAT"_s, R.gv_mat_hes - inBase.gv_mat_hes, sameYear},
        {u"BRUT_KUM"_s, R.brut - inBase.brut, sameYear},
        {u"ARGE_GV_MAT"_s, R.arge_gv_mat_hes - inBase.arge_gv_mat_hes, sameYear},
        {u"ARGE_ISTISNA_MAT"_s, R.arge_istisna_tutar - inBase.arge_istisna_tutar, sameYear},
        {u"ASGKUMGV_MAT"_s, minimumWage, sameYear},
        {u"FATTUT"_s, hasReceipts ? 0 : R.vi_mat - own.vi_mat, hasReceipts ? sameYear : worksInBoth},
        {u"ASGGV_IND"_s, R.ASGUCRGV_IND + ofPeriods(u"TASGUCRGV_IND"_s) - own.ASGUCRGV_IND, worksInBoth},
        {u"ASGDV_IND"_s, R.ASGUCRDV_IND + ofPeriods(u"TASGUCRDV_IND"_s) - own.ASGUCRDV_IND, worksInBoth},
        {u"KES_KUM_ISCI"_s, R.tas_isci - own.tas_isci, true},
        {u"KES_KUM_ISVR"_s, R.tas_isvr - own.tas_isvr, true},
        {u"KALANIND"_s, R.vi_mat - own.vi_mat, true}};
    // Each sum starts from the old row and replaces the value in the new one, so carrying the
    // bases again doesn't add them twice. A base that doesn't go on is set to 0.
    QStringList assignments;
    for (const auto& [column, amount, goesOn] : bases)
        assignments.append(Sql(u"%1 = %2", Raw(column), goesOn ? Amount(old.SicilAy, column) + amount : 0));
    ExecuteSql(Sql(u"UPDATE TBLSICILAY SET %1 WHERE %2", Raw(assignments.join(u", ")), to.Condition()));
    return R;
}

bool CarryBasesAgain(const EmployeeMonth& to, TDateTime entry) {
    TXQuery old(nullptr);
    // Finds the record he came from by the spell that begins on the entry date. That record must
    // be another one and must have ended before the entry. An earlier spell here that reaches into
    // this month rules him out, as he is then coming back.
    if (!old.RecSQL(
            Sql(u"SELECT S.ISYERI, S.SICILNO, S.CIKISTAR, C.SIMDIKIYIL, C.SIMDIKIAY FROM TBLGIRCIK G, TBLSICIL S, "
                "TBLSIRKET C WHERE %1 AND G.GIRISTAR = %2 AND S.ISYERI = G.ESKI_ISYERI AND S.SICILNO = G.ESKI_SICILNO "
                "AND (S.ISYERI <> G.ISYERI OR S.SICILNO <> G.SICILNO) AND S.CIKISTAR < G.GIRISTAR AND C.ISYERI = "
                "S.ISYERI AND NOT EXISTS (SELECT P.GIRISTAR FROM TBLGIRCIK P WHERE P.ISYERI = G.ISYERI AND P.SICILNO "
                "= G.SICILNO AND P.GIRISTAR < G.GIRISTAR AND P.CIKISTAR >= %3)",
                to.ConditionOfEmployee(u"G"), SqlDate(entry), SqlDate(to.FirstDay()))))
        return false;
    const CompanyMonth open = CompanyMonth::Current(old);
    // The old month is that of his exit, unless the old company hasn't got that far. An exit in
    // March with May open gives March, and an exit in May with April open gives April.
    const YearMonth last = std::min<YearMonth>(open, YearMonth::Of(old.FieldByName(u"CIKISTAR")->AsDateTime()));
    const EmployeeMonth from = CompanyMonth{last, open.company}.Employee(Text(old, u"SICILNO"));
    // CarryBases doesn't read worksInOld, so its value has no effect here. The empty record means
    // that no earlier pay in the new company is taken off.
    TransferredMonth{from, to, true}.CarryBases({});
    return true;
}

void TransferredMonth::WriteHistory() const {
    RewriteHistory(to);
    // The old record's history is rewritten from the new company's month, not from his last one.
    // If the old company has no row for that month, its later history is just removed.
    RewriteHistory(CompanyMonth{to, from.company}.Employee(from.employee));
}
