/*
 * Holds payroll calculations and lookups that stand mostly on their own: daily hours, employed
 * days, missing payroll lines, union dues, banknotes, sick leave, leave days, yearly sums, the
 * wage scale and some text and date helpers. The functions keep no state between calls; they get
 * their data from the rows passed in or from queries of their own. When a query finds no row, they
 * mostly return zero or an empty result instead of reporting an error. A query object that is
 * passed in or reused loses its previous row, so values still needed are copied first.
 */
#include "module/engine/payroll_utility.h"

#include <cmath>

#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "module/engine/calendar.h"
#include "module/engine/leave_days.h"
#include "module/engine/parameter_row.h"
#include "module/engine/payroll_numbers.h"
#include "module/engine/payroll_session.h"
#include "module/engine/payroll_settings.h"
#include "module/engine/wage_conversion.h"
#include "platform/runtime/rounding.h"

// A code without hours of its own, stored as 0, falls back to the company's. Exactly 24 still
// counts as daily, while 225 is taken as monthly and gives 225 / 30 = 7.5.
double GetDailyHours(double codeHours, double companyHours) {
    const double hours = codeHours != 0 ? codeHours : companyHours;
    return hours > 24 ? hours / 30 : hours;
}
double GetDailyHours(const TDataSet& Hesap, const TDataSet& Sirket) {
    return GetDailyHours(Amount(Hesap, u"GUNLUK_SAAT"), Amount(Sirket, u"GUNLUK_SAAT"));
}

// A spell counts only when its exit lies in the reference month, so a spell that goes on beyond it
// adds nothing. The days, Sundays and public holidays of the spells that count are summed up.
MonthDays CountEmploymentDaysInMonth(const QString& Isyeri, const QString& SicilNo, bool latestOnly,
                                     TDateTime reference) {
    MonthDays result;
    TXQuery spells(nullptr);
    QString sql = u"SELECT GIRISTAR,CIKISTAR FROM GIRCIK WHERE SICILNO=%1 AND ISYERI=%2 AND GIRISTAR<=%3"_s.arg(
        QuotedSQLStr(SicilNo), QuotedSQLStr(Isyeri), QuotedSQLStr(DateToDBStr(reference)));
    if (latestOnly) sql += u" ORDER BY GIRISTAR DESC"_s;
    if (!spells.RecSQL(sql)) return result;

    const auto [year, month, day] = DecodeDate(reference);
    for (; !spells.Eof(); spells.Next()) {
        const TDateTime exit = spells.FieldByName(u"CIKISTAR")->AsDateTime();
        if (IsInMonth(exit, year, month)) {
            const TDateTime entry = spells.FieldByName(u"GIRISTAR")->AsDateTime();
            // An entry before this month is replaced by the first of the month, so that the two
            // day numbers can be subtracted. Both ends count: entry on the 10th and exit on the
            // 20th give 20 - 10 + 1 = 11 days.
            const TDateTime first = IsInMonth(entry, year, month) ? entry : FirstDayOfMonth(year, month);
            const int days = DecodeDate(exit).day - DecodeDate(first).day + 1;
            result.days += days;
            result.sundays += CountSundays(days, first);
            result.holidays += CountPublicHolidays(Isyeri, first, exit);
        }
        // The newest spell comes first here. The loop ends after it even if it was not counted, so
        // an older spell that ended in the same month is not used in its place.
        if (latestOnly) break;
    }
    return result;
}

namespace {

// The value `otherwise` stands in for a query that finds no row, not for an empty field in a row
// that was found.
double ReadOne(TXQuery& query, const QString& sql, double otherwise = 0) {
    return query.RecSQL(sql) ? query.Field(0)->AsFloat() : otherwise;
}

// Any other number, such as 26, is a fixed count of working days that is not split into normal,
// rest and holiday days.
bool IsWholeMonth(double workingDays, int month) {
    return workingDays == 30 || workingDays == 31 || (month == 2 && (workingDays == 28 || workingDays == 29));
}

}  // namespace

