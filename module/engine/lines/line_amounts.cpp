/*
 * Calculates the value, amount and net of a payroll line from the multiplier letter of its item.
 * MultiplierOf collects what the formulas need, then the factor comes from the steps for years of
 * service or else from the item itself, and the branch for the letter writes the result into the
 * line. CalculateLineAmount works with the gross wage, SetLineValueAndAmount with the net wage,
 * and CalculateLineAmountByCarpan with a number of months. Items with the letter X depend on a
 * function that must be registered before the first of them is calculated.
 */
#include "module/engine/lines/line_amounts.h"

#include <algorithm>
#include <optional>

#include "framework/data/sql.h"
#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/daily_hours.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/union_dues.h"
#include "module/common/unchanged_payroll.h"
#include "module/common/wage_conversion.h"
#include "platform/data/client_dataset.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/rounding.h"

namespace {

// One function serves the whole process. It is empty until RegisterAmountScript is called, and
// SetAmountByMultiplier throws when it meets an X item before that.
AmountScript amountScript;

// Stands in for the length of a month wherever no working days are looked up.
constexpr double UsualDays = 30;

// The values that the formulas of the multipliers need to calculate a line.
struct Multiplier {
    char kind = 0;      // the multiplier's letter; U is replaced by S or G
    double factor = 0;  // the item's factor for workers, or for civil servants
    char wageKind = 'A';
    double hours = 0;
    double days = UsualDays;
};

bool IsOneOf(char kind, std::string_view kinds) { return kinds.find(kind) != std::string_view::npos; }
bool IsOfKind(const TDataSet& HesapDet, QStringView kinds) {
    return kinds.contains(QLatin1Char(Letter(HesapDet, u"CARPAN", ' ')));
}

// `emptyKind` is the letter for an item without a multiplier. A blank matches no formula, so the
// line keeps its amount, while B makes it a fixed monthly amount.
Multiplier MultiplierOf(const LineRows& rows, char emptyKind) {
    Multiplier m{.kind = Letter(rows.HesapDet, u"CARPAN", emptyKind),
                 .wageKind = Letter(rows.SicilAy, u"UCRET_NEVI", 'A'),
                 .hours = GetDailyHours(rows.Hesap, rows.Sirket)};
    m.kind = WageMultiplier(m.kind, m.wageKind);
    return m;
}

// I for workers, M for civil servants. Items have a factor for each of the two, and none for any other letter.
char ScaleOf(const LineRows& rows) { return Letter(rows.SicilAy, u"ISCI_MEMUR", 'I'); }

double DefinedFactor(const LineRows& rows, char scale) {
    if (scale == 'I') return Amount(rows.HesapDet, u"ISCI");
    return scale == 'M' ? Amount(rows.HesapDet, u"MEMUR") : 0;
}

// Returns the factor of an item that grows with the years of service completed when the paid month began; nothing for
// other items.
std::optional<double> ServiceYearFactor(const LineRows& rows, char scale, const CompanyMonth& defined, YearMonth paid) {
    if (scale != 'I' && scale != 'M') return std::nullopt;
    const TDataSet& item = rows.HesapDet;
    const QString company = Text(item, u"ISYERI");
    // Both queries below use this key, so the check for steps and the choice of a step look at the
    // same item.
    const QString key =
        Sql(u"HESAPCALSURE.ISYERI=%1 AND HESAPCALSURE.HESAPKODU=%2 AND HESAPCALSURE.YIL=%3 AND HESAPCALSURE.AY=%4 AND "
            "HESAPCALSURE.AYICI=%5 AND %6",
            company, Text(item, u"HESAPKODU"), defined.year, defined.month, defined.part,
            ItemKey::OfRow(item).Condition(u"HESAPCALSURE"));
    // Few items have such steps, so a run queries them only once for all its employees.
    const QString steps = u"SELECT YILSAY FROM HESAPCALSURE WHERE "_s + key;
    if (!UnchangedPayroll::Once(steps, [&] { return TXQuery(nullptr).RecSQL(TXQuery::SQLWithNoLock(steps)); }))
        return std::nullopt;

    // The service is counted up to the first day of the paid month, so a year completed later in
    // that month doesn't raise the factor yet. It differs by employee, which is why this part
    // isn't shared like the check above.
    const QString service = Sql(u"%1CALISMASURE(%2,%3,(SELECT HANGIYILSAY FROM KODPRM WHERE ISYERI=%2),%4)",
                                Raw(GetDboPrefix()), company, Text(rows.Sicil, u"SICILNO"), SqlDate(paid.FirstDay()));
    TXQuery query(nullptr);
    // The highest step that the service has reached applies. With steps at 1, 5 and 10 years, 7
    // years of service give the factor of step 5. Below the first step there is no row, and the
    // caller falls back to the item's own factor.
    if (!query.RecSQL(TXQuery::SQLWithNoLock(
            Sql(u"SELECT ISCICARPAN,MEMURCARPAN FROM HESAPCALSURE Where %1 AND HESAPCALSURE.YILSAY=(SELECT MAX(YILSAY) "
                "FROM HESAPCALSURE WHERE %1 AND YILSAY<=%2)",
                Raw(key), Raw(service)))))
        return std::nullopt;
    return Amount(query, scale == 'I' ? u"ISCICARPAN" : u"MEMURCARPAN");
}

// 0.33 and 0.66 stand for thirds.
double ExactThirds(double factor) {
    // Without this, 30 days at 100 with a factor of 0.33 would pay 990 instead of 1000. The bounds
    // are inclusive, so a real factor of 0.34 becomes a third as well.
    if (factor >= 0.33 && factor <= 0.34) return 1.0 / 3;
    if (factor >= 0.66 && factor <= 0.67) return 2.0 / 3;
    return factor;
}

double WorkingDays(const TDataSet& item, YearMonth month) {
    const QString select = Sql(u"SELECT CALISMAGUNU FROM AYCALGUN WHERE ISYERI=%1 AND YIL=%2 AND AY=%3",
                               Text(item, u"ISYERI"), month.year, month.month);
    return UnchangedPayroll::Once(select, [&] {
        TXQuery query(nullptr);
        // A month without a row in AYCALGUN counts as 30 days.
        return query.RecSQL(select) ? query.Field(0)->AsFloat() : UsualDays;
    });
}

// The first setting takes precedence: it keeps items with SSK_GUN H at 30 days even if one of the
// other two is on.
bool CountsWorkingDays(const TDataSet& item) {
    if (GetSetting_AYCALGUN2() && Letter(item, u"SSK_GUN") == 'H') return false;
    return MirvalenFlag("GVDENSSKDUSME") || GetSetting_AYCALGUN();
}

// The column of the employee-month with the number of children that a multiplier pays for; empty for other multipliers.
QStringView ChildrenColumn(char kind) {
    switch (kind) {
        case 'C': return u"COCUK_ADEDI";
        case 'O': return u"OKUL_ONCESI_COCUK";
        case 'I': return u"ILKOKUL_COCUK";
        case 'R': return u"ORTA_COCUK";
        case 'L': return u"LISE_COCUK";
        case 'K': return u"YUKSEK_COCUK";
        default: return {};
    }
}

int CountedChildren(const LineRows& rows, char kind) {
    const int children = Count(rows.SicilAy, ChildrenColumn(kind));
    const int limit = Count(rows.Hesap, u"COCUK_LIM");
    // A limit of 0 means no limit. With a limit of 2, an employee with 3 children is paid for 2.
    return limit > 0 ? std::min(children, limit) : children;
}

bool IsMarried(const LineRows& rows) { return Letter(rows.SicilAy, u"MEDENIHAL") == 'E'; }

double DebtInstalment(const LineRows& rows) {
    // BORCFAIZ is a percentage: an instalment of 1000 with 5 gives 1050.
    return Amount(rows.SicilAy, u"BORCTAK") * (1 + Amount(rows.SicilAy, u"BORCFAIZ") / 100);
}

// Converts the wage to that of a month, a day or an hour, as the multiplier needs it. An hourly wage is 0 without daily
// hours.
double ConvertWage(const Multiplier& m, double wage) {
    // The letter must have gone through WageMultiplier before. Whatever is neither A nor G is
    // treated as hourly.
    switch (m.kind) {
        case 'A': return ToMonthlyWage(m.wageKind, wage, m.hours, m.days);
        case 'G': return WageToDaily(m.wageKind, wage, m.days, m.hours);
        default: return ToHourlyWage(m.wageKind, wage, m.hours, m.days);
    }
}

// Whether the item is paid in `month`. It isn't when the item belongs to another month, or when the employee has left
// before.
bool IsPaidIn(const LineRows& rows, YearMonth month) {
    // A YARDIMAYI of 0 means that the item is paid in every month. Someone who leaves on the first
    // day of the month is still paid, because only an earlier exit counts as before it.
    const int allowanceMonth = Count(rows.HesapDet, u"YARDIMAYI");
    if (allowanceMonth != 0 && allowanceMonth != month.month) return false;
    const TDateTime exit = rows.Sicil.FieldByName(u"CIKISTAR")->AsDateTime();
    return !IsDateSet(exit) || exit >= month.FirstDay();
}

void Set(const LineRows& rows, QStringView column, double value) { rows.Line.FieldByName(column)->SetAsFloat(value); }
void RoundLine(const LineRows& rows) { Set(rows, u"TUTAR", RoundAmount(Amount(rows.Line, u"TUTAR"))); }

// A value of 30 with a daily wage of 100 and a factor of 1 gives 3000. For an agreed net wage,
// NETI is calculated from the same value and factor, so that the gross and the net of the line
// describe the same days.
void SetAmountByWage(const LineRows& rows, const Multiplier& m) {
    const auto amountOf = [&](QStringView wage) {
        return Amount(rows.Line, u"DEGER") * ConvertWage(m, Amount(rows.SicilAy, wage)) * m.factor;
    };
    Set(rows, u"TUTAR", amountOf(u"UCRETI"));
    if (IsYes(rows.SicilAy, u"NETTENGIT") && Amount(rows.SicilAy, u"NETI") > 0) Set(rows, u"NETI", amountOf(u"NETI"));
}

void SetAmountForChildren(const LineRows& rows, const Multiplier& m, bool fixedItemsDue) {
    if (!fixedItemsDue) return Set(rows, u"DEGER", 0);
    // With GUNHES X, the number already in the line counts instead of the children on the
    // employee's row. COCUK_LIM isn't applied to it.
    if (Letter(rows.HesapDet, u"GUNHES") != 'X') Set(rows, u"DEGER", CountedChildren(rows, m.kind));
    Set(rows, u"TUTAR", Count(rows.Line, u"DEGER") * m.factor);
}

// The order matters. Wage, quantity and formula items are calculated on every call, whereas the
// letters in the switch are fixed amounts that must stay untouched unless they are due. Items for
// children come before that check because they handle the case themselves.
void SetAmountByMultiplier(const LineRows& rows, const Multiplier& m, bool fixedItemsDue) {
    if (IsTimeMultiplier(m.kind)) return SetAmountByWage(rows, m);
    if (IsOneOf(m.kind, "MH")) return Set(rows, u"TUTAR", Amount(rows.Line, u"DEGER") * m.factor);
    if (!ChildrenColumn(m.kind).isEmpty()) return SetAmountForChildren(rows, m, fixedItemsDue);
    if (m.kind == 'X') {
        if (!amountScript)
            throw Exception(u"Formülle hesaplanan kalemlerin tutarı bulunamıyor. Sistem yöneticinize başvurunuz."_s);
        return Set(rows, u"TUTAR", amountScript(rows.HesapDet, Text(rows.Sicil, u"SICILNO")));
    }
    if (!fixedItemsDue) return;
    switch (m.kind) {
        case 'B': return Set(rows, u"TUTAR", m.factor);
        case 'V': return Set(rows, u"TUTAR", IsMarried(rows) ? m.factor : 0);
        case 'E': return Set(rows, u"TUTAR", CalculateUnionDues(rows.SicilAy, m.days, m.hours));
        case 'T': return Set(rows, u"TUTAR", DebtInstalment(rows));
    }
}

double DaysForLeavePay() {
    if (!MirvalenFlag("IZINGUNHESKATSAYI")) return UsualDays;
    const FormatSettings& format = ProcessFormat();
    // Where a point separates thousands and a comma decimals, 26.5 becomes 26,5 and is read as a
    // fraction.
    return TextToFloat(MirvalenText("IZINGUNHESKATSAYI").replace(format.thousandSeparator, format.decimalSeparator));
}

// Pays leave only after the months of service that the company requires. If the company wants it so, the amount follows
// from the employee's average wage of the months before.
void SetLeaveAmount(const LineRows& rows, YearMonth month) {
    const TDataBaseType database = Session().DataBaseType();
    // On other databases, or without a required number of months, the amount from the multiplier
    // stands.
    if ((database != dtMsSQL && database != dtOracle) || !MirvalenFlag("MINIZINHAKAY")) return;
    const QString employee =
        Sql(u"SICIL.ISYERI=%1 AND SICIL.SICILNO=%2", Text(rows.HesapDet, u"ISYERI"), Text(rows.Sicil, u"SICILNO"));
    // A month counts as 30 days here, so 12 months before 1 January 2024 is 6 January 2023.
    // Whoever joined by that day has served long enough.
    const auto monthsBefore = [month](qint64 months) { return month.FirstDay() - UsualDays * double(months); };

    TXQuery query(nullptr);
    if (!query.RecSQL(Sql(u"SELECT SICILNO FROM SICIL WHERE %1 AND GIRISTAR<=%2", Raw(employee),
                          SqlDate(monthsBefore(TextToIntStrict(MirvalenText("MINIZINHAKAY")))))))
        return Set(rows, u"TUTAR", 0);
    if (!MirvalenFlag("IZINORT")) return;

    // A month belongs to the period only if its first day does.
    const DateParts from = DecodeDate(monthsBefore(TextToIntStrict(MirvalenText("IZINORT")) + 1));
    // One month more was subtracted above because the first month is usually cut. With an IZINORT
    // of 3 and May 2024, 120 days back is 2 January. January has then begun already, so the
    // average covers February to April.
    const int firstMonth = PeriodNumber(from.year, from.month) + (from.day > 1 ? 1 : 0);
    query.RecSQL(
        Sql(u"SELECT SUM(UCRETI), COUNT(AY) FROM SICILAY, SICIL WHERE SICIL.ISYERI=SICILAY.ISYERI AND "
            "SICIL.SICILNO=SICILAY.SICILNO AND %1 AND YIL*12+AY>=%2 AND YIL*12+AY<%3",
            Raw(employee), firstMonth, PeriodNumber(month.year, month.month)));
    const double months = query.Field(1)->AsFloat();
    // Without earlier months there is no average, and the amount from the multiplier stays.
    if (months == 0) return;
    const double average = query.Field(0)->AsFloat() / months;
    // An average of 9000 and 10 days of leave give 3000 when a month has 30 days.
    Set(rows, u"TUTAR", RoundAmount(Divide(average * Amount(rows.Line, u"DEGER"), DaysForLeavePay())));
}

// Returns the fixed amount that the employee gets every month for the line's item; 0 when he has none.
double FixedAmountOf(const TDataSet& line, TDataSet& SabitKyk) {
    const auto isSame = [&](QStringView key) { return CompareAsDatabase(Text(SabitKyk, key), Text(line, key)) == 0; };
    // The search starts from the first row each time and moves the cursor of SabitKyk, so a caller
    // can't rely on its position afterwards.
    for (SabitKyk.First(); !SabitKyk.Eof(); SabitKyk.Next())
        if (isSame(u"ISYERI") && isSame(u"SICILNO") && isSame(u"TIP") && isSame(u"SIRA_NO"))
            return Amount(SabitKyk, u"TUTAR");
    return 0;
}

}  // namespace

