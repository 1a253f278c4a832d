#pragma once

#include "framework/reports/list_report_thread.h"
#include "module/pension/pension_request.h"

// Reports the month's participants in the private pension by company and contract. A collection also shows what was
// deducted from each of them.
class TBEMTahsilatRaporThread : public TListReportThread {
public:
    TBEMTahsilatRaporThread(TRaporForm& form, PensionReportOptions options);

private:
    void BuildReport() override;
    void FinishReport() override;
    QString Remark() const override;

    bool IsCollection() const { return options_.RRapTipi == Collection; }
    bool MakesDocuments() const { return !options_.RFileName.isEmpty(); }
    QString Select() const;
    std::vector<ReportColumn> Columns() const;
    Values ValuesOfRow(const TDataSet& row, const TDataSet& Sirket, const ReportedParticipant& participant) const;
    void WriteEndOfCompany();

    const PensionReportOptions options_;
    // Employees left out of the report, because the insurer's contract number or their participation isn't entered.
    QStringList withoutContract_, withoutParticipation_;
};
