// Stores the results of a closed month for each employee: totals, ledger card, the year's sums and the history of his
// card.

#include <map>

#include "module/common/bordro_global_queries.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/common/whole_cents.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/lines/carried_columns.h"
#include "module/engine/results/puan_r.h"
#include "module/period/month_carry.h"
#include "module/period/period_pointer.h"
#include "module/period/transfer_steps.h"

namespace {

// The employees of a block share their queries and their statements, so a larger block means fewer
// round trips but a less precise error message in CloseEmployees.
constexpr qsizetype EmployeesInBlock = 100;
// From this year on, OZELINDMAT sums up vi_mat. Before, it holds the tax base of the year before.
// YearSoFar makes the choice by the year of the new month.
constexpr int FirstYearOfLivingAllowance = 2008;

// The view doesn't own the name. Columns are therefore given as literals, which outlive the value.
struct Value {
    QStringView column;
    double amount;
};
using Values = std::vector<Value>;

// The sums of a grouped SELECT, found by employee number.
class SumsByEmployee {
public:
    // The SELECT must have SICILNO as its first column, because the loop takes the fields from
    // index 1 on as sums. It must also give one row per employee, since a second row would
    // overwrite the first.
    explicit SumsByEmployee(const QString& select) {
        for (const TXQuery& row : Rows(select)) {
            auto& sums = sums_[KeyOf(Text(row, u"SICILNO"))];
            for (int i = 1; i < row.GetFieldCount(); ++i)
                sums[row.Field(i)->FieldName.toUpper()] = row.Field(i)->AsFloat();
        }
    }
    // An employee without a row has the sum 0, for example if nothing was paid in parts. If he has
    // a row, `column` must be in the SELECT and written in capitals, because at() throws for an
    // unknown key.
    double Of(const QString& employee, QStringView column) const {
        if (sums_.empty()) return 0;
        const auto found = sums_.find(KeyOf(employee));
        return found == sums_.end() ? 0 : found->second.at(column.toString());
    }

private:
    // Numbers are trimmed when they are stored and when they are looked up, so blanks at the end
    // of a number in one query don't prevent a match.
    static QString KeyOf(const QString& number) { return number.trimmed(); }

    // Employee number, then column name in capitals, then the sum.
    std::map<QString, std::map<QString, double>> sums_;
};

// These totals are rounded for each part before they are summed. Two parts of 10.004 then give
// 20.00 and not 20.008, which agrees with the payslips. LedgerCardValues rounds the rest of the
// month in the same way.
const QStringList PrintedTotals = {u"TGV_TUT"_s, u"TGV_MAT_HES"_s, u"TDV_TUT"_s, u"TISTIHKAK"_s};

// Leaves out the row with AYICI 0, because ClosedMonth adds that amount from the fresh
// calculation. Reading it here too would count it twice.
QString SumsOfPartsSql(const CompanyMonth& month, const QStringList& numbers) {
    QStringList sums =
        u"TGV_TUT TBRUT TISTIHKAK TGV_MAT_HES TNORMAL_KAZANC TDV_TUT TMADEN_ISCI TMADEN_ISVR "
        "TARGE_GV_MAT_HES TARGE_ISTISNA_MAT_HES TNET_UCRET TASGUCRGV_MAT TASGUCRDV_MAT"_s.split(u' ');
    for (int reserve = 1; reserve <= 13; ++reserve) sums.append(u"YEDEK"_s + QString::number(reserve));
    // Each sum gets the name of its column as alias, since SumsByEmployee finds it by that name.
    for (QString& column : sums)
        column = Sql(u"SUM(%2) %1", Raw(column), PrintedTotals.contains(column) ? InWholeCents(column) : Raw(column));
    return Sql(u"SELECT SICILNO, %1 FROM PUAN WHERE %2 AND AYICI <> 0 AND SICILNO IN (%3) GROUP BY SICILNO",
               Raw(sums.join(u", ")), month.ConditionOfAllParts(), numbers);
}

// Adds up the lines of TIP 3 whose item has CARPAN 'T' in the employee's wage code. Employees
// without such a line get no row, so their instalment is 0.
QString InstalmentsSql(const CompanyMonth& month, const QStringList& numbers) {
    return Sql(
        u"SELECT M.SICILNO, SUM(P.TUTAR) TUTAR FROM SICILAY M, HESAPDET D, PUANTAJ P WHERE %1 AND M.SICILNO IN (%4) "
        "AND %2 AND D.HESAPKODU = M.HESAPKODU AND D.TIP = 3 AND D.CARPAN = 'T' AND %3 AND P.SICILNO = M.SICILNO AND "
        "P.TIP = D.TIP AND P.SIRA_NO = D.SIRA_NO GROUP BY M.SICILNO",
        month.Condition(u"M"), month.Condition(u"D"), month.Condition(u"P"), numbers);
}

// An employee month as it was paid.
class ClosedMonth {
public:
    // Keeps references to its arguments, so these must outlive the object, and Sicilay must stay
    // on this employee's row while the object is used.
    ClosedMonth(const CompanyTransfer& t, const TDataSet& Sicilay, const puantaj_record& pj,
                const SumsByEmployee& parts, const SumsByEmployee& instalments)
        : t_(t),
          Sicilay_(Sicilay),
          pj(pj),
          month_(t.closed.Employee(Text(Sicilay, u"SICILNO"))),
          parts_(parts),
          instalment_(instalments.Of(month_.employee, u"TUTAR")) {}

