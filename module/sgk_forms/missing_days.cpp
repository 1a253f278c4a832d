/*
 * Lists, per company and month, the days that employees lack on one kind of premium document, with
 * a reason code and daily earnings. ListMissingDays reads the closed months first and then the
 * current one, and passes each row to an EmployeeLines object. For a closed month it works from
 * the sums on the ledger card; for the current month it calculates the payroll and then looks at
 * absences, days on other documents and remitted days in turn. MonthRecords supplies absences and
 * payroll sums for a whole company month and is replaced when the month or company changes, so
 * rows must arrive grouped by both.
 */
#include "module/sgk_forms/missing_days.h"

#include <QSet>

#include "framework/data/sql.h"
#include "module/common/daily_hours.h"
#include "module/common/payroll_settings.h"
#include "module/common/wage_conversion.h"
#include "module/engine/days/leave_days.h"
#include "module/engine/days/line_days.h"
#include "module/engine/results/report_routines.h"
#include "module/engine/results/sicil_ay_bilgi.h"
#include "module/sgk_forms/form_texts.h"
#include "platform/controls/work_progress.h"
#include "platform/runtime/rounding.h"

namespace {

constexpr int FullMonth = 30;
// These letters are also compared with the column MADEN in the payroll query, so they must match
// the stored data.
constexpr char Ordinary = 'H', Underground = 'E', Notional = 'I', Research = 'A';

struct Reason {
    QString code, text;
};
const Reason OtherReasons{u"13"_s, u"Diğer Nedenler"_s};
const Reason OnAnotherDocument{u"25"_s, u"Diğer Belge/Kanun Türlerinden Gün Tamamlama"_s};

int RoundToWholeDays(double days) { return int(RoundHalfEven(days)); }
// Employees without days are common here, so 0 days give 0 instead of a division by zero.
double PerDay(double amount, double days) { return days == 0 ? 0 : amount / days; }

// The absences of an employee that cause missing days in a month.
struct Absence {
    double days = 0;
    // A set, so two absences with the same code still count as one reason. An empty code is stored
    // too and makes Exists() true.
    QSet<QString> codes;

    bool Exists() const { return !codes.isEmpty(); }
    // A single code is used as it is. Several codes become 27 if 18 is among them, otherwise 12:
    // 15 with 18 gives 27, 01 with 15 gives 12.
    QString Code() const { return codes.size() == 1 ? *codes.begin() : codes.contains(u"18"_s) ? u"27"_s : u"12"_s; }
};

// Sums over an employee's payroll lines of a month.
struct Work {
    // Sum of the values of the payroll lines, whether or not they bring premium days. HasLines()
    // uses it to tell whether the employee has payroll for the month.
    double all = 0;
    double days = 0;              // days of earnings that count as premium days
    double documentDays = 0;      // the part of `days` that belongs on this document
    double wagesWithoutDays = 0;  // earnings for this document that bring no premium days
    // Premium days in the month's open part, by the unit in which they were entered.
    double inDays = 0, inHours = 0, inWageUnits = 0;
    bool hasSpecialWork = false;  // has lines for another document than the ordinary one
};

// Reads a company's month with two queries, so that no query per employee is needed for these
// sums.
struct MonthRecords {
    MonthRecords(CompanyPayroll& payroll, const CompanyMonth& month, char document) {
        for (const TXQuery& row :
             Rows(Sql(u"SELECT * FROM SICIZIN WHERE ISYERI = %1 AND %2", month.company, MissingDaysCondition(month)))) {
            const QString employee = Text(row, u"SICILNO");
            const double days = CountMissingDaysWithin(row, payroll.EmploymentsOf(employee), month);
            // An absence may match the condition and still leave no day within the month or the
            // employment. Its code is skipped too, or it would make a false mix of reasons.
            if (days <= 0) continue;
            Absence& absence = absences[employee];
            absence.days += days;
            absence.codes += Text(row, u"IZINNEDKOD").trimmed();
        }
        // Restricts the last unit sums to the open part (AYICI = 0), while the statement itself
        // covers the closed parts as well.
        const Raw counts(u"AYICI = 0 AND TIP IN (1, 2) AND SSK_GUN <> 'H'"_s);
        for (const TXQuery& row :
             Rows(Sql(u"SELECT SICILNO, SUM(DEGER), SUM(CASE WHEN TIP = 1 AND SSK_GUN <> 'H' THEN DEGER END), "
                      "SUM(CASE WHEN TIP = 1 AND SSK_GUN <> 'H' AND MADEN = %2 THEN DEGER END), "
                      "SUM(CASE WHEN TIP IN (1, 2) AND SSK_GUN = 'H' AND MADEN = %2 THEN TUTAR END), "
                      "SUM(CASE WHEN %3 AND CARPAN IN ('A', 'G') THEN DEGER END), "
                      "SUM(CASE WHEN %3 AND CARPAN = 'S' THEN DEGER END), "
                      "SUM(CASE WHEN %3 AND CARPAN = 'U' THEN DEGER END), "
                      "SUM(CASE WHEN MADEN = 'H' THEN 0 ELSE ABS(DEGER) + ABS(TUTAR) END) FROM PUANTAJHESAPDET WHERE "
                      "%1 GROUP BY SICILNO",
                      month.ConditionOfAllParts(), document, counts))) {
            const auto sum = [&](int column) { return row.Field(column)->AsFloat(); };
            // Column 0 is the employee number, so the sums start at 1. Their order must match the
            // members of Work. The eighth adds absolute values, so a positive and a negative
            // correction can't cancel out and hide special work.
            works[Text(row, u"SICILNO")] = {sum(1), sum(2), sum(3), sum(4), sum(5), sum(6), sum(7), sum(8) > 0};
        }
    }