// The value, amount and net are left unset, and the caller fills them. The texts and numbers set
// here are the key by which FixedAmountOf and ItemKey recognise a line.
std::unique_ptr<TDataSet> MakeScratchLine(const QString& Isyeri, const QString& SicilNo, ItemKey item) {
    auto line = std::make_unique<TClientDataSet>();
    line->FieldDefs = {{u"ISYERI"_s, ftString, 8}, {u"SICILNO"_s, ftString, 15}, {u"TIP"_s, ftInteger},
                       {u"SIRA_NO"_s, ftInteger},  {u"DEGER"_s, ftFloat},        {u"TUTAR"_s, ftFloat},
                       {u"NETI"_s, ftFloat}};
    line->Open();
    line->Insert();
    line->FieldByName(u"ISYERI")->SetAsString(Isyeri);
    line->FieldByName(u"SICILNO")->SetAsString(SicilNo);
    line->FieldByName(u"TIP")->SetAsInteger(item.kind);
    line->FieldByName(u"SIRA_NO")->SetAsInteger(item.number);
    return line;
}

void RegisterAmountScript(AmountScript script) { amountScript = std::move(script); }

// The letters AG become 'A','G', ready for an IN list. An empty list of letters gives an empty
// text, which IN doesn't accept.
Raw QuotedLettersSql(QStringView letters) {
    QStringList quoted;
    for (const QChar letter : letters) quoted.append(Sql(u"%1", letter));
    return {quoted.join(u',')};
}

