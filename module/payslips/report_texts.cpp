/*
 * Provides the small helpers that reports share: texts for status and messages, trimming, and
 * opening a query on the current company's rows.
 */
#include "module/payslips/report_texts.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/string_list.h"

QString WorkingOnText(const QString& code) {
    constexpr int workingText = 490;
    return FormatDateTime(ProcessFormat().longTimeFormat, Now()) + u' ' + PayrollText(workingText) + u": "_s + code;
}

QString CompaniesInOtherMonthsText(const QStringList& companies) {
    return u"Açık ayı raporun ayından farklı olduğu için rapora alınmayan işyeri: "_s + companies.join(u", "_s);
}

QString GetRaporText(int n) {
    constexpr int firstText = 636;
    // The number is an offset into the payroll texts: 2 returns text 638.
    return PayrollText(firstText + n);
}

QString TrimLeadingBlanks(const QString& text) {
    // Stops before the last character, so three blanks shrink to one, while two blanks before "ab"
    // both go. An empty text stays empty.
    qsizetype start = 0;
    while (start + 1 < text.size() && text[start] == u' ') ++start;
    return text.mid(start);
}

void SetReportMasterFields(TXQuery& query, const QString& table, int year, int month, bool withPeriod) {
    query.AfterOpenOpr = TXQuery::aoFirst;
    // The query is closed before its key and its statement change, and reopened at the end.
    query.Close();
    query.MasterFields()->Add(u"Isyeri"_s);
    QString select = Sql(u"select * from %1 where %2", Raw{table}, Raw{BuildWorkplaceFilter()});
    if (withPeriod) {
        query.MasterFields()->Append({u"Yil"_s, u"Ay"_s});
        select += Sql(u" AND YIL = %1 AND AY = %2", year, month);
    }
    query.SQL()->SetText(select);
    query.Open();
}