    QHash<QString, Absence> absences;
    QHash<QString, Work> works;
};

// Makes the list's lines for one employee and month.
class EmployeeLines {
public:
    // Keeps references to the row and the reasons, so the object must be used before the query
    // moves on. Employees without records get an empty Absence and Work.
    EmployeeLines(const TDataSet& row, CompanyPayroll& payroll, const MonthRecords& records,
                  const QHash<QString, QString>& reasons, char document)
        : row_(row),
          employee_(Text(row, u"SICILNO")),
          payroll_(payroll),
          works_(payroll.EmploymentsOf(employee_)),
          absence_(records.absences.value(employee_)),
          work_(records.works.value(employee_)),
          reasons_(reasons),
          document_(document) {}

    // Both return nothing if the employee doesn't belong on the document.
    std::optional<std::vector<MissingDayLine>> ListPastMonth(YearMonth month);
    // The row decides which month is listed. `range` only limits the dates of entry and exit that
    // are mentioned in the reason.
    std::optional<std::vector<MissingDayLine>> ListCurrentMonth(MonthRange range);

private:
    // Drops lines without days or with negative earnings, so callers may pass a difference that
    // turns out zero or negative.
    void Add(int days, const Reason& reason, double daily) {
        if (days > 0 && daily >= 0)
            lines_.push_back({Text(row_, u"TCKIMLIK"), NameOf(row_), daily, days, reason.code, reason.text});
    }
    // Code 27 can arise from combining reasons, so its text is fixed here. Other codes are looked
    // up, and an unknown one gets an empty text.
    Reason ReasonOf(const QString& code) const {
        return {code, code == u"27" ? u"KÇÖ ve Diğer Nedenler"_s : reasons_.value(code)};
    }

    bool HasLines() const { return work_.all > 0; }
    double TotalDays() const { return closed_.toplam_gun + Pj.ssk_norm_gun + Pj.ssk_izin_gun; }
    double LeaveDays() const { return closed_.ssk_izin_gun + Pj.ssk_izin_gun; }
    double DocumentDays() const { return AddIfFullTimeArge(Pj, closed_.maden_gun + Pj.maden_gun, LeaveDays()); }
    double EarningsByDays() const { return PerDay(closed_.ssk_isvr_mat_hes + Pj.ssk_isvr_mat_hes, TotalDays()); }
    bool IsResearchAboveCeiling() const { return Pj.Arge && Pj.ayicidahil_diger_tavanfazlasi_isvr_hes > 0; }
    bool IsNotional() const { return Pj.itibari || MirvalenFlag("ITIBARICALISMA"); }

