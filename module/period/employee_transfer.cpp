#include "module/period/employee_transfer.h"

#include <functional>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/daily_hours.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/days/line_days.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/lines/carried_columns.h"
#include "module/engine/lines/changed_month.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/line_maintenance.h"
#include "module/engine/lines/missing_lines.h"
#include "module/period/copied_rows.h"
#include "module/period/debt_accounts.h"
#include "module/period/line_recalculation.h"
#include "module/period/month_carry.h"
#include "module/period/transfer_steps.h"

namespace {

void RegisterSession(const QString& company, int businessUnit) {
    TPG_VClass& session = PayrollSession();
    session.SetIsYeri(company);
    session.Isletme_Kodu = businessUnit;
    session.ZelSessionAyarla(true);
}

// Runs `work` with the session registered for `company` where that is needed. The engine reads views such as SICIL,
// which show another company only to the head office of its business unit.
void WorkInCompany(const QString& company, const std::function<void()>& work) {
    const TPG_VClass& session = PayrollSession();
    const QString own = session.IsYeri();
    const int ownUnit = session.Isletme_Kodu;
    const int unit = int(ReadNumber(Sql(u"SELECT ISLETME_KODU FROM TBLSIRKET WHERE ISYERI=%1", company)));
    const InCompany visit(company);
    if (company == own || (session.MerkezMi && unit == ownUnit)) return work();
    try {
        RegisterSession(company, unit);
        work();
    } catch (...) {
        try {
            RegisterSession(own, ownUnit);
        } catch (const Exception&) {
            // The database accepts no statement until the transaction has been rolled back. The caller that does so
            // registers the session again.
        }
        throw;
    }
    RegisterSession(own, ownUnit);
}

// An employee's card, month and wage code. They are read from the base tables, so it doesn't matter which company the
// session sees.
struct StoredEmployee {
    explicit StoredEmployee(const EmployeeMonth& month) {
        Sicil.RecSQL(Sql(u"SELECT * FROM TBLSICIL WHERE %1", month.ConditionOfEmployee()));
        if (!SicilAy.RecSQL(Sql(u"SELECT * FROM TBLSICILAY WHERE %1", month.Condition()))) return;
        code = Text(SicilAy, u"HESAPKODU");
        Hesap.RecSQL(Sql(u"SELECT * FROM TBLHESAP WHERE %1 AND HESAPKODU=%2", month.CompanyMonth::Condition(), code));
    }

