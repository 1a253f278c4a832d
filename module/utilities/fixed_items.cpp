/*
 * Counts the owners of fixed items and writes the fixed items in SABITKYK for the employees of a
 * run. SetFixedItems first collects who already has matching rows, so the step for an employee can
 * choose between an update and an insert without another query. Employees who can't get the item
 * are left out with a message, and the run goes on.
 */
#include "module/utilities/fixed_items.h"

#include <set>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/employee_locks.h"
#include "module/common/payroll_settings.h"
#include "module/common/running_rights.h"

int CountFixedItemOwners(const SelectedEmployees& employees) {
    const CompanyMonth month = CompanyMonth::Current();
    return int(ReadNumber(Sql(u"SELECT COUNT(DISTINCT SICILNO) FROM SABITKYK WHERE ISYERI = %1 AND SICILNO IN (%2)",
                              month.company, employees.WorkingNumbersSql(month))));
}

void SetFixedItems(const CompanyRun& company, std::optional<ItemKey> item, const LineAmounts& amounts) {
    const Raw itemsCondition{Sql(u"ISYERI = %1", company.month.company) +
                             (item ? u" AND "_s + item->Condition().text : u""_s)};
    std::set<QString> owners;
    for (const TXQuery& row : Rows(Sql(u"SELECT DISTINCT SICILNO FROM SABITKYK WHERE %1", itemsCondition)))
        owners.insert(Text(row, u"SICILNO").trimmed());
    const bool mayAdd = UserMay(InsertOperation);

    const auto setItem = [&](const TXQuery& SicilAy) {
        const QString number = Text(SicilAy, u"SICILNO");
        // Both sides are trimmed, so trailing blanks in either table can't turn an owner into a
        // new one.
        const bool isNew = !owners.contains(number.trimmed());
        // Without an item there is no kind and number to insert, so an employee without fixed
        // items is passed over.
        if (isNew && !item) return;
        if (item && !DefinitionOf(SicilAy, *item))
            return company.LeaveOut(number, u"hesap kodunda %1 tanımlı değil."_s.arg(ShortCaption(*item)));
        if (IsLeftOutAsLocked(company.run, company.month.company, number)) return;
        // The right is tested here and not at the start, so a clerk without it can still change
        // existing items.
        if (isNew && !mayAdd) RaiseWarning(u"Yeni sabit kalem ekleme yetkiniz yok. Sistem yöneticinize başvurunuz."_s);
        ExecuteSql(isNew
                       ? Sql(u"INSERT INTO SABITKYK (ISYERI, SICILNO, TIP, SIRA_NO, DEGER, TUTAR) VALUES (%1, %2, %3, "
                             "%4, %5, %6)",
                             company.month.company, number, item->kind, item->number, amounts.deger, amounts.tutar)
                       : Sql(u"UPDATE SABITKYK SET DEGER = %1, TUTAR = %2 WHERE %3 AND SICILNO = %4", amounts.deger,
                             amounts.tutar, itemsCondition, number));
    };
    company.ForEachEmployee(setItem, u"SİCİL NO : "_s);
}
