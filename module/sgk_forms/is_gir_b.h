#pragma once

#include "module/payslips/text_report_thread.h"

class TDataSet;

struct EarlierWorkplace {
    QString province, title, address;
};

// The entry declaration as a text form, for databases before version 3.0.1.
class TIsGirB : public TTextReportThread {
public:
    TIsGirB(TRaporForm& form, EarlierWorkplace earlier) : TTextReportThread(form), earlier_(std::move(earlier)) {}

private:
    void BuildReport() override;
    void WriteEntryDeclaration(const TDataSet& card, const TDataSet& company);

    const EarlierWorkplace earlier_;
};
