#include "module/entry/fark_hes_form.h"

#include <QScopeGuard>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "module/common/months.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/mir_main_form.h"
#include "module/wagecodes/script_manager.h"
#include "module/wagecodes/wage_codes.h"
#include "platform/controls/standard.h"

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
    const WageCodeMonth current(*MirMainForm->xqPerGenel);
    const YearMonth before = ShiftYearMonth(current.month, current.year, -1);
    Ay->SetText(QString::number(before.month));
    Yil->SetText(QString::number(before.year));
}

void TFarkHesForm::FormShow(TObject*) { PayrollSession().SetZelvar_Program(110); }

void TFarkHesForm::HesKod1_RehClick(TObject*) { HesKodReh(*Bashes); }
void TFarkHesForm::HesKod2_RehClick(TObject*) { HesKodReh(*Bithes); }

void TFarkHesForm::HesKodReh(TZelEdit& code) {
    code.SetFocus();
    if (const QString picked = PickWageCode(WageCodeMonth(*MirMainForm->xqPerGenel)); !picked.isEmpty())
        code.SetText(picked);
}

void TFarkHesForm::TamamClick(TObject*) {
    TPG_VClass& session = PayrollSession();
    if (!CheckUserRight(session.Zelvar_Modul(), session.Zelvar_Program(), InsertOperation, EmptyDate, true, false, {}))
        return Close();
    bool isNumber = false;
    farkay = Ay->Text().trimmed().toUShort(&isNumber);
    if (!isNumber || farkay < 1 || farkay > 12) return Ay->SetFocus();
    farkyil = Yil->Text().trimmed().toUShort(&isNumber);
    if (!isNumber || !IsValidDate(farkyil, farkay, 1)) return Yil->SetFocus();

    const WageCodeMonth current(*MirMainForm->xqPerGenel);
    const DifferenceRun run = {.FarkYil = farkyil,
                               .FarkAy = farkay,
                               .SimdikiYil = current.year,
                               .SimdikiAy = current.month,
                               .BaslangicHesapKodu = Bashes->Text().trimmed(),
                               .BitisHesapKodu = Bithes->Text().trimmed(),
                               .TumKazancYardim = CBTumKY->Checked()};
    const auto cleared = qScopeGuard([] { MirMainForm->YazStatusBar({}); });
    try {
        Calculate(run);
    } catch (const EAbort&) {
        throw;
    } catch (const Exception& error) {
        ShowMessageBox(GetIdText(FailedText) + u"\r\n"_s + error.Message(), ErrorMessage);
        Ay->SetFocus();
    }
}

void TFarkHesForm::Calculate(const DifferenceRun& run) {
    const TPG_VClass& session = PayrollSession();
    // Before anything is asked or deleted.
    if (!CheckProgramRight(session.Zelvar_Modul(), session.Zelvar_Program(), ChangeKind::Insert, true, farkyil, farkay))
        return Ay->SetFocus();
    if (HasDifferenceLines(run)) {
        const QString question =
            Ay->Text() + u'.' + GetIdText(CalculatedBeforeText) + u". "_s + GetIdText(CalculateAgainText) + u'?';
        if (ShowMessageBox(question, QuestionMessage) != mrYes) return Ay->SetFocus();
    }

    ConnTransaction transaction;
    RebuildDifferenceLines(run, [](int textNo) { MirMainForm->YazStatusBar(GetIdText(textNo)); });
    TFarkScriptManager(run).DoExecuteForAllSicils();
    TFarkBrutlestirme(run).Brutlestir();
    transaction.Commit();
    ShowMessageBox(GetIdText(CompletedText), InformationMessage);
}

#include "moc_fark_hes_form.cpp"
