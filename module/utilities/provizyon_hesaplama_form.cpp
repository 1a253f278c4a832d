/*
 * Calculates a provision for those chosen employees who have its wage code in the current month.
 * The batch checks the code, the month and whether there is anyone to calculate, then handles the
 * employees separately and collects their errors. At the end it shows either a done message or a
 * list of what went wrong.
 */
#include "module/utilities/provizyon_hesaplama_form.h"

#include "framework/controls/code_name.h"
#include "module/utilities/provizyon.h"
#include "module/utilities/provizyon_tanim_form.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/provizyon_hesaplama_form.form.inc"

namespace {

const ProgramForm<TProvizyonHesaplamaForm> registration;

constexpr int DoneText = 1612;
constexpr int NotCalculatedText = 1921;

}  // namespace

void TProvizyonHesaplamaForm::rbtnProvizyonKoduClick(TObject*) { PickInto(*txtProvizyonKodu, ProvisionLookup()); }

void TProvizyonHesaplamaForm::RaporBtn1Click(TObject* Sender) {
    TCompanyToolForm::RaporBtn1Click(Sender);
    RunBatch(*this, {.logKind = PayrollLog, .doneText = BatchJob::NoClosingMessage}, [this](BatchRun& run) {
        const CompanyMonth month = CompanyMonth::Current();
        // Declared before the provision, which keeps a reference to it.
        const TBordroGlobalQueries queries(month);
        const TProvizyon provision(txtProvizyonKodu->Text().trimmed(), queries, month);
        // This check must come first: an empty provision covers no month either, and the user
        // would get the wrong message.
        if (provision.Kod.isEmpty())
            RefuseQuietly(*txtProvizyonKodu, u"Bu kodla tanımlı bir provizyon yok. Listeden seçiniz."_s);
        if (!provision.CoversMonth())
            RefuseQuietly(*txtProvizyonKodu,
                          u"Bu provizyon %1 ayını kapsamıyor. Başka bir provizyon seçiniz ya da aylarını 241 numaralı "
                          "programda düzeltiniz."_s.arg(month.Caption()));
        // Chosen employees with another wage code are left out without a note.
        const QString employees =
            Sql(u"SELECT ISYERI, SICILNO FROM SICILAY WHERE %1 AND HESAPKODU = %2 AND SICILNO IN (%3) ORDER BY SICILNO",
                month.Condition(), provision.HesapKodu, Selected().WorkingNumbersSql(month));
        // Asked beforehand, because a run without employees would leave no notes and end with the
        // done message.
        if (!HasRow(employees)) {
            ShowMessageBox(u"Seçtiğiniz personelden hiçbiri bu ay provizyonun hesap kodunu (%1) kullanmıyor."_s.arg(
                               provision.HesapKodu),
                           InformationMessage);
            return;
        }

        QStringList errors;
        const auto calculate = [&](const TXQuery& employee) {
            const QString number = Text(employee, u"SICILNO");
            try {
                provision.ProvizyonHesapla(number);
            } catch (const Exception& error) {
                // Keeps the message together with the employee's number, then throws again so that
                // the run learns of the failure too.
                errors.append(FormatText(GetIdText(NotCalculatedText), {u'"' + number + u'"'}) + u" ("_s +
                              error.Message() + u')');
                throw;
            }
        };
        run.ForEachEmployeeSeparately(employees, calculate);
        // As many errors as notes means that `errors` covers them all, so its texts are shown.
        // With 3 errors and 4 notes, one note has another source, and the notes are shown instead.
        if (run.Notes().isEmpty())
            ShowMessageBox(GetIdText(DoneText), InformationMessage);
        else
            ShowLines(errors.size() == run.Notes().size() ? errors : run.Notes(), ErrorMessage);
    });
}

#include "moc_provizyon_hesaplama_form.cpp"
