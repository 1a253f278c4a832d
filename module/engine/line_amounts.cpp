/*
 * Turns the formula letter of a payroll item into the amount of an employee's line. The letter,
 * the employee's wage and the factor come together in a Multiplier, and WageOfKind converts the
 * wage to the unit that the letter asks for. CalculateLineAmount does this for a month's line,
 * SetLineValueAndAmount does it with the net wage for the company's current month, and
 * CalculateLineAmountByCarpan multiplies by a number of months. Results go into the fields of the
 * line passed in; storing them is left to the caller. An item with the letter X needs a script
 * registered beforehand.
 */
#include "module/engine/line_amounts.h"

#include <algorithm>
#include <optional>

#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/parameter_row.h"
#include "module/engine/payroll_numbers.h"
#include "module/engine/payroll_settings.h"
#include "module/engine/payroll_utility.h"
#include "module/engine/wage_conversion.h"
#include "platform/data/client_dataset.h"
#include "platform/runtime/exceptions.h"

namespace {

AmountScript amountScript;

// What every kind's formula needs of a line.
struct Multiplier {
    char kind = 0;      // letter of the formula; U has become S or G
    double factor = 0;  // for a worker or a civil servant
    char wageKind = 'A';
    double wage = 0;
    double hours = 0;
    double days = 30;
};

// An item with U follows the employee's wage kind: hourly wages give S, while monthly and daily
// ones both give G. `empty` is the letter for an item that has none.
char KindOf(const LineRows& rows, char empty) {
    const char kind = Letter(rows.HesapDet, u"CARPAN", empty);
    if (kind != 'U') return kind;
    return Letter(rows.SicilAy, u"UCRET_NEVI", 'A') == 'S' ? 'S' : 'G';
}

QString ItemKey(const TDataSet& item, int year, int month, int part) {
    return u"HESAPCALSURE.ISYERI=%1 AND HESAPCALSURE.HESAPKODU=%2 AND HESAPCALSURE.YIL=%3 AND HESAPCALSURE.AY=%4 AND "
           "HESAPCALSURE.AYICI=%5 AND HESAPCALSURE.TIP=%6 AND HESAPCALSURE.SIRA_NO=%7"_s
               .arg(QuotedSQLStr(Text(item, u"ISYERI")), QuotedSQLStr(Text(item, u"HESAPKODU")))
               .arg(year)
               .arg(month)
               .arg(part)
               .arg(Count(item, u"TIP"))
               .arg(Count(item, u"SIRA_NO"));
}

// Some items grow with the years of service; those have multipliers of their own.
std::optional<double> ServiceYearFactor(const LineRows& rows, int year, int month, int part, bool worker) {
    const TDataSet& item = rows.HesapDet;
    const QString company = QuotedSQLStr(Text(item, u"ISYERI"));
    TXQuery query(nullptr);
    const bool known = query.RecSQL(u"SELECT HANGIYILSAY FROM KODPRM WHERE ISYERI="_s + company);
    const QString yearKind = known ? query.Field(0)->AsString() : QString();
    const QString key = ItemKey(item, year, month, part);
    // Service is measured up to the last day of the month before: for March 2024 that is 29
    // February 2024.
    const QString service = u"%1CALISMASURE(%2,%3,%4,%5)"_s.arg(
        GetDboPrefix(), company, QuotedSQLStr(Text(rows.Sicil, u"SICILNO")), QuotedSQLStr(yearKind),
        QuotedSQLStr(DateToDBStr(FirstDayOfMonth(year, month) - 1)));
    // Takes the step with the most years that the service has reached: with steps at 1, 5 and 10
    // years, seven years of service use the step for 5. Below the lowest step MAX gives NULL, no
    // row matches, and the caller falls back on the item's own factor. A step that is found wins
    // even if its factor is 0.
    if (!query.RecSQL(TXQuery::SQLWithNoLock(
            u"SELECT ISCICARPAN,MEMURCARPAN FROM HESAPCALSURE Where "_s + key +
            u" AND HESAPCALSURE.YILSAY=(SELECT MAX(YILSAY) FROM HESAPCALSURE WHERE %1 AND YILSAY<=%2)"_s.arg(key,
                                                                                                             service))))
        return std::nullopt;
    return Amount(query, worker ? u"ISCICARPAN"_s : u"MEMURCARPAN"_s);
}

double DefinedFactor(const LineRows& rows, char scale) {
    if (scale == 'I') return Amount(rows.HesapDet, u"ISCI");
    return scale == 'M' ? Amount(rows.HesapDet, u"MEMUR") : 0;
}

// 0.33 and 0.66 stand for thirds.
double ExactThirds(double factor) {
    // With a base of 240, a factor of 0.33 would give 79.2 instead of 80. The whole range is
    // replaced, so 0.335 also becomes a third.
    if (factor >= 0.33 && factor <= 0.34) return 1.0 / 3;
    if (factor >= 0.66 && factor <= 0.67) return 2.0 / 3;
    return factor;
}

double WorkingDays(const TDataSet& item) {
    TXQuery query(nullptr);
    return query.RecSQL(u"SELECT CALISMAGUNU FROM AYCALGUN WHERE ISYERI=%1 AND YIL=%2 AND AY=%3"_s
                            .arg(QuotedSQLStr(Text(item, u"ISYERI")))
                            .arg(Count(item, u"YIL"))
                            .arg(Count(item, u"AY")))
               ? query.Field(0)->AsFloat()
               : 30;
}

// The column of the employee-month that counts the children of a kind; none for other kinds.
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
    // A limit of 0 means no limit; with a limit of 2, three children count as two.
    const int limit = Count(rows.Hesap, u"COCUK_LIM");
    return limit > 0 ? std::min(children, limit) : children;
}