    TXQuery Sicil{nullptr}, SicilAy{nullptr}, Hesap{nullptr};
    QString code;
};

puantaj_record CalculatePay(const EmployeeMonth& month) {
    puantaj_record Pj;
    WorkInCompany(month.company, [&] {
        const TBordroGlobalQueries parameters(month);
        CalculateBrut2Net(Pj, parameters.Parameters(),
                          {.SicilNo = month.employee, .Yil = month.year, .Ay = month.month});
    });
    return Pj;
}

// Law 5510, article 80: carries to the new card what is left of the amounts above the premium ceiling. A month without
// pay uses none of them.
void CarryExcess(const EmployeeMonth& from, const EmployeeMonth& to, const TDataSet& old, const puantaj_record& R) {
    const YearMonth open = CompanyMonth::Current(from.company);
    const auto rowOf = [&open](const EmployeeMonth& record, const YearMonth& month) {
        TK5510M80 row;
        row.Isyeri = record.company;
        row.SicilNo = record.employee;
        row.Yil = row.ReferansYil = month.year;
        row.Ay = row.ReferansAy = month.month;
        row.SimdikiYil = open.year;
        row.SimdikiAy = open.month;
        return row;
    };
    Brut2NetMasR carried, next;
    WorkInCompany(from.company, [&] {
        rowOf(from, from).DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts(carried, false);
        rowOf(from, from.Shifted(1)).DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts(next, false);
    });
    WorkInCompany(to.company, [&] {
        const auto write = [&](int monthsBack, double amount, double net) {
            if (!IsPositive(RoundAmount(amount))) return;
            // The row is stored under an earlier month than the new company's open one, since closing a month deletes
            // the rows stored under it.
            TK5510M80 row = rowOf(to, std::min<YearMonth>(from.Shifted(-monthsBack), to.Shifted(-1)));
            row.ReferansYil = from.Shifted(-monthsBack).year;
            row.ReferansAy = from.Shifted(-monthsBack).month;
            row.Tutar = amount;
            row.NetTutar = net;
            row.DoInsertIntoTable();
        };
        rowOf(to, to.Shifted(-3)).DoDeleteFromTable();
        // For a closed month, the stored amounts are used: they include raises that were paid for it later.
        if (from < open)
            write(0, next.K5510M80_BIRONCEKIAY_SARKAN_TUTAR, next.K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR);
        else
            write(0, Amount(old, u"DEV_K5510M80_SARKAN") + R.K5510M80_SARKAN_TUTAR,
                  Amount(old, u"DEV_K5510M80_NET_SARKAN") + R.K5510M80_NET_SARKAN_TUTAR);
        const auto unusedAmount = [&](double amount, QStringView ofParts, double puantaj_record::*used) {
            return amount - Amount(old, ofParts) - R.*used;
        };
        write(1,
              unusedAmount(carried.K5510M80_BIRONCEKIAY_SARKAN_TUTAR, u"DEV_BIRAYONCEDEN_SARF",
                           &puantaj_record::K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR),
              unusedAmount(carried.K5510M80_BIRONCEKIAY_NET_SARKAN_TUTAR, u"DEV_BIRAYONCEDEN_NET_SARF",
                           &puantaj_record::K5510M80_BIRONCEKIAY_KULLANILAN_NET_TUTAR));
        write(2,
              unusedAmount(carried.K5510M80_IKIONCEKIAY_SARKAN_TUTAR, u"DEV_IKIAYONCEDEN_SARF",
                           &puantaj_record::K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR),
              unusedAmount(carried.K5510M80_IKIONCEKIAY_NET_SARKAN_TUTAR, u"DEV_IKIAYONCEDEN_NET_SARF",
                           &puantaj_record::K5510M80_IKIONCEKIAY_KULLANILAN_NET_TUTAR));
    });
}

void RewriteHistory(const EmployeeMonth& month) {
    using namespace CarriedColumns;
    ExecuteSql(Sql(u"DELETE FROM TBLSICILGECMIS WHERE (YIL * 12 + AY) >= %1 AND %2", month.Number(),
                   month.ConditionOfEmployee()));
    ExecuteSql(
        Sql(u"INSERT INTO TBLSICILGECMIS (%1, %2, S_YEDEK1) SELECT %3, %4, S.MESLEGI FROM TBLSICILAY M LEFT OUTER "
            "JOIN TBLSICIL S ON S.ISYERI = M.ISYERI AND S.SICILNO = M.SICILNO WHERE %5",
            Raw(MonthHistoryColumns), Raw(CardHistoryColumns), Prefixed(u"M."_s, MonthHistoryColumns),
            Prefixed(u"S."_s, CardHistoryColumns), month.Condition(u"M")));
}

}  // namespace

void EmployeeTransfer::CopyEmployeeMonth() const {
    const StoredEmployee old(from);
    if (!old.SicilAy.Found()) {
        CreateMonthFromCard(to, from);
        return CopyPersonToCard(to);
    }
    const auto hasCode = [this](const QString& code) {
        return HasRow(
            Sql(u"SELECT HESAPKODU FROM TBLHESAP WHERE %1 AND HESAPKODU=%2", to.CompanyMonth::Condition(), code));
    };
    const QString code =
        hasCode(old.code)
            ? old.code
            : ReadText(Sql(u"SELECT DEFHESAP FROM TBLSIRKET WHERE ISYERI=%1", to.company)).value_or(QString());

    OtherValues others = {{u"ISYERI"_s, to.company}, {u"SICILNO"_s, to.employee}, {u"HESAPKODU"_s, code},
                          {u"YIL"_s, to.year},       {u"AY"_s, to.month},         {u"DOGRUDANGIDER"_s, 0}};
    // What the employee owes from the month before, and the sums of this month's earlier parts, stay with the old
    // company.
    for (const QString& column : ColumnsOfEarlierParts() + QStringList{u"TERSBAKIYE"_s, u"YUVARLAMAFARKI"_s})
        others.emplace(column, 0);
    if (YearMonth(to) != from)
        for (const QString& column : CarriedColumns::RemissionExclusionColumns.split(u',')) others.emplace(column, 'H');
    if (Amount(old.SicilAy, u"BORCU") > 0) {
        WageDebt debt;
        WorkInCompany(from.company, [&] { debt = RemainingWageDebt(from, old.SicilAy); });
        others.emplace(u"BORCU"_s, debt.owed);
        others.emplace(u"BORCTAK"_s, debt.instalment);
    }
    ExecuteSql(CopyRowsSql(u"TBLSICILAY"_s, from.Condition(), others));
    if (YearMonth(from) < CompanyMonth::Current(from.company)) CopyChangesFromCard(to, from);
    CopyPersonToCard(to);
}

