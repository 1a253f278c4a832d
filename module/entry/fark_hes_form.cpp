/*
 * Calculates pay differences for a past month over a range of wage codes, as one batch. The typed
 * month and codes become a DifferenceRun, and that record then drives each later step: the search
 * for existing lines, their rebuilding, the wage code scripts, TFarkBrutlestirme and the list of
 * leavers without a wage. ReadEnteredRun also leaves the month in farkay and farkyil, from which
 * Calculate checks the user's right, so it has to run first.
 */
#include "module/entry/fark_hes_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "module/common/employee_list.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/engine/results/merged_difference.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/shell/mir_main_form.h"
#include "module/wagecodes/script_manager.h"
#include "platform/controls/standard.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "module/shell/payroll_lookups.h"

#include "module/entry/fark_hes_form.form.inc"

namespace {

const ProgramForm<TFarkHesForm> registration;

constexpr int CalculatedBeforeText = 1690;
constexpr int CalculateAgainText = 1691;
constexpr int FailedText = 1695;
constexpr int CompletedText = 1735;

}  // namespace

void TFarkHesForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    CBTumKY->SetEnabled(IsApprovedVersionAtLeast(4, 0, 4));
    // Month and year both come from the shifted month, so with January 2024 open the form proposes
    // 12 and 2023.
    const YearMonth before = MirMainForm->Month().Shifted(-1);
    Ay->SetText(QString::number(before.month));
    Yil->SetText(QString::number(before.year));
}

// Calculate checks the right by the program number in the session, so the number must be there
// before the batch starts.
void TFarkHesForm::FormShow(TObject*) { PayrollSession().SetZelvar_Program(110); }

void TFarkHesForm::HesKod1_RehClick(TObject*) { HesKodReh(*Bashes); }
void TFarkHesForm::HesKod2_RehClick(TObject*) { HesKodReh(*Bithes); }

// The codes offered are those of the month open in the main window, not of the past month typed
// here.
void TFarkHesForm::HesKodReh(TZelEdit& code) { PickInto(code, WageCodeLookup(MirMainForm->Month())); }

void TFarkHesForm::TamamClick(TObject*) {
    const BatchJob job = {.right = InsertOperation, .doneText = CompletedText, .failedText = FailedText};
    // ReadEnteredRun is evaluated as an argument, so farkay and farkyil are filled by the time
    // Calculate begins.
    if (RunBatch(*this, job, [this](BatchRun& run) { Calculate(run, ReadEnteredRun()); }) == BatchEnd::Failed)
        Ay->SetFocus();
}

DifferenceRun TFarkHesForm::ReadEnteredRun() {
    bool isNumber = false;
    // The conversion fails for empty text, a minus sign or a value above 65535, so those are
    // refused in the same way as 0 or 13.
    farkay = Ay->Text().trimmed().toUShort(&isNumber);
    if (!isNumber || farkay < 1 || farkay > 12) RefuseQuietly(*Ay, u"Ay 1 ile 12 arasında olmalı."_s);
    farkyil = Yil->Text().trimmed().toUShort(&isNumber);
    // The month has passed its own test by now, so an invalid date with day 1 can only be the
    // fault of the year.
    if (!isNumber || !IsValidDate(farkyil, farkay, 1)) RefuseQuietly(*Yil, u"Yıl geçersiz."_s);

    const CompanyMonth current = MirMainForm->Month();
    return {.FarkYil = farkyil,
            .FarkAy = farkay,
            .SimdikiYil = current.year,
            .SimdikiAy = current.month,
            .BaslangicHesapKodu = Bashes->Text().trimmed(),
            .BitisHesapKodu = Bithes->Text().trimmed(),
            .TumKazancYardim = CBTumKY->Checked()};
}

void TFarkHesForm::Calculate(BatchRun& run, const DifferenceRun& wanted) {
    const TPG_VClass& session = PayrollSession();
    // The right is checked before the clerk is asked anything and before old lines are deleted.
    if (!CheckProgramRight(session.Zelvar_Modul(), session.Zelvar_Program(), ChangeKind::Insert, true, farkyil, farkay))
        return Ay->SetFocus();
    const CompanyMonth month{{farkyil, farkay}, CurrentCompany()};
    const YearMonth current{wanted.SimdikiYil, wanted.SimdikiAy};
    // Without earlier lines nothing is asked. A settled difference gets its own question, because
    // then only the rest is calculated after deducting what was paid.
    if (HasDifferenceLines(wanted)) {
        const QString question =
            IsSettled(month, current)
                ? u"%1 ücret farkı %2 döneminde ödenmiş görünüyor. Ödenen tutar düşülüp yalnız kalan fark "
                  "hesaplanacak. Devam edilsin mi?"_s.arg(month.Caption(), MonthOfMerge(month, current).Caption())
                : Ay->Text() + u'.' + GetIdText(CalculatedBeforeText) + u". "_s + GetIdText(CalculateAgainText) + u'?';
        // A "no" leaves the existing lines untouched, since rebuilding hasn't begun.
        if (!Agrees(question)) return Ay->SetFocus();
    }
    run.Together([&] {
        RebuildDifferenceLines(wanted, [&](int textNo) { run.Show(GetIdText(textNo)); });
        // An empty selection ends here with a note, before the scripts and the later steps run on
        // nothing.
        if (!HasDifferenceLines(wanted)) return run.Note(u"Seçiminize uyan personel yok; fark hesaplanmadı."_s);
        TFarkScriptManager(wanted).DoExecuteForAllSicils();
        TFarkBrutlestirme(wanted).Brutlestir();
        // Leavers without a wage are reported in a note and don't stop the batch; the other
        // employees' lines have been calculated by then.
        if (const QStringList leavers = LeaversWithoutWage(wanted); !leavers.isEmpty())
            run.Note(u"İşten ayrılmış şu personele fark hesaplanmadı, çünkü kartında ücreti yok (sicil no: %1)."_s.arg(
                EmployeeListText(leavers)));
    });
}

#include "moc_fark_hes_form.cpp"
