// Functions that the suite's database asks the payroll engine for, in statements that calculate many lines at once.

#include "framework/data/xquery.h"
#include "framework/database/payroll_functions.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/line_amounts.h"
#include "module/engine/parameter_row.h"
#include "module/engine/payroll_numbers.h"
#include "module/engine/wage_conversion.h"
#include "platform/runtime/rounding.h"

namespace {

using Arguments = std::span<const Variant>;

// The rows that an amount follows from. Base tables: the session's company may be another.
class LineOfEmployee {
public:
    // Members are initialised in the order of their declaration, not of this list, so `line_` has
    // to stay declared after `tip` and `siraNo`, which its initialiser reads. `company_` and
    // `employee_` already hold quoted SQL literals and go into statements as they are.
    explicit LineOfEmployee(Arguments a)
        : company_(QuotedSQLStr(a[0].ToText())),
          employee_(QuotedSQLStr(a[1].ToText())),
          year(int(a[2].ToInt())),
          month(int(a[3].ToInt())),
          part(int(a[4].ToInt())),
          tip(int(a[5].ToInt())),
          siraNo(int(a[6].ToInt())),
          line_(MakeScratchLine(a[0].ToText(), a[1].ToText(), tip, siraNo)) {}

    // Of the period; where another will do the latest before it, or else the first after it.
    bool ReadEmployee(bool orAnother) {
        // The statement ends before the comparison, so that =, < or > and the period can follow.
        // YIL * 12 + AY keeps months in order over the turn of a year: December 2024 is 24300,
        // January 2025 is 24301. PeriodNumber has to count in the same way.
        const QString months =
            u"SELECT * FROM TBLSICILAY WHERE %1 AND AYICI = %2 AND YIL * 12 + AY "_s.arg(OfEmployee()).arg(part);
        const QString period = QString::number(PeriodNumber(year, month));
        const bool found =
            sicilAy.RecSQL(months + u"= "_s + period) ||
            (orAnother && (sicilAy.RecSQL(months + u"< "_s + period + u" ORDER BY YIL DESC, AY DESC"_s) ||
                           sicilAy.RecSQL(months + u"> "_s + period + u" ORDER BY YIL, AY"_s)));
        // The wage code's row is read last, because its key comes from the month that was found in
        // `sicilAy`. If that is another month than the requested one, the code's rules are also
        // those of that other month.
        return found && sicil.RecSQL(u"SELECT * FROM TBLSICIL WHERE "_s + OfEmployee()) &&
               sirket.RecSQL(u"SELECT * FROM TBLSIRKET WHERE ISYERI = "_s + company_) &&
               hesap.RecSQL(u"SELECT * FROM TBLHESAP WHERE "_s + OfCode(sicilAy));
    }
    // Needs ReadEmployee first: the wage code and its period are taken from `sicilAy`.
    bool ReadItem() { return item.RecSQL(u"SELECT * FROM TBLHESAPDET WHERE "_s + OfCode(sicilAy) + OfItem()); }
    // Severance items are kept without a period, so only the wage code of the month that was found
    // matters.
    bool ReadSeveranceItem() {
        return item.RecSQL(u"SELECT * FROM KIDEMDET WHERE ISYERI = %1 AND HESAPKODU = %2"_s.arg(
                               company_, QuotedSQLStr(Text(sicilAy, u"HESAPKODU"))) +
                           OfItem());
    }
    // Looks in the period that `year` and `month` hold at the time of the call, and doesn't need
    // ReadEmployee. Without a stored line the amount is 0. `column` goes into the statement
    // unquoted.
    double StoredAmount(const QString& column) {
        TXQuery stored(nullptr);
        return stored.RecSQL(u"SELECT %1 FROM TBLPUANTAJ WHERE %2 AND YIL = %3 AND AY = %4 AND AYICI = %5%6"_s.arg(
                   column, OfEmployee(), QString::number(year), QString::number(month), QString::number(part),
                   OfItem()))
                   ? stored.Field(0)->AsFloat()
                   : 0;
    }
    QString OfEmployee() const { return u"ISYERI = %1 AND SICILNO = %2"_s.arg(company_, employee_); }
    TDataSet& Line() { return *line_; }
    LineRows Rows() { return {*line_, item, sicil, sicilAy, hesap, sirket}; }
    double Result(const Variant& decimals) { return RoundHalfAway(Amount(*line_, u"TUTAR"), int(decimals.ToInt())); }

private:
    const QString company_;
    const QString employee_;

public:
    // Not constant, because TutarHesapla moves a difference payroll to the company's current
    // month.
    int year;
    int month;
    const int part;
    const int tip;
    const int siraNo;
    TXQuery item{nullptr}, sicil{nullptr}, sicilAy{nullptr}, hesap{nullptr}, sirket{nullptr};

private:
    const std::unique_ptr<TDataSet> line_;

