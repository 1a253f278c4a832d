#pragma once

#include "module/payslips/register_columns.h"
#include "module/payslips/register_figures.h"

struct RegisterLayout {
    std::vector<TYatayBrdAlanTip> SeciliAlanlar;
    bool kumuleSir = false;               // puts all companies into one list
    bool FSirKumBaslikBilgisiYaz = true;  // gives that list a header and a summary, too
    bool SatirAtla = false;
    bool KisiSayDok = false;
    bool MuhtasarBilgileriBasilsin = false;
};

// Writes the payroll register: for each company a header, a row for each employee, their totals and a summary.
class TYatayBorThread : public TListReportThread {
public:
    TYatayBorThread(TRaporForm& form, RegisterRules rules, RegisterLayout layout);

private:
    void BuildReport() override;
    void FinishReport() override;
    QString Remark() const override;
    void FitColumns();
    void WrapLongNames(int col);
    void SpreadOverPages();

    bool HeaderWanted() const { return !layout_.kumuleSir || layout_.FSirKumBaslikBilgisiYaz; }
    void BeginList(const RegisterCompany& company);
    void WriteCompanyHeader(const TDataSet& company);
    void WriteEmployee(const RegisterEmployee& employee);
    void EndList(const RegisterCompany& company);
    void WriteCompanyTotals();
    void WriteCompanySummary(double ceiling);
    void WriteAmount(const QString& label, double amount, const QString& draftLabel = {});
    void WriteCount(const QString& label, int count, const QString& draftLabel = {});
    void WriteFigure(const QString& text, const Variant& figure, TZDSType kind);
    void WriteEmptyRows(int rows);

    const RegisterRules rules_;
    const RegisterLayout layout_;
    RegisterSummary summary_;
    std::vector<double> totals_;  // by column
    int KisisayGen = 0;
    QStringList skippedCompanies_;  // they are in another month
    // Row numbers by sheet, for the window thread: the lines about a company, and the column titles.
    std::map<int, std::vector<int>> headerRows_, titleRows_;
};
