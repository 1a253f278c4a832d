// SQL functions that the payroll engine provides to the suite's database, for statements that calculate many lines at
// once.

#include "framework/data/sql.h"
#include "framework/database/payroll_functions.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/union_dues.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/daily_hours.h"
#include "module/common/unchanged_payroll.h"
#include "module/common/wage_conversion.h"
#include "platform/runtime/rounding.h"

namespace {

using Arguments = std::span<const Variant>;

using Row = std::shared_ptr<TXQuery>;  // null when the select finds no row

Row ReadRow(const QString& select) {
    const Row query = std::make_shared<TXQuery>(nullptr);
    return query->RecSQL(select) ? query : nullptr;
}

// Reads a row that is the same for all employees, so a run reads it only once.
Row ReadDefinition(const QString& select) {
    return UnchangedPayroll::Once(select, [&] { return ReadRow(select); });
}

// The payroll line for which a function was called, and the rows from which its amount is calculated. They are read
// from base tables (TBL…), because the session may be in another company.
class RequestedLine {
public:
    explicit RequestedLine(Arguments a)
        : year(int(a[2].ToInt())),
          month(int(a[3].ToInt())),
          arguments_(a),
          ofCompany_(Sql(u"ISYERI = %1", a[0].ToText())),
          employee_(a[1].ToText()),
          item_{int(a[5].ToInt()), int(a[6].ToInt())},
          ofItem_(u" AND "_s + item_.Condition().text),
          sirket_(ReadDefinition(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY, GUNLUK_SAAT FROM TBLSIRKET WHERE "_s +
                                 ofCompany_)) {}

    Row ReadEmployeeMonth() const { return ReadEmployeeMonth(InMonth({year, month})); }
    // All lines of an employee share this row in a run, so it must not be changed.
    Row SharedEmployeeMonth() const {
        using Last = std::pair<QString, Row>;
        const auto last = UnchangedPayroll::Once(u"last employee-month"_s, [] { return std::make_shared<Last>(); });
        const QString key = Sql(u"%1 %2 %3 %4", Raw(OfEmployee()), year, month, arguments_[4].ToInt());
        if (last->first != key) *last = {key, ReadEmployeeMonth()};
        return last->second;
    }
    // Returns the employee's current month. If he has left, it is put together from the wage on his card and the wage
    // code of the past month that is calculated. An amount in foreign currency on the card may be outdated, so it is
    // used only if it is higher than that month's.
    Row CurrentEmployeeMonth() const {
        if (!sirket_) return nullptr;
        const YearMonth current = CompanyMonth::Current(*sirket_);
        if (const Row own = ReadEmployeeMonth(InMonth(current))) return own;
        const Row card = ReadRow(
            Sql(u"SELECT %1 YIL, %2 AY, M.AYICI, M.HESAPKODU, S.SICUCRET_NEVI UCRET_NEVI, S.SICUCRETI UCRETI, "
                "S.SICNETTENGIT NETTENGIT, S.SICNETI NETI, CASE WHEN S.SICDOVIZ_MAAS > M.DOVIZ_MAAS THEN "
                "S.SICDOVIZ_CINSI ELSE 0 END DOVIZ_CINSI, S.SICDOVIZ_MAAS DOVIZ_MAAS "
                "FROM TBLSICILAY M, TBLSICIL S WHERE S.ISYERI = M.ISYERI AND S.SICILNO = M.SICILNO AND M.%3 AND "
                "M.SICILNO = %4 AND M.AYICI = 0 AND %5",
                current.year, current.month, Raw(ofCompany_), employee_, Raw(InMonth({year, month}))));
        if (card && Text(*card, u"UCRET_NEVI").isEmpty())
            card->FieldByName(u"UCRET_NEVI")->SetAsString(LastWageKind(arguments_[0].ToText(), employee_));
        return card;
    }
    // Returns the employee's requested month, or else the latest one before it, or else the first one after it.
    Row NearestEmployeeMonth() const {
        if (const Row own = ReadEmployeeMonth()) return own;
        const int period = PeriodNumber(year, month);
        const Row before = ReadEmployeeMonth(Sql(u"M.YIL * 12 + M.AY < %1 ORDER BY M.YIL DESC, M.AY DESC", period));
        return before ? before : ReadEmployeeMonth(Sql(u"M.YIL * 12 + M.AY > %1 ORDER BY M.YIL, M.AY", period));
    }