    void KartxYaz(StatementBlock& block) const {
        QString columns, values;
        // Names and values grow in the same loop, so they stay in the same order in the INSERT.
        for (const auto& [column, amount] : LedgerCardValues()) {
            columns.append(u',').append(column);
            values.append(u',').append(AmountToStore(amount).Text());
        }
        // Nothing here removes an older ledger card of the month, so that must have happened
        // before.
        block.Add(Sql(u"INSERT INTO KARTX (ISYERI,SICILNO,YIL,AY%1) VALUES (%2,%3,%4,%5%6)", Raw(columns),
                      month_.company, month_.employee, month_.year, month_.month, Raw(values)));

        // Decides where the sums go. When March is closed, an employee without an exit, or with
        // one on 1 April or later, passes them to his April row. With an exit on 31 March or
        // before, they go to his card.
        const TDateTime exit = Sicilay_.FieldByName(u"CIKISTAR")->AsDateTime();
        if (!IsDateSet(exit) || exit >= t_.opened.FirstDay())
            block.Add(Sql(u"UPDATE SICILAY SET %1, %2 WHERE %3", AssignmentsSql(YearSoFar()),
                          AssignmentsSql(ForNextPayroll()), month_.Shifted(1).Condition()));
        else {  // the employee left in the closed month, or earlier if the exit was recorded late
            block.Add(Sql(u"UPDATE SICIL SET %1 WHERE %2", AssignmentsSql(YearSoFar(), u"SIC"),
                          month_.ConditionOfEmployee()));
            // The exit may have been closed before. The statement then changes nothing, while the
            // sums above are written again.
            block.Add(CopyPersonToCardSql(month_));
        }
    }