bool FollowsFromWage(const TDataSet& HesapDet) { return IsOfKind(HesapDet, WageMultipliers); }

// The check for an empty text is needed because every string contains the empty one.
bool PaysByValue(const QString& carpan) { return !carpan.isEmpty() && ValueMultipliers.contains(carpan); }

bool IsFixedItem(const TDataSet& HesapDet) { return IsOfKind(HesapDet, MonthlyMultipliers); }

// The mark in IYEDEK2 isn't enough, since the letter must also allow a net. Formula items are
// tested separately because IsNetWithoutFormulaCondition uses NetMultipliers without them, and the
// two must agree on all other letters.
bool IsAgreedAsNet(const TDataSet& HesapDet) {
    return Count(HesapDet, u"IYEDEK2") == 1 && (IsOfKind(HesapDet, NetMultipliers) || IsOfKind(HesapDet, u"X"));
}

Raw IsNetWithoutFormulaCondition(QStringView table) {
    return {Sql(u"%1.IYEDEK2=1 AND %1.CARPAN IN (%2)", Raw(table.toString()), QuotedLettersSql(NetMultipliers))};
}

void CalculateLineAmount(const LineRows& Rows, bool Hesaplandi, int Hesaplanacak) {
    const TDataSet& item = Rows.HesapDet;
    // Fixed amounts are written only while the month is marked for calculation and hasn't been
    // calculated yet.
    const bool fixedItemsDue = Hesaplanacak == 1 && !Hesaplandi;
    // An exemption has no multiplier to apply, so it takes its amount straight from the item and
    // leaves NETI alone.
    if (Count(Rows.Line, u"TIP") == Exemption) {
        if (fixedItemsDue) Set(Rows, u"TUTAR", Amount(item, u"GV_MUAF"));
        return;
    }

    const CompanyMonth defined = CompanyMonth::OfRow(item);
    // A caller can have a line calculated for another month than the one that defines the item.
    // The month of payment, the years of service and the working days then follow the paid month,
    // while the steps are read from the defining one.
    const YearMonth paid = Rows.Yil != 0 ? YearMonth{Rows.Yil, Rows.Ay} : YearMonth(defined);
    Multiplier m = MultiplierOf(Rows, ' ');
    if (IsPaidIn(Rows, paid)) {
        const char scale = ScaleOf(Rows);
        m.factor = ServiceYearFactor(Rows, scale, defined, paid).value_or(DefinedFactor(Rows, scale));
        if (!MirvalenFlag("CARPANDEGERISERBEST")) m.factor = ExactThirds(m.factor);
        if (CountsWorkingDays(item)) m.days = WorkingDays(item, paid);
        SetAmountByMultiplier(Rows, m, fixedItemsDue);
        RoundLine(Rows);
        // This must come after the multiplier has been applied, since it may replace that amount
        // by 0 or by one from the average wage.
        if (Letter(item, u"SSK_GUN") == 'I') SetLeaveAmount(Rows, paid);
    } else {
        // Clearing both prevents an amount from an earlier calculation from being paid. The net of
        // an item agreed as net becomes 0 below as well.
        Set(Rows, u"DEGER", 0);
        Set(Rows, u"TUTAR", 0);
    }
    // An amount that isn't due now stays unchanged. It may already be the gross of the line's net, so that net must
    // stay, too.
    const bool hasOwnNet =
        !fixedItemsDue && IsFixedItem(item) && Amount(Rows.Line, u"TUTAR") != 0 && Amount(Rows.Line, u"NETI") > 0;
    // A fixed item grossed up to 1400 for a net of 1000 keeps both when it isn't due. If NETI took
    // over the 1400, the next gross-up would start from a net that is too high. When the item is
    // due, TUTAR has just been set to the defined amount, which is the net.
    if (IsAgreedAsNet(item) && !hasOwnNet) Set(Rows, u"NETI", Amount(Rows.Line, u"TUTAR"));
}

