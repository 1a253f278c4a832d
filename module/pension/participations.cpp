/*
 * Reads, checks and changes the periods in BEMKATILIM, where a row without BITTARIH is an open
 * participation. PensionScheme supplies the rules of the current month, and the small query
 * functions answer one question each about a single participation. Bulk enrolments and endings go
 * through StoreForEmployee, so one refused employee doesn't stop the others, while deleting and
 * changing in place use one statement for the whole list. AssignContributions is separate: it has
 * the contributions calculated company by company and notes the employees who have no line for the
 * deduction.
 */
#include "module/pension/participations.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/batch_run.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/employee_identity.h"
#include "module/common/employments.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "module/engine/lines/pension_contributions.h"
#include "module/shell/moved_period.h"

namespace {

Raw OfEmployee(const QString& employee) { return {Sql(u"ISYERI = %1 AND SICILNO = %2", CurrentCompany(), employee)}; }

// Column names carry no table prefix here, so the condition fits UPDATE, DELETE and SELECT on
// BEMKATILIM alone, but not a join with SICIL.
Raw OpenParticipationsCondition(const QStringList& employees) {
    return {Sql(u"ISYERI = %1 AND BITTARIH IS NULL AND SICILNO IN (%2)", CurrentCompany(), employees)};
}

Raw FullNameSql() { return {Sql(u"SICIL.ADI %1 ' ' %1 SICIL.SOYADI ADSOYAD", Raw(GetConcatOp()))}; }

// BITTARIH and BITNEDENI aren't set, which makes the new row an open participation. Callers have
// to rule out overlapping periods first.
void Insert(const QString& employee, const Enrolment& e) {
    ExecuteSql(
        Sql(u"INSERT INTO BEMKATILIM (ISYERI,SICILNO,BASTARIH,SIGORTASIRKETI,KATKITIPI,DEGERI,FONTIPI,TAHBASYIL,"
            "TAHBASAY,STATUS) VALUES (%1,%2,%3,%4,%5,%6,%7,%8,%9,%10)",
            CurrentCompany(), employee, SqlDate(e.start), e.pensionCompany, int(e.contribution.kind),
            e.contribution.value, e.fund, e.firstCollection.year, e.firstCollection.month, int(NewParticipation)));
}

// Executes all statements for one employee or none of them. If there is an error, its message becomes the reason.
void StoreForEmployee(SkippedEmployee who, std::vector<SkippedEmployee>& skipped, const ProgressCallback& show,
                      const std::function<void()>& work) {
    show(who.employee);
    try {
        // To refuse an employee, `work` throws an Exception. Its message should be fit for the
        // clerk to read, since it ends up in the list of skipped employees.
        StoreInUnmovedPeriod(work);
    } catch (const Exception& error) {
        who.reason = error.Message();
        skipped.push_back(std::move(who));
    }
}

std::vector<SkippedEmployee> EndEachParticipation(const QStringList& employees, const Ending& ending,
                                                  const ProgressCallback& show,
                                                  const std::function<void(const TXQuery&)>& afterEnding) {
    std::vector<SkippedEmployee> skipped;
    // The loop runs over open participations, not over `employees`. Someone whose participation
    // has been closed in the meantime is therefore neither changed nor listed as skipped.
    for (const TXQuery& open : Rows(OpenParticipationsSql() + Sql(u" AND BEMKATILIM.SICILNO IN (%1)", employees))) {
        const SkippedEmployee who{Text(open, u"SICILNO"), Text(open, u"MERNISNO"), Text(open, u"ADSOYAD"),
                                  open.FieldByName(u"BASTARIH")->AsDateTime()};
        StoreForEmployee(who, skipped, show, [&] {
            // An end on the start day itself is accepted and gives a period of one day.
            if (who.start > ending.end) throw Exception(u"Verilen Bitiş Tarihi Uygun Değil"_s);
            // A row that already has EndedByIntegration (4) keeps it; any other status becomes
            // Ended (3).
            ExecuteSql(Sql(
                u"UPDATE BEMKATILIM SET BITTARIH = %1, TAHBITYIL = %2, TAHBITAY = %3, BITNEDENI = %4, STATUS = CASE "
                "WHEN STATUS = %5 THEN %5 ELSE %6 END WHERE %7",
                SqlDate(ending.end), ending.lastCollection.year, ending.lastCollection.month, int(ending.reason),
                int(EndedByIntegration), int(Ended), OpenParticipationsCondition({who.employee})));
            // Runs inside the same unit of work as the UPDATE, so if the follow-up fails, the old
            // period stays open as well.
            if (afterEnding) afterEnding(open);
        });
    }
    return skipped;
}

}  // namespace

