#pragma once

#include <map>
#include <set>

#include "module/common/bordro_global_queries.h"
#include "module/common/employments.h"
#include "module/engine/lines/grossed_nets.h"
#include "module/inputs/files/held_rows.h"
#include "module/inputs/line_writes.h"

// A company's current month for as long as a file is read into it: its employees, its wage codes and their lines of
// some items, read once. Lines are changed in memory, and each is written once however often the file names it. Work
// with it inside an InCompany.
class MonthLines {
public:
    MonthLines(const CompanyMonth& month, const std::set<ItemKey>& items);

    const CompanyMonth& Month() const { return month_; }
    // His card with his month, whose columns are empty when he has none; null for an unknown number. It is the row
    // that all below take, and lasts until another employee is asked for.
    const TDataSet* FindEmployee(const QString& number) const { return employees_.Find({number}); }
    // WorksIn by what was read at once.
    bool WorksInMonth(const QString& number) const {
        return employments_.value(DatabaseKey(number)).DaysIn(month_) > 0;
    }
    // Why he gets no line in it; empty when he may.
    QString ReasonForNoPay(const TDataSet& employee) const;
    bool HasItems(const TDataSet& employee) const { return codesWithItems_.contains(KeyOfWageCode(employee)); }
    const TDataSet* FindDefinition(const TDataSet& employee, ItemKey item) const;  // null when his wage code lacks it

    std::optional<LineAmounts> Line(const TDataSet& employee, ItemKey item) const;
    // Unchanged for an item without a definition.
    LineAmounts CalculateLine(const TDataSet& employee, ItemKey item, const LineAmounts& line, Wage wage);
    double CalculateLineGross(const TDataSet& employee, ItemKey item, const LineAmounts& line);
    void Set(const TDataSet& employee, ItemKey item, const LineAmounts& amounts);
    // The same with what becomes of a net that the line had. A new gross is found when all is stored.
    void KeepNetIfUnchanged(const TDataSet& employee, ItemKey item, const LineAmounts& newAmounts, LineChange what);

    // "Toplam Puantaj Günü: 31 Personel Çalışma Günü: 30" when his lines pay more days than he is employed.
    std::optional<QString> ExcessDaysText(const TDataSet& employee);

    void Store();  // last of all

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
    std::map<LineKey, QString> changed_;  // with the number as it is stored
    std::map<QString, GrossedNets> nets_;
    QSet<QString> withNewDays_;
};