void EmployeeTransfer::CreateLines() const {
    WorkInCompany(to.company, [this] {
        const StoredEmployee record(to);
        if (!record.Hesap.Found())
            RaiseWarning(u"Yeni işyerinin %1 ayında %2 hesap kodu tanımlı değil."_s.arg(to.Caption(), record.code));
        const TBordroGlobalQueries parameters(to);
        // In the same month the old company has already paid the items that are due once a month, so the new one starts
        // with the lines for days only.
        const bool dayItemsOnly = worksInOldMonth && from.Number() == to.Number();
        DeleteDayEarningLines(record.SicilAy, parameters.xqPerGenel(), record.Hesap, dayItemsOnly);
        CreateDayEarningLines(record.Sicil, record.SicilAy, record.Hesap, parameters.xqPerGenel(), dayItemsOnly,
                              to.year, to.month, !dayItemsOnly);
    });
}

void EmployeeTransfer::RemoveDaysAfterExit() const {
    WorkInCompany(from.company, [&] {
        const StoredEmployee old(from);
        if (!old.Hesap.Found()) return;
        const TBordroGlobalQueries parameters(from);
        const TXQuery& company = parameters.xqPerGenel();
        const double days = ZeroIfNegative(Employments::Of(from).DaysIn(from) - Amount(old.SicilAy, u"DEV_NORMAL_GUN") -
                                           Amount(old.SicilAy, u"DEV_IZIN_GUN"));
        const DayItem normal = FindDayItem(from, old.code, 'N');
        const double value =
            days * ValueOfDay(normal.multiplier, Letter(old.SicilAy, u"UCRET_NEVI"), GetDailyHours(old.Hesap, company));

        const QString dayItems = u"D.SSK_GUN <> 'H'"_s;
        ExecuteSql(
            Sql(u"UPDATE PUANTAJ SET DEGER=0, TUTAR=0, NETI=0 WHERE %1", LinesOfItems(from, old.code, dayItems)));
        ExecuteSql(LineUpdate(from, {Earning, normal.number}, Sql(u"DEGER=%1", value)));
        RecalculateLines(from, old.code, Count(company, u"HESAPLANDI"), Count(company, u"HESAPLANACAK"), dayItems);
    });
}

void EmployeeTransfer::CalculateGrossOfNet() const {
    WorkInCompany(to.company, [this] { StoreGrossOfAgreedNet(to); });
}