// Works in two steps that need different rights: inserting the missing lines, then writing days
// into three of them. The insert has to come first, because the update reaches existing lines
// only. An existing line is not inserted a second time, but its DEGER is overwritten in the second
// step.
void CreateMissingPuantajRows(int Yil, int Ay, const QString& Isyeri, TDateTime GirisTar, double GunlukSaat,
                              MissingLines Mode, TDateTime CikisTar, char UcretNevi, const QString& HesapKodu,
                              const QString& SicilNo) {
    const QString company = QuotedSQLStr(Isyeri);
    const QString employee = QuotedSQLStr(SicilNo);
    TXQuery query(nullptr);
    if (RunningProgramMay(ChangeKind::Insert, Yil, Ay)) {
        query.Execute(
            u"insert into puantaj (isyeri, sicilno, yil, ay, ayici, tip, sira_no) select hesapdet.isyeri, sicilno, "
            "hesapdet.yil, hesapdet.ay, hesapdet.ayici, tip, sira_no from tblhesapdet hesapdet, tblsicilay sicilay "
            "where "
            "sicilay.isyeri = hesapdet.isyeri and sicilay.hesapkodu = hesapdet.hesapkodu and sicilay.yil = "
            "hesapdet.yil "
            "and sicilay.ay = hesapdet.ay and sicilay.ayici = hesapdet.ayici and hesapdet.isyeri = %1 and hesapdet.yil "
            "= "
            "%2 and hesapdet.ay = %3 and hesapdet.ayici = 0 and sicilay.sicilno = %4 and sicilno not in (select "
            "sicilno "
            "from puantaj where isyeri = hesapdet.isyeri and sicilno = sicilay.sicilno and yil = hesapdet.yil and ay = "
            "hesapdet.ay and ayici = hesapdet.ayici and tip = hesapdet.tip and sira_no = hesapdet.sira_no) "_s
                .arg(company)
                .arg(Yil)
                .arg(Ay)
                .arg(employee));
    }
    if (Mode == MissingLines::RowsOnly) return;

    // When several items of the wage code have the same kind of day, the one with the lowest
    // number gets the days. The number 0 means that there is no such item, and the loop at the end
    // skips it.
    const auto itemOf = [&](char dayKind) {
        return int(
            ReadOne(query,
                    u"SELECT MIN(SIRA_NO) FROM HESAPDET WHERE ISYERI = %1 AND HESAPKODU = %2 AND YIL = %3 AND "
                    "AY = %4 AND AYICI = 0 AND TIP = 1 AND SSK_GUN = '%5'"_s.arg(company, QuotedSQLStr(HesapKodu))
                        .arg(Yil)
                        .arg(Ay)
                        .arg(QLatin1Char(dayKind))));
    };
    struct DayLine {
        int item;
        double days;
    };
    DayLine normal{itemOf('N'), 0};
    DayLine weeklyRest{itemOf('T'), 0};
    DayLine holidays{itemOf('G'), 0};

    // The company's own working days are read only when one of the two settings is on. Without a
    // row for the month, or with both settings off, 30 is used, which counts as a whole month.
    const double workingDays =
        MirvalenFlag("GVDENSSKDUSME") || GetSetting_AYCALGUN()
            ? ReadOne(query,
                      u"SELECT CALISMAGUNU FROM AYCALGUN WHERE ISYERI=%1 AND YIL=%2 AND AY = %3"_s.arg(company)
                          .arg(Yil)
                          .arg(Ay),
                      30)
            : 30;
    if (IsWholeMonth(workingDays, Ay)) {
        const MonthDays days = CountEmployedDaysOfMonth(Yil, Ay, Isyeri, SicilNo, GirisTar, CikisTar, false);
        holidays.days = days.holidays;
        weeklyRest.days = days.sundays;
        // The three lines share the employed days without counting a day twice: 31 days with 4
        // Sundays and 1 public holiday leave 26 normal days. When the deductions exceed the
        // employed days, the line gets 0.
        normal.days = ZeroIfNegative(days.days - days.sundays - days.holidays);
    } else {
        // The fixed count goes to the normal line as a whole. The other two keep 0 days, and this
        // 0 is written to their lines below.
        normal.days = workingDays;
    }

    // Hourly wages are entered in hours, others in days. With 7.5 hours a day, 26 days become 195
    // for an hourly wage and stay 26 otherwise.
    const double hours = UcretNevi == 'S' ? (GunlukSaat > 24 ? GunlukSaat / 30 : GunlukSaat) : 1;
    if (!RunningProgramMay(ChangeKind::Change, Yil, Ay)) return;
    for (const DayLine& line : {normal, weeklyRest, holidays}) {
        if (line.item == 0) continue;
        query.Execute(
            u"UPDATE PUANTAJ SET DEGER = %1 WHERE ISYERI = %2 AND SICILNO = %3 AND YIL = %4 AND AY = %5 AND "
            "AYICI = 0 AND TIP = 1 AND SIRA_NO = %6"_s.arg(FloatToDisplayStr(line.days * hours), company, employee)
                .arg(Yil)
                .arg(Ay)
                .arg(line.item));
    }
}

