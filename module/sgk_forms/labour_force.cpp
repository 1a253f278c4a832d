/*
 * Counts a company's insured employees for the current month by group, category and sex, and lists
 * who was hired and who left. Census walks the employees twice through ForEachInsured: the
 * previous month supplies only the heads employed before, the current month supplies the other
 * groups. Add puts each employee into the matching categories and sums part-time hours by group.
 * If part-timers are counted by hours, their category is overwritten after both passes, because
 * only then are the hours complete. CompaniesWithInsuredEmployees works separately and shares no
 * state with the count.
 */
#include "module/sgk_forms/labour_force.h"

#include <map>

#include "framework/data/sql.h"
#include "module/common/daily_hours.h"
#include "module/common/payroll_settings.h"
#include "module/engine/days/line_days.h"
#include "module/engine/lines/line_amounts.h"
#include "module/sgk_forms/form_texts.h"
#include "platform/controls/work_progress.h"
#include "platform/runtime/rounding.h"

namespace {

constexpr double HoursPerPartTimeHead = 195;

// Selects the insured employees of any month. The user's restrictions are written for the view SICILAYOTR, so the
// result has the same name and columns.
QString InsuredEmployeesSql(const CompanyMonth& month) {
    // Account code, disability degree and wage kind come from the month's record in SICILAY, the
    // other columns from the view. So an employee counts as disabled by the degree of the month
    // that is read. The outer join keeps only wage codes that are insured.
    return Sql(
        u"SELECT SICILAYOTR.*, H.GUNLUK_SAAT FROM (SELECT O.ISYERI, O.SICILNO, O.ADI, O.SOYADI, O.GRUPKODU, O.KOD_1, "
        "O.KOD_2, O.KOD_3, O.KOD_4, O.KOD_5, O.DETAY_KOD, O.GOREVI, O.DURUM, O.SSKNO, O.TASARRUFNO, O.EMEKLINO, "
        "O.CINSIYETI, O.SSKBELGE, O.ISTIHDAMTIPI1, O.ISTIHDAMTIPI2, O.ESKIHUKUMLU, O.TERORLEMUCADELE, "
        "O.AYRILIS_NEDENI, "
        "M.YIL, M.AY, M.HESAPKODU, M.SAKATLIK_DRC SAKATLIKDERECE, M.UCRET_NEVI UCRETTURU FROM SICILAYOTR O "
        "JOIN SICILAY M ON M.ISYERI = O.ISYERI AND M.SICILNO = O.SICILNO WHERE %1) SICILAYOTR "
        "JOIN HESAP H ON %2 WHERE H.SSK = 'E'",
        month.Condition(u"M"), WageCodeOfMonthCondition());
}

// An employee's normal working time in a month, by the multiplier (CARPAN) of the items, such as S for hours.
using WorkedTime = std::map<char, double>;

// Sums the entered time per employee and multiplier, over closed and open parts of the month.
// Employees without the mark 'P' in SICILEK are absent from the result, so their hours become 0.
QHash<QString, WorkedTime> ReadPartTimersWork(const CompanyMonth& month) {
    QHash<QString, WorkedTime> times;
    for (const TXQuery& line : Rows(Sql(
             u"SELECT P.SICILNO, P.CARPAN, P.DEGER FROM PUANTAJHESAPDET P JOIN SICILEK X ON X.ISYERI = P.ISYERI AND "
             "X.SICILNO = P.SICILNO WHERE %1 AND X.C_YEDEK1 = 'P' AND P.SSK_GUN = 'N' AND P.CARPAN IN (%2)",
             month.ConditionOfAllParts(u"P"), QuotedLettersSql(TimeMultipliers))))
        times[Text(line, u"SICILNO")][Letter(line, u"CARPAN")] += Amount(line, u"DEGER");
    return times;
}

bool IsDisabled(const TDataSet& row) { return Count(row, u"SAKATLIKDERECE") > 0; }
bool IsExConvict(const TDataSet& row) { return Count(row, u"ESKIHUKUMLU") == 1; }
bool IsTerrorVictim(const TDataSet& row) { return Count(row, u"TERORLEMUCADELE") == 1; }

// A special status excludes the first two categories, but part-time work is tested on its own
// column. A disabled part-timer with term 'D' counts in PartTime and Disabled, not in Indefinite.
// Another term letter without a special status belongs to neither of the first two.
bool BelongsToCategory(const TDataSet& row, int category) {
    const bool isSpecial = IsDisabled(row) || IsExConvict(row) || IsTerrorVictim(row);
    const char term = Letter(row, u"ISTIHDAMTIPI1");
    switch (category) {
        case LabourForce::Indefinite: return !isSpecial && term == 'D';
        case LabourForce::FixedTerm: return !isSpecial && (term == 'M' || term == 'G');
        case LabourForce::PartTime: return Letter(row, u"ISTIHDAMTIPI2") == 'P';
        case LabourForce::Disabled: return IsDisabled(row);
        case LabourForce::ExConvict: return IsExConvict(row);
        default: return IsTerrorVictim(row);
    }
}

// A row whose sex is neither 'E' nor 'K' adds nobody.
void CountHead(LabourForce::Heads& heads, const TDataSet& row) {
    heads.men += Letter(row, u"CINSIYETI") == 'E';
    heads.women += Letter(row, u"CINSIYETI") == 'K';
}

// The first status that applies is shown. A disabled ex-convict is listed as disabled, although he
// is counted in both categories.
LabourForce::Person PersonOf(const TDataSet& row) {
    const QString status = IsDisabled(row)       ? u"Özürlü"_s
                           : IsExConvict(row)    ? u"Eski Hükümlü"_s
                           : IsTerrorVictim(row) ? u"Terörle Mücadele"_s
                                                 : u"Normal"_s;
    return {NameOf(row), Text(row, u"GOREVI"), status, Text(row, u"AYRILIS_NEDENI")};
}

class Census {
public:
    Census(CompanyPayroll& payroll, const SelectionOf& selection) : payroll_(payroll), selection_(selection) {}