    // Stores the amount that the month leaves above the premium ceiling, and how much it used of the amounts that the
    // two months before had left.
    void K5510M80Devret(StatementBlock& block) const {
        // One object serves for all statements: the closed month is set once, and `carry` changes
        // only the reference month and the amounts. The deletions are queued ahead of the inserts,
        // because afterwards they could remove the new rows as well.
        TK5510M80 rule;
        rule.Isyeri = month_.company;
        rule.SicilNo = month_.employee;
        rule.Yil = rule.SimdikiYil = month_.year;
        rule.Ay = rule.SimdikiAy = month_.month;
        block.Add(rule.DoGetSQLDeleteFromTable());
        block.Add(rule.DoGetSQLDeleteFarkSarkanFromTableForDevir());
        // What the month leaves is stored as a positive amount, what it used of earlier months as
        // a negative one against the month it came from. When May is closed with 300 left and 120
        // used from April, this gives 300 for May and -120 for April.
        const auto carry = [&](int monthsBack, double amount, double net, double research) {
            // The first amount alone decides. If it rounds to zero or less, no row is written,
            // whatever the net and research amounts are.
            if (!IsPositive(RoundAmount(amount))) return;
            const double sign = monthsBack == 0 ? 1 : -1;
            // The year is shifted too, since one month back from January is December of the year
            // before.
            rule.ReferansYil = month_.Shifted(-monthsBack).year;
            rule.ReferansAy = month_.Shifted(-monthsBack).month;
            rule.Tutar = sign * amount;
            rule.NetTutar = sign * net;
            rule.ArgeTutar = sign * research;
            block.Add(rule.DoGetSQLInsertIntoTable());
        };
        // The stored columns hold what earlier parts of the month contributed, and pj holds the
        // rest of the month.
        carry(0, S(u"DEV_K5510M80_SARKAN") + pj.K5510M80_SARKAN_TUTAR,
              S(u"DEV_K5510M80_NET_SARKAN") + pj.K5510M80_NET_SARKAN_TUTAR,
              S(u"DEV_ARGE_K5510M80_SARKAN") + pj.K5510M80_ARGE_SARKAN_TUTAR);
        carry(1, S(u"DEV_BIRAYONCEDEN_SARF") + pj.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR,
              S(u"DEV_BIRAYONCEDEN_NET_SARF") + pj.K5510M80_BIRONCEKIAY_KULLANILAN_NET_TUTAR,
              S(u"DEV_ARGE_BIRAYONCEDEN_SARF") + pj.K5510M80_ARGE_BIRONCEKIAY_KULLANILAN_TUTAR);
        carry(2, S(u"DEV_IKIAYONCEDEN_SARF") + pj.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR,
              S(u"DEV_IKIAYONCEDEN_NET_SARF") + pj.K5510M80_IKIONCEKIAY_KULLANILAN_NET_TUTAR,
              S(u"DEV_ARGE_IKIAYONCEDEN_SARF") + pj.K5510M80_ARGE_IKIONCEKIAY_KULLANILAN_TUTAR);
    }

private:
    // Reads the closed month's row. Its DEV_ columns contain the parts paid so far, other columns
    // the sums of the year, so the amounts of pj still have to be added.
    double S(QStringView column) const { return Amount(Sicilay_, column); }
    // Reads the stored payslip totals of the parts instead. It is used for amounts that are summed
    // up from those totals and not from a column of the employee month.
    double SumOfParts(QStringView column) const { return parts_.Of(month_.employee, column); }
    // A month that was paid in parts is the sum of their payslips, so each amount is rounded as it was printed.
    double RoundedAsPrinted(double amount) const {
        return Count(t_.SrkPrm, u"KACAYICI") > 0 ? RoundAmount(amount) : amount;
    }
    // Adds `amount` to what the employee month already holds in this column, such as earlier parts of the month. A DEV_
    // before the name is dropped, since the column that gets the sum has none.
    Value AddToStoredValue(QStringView column, double amount) const {
        // The stored value is read under the full name, and only the result is renamed: DEV_X with
        // 30 stored and an amount of 5 gives X = 35.
        constexpr QStringView carried = u"DEV_";
        return {column.startsWith(carried) ? column.sliced(carried.size()) : column, S(column) + amount};
    }

    // With the prefix SIC, GV_MAT is written to the card's column SICGV_MAT. `values` must not be
    // empty, because the result stands directly after SET.
    static Raw AssignmentsSql(const Values& values, QStringView prefix = {}) {
        QString text;
        for (const auto& [column, amount] : values)
            text.append(text.isEmpty() ? u"" : u", ")
                .append(prefix)
                .append(column)
                .append(u" = ")
                .append(AmountToStore(amount).Text());
        return {text};
    }