// Dues are either a fixed amount or a share of the monthly, daily or hourly wage; the union's
// upper and lower limits then apply to both kinds. An employee without a union code, or with a
// code that is not in the table, pays 0.
double CalculateUnionDues(const TDataSet& Sicil, double CalismaGunu, double GunlukSaat) {
    const QString code = Text(Sicil, u"SENDIKA").trimmed();
    TXQuery sendika(nullptr);
    if (code.isEmpty() || !sendika.RecSQL(u"select * from sendika where SENDIKA_KOD = "_s + QuotedSQLStr(code)))
        return 0;

    const double divisor = Amount(sendika, u"BOLEN");
    double multiplier = Amount(sendika, u"CARPAN");
    double dues = 0;
    // The fixed amount is used only when neither a multiplier nor a divisor is set.
    if (multiplier <= 0 && divisor <= 0) {
        dues = Amount(sendika, u"SABIT");
    } else {
        // With a divisor alone, the multiplier must become 1, or the dues would be 0. A monthly
        // wage of 30000 with divisor 100 then gives 300.
        if (multiplier == 0) multiplier = 1;
        const char kind = Letter(Sicil, u"UCRET_NEVI", 'A');
        const double wage = Amount(Sicil, u"UCRETI");
        // Decides which form of the wage is the base, whatever form it is stored in. A letter not
        // listed here leaves the dues at 0, which the lower limit may still raise.
        switch (Letter(sendika, u"MAT_TUR", 'A')) {
            case 'A': dues = multiplier * ToMonthlyWage(kind, wage, GunlukSaat, CalismaGunu); break;
            case 'G': dues = multiplier * WageToDaily(kind, wage, CalismaGunu, GunlukSaat); break;
            case 'S': dues = multiplier * ToHourlyWage(kind, wage, GunlukSaat, CalismaGunu); break;
        }
        if (divisor > 0) dues /= divisor;
    }
    const double ceiling = Amount(sendika, u"TAVAN");
    const double floor = Amount(sendika, u"TABAN");
    // A limit of 0 means no limit. Dues above the upper limit return at once, so the lower limit
    // is not looked at for them.
    if (ceiling > 0 && dues > ceiling) return ceiling;
    return floor > 0 ? std::max(dues, floor) : dues;
}