    bool HasDocumentTypeWages() const;
    bool HasDaysOnDocument() const;
    void ListAbsence();
    void ListOtherDocuments();
    void ListRemissions();
    QString DeriveReasonCode() const;
    double DailyEarnings() const;
    double SumDayItems() const;
    // If the employee entered or left in the range, the dates take the place of the reason's text,
    // and the words for code 13 move into the code field.
    Reason ReasonWithMovements(const Reason& otherwise) const {
        return note_.isEmpty() ? otherwise : Reason{u"13-Diğer Nedenler"_s, note_};
    }

    const TDataSet& row_;
    // Must stay declared before the employments, absence and work, which are initialized with it
    // in the order of declaration.
    const QString employee_;
    CompanyPayroll& payroll_;
    const Employments works_;
    const Absence absence_;
    const Work work_;
    const QHash<QString, QString>& reasons_;
    const char document_;
    std::vector<MissingDayLine> lines_;

    // Only set for the current month.
    puantaj_record Pj, closed_;  // payroll of the open part; sum of the closed parts
    int span_ = 0;               // days employed in the month, without missing days
    QString note_;
};

std::optional<std::vector<MissingDayLine>> EmployeeLines::ListPastMonth(YearMonth month) {
    // No result at all means that the employee isn't on this document, which differs from an empty
    // list of lines. An absence without earnings for the document is enough, except for notional
    // service.
    if (work_.documentDays <= 0 && (absence_.days <= 0 || document_ == Notional)) return {};
    const int span = DaysEmployedInMonth(works_, month), special = RoundToWholeDays(Amount(row_, u"MADEN_GUN"));
    const double daily = PerDay(Amount(row_, u"TOPMAT"), Amount(row_, u"TOPGUN"));
    if (!absence_.Exists()) {
        // Without an absence, days are missing only because they were declared elsewhere. With 30
        // days and 10 of them special, the ordinary document lacks 10 and the special one lacks
        // 20.
        int days = document_ == Ordinary ? special : span - special;
        // Premium days and calendar days differ in months of 28, 29 or 31 days. On the ordinary
        // document with 10 special days and 30 premium days, a month of 31 days gives 10 + 1 = 11,
        // which is 31 less the 20 ordinary days.
        if (days > 0 && days < span) days += span - RoundToWholeDays(Amount(row_, u"TOPGUN"));
        Add(days, OnAnotherDocument, daily);
        return lines_;
    }
    const bool isOnDocument = work_.documentDays >= 1 && Amount(row_, u"AY_ARGE_GV_MAT") == 0;
    // On a special document the absence and the ordinary days are missing together. With 30 days,
    // 20 special and 5 absent, it lacks 30 - 20 = 10 in one line.
    if (document_ != Ordinary && isOnDocument)
        Add(span - special, OtherReasons, daily);
    else
        Add(RoundToWholeDays(absence_.days), ReasonOf(absence_.Code()), daily);
    // The ordinary document shows the special days in a second line beside the absence. In the
    // same example it gets 5 days with the absence's own code and 20 days with code 13.
    if (document_ == Ordinary && isOnDocument && !lines_.empty()) Add(special, OtherReasons, daily);
    return lines_;
}

std::optional<std::vector<MissingDayLine>> EmployeeLines::ListCurrentMonth(MonthRange range) {
    if (!HasDocumentTypeWages()) return {};
    closed_ = payroll_.ClosedParts(employee_);
    // Most employees have a whole month of ordinary work and so no missing days. Their payroll needn't be calculated.
    if (document_ == Ordinary && !absence_.Exists() && !work_.hasSpecialWork && closed_.maden_gun == 0 &&
        SumDayItems() >= FullMonth)
        return lines_;
    // The payroll totals and the tests on `Pj` have meaning only from here on. The closed parts
    // were read before, because the shortcut above needs their mining days.
    Pj = payroll_.OpenPart(employee_);
    // Absences may exceed the days employed, so the result stops at 0. A month of 31 days with 3
    // days of absence gives 28.
    span_ = std::max(DaysEmployedInMonth(works_, payroll_.month) - RoundToWholeDays(absence_.days), 0);
    note_ = EntryAndExitNotes(works_, YearMonth{range.year, range.first}.FirstDay(),
                              YearMonth{range.year, range.last}.LastDay())
                .join(u' ');
    // Absence takes precedence: days on other documents are then handled together with it.
    // Remissions may add further lines, but only for an employee with payroll lines.
    absence_.Exists() ? ListAbsence() : ListOtherDocuments();
    if (HasLines()) ListRemissions();
    return lines_;
}

bool EmployeeLines::HasDocumentTypeWages() const {
    if (work_.documentDays > 0) return true;
    // An employee who is absent for the whole month has no days on any document, so he is listed on the ordinary one.
    if (document_ == Ordinary) return absence_.days > 0 && work_.days <= 0;
    // On the other documents an absence is enough, and so are earnings without premium days. The
    // list methods then decide how many days are missing, possibly none.
    return absence_.days > 0 || work_.wagesWithoutDays > 0;
}

// Whether the employee has days on `document_`, which must not be the ordinary one. Research above the premium ceiling
// is declared as ordinary work.
bool EmployeeLines::HasDaysOnDocument() const {
    if (document_ == Underground) return !Pj.itibari && !Pj.Arge;
    return document_ == Notional ? IsNotional() : Pj.Arge && !IsResearchAboveCeiling();
}

void EmployeeLines::ListAbsence() {
    int days = RoundToWholeDays(absence_.days);
    // Several codes are combined at once. A single code may still be replaced by the recorded
    // reason or by code 25.
    Reason reason = ReasonOf(absence_.codes.size() > 1 ? absence_.Code() : DeriveReasonCode());
    if (HasLines() && document_ == Ordinary) {
        if (IsResearchAboveCeiling() || (Pj.Arge && Pj.IsFullTimeArge)) return;
        // With one missing day in a month of 31 days, the employee still has a whole month of 30 premium days.
        if (span_ >= FullMonth && TotalDays() >= FullMonth && DocumentDays() == 0) return;
        // Special days get a line of their own before the absence. With 5 days of absence and 10
        // special days, the ordinary document shows 10 days with code 13 and then 5 with the
        // absence's reason.
        if (days > 0 && (Pj.Arge || IsNotional())) Add(RoundToWholeDays(DocumentDays()), OtherReasons, DailyEarnings());
    } else if (HasLines() && HasDaysOnDocument()) {
        // Days worked but not declared on this document are missing as well. In a month of 31 days
        // with 3 absent, 28 remain; 20 on the document leave 8 elsewhere and make 11 missing. If
        // 27 are on the document, the one day left over is taken for the 31st, and 3 stay missing.
        const double elsewhere = span_ - DocumentDays();
        if (elsewhere != 1 || days + span_ != 31) days += RoundToWholeDays(elsewhere);
        if (!Pj.IsFullTimeArge) reason = OtherReasons;
    } else if (HasLines()) {
        // The employee has payroll, but no days on this document, so his whole time is missing.
        // Only research above the ceiling adds the absence to it.
        days = document_ == Research && Pj.Arge ? days + span_ : span_;
        reason = OtherReasons;
    }
    Add(days, reason, DailyEarnings());
}

// For employees without an absence. `days` starts as the whole time employed, which stands if the
// special document has no days of his.
void EmployeeLines::ListOtherDocuments() {
    int days = span_;
    if (document_ == Ordinary) {
        days = IsResearchAboveCeiling() ? 0 : RoundToWholeDays(DocumentDays());
        // The same correction for the month's length as for closed months: 10 special days of 31,
        // with 30 premium days in total, give 11.
        if (days > 0 && days < span_) days += span_ - RoundToWholeDays(TotalDays());
    } else if (HasDaysOnDocument()) {
        days = RoundToWholeDays(span_ - DocumentDays());
        if (days == 1 && span_ == 31) days = 0;
    }
    // Without special work nothing was declared elsewhere, and with 30 or more document days the
    // employee isn't listed here.
    if ((DocumentDays() != 0 || Pj.Arge || IsNotional()) && DocumentDays() < FullMonth)
        Add(days, ReasonWithMovements(OnAnotherDocument), EarningsByDays());
}

// Days for which premiums are remitted are declared on a separate document of that law, so they are missing on the
// other one.
void EmployeeLines::ListRemissions() {
    // One remaining day in a time of 31 days is the 31st, which brings no premium day and so isn't
    // missing.
    const auto withoutThe31st = [this](int days) { return days == 1 && span_ == 31 ? 0 : days; };
    if (document_ != Ordinary) {
        const int days = withoutThe31st(RoundToWholeDays(span_ - DocumentDays()) - RoundToWholeDays(LeaveDays()));
        if (days == 0 && document_ == Research && IsResearchAboveCeiling() && Pj.IsFullTimeArge &&
            Pj.ssk_isvr_mat_hes > Pj.maden_isvr_hes)
            Add(span_, ReasonWithMovements(OtherReasons), EarningsByDays());
        return;
    }
    // The items entered for the open part already fill the month.
    if (SumDayItems() >= FullMonth) return;
    const double remitted =
        Pj.TK5763M20_TERKIN_GUN1 + Pj.TK5763M20_TERKIN_GUN2 + Pj.TK5921GM9_TERKIN_GUN + Pj.TK6111GM10_TERKIN_GUN;
    // What remains after leave, special and remitted days is missing. With 30 days employed, 12
    // remitted and no leave or special days, 18 are listed.
    const int days =
        withoutThe31st(RoundToWholeDays(span_ - LeaveDays() - closed_.maden_gun - Pj.maden_gun - remitted));
    // A single day isn't listed if it is exactly what the remitted days leave over, as with 28
    // employed and 27 remitted.
    if (days <= 0 || (days == 1 && span_ - remitted == 1)) return;

    const CompanyMonth& month = payroll_.month;
    const auto holds = [&](auto test) { return test(employee_, month.company, month.year, month.month); };
    // This test and the one below are independent, so an employee who meets both gets two lines.
    if (holds(TSicilAyBilgi::KanunNo4447) && holds(TSicilAyBilgi::BelongsToK5763M20))
        Add(days, ReasonWithMovements(OtherReasons), EarningsByDays());
    // A law without remitted days doesn't count, nor does one whose remitted days equal the
    // missing ones: 15 remitted and 15 missing give no line.
    const auto differs = [=](double remittedDays) { return remittedDays != 0 && remittedDays != days; };
    if ((differs(Pj.TK5921GM9_TERKIN_GUN) || differs(Pj.TK6111GM10_TERKIN_GUN)) &&
        ((holds(TSicilAyBilgi::KanunNo5921) && holds(TSicilAyBilgi::BelongsToK5921GM9)) ||
         (holds(TSicilAyBilgi::KanunNo6111) && holds(TSicilAyBilgi::BelongsToK6111GM10))))
        Add(days, ReasonWithMovements(OtherReasons), EarningsByDays());
}

// The reason recorded for the month comes before the code of the absence. May return an empty code
// if neither has one and the days add up.
QString EmployeeLines::DeriveReasonCode() const {
    const CompanyMonth& month = payroll_.month;
    const MissingDays missing = GetMissingDayReason(month.company, employee_, month.year, month.month);
    const QString code = missing.reason.isEmpty() ? absence_.Code() : missing.reason;
    const bool isSplit = Pj.K5763M20_TERKIN_MATRAH2 > 0 && Pj.ssk_isvr_izin_hes > 0;
    // Leave and work are declared separately here, so code 25 replaces other codes than 27 and 29,
    // even an empty one.
    if (isSplit && code != u"29" && code != u"27") return OnAnotherDocument.code;
    if (!code.isEmpty()) return code.rightJustified(2, u'0');
    const bool moves = works_.LastEntryIn(month) || works_.LastExitIn(month);
    // An entry or exit limits the time to the days employed, at most 30. Otherwise the month's
    // calendar days count.
    const int employed = moves ? std::min(DaysEmployedInMonth(works_, month), FullMonth) : month.Days();
    // Days that neither work nor absence explains must be elsewhere. In a month of 30 days, 25
    // worked and 3 missing make 28, so the code is 25; with 5 missing it stays empty.
    return span_ < FullMonth && span_ + missing.days < employed ? OnAnotherDocument.code : QString();
}

// Without premium days there are no earnings to divide, so the wage on the card is converted to a
// day. Only this substitute is held to the daily ceiling here.
double EmployeeLines::DailyEarnings() const {
    if (HasLines() && TotalDays() > 0) return EarningsByDays();
    const double daily = WageToDaily(Letter(row_, u"UCRETTURU", 'A'), Amount(row_, u"UCRETI"), FullMonth,
                                     Amount(payroll_.Row(), u"GUNLUK_SAAT"));
    return std::min(daily, GetDailySSKCeiling(payroll_.queries.Glob()));
}

// Brings the three units of entry to days: 20 days and 75 hours at 7.5 hours a day make 30. The
// items of closed parts aren't included.
double EmployeeLines::SumDayItems() const {
    const double hours = GetDailyHours(row_, payroll_.Row());
    return work_.inDays + PerDay(work_.inHours, hours) +
           PerDay(work_.inWageUnits, ValueOfDay('U', Letter(row_, u"UCRETTURU"), hours));
}

}  // namespace