QString CaptionOf(EndReason reason) {
    constexpr int beforeFirst = 14387, other = 14467;
    // NotEnded and numbers outside the enum give a dash. The reasons from LeftEmployment (1) to
    // Retired (5) have consecutive texts, 14388 to 14392; OtherReason has a number of its own.
    if (reason < LeftEmployment || reason > OtherReason) return u"-"_s;
    return PayrollText(reason == OtherReason ? other : beforeFirst + reason);
}

// The parameters are read once, for the current month, so an object kept across a change of month
// or company holds outdated values.
PensionScheme::PensionScheme() : month(CompanyMonth::Current()) {
    const TBordroGlobalQueries parameters(month);
    enrolmentStart = GetPensionEnrolmentStartDate(parameters.xqPerGenel());
    rate = Amount(parameters.Glob(), u"BEMORAN");
    minimumWage = Amount(parameters.Glob(), u"ASG_UCRET");
}

double PensionScheme::MinimumContribution(ContributionKind kind) const {
    // The rate is a percentage. With a rate of 3 and a minimum wage of 20000, the minimum is 600
    // by amount and 3 by rate.
    return kind == ByAmount ? RoundAmount(rate * minimumWage / 100) : rate;
}

bool PensionScheme::IsTooOld(TDateTime birth, TDateTime entry) const {
    constexpr int firstYear = 2017, ageLimit = 45;
    // Before this day, the age in the scheme's first year counted, whenever it was an employee's turn to be enrolled.
    const TDateTime amended = EncodeDate(2018, 12, 27);
    // Three cases. If both the entry and the start of enrolment lie before the amendment, 2017
    // counts, so a birth before 1 January 1972 is too old. Otherwise, someone who entered on or
    // after the start of enrolment is judged by the year of entry: entry in 2020 puts the limit at
    // 1 January 1975. Someone who was already there is judged by the current month's year.
    const int year = std::max(entry, enrolmentStart) < amended ? firstYear
                     : entry >= enrolmentStart                 ? DecodeDate(entry).year
                                                               : month.year;
    // Only the year of birth matters: with 2017, a birth on 31 December 1971 is too old and one on
    // 1 January 1972 isn't.
    return birth < EncodeDate(year - ageLimit, 1, 1);
}

QString PensionScheme::InsuredCondition() const {
    // The status stored for the month in TBLSICILAY takes precedence, and the one in SICIL counts
    // if that is null. An employee without a TBLSICILAY row for the month fails the condition, as
    // does one whose wage code isn't marked 'E'. The enclosing query must use SICIL under its own
    // name.
    return Sql(
        u"SICIL.ISYERI = %1 AND %2 AND SICIL.SICILNO IN (SELECT "
        "M.SICILNO FROM TBLSICILAY M, TBLHESAP H WHERE %3 AND COALESCE(M.SSK_DURUM, SICIL.SSK_DURUM) <> 'C' AND %4 AND "
        "H.HESAPKODU = M.HESAPKODU AND H.SSK = 'E')",
        month.company, HasNotLeftBefore(month.FirstDay(), u"SICIL.CIKISTAR"), month.Condition(u"M"),
        month.Condition(u"H"));
}