// The position in `counts` is the position of the row in the table when sorted by falling value. A
// caller must read the denominations in the same order to match them.
void CountDenominations(std::array<int, 21>& counts, double amount) {
    counts.fill(0);
    TXQuery denominations(nullptr);
    if (!denominations.RecSQL(u"select * from kupur order by deger desc"_s)) return;
    for (size_t i = 0; !denominations.Eof(); denominations.Next(), ++i) {
        const double value = Amount(denominations, u"DEGER");
        // Skipped rows still move the index on, so their place keeps 0. A value of 0 has to be
        // skipped because it is the divisor below.
        if (value <= 0 || value > amount) continue;
        // On the decimal text: 0.3 holds three tenths.
        const double count = double(Truncate(RoundHalfAway(amount / value, 6)));
        if (i < counts.size()) counts[i] = int(count);
        // The rest is rounded again because of binary fractions: 0.3 - 0.2 gives slightly less
        // than 0.1, and the comparison above would then refuse the last coin of 0.1.
        amount = RoundHalfAway(amount - count * value, 6);
    }
}

// The decimals are cut off, not rounded: 1234.567 with two decimals ends in 56. They are taken
// from the number's text, where the process's decimal separator marks the point, while the result
// gets the caller's separator. Missing digits are filled with zeros on the right.
QString FormatAmountZeroPadded(int width, int decimals, QChar separator, double amount) {
    const QString text = PadLeft(QString::number(Truncate(amount)), width, u'0');
    if (decimals <= 0) return text;
    const QString general = FloatToText(amount);
    const qsizetype point = general.indexOf(ProcessFormat().decimalSeparator);
    return text + separator + (point < 0 ? QString() : general.mid(point + 1, decimals)).leftJustified(decimals, u'0');
}

// Reads the setting, the employee's card, his leave and the company's row one after the other, and
// returns 0 as soon as one of them is missing. The same query object serves each step, so the
// reasons and both dates are copied before the next statement replaces the row.
int CountAutoSickLeaveDays(const QString& SicilNo, int Ay, int Yil) {
    TXQuery query(nullptr);
    if (SicilNo.isEmpty() ||
        !query.RecSQL(u"SELECT * FROM %1 WHERE GRUPKOD='MIRVALEN' AND ANAHTAR='ISTIRAHATTE_CALISMADI_OTOMATIK'"_s.arg(
            GetCrossDBTableName(u"ZELVAR"_s, u"PRGOZELPRM"_s))))
        return 0;
    const QString reasons = Text(query, u"DEGER");

    const QString ofEmployee = BuildWorkplaceFilter() + u" AND SICILNO = "_s + QuotedSQLStr(SicilNo);
    const QString employee = IsSqlServer()
                                 ? u"SELECT TOP 1 GIRISTAR, CIKISTAR FROM SICIL WITH(NOLOCK) WHERE "_s + ofEmployee
                                 : u"SELECT GIRISTAR, CIKISTAR FROM SICIL WHERE ROWNUM<2 AND "_s + ofEmployee;
    if (!query.RecSQL(employee)) return 0;
    const TDateTime entry = query.FieldByName(u"GIRISTAR")->AsDateTime();
    const TDateTime exit = query.FieldByName(u"CIKISTAR")->AsDateTime();

    // The first day of the next month is the excluded upper bound, and for December it falls in
    // the next year. A leave belongs to the month in which it begins and counts with all its
    // working days, even if it ends later.
    const auto [nextMonth, nextYear] = ShiftYearMonth(Ay, Yil, 1);
    QString leaves =
        u"SELECT SUM(ISGUNU) ISGUNU FROM SICIZIN WHERE %1 AND NEDENKODU = 'E' AND (BASTAR>=%2) AND (BASTAR<%3) "
        "AND ISGUNU > 0"_s.arg(ofEmployee, QuotedSQLStr(DateToDBStr(FirstDayOfMonth(Yil, Ay))),
                               QuotedSQLStr(DateToDBStr(FirstDayOfMonth(nextYear, nextMonth))));
    const QString upper = UpperTurkish(reasons);
    // This word, in either spelling of its last letter, means that the reason doesn't matter, so
    // no condition is added. Otherwise the setting is a list: 01;02 becomes IN ('01','02').
    if (upper != u"HEPSİ" && upper != u"HEPSI") {
        QStringList codes;
        for (const QString& code : reasons.split(u';')) codes.append(QuotedSQLStr(code));
        leaves += u" AND IZINNEDKOD IN ("_s + codes.join(u',') + u')';
    }
    const double sickDays = ReadOne(query, leaves);
    if (sickDays <= 0 || !query.RecSQL(u"SELECT * FROM PERGENEL WHERE "_s + BuildWorkplaceFilter())) return 0;
    // `query` must now stand on the company's row, because the year and month are read from it.
    // The comparison below therefore makes sense when Ay and Yil are the company's current month.
    const int employedDays = CountEmployedDaysOfCurrentMonth(query, SicilNo, false, entry, exit);
    // In a month of 30 days, 5 sick days leave 25. Someone employed for all 30 days gets 2, since
    // 25 < 30; someone employed for 10 days gets 0. An exit in this month gives 2 without the
    // comparison.
    return IsInMonth(exit, Yil, Ay) || DaysInMonth(Yil, Ay) - sickDays < employedDays ? 2 : 0;
}

