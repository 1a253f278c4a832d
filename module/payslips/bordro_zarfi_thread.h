#pragma once

#include <QHash>

#include "module/payslips/payslip_design.h"
#include "module/payslips/payslip_mail.h"
#include "module/payslips/text_report_thread.h"

// Prints payslips or mails them. Text formats are written to the report's sheet. For the other formats, the sheet only
// tells the result.
class TBordroZarfiThread : public TTextReportThread {
public:
    TBordroZarfiThread(TRaporForm& form, PayslipOptions options, std::unique_ptr<TMirBasimObj> mail);

private:
    void BuildReport() override;
    void WriteText(Payslip slip);
    void MailPayslip(const Payslip& slip);
    void AddDesign(const Payslip& slip);
    void ReportMailResults(bool isStopped);
    void OutputDesigns();
    void WriteEmployeeFiles(const QString& folder, size_t writerIndex, size_t writerCount) const;
    QString WritePdfFiles();  // returns the path of the PDF for all employees

    const PayslipOptions options_;
    const std::unique_ptr<TMirBasimObj> mail_;
    int envelopeCount_ = 0;
    int mailedCount_ = 0;
    QString lastMailed_;
    QStringList failures_;
    PayslipDocument document_;
    QHash<QString, int> fileNameCounts_;
    std::vector<std::pair<int, QString>> employeeFiles_;  // page index and file name
};
