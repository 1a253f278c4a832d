#pragma once

#include <map>
#include <set>

#include "module/common/bordro_global_queries.h"
#include "module/common/employments.h"
#include "module/engine/lines/grossed_nets.h"
#include "module/inputs/files/held_rows.h"
#include "module/inputs/line_writes.h"

// A company's current month while a file is imported into it. Its employees, wage codes and payroll lines of some items
// are read once. Lines are changed in memory, and written when a calculation needs them or at the end. Use it inside an
// InCompany.
class MonthLines {
public:
    MonthLines(const CompanyMonth& month, const std::set<ItemKey>& items);

    const CompanyMonth& Month() const { return month_; }
    // Returns the employee's card with the columns of his month, which are empty if he has none. Returns null for an
    // unknown number. The functions below expect this row, which is valid until another employee is found.
    const TDataSet* FindEmployee(const QString& number) const { return employees_.Find({number}); }
    // Does the same as WorksIn, but with employments that were read all at once.
    bool WorksInMonth(const QString& number) const {
        return employments_.value(DatabaseKey(number)).DaysIn(month_) > 0;
    }
    // Why the employee can't be paid in this month; empty if he can.
    QString ReasonForNoPay(const TDataSet& employee) const;
    bool HasItems(const TDataSet& employee) const { return codesWithItems_.contains(KeyOfWageCode(employee)); }
    const TDataSet* FindDefinition(const TDataSet& employee, ItemKey item) const;  // null if his wage code lacks it

    std::optional<LineAmounts> Line(const TDataSet& employee, ItemKey item) const;
    // Calculates the line by the item's definition. Without a definition it returns the line unchanged.
    LineAmounts CalculateLine(const TDataSet& employee, ItemKey item, const LineAmounts& line, Wage wage);
    double CalculateLineGross(const TDataSet& employee, ItemKey item, const LineAmounts& line);
    void Set(const TDataSet& employee, ItemKey item, const LineAmounts& amounts);
    // Like Set, but also decides whether a net that the line had still applies. If a new gross is needed, Store
    // calculates it.
    void KeepNetIfUnchanged(const TDataSet& employee, ItemKey item, const LineAmounts& newAmounts, LineChange what);

    // Returns "Toplam Puantaj Günü: 31 Personel Çalışma Günü: 30" if the employee's lines pay more days than he is
    // employed.
    std::optional<QString> ExcessDaysText(const TDataSet& employee);

    void Store();  // call it after all changes

private:
    using LineKey = std::pair<QString, ItemKey>;
    static LineKey KeyOf(const TDataSet& row, ItemKey item) { return {DatabaseKey(Text(row, u"SICILNO")), item}; }
    static QString KeyOfWageCode(const TDataSet& row) { return DatabaseKey(Text(row, u"HESAPKODU")); }
    const TDataSet* FindWageCode(const TDataSet& employee) const { return codes_.Find({Text(employee, u"HESAPKODU")}); }
    void WriteChanges();

    const CompanyMonth month_;
    const TBordroGlobalQueries parameters_;
    const HeldRows employees_, codes_, definitions_;
    const QHash<QString, Employments> employments_;
    QSet<QString> codesWithItems_;
    std::map<LineKey, LineAmounts> lines_;
    std::map<LineKey, QString> changed_;  // lines to write, with the employee's number as it is stored
    std::map<QString, GrossedNets> nets_;
    QSet<QString> withNewDays_;
};