bool IsMarried(const LineRows& rows) { return Letter(rows.SicilAy, u"MEDENIHAL") == 'E'; }

double DebtInstalment(const LineRows& rows) {
    return Amount(rows.SicilAy, u"BORCTAK") * (1 + Amount(rows.SicilAy, u"BORCFAIZ") / 100);
}

// The wage is passed separately from the Multiplier so that the gross and the net wage can go
// through the same conversion. An hourly result needs the daily hours unless the wage is hourly
// already; with zero hours it is 0.
double WageOfKind(const Multiplier& m, double wage) {
    switch (m.kind) {
        case 'A': return WageToMonthly(m.wageKind, wage, m.days, m.hours);
        case 'G': return WageToDaily(m.wageKind, wage, m.days, m.hours);
        case 'S': return m.wageKind == 'S' || m.hours != 0 ? WageToHourly(m.wageKind, wage, m.days, m.hours) : 0;
        default: return 0;
    }
}

// An exit date before 1900 counts as no exit. The month of the exit itself is still due: someone
// who leaves on 15 March has left for April, not for March.
bool HasLeftBefore(const LineRows& rows, int year, int month) {
    const TDateTime exit = rows.Sicil.FieldByName(u"CIKISTAR")->AsDateTime();
    return exit >= EncodeDate(1900, 1, 1) && FirstDayOfMonth(year, month) > exit;
}

