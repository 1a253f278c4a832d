#pragma once

#include <functional>
#include <optional>

#include "module/common/months.h"

class BatchRun;

// The periods in which employees take part in the automatic private pension: BEMKATILIM. All of it is for the current
// company in its current month.

enum ContributionKind { ByRate, ByAmount };
enum EndReason { NotEnded, LeftEmployment, OptedOut, Suspended, ContributionChanged, Retired, OtherReason };
enum ParticipationStatus { NewParticipation = 1, Reopened, Ended, EndedByIntegration };

QString CaptionOf(EndReason reason);

struct Contribution {
    ContributionKind kind = ByRate;
    double value = 0;

    bool IsAboveWage() const { return kind == ByRate && value > 100; }  // an amount was typed as a rate
};

// What the law asks in the month.
struct PensionScheme {
    PensionScheme();

    double MinimumContribution(ContributionKind kind) const;
    // Whether he had passed 45 when his turn came.
    bool IsTooOld(TDateTime birth, TDateTime entry) const;
    // On SICIL: employed in the month, and insured by his status and his wage code.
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
// Whether an ended one with another pension company shares its first or its last month.
bool SharesMonthWithOtherPensionCompany(const Participation& participation);
bool BeginsBeforeAnotherEnds(const Participation& participation);
// When another one of his begins that has a day in common with it.
std::optional<TDateTime> FindStartOfOverlapping(const Participation& participation);
// His last day, when he has left before the participation's first.
std::optional<TDateTime> FindExitBefore(const QString& employee, TDateTime start);
// Whether the stored period has this contribution.
bool HasStoredContribution(const Participation& participation, Contribution contribution);

// --- Bulk changes ---

struct Candidate {
    QString employee, identity, name;
    TDateTime birth = 0;
    QString obstacle;  // empty when he can be enrolled
};
std::vector<Candidate> CandidatesForEnrolment(bool includesOptedOut);
// SICILNO, MERNISNO, ADSOYAD and BASTARIH.
QString OpenParticipationsSql();

// Who stayed as he was, and why. The others of the same call are done.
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

using ProgressCallback = std::function<void(const QString& employee)>;  // before his turn

std::vector<SkippedEmployee> Enrol(const std::vector<Candidate>& chosen, const Enrolment& enrolment,
                                   const ProgressCallback& show);
void DeleteOpenParticipations(const QStringList& employees);
std::vector<SkippedEmployee> EndParticipations(const QStringList& employees, const Ending& ending,
                                               const ProgressCallback& show);
void ChangeContribution(const QStringList& employees, Contribution contribution);
// The open period ends, and one with the new contribution begins the day after.
std::vector<SkippedEmployee> ChangeContributionAfter(const QStringList& employees, const Ending& ending,
                                                     Contribution contribution, const ProgressCallback& show);

// Writes the month's contributions into that deduction, less what the others have collected.
void AssignContributions(BatchRun& run, const QStringList& companies, int deduction, const QStringList& paidDeductions);
