/*
 * Gives the current company its 37 rows of kind 5 for distributing costs. Rows that exist keep
 * their shares, so a repeated call adds nothing.
 */
#include "module/common/cost_distribution.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/common/payroll_settings.h"

QString GetCostDistributionSQL() { return Sql(u"SELECT * FROM MASRAF_DAGIT WHERE ISYERI = %1", CurrentCompany()); }

void AddCostDistributionRows(TXQuery& query) {
    constexpr int kind = 5;
    constexpr int count = 37;
    for (int i = 1; i <= count; ++i) {
        // The key values stand in the order company, kind, row number.
        if (query.FindKey({CurrentCompany(), QString::number(kind), QString::number(i)})) continue;
        query.Insert();
        query.FieldByName(u"ISYERI")->SetAsString(CurrentCompany());
        query.FieldByName(u"TIP")->SetAsInteger(kind);
        query.FieldByName(u"SIRA_NO")->SetAsInteger(i);
        query.FieldByName(u"MASRAFDAGIT")->SetAsFloat(0);
        query.Post();
    }
}