    // Starts with AND, so it can only follow another condition.
    QString OfItem() const { return u" AND TIP = %1 AND SIRA_NO = %2"_s.arg(tip).arg(siraNo); }
    QString OfCode(const TDataSet& sicilAy_) const {
        return u"ISYERI = %1 AND HESAPKODU = %2 AND YIL = %3 AND AY = %4 AND AYICI = %5"_s.arg(
            company_, QuotedSQLStr(Text(sicilAy_, u"HESAPKODU")), Text(sicilAy_, u"YIL"), Text(sicilAy_, u"AY"),
            Text(sicilAy_, u"AYICI"));
    }
};

// TUTARHESAPLA(isyeri, sicilno, yil, ay, ayici, tip, sira_no, hesaplandi, hesaplanacak, deger, fark, decimals, hepsi).
// Of a difference payroll it is what the current wage gives beyond that of the earlier month.
Variant TutarHesapla(Arguments a, EmbeddedReader&) {
    LineOfEmployee of(a);
    const bool difference = a[10].ToText() == u"E";
    // Has to be read before the period is moved below, since it is the amount of the earlier month
    // that the difference is measured against.
    const double stored = of.StoredAmount(u"TUTAR"_s);
    if (difference) {
        TXQuery current(nullptr);
        if (!current.RecSQL(u"SELECT SIMDIKIYIL, SIMDIKIAY FROM TBLSIRKET WHERE ISYERI = "_s +
                            QuotedSQLStr(a[0].ToText())))
            return 0.0;
        of.year = int(current.Field(0)->AsInteger());
        of.month = int(current.Field(1)->AsInteger());
    }
    // Unlike for severance, no neighbouring month will do: without a row for exactly this period
    // the amount is 0.
    if (!of.ReadEmployee(false) || !of.ReadItem()) return 0.0;
    const char kind = Letter(of.item, u"CARPAN", 0);
    const bool ofWage = kind != 0 && std::string_view("UAGSE").find(kind) != std::string_view::npos;
    // With 'H' as the last argument, a difference payroll covers only the wage kinds listed above,
    // and other items give 0.
    if (difference && a[12].ToText() == u"H" && !ofWage) return 0.0;
    // A formula's script sets the amount afterwards.
    if (kind == 'X') return stored;
    // The calculation works on a scratch line, which starts with the caller's DEGER and the stored
    // amount. Result reads the new TUTAR from the same line, so nothing is written to the payroll.
    of.Line().FieldByName(u"DEGER")->SetAsFloat(a[9].ToDouble());
    of.Line().FieldByName(u"TUTAR")->SetAsFloat(stored);
    CalculateLineAmount(of.Rows(), a[7].ToInt() != 0, int(a[8].ToInt()));
    const double amount = of.Result(a[11]);
    // A difference is never negative: 1,000 stored and 1,200 now gives 200, but 900 now gives 0.
    return difference ? std::max(0.0, amount - stored) : amount;
}

// KIDTUTARHESAPLA(isyeri, sicilno, yil, ay, ayici, tip, sira_no, decimals): a severance item's amount in a year.
Variant KidTutarHesapla(Arguments a, EmbeddedReader&) {
    LineOfEmployee of(a);
    // The severance calculation passes the month of the exit, which may have no row for the
    // employee yet, so the nearest earlier or else later month is accepted.
    if (!of.ReadEmployee(true) || !of.ReadSeveranceItem()) return 0.0;
    TXQuery fixedAmounts(nullptr);
    // The result isn't checked, so an employee without fixed amounts is still calculated.
    fixedAmounts.RecSQL(u"SELECT * FROM TBLSABITKYK WHERE "_s + of.OfEmployee());
    CalculateLineAmountByCarpan(of.Rows(), fixedAmounts);
    return of.Result(a[7]);
}

// HARCMUAFBUL(isyeri, sicilno, yil, ay, ulke): the travel allowance a day that is free of tax, by the employee's wage.
Variant HarcMuafBul(Arguments a, EmbeddedReader&) {
    const QString company = QuotedSQLStr(a[0].ToText());
    const QString month = u" AND YIL = %1 AND AY = %2"_s.arg(a[2].ToInt()).arg(a[3].ToInt());
    TXQuery brackets(nullptr);
    TXQuery wage(nullptr);
    if (!brackets.RecSQL(u"SELECT * FROM HARCIRAH WHERE ISYERI = "_s + company + month + u" AND ULKE = "_s +
                         QuotedSQLStr(a[4].ToText())) ||
        !wage.RecSQL(u"SELECT S.UCRETI, S.UCRET_NEVI, C.GUNLUK_SAAT FROM TBLSICILAY S, TBLSIRKET C WHERE C.ISYERI = "
                     u"S.ISYERI AND "
                     "S.AYICI = 0 AND S.ISYERI = "_s +
                     company + month + u" AND S.SICILNO = "_s + QuotedSQLStr(a[1].ToText())))
        return 0.0;
    const double monthly =
        ToMonthlyWage(Letter(wage, u"UCRET_NEVI", 'A'), Amount(wage, u"UCRETI"), Amount(wage, u"GUNLUK_SAAT"), 30);
    // The first bracket whose limit reaches the wage decides, so the limits have to rise from
    // DILIM1 to DILIM8. With limits of 20,000 and 40,000, a wage of 20,000 takes the first and
    // 20,001 the second. A limit of 0 is passed over for a positive wage, and a wage above all
    // eight gets 0.
    for (int bracket = 1; bracket <= 8; ++bracket)
        if (Amount(brackets, u"DILIM%1"_s.arg(bracket)) >= monthly) return Amount(brackets, u"DEGER%1"_s.arg(bracket));
    return 0.0;
}

// Initialising this constant enters the functions at start-up, without a call from elsewhere. The
// names are those that SQL statements use: the severance calculation asks for KIDTUTARHESAPLA in
// its query, with its arguments in the order described above.
const bool entered = [] {
    SetPayrollFunction(u"TUTARHESAPLA", TutarHesapla);
    SetPayrollFunction(u"KIDTUTARHESAPLA", KidTutarHesapla);
    SetPayrollFunction(u"HARCMUAFBUL", HarcMuafBul);
    return true;
}();

}  // namespace
