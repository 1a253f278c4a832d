#pragma once

#include <functional>
#include <optional>

#include "module/common/months.h"

class BatchRun;

// The periods in which employees take part in the automatic private pension (BEMKATILIM). Functions that take no
// company work on the current company and its current month.

enum ContributionKind { ByRate, ByAmount };
enum EndReason { NotEnded, LeftEmployment, OptedOut, Suspended, ContributionChanged, Retired, OtherReason };
enum ParticipationStatus { NewParticipation = 1, Reopened, Ended, EndedByIntegration };

QString CaptionOf(EndReason reason);

struct Contribution {
    ContributionKind kind = ByRate;
    double value = 0;

    bool IsAboveWage() const { return kind == ByRate && value > 100; }  // then an amount was typed as a rate
};

// The legal rules of the private pension in the current month.
struct PensionScheme {
    PensionScheme();

    double MinimumContribution(ContributionKind kind) const;
    // Whether the employee was past the age of 45 when it was his turn to be enrolled.
    bool IsTooOld(TDateTime birth, TDateTime entry) const;
    // A condition on SICIL: the employee is employed in the month, and is insured by his status and his wage code.
    QString InsuredCondition() const;

    CompanyMonth month;
    TDateTime enrolmentStart = 0;
    double rate = 0;
    double minimumWage = 0;
};

struct Participation {
    QString employee;
    TDateTime start = 0, end = 0;
    QString pensionCompany;
};
std::optional<TDateTime> StartOfOpenParticipation(const QString& employee);
// Whether an ended participation with another pension company shares the first or the last month of this one.
bool SharesMonthWithOtherPensionCompany(const Participation& participation);
bool BeginsBeforeAnotherEnds(const Participation& participation);
// The start of another participation of the employee that shares a day with this one.
std::optional<TDateTime> FindStartOfOverlapping(const Participation& participation);
// The employee's last day of work, if he left before `start`.
std::optional<TDateTime> FindExitBefore(const QString& employee, TDateTime start);
// Whether the stored period has this contribution.
bool HasStoredContribution(const Participation& participation, Contribution contribution);

// --- Bulk changes ---

struct Candidate {
    QString employee, identity, name;
    TDateTime birth = 0;
    QString obstacle;  // why he can't be enrolled; empty if he can
};
std::vector<Candidate> CandidatesForEnrolment(bool includesOptedOut);
// Selects SICILNO, MERNISNO, ADSOYAD, BASTARIH, SIGORTASIRKETI and FONTIPI of the open participations.
QString OpenParticipationsSql();

// An employee whom a bulk change has left as he was, and why. The change is stored for the other employees of the same
// call.
struct SkippedEmployee {
    QString employee, identity, name;
    TDateTime start = 0;
    QString reason;
};

struct Enrolment {
    TDateTime start = 0;
    YearMonth firstCollection;
    Contribution contribution;
    QString pensionCompany;
    int fund = 0;
};
struct Ending {
    TDateTime end = 0;
    YearMonth lastCollection;
    EndReason reason = NotEnded;
};

using ProgressCallback = std::function<void(const QString& employee)>;  // called before each employee

std::vector<SkippedEmployee> Enrol(const std::vector<Candidate>& chosen, const Enrolment& enrolment,
                                   const ProgressCallback& show);
void DeleteOpenParticipations(const QStringList& employees);
std::vector<SkippedEmployee> EndParticipations(const QStringList& employees, const Ending& ending,
                                               const ProgressCallback& show);
void ChangeContribution(const QStringList& employees, Contribution contribution);
// Ends the open period, and begins one with the new contribution on the day after.
std::vector<SkippedEmployee> ChangeContributionAfter(const QStringList& employees, const Ending& ending,
                                                     Contribution contribution, const ProgressCallback& show);

// Writes the month's contributions into the payroll lines of `deduction`, less what `paidDeductions` have collected.
void AssignContributions(BatchRun& run, const QStringList& companies, int deduction, const QStringList& paidDeductions);