    // An item with its wage code, as the employee's code defined it in a certain month.
    struct Definition {
        Row code;
        Row item;
        explicit operator bool() const { return code && item; }
    };
    Definition ItemOf(const TDataSet& sicilAy) const {
        const QString ofCode = OfCodeInMonth(sicilAy);
        return {ReadCode(ofCode), ReadDefinition(u"SELECT * FROM TBLHESAPDET WHERE "_s + ofCode + ofItem_)};
    }
    Definition SeveranceItemOf(const TDataSet& sicilAy) const {
        return {ReadCode(OfCodeInMonth(sicilAy)),
                ReadDefinition(u"SELECT * FROM KIDEMDET WHERE "_s + OfCodeName(sicilAy) + ofItem_)};
    }
    double DailyHoursOf(const Definition& definition) const { return GetDailyHours(*definition.code, *sirket_); }

    double StoredAmount() const { return SumOfLines(u"TUTAR"_s, Sql(u" AND AYICI = %1", arguments_[4].ToInt())); }
    double PaidInAllParts() const { return SumOfLines(u"TUTAR"_s); }
    double PaidInEarlierParts() const { return SumOfLines(u"TUTAR"_s, u" AND AYICI > 0"_s); }
    double NetPaidInAllParts() const { return SumOfLines(u"CASE WHEN NETI > 0 THEN NETI ELSE TUTAR END"_s); }

    // Whether the line gets a new amount in any case. While the month's fixed items are due, only items with a formula
    // or an unknown multiplier may keep their amount.
    bool IsAlwaysCalculated(const TDataSet& item) const {
        if (arguments_[7].ToInt() != 0 || arguments_[8].ToInt() != 1) return false;
        const QLatin1Char carpan(Letter(item, u"CARPAN", ' '));
        return ValueMultipliers.contains(carpan) || MonthlyMultipliers.contains(carpan);
    }
    // Calculates the line's amount. If the item isn't due now, the amount is `unchanged`.
    double CalculateAmount(const Definition& definition, const TDataSet& sicilAy, double unchanged) const {
        const auto line = ScratchLine();
        line->FieldByName(u"DEGER")->SetAsFloat(arguments_[9].ToDouble());
        line->FieldByName(u"TUTAR")->SetAsFloat(unchanged);
        CalculateLineAmount({*line, *definition.item, sicilAy, sicilAy, *definition.code, *sirket_, year, month},
                            arguments_[7].ToInt() != 0, int(arguments_[8].ToInt()));
        return Amount(*line, u"TUTAR");
    }
    double CalculateYearlyAmount(const Definition& definition, const TDataSet& sicilAy) const {
        TXQuery fixedAmounts(nullptr);
        if (!FollowsFromWage(*definition.item))
            fixedAmounts.RecSQL(u"SELECT * FROM TBLSABITKYK WHERE "_s + OfEmployee());
        const auto line = ScratchLine();
        CalculateLineAmountByCarpan({*line, *definition.item, sicilAy, sicilAy, *definition.code, *sirket_},
                                    fixedAmounts);
        return Amount(*line, u"TUTAR");
    }

    const int year;
    const int month;

private:
    static QString InMonth(YearMonth month) { return Sql(u"M.YIL = %1 AND M.AY = %2", month.year, month.month); }
    // Reads the employee-month with the columns of the card that are needed.
    Row ReadEmployeeMonth(const QString& period) const {
        if (!sirket_) return nullptr;
        return ReadRow(Sql(
            u"SELECT S.ISYERI, S.SICILNO, S.CIKISTAR, M.YIL, M.AY, M.AYICI, M.HESAPKODU, M.ISCI_MEMUR, M.UCRET_NEVI, "
            "M.UCRETI, M.NETTENGIT, M.NETI, M.DOVIZ_CINSI, M.DOVIZ_MAAS, M.COCUK_ADEDI, M.OKUL_ONCESI_COCUK, "
            "M.ILKOKUL_COCUK, M.ORTA_COCUK, M.LISE_COCUK, M.YUKSEK_COCUK, M.MEDENIHAL, M.SENDIKA, M.BORCTAK, "
            "M.BORCFAIZ FROM TBLSICILAY M, TBLSICIL S WHERE S.ISYERI = M.ISYERI AND S.SICILNO = M.SICILNO AND M.%1 AND "
            "M.SICILNO = %2 AND "
            "M.AYICI = %3 AND %4",
            Raw(ofCompany_), employee_, arguments_[4].ToInt(), Raw(period)));
    }
    static Row ReadCode(const QString& ofCode) {
        return ReadDefinition(u"SELECT GUNLUK_SAAT, COCUK_LIM FROM TBLHESAP WHERE "_s + ofCode);
    }
    double SumOfLines(const QString& amount, const QString& ofPart = {}) const {
        return ReadNumber(Sql(u"SELECT SUM(%1) FROM TBLPUANTAJ WHERE %2 AND YIL = %3 AND AY = %4%5", Raw(amount),
                              Raw(OfEmployee()), year, month, Raw(ofPart + ofItem_)));
    }
    std::unique_ptr<TDataSet> ScratchLine() const {
        return MakeScratchLine(arguments_[0].ToText(), arguments_[1].ToText(), item_);
    }

