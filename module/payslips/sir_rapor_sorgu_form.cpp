/*
 * Prints a list of the selected companies with code and title. The report button runs the base
 * form's handler and then starts TSirRaporThread, whose BuildReport opens the selection, writes
 * the header and then one row per company.
 */
#include "module/payslips/sir_rapor_sorgu_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "framework/reports/list_report_thread.h"
#include "module/common/payroll_text.h"
#include "module/payslips/report_texts.h"
#include "platform/controls/standard.h"

#include "module/payslips/sir_rapor_sorgu_form.form.inc"

namespace {

// A static object, so the form is registered when the program starts.
const ProgramForm<TSirRaporSorguForm> registration;

enum Text { CodeText = 486, TitleText = 487 };

class TSirRaporThread : public TListReportThread {
    using TListReportThread::TListReportThread;

    void BuildReport() override {
        TXQuery companies(nullptr);
        OpenSelected(companies, u"Select isyeri,unvan from Sirket"_s);
        WriteHeader({{PayrollText(CodeText)}, {PayrollText(TitleText)}});
        ForEachRow(companies, [&] {
            // Shown before the row is written, so the status line names the company in progress.
            ShowStatus(WorkingOnText(companies.FieldByName(u"ISYERI")->AsString()));
            WriteRow(ValuesOf(companies, {u"ISYERI", u"UNVAN"}));
        });
    }
};

}  // namespace

void TSirRaporSorguForm::FormCreate(TObject* Sender) {
    // The base form goes first; the print tab is then selected on top of its setup.
    TZuvuOnSorguForm::FormCreate(Sender);
    OnSorguPCont->SetActivePage(PrintTabSheet);
}

void TSirRaporSorguForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguForm::RaporBtn1Click(Sender);
    RunReport<TSirRaporThread>();
}

#include "moc_sir_rapor_sorgu_form.cpp"