int CountEmployedDaysOfCurrentMonth(const TDataSet& Sirket, const QString& SicilNo, bool latestOnly, TDateTime GirisTar,
                                    TDateTime CikisTar) {
    return CountEmployedDaysOfMonth(Count(Sirket, u"SIMDIKIYIL"), Count(Sirket, u"SIMDIKIAY"), Text(Sirket, u"ISYERI"),
                                    SicilNo, GirisTar, CikisTar, latestOnly)
        .days;
}

// --- Identity, dates and texts ---

bool IsValidTCKimlikNo(QStringView number) {
    if (number.size() != 11) return false;
    std::array<int, 11> digit{};
    for (qsizetype i = 0; i < 11; ++i) {
        if (number[i] < u'0' || number[i] > u'9') return false;
        digit[size_t(i)] = number[i].unicode() - u'0';
    }
    const int odd = digit[0] + digit[2] + digit[4] + digit[6] + digit[8];
    const int even = digit[1] + digit[3] + digit[5] + digit[7];
    // The remainder of a negative number is negative in C++, so 10 is added before the second
    // remainder. With odd sum 1 and even sum 36, 7 - 36 = -29 gives -9 and then 1. The last digit
    // must then be (1 + 36 + 1) % 10 = 8.
    const int tenth = ((7 * odd - even) % 10 + 10) % 10;
    return digit[0] > 0 && digit[9] == tenth && digit[10] == (odd + even + tenth) % 10;
}

double TruncateToDigits(int digits, double value) {
    const double power = std::pow(10, digits);
    return double(Truncate(RoundHalfAway(value * power, 6))) / power;
}

// Uses the date entered in the parameters, or 1 January of the company's current year when there
// is none.
TDateTime GetPensionEnrolmentStartDate(const TDataSet& KodPrm) {
    const TDateTime entered = KodPrm.FieldByName(u"YEDEK36")->AsDateTime();
    DateParts date = entered > 0 ? DecodeDate(entered) : DateParts{Count(KodPrm, u"SIMDIKIYIL"), 1, 1};
    date.year = std::max(date.year, 2017);
    // Raising the year to 2017 can make the day invalid: 29 February 2016 becomes 28 February
    // 2017.
    return EncodeDate(date.year, date.month, std::min(date.day, DaysInMonth(date.year, date.month)));
}

QString ToAsciiText(QString text) {
    // The second row holds what the letters of the DOS code page look like when they are read as Windows text.
    static constexpr std::u16string_view letters =
        u"ÇçĞğİıÖöŞşÜü"
        u"\u0081\u008D\u009E\u00A6\u00A7\u0161\u0178\u02DC\u2021\u20AC";
    // The letter at a position here replaces the one at the same position above, so both texts
    // must keep the same length and order. Characters that are not in the table stay as they are.
    static constexpr std::string_view plain = "CcGgIiOoSsUuuiSGgUsIcC";
    for (QChar& c : text)
        if (const size_t at = letters.find(c.unicode()); at != std::u16string_view::npos) c = QLatin1Char(plain[at]);
    return text;
}