void SetLineValueAndAmount(const LineRows& Rows, bool Hesaplandi, int Hesaplanacak) {
    const CompanyMonth current = CompanyMonth::Current(Rows.Sirket);
    Multiplier m = MultiplierOf(Rows, ' ');
    // Here the line stays as it is when nothing is payable, whereas CalculateLineAmount clears it.
    if (!IsPaidIn(Rows, current) || m.kind == ' ') return;

    if (IsTimeMultiplier(m.kind)) {
        const char scale = ScaleOf(Rows);
        m.factor = ServiceYearFactor(Rows, scale, current, current).value_or(ExactThirds(DefinedFactor(Rows, scale)));
        // The days come from AYCALGUN whatever CountsWorkingDays would say, with 30 if the month
        // has no row.
        m.days = WorkingDays(Rows.HesapDet, CompanyMonth::OfRow(Rows.HesapDet));
        const auto convert = m.kind == 'A' ? WageToMonthly : m.kind == 'G' ? WageToDaily : WageToHourly;
        const double net = convert(m.wageKind, Amount(Rows.SicilAy, u"NETI"), m.days, m.hours);
        // TUTAR holds a net at this point, and NETI isn't written. Ten days at a net daily wage of
        // 80 with a factor of 1 give 800, which still has to be grossed up.
        Set(Rows, u"TUTAR", Amount(Rows.Line, u"DEGER") * net * m.factor);
    } else {
        CalculateLineAmount(Rows, Hesaplandi, Hesaplanacak);
    }
    RoundLine(Rows);
}