// The end date is the day of return, so an absence from an earlier month must end after the 1st.
// One that ends on the 1st has no day in this month.
Raw MissingDaysCondition(YearMonth month) {
    return {Sql(u"NEDENKODU = 'E' AND BASTAR <= %2 AND (BASTAR >= %1 OR BITTAR > %1)", SqlDate(month.FirstDay()),
                SqlDate(month.LastDay()))};
}

double CountMissingDaysWithin(const TDataSet& entry, const Employments& works, YearMonth month) {
    const TDateTime first = DateOf(entry, u"BASTAR"), back = DateOf(entry, u"BITTAR"), nextMonth = month.LastDay() + 1;
    const TDateTime end = works.FirstDayAfterLeave(first, back);
    // The recorded working days and weekend days are used only if neither the month nor the
    // employment cuts the absence short. A return on the 1st of the next month is still within
    // this one.
    if (first >= month.FirstDay() && back <= nextMonth && end == back)
        return Amount(entry, u"ISGUNU") + Amount(entry, u"HAFTATATILI");
    // An absence from 28 May with return on 4 June has 4 days in May and 3 in June. If nothing is
    // left, the result is 0, not negative.
    return std::max(std::min(end, nextMonth) - std::max(first, month.FirstDay()), 0.0);
}

int DaysEmployedInMonth(const Employments& works, YearMonth month) {
    const int days = works.DaysIn(month);
    return days > 0 ? days : month.Days();
}