// The pay of a leave day by what the employee earned on average before it.
void PayLeaveByAverage(const LineRows& rows) {
    if (!MirvalenFlag("MINIZINHAKAY")) return;
    const TDataSet& item = rows.HesapDet;
    const TDateTime monthStart = FirstDayOfMonth(Count(item, u"YIL"), Count(item, u"AY"));
    const QString company = QuotedSQLStr(Text(item, u"ISYERI"));
    const QString employee = QuotedSQLStr(Text(rows.Sicil, u"SICILNO"));

    const int monthsOfService = int(TextToIntStrict(MirvalenText("MINIZINHAKAY")));
    TXQuery query(nullptr);
    // Months are taken as 30 days: with 12 months and March 2024, the employee must have been
    // hired by 7 March 2023. Otherwise the leave line pays nothing.
    if (!query.RecSQL(u"SELECT SICILNO FROM SICIL WHERE ISYERI=%1 AND SICILNO=%2 AND GIRISTAR<=%3"_s.arg(
            company, employee, QuotedSQLStr(DateToDBStr(monthStart - 30 * monthsOfService))))) {
        rows.Line.FieldByName(u"TUTAR")->SetAsFloat(0);
        return;
    }
    if (!MirvalenFlag("IZINORT")) return;

    double daysOfMonth = 30;
    // Replaces the 30 days that the monthly average is divided by. The thousand separator is read
    // as a decimal one, so 30.4 isn't taken for 304 where the comma marks decimals.
    if (MirvalenFlag("IZINGUNHESKATSAYI")) {
        const FormatSettings& format = ProcessFormat();
        daysOfMonth =
            TextToFloat(MirvalenText("IZINGUNHESKATSAYI").replace(format.thousandSeparator, format.decimalSeparator));
    }
    const int averageMonths = int(TextToIntStrict(MirvalenText("IZINORT")));
    // With three months and March 2024, 120 days back is 2 November 2023; the day is past the
    // first, so the average starts with December and covers December to February.
    const DateParts from = DecodeDate(monthStart - 30 * (averageMonths + 1));
    // From the month of the first day on: an employee-month is dated by its first day.
    const int firstMonth = PeriodNumber(from.year, from.month) + (from.day > 1 ? 1 : 0);
    // The average is over the months that exist, not over the number set, and leaves the line's
    // own month out. No such month gives NULL and keeps the amount. An average of 30000, 5 days
    // and a divisor of 30 give 5000.
    if (query.RecSQL(u"SELECT SUM(SICILAY.UCRETI)/COUNT(SICILAY.AY) IZINUCRET FROM SICILAY, SICIL WHERE "
                     "SICIL.ISYERI=SICILAY.ISYERI AND SICIL.SICILNO=SICILAY.SICILNO AND SICILAY.AYICI=0 AND "
                     "SICILAY.ISYERI=%1 AND SICILAY.SICILNO=%2 AND (SICILAY.YIL*12+SICILAY.AY)>=%3 AND "
                     "(SICILAY.YIL*12+SICILAY.AY)<%4"_s.arg(company, employee)
                         .arg(firstMonth)
                         .arg(PeriodNumber(Count(item, u"YIL"), Count(item, u"AY")))) &&
        !query.Field(0)->IsNull())
        rows.Line.FieldByName(u"TUTAR")->SetAsFloat(query.Field(0)->AsFloat() * Amount(rows.Line, u"DEGER") /
                                                    daysOfMonth);
}

}  // namespace

// A line in memory for amounts that have no row to work on. It is left in insert state, not
// posted, so that its fields can be written at once; the caller owns it and reads the result from
// it.
std::unique_ptr<TDataSet> MakeScratchLine(const QString& Isyeri, const QString& SicilNo, int Tip, int SiraNo) {
    auto line = std::make_unique<TClientDataSet>();
    line->FieldDefs = {{u"ISYERI"_s, ftString, 8}, {u"SICILNO"_s, ftString, 15}, {u"TIP"_s, ftInteger},
                       {u"SIRA_NO"_s, ftInteger},  {u"DEGER"_s, ftFloat},        {u"TUTAR"_s, ftFloat},
                       {u"NETI"_s, ftFloat}};
    line->Open();
    line->Insert();
    line->FieldByName(u"ISYERI")->SetAsString(Isyeri);
    line->FieldByName(u"SICILNO")->SetAsString(SicilNo);
    line->FieldByName(u"TIP")->SetAsInteger(Tip);
    line->FieldByName(u"SIRA_NO")->SetAsInteger(SiraNo);
    return line;
}

void RegisterAmountScript(AmountScript script) { amountScript = std::move(script); }