std::optional<TDateTime> StartOfOpenParticipation(const QString& employee) {
    TXQuery open(nullptr);
    if (!open.RecSQL(Sql(u"SELECT BASTARIH FROM BEMKATILIM WHERE %1", OpenParticipationsCondition({employee}))))
        return std::nullopt;
    return open.Field(0)->AsDateTime();
}

bool SharesMonthWithOtherPensionCompany(const Participation& p) {
    // Compares with whole months, not days. The upper bound is the day after the month's end with
    // "<", so a start on the last day counts even if it carries a time.
    const auto shares = [](TDateTime day) {
        const YearMonth month = YearMonth::Of(day);
        return Raw{
            Sql(u"(K.BASTARIH < %1 AND K.BITTARIH >= %2)", SqlDate(month.LastDay() + 1), SqlDate(month.FirstDay()))};
    };
    // For a participation from 15 March to 10 June, another that ended on 3 March counts because
    // it shares March, but one that ran from 5 to 20 April doesn't. Without an end, anything that
    // ended in the start month or later counts. Open participations drop out, because a comparison
    // with a null BITTARIH is never true.
    const QString months = IsDateSet(p.end) ? Sql(u"(%1 OR %2)", shares(p.start), shares(p.end))
                                            : Sql(u"K.BITTARIH >= %1", SqlDate(YearMonth::Of(p.start).FirstDay()));
    return HasRow(
        Sql(u"SELECT K.SICILNO FROM BEMKATILIM K, BEMSIRKET S WHERE %1 AND S.KODU = K.SIGORTASIRKETI AND "
            "K.SIGORTASIRKETI <> %2 AND K.BASTARIH <> %3 AND %4",
            OfEmployee(p.employee), p.pensionCompany, SqlDate(p.start), Raw(months)));
}

// The end day belongs to the period, so another participation that ends on this very start day
// counts. Open ones don't, since their BITTARIH is null. The row with the same start is taken to
// be this participation itself.
bool BeginsBeforeAnotherEnds(const Participation& p) {
    return HasRow(Sql(u"SELECT SICILNO FROM BEMKATILIM WHERE %1 AND BASTARIH <> %2 AND BITTARIH >= %2",
                      OfEmployee(p.employee), SqlDate(p.start)));
}

std::optional<TDateTime> FindStartOfOverlapping(const Participation& p) {
    // Two periods overlap if each begins no later than the other ends. An open period on either
    // side has no upper limit: for the others that is the IS NULL branch, for this one the
    // condition on BASTARIH is left out.
    QString others =
        Sql(u"SELECT BASTARIH FROM BEMKATILIM WHERE %1 AND BASTARIH <> %2 AND (BITTARIH IS NULL OR BITTARIH >= %2)",
            OfEmployee(p.employee), SqlDate(p.start));
    if (IsDateSet(p.end)) others += Sql(u" AND BASTARIH <= %1", SqlDate(p.end));
    TXQuery other(nullptr);
    if (!other.RecSQL(others)) return std::nullopt;
    return other.Field(0)->AsDateTime();
}

std::optional<TDateTime> FindExitBefore(const QString& employee, TDateTime start) {
    const CompanyMonth month = CompanyMonth::Current(CurrentCompany());
    // Looks as far as the end of the current month even if `start` is earlier. If someone left on
    // 10 March and came back on 25 March, a start on 15 March finds the new employment in March,
    // and the old exit is no obstacle.
    const auto work = Employments::Of(month.Employee(employee)).LatestBegunBy(std::max(start, month.LastDay()));
    // An exit of 0 means that the employment hasn't ended. An exit on the start day is no obstacle
    // either.
    return work && work->exit > 0 && work->exit < start ? std::optional(work->exit) : std::nullopt;
}