QStringList EntryAndExitNotes(const Employments& works, TDateTime first, TDateTime last) {
    QStringList notes;
    // At most one entry and one exit are noted, and the entry comes first even if its date is
    // later.
    for (const auto& [word, date] : {std::pair{u"Giriş "_s, &Employment::entry}, {u"Çıkış "_s, &Employment::exit}}) {
        const auto found = std::ranges::find_if(
            works, [=](TDateTime day) { return day >= first && day <= last; }, date);
        if (found != works.end()) notes += word + DateText(*found.*date);
    }
    return notes;
}

void OpenPastMonths(TXQuery& rows, const SelectionOf& selection, MonthRange range) {
    // Months are compared by a running number, so December 2023 (24288) comes before January 2024
    // (24289). The order by month and company is needed for the grouping in ListMissingDays.
    selection.Open(rows,
                   Sql(u"SELECT SICILAYOTR.*, K.AY KARTAY, K.NORMAL_GUN + K.IZIN_GUN TOPGUN, "
                       "K.NORMAL_MAT + K.IZIN_MAT TOPMAT, K.AY_ARGE_GV_MAT, K.MADEN_GUN FROM SICILAYOTR "
                       "JOIN KARTX K ON K.ISYERI = SICILAYOTR.ISYERI AND K.SICILNO = SICILAYOTR.SICILNO "
                       "JOIN SIRKET S ON S.ISYERI = K.ISYERI WHERE K.YIL = %1 AND K.AY BETWEEN %2 AND %3 "
                       "AND K.YIL * 12 + K.AY < S.SIMDIKIYIL * 12 + S.SIMDIKIAY "
                       "AND (K.NORMAL_GUN + K.IZIN_GUN < 30 OR K.MADEN_GUN > 0)",
                       range.year, range.first, range.last),
                   u"K.AY, SICILAYOTR.ISYERI"_s);
}

