#include "module/shell/pchild_form.h"

#include "framework/controls/control_text.h"
#include "framework/controls/dbn_edit.h"
#include "framework/data/sql.h"
#include "framework/forms/bas_child_form.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/moved_period.h"
#include "module/shell/save_transaction.h"
#include "module/shell/sicil_sec_form.h"
#include "platform/components/messages.h"
#include "platform/controls/page_control.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/string_list.h"

#include "module/shell/pchild_form.form.inc"

namespace {

// The window found the employee when his number was typed, but a colleague may have deleted the card since. The new row
// would then belong to the next employee who gets this number.
void DemandCard(const TXQuery& added) {
    if (SameName(added.IUDTableName(), u"SICIL")) return;
    const TField* const field = added.FindField(u"SICILNO");
    const QString number = field ? field->AsString().trimmed() : QString();
    if (!number.isEmpty() &&
        !HasRow(Sql(u"SELECT SICILNO FROM TBLSICIL WHERE ISYERI = %1 AND SICILNO = %2", CurrentCompany(), number)))
        RaiseWarning(
            u"%1 sicil numaralı personelin kartı yok: başka bir kullanıcı silmiş. Hiçbir şey kaydedilmedi."_s.arg(
                number));
}

}  // namespace

void TPFormChild::FormCreate(TObject*) {
    // The window shows the period in which it was opened, so nothing may be stored from it after the period has moved.
    for (int i = 0; i < ComponentCount(); ++i)
        if (auto* query = dynamic_cast<TXQuery*>(Component(i))) {
            // This runs before the handlers, which may read what another clerk's run is changing.
            query->OnLockedCheck = [](TXQuery* changed, TLockedCheckResult&) {
                if (!changed->ZelTransac) DemandUnmovedPeriod();
                if (changed->State() == TDataSetState::Insert) DemandCard(*changed);
            };
            WrapSavesInTransaction(*query);
        }

    SicilNoVar = false;
    for (int i = 0; i < ComponentCount() && !SicilNoVar; ++i) {
        auto* edit = dynamic_cast<TDBNEdit*>(Component(i));
        if (!edit || !SameName(edit->DataField(), u"SICILNO")) continue;
        SicilNoVar = true;
        SicilComp = edit;
    }
}

void TPFormChild::FormClose(TObject*, TCloseAction& Action) { FreeOnClose(*this, Action); }

void TPFormChild::WndProc(TMessage& message) {
    TPZelForm::WndProc(message);
    const auto* number = message.Msg == EmployeeNumberMessage ? ObjectOf<TStrings>(qint32(message.WParam)) : nullptr;
    if (number && number->Count() > 0) ShowEmployeeNumbered((*number)[0]);
}

bool TPFormChild::ShowEmployeeNumbered(const QString& number) {
    if (!SicilNoVar) return false;
    for (TWinControl* around = SicilComp->Parent(); around; around = around->Parent())
        if (auto* page = dynamic_cast<TTabSheet*>(around)) page->PageControl()->SetActivePage(page);
    if (SicilComp->CanFocus()) SetControlText(SicilComp, number);
    return true;
}

void TPFormChild::FormKeyDown(TObject*, quint16& Key, TShiftState Shift) {
    if (Key != Key::F8 || !Shift.ctrl || !SicilNoVar) return;
    Key = Key::None;
    const std::unique_ptr<TSicilSecForm> chooser(CreateComponent<TSicilSecForm>(this));
    if (chooser->ShowModal() == mrOk)
        PostTo(PayrollSession().MainFormHandle(), HostMessage::ChangeCompany);
    else if (!chooser->ChosenHere.isEmpty())
        ShowEmployeeNumbered(chooser->ChosenHere);
}

#include "moc_pchild_form.cpp"
