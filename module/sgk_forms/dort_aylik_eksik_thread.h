#pragma once

#include "module/payslips/text_report_thread.h"
#include "module/sgk_forms/missing_days.h"

// Prints the missing days as a text form, for databases before version 3.0.1. It doesn't read recorded absences: every
// employed day that wasn't declared is missing.
class TdortaylikEksikThread : public TTextReportThread {
public:
    TdortaylikEksikThread(TRaporForm& form, MonthRange range) : TTextReportThread(form), range_(range) {}

private:
    void BuildReport() override;
    void List(CompanyPayroll& payroll, YearMonth month, const TDataSet& employee, double days, double base);
    void PrintFormLine(QStringList values);
    void FillFormPage();

    const MonthRange range_;
    CompanyMonth listed_;
    int Sira = 0;  // number of the last line printed for that company and month
};
