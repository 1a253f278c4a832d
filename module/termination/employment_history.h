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

// What follows from storing a spell. Make it before the row is written, and call Follow in the row's transaction.
class EmploymentChange {
public:
    explicit EmploymentChange(const EmploymentSpell& spell);

    bool IsOfCard() const { return spell_.entry == card_.entry; }
    bool IsReentry() const { return spell_.entry > card_.entry; }
    bool IsNewExit() const { return IsOfCard() && spell_.exit > card_.exit; }
    // A closed month has paid him by another exit than this one: days after it, or none of those until it.
    bool ContradictsClosedMonths() const;
    // Days and selections go by the card's entry: with one of a later month, what he has earned in this one goes
    // unpaid.
    bool HidesCurrentMonth() const;

    // Who comes back may have another card that is newer than this one. Empty, or what is wrong with it then.
    QString NewerCard() const;

    // The card, and with `withDays` the current month and the days that it pays.
    void Follow(bool withDays) const;
    // He stays after all, but the leave that he had left was closed with his exit, or his debt went to another company.
    bool HasClosedLeave() const;
    // His leave or illness was to last longer than he stays: its days after the exit would still be taken off.
    bool EndsLeave() const;
    // The days that the clerk has kept in the current month are not those of its spells.
    bool KeepsOtherDays() const;
    bool LacksWage() const;  // who comes back, in the month that has begun for him
    // His month goes on from his last one. What was entered on his card since isn't in it.
    bool HasOtherTermsOnCard() const;
    bool HasMovedDebt() const;
    // After the commit: tells those who have asked to hear of entries or exits.
    void SendNotice() const;

private:
    void CreateMonth(const EmployeeMonth& month) const;
    bool TakesExitBack() const { return IsOfCard() && spell_.exit == 0 && exitBefore_ != 0; }

    EmploymentSpell spell_, card_;
    TDateTime exitBefore_;  // of this spell
};

inline const QString DaysStayText =
    u"Puantajdaki günler değişmedi. Düzeltmek için 192 numaralı programda çıkış tarihini yeniden yazıp kaydedin."_s;

// In the transaction that has deleted the spell: card and month go back to what the history says without it.
void FollowDeletedSpell(const EmploymentSpell& spell);