void OpenCurrentMonth(TXQuery& rows, const SelectionOf& selection, MonthRange range) {
    // The left join also keeps employees whose wage code has no match in HESAP; their GUNLUK_SAAT
    // is then empty.
    selection.Open(rows,
                   Sql(u"SELECT SICILAYOTR.*, H.GUNLUK_SAAT FROM SICILAYOTR LEFT JOIN HESAP H ON %1 "
                       "WHERE SICILAYOTR.YIL = %2 AND SICILAYOTR.AY BETWEEN %3 AND %4",
                       WageCodeOfMonthCondition(), range.year, range.first, range.last),
                   u"SICILAYOTR.ISYERI"_s);
}

std::vector<MissingDayList> ListMissingDays(CompanyPayrolls& payrolls, const SelectionOf& selection, MonthRange range,
                                            char document) {
    const QHash<QString, QString> reasons = ReadCodeNames(u"EKSIKKOD"_s);
    std::vector<MissingDayList> lists;
    std::optional<MonthRecords> records;
    CompanyMonth read;
    int count = 0;
    const auto list = [&](const TDataSet& row, bool isPast) {
        WorkProgress::Step(u"İncelenen kayıt"_s, ++count);
        CompanyPayroll& payroll = payrolls.Of(row);
        // On a row from a ledger card the month is in KARTAY, since AY belongs to the columns of
        // SICILAYOTR.
        const CompanyMonth month{{range.year, Count(row, isPast ? u"KARTAY"_s : u"AY"_s)}, payroll.month.company};
        // Stores the new month and compares it with the previous one in one step. `read` starts
        // with year 0, so the first row fills `records` before it is used.
        if (std::exchange(read, month) != month) records.emplace(payroll, month, document);
        EmployeeLines employee(row, payroll, *records, reasons, document);
        const auto lines = isPast ? employee.ListPastMonth(month) : employee.ListCurrentMonth(range);
        // Someone who isn't on the document adds no list, while an employee with no missing days
        // still makes the month's list appear, possibly empty.
        if (!lines) return;
        if (lists.empty() || lists.back().month != month) lists.push_back({month});
        lists.back().lines.insert(lists.back().lines.end(), lines->begin(), lines->end());
    };
    TXQuery rows(nullptr);
    OpenPastMonths(rows, selection, range);
    for (const TXQuery& row : Rows(rows)) list(row, true);
    OpenCurrentMonth(rows, selection, range);
    const UnchangedPayroll unchanged(rows);
    for (const TXQuery& row : Rows(rows)) list(row, false);
    return lists;
}
