#pragma once

#include "module/common/employments.h"

// Who has no history yet gets the spell of his card.
void SeedHistory(const QString& employee);
// The day on which his spell without an exit began.
std::optional<TDateTime> OpenEntry(const QString& employee);
// Another one that has a day in common with this one: it would count twice for severance.
std::optional<Employment> OverlappingSpell(const QString& employee, const Employment& spell);
// Where he works since he was transferred at the end of this one, if that is another company.
std::optional<EmployeeMonth> TransferredTo(const QString& employee, TDateTime entry);

// What follows from storing a spell. Make it before the row is written, and call Follow in the row's transaction.
class EmploymentChange {
public:
    EmploymentChange(const QString& employee, const Employment& spell);

    bool IsOfCard() const { return spell_.entry == card_.entry; }
    bool IsReentry() const { return spell_.entry > card_.entry; }
    bool IsNewExit() const { return IsOfCard() && spell_.exit > card_.exit; }
    // He left before the current month, and counting its days takes away more of it than them.
    bool DeletesEntries() const;

    // The card, and with `withDays` the current month and the days that it pays.
    void Follow(bool withDays) const;
    // After the commit: what would be paid wrong as it stands. Mostly nothing.
    QStringList Hints(bool withDays) const;
    // After the commit: tells those who have asked to hear of entries or exits.
    void SendNotice() const;

private:
    EmployeeMonth Month() const { return CompanyMonth::Current().Employee(employee_); }
    void CreateMonth(const EmployeeMonth& month) const;

    const QString employee_;
    const Employment spell_, card_;
    TDateTime exitBefore_;  // of this spell
};

// In the transaction that has deleted the spell: card and month go back to what the history says without it.
void FollowDeletedSpell(const QString& employee, const Employment& spell);
