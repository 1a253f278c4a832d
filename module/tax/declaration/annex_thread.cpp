#include "module/tax/declaration/annex_thread.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/reports/rapor_form.h"
#include "module/common/payroll_text.h"
#include "module/payslips/list_reports.h"
#include "module/common/row_texts.h"

namespace {

enum Caption { MonthlyText = 160, MonthText = 14508, PeriodText = 14509, QuarterlyText = 14513, WorkplaceText = 14517 };

QString MonthsCondition(const QString& table, YearMonth from, int count) {
    QStringList months;
    for (int i = 0; i < count; ++i) {
        const YearMonth month = from.Shifted(i);
        months.append(Sql(u"(%1.YIL = %2 AND %1.AY = %3)", Raw(table), month.year, month.month));
    }
    return u'(' + months.join(u" OR "_s) + u')';
}

}  // namespace

Raw AnnexOrder::Condition(const QString& table) const {
    QString condition = MonthsCondition(table, firstMonth, MonthCount()) + Sql(u" AND %1.AYICI = 0", Raw(table));
    if (!first.isEmpty()) condition += Sql(u" AND %1.ISYERI >= %2", Raw(table), first);
    if (!last.isEmpty()) condition += Sql(u" AND %1.ISYERI <= %2", Raw(table), last);
    if (!open.isEmpty())
        condition += Sql(u" AND %1.ISYERI IN (SELECT ISYERI FROM SIRKET WHERE %2)", Raw(table), Raw(open));
    return {condition};
}

std::vector<WorkplaceMonth> TAnnexThread::ReadWorkplaceMonths() const {
    std::vector<WorkplaceMonth> months;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SIRKETAY.ISYERI, SIRKETAY.YIL, SIRKETAY.AY, SIRKETAY.AYICI, SIRKETAY.VD_KODU, "
                  "SIRKETAY.BOLGE, SIRKET.UNVAN, SIRKET.SSK_IL, SIRKET.SSK_ILCE, SIRKET.TICARETSICNO, SIRKET.CADDE, "
                  "SIRKET.SOKAK, SIRKET.KAPINO, SIRKET.ILCE, SIRKET.IL FROM SIRKETAY INNER JOIN SIRKET ON "
                  "SIRKET.ISYERI = SIRKETAY.ISYERI WHERE %1 ORDER BY SIRKETAY.ISYERI, SIRKETAY.YIL, SIRKETAY.AY",
                  order_.Condition(u"SIRKETAY"_s))))
        months.push_back(
            {.month = CompanyMonth::OfRow(row),
             .title = Text(row, u"UNVAN"),
             .district = JoinedColumns(row, {u"SSK_IL", u"SSK_ILCE"}, {}),
             .taxOffice = Text(row, u"VD_KODU"),
             .registerNumber = Text(row, u"TICARETSICNO"),
             .address = JoinedColumns(row, {u"CADDE", u"SOKAK", u"KAPINO", u"ILCE"}, u" "_s) + u'/' + Text(row, u"IL"),
             .region = Text(row, u"BOLGE").toInt()});
    return months;
}

std::vector<Workplace> TAnnexThread::WorkplacesOf(const std::vector<WorkplaceMonth>& months) {
    std::vector<Workplace> workplaces;
    for (const WorkplaceMonth& at : months)
        if (workplaces.empty() || workplaces.back().code != at.month.company)
            workplaces.push_back({at.month.company, at.title});
    return workplaces;
}

void TAnnexThread::WriteHeading(const std::vector<Workplace>& workplaces) {
    const auto label = [](int text) { return PayrollText(text) + u" :"_s; };
    WriteCaption({label(PeriodText), PayrollText(order_.period == AnnexOrder::Quarterly ? QuarterlyText : MonthlyText)},
                 1);
    WriteCaption(
        {label(MonthText), QString::number(order_.chosenMonth.month), QString::number(order_.chosenMonth.year)}, 1);
    Variant heading = label(WorkplaceText);
    for (const Workplace& workplace : workplaces)
        WriteCaption({std::exchange(heading, {}), workplace.code, workplace.title}, 1);
    if (workplaces.empty()) WriteCaption({heading}, 1);
}

void TAnnexThread::WriteTitles(std::initializer_list<int> texts, std::initializer_list<int> amountTexts) {
    std::vector<ReportColumn> columns;
    for (const int text : texts) columns.push_back({PayrollText(text)});
    for (const int text : amountTexts) columns.push_back({PayrollText(text), zdstTutar});
    WriteTitles(std::move(columns));
}

QString TAnnexThread::WithTwoDecimals(double amount) { return FloatToFixedText(amount, 2, false); }

void TAnnexThread::Store(const QString& table, const QString& columns, const std::vector<Workplace>& workplaces,
                         const std::vector<StoredRow>& rows) {
    Synchronize([] {});  // waits until the list is shown, in case storing fails
    if (workplaces.empty() || Terminated()) return;
    TXQuery statement(nullptr);
    statement.SetLog(false);
    const int period = order_.period;
    const YearMonth storedUnder = order_.storedUnder;
    const Raw months{rows.empty() ? u" AND "_s + MonthsCondition(table, order_.firstMonth, order_.MonthCount())
                                  : QString()};
    try {
        // A worker thread has a database connection only while one of its queries has one. This query opens it for the
        // transaction.
        statement.RecSQL(Sql(u"SELECT ISYERI FROM %1 WHERE 1 = 0", Raw(table)));
        ConnTransaction transaction;
        for (const Workplace& workplace : workplaces)
            statement.Execute(
                Sql(u"DELETE FROM %1 WHERE ISYERI = %2 AND ISLEMYILI = %3 AND ISLEMAYI = %4 AND "
                    "DONEMTIPI = %5%6",
                    Raw(table), workplace.code, storedUnder.year, storedUnder.month, period, months));
        for (const StoredRow& row : rows)
            statement.Execute(
                Sql(u"INSERT INTO %1 (ISYERI, ISLEMYILI, ISLEMAYI, DONEMTIPI, YIL, AY, %2) VALUES "
                    "(%3, %4, %5, %6, %7, %8, %9)",
                    Raw(table), Raw(columns), row.month.company, storedUnder.year, storedUnder.month, period,
                    row.month.year, row.month.month, Raw(row.values)));
        transaction.Commit();
    } catch (Exception& error) {
        error.SetMessage(u"Beyanname bilgileri kaydedilemedi. Daha önce kaydedilenler değişmedi.\r\n"_s +
                         error.Message());
        throw;
    }
}
