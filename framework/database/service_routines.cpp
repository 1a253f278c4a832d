#include "framework/database/routines.h"

namespace {

using Arguments = std::span<const Variant>;

enum class BaseDate { Group, Entry, Promotion };

// Returns the date from which an employee's service counts. If the date that `base` chooses is empty and
// `usesEntryByDefault` is set, returns the entry date.
std::optional<TDateTime> FindServiceStart(EmbeddedReader& reader, const Variant& company, const Variant& employee,
                                          BaseDate base, bool usesEntryByDefault) {
    const auto row = reader.Row("SELECT BUNYE_GIRTAR, GIRISTAR, TERFITARIH FROM TBLSICIL WHERE ISYERI=? AND SICILNO=?",
                                std::vector<Variant>{company, employee});
    if (!row) return {};
    const auto date = IsoToDate((*row)[size_t(base)].ToText());
    return !date && usesEntryByDefault ? IsoToDate((*row)[size_t(BaseDate::Entry)].ToText()) : date;
}

QChar FirstLetterOr(const Variant& value, QChar defaultLetter) {
    const QString text = value.ToText().trimmed();
    return text.isEmpty() ? defaultLetter : text[0].toUpper();
}

// Returns the completed years between two days, or 0 if `to` lies before `from`.
int CountCompletedYears(TDateTime from, TDateTime to) {
    const DateParts a = DecodeDate(from), b = DecodeDate(to);
    const bool beforeAnniversary = std::pair(b.month, b.day) < std::pair(a.month, a.day);
    return std::max(0, b.year - a.year - int(beforeAnniversary));
}

// CALISMASURE(company, employee, kind, date) returns the completed years of service on that date. Kind B counts from
// joining the group, G from the promotion, K from the entry.
Variant CountServiceYears(Arguments a, EmbeddedReader& reader) {
    const QChar kind = FirstLetterOr(a[2], u'B');
    const BaseDate base = kind == u'G' ? BaseDate::Promotion : kind == u'K' ? BaseDate::Entry : BaseDate::Group;
    const auto start = FindServiceStart(reader, a[0], a[1], base, true);
    const auto date = IsoToDate(a[3].ToText());
    return start && date ? CountCompletedYears(*start, *date) : 0;
}

// UCRETDEGISECEK(service start, last day of a month) returns E if the next wage of the scale is due. This is so if a
// year of service was completed after the first day of the previous month and no later than the first day of this
// month.
Variant IsWageStepDue(Arguments a, EmbeddedReader&) {
    const auto start = IsoToDate(a[0].ToText());
    const auto lastDay = IsoToDate(a[1].ToText());
    if (!start || !lastDay) return u"H"_s;
    const auto firstOfMonth = [](TDateTime day) {
        const DateParts date = DecodeDate(day);
        return EncodeDate(date.year, date.month, 1);
    };
    const TDateTime first = firstOfMonth(*lastDay);
    return CountCompletedYears(*start, first) > CountCompletedYears(*start, firstOfMonth(first - 1)) ? u"E"_s : u"H"_s;
}

BaseDate LeaveBaseDate(const Variant& letter) {
    const QChar kind = FirstLetterOr(letter, u'B');
    return kind == u'G' ? BaseDate::Entry : kind == u'T' ? BaseDate::Promotion : BaseDate::Group;
}

TDateTime AnniversaryInYear(TDateTime start, int year) {
    const DateParts date = DecodeDate(start);
    return EncodeDate(year, date.month, std::min(date.day, DaysInMonth(year, date.month)));
}

// HAKTARBUL(year, employee, company, letter) returns the day of that year on which leave is earned.
Variant FindEarnedLeaveDate(Arguments a, EmbeddedReader& reader) {
    const auto start = FindServiceStart(reader, a[2], a[1], LeaveBaseDate(a[3]), false);
    return start ? Variant(DateToIso(AnniversaryInYear(*start, int(a[0].ToInt())))) : Variant::Null();
}

// The minimum for employees aged 50 or more, if the company's settings consider the age.
constexpr double MinLeaveDaysFromAge50 = 20;

// HAKGUNBUL(company, employee, year, letter) returns the days of leave earned in that year, by the company's table of
// service years.
Variant CalculateEarnedLeaveDays(Arguments a, EmbeddedReader& reader) {
    const auto start = FindServiceStart(reader, a[0], a[1], LeaveBaseDate(a[3]), false);
    const int year = int(a[2].ToInt());
    const int years = start ? year - DecodeDate(*start).year : 0;
    if (years < 1) return 0.0;

    const auto table = reader.Row(
        "SELECT T.MIN1, T.MAX1, T.ISGUNU1, T.MIN2, T.MAX2, T.ISGUNU2, T.MIN3, T.MAX3, T.ISGUNU3, "
        "T.MIN4, T.MAX4, T.ISGUNU4, T.MIN5, T.MAX5, T.ISGUNU5, T.MIN6, T.MAX6, T.ISGUNU6, "
        "P.IZIN50YASKONTROL, E.DOG_TARIH "
        "FROM TBLSICIL E JOIN TBLKODPRM P ON (P.ISYERI=E.ISYERI) JOIN IZINTANIM T ON (T.ISYERI=E.ISYERI "
        "AND T.KOD=CASE P.IZINKOD WHEN 'H' THEN (SELECT M.HESAPKODU FROM TBLSICILAY M JOIN TBLSIRKET S "
        "ON (S.ISYERI=M.ISYERI AND S.SIMDIKIYIL=M.YIL AND S.SIMDIKIAY=M.AY) "
        "WHERE M.ISYERI=E.ISYERI AND M.SICILNO=E.SICILNO AND M.AYICI=0) "
        "WHEN '1' THEN E.KOD1 WHEN '2' THEN E.KOD2 WHEN '3' THEN E.KOD3 WHEN '4' THEN E.KOD4 WHEN '5' THEN E.KOD5 "
        "ELSE E.GRUP END) WHERE E.ISYERI=? AND E.SICILNO=?",
        std::vector<Variant>{a[0], a[1]});
    if (!table) return 0.0;

    const auto number = [&](size_t column) { return (*table)[column].IsNull() ? 0.0 : (*table)[column].ToDouble(); };
    double days = 0;
    for (size_t band = 0; band < 6 && days == 0; ++band) {
        const double from = number(band * 3), to = number(band * 3 + 1);
        if (to > 0 && from <= years && years <= to) days = number(band * 3 + 2);
    }
    const auto birth = IsoToDate((*table)[19].ToText());
    const bool ageCounts = (*table)[18].ToText() == u"E" && birth;
    const bool is50 = ageCounts && CountCompletedYears(*birth, AnniversaryInYear(*start, year)) >= 50;
    return days > 0 && is50 ? std::max(days, MinLeaveDaysFromAge50) : days;
}

// ZSF_HKIZIN(employee, company, letter, date) returns the days of leave earned (H) or used (K) after that date.
Variant SumLeaveSince(Arguments a, EmbeddedReader& reader) {
    const bool earned = FirstLetterOr(a[2], u'H') == u'H';
    const auto row =
        reader.Row(earned ? "SELECT TOTAL(ISGUNU) FROM TBLSICIZIN WHERE SICILNO=? AND ISYERI=? AND BASTAR>? "
                            "AND NEDENKODU='H'"
                          : "SELECT -TOTAL(ISGUNU) FROM TBLSICIZIN WHERE SICILNO=? AND ISYERI=? AND BASTAR>? "
                            "AND NEDENKODU NOT IN ('H','D','E')",
                   std::vector<Variant>{a[0], a[1], a[3]});
    return row->front();
}

// TARIH_BUL(year, month, day) returns a date. Month 13 is January of the next year, and a day past the month's end
// becomes the last day of the month.
Variant MakeDate(Arguments a, EmbeddedReader&) {
    if (a[0].IsNull() || a[1].IsNull() || a[2].IsNull()) return Variant::Null();
    const qint64 months = a[0].ToInt() * 12 + a[1].ToInt() - 1;
    const int year = int(months / 12), month = int(months % 12) + 1;
    if (year < 1 || year > 9999) return Variant::Null();
    return DateToIso(EncodeDate(year, month, std::clamp(int(a[2].ToInt()), 1, DaysInMonth(year, month))));
}

}  // namespace

void AddServiceRoutines(DatabaseDefinition& company) {
    const auto add = [&](const QString& name, SqlFunction::Body body, TFieldType result,
                         std::vector<TFieldType> types) {
        company.functions.push_back({name, int(types.size()), std::move(body), true, result, std::move(types)});
    };
    add(u"CALISMASURE"_s, CountServiceYears, ftInteger, {ftString, ftString, ftString, ftDateTime});
    add(u"UCRETDEGISECEK"_s, IsWageStepDue, ftString, {ftDateTime, ftDateTime});
    add(u"HAKTARBUL"_s, FindEarnedLeaveDate, ftDateTime, {ftInteger, ftString, ftString, ftString});
    add(u"HAKGUNBUL"_s, CalculateEarnedLeaveDays, ftFloat, {ftString, ftString, ftInteger, ftString});
    add(u"ZSF_HKIZIN"_s, SumLeaveSince, ftFloat, {ftString, ftString, ftString, ftDateTime});
    add(u"TARIH_BUL"_s, MakeDate, ftDateTime, {ftInteger, ftInteger, ftInteger});
}