    // Combines the calculated rest of the month with its earlier parts, taken from S where the
    // employee month carries them and from SumOfParts otherwise. KUM columns hold the sum since
    // January, and the AY columns beside them only this month.
    Values LedgerCardValues() const {
        // EKKAZ is what the employer's premium base exceeds the normal earnings by: a base of 1500
        // and earnings of 1200 give 300. If the base is lower, a difference would be negative, so
        // the extra earnings and benefits are added up instead.
        return {
            {u"NORMAL_GUN", S(u"DEV_NORMAL_GUN") + pj.ssk_norm_gun},
            {u"IZIN_GUN", S(u"DEV_IZIN_GUN") + pj.ssk_izin_gun},
            {u"NORMAL_MAT", S(u"DEV_NORMAL_IMA") + pj.ssk_isvr_mat_hes - pj.ssk_isvr_izin_hes},
            {u"IZIN_MAT", S(u"DEV_IZIN_IMA") + pj.ssk_isvr_izin_hes},
            {u"MADEN_GUN", S(u"DEV_MADEN_GUN") + pj.maden_gun},
            {u"MADEN_MAT", S(u"DEV_MADEN_IMA") + pj.maden_isvr_hes},
            {u"TASISCI", S(u"KES_DEV_ISCI") + pj.tas_isci},
            {u"TASISVR", S(u"KES_DEV_ISVR") + pj.tas_isvr},
            {u"KONUT", pj.konut_fonu_tut},
            {u"SSKISCI",
             RoundedAsPrinted(S(u"DEV_SSK_ISCI_NORM") + S(u"DEV_SSK_ISCI_IZIN")) + RoundedAsPrinted(pj.ssk_isci)},
            {u"SSKISVR",
             RoundedAsPrinted(S(u"DEV_SSK_ISVR_NORM") + S(u"DEV_SSK_ISVR_IZIN")) + RoundedAsPrinted(pj.ssk_isvr)},
            {u"UCRET", S(u"UCRETI")},
            {u"KUMGVMAT", S(u"GV_MAT") + pj.gv_mat_hes},
            {u"GV", SumOfParts(u"TGV_TUT") + RoundedAsPrinted(pj.gv_tut)},
            {u"BRUT", SumOfParts(u"TBRUT") + pj.brut},
            {u"NET", SumOfParts(u"TISTIHKAK") + RoundedAsPrinted(pj.istihkak)},
            {u"AYGVMAT", SumOfParts(u"TGV_MAT_HES") + RoundedAsPrinted(pj.gv_mat_hes)},
            {u"NORMALKAZ", SumOfParts(u"TNORMAL_KAZANC") + pj.normal_kazanc},
            {u"DV", SumOfParts(u"TDV_TUT") + RoundedAsPrinted(pj.dv_tut)},
            {u"SGDP_ISCI", SumOfParts(u"YEDEK10") + pj.sgdp_isci},
            {u"ANALIK_ISCI", SumOfParts(u"YEDEK2") + pj.analik_isci},
            {u"HASTALIK_ISCI", SumOfParts(u"YEDEK4") + pj.hastalik_isci},
            {u"HASTALIK_CIRAK_ISCI", SumOfParts(u"YEDEK6") + pj.hastcir_isci},
            {u"MALULLUK_ISCI", SumOfParts(u"YEDEK8") + pj.malul_isci},
            {u"ISSIZLIK_ISCI", SumOfParts(u"YEDEK12") + pj.isz_isci},
            {u"SGDP_ISVR", SumOfParts(u"YEDEK11") + pj.sgdp_isvr},
            {u"ISKAZALARI_ISVR", SumOfParts(u"YEDEK1") + pj.iskaz_isvr},
            {u"ANALIK_ISVR", SumOfParts(u"YEDEK3") + pj.analik_isvr},
            {u"HASTALIK_ISVR", SumOfParts(u"YEDEK5") + pj.hastalik_isvr},
            {u"HASTALIK_CIRAK_ISVR", SumOfParts(u"YEDEK7") + pj.hastcir_isvr},
            {u"MALULLUK_ISVR", SumOfParts(u"YEDEK9") + pj.malul_isvr},
            {u"ISSIZLIK_ISVR", SumOfParts(u"YEDEK13") + pj.isz_isvr},
            {u"MADEN_ISCI", SumOfParts(u"TMADEN_ISCI") + pj.maden_isci},
            {u"MADEN_ISVR", SumOfParts(u"TMADEN_ISVR") + pj.maden_isvr},
            {u"EKKAZ", pj.ssk_isvr_mat_hes >= pj.normal_kazanc ? pj.ssk_isvr_mat_hes - pj.normal_kazanc
                                                               : pj.top_ek_kazanc + pj.top_ek_yardim},
            {u"SSKISVRUCRET", S(u"DEV_SSK_ISVR_UCRET") + pj.ssk_isvr_ucret_hes + pj.ssk_isci_taban_fark},
            {u"SSKISVRIKRAMIYE", S(u"DEV_SSK_ISVR_IKRAMIYE") + pj.ssk_isvr_ikramiye_hes - pj.ssk_isci_taban_fark},
            {u"KUM_ARGE_GV_MAT", S(u"ARGE_GV_MAT") + pj.arge_gv_mat_hes},
            {u"AY_ARGE_GV_MAT", SumOfParts(u"TARGE_GV_MAT_HES") + pj.arge_gv_mat_hes},
            {u"KUM_ARGE_ISTISNA_MAT", S(u"ARGE_ISTISNA_MAT") + pj.arge_istisna_tutar},
            {u"AY_ARGE_ISTISNA_MAT", SumOfParts(u"TARGE_ISTISNA_MAT_HES") + pj.arge_istisna_tutar},
            {u"ARGE_GUN", S(u"DEV_ARGE_GUN") + pj.arge_gun},
            AddToStoredValue(u"UCUSGOR_GVIND", pj.UCUSGORGVIND),
            AddToStoredValue(u"UCUSGOR_DVIND", pj.UCUSGORDVIND),
            AddToStoredValue(u"K4447_GM26_HESAPLANAN_GUN", 0),
            {u"UZAKCALISMAGUN", S(u"DEVUZAKCALISMAGUN") + pj.UzakCalismaGun},
            {u"ARGEUZAKCALISMAGUN", S(u"DEVARGEUZAKCALGUN") + pj.UzakArgeGun},
            {u"ASGKUMGVMAT", S(u"ASGKUMGV_MAT") + pj.ASGUCRGV_MAT},
            {u"ASGUCRGV_MAT", SumOfParts(u"TASGUCRGV_MAT") + pj.ASGUCRGV_MAT},
            {u"ASGUCRDV_MAT", SumOfParts(u"TASGUCRDV_MAT") + pj.ASGUCRDV_MAT},
#define REMISSION(amount, carried, ...) AddToStoredValue(u"" #carried, pj.amount),
#include "module/engine/incentives/laws.inc"
        };
    }

