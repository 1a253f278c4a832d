// Connects a report form with the user columns of its template.

#include "framework/foundation/error_text.h"
#include "framework/foundation/messages.h"
#include "framework/reports/basis_rapor_form.h"
#include "framework/reports/report_extensions.h"
#include "framework/reports/templates/rapor_taslak_engine.h"
#include "framework/reports/user_columns/user_defined_report_fields_manager.h"

namespace {

std::map<const TComponent*, RaporTaslak> templateOfReport;

// Belongs to the report form and is freed with it. Then the template object is released, too, which deletes its keys
// from the key table.
class TemplateKeeper : public TComponent {
public:
    explicit TemplateKeeper(TComponent& report) : TComponent(&report), report_(&report) {}
    ~TemplateKeeper() override { templateOfReport.erase(report_); }

private:
    const TComponent* report_;
};

TUserDefinedReportFieldsManager& ColumnsOf(const TBasisRaporForm& report) {
    return *templateOfReport.at(&report)->UserDefinedReportFieldsManager();
}

struct Columns final : IUserColumns {
    Columns() { UserColumns = this; }

    bool HasTemplate(TBasisRaporForm& report) override {
        const int sirano = report.RapForDataSiraNo();
        const RaporTaslak taslak = sirano > 0 ? TRaporTaslakEngine::FindRaporTaslakBilgi(sirano) : nullptr;
        if (!taslak || !taslak->UserDefinedReportFieldsManager()) return false;
        if (templateOfReport.insert_or_assign(&report, taslak).second) new TemplateKeeper(report);
        return true;
    }

    void Validate(TBasisRaporForm& report, int sheet, int row, int col, const QString& value) override {
        ColumnsOf(report).Validate(sheet, col, value, row);
    }

    // A saved result already contains the columns. If they can't be added, the report itself is still complete.
    void WriteResultsToRaporBook(TBasisRaporForm& report) override {
        TUserDefinedReportFieldsManager& columns = ColumnsOf(report);
        if (columns.isEmpty() || report.ReportFileLoading) return;
        report.RaporBook->SetOnSetCellValue({});
        try {
            columns.UpdateValidatedResult(*report.RaporBook);
            columns.SaveValidatedResultToDB();
            columns.WriteResultsToRaporBook(*report.RaporBook);
        } catch (const Exception& error) {
            columns.LastError = SplitErrorText(error.Message()).plain;
        }
        if (!columns.LastError.isEmpty())
            ShowMessageBox(u"Rapor hazır, ancak kullanıcı tanımlı kolonlar eklenemedi.\r\n"_s + columns.LastError,
                           ErrorMessage);
    }

    void ShowWizard(TBasisRaporForm& report) override { ColumnsOf(report).ShowWizard(); }
} columns;

}  // namespace
