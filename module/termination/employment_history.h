#pragma once

#include "module/common/months.h"

// One spell of an employee in the current company: a row of GIRCIK.
struct EmploymentSpell {
    QString employee;
    TDateTime entry = 0;
    TDateTime exit = 0;  // 0 while it lasts
    QString reasonCode, reason, ministryCode;

    static EmploymentSpell OfRow(const TDataSet& row);
    // The latest one, as the employee's card shows it.
    static EmploymentSpell OnCard(const QString& employee);
};

// Who has no history yet gets the spell of his card.
void SeedHistory(const QString& employee);
// The day on which his spell without an exit began.
std::optional<TDateTime> OpenEntry(const QString& employee);
// Another spell than the one stored with that entry that has a day in common with this one: it would count twice for
// severance.
std::optional<EmploymentSpell> OverlappingSpell(const EmploymentSpell& spell, TDateTime stored);
QString OverlapText(const EmploymentSpell& other);
// Whether some have been paid by one of these days that would have other days by the other one.
bool HasClosedMonthsBetween(const QString& employee, TDateTime day, TDateTime other);
// The open spell began on another day than the one that was stored. Months that are closed stay as they were paid.
void CorrectEntry(const QString& employee, TDateTime stored, TDateTime entry);

inline const QString PaidThisMonthText =
    u"Personelin bu ayda ödenecek günleri var. Sonraki bir aydaki girişini ay devrinden sonra kaydedin."_s;
inline const QString ClosedMonthsStayText =
    u"Kapanmış ayların günleri değişmez; onlar için 51 numaralı programla o aya dönüp düzeltiniz."_s;
inline const QString DaysStayText =
    u"Puantajdaki günler değişmedi. Düzeltmek için 192 numaralı programda çıkış tarihini yeniden yazıp kaydedin."_s;

// What follows from storing a spell. Make it before the row is written, and call Follow in the row's transaction.
class EmploymentChange {
public:
    explicit EmploymentChange(const EmploymentSpell& spell);

    bool IsOfCard() const { return spell_.entry == card_.entry; }
    bool IsReentry() const { return spell_.entry > card_.entry; }
    bool IsNewExit() const { return IsOfCard() && spell_.exit > card_.exit; }
    // Days and selections go by the card's entry: with one of a later month, what he has earned in this one goes
    // unpaid.
    bool HidesCurrentMonth() const;

    // What is wrong with a return that is entered here and so. Mostly nothing.
    QStringList Doubts() const;

    // His entry was recorded when this month was closed, and so is in a later one alone.
    bool LacksMonth() const;
    // The card, and with `withDays` the current month and the days that it pays.
    void Follow(bool withDays) const;
    // After the commit: what the clerk still has to do for him, in that order. Mostly nothing.
    QStringList LeftToDo(bool withDays) const;
    // After the commit: tells those who have asked to hear of entries or exits.
    void SendNotice() const;

private:
    QString NewerCard() const;
    void CreateMonth(const EmployeeMonth& month) const;
    bool ContradictsClosedMonths() const;
    bool KeepsOtherDays() const;
    bool LacksWage() const;
    bool HasOtherTermsOnCard() const;
    bool EndsLeave() const;
    bool HasClosedLeave() const;
    QString CardElsewhere() const;
    bool HasMovedDebt() const;
    bool OwesShareOfPay() const;
    bool TakesExitBack() const { return IsOfCard() && spell_.exit == 0 && exitBefore_ != 0; }

    EmploymentSpell spell_, card_;
    TDateTime exitBefore_;  // of this spell
};

// In the transaction that has deleted the spell: card and month go back to what the history says without it.
void FollowDeletedSpell(const EmploymentSpell& spell);