    bool OpensNewYear() const { return t_.opened.month == 1; }
    // Closing December starts the new year with 0. In other months the amount is added, so 1000
    // stored and 200 calculated give 1200.
    Value YearSum(QStringView column, double amount) const {
        return OpensNewYear() ? Value{column, 0} : AddToStoredValue(column, amount);
    }

    // The year's sums with which the new month begins, or which a leaver's card keeps. GV_KUM is the withheld tax,
    // without the tax that was exempted for the minimum wage.
    Values YearSoFar() const {
        const bool hasAllowance = t_.opened.year >= FirstYearOfLivingAllowance;
        // Closing December 2006 with GV_MAT 9000 and a base of 1000 stores 10000, the whole base
        // of the old year. Closing December 2007 stores 0, because the new month is already in
        // 2008. Within a year the value stays as it is before 2008 and grows by vi_mat from then
        // on.
        const double refundBase = OpensNewYear() ? (hasAllowance ? 0 : S(u"GV_MAT") + pj.gv_mat_hes)
                                                 : S(u"OZELINDMAT") + (hasAllowance ? pj.vi_mat : 0);
        // The sums start from the closed row and not from the row they are written to, so closing
        // again doesn't add twice. The KES_KUM columns run on over the turn of the year, and
        // KES_KUM_AY counts the months with a deduction above 0. OZELINDGV takes the old year's
        // tax in January and is otherwise passed on unchanged.
        return {
            YearSum(u"GV_KUM", pj.gv_tut - pj.gv_fark_tut),
            YearSum(u"GV_MAT", pj.gv_mat_hes),
            YearSum(u"ASGKUMGV_MAT", pj.ASGUCRGV_MAT),
            {u"FATTUT", 0},
            {u"KALANIND", OpensNewYear() ? 0 : pj.IadeTut},
            {u"OZELINDMAT", refundBase},
            {u"OZELINDGV", OpensNewYear() ? S(u"GV_KUM") + pj.gv_tut : S(u"OZELINDGV")},
            AddToStoredValue(u"KES_KUM_ISCI", S(u"KES_DEV_ISCI") + pj.tas_isci),
            AddToStoredValue(u"KES_KUM_ISVR", S(u"KES_DEV_ISVR") + pj.tas_isvr),
            AddToStoredValue(u"KES_KUM_AY", S(u"KES_DEV_ISCI") + pj.tas_isci > 0 ? 1 : 0),
        };
    }