bool HasStoredContribution(const Participation& p, Contribution contribution) {
    return HasRow(Sql(u"SELECT SICILNO FROM BEMKATILIM WHERE %1 AND BASTARIH = %2 AND KATKITIPI = %3 AND DEGERI = %4",
                      OfEmployee(p.employee), SqlDate(p.start), int(contribution.kind), contribution.value));
}

// --- Bulk changes ---

std::vector<Candidate> CandidatesForEnrolment(bool includesOptedOut) {
    const PensionScheme scheme;
    const Raw hisOwn{
        u"SELECT K.SICILNO FROM BEMKATILIM K WHERE K.ISYERI = SICIL.ISYERI AND K.SICILNO = SICIL.SICILNO"_s};
    // For an employee with an exit date, any earlier participation rules him out; for the others,
    // only an open one does. Entries up to the last day of the month are included.
    QString select = Sql(
        u"SELECT SICILNO, MERNISNO, %1, DOG_TARIH, GIRISTAR FROM SICIL WHERE %2 AND GIRISTAR < %3 AND NOT EXISTS (%4 "
        "AND (SICIL.CIKISTAR IS NOT NULL OR K.BITTARIH IS NULL))",
        FullNameSql(), Raw(scheme.InsuredCondition()), SqlDate(scheme.month.LastDay() + 1), hisOwn);
    // Only the latest ended participation decides. Someone who opted out in 2019, joined again and
    // ended in 2021 for another reason is still offered.
    if (!includesOptedOut)
        select +=
            Sql(u" AND NOT EXISTS (%1 AND K.BITNEDENI = %2 AND NOT EXISTS (SELECT L.SICILNO FROM BEMKATILIM L WHERE "
                u"L.ISYERI "
                "= K.ISYERI AND L.SICILNO = K.SICILNO AND L.BITTARIH > K.BITTARIH))",
                hisOwn, int(OptedOut));

    std::vector<Candidate> candidates;
    for (const TXQuery& row : Rows(select + u" ORDER BY SICILNO"_s)) {
        Candidate one{Text(row, u"SICILNO"), Text(row, u"MERNISNO"), Text(row, u"ADSOYAD"),
                      row.FieldByName(u"DOG_TARIH")->AsDateTime()};
        // The order matters: an unset birth date would lie before every age limit, and the
        // employee would vanish from the list instead of showing an obstacle. Those who are too
        // old are left out altogether, while a doubtful identity number keeps the employee in the
        // list with a reason.
        if (!IsDateSet(one.birth))
            one.obstacle = u"Doğum Tarihi Doğrulanamadı"_s;
        else if (scheme.IsTooOld(one.birth, row.FieldByName(u"GIRISTAR")->AsDateTime()))
            continue;
        else if (!IsValidTCKimlikNo(one.identity))
            one.obstacle = u"TCKN Doğrulanamadı"_s;
        candidates.push_back(std::move(one));
    }
    return candidates;
}

QString OpenParticipationsSql() {
    // Ends inside the WHERE clause, so that callers can append further conditions with AND, as
    // EndEachParticipation does. They must prefix SICILNO and ISYERI, which exist in both tables.
    return Sql(
        u"SELECT BEMKATILIM.SICILNO, SICIL.MERNISNO, %1, BEMKATILIM.BASTARIH, BEMKATILIM.SIGORTASIRKETI, "
        "BEMKATILIM.FONTIPI FROM BEMKATILIM INNER JOIN SICIL ON (SICIL.ISYERI = BEMKATILIM.ISYERI AND SICIL.SICILNO = "
        "BEMKATILIM.SICILNO) WHERE BEMKATILIM.ISYERI = %2 AND BEMKATILIM.BITTARIH IS NULL",
        FullNameSql(), CurrentCompany());
}

