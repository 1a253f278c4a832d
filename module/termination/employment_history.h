#pragma once

#include "module/common/employments.h"

// Begins the employee's history with the employment on his card, if he has no history yet.
void CreateHistoryFromCard(const QString& employee);
// The entry date of the employment that has no exit yet, if the employee has one.
std::optional<TDateTime> FindEntryWithoutExit(const QString& employee);
// Another employment of the employee that shares a day with this one. That day would count twice for severance.
std::optional<Employment> FindOverlappingEmployment(const QString& employee, const Employment& employment);
// The employee's card in the other company to which he was transferred after the employment that began on `entry`. None
// if he has left that company, too.
std::optional<EmployeeMonth> FindCardAfterTransfer(const QString& employee, TDateTime entry);

// Stores what follows from a new or changed employment. Create it before the employment's row is written, and call
// UpdateCardAndMonth in the transaction that writes the row.
class EmploymentChange {
public:
    EmploymentChange(const QString& employee, const Employment& employment);

    bool IsOnCard() const { return employment_.entry == card_.entry; }
    bool IsReentry() const { return employment_.entry > card_.entry; }
    bool IsNewExit() const { return IsOnCard() && employment_.exit > card_.exit; }
    // Whether the employee left before the current month, and recounting its days would also delete amounts that were
    // typed.
    bool DeletesTypedAmounts() const;

    // Updates the card and the leave. With `recountsDays` it also updates the current month and the days that it pays.
    void UpdateCardAndMonth(bool recountsDays) const;
    // Returns warnings of what would be paid wrongly now; mostly there are none. Call it after the commit.
    QStringList CollectWarnings(bool recountsDays) const;
    // Sends a mail about the entry or exit to the users who are to be told. Call it after the commit.
    void SendNotice() const;

private:
    EmployeeMonth Month() const { return CompanyMonth::Current().Employee(employee_); }
    void CreateMonth(const EmployeeMonth& month) const;

    const QString employee_;
    const Employment employment_, card_;
    TDateTime exitBefore_;  // the exit date before the change
};

// Resets card and month to what the history says without the deleted employment. Call it in the transaction that
// deletes the employment.
void UpdateAfterDeletedEmployment(const QString& employee, const Employment& employment);