    Values ForNextPayroll() const {
        // An employee who comes from another company in the new month keeps the exemption that he used there in that
        // month. The debt is reduced without the interest that instalments include.
        const bool entersLater = Sicilay_.FieldByName(u"GIRISTAR")->AsDateTime() >= t_.opened.FirstDay();
        // With a debt of 1000, an instalment of 110 and BORCFAIZ 10, 110 / 1.1 = 100 is paid off
        // and 900 remains. The debt can't fall below 0 if the instalment is larger.
        const double debt = std::max(0.0, S(u"BORCU") - instalment_ / (S(u"BORCFAIZ") / 100 + 1));
        // The net wage counts over the whole month: parts of 500 and a rest of -620 leave a
        // TERSBAKIYE of 120, while a positive total leaves 0. BORCTAK is limited to the debt, so
        // with 60 left an instalment of 100 becomes 60.
        return {
            YearSum(u"ARGE_GV_MAT", pj.arge_gv_mat_hes),
            YearSum(u"ARGE_ISTISNA_MAT", pj.arge_istisna_tutar),
            YearSum(u"BRUT_KUM", pj.brut),
            {u"TERSBAKIYE", std::max(0.0, -(pj.net_ucret + SumOfParts(u"TNET_UCRET")))},
            {u"YUVARLAMAFARKI", pj.yuv_borcu},
            {u"BORCU", debt},
            {u"BORCTAK", std::min(S(u"BORCTAK"), debt)},
            {u"BORCFAIZ", S(u"BORCFAIZ")},
            {u"ASGGV_IND", entersLater ? S(u"ASGGV_IND") : 0},
            {u"ASGDV_IND", entersLater ? S(u"ASGDV_IND") : 0},
        };
    }

    const CompanyTransfer& t_;
    const TDataSet& Sicilay_;
    const puantaj_record& pj;
    const EmployeeMonth month_;
    const SumsByEmployee& parts_;
    // The month's loan instalments including interest, or 0 if there are none.
    const double instalment_;
};

// Calculates the employees one by one, but collects the resulting statements and sends them
// together at the end. `numbers` must not be empty, because the error message names its first and
// last entry.
void CloseEmployees(const CompanyTransfer& t, const PayrollParameters& P, const QStringList& numbers) {
    const UnchangedPayroll unchanged(numbers);
    // Both sums are read once for the whole block, so the loop needs no query of its own for them.
    const SumsByEmployee parts(SumsOfPartsSql(t.closed, numbers));
    const SumsByEmployee instalments(InstalmentsSql(t.closed, numbers));
    StatementBlock totals, cards, carries;
    const auto close = [&](TXQuery& Sicilay) {
        // Stands ahead of the calculation and of the code that reads the row, so that a raise
        // counts in the results of the month.
        RaiseByWageScale(t, Sicilay);
        const EmployeeMonth employeeMonth = t.closed.Employee(Text(Sicilay, u"SICILNO"));
        Brut2NetRequest request{.SicilNo = employeeMonth.employee};
        // Amounts typed for an employee who enters later weren't paid and are no income of his year. An employee who
        // has left keeps his amounts, since he may have been paid before his exit was recorded.
        const bool entersLater = Sicilay.FieldByName(u"GIRISTAR")->AsDateTime() >= t.opened.FirstDay();
        // Declared outside the condition, because `request` keeps a pointer to it until the
        // calculation is done.
        Brut2NetInputs unpaid;
        // The entry date alone isn't enough, since someone with a later entry may still have
        // worked in the closed month. His amounts then stay.
        if (entersLater && !WorksIn(employeeMonth) &&
            LoadBrut2NetInputs(unpaid, *P.Sirket, {.SicilNo = employeeMonth.employee})) {
            // Clears the amounts only in memory. The stored lines aren't changed.
            for (Brut2NetTraR& line : unpaid.lines) line.deger = line.tutar = 0;
            request.Inputs = &unpaid;
        }
        puantaj_record pj;
        CalculateBrut2Net(pj, P, request);
        PuanR Puan;
        PuantajBilgileriHazirla(Puan, Sicilay, pj, 0);
        totals.Add(PuanKaydiEkle(Puan, false, false));
        // Created after the calculation, because its amounts come from the finished `pj`.
        const ClosedMonth month(t, Sicilay, pj, parts, instalments);
        month.KartxYaz(cards);
        month.K5510M80Devret(carries);
        // An empty text means that there is nothing to store.
        if (const QString lawCode = K5763KanunNoGuncelle(t, Sicilay, pj); !lawCode.isEmpty()) cards.Add(lawCode);
    };
    t.run.ForEachEmployee(
        Sql(u"SELECT M.*, SICIL.GIRISTAR, SICIL.CIKISTAR, SICIL.BUNYE_GIRTAR, SICIL.TERFITARIH FROM SICILAY M INNER "
            u"JOIN "
            "SICIL ON (SICIL.ISYERI = M.ISYERI AND SICIL.SICILNO = M.SICILNO) WHERE %1 AND M.SICILNO IN "
            "(%2) ORDER BY M.SICILNO",
            t.closed.Condition(u"M"), numbers),
        close, t.closed.company + u" ÇALIŞIYOR... "_s);
    try {
        // Runs only after the whole block has been calculated, so an error in a calculation leaves
        // none of these statements executed. Totals come first, then ledger cards and the sums,
        // then the carried premium amounts.
        for (StatementBlock* block : {&totals, &cards, &carries}) block->Execute();
    } catch (Exception& error) {
        // A failed block doesn't tell which employee caused the error, so the message names the
        // range. The bare throw passes on the same exception with its type.
        error.SetMessage(u"Personel: %1 - %2\r\n"_s.arg(numbers.first(), numbers.last()) + error.Message());
        throw;
    }
}

// The history of a leaver's last month was written when he left. It isn't written again, since his card may have
// changed since then.
Raw LacksHistoryOfExit(const QString& table) {
    // `table` must be the name or alias that the outer statement uses. A NULL exit date matches no
    // history row, so the condition holds for an employee without an exit. If the history of the
    // exit month exists, the condition fails for all of the employee's rows, not only for that
    // month.
    return {
        Sql(u"NOT EXISTS (SELECT SCG.AY FROM SICIL SC, SICILGECMIS SCG WHERE SC.ISYERI = %1.ISYERI AND SC.SICILNO = "
            "%1.SICILNO AND SCG.ISYERI = SC.ISYERI AND SCG.SICILNO = SC.SICILNO AND SCG.YIL = %2 AND SCG.AY = %3 AND "
            "SCG.AYICI = 0)",
            Raw(table), SqlYearOf(u"SC.CIKISTAR"_s), SqlMonthOf(u"SC.CIKISTAR"_s))};
}

}  // namespace

