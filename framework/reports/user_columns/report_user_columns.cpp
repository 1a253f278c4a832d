// A report form with the columns of the template that it was started from.

#include "framework/foundation/error_text.h"
#include "framework/foundation/messages.h"
#include "framework/reports/basis_rapor_form.h"
#include "framework/reports/report_extensions.h"
#include "framework/reports/templates/rapor_taslak_engine.h"
#include "framework/reports/user_columns/user_defined_report_fields_manager.h"

namespace {

std::map<const TComponent*, RaporTaslak> templateOfReport;

// Belongs to the report, so that the template and its keys go when that goes.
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

    // A kept result has its columns already. Where they fail, the report itself is whole.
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