void EmployeeTransfer::CarryYearSums() const {
    const StoredEmployee old(from), fresh(to);
    const puantaj_record R = old.SicilAy.Found() ? CalculatePay(from) : puantaj_record();
    const YearMonth open = CompanyMonth::Current(from.company);
    // The new company may still be in the year before his entry, so the later of its year and the entry's year counts.
    const YearMonth entered = YearMonth::Of(fresh.Sicil.FieldByName(u"GIRISTAR")->AsDateTime());
    const bool sameYear = from.year == std::max(to.year, entered.year);

    const auto untilMonth = [&old](const QString& column, double inMonth) {
        return Amount(old.SicilAy, column) + inMonth;
    };
    // After the employee's last month is closed, his card has his sums of the year, including raises that were paid
    // later. In the next year it has that year's sums, so the old ones are read from his last month.
    const bool isOnCard = from < open && from.year == open.year;
    const auto ofYear = [&](const QString& column, double inMonth) {
        return isOnCard ? Amount(old.Sicil, u"SIC"_s + column) : untilMonth(column, inMonth);
    };
    const ResearchSums research = isOnCard ? ResearchSumsUntil(from)
                                           : ResearchSums{untilMonth(u"ARGE_GV_MAT"_s, R.arge_gv_mat_hes),
                                                          untilMonth(u"ARGE_ISTISNA_MAT"_s, R.arge_istisna_tutar)};
    // The minimum wage is exempt from tax once a month. If the employee works in both companies in one month, the new
    // company grants only the part of the exemption that the old one hasn't granted.
    const bool worksInBoth =
        YearMonth(to) <= entered && entered.Contains(old.Sicil.FieldByName(u"CIKISTAR")->AsDateTime());
    const auto granted = [&](const QString& total, double byOpenPayroll) {
        if (!worksInBoth) return 0.0;
        const bool isClosed = entered < open;
        return (isClosed ? 0 : byOpenPayroll) +
               ReadNumber(Sql(u"SELECT SUM(%1) FROM TBLPUAN WHERE %2 AND YIL=%3 AND AY=%4 AND AYICI>=%5", Raw(total),
                              from.ConditionOfEmployee(), entered.year, entered.month, isClosed ? 0 : 1));
    };
    const std::tuple<QString, double, bool /*isCarried*/> sums[] = {
        {u"GV_KUM"_s, ofYear(u"GV_KUM"_s, R.gv_tut), sameYear},
        {u"GV_MAT"_s, ofYear(u"GV_MAT"_s, R.gv_mat_hes), sameYear},
        {u"BRUT_KUM"_s, untilMonth(u"BRUT_KUM"_s, R.brut), sameYear},
        {u"ARGE_GV_MAT"_s, research.taxBase, sameYear},
        {u"ARGE_ISTISNA_MAT"_s, research.exemption, sameYear},
        {u"ASGKUMGV_MAT"_s, ofYear(u"ASGKUMGV_MAT"_s, R.ASGUCRGV_MAT) - granted(u"TASGUCRGV_MAT"_s, R.ASGUCRGV_MAT),
         sameYear},
        {u"FATTUT"_s, untilMonth(u"FATTUT"_s, granted(u"TVI_MAT"_s, R.vi_mat)), worksInBoth},
        {u"ASGGV_IND"_s, untilMonth(u"ASGGV_IND"_s, granted(u"TASGUCRGV_IND"_s, R.ASGUCRGV_IND)), worksInBoth},
        {u"ASGDV_IND"_s, untilMonth(u"ASGDV_IND"_s, granted(u"TASGUCRDV_IND"_s, R.ASGUCRDV_IND)), worksInBoth},
        {u"KES_KUM_ISCI"_s, ofYear(u"KES_KUM_ISCI"_s, R.tas_isci), true},
        {u"KES_KUM_ISVR"_s, ofYear(u"KES_KUM_ISVR"_s, R.tas_isvr), true},
        {u"KALANIND"_s, ofYear(u"KALANIND"_s, R.vi_mat), true}};
    QStringList assignments;
    for (const auto& [column, sum, isCarried] : sums)
        assignments.append(Sql(u"%1 = %2", Raw(column), isCarried ? sum : 0));
    ExecuteSql(Sql(u"UPDATE TBLSICILAY SET %1 WHERE %2", Raw(assignments.join(u", ")), to.Condition()));
    CarryExcess(from, to, old.SicilAy, R);
}

void EmployeeTransfer::WriteHistory() const {
    RewriteHistory(to);
    RewriteHistory(CompanyMonth{to, from.company}.Employee(from.employee));
}

void EmployeeTransfer::AddEarnedLeave(TDateTime leftOn) const {
    WorkInCompany(to.company, [&] { AddEarnedLeaveOf(to, leftOn); });
}