// The rows of the new month must exist before this runs, since KartxYaz only updates them and an
// UPDATE without a matching row does nothing.
void CloseEmployeeMonths(const CompanyTransfer& t) {
    // One object supplies the parameters to all blocks, because they depend on the company's month
    // and not on the employee.
    const TBordroGlobalQueries queries(t.closed);
    t.ForEachEmployeeGroup(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 ORDER BY SICILNO", t.closed.Condition()),
                           EmployeesInBlock,
                           [&](const QStringList& numbers) { CloseEmployees(t, queries.Parameters(), numbers); });
}

// Must run before SicilGecmisYaz, or it would delete the new rows. Both use the same condition, so
// a leaver's history that is kept here isn't inserted a second time there. Later months are
// deleted as well.
void SicilGecmisSil(const CompanyTransfer& t) {
    t.Execute(
        Sql(u"DELETE FROM SICILGECMIS WHERE %1 AND %2", FromMonthOn(t.closed), LacksHistoryOfExit(u"SICILGECMIS"_s)));
}

void SicilGecmisYaz(const CompanyTransfer& t) {
    using namespace CarriedColumns;
    // The same column lists build the INSERT and the SELECT, so their order agrees. Because of the
    // outer join, an employee month without a card still gets its history, with NULL in the card's
    // columns.
    t.Execute(
        Sql(u"INSERT INTO SICILGECMIS (%1, %2, S_YEDEK1) SELECT %3, %4, SICIL.MESLEGI FROM SICILAY M LEFT OUTER JOIN "
            "SICIL ON (SICIL.ISYERI = M.ISYERI AND SICIL.SICILNO = M.SICILNO) WHERE %5 AND %6",
            Raw(MonthHistoryColumns), Raw(CardHistoryColumns), Prefixed(u"M."_s, MonthHistoryColumns),
            Prefixed(u"SICIL."_s, CardHistoryColumns), t.closed.Condition(u"M"), LacksHistoryOfExit(u"M"_s)));
}