    LabourForce CountEmployees(bool countsPartTimersAsHeads) {
        ForEachInsured(payroll_.month.Shifted(-1), [&](const TDataSet& row, const Employments& works, double hours) {
            // The day before the month's first day is the last day of the previous month, so
            // anyone who left by then is not counted.
            if (IsEmployedAfter(works, payroll_.month.FirstDay() - 1)) Add(LabourForce::EmployedBefore, row, hours);
        });
        ForEachInsured(payroll_.month, [&](const TDataSet& row, const Employments& works, double hours) {
            // Added once per employee of the current month, whatever groups he falls into.
            force_.partTimeHours += hours;
            if (works.LastEntryIn(payroll_.month)) {
                // The groups are independent. Someone who enters on the 5th and leaves on the 20th
                // is counted as hired and as left, but not at the month's end unless exits are
                // ignored. Several entries in the month still count once, because only the last is
                // looked up.
                Add(LabourForce::Hired, row, hours);
                force_.hired.push_back(PersonOf(row));
            }
            if (const auto work = works.LastExitIn(payroll_.month)) {
                Add(LabourForce::Left, row, hours);
                force_.left.push_back(PersonOf(row));
                // A new entry clears the reason of the last exit on the card.
                QString& reason = force_.left.back().reasonOfLeaving;
                if (reason.isEmpty()) reason = work->reason;
            }
            if (IsEmployedAfter(works, payroll_.month.LastDay())) Add(LabourForce::AtMonthEnd, row, hours);
            if (Text(row, u"SSKBELGE") == u"04" || Text(row, u"SSKBELGE") == u"05") CountHead(force_.underground, row);
        });
        // The flag is part of the loop condition, so nothing is replaced when part-timers count as
        // heads. Otherwise men and women are rounded separately in each group: 390 hours give 2
        // heads, 300 hours (1.54) give 2 and 80 hours (0.41) give 0.
        for (size_t group = 0; group < LabourForce::GroupCount && !countsPartTimersAsHeads; ++group)
            force_.counts[LabourForce::PartTime][group] = {
                int(RoundHalfEven(hours_[group].men / HoursPerPartTimeHead)),
                int(RoundHalfEven(hours_[group].women / HoursPerPartTimeHead))};
        // An employee may be on a list without being counted, for example if his sex letter is
        // empty. This check must follow the replacement above, which can also bring a group down
        // to 0.
        if (IsEmpty(LabourForce::Hired)) force_.hired.clear();
        if (IsEmpty(LabourForce::Left)) force_.left.clear();
        return force_;
    }

private:
    // Calls `visit` with the row, the employments and the part-time hours of each selected
    // employee. The row belongs to the open query and moves on with the loop, so a visitor must
    // copy what it keeps.
    template <class Visit>
    void ForEachInsured(const CompanyMonth& month, Visit visit) {
        const QHash<QString, WorkedTime> partTimers = ReadPartTimersWork(month);
        TXQuery rows(nullptr);
        selection_.Open(rows, InsuredEmployeesSql(month));
        for (int count = 0; const TXQuery& row : Rows(rows)) {
            WorkProgress::Step(u"Sayılan personel"_s, ++count);
            const double dailyHours = GetDailyHours(row, payroll_.Row());
            const char wageKind = Letter(row, u"UCRETTURU");
            double hours = 0;
            // Each multiplier's sum is converted to hours by the employee's own daily hours and
            // wage kind, then added up. Employees who aren't part-timers get an empty map and so 0
            // hours.
            for (const auto& [multiplier, value] : partTimers.value(Text(row, u"SICILNO")))
                hours += ConvertValue(value, {QChar(multiplier), wageKind}, {u"S"_s, wageKind}, dailyHours);
            visit(row, payroll_.EmploymentsOf(Text(row, u"SICILNO")), hours);
        }
    }

