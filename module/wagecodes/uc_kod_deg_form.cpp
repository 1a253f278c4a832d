#include "module/wagecodes/uc_kod_deg_form.h"

#include <optional>

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/conn_transactions.h"
#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/shell/mir_main_form.h"
#include "module/wagecodes/wage_codes.h"
#include "platform/controls/standard.h"

#include "module/wagecodes/uc_kod_deg_form.form.inc"

namespace {

const ProgramForm<TUcKodDegForm> registration;

constexpr int NotCompletedText = 392;
constexpr int CompletedText = 713;

const TDataSet& Sirket() { return *MirMainForm->xqPerGenel; }

// The description of a code of the current month; nothing when there is no such code.
std::optional<QString> DescriptionOf(const QString& code) {
    TXQuery query(nullptr);
    if (!query.RecSQL(
            TXQuery::SQLWithNoLock(u"Select HESAPACIK From HESAP WHERE "_s + WageCodeMonth(Sirket()).FilterOf(code))))
        return std::nullopt;
    return query.Field(0)->AsString();
}

}  // namespace

void TUcKodDegForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(122); }

// Whoever gives up need not enter a code first.
bool TUcKodDegForm::IsLeaving() const { return ActiveControl() == Iptal; }

// The status bar says why the focus stays.
bool TUcKodDegForm::Accept(TZelEdit& edit, bool mustExist) {
    const QString code = edit.Text().trimmed();
    const std::optional<QString> description = DescriptionOf(code);
    if (mustExist) Acik->SetText(description.value_or(QString()));
    const bool isRight = !code.isEmpty() && description.has_value() == mustExist;
    ShowStatus(isRight || code.isEmpty() ? QString()
               : mustExist               ? u"Bu ayda böyle bir hesap kodu yok."_s
                                         : u"Bu hesap kodu zaten var."_s);
    if (!isRight) edit.SetFocus();
    return isRight;
}

void TUcKodDegForm::EHesKodExit(TObject*) {
    if (!IsLeaving()) Accept(*EHesKod, true);
}

void TUcKodDegForm::EHesKod_RehClick(TObject*) {
    const QString code = PickWageCode(WageCodeMonth(Sirket()));
    if (!code.isEmpty()) EHesKod->SetText(code);
    EHesKod->SetFocus();
}

void TUcKodDegForm::YHesKodExit(TObject*) {
    if (!IsLeaving() && ActiveControl() != EHesKod) Accept(*YHesKod, false);
}

void TUcKodDegForm::ShowStatus(const QString& text) {
    Durum->Panels()->Item(0)->SetText(text);
    Durum->Repaint();
}

void TUcKodDegForm::TamamClick(TObject*) {
    TPG_VClass& session = PayrollSession();
    if (!CheckUserRight(session.Zelvar_Modul(), session.Zelvar_Program(), EditOperation, EmptyDate, true, false, {}))
        return Close();
    if (!Accept(*EHesKod, true) || !Accept(*YHesKod, false)) return;

    const auto log = [this](const QString& what) { WriteInternalLog(u"HESAP"_s, Caption() + what); };
    ShowStatus(u"ÇALIŞIYOR !... "_s);
    bool done = false;
    try {
        log(u" işlemine başlandı."_s);
        RenameWageCode(Sirket(), EHesKod->Text().trimmed(), YHesKod->Text().trimmed(),
                       [this](const QString& step) { ShowStatus(step); });
        done = true;
    } catch (const Exception&) {
        // The transaction has put all back.
    }
    log(done ? u" işlemi tamamlandı."_s : u" işlemi tamamlanamadı."_s);
    MirMainForm->xqPerGenel->ReFresh();
    ShowMessageBox(GetIdText(done ? CompletedText : NotCompletedText), InformationMessage);
    ShowStatus({});
    Close();
}

#include "moc_uc_kod_deg_form.cpp"
