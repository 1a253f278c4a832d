// The employment details: a row beside the card, shown by controls that aren't bound to its fields.

#include <QScopedValueRollback>

#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "module/records/mir_sabit_form.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "platform/controls/standard.h"

namespace {

// A letter's position is the item's index in cmbIstihdam, and the letter is what is stored: item 2
// is G. The items and this string must keep the same order, or stored rows would show another
// kind.
const QString EmploymentKinds = u"DMGZ"_s;
// Matches the items of cmbIstihdam2 in the same way. F must stay first, since EnablePartTimeDays
// takes item 0 as not part-time.
const QString WorkingTimes = u"FPD"_s;

// Only the first letter counts. For EmploymentKinds, "G" gives 2, while an unknown "X" gives -1,
// which is raised to 0, the first item.
int ItemOf(const QString& kinds, const QString& value) { return std::max(int(kinds.indexOf(value.left(1))), 0); }

}  // namespace

void TMirSabitForm::ReadDetails() {
    // Marks the coming changes as the program's own. The earlier value returns on every way out,
    // even after an exception.
    const QScopedValueRollback filling(isFilling_, true);
    ResetDetails();
    TXQuery details(nullptr);
    bool hasDetails = false;
    try {
        hasDetails = details.RecSQL(
            Sql(u" Select * from SICILEK Where %1 And SICILNO = %2", Raw(BuildWorkplaceFilter()), SicilNo()));
    } catch (const Exception& error) {
        // After a failed read the method goes on without a row, so the controls keep their cleared
        // values.
        ShowMessageBox(error.Message(), InformationMessage);
    }
    if (hasDetails) {
        Sicil_Memo->SetText(Text(details, u"ACIKLAMA"));
        if (const QString kind = Text(details, u"ISTIHDAM"); !kind.isEmpty())
            cmbIstihdam->SetItemIndex(ItemOf(EmploymentKinds, kind));
        if (const QString time = Text(details, u"C_YEDEK1"); !time.isEmpty())
            cmbIstihdam2->SetItemIndex(ItemOf(WorkingTimes, time));
        cbHukumlu->SetChecked(Count(details, u"B_YEDEK1") == 1);
        cbTerMuc->SetChecked(Count(details, u"I_YEDEK1") == 1);
        CBKontFazla->SetChecked(Count(details, u"L_YEDEK1") == 1);
        nedtCeptel->SetText(Text(details, u"CEPTEL"));
    }
    EnablePartTimeDays();
    // The days come after the working time, which decides whether the edit is enabled. Without a
    // row that is item 0, so the edit is disabled and the query isn't read.
    if (edtKismiGun->Enabled()) edtKismiGun->SetText(Text(details, u"KISMIGUN"));
    EnableQuota();
    // Must come last: WriteDetails compares with this snapshot to find what the user changed.
    shownDetails_ = DetailAssignments();
}

// Clears the details, so that no employee gets those of the employee who was shown before him.
void TMirSabitForm::ResetDetails() {
    Sicil_Memo->SetText({});
    nedtCeptel->SetText({});
    cmbIstihdam->SetItemIndex(0);
    cmbIstihdam2->SetItemIndex(0);
    for (TCheckBox* box : {cbHukumlu, cbTerMuc, CBKontFazla}) box->SetChecked(false);
    // Both calls derive their result from the controls cleared above, so they follow them.
    EnablePartTimeDays();
    EnableQuota();
}

void TMirSabitForm::EnablePartTimeDays() {
    const bool isPartTime = cmbIstihdam2->ItemIndex() > 0;
    lblKismiGun->SetEnabled(isPartTime);
    edtKismiGun->SetEnabled(isPartTime);
    // Emptied so that days entered for part-time work don't linger after a switch to item 0.
    if (!isPartTime) edtKismiGun->SetText({});
}

void TMirSabitForm::EnableQuota() {
    // The card and the employee month have separate disability fields; the one that is active
    // counts.
    const TZelComboBox& disability = isMonthly_ ? *Sakatlik__2 : *Sakatlik__1;
    CBKontFazla->SetEnabled(cbHukumlu->Checked() || cbTerMuc->Checked() || disability.ItemIndex() > 0);
}

void TMirSabitForm::DetailChange(TObject*) { MarkCardAsChanged(); }
void TMirSabitForm::Sicil_MemoChange(TObject*) { MarkCardAsChanged(); }

void TMirSabitForm::cmbIstihdam2Change(TObject*) {
    EnablePartTimeDays();
    MarkCardAsChanged();
}

void TMirSabitForm::QuotaClick(TObject* Sender) {
    EnableQuota();
    // Other senders only refresh the quota box and don't mark the card here.
    if (dynamic_cast<TCheckBox*>(Sender)) MarkCardAsChanged();
}

// Each entry is a complete SQL assignment, so the same text serves for comparing with the snapshot
// and for the Update. A combo box without a selection has index -1 and is stored as its first
// letter; disabled part-time days are stored as 0.
QStringList TMirSabitForm::DetailAssignments() const {
    const auto flag = [](const TCheckBox& box) { return int(box.Checked()); };
    return {Sql(u"ACIKLAMA=%1", Sicil_Memo->Text()),
            Sql(u"CEPTEL=%1", nedtCeptel->Text().trimmed()),
            Sql(u"ISTIHDAM=%1", QString(EmploymentKinds[std::max(cmbIstihdam->ItemIndex(), 0)])),
            Sql(u"C_YEDEK1=%1", QString(WorkingTimes[std::max(cmbIstihdam2->ItemIndex(), 0)])),
            Sql(u"B_YEDEK1=%1", flag(*cbHukumlu)),
            Sql(u"I_YEDEK1=%1", flag(*cbTerMuc)),
            Sql(u"L_YEDEK1=%1", flag(*CBKontFazla)),
            Sql(u"KISMIGUN=%1", edtKismiGun->Enabled() ? edtKismiGun->AsInteger() : 0)};
}

// In a row that was already stored, writes only what was changed here, since another clerk may have changed the rest.
void TMirSabitForm::WriteDetails() {
    TXQuery query(nullptr);
    const QString ofEmployee = Sql(u"%1 And SICILNO = %2", Raw(BuildWorkplaceFilter()), SicilNo());
    const bool isStored = query.RecSQL(u"Select SICILNO from SICILEK Where "_s + ofEmployee);
    // Inserts just the key, so that the Update below can fill new and existing rows alike.
    if (!isStored)
        query.Execute(Sql(u"Insert Into SICILEK (Isyeri, Sicilno) VALUES (%1,%2)", CurrentCompany(), SicilNo()));
    QStringList changes = DetailAssignments();
    // If only the phone was changed, only CEPTEL remains. For a new row or a new employee all
    // assignments are written.
    if (isStored && !wasHired_)
        changes.removeIf([this](const QString& detail) { return shownDetails_.contains(detail); });
    // An empty list would leave the Set clause without assignments, which is invalid SQL.
    if (!changes.isEmpty())
        query.Execute(Sql(u"Update SICILEK Set %1 Where %2", Raw(changes.join(u", "_s)), Raw(ofEmployee)));
}
