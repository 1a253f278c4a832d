#pragma once

#include "module/common/employments.h"

// Who has no history yet gets the spell of his card.
void CreateHistoryFromCard(const QString& employee);
// The day on which his spell without an exit began.
std::optional<TDateTime> FindEntryWithoutExit(const QString& employee);
// Another one that has a day in common with this one: it would count twice for severance.
std::optional<Employment> FindOverlappingEmployment(const QString& employee, const Employment& employment);
// Where he works since he was transferred at the end of this one, if that is another company.
std::optional<EmployeeMonth> FindCardAfterTransfer(const QString& employee, TDateTime entry);

// What follows from storing a spell. Make it before the row is written, and call Follow in the row's transaction.
class EmploymentChange {
public:
    EmploymentChange(const QString& employee, const Employment& employment);

    bool IsOnCard() const { return employment_.entry == card_.entry; }
    bool IsReentry() const { return employment_.entry > card_.entry; }
    bool IsNewExit() const { return IsOnCard() && employment_.exit > card_.exit; }
    // He left before the current month, and counting its days takes away more of it than them.
    bool DeletesTypedAmounts() const;

    // The card, and with `recountsDays` the current month and the days that it pays.
    void UpdateCardAndMonth(bool recountsDays) const;
    // After the commit: what would be paid wrong as it stands. Mostly nothing.
    QStringList CollectWarnings(bool recountsDays) const;
    // After the commit: tells those who have asked to hear of entries or exits.
    void SendNotice() const;

private:
    EmployeeMonth Month() const { return CompanyMonth::Current().Employee(employee_); }
    void CreateMonth(const EmployeeMonth& month) const;

    const QString employee_;
    const Employment employment_, card_;
    TDateTime exitBefore_;  // of this spell
};

// In the transaction that has deleted the spell: card and month go back to what the history says without it.
void UpdateAfterDeletedEmployment(const QString& employee, const Employment& employment);