    QString OfEmployee() const { return Sql(u"%1 AND SICILNO = %2", Raw(ofCompany_), employee_); }
    QString OfCodeName(const TDataSet& sicilAy) const {
        return Sql(u"%1 AND HESAPKODU = %2", Raw(ofCompany_), Text(sicilAy, u"HESAPKODU"));
    }
    QString OfCodeInMonth(const TDataSet& sicilAy) const {
        return Sql(u"%1 AND YIL = %2 AND AY = %3 AND AYICI = %4", Raw(OfCodeName(sicilAy)), Count(sicilAy, u"YIL"),
                   Count(sicilAy, u"AY"), Count(sicilAy, u"AYICI"));
    }

    const Arguments arguments_;
    const QString ofCompany_;
    const QString employee_;
    const ItemKey item_;
    const QString ofItem_;
    const Row sirket_;
};

double LineAmount(const RequestedLine& line) {
    const Row month = line.SharedEmployeeMonth();
    if (!month) return 0;
    const RequestedLine::Definition definition = line.ItemOf(*month);
    if (!definition) return 0;
    if (line.IsAlwaysCalculated(*definition.item)) return line.CalculateAmount(definition, *month, 0);
    const double stored = line.StoredAmount();
    // The amount of a formula is set later, when the formulas run.
    return Text(*definition.item, u"CARPAN") == u"X" ? stored : line.CalculateAmount(definition, *month, stored);
}

// Whether an item that doesn't depend on the wage is defined as net. Its calculated amount is a net, and the difference
// payroll finds the gross of the difference afterwards.
bool IsNetItem(const TDataSet& item) {
    return IsPay(Count(item, u"TIP")) && Count(item, u"IYEDEK2") == 1 && !FollowsFromWage(item);
}

// Returns by how much today's wage and definitions give more than was paid. Everything else is taken as it was in the
// past month: its working days, the employee's family and years of service, and whether the item was due.
double AmountOwedOnLine(const RequestedLine& line, bool ofAllItems) {
    const Row then = line.ReadEmployeeMonth();
    const Row now = line.CurrentEmployeeMonth();
    if (!then || !now) return 0;
    const RequestedLine::Definition today = line.ItemOf(*now);
    if (!today || Text(*today.item, u"CARPAN") == u"X" || !(ofAllItems || FollowsFromWage(*today.item))) return 0;
    ConvertWageToPastTerms(*then, *now, line.DailyHoursOf(today));

    const auto amountAt = [&](double wage, const RequestedLine::Definition& definition) {
        then->FieldByName(u"UCRETI")->SetAsFloat(wage);
        return line.CalculateAmount(definition, *then, 0);
    };
    const auto owedAt = [&](QStringView wage) { return amountAt(Amount(*now, wage), today); };
    if (HasNetDifference(*then, *now))
        if (const RequestedLine::Definition earlier = line.ItemOf(*then); earlier && FollowsFromWage(*earlier.item))
            return ZeroIfNegative(owedAt(u"NETI") - amountAt(Amount(*then, u"NETI"), earlier));
    // Fixed union dues don't depend on the wage, so a difference payroll deducts none.
    if (Letter(*today.item, u"CARPAN") == 'E' && HasFixedUnionDues(*then)) return 0;
    const double wageThen = Amount(*then, u"UCRETI");
    const double owed = owedAt(u"UCRETI");
    // The parts of a month may have paid a wage in a foreign currency at different exchange rates, which is no raise.
    // So the amount owed now is compared with the amount calculated from the past wage, not with the paid amount.
    if (Count(*then, u"DOVIZ_CINSI") > 0 && FollowsFromWage(*today.item) && line.PaidInEarlierParts() != 0)
        if (const RequestedLine::Definition earlier = line.ItemOf(*then))
            return ZeroIfNegative(owed - amountAt(wageThen, earlier));
    const double missing = owed - (IsNetItem(*today.item) ? line.NetPaidInAllParts() : line.PaidInAllParts());
    // Without a raise, a few missing cents are only what SettleWageRounding took off the line so that all days add up
    // to the monthly wage.
    constexpr double largestLeftover = 0.045;
    const bool countsDays = FollowsFromWage(*today.item) && Letter(*today.item, u"SSK_GUN") != 'H';
    if (countsDays && missing > 0 && missing < largestLeftover && amountAt(wageThen, today) == owed) return 0;
    return ZeroIfNegative(missing);
}

// TUTARHESAPLA(isyeri, sicilno, yil, ay, ayici, tip, sira_no, hesaplandi, hesaplanacak, deger, fark, decimals, hepsi):
// the amount of a payroll line, or with `fark` 'E' what a difference payroll owes on it.
Variant TutarHesapla(Arguments a, EmbeddedReader&) {
    const RequestedLine line(a);
    const bool isDifference = a[10].ToText() == u"E";
    const double amount = isDifference ? AmountOwedOnLine(line, a[12].ToText() != u"H") : LineAmount(line);
    return RoundHalfAway(amount, int(a[11].ToInt()));
}

// KIDTUTARHESAPLA(isyeri, sicilno, yil, ay, ayici, tip, sira_no, decimals): the yearly amount of a severance item.
Variant KidTutarHesapla(Arguments a, EmbeddedReader&) {
    const RequestedLine line(a);
    const Row month = line.NearestEmployeeMonth();
    if (!month) return 0.0;
    const RequestedLine::Definition definition = line.SeveranceItemOf(*month);
    return definition ? RoundHalfAway(line.CalculateYearlyAmount(definition, *month), int(a[7].ToInt())) : 0.0;
}

// HARCMUAFBUL(isyeri, sicilno, yil, ay, ulke): the tax-free travel allowance per day, which depends on the employee's
// wage.
Variant HarcMuafBul(Arguments a, EmbeddedReader&) {
    const QString company = a[0].ToText();
    const QString month = Sql(u" AND YIL = %1 AND AY = %2", a[2].ToInt(), a[3].ToInt());
    TXQuery brackets(nullptr);
    TXQuery wage(nullptr);
    if (!brackets.RecSQL(
            Sql(u"SELECT * FROM HARCIRAH WHERE ISYERI = %1%2 AND ULKE = %3", company, Raw(month), a[4].ToText())) ||
        !wage.RecSQL(Sql(u"SELECT S.UCRETI, S.UCRET_NEVI, C.GUNLUK_SAAT FROM TBLSICILAY S, TBLSIRKET C WHERE C.ISYERI "
                         "= S.ISYERI AND S.AYICI = 0 AND S.ISYERI = %1%2 AND S.SICILNO = %3",
                         company, Raw(month), a[1].ToText())))
        return 0.0;
    const double monthly =
        ToMonthlyWage(Letter(wage, u"UCRET_NEVI", 'A'), Amount(wage, u"UCRETI"), Amount(wage, u"GUNLUK_SAAT"), 30);
    for (int bracket = 1; bracket <= 8; ++bracket)
        if (Amount(brackets, u"DILIM%1"_s.arg(bracket)) >= monthly) return Amount(brackets, u"DEGER%1"_s.arg(bracket));
    // Without bracket limits, the first amount holds for every wage.
    return Amount(brackets, u"DILIM1") <= 0 ? Amount(brackets, u"DEGER1") : 0.0;
}

const bool isRegistered = [] {
    SetPayrollFunction(u"TUTARHESAPLA", TutarHesapla);
    SetPayrollFunction(u"KIDTUTARHESAPLA", KidTutarHesapla);
    SetPayrollFunction(u"HARCMUAFBUL", HarcMuafBul);
    return true;
}();

}  // namespace