void CalculateLineAmount(const LineRows& Rows, bool Hesaplandi, int Hesaplanacak) {
    const TDataSet& item = Rows.HesapDet;
    const auto set = [&Rows](QStringView column, double value) { Rows.Line.FieldByName(column)->SetAsFloat(value); };
    // Items that don't follow days or hours are set only in this case, so a repeated calculation
    // leaves their amounts as they are.
    const bool fixedItemsDue = Hesaplanacak == 1 && !Hesaplandi;
    // Lines of type 4 take their amount from GV_MUAF and skip everything below, rounding and NETI
    // included.
    if (Count(Rows.Line, u"TIP") == 4) {
        if (fixedItemsDue) set(u"TUTAR", Amount(item, u"GV_MUAF"));
        return;
    }

    const int year = Count(item, u"YIL");
    const int month = Count(item, u"AY");
    const int allowanceMonth = Count(item, u"YARDIMAYI");
    const char kind = KindOf(Rows, 0);
    // YARDIMAYI 0 means every month; 5 means May only. A line that isn't due gets zeros instead of
    // keeping old values.
    const bool notDue = (allowanceMonth != month && allowanceMonth != 0) || HasLeftBefore(Rows, year, month);
    if (notDue) {
        set(u"DEGER", 0);
        set(u"TUTAR", 0);
    } else {
        const char scale = Letter(Rows.SicilAy, u"ISCI_MEMUR", 'I');
        Multiplier m{.kind = kind,
                     .wageKind = Letter(Rows.SicilAy, u"UCRET_NEVI", 'A'),
                     .wage = Amount(Rows.SicilAy, u"UCRETI"),
                     .hours = GetDailyHours(Rows.Hesap, Rows.Sirket)};
        m.factor = ServiceYearFactor(Rows, year, month, Count(item, u"AYICI"), scale == 'I')
                       .value_or(DefinedFactor(Rows, scale));
        // Applies to the factor by service years as well, unlike in SetLineValueAndAmount.
        if (!MirvalenFlag("CARPANDEGERISERBEST")) m.factor = ExactThirds(m.factor);
        const bool calendarDays = MirvalenFlag("GVDENSSKDUSME") || GetSetting_AYCALGUN();
        if (calendarDays && !(GetSetting_AYCALGUN2() && Letter(item, u"SSK_GUN") == 'H')) m.days = WorkingDays(item);
        const double value = Amount(Rows.Line, u"DEGER");

        switch (kind) {
            case 'A':
            case 'G':
            case 'S':
                set(u"TUTAR", value * WageOfKind(m, m.wage) * m.factor);
                // For a wage agreed as net, the same formula runs on the net wage; otherwise NETI
                // is left alone here.
                if (IsYes(Rows.SicilAy, u"NETTENGIT") && Amount(Rows.SicilAy, u"NETI") > 0)
                    set(u"NETI", value * WageOfKind(m, Amount(Rows.SicilAy, u"NETI")) * m.factor);
                break;
            case 'M':
            case 'H': set(u"TUTAR", value * m.factor); break;
            case 'B':
                if (fixedItemsDue) set(u"TUTAR", m.factor);
                break;
            case 'V':
                if (fixedItemsDue) set(u"TUTAR", IsMarried(Rows) ? m.factor : 0);
                break;
            case 'E':
                if (fixedItemsDue) set(u"TUTAR", CalculateUnionDues(Rows.SicilAy, m.days, m.hours));
                break;
            case 'T':
                if (fixedItemsDue) set(u"TUTAR", DebtInstalment(Rows));
                break;
            case 'X':
                if (!amountScript) throw Exception(u"Formül çalıştırılamıyor."_s);
                set(u"TUTAR", amountScript(item, Text(Rows.Sicil, u"SICILNO")));
                break;
            default:
                if (ChildrenColumn(kind).isEmpty()) break;
                // Unless GUNHES is X, the count comes from the employee-month; two children with a
                // factor of 150 give 300.
                if (Letter(item, u"GUNHES") != 'X') set(u"DEGER", CountedChildren(Rows, kind));
                if (fixedItemsDue)
                    set(u"TUTAR", Count(Rows.Line, u"DEGER") * m.factor);
                else
                    set(u"DEGER", 0);
        }
        set(u"TUTAR", RoundAmount(Amount(Rows.Line, u"TUTAR")));
        if (Letter(item, u"SSK_GUN") == 'I') PayLeaveByAverage(Rows);
    }
    // This stands outside the branch above so that a line that isn't due gets a NETI of 0 too. A,
    // G and S are missing from the list because their NETI comes from the net wage.
    if (kind != 0 && std::string_view("BCHIKLMORTVX").find(kind) != std::string_view::npos &&
        Count(item, u"IYEDEK2") == 1)
        set(u"NETI", Amount(Rows.Line, u"TUTAR"));
}