QString GetEmployeeEMail(const TDataSet& Sicil) { return Text(Sicil, u"EMAIL"); }
QString GetEmployeePersonalEMail(const TDataSet& Sicil) { return Text(Sicil, u"KISISELMAIL"); }

// --- Sums over the year ---

double GetYearlyInsuranceExemptionLimit(TXQuery& query, const QString& Isyeri) {
    if (!query.RecSQL(u"SELECT GLOB.MUAFASUCRET, GLOB.ASG_UCRET, GLOB.AY, SIRKET.SIMDIKIAY FROM GLOB, SIRKET WHERE "
                      "GLOB.ISYERI=SIRKET.ISYERI AND SIRKET.ISYERI=%1 AND YIL=SIMDIKIYIL AND AY<=SIMDIKIAY"_s.arg(
                          QuotedSQLStr(Isyeri))))
        return 0;
    // With October as the current month and a row for each month so far, January to September add
    // one base each and October adds 13 - 10 = 3, which makes twelve.
    double limit = 0;
    for (; !query.Eof(); query.Next()) {
        const double exempt = Amount(query, u"MUAFASUCRET");
        const double base = exempt != 0 ? exempt : Amount(query, u"ASG_UCRET");
        const int month = Count(query, u"AY");
        // The months to come count like the current one.
        limit += base * (month == Count(query, u"SIMDIKIAY") ? 13 - month : 1);
    }
    return limit;
}

double SumDirectExpensesOfYear(TXQuery& query, const QString& Isyeri, const QString& SicilNo) {
    // Both columns need the replacement of null by 0, because in SQL a sum with one null part is
    // null. The current month is left out by the condition AY<SIMDIKIAY.
    const QString isNull = GetIsNullFunc();
    return ReadOne(query,
                   u"SELECT SUM(%1(DOGRUDANGIDER,0)+%1(PUAN.YEDEK14,0)) FROM PUAN, SICILAY, SIRKET WHERE "
                   "PUAN.ISYERI=SICILAY.ISYERI AND PUAN.SICILNO=SICILAY.SICILNO AND PUAN.YIL=SICILAY.YIL AND "
                   "PUAN.AY=SICILAY.AY AND PUAN.AYICI=SICILAY.AYICI AND PUAN.ISYERI=SIRKET.ISYERI AND "
                   "PUAN.YIL=SIMDIKIYIL AND PUAN.AY<SIMDIKIAY AND PUAN.ISYERI=%2 AND PUAN.SICILNO=%3"_s.arg(
                       isNull, QuotedSQLStr(Isyeri), QuotedSQLStr(SicilNo)));
}

