/*
 * Turns what the user chose in a selection form, or in the report made from it, into SQL over
 * SICILAYOTR, and supplies the SELECTs and the join condition that go with it. Both constructors
 * reduce their source to two callbacks. Statement() runs these on a temporary query to build the
 * text, and Open() runs that text on the caller's query. The functions at the end remove lines
 * from the form's own list, so they have to be called before Statement().
 */
#include "module/sgk_forms/selected_employees.h"

#include "framework/data/sql.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/rapor_form.h"
#include "module/common/payroll_settings.h"
#include "platform/controls/standard.h"

// The callbacks refer to the form or report instead of copying it, so it must outlive this object.
SelectionOf::SelectionOf(const TOnSorguForm& form)
    : restrict_([&form](TXQuery& query) { form.SetWhereClause_NoSheet(query); }),
      sort_([&form](TXQuery& query) { form.SetOrderByClause_NoSheet(query); }) {}

SelectionOf::SelectionOf(TRaporForm& report)
    : restrict_([&report](TXQuery& query) { report.SetWhereClause(query); }),
      sort_([&report](TXQuery& query) { report.SetOrderByClause(query); }) {}

QString SelectionOf::Statement(const QString& select, const QString& order) const {
    TXQuery query(nullptr);
    query.SQL()->SetText(select);
    restrict_(query);
    if (!order.isEmpty()) query.SQL()->Add(u"ORDER BY "_s + order);
    // This comes last so that the user's columns follow those of `order`.
    sort_(query);
    return query.SQL()->Text();
}

void SelectionOf::Open(TXQuery& query, const QString& select, const QString& order) const {
    query.AfterOpenOpr = aoFirst;
    query.RecSQL(Statement(select, order));
}

QString EmployeeCardsOfAllCompaniesSql() {
    // The LEFT JOINs keep employees who have no row in SICILEK or MESLEK. WHERE 1 = 1 lets callers
    // append conditions that begin with AND.
    return u"SELECT E.*, SICILAYOTR.SSKDURUM, SICILAYOTR.SSKBELGE, X.SICILNO EK_SICILNO, X.CEPTEL, X.B_YEDEK1 HUKUMLU, "
           "X.I_YEDEK1 TEROR, M.ACIKLAMA MESLEKADI FROM SICILAYOTR "
           "JOIN SICIL E ON E.ISYERI = SICILAYOTR.ISYERI AND E.SICILNO = SICILAYOTR.SICILNO "
           "LEFT JOIN SICILEK X ON X.ISYERI = E.ISYERI AND X.SICILNO = E.SICILNO "
           "LEFT JOIN MESLEK M ON M.KOD = E.MESLEGI WHERE 1 = 1"_s;
}

QString EmployeeCardsSql() {
    return EmployeeCardsOfAllCompaniesSql() + Sql(u" AND SICILAYOTR.ISYERI = %1", CurrentCompany());
}

Raw WageCodeOfMonthCondition() {
    return {
        u"H.ISYERI = SICILAYOTR.ISYERI AND H.YIL = SICILAYOTR.YIL AND H.AY = SICILAYOTR.AY AND H.AYICI = 0 AND "
        "H.HESAPKODU = SICILAYOTR.HESAPKODU"_s};
}

namespace {

template <class Test>
void DropRestrictionsWhere(TOnSorguForm& form, Test isMeant) {
    // Goes backwards because removing a line moves up those after it. Lines with a bracket stay,
    // as removing one would leave its partner unmatched.
    for (int line = form.KisitLB->Items()->Count() - 1; line >= 0; --line) {
        if (form.GetParantezler(line) != NoBracket || !isMeant(line)) continue;
        form.KisitLB->SetItemIndex(line);
        form.ExcBtn1Click(nullptr);
    }
}

}  // namespace

void IncludeFormerEmployees(TOnSorguForm& form) {
    DropRestrictionsWhere(form, [&](int line) {
        return form.GetColumnNames(form.GetSelectInfo(line)).endsWith(u".YIL", Qt::CaseInsensitive) &&
               form.GetSelectTypeInfo(line) == IsEqualOrEmpty && !form.GetSelectInfoNot(line);
    });
}

void DropRestrictions(TOnSorguForm& form, int field) {
    DropRestrictionsWhere(form, [&](int line) { return form.GetSelectInfo(line) == field; });
}
