/*
 * Checks in the entry and exit history whether an employee number is still in use there, and words
 * the refusal for the user.
 */
#include "module/common/former_numbers.h"

#include "framework/data/sql.h"

// Both the first and the former number of a history row are compared. A row is ignored when the
// card of `whoGetsIt` has the same first company and number.
bool IsInServiceOfAnother(const EmployeeMonth& number, const EmployeeMonth& whoGetsIt) {
    return HasRow(
        Sql(u"SELECT G.SICILNO FROM TBLGIRCIK G WHERE ((G.ILKISYERI=%1 AND G.ILKSICILNO=%2) OR (G.ESKI_ISYERI=%1 AND "
            "G.ESKI_SICILNO=%2)) AND NOT EXISTS (SELECT S.SICILNO FROM TBLSICIL S WHERE %3 AND "
            "S.ILKISYERI=G.ILKISYERI AND S.ILKSICILNO=G.ILKSICILNO)",
            number.company, number.employee, whoGetsIt.ConditionOfEmployee(u"S")));
}

QString FormerNumberRefusal(const QString& number) {
    return u"%1 sicil numarası, kartı silinmiş bir personelin çalışma geçmişinde duruyor. Başka bir numara "
           "seçiniz."_s.arg(number);
}