void CalculateLineAmountByCarpan(const LineRows& Rows, TDataSet& SabitKyk) {
    const char scale = ScaleOf(Rows) == 'I' ? 'I' : 'M';
    const CompanyMonth month = CompanyMonth::OfRow(Rows.SicilAy);
    Multiplier m = MultiplierOf(Rows, 'B');
    m.factor = ServiceYearFactor(Rows, scale, month, month).value_or(DefinedFactor(Rows, scale));
    // YARDIMAYI is used as a number of months here, while IsPaidIn compares it with the calendar
    // month. At 0, the amounts below become 0.
    const double months = Amount(Rows.HesapDet, u"YARDIMAYI");
    const auto byWage = [&] { return months * ConvertWage(m, Amount(Rows.SicilAy, u"UCRETI")) * m.factor; };
    const auto set = [&](double amount) { Set(Rows, u"TUTAR", amount); };

    switch (m.kind) {
        case 'A': return set(byWage());
        case 'G': return set(byWage() * UsualDays);
        // The wage is hourly, so it is brought to a month first: 2 months at 20 an hour, with 7.5
        // hours a day and a factor of 1, give 9000.
        case 'S': return set(byWage() * UsualDays * m.hours);
        case 'M':
        case 'H': return set(months * m.factor);
        case 'E': return set(months * CalculateUnionDues(Rows.SicilAy, UsualDays, m.hours));
        case 'T': return set(months * DebtInstalment(Rows));
        case 'V':
            // An unmarried employee's line isn't set to 0 but keeps what it held.
            if (IsMarried(Rows)) set(months * m.factor);
            return;
        case 'B':
            // The factor of the item takes precedence, and the employee's own fixed amount is
            // looked up only if there is none. If both are missing, the line stays unchanged.
            if (const double monthly = m.factor > 0 ? m.factor : FixedAmountOf(Rows.Line, SabitKyk); monthly != 0)
                set(months * monthly);
            return;
        default:
            // Formula items and unknown letters have no column for children, so their amount stays
            // as it was.
            if (!ChildrenColumn(m.kind).isEmpty()) set(months * CountedChildren(Rows, m.kind) * m.factor);
    }
}