// Prices the line from the net wage and puts the result into TUTAR. The period is the company's
// current month, not the item's, and a line that isn't due is left untouched, where
// CalculateLineAmount would write zeros.
void SetLineValueAndAmount(const LineRows& Rows, bool Hesaplandi, int Hesaplanacak) {
    const int year = Count(Rows.Sirket, u"SIMDIKIYIL");
    const int month = Count(Rows.Sirket, u"SIMDIKIAY");
    const int allowanceMonth = Count(Rows.HesapDet, u"YARDIMAYI");
    if ((allowanceMonth != month && allowanceMonth != 0) || HasLeftBefore(Rows, year, month)) return;

    const char scale = Letter(Rows.SicilAy, u"ISCI_MEMUR", 'I');
    Multiplier m{.kind = KindOf(Rows, 'B'), .wageKind = Letter(Rows.SicilAy, u"UCRET_NEVI", 'A')};
    if (m.kind != 'A' && m.kind != 'G' && m.kind != 'S') {
        CalculateLineAmount(Rows, Hesaplandi, Hesaplanacak);
        return;
    }
    m.factor = ServiceYearFactor(Rows, year, month, 0, scale == 'I').value_or(ExactThirds(DefinedFactor(Rows, scale)));
    m.hours = GetDailyHours(Rows.Hesap, Rows.Sirket);
    m.days = WorkingDays(Rows.HesapDet);
    const double amount = Amount(Rows.Line, u"DEGER") * WageOfKind(m, Amount(Rows.SicilAy, u"NETI")) * m.factor;
    Rows.Line.FieldByName(u"TUTAR")->SetAsFloat(RoundAmount(amount));
}

// Here YARDIMAYI is a number of months to multiply by, not a calendar month. The result is written
// only where the formula yields one; an unknown letter or X leaves TUTAR unset.
void CalculateLineAmountByCarpan(const LineRows& Rows, TDataSet& SabitKyk) {
    const bool worker = Letter(Rows.SicilAy, u"ISCI_MEMUR", 'I') == 'I';
    Multiplier m{.kind = KindOf(Rows, 'B'),
                 .wageKind = Letter(Rows.SicilAy, u"UCRET_NEVI", 'A'),
                 .wage = Amount(Rows.SicilAy, u"UCRETI"),
                 .hours = GetDailyHours(Rows.Hesap, Rows.Sirket)};
    m.factor = ServiceYearFactor(Rows, Count(Rows.SicilAy, u"YIL"), Count(Rows.SicilAy, u"AY"),
                                 Count(Rows.SicilAy, u"AYICI"), worker)
                   .value_or(Amount(Rows.HesapDet, worker ? u"ISCI"_s : u"MEMUR"_s));
    const double months = Amount(Rows.HesapDet, u"YARDIMAYI");
    const auto set = [&](double amount) { Rows.Line.FieldByName(u"TUTAR")->SetAsFloat(amount); };

    switch (m.kind) {
        case 'A': set(months * WageOfKind(m, m.wage) * m.factor); break;
        case 'G': set(months * WageOfKind(m, m.wage) * m.factor * 30); break;
        // The hourly wage counts for 30 days of the daily hours: one month at 100 an hour and 7.5
        // hours gives 22500 with a factor of 1.
        case 'S': set(months * WageOfKind(m, m.wage) * m.factor * 30 * m.hours); break;
        case 'M':
        case 'H': set(months * m.factor); break;
        case 'V':
            if (IsMarried(Rows)) set(months * m.factor);
            break;
        case 'E': set(months * CalculateUnionDues(Rows.SicilAy, 30, m.hours)); break;
        case 'T': set(months * DebtInstalment(Rows)); break;
        case 'B':
            if (m.factor > 0) {
                set(months * m.factor);
                break;
            }
            // Without a factor the employee's own fixed amount counts. First() rewinds on each
            // call, since the caller passes the same rows for item after item. The search ends at
            // the first match, even if its amount is 0 and nothing is set.
            for (SabitKyk.First(); !SabitKyk.Eof(); SabitKyk.Next()) {
                const bool same = Text(SabitKyk, u"ISYERI") == Text(Rows.Line, u"ISYERI") &&
                                  Text(SabitKyk, u"SICILNO") == Text(Rows.Line, u"SICILNO") &&
                                  Count(SabitKyk, u"TIP") == Count(Rows.Line, u"TIP") &&
                                  Count(SabitKyk, u"SIRA_NO") == Count(Rows.Line, u"SIRA_NO");
                if (!same) continue;
                if (Amount(SabitKyk, u"TUTAR") != 0) set(months * Amount(SabitKyk, u"TUTAR"));
                break;
            }
            break;
        default:
            if (!ChildrenColumn(m.kind).isEmpty()) set(months * CountedChildren(Rows, m.kind) * m.factor);
    }
}
