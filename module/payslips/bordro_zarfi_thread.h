#pragma once

#include <QHash>

#include "module/payslips/payslip_design.h"
#include "module/payslips/payslip_mail.h"
#include "module/payslips/text_report_thread.h"

// Prints a run of payslips. The text formats stand in the report's sheet; of the others it says what became of them.
class TBordroZarfiThread : public TTextReportThread {
public:
    TBordroZarfiThread(TRaporForm& form, PayslipOptions options, std::unique_ptr<TMirBasimObj> mail);

private:
    void BuildReport() override;
    void WriteText(Payslip slip);
    void Mail(const Payslip& slip);
    void Design(const Payslip& slip);
    void EndMails(bool isStopped);
    void EndDesigns();
    void WriteSingles(const QString& folder, size_t writer, size_t writers) const;
    QString WriteBatch();  // gives the file of all

    const PayslipOptions options_;
    const std::unique_ptr<TMirBasimObj> mail_;
    int envelopes_ = 0;
    int mailed_ = 0;
    QString lastMailed_;
    QStringList failures_;
    PayslipDocument document_;
    QHash<QString, int> namesakes_;
    std::vector<std::pair<int, QString>> singles_;  // page and file name
};