    // Looks at the latest employment that began by `day`. If exits are ignored, having begun is
    // enough, so earlier leavers stay in the count.
    bool IsEmployedAfter(const Employments& works, TDateTime day) const {
        const auto work = works.LatestBegunBy(day);
        return work && (ignoresExits_ || !work->HasEndedBy(day));
    }

    // One employee may raise several categories, but his hours are added once per group, since
    // they only serve the part-time category.
    void Add(LabourForce::Group group, const TDataSet& row, double hours) {
        for (int category = 0; category < LabourForce::CategoryCount; ++category)
            if (BelongsToCategory(row, category)) CountHead(force_.counts[size_t(category)][group], row);
        if (Letter(row, u"CINSIYETI") == 'E') hours_[group].men += hours;
        if (Letter(row, u"CINSIYETI") == 'K') hours_[group].women += hours;
    }

    bool IsEmpty(LabourForce::Group group) const {
        return std::ranges::all_of(force_.counts,
                                   [=](const auto& row) { return row[group].men + row[group].women == 0; });
    }

    struct Hours {
        double men = 0, women = 0;
    };

    CompanyPayroll& payroll_;
    const SelectionOf& selection_;
    const bool ignoresExits_ = MirvalenFlag("AYLIKISGUCU");
    LabourForce force_;
    std::array<Hours, LabourForce::GroupCount> hours_{};
};

}  // namespace

QStringList CompaniesWithInsuredEmployees(const SelectionOf& selection) {
    TXQuery rows(nullptr);
    selection.Open(rows, Sql(u"SELECT SICILAYOTR.ISYERI FROM SICILAYOTR JOIN HESAP H ON %1 WHERE H.SSK = 'E'",
                             WageCodeOfMonthCondition()));
    QStringList companies;
    for (const TXQuery& row : Rows(rows)) companies += Text(row, u"ISYERI");
    // The query returns a row per employee, so a company repeats. The order of first appearance is
    // kept.
    companies.removeDuplicates();
    return companies;
}

LabourForce CountLabourForce(CompanyPayroll& payroll, const SelectionOf& selection, bool countsPartTimersAsHeads) {
    return Census(payroll, selection).CountEmployees(countsPartTimersAsHeads);
}
