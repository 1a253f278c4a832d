/*
 * Renames a wage code of the company's current month, from an old code that must exist to a new
 * one that must still be free. DescriptionOf is the existence test behind both rules: leaving the
 * old field shows the description it finds, and leaving the new field accepts only a code without
 * a match. The exit handlers merely steer the focus, so TamamClick reads and checks both codes
 * again before it calls RenameWageCode. It then logs the outcome, refreshes the company's query,
 * reports and closes.
 */
#include "module/wage_codes/uc_kod_deg_form.h"

#include <optional>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/engine/payroll_session.h"
#include "module/shell/mir_main_form.h"
#include "module/wage_codes/wage_codes.h"
#include "platform/controls/standard.h"

#include "module/wage_codes/uc_kod_deg_form.form.inc"

namespace {

const ProgramForm<TUcKodDegForm> registration;

const TDataSet& Sirket() { return *MirMainForm->xqPerGenel; }

// The description of a code of the current month; nothing when there is no such code.
std::optional<QString> DescriptionOf(const QString& code) {
    TXQuery query(nullptr);
    // A code that exists with an empty description still gives a value, so callers can test the
    // optional itself for existence.
    if (!query.RecSQL(
            TXQuery::SQLWithNoLock(u"Select HESAPACIK From HESAP WHERE "_s + WageCodeMonth(Sirket()).FilterOf(code))))
        return std::nullopt;
    return query.Field(0)->AsString();
}

}  // namespace

// TamamClick reads this program number back from the session for its check of the user's rights.
void TUcKodDegForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(122); }

// Whoever gives up need not enter a code first.
bool TUcKodDegForm::IsLeaving() const { return ActiveControl() == Iptal; }

void TUcKodDegForm::EHesKodExit(TObject*) {
    if (IsLeaving()) return;
    const std::optional<QString> description = DescriptionOf(EHesKod->Text().trimmed());
    // An unknown code clears the description, so that the text of an earlier code does not stay
    // beside it.
    Acik->SetText(description.value_or(QString()));
    if (!description) EHesKod->SetFocus();
}

void TUcKodDegForm::EHesKod_RehClick(TObject*) {
    const QString code = PickWageCode(WageCodeMonth(Sirket()));
    // An empty choice keeps what was typed. The description follows only when the field is left.
    if (!code.isEmpty()) EHesKod->SetText(code);
    EHesKod->SetFocus();
}

void TUcKodDegForm::YHesKodExit(TObject*) {
    // Going back to the old code is allowed. Otherwise an unknown old code, which pulls the focus
    // to its own field, would be answered by this handler pulling it back here.
    if (IsLeaving() || ActiveControl() == EHesKod) return;
    const QString code = YHesKod->Text().trimmed();
    // The reverse of the test for the old code: a description means that the code is taken. This
    // also refuses a new code equal to the old one.
    if (code.isEmpty() || DescriptionOf(code)) YHesKod->SetFocus();
}

void TUcKodDegForm::ShowProgress(const QString& text) {
    Durum->Panels()->Item(0)->SetText(text);
    // The rename runs inside the click handler, so the panel is redrawn at once instead of waiting
    // for the next paint message.
    Durum->Repaint();
}

void TUcKodDegForm::TamamClick(TObject*) {
    TPG_VClass& session = PayrollSession();
    if (!CheckUserRight(session.Zelvar_Modul(), session.Zelvar_Program(), EditOperation, session.Ent_Kayit_Tar(), true,
                        false, {}))
        return Close();
    const QString before = EHesKod->Text().trimmed();
    const QString after = YHesKod->Text().trimmed();
    if (!DescriptionOf(before)) return EHesKod->SetFocus();
    if (after.isEmpty() || DescriptionOf(after)) return YHesKod->SetFocus();

    const auto log = [this](const QString& what) { WriteInternalLog(u"HESAP"_s, Caption() + what); };
    ShowProgress(u"ÇALIŞIYOR !... "_s);
    bool done = false;
    try {
        log(u" işlemine başlandı."_s);
        RenameWageCode(Sirket(), before, after, [this](const QString& step) { ShowProgress(step); });
        // Reached only if the rename did not throw; the closing log entry and the message both
        // depend on it.
        done = true;
    } catch (const Exception&) {
        // The transaction has put all back.
    }
    log(done ? u" işlemi tamamlandı."_s : u" işlemi tamamlanamadı."_s);
    MirMainForm->xqPerGenel->ReFresh();
    ShowMessageBox(GetIdText(done ? 713 : 392), InformationMessage);
    ShowProgress({});
    Close();
}

#include "moc_uc_kod_deg_form.cpp"
