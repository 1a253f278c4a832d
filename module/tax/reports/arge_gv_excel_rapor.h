#pragma once

#include "framework/reports/excel_writer.h"
#include "module/common/batch_run.h"
#include "module/engine/results/month_results.h"

// Makes the workbook that a company in a technology zone submits. Its sheets are the form itself, the calculation of
// the income tax, and the shares of research in days, bases and premiums. The workbook is opened for the user when this
// object is destroyed.
class TArgeGVExcelRapor {
public:
    struct Order {
        QString zone;
        TDateTime contractStart = 0, contractEnd = 0, date = 0;
        QString professionColumn, taskColumn, projectColumn;  // columns in the employees' query
    };

    TArgeGVExcelRapor(TXQuery& employees, Order order);
    void BuildWorkbook(const BatchRun::Progress& show);

private:
    enum Sheet { FormSheet = 1, TaxSheet, SharesSheet };
    using Amounts = std::vector<double>;  // the amounts of a row, which begin in its fourth column

    void UseSheet(Sheet sheet);
    void LayOut();
    void WriteHeading(const TDataSet& company);
    // `pj` has the results of the whole month, `closed` only those of its closed parts.
    void WriteEmployee(int n, const puantaj_record& pj, const puantaj_record& closed, const MonthResults& payroll);
    void WriteClosingText(const TDataSet& company);
    void WriteTitlesAndTotals(Sheet sheet, const QStringList& titles, const Amounts& totals);
    Amounts ShareTotals() const;

    void WriteTextCell(int row, int col, const QString& text);
    void WriteNumberCell(int row, int col, double number);
    void WriteAcross(int row, int firstCol, int lastCol, const QString& text);
    void WriteAmounts(int row, const Amounts& amounts);
    void DoWritingToCell(int row, int col, ExcelRange& cell) const;

    TXQuery& employees_;
    const Order order_;
    TExcelWriter EW{true};
    Sheet fActiveSheet = FormSheet;
    int closingRow_ = -1, totalsRow_ = -1;  // -1 until the employees are written
    Amounts taxTotals_, shareTotals_;
};