double CountLeaveDays(const QString& Isyeri, const QString& SicilNo, int Yil, int Ay, bool subtractHolidays) {
    TXQuery leaves(nullptr);
    if (!leaves.RecSQL(
            u"SELECT sicilno,isgunu,bastar,bittar,nedenkodu,HAFTATATILI FROM IZINAY WHERE ISYERI=%1 AND "
            "SICILNO=%2 AND nedenkodu='E' Order by sicilno,bastar"_s.arg(QuotedSQLStr(Isyeri), QuotedSQLStr(SicilNo))))
        return 0;
    const TDateTime monthStart = FirstDayOfMonth(Yil, Ay);
    const TDateTime monthEnd = LastDayOfMonth(Yil, Ay);
    double sum = 0;
    for (; !leaves.Eof(); leaves.Next()) {
        const TDateTime start = leaves.FieldByName(u"BASTAR")->AsDateTime();
        const TDateTime end = leaves.FieldByName(u"BITTAR")->AsDateTime();
        // A leave that lies within the month, or has no end yet, counts with its stored days,
        // whose sign is ignored. The holiday deduction is not applied to it.
        if (IsInMonth(start, Yil, Ay) && (!IsDateSet(end) || IsInMonth(end, Yil, Ay))) {
            sum += std::fabs(Amount(leaves, u"ISGUNU")) + std::fabs(Amount(leaves, u"HAFTATATILI"));
            continue;
        }
        // The end is the day of return. Leave of other months, or without an end, has no day here.
        const bool goesOn = end > monthEnd;
        const TDateTime first = std::max(start, monthStart);
        const TDateTime last = goesOn ? monthEnd : end;
        if (!IsDateSet(end) || last < first) continue;
        // A leave from 28 March with return on 4 April has 31 - 28 + 1 = 4 days in March. The 1 is
        // added because the last day of the month is itself a day of leave. April gets 4 - 1 = 3
        // days, without the day of return.
        double days = std::trunc(last - first);
        if (subtractHolidays) days -= CountPublicHolidays(Isyeri, first, last);
        sum += ZeroIfNegative(days + (goesOn ? 1 : 0));
    }
    return sum;
}

// --- Wage scale ---

TUcret GetWageScaleWage(int Yil, int Ay, const QString& Isyeri, const QString& SicilNo, char HangiYilSay, char Skala,
                        bool exactYears) {
    if (Skala == 'H') return {};
    // Apart from G, the letter becomes part of a column name, so '2' joins by SICIL.KOD2. The
    // caller must pass a character for which such a column exists.
    const QString code = Skala == 'G' ? u"SICIL.GRUP"_s : u"SICIL.KOD"_s + QLatin1Char(Skala);
    const QString period = u" AND UCRETSKALA.YIL=%1 AND UCRETSKALA.AY=%2"_s.arg(Yil).arg(Ay);
    const auto service = [&](TDateTime day) {
        return u"%1CALISMASURE(%2,%3,'%4',%5)"_s.arg(GetDboPrefix(), QuotedSQLStr(Isyeri), QuotedSQLStr(SicilNo))
            .arg(QLatin1Char(HangiYilSay ? HangiYilSay : 'B'))
            .arg(QuotedSQLStr(DateToDBStr(day)));
    };
    const TDateTime monthEnd = LastDayOfMonth(Yil, Ay);
    // Either the step must equal the service on the day after the month, or the highest step not
    // above the service on the last day is taken. Seven years with steps 0, 5 and 10 give 5.
    const QString years =
        exactYears
            ? u" AND UCRETSKALA.YILSAY="_s + service(monthEnd + 1)
            : u" AND UCRETSKALA.YILSAY=(SELECT MAX(S.YILSAY) FROM UCRETSKALA S WHERE S.ISYERI=UCRETSKALA.ISYERI AND "
              "S.KOD=UCRETSKALA.KOD AND S.YIL=UCRETSKALA.YIL AND S.AY=UCRETSKALA.AY AND S.YILSAY<=%1)"_s.arg(
                  service(monthEnd));

    TXQuery scale(nullptr);
    if (!scale.RecSQL(
            u"SELECT UCRETSKALA.UCRET,UCRETSKALA.kod,NETANLASMA,DOVIZTIPI,KORU,UCRETNEVI FROM SICIL,UCRETSKALA "
            "WHERE SICIL.ISYERI=UCRETSKALA.ISYERI AND SICIL.ISYERI=%1 AND SICIL.SICILNO=%2 AND "
            "UCRETSKALA.KOD=%3"_s.arg(QuotedSQLStr(Isyeri), QuotedSQLStr(SicilNo), code) +
            period + years))
        return {};
    return {Amount(scale, u"UCRET"), Letter(scale, u"UCRETNEVI", 'A'), IsYes(scale, u"NETANLASMA"),
            Count(scale, u"DOVIZTIPI"), Letter(scale, u"KORU")};
}