std::vector<SkippedEmployee> Enrol(const std::vector<Candidate>& chosen, const Enrolment& enrolment,
                                   const ProgressCallback& show) {
    std::vector<SkippedEmployee> skipped;
    // The caller decides whom to pass, since `obstacle` isn't looked at here. Besides open
    // participations, an ended one that reaches the start day is refused: after an end on 31
    // March, 1 April is the earliest start.
    for (const Candidate& one : chosen)
        StoreForEmployee({one.employee, one.identity, one.name}, skipped, show, [&] {
            // If there is an open participation, a colleague has enrolled the employee since the list was read.
            if (HasRow(Sql(u"SELECT SICILNO FROM BEMKATILIM WHERE %1 AND (BITTARIH IS NULL OR BITTARIH >= %2)",
                           OfEmployee(one.employee), SqlDate(enrolment.start))))
                throw Exception(u"Verilen Başlangıç Tarihi Uygun Değil"_s);
            if (const auto exit = FindExitBefore(one.employee, enrolment.start))
                throw Exception(u"Personel %1 tarihinde işten ayrılmış"_s.arg(DateToText(*exit)));
            Insert(one.employee, enrolment);
        });
    return skipped;
}

// Removes the rows instead of ending them, so nothing remains of these periods. Ended
// participations of the same employees stay.
void DeleteOpenParticipations(const QStringList& employees) {
    ExecuteSql(Sql(u"DELETE FROM BEMKATILIM WHERE %1", OpenParticipationsCondition(employees)));
}

std::vector<SkippedEmployee> EndParticipations(const QStringList& employees, const Ending& ending,
                                               const ProgressCallback& show) {
    return EndEachParticipation(employees, ending, show, {});
}

// Overwrites the open period in place: its start and first collection month stay, and the old
// contribution isn't kept. ChangeContributionAfter is the way to keep it.
void ChangeContribution(const QStringList& employees, Contribution contribution) {
    ExecuteSql(Sql(u"UPDATE BEMKATILIM SET KATKITIPI = %1, DEGERI = %2 WHERE %3", int(contribution.kind),
                   contribution.value, OpenParticipationsCondition(employees)));
}

std::vector<SkippedEmployee> ChangeContributionAfter(const QStringList& employees, const Ending& ending,
                                                     Contribution contribution, const ProgressCallback& show) {
    return EndEachParticipation(employees, ending, show, [&](const TXQuery& old) {
        // Takes the pension company and the fund from the old period. An end on 15 March with a
        // last collection in March gives a new period from 16 March with a first collection in
        // April.
        Insert(Text(old, u"SICILNO"), {ending.end + 1, ending.lastCollection.Shifted(1), contribution,
                                       Text(old, u"SIGORTASIRKETI"), Count(old, u"FONTIPI")});
    });
}

void AssignContributions(BatchRun& run, const QStringList& companies, int deduction,
                         const QStringList& paidDeductions) {
    for (const QString& company : companies) {
        // Has to stand for the whole turn of the loop, because code that takes no company works on
        // the current one. That is also why ForEachCompany gets the companies one at a time.
        const InCompany visit(company);
        run.ForEachCompany({company}, [&](const QString&) {
            const CompanyMonth month = CompanyMonth::Current(company);
            TXQuery ofYear(nullptr);
            for (const QString& table : {u"GELIR"_s, u"OZGELIR"_s, u"VERGIIADE"_s})
                OpenYearRow(ofYear, table, month.year);
            const TBordroGlobalQueries queries(month);
            const PensionContributions written =
                CalculateBEMContributions(queries.Parameters(), {.Isyeri = company,
                                                                 .Yil = month.year,
                                                                 .Ay = month.month,
                                                                 .KesintiNo = deduction,
                                                                 .OncekiKesintiler = paidDeductions});
            // These employees have no payroll line for the deduction in this month, so there was
            // nowhere to write the amount. The run goes on and the clerk finds them in the notes.
            for (const QString& employee : written.withoutLine)
                run.Note(
                    u"Personel %1 (işyeri %2): katkı payı yazılmadı, çünkü bu ayki puantajında %3 numaralı kesinti "
                    "yok."_s.arg(employee, company, QString::number(deduction)));
        });
    }
}
